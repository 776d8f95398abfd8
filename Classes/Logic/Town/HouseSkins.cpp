#include "Classes/Logic/Town/HouseSkins.h"

#include <algorithm>

#include "Classes/Data/Buildings.h"
#include "Classes/Data/HomeTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/HeroCosts.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Town/TownNews.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Say.h"

namespace {

enum : uint32_t { TextSwap = 2209, TextWithoutHouse = 9617, TextTalentChosen = 9601 };

// Converts a price from the tables, which use the same types as the costs of heroes.
Goods shownPrice(const Goods& cost) {
    return rewardOf(CostKinds, {cost.type, cost.type == CostItem ? cost.id : 0, cost.amount});
}

// Gives a new skin to all buildings of a kind.
void UseBuildSkinLvlInfo(const T_BuildSkinLvlInfo& level) {
    SelfScene* home = SceneManager::GetInstance()->GetSelfScene();
    const uint16_t kind = level.skin->building->Id;
    player().buildingSkins.wear(kind, level);
    for (auto [id, building] : player().GetBuildingList()) {
        if (building->GetBaseID() != kind) continue;
        building->SetBuildSkinLvlInfo(&level);
        if (INode* node = building->GetNode()) {
            home->ReplaceBuilding(building, node);
            home->UpdateCapacity(building);
            home->UpdateHouseTips(building);
            player()._reFlashBuildingBindHerosNode(building);
        }
        if (building->isA(HouseKind::ClubHouse)) player().UpdateConsortiaBuilding();
    }
}

// Returns the table's row for a skin's level. Null for unknown levels, and if the skin's kind of building is
// unknown.
const T_BuildSkinLvlInfo* rowOf(uint16_t level) {
    const T_BuildSkinLvlInfo* row = homeTables().GetBuildSkinLvlInfoBySkinLvId(level);
    return row && row->skin->building ? row : nullptr;
}

// Stores the level that the player has bought or reached. Null if the server has refused it.
const T_BuildSkinLvlInfo* takeLevel(const MSG_BUILD_SKIN& m) {
    const T_BuildSkinLvlInfo* level = m.result ? nullptr : rowOf(m.value);
    if (level) player().buildingSkins.own(*level);
    return level;
}

void RespBuildSkinExchange(const MSG_BUILD_SKIN& m) {
    const T_BuildSkinLvlInfo* level = takeLevel(m);
    if (!level) return;
    UseBuildSkinLvlInfo(*level);
    TownNews::paintChanged();
}

void RespBuildSkinSwitch(const MSG_RESP_BUILD_SKIN_SWITCH& m) {
    const T_BuildSkinLvlInfo* level = rowOf(m.level);
    if (!level || level->skin->building->Id != m.building) return;
    if (player().buildingSkins.GetBuildSkinBindInfo(m.building) != level) UseBuildSkinLvlInfo(*level);
    TownNews::paintChanged();
}

void RespBuildSkinIntensify(const MSG_BUILD_SKIN& m) {
    if (takeLevel(m)) TownNews::paintChanged();
}

void RespBuildSkinSelect(const MSG_BUILD_SKIN& m) {
    if (m.result) return;
    player().buildingSkins.chooseTalent(m.value, m.side);
    TownNews::paintChanged();
    say(TextTalentChosen);
}

}  // namespace

UI_BuildSkinInfo::UI_BuildSkinInfo(const T_BuildSkinInfo& skin)
    : skin(&skin), owned(player().buildingSkins.GetBuildSkinInfoBySkinID(skin.SkinId)) {
    if (!owned && isPlain()) owned = skin.GetLvlInfo(1);
}

bool UI_BuildSkinInfo::IsUsed() const {
    const T_BuildSkinLvlInfo* worn = player().buildingSkins.GetBuildSkinBindInfo(skin->building->Id);
    return worn ? worn->skin == skin : isPlain();
}

const T_BuildSkinLvlInfo* UI_BuildSkinInfo::next() const {
    return owned ? homeTables().GetBuildSkinLvlInfoBySkinLvId(owned->NextLvId) : skin->GetLvlInfo(1);
}

Goods UI_BuildSkinInfo::price() const { return shownPrice(skin->ChangeRes); }
Goods UI_BuildSkinInfo::nextPrice() const { return owned ? shownPrice(owned->Resources) : price(); }

std::vector<UI_BuildSkinInfo> houseSkinsOf(uint16_t building) {
    std::vector<const T_BuildSkinInfo*> skins;
    homeTables().GetBuildSkinInfoByBuildId(building, skins);
    std::ranges::stable_sort(skins, {}, [](const T_BuildSkinInfo* skin) { return skin->type->TypeMark; });
    std::vector<UI_BuildSkinInfo> infos;
    for (const T_BuildSkinInfo* skin : skins) infos.emplace_back(*skin);
    return infos;
}

std::vector<UI_BuildSkinInfo> houseSkins() {
    std::vector<UI_BuildSkinInfo> infos;
    for (const auto& [id, skin] : homeTables().buildSkins())
        if (skin->building && skin->type->TypeMark > PlainLook) infos.emplace_back(*skin);
    return infos;
}

bool CanBuyBuildSkin() {
    return std::ranges::any_of(houseSkins(), [](const UI_BuildSkinInfo& info) {
        return !info.owned && isCostMet(info.skin->ChangeRes);
    });
}

static void requestLevel(Number<MSG_REQUEST_BUILD_SKIN> id, uint16_t level) {
    auto m = request<MSG_REQUEST_BUILD_SKIN>(id);
    m.level = level;
    sendOnce(m);
}

void RequestBuildSkinExchange(uint16_t level) { requestLevel(1352, level); }
void RequestBuildSkinIntensify(uint16_t level) { requestLevel(1356, level); }

void RequestBuildSkinSwitch(uint16_t building, uint16_t level) {
    auto m = request<MSG_REQUEST_BUILD_SKIN_SWITCH>();
    m.building = building;
    m.level = level;
    send(m);
}

void RequestBuildSkinSelect(uint16_t mark, uint16_t side) {
    auto m = request<MSG_REQUEST_BUILD_SKIN_SELECT>();
    m.mark = mark;
    m.side = side;
    send(m);
}

void InstallHouseSkins() {
    Messages::on<MSG_BUILD_SKIN>(1353, RespBuildSkinExchange);
    Messages::on<MSG_RESP_BUILD_SKIN_SWITCH>(RespBuildSkinSwitch);
    Messages::on<MSG_BUILD_SKIN>(1357, RespBuildSkinIntensify);
    Messages::on<MSG_BUILD_SKIN>(1359, RespBuildSkinSelect);
    Alerts::text(AlertSkinWithoutHouse, [](int32_t id) {
        const T_BuildSkinInfo* skin = homeTables().GetBuildSkinInfo(id);
        const bool hasHouse = skin && skin->building && player().GetBuildingByBaseId(skin->building->Id);
        return GetTextInfo(hasHouse ? TextSwap : TextWithoutHouse);
    });
    Alerts::ok(AlertSkinWithoutHouse, [](int32_t id) {
        const T_BuildSkinInfo* skin = homeTables().GetBuildSkinInfo(id);
        if (const T_BuildSkinLvlInfo* first = skin ? skin->GetLvlInfo(1) : nullptr)
            RequestBuildSkinExchange(uint16_t(first->LvId));
        return true;
    });
}
