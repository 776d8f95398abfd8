// Skins for the map around the town. One paint pot buys a skin for some days, and a dozen buy it for ever.
#include <algorithm>
#include <map>

#include "Classes/Data/ShopConfig.h"
#include "Classes/Logic/scene/map/SceneMap.h"
#include "Classes/Net/NetCenter/SceneSkinMessages.h"
#include "server/Feature.h"

namespace sample {

namespace {

constexpr double ForEver = 0;
struct HillPaint {
    int32_t current = Maps::HomeHill;
    std::map<int32_t, double> until;  // when the player loses each skin, or `ForEver`
    auto fields() { return std::tie(current, until); }
};

SceneSkin record(int32_t skin, double until) {
    const bool isPermanent = until == ForEver;
    return {.id = skin,
            .secondsLeft = isPermanent ? 0 : std::max(int32_t((until - now()) / 1000), 0),
            .owned = 1,
            .permanent = isPermanent};
}

void sendHill(Account& owner, Account& reader) {
    const auto& paint = owner.get<HillPaint>();
    MSG_RESP_SCENESKININFO m{.current = paint.current, .userId = owner.userId};
    for (auto [skin, until] : paint.until)
        if (m.count < std::size(m.skins)) m.skins[m.count++] = record(skin, until);
    reader.send(m);
}

void exchange(Account& me, const MSG_REQUEST_EXCHANGESCENESKIN& m) {
    const int32_t id = m.skin;
    const T_SceneSkinData* skin = ShopConfig::Instance()->GetSceneSkinData(id);
    auto& paint = me.get<HillPaint>();
    const auto owned = paint.until.find(id);
    const bool isPermanent = owned != paint.until.end() && owned->second == ForEver;
    const auto pays = [&](const auto& price) {
        return price.amount > 0 && take(me, uint16_t(price.item), price.amount);
    };
    const bool sold = skin && !isPermanent && (m.forGood ? pays(skin->SkinPrice) : pays(skin->SkinTimes));
    if (!sold) return me.send(MSG_RESP_EXCHANGESCENESKIN{.skin = {.id = id}, .error = 1});
    paint.until[id] = m.forGood ? ForEver : now() + seconds(skin->SkinTimes.days * Day);
    paint.current = id;
    me.send(MSG_RESP_EXCHANGESCENESKIN{.skin = record(id, paint.until[id])});
}

void wear(Account& me, int32_t skin) {
    me.get<HillPaint>().current = skin;
    me.send(MSG_RESP_SWITCHSCENESKIN{.skin = skin});
}

void choose(Account& me, const MSG_REQUEST_VALUE& m) {  // message 3705
    if (m.value == Maps::HomeHill || me.get<HillPaint>().until.contains(m.value)) wear(me, m.value);
}

// Removes the skins whose time has run out.
void endPaint(Account& me) {
    auto& paint = me.get<HillPaint>();
    const size_t removed = std::erase_if(paint.until, [](const auto& entry) {
        const double until = entry.second;
        return until != ForEver && until <= now();
    });
    if (removed && paint.current != Maps::HomeHill && !paint.until.contains(paint.current))
        wear(me, Maps::HomeHill);
}

}  // namespace

void InstallSceneSkins() {
    on(exchange);
    on(3705, choose);
    ofTown(sendHill);
    eachStep(endPaint);
}

}  // namespace sample
