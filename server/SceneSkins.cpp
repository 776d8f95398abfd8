// Paint for the whole hill: a single pot lasts for some days, a dozen for good.
#include "Classes/Data/ShopConfig.h"
#include "Classes/Logic/Player/SceneSkins.h"
#include "server/Feature.h"
#include "server/Records.h"

namespace sample {

namespace {

constexpr int32_t HomeHill = 7;

struct HillPaint {
    int32_t current = HomeHill;
    std::map<int32_t, double> until;  // 0: for good
    auto fields() { return std::tie(current, until); }
};

SceneSkin record(int32_t skin, double until) {
    return {skin, until ? std::max(int32_t((until - now()) / 1000), 0) : 0, 1, until == 0, {}};
}

void sendHill(Account& owner, Account& reader) {
    const auto& paint = owner.get<HillPaint>();
    MSG_RESP_SCENESKININFO m{{}, paint.current, owner.userId};
    for (auto [skin, until] : paint.until)
        if (m.count < std::size(m.skins)) m.skins[m.count++] = record(skin, until);
    reader.send(m);
}

void exchange(Account& me, const Message& m) {  // 3703
    struct MSG_RESP_EXCHANGESCENESKIN {
        Head<MSG_RESP_EXCHANGESCENESKIN, 3704> head;
        SceneSkin skin;
        uint8_t error = 0;
    };
    const auto id = number<int32_t>(m, 8);
    const T_SceneSkinData* skin = ShopConfig::Instance()->GetSceneSkinData(id);
    const bool forGood = number<uint8_t>(m, 12);
    auto& paint = me.get<HillPaint>();
    const auto owned = paint.until.find(id);
    const auto [item, count] = !skin     ? std::pair(0, 0)
                               : forGood ? std::pair(skin->SkinPrice[1], skin->SkinPrice[2])
                                         : std::pair(skin->SkinTimes[0], skin->SkinTimes[1]);
    if (count < 1 || (owned != paint.until.end() && owned->second == 0) || !take(me, uint16_t(item), count))
        return me.send(MSG_RESP_EXCHANGESCENESKIN{{}, {id}, 1});
    constexpr int day = 86'400;
    paint.until[id] = forGood ? 0 : now() + seconds(skin->SkinTimes[2] * day);
    paint.current = id;
    me.send(MSG_RESP_EXCHANGESCENESKIN{{}, record(id, paint.until[id])});
}

void wear(Account& me, int32_t skin) {
    me.get<HillPaint>().current = skin;
    me.send(answer(3706, skin));
}

void choose(Account& me, const MSG_REQUEST_VALUE& m) {  // 3705
    if (m.value == HomeHill || me.get<HillPaint>().until.contains(m.value)) wear(me, m.value);
}

void washOff(Account& me) {
    auto& paint = me.get<HillPaint>();
    const size_t gone = std::erase_if(paint.until, [](const auto& p) { return p.second && p.second <= now(); });
    if (gone && paint.current != HomeHill && !paint.until.contains(paint.current)) wear(me, HomeHill);
}

}  // namespace

void InstallSceneSkins() {
    on(3703, exchange);
    on(3705, choose);
    ofTown(sendHill);
    eachStep(washOff);
}

}  // namespace sample
