// Skins for buildings, which are bought and upgraded with paint pots.
#include "Classes/Data/StaticDB.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "server/Costs.h"
#include "server/Feature.h"
#include "server/Town.h"

namespace sample {

namespace {

struct HouseSkins {
    // Ids of skin levels: `owned` by skin, `worn` by kind of building.
    std::map<uint16_t, uint16_t> owned, worn;
    uint16_t mark = 0, side = 0;  // mark and side of the chosen talent
    auto fields() { return std::tie(owned, worn, mark, side); }
};

const T_BuildSkinLvlInfo* levelOf(uint16_t id) { return tables().GetBuildSkinLvlInfoBySkinLvId(id); }

void exchange(Account& me, const MSG_REQUEST_BUILD_SKIN& m) {  // message 1352
    const T_BuildSkinLvlInfo* level = levelOf(m.level);
    auto& skins = me.get<HouseSkins>();
    const bool gets = level && level->Lv == 1 && !skins.owned.contains(level->skin->SkinId) &&
                      payAll(me, std::span(&level->skin->ChangeRes, 1));
    if (gets)
        skins.owned[level->skin->SkinId] = skins.worn[level->skin->building->Id] = uint16_t(level->LvId);
    me.send(MSG_BUILD_SKIN{.head = {1353}, .result = !gets, .value = m.level});
}

void wear(Account& me, const MSG_REQUEST_BUILD_SKIN_SWITCH& m) {  // message 1354
    const uint16_t building = m.building, id = m.level;
    const T_BuildSkinLvlInfo* level = levelOf(id);
    auto& skins = me.get<HouseSkins>();
    if (!level || level->skin->building->Id != building) return;
    const auto mine = skins.owned.find(level->skin->SkinId);
    const bool isPlain = level->skin->type->TypeMark == PlainLook && level->Lv == 1;
    if (!isPlain && (mine == skins.owned.end() || mine->second != id)) return;
    skins.worn[building] = id;
    me.send(MSG_RESP_BUILD_SKIN_SWITCH{.building = building, .level = id});
}

void raise(Account& me, const MSG_REQUEST_BUILD_SKIN& m) {  // message 1356
    const T_BuildSkinLvlInfo* level = levelOf(m.level);
    auto& skins = me.get<HouseSkins>();
    const auto mine = level ? skins.owned.find(level->skin->SkinId) : skins.owned.end();
    const bool rises = mine != skins.owned.end() && mine->second == level->LvId && level->NextLvId &&
                       payAll(me, std::span(&level->Resources, 1));
    if (rises) mine->second = uint16_t(level->NextLvId);
    me.send(MSG_BUILD_SKIN{.head = {1357}, .result = !rises, .value = rises ? mine->second : uint16_t(0)});
}

void chooseTalent(Account& me, const MSG_REQUEST_BUILD_SKIN_SELECT& m) {  // message 1358
    auto& skins = me.get<HouseSkins>();
    skins.mark = m.mark;
    skins.side = m.side;
    me.send(MSG_BUILD_SKIN{.head = {1359}, .value = skins.mark, .side = skins.side});
}

MSG_RESP_BUILD_SKIN_INFO skinsOf(Account& owner) {
    const auto& skins = owner.get<HouseSkins>();
    MSG_RESP_BUILD_SKIN_INFO m{.full = 1, .userId = owner.userId};
    for (auto [skin, level] : skins.owned)
        if (m.ownedCount < std::size(m.owned)) m.owned[m.ownedCount++] = level;
    for (auto [building, level] : skins.worn)
        if (m.boundCount < std::size(m.bound)) m.bound[m.boundCount++] = {building, level};
    m.selectedMark = skins.mark;
    m.variant = skins.side;
    return m;
}

}  // namespace

BuildingSkins paintOf(Account& owner) {
    BuildingSkins paint;
    paint.Server_RespBuildSkinInfo(skinsOf(owner));
    return paint;
}

void InstallHouseSkins() {
    on(1352, exchange);
    on(wear);
    on(1356, raise);
    on(chooseTalent);
    ofTown([](Account& owner, Account& reader) { reader.send(skinsOf(owner)); });
}

}  // namespace sample
