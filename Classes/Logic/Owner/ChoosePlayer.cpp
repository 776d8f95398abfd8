#include "Classes/Logic/Owner/ChoosePlayer.h"

#include "Classes/Battle/BattleNodes.h"
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Object/Soldier.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/BattleScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/life/GameAIManager.h"
#include "Classes/Logic/scene/map/MapManager.h"
#include "Classes/Net/BaseRecords.h"
#include "Classes/Net/Messages.h"

namespace {

SceneBattleProcessor& kernel() { return *SceneBattleProcessor::Instance(); }
SceneBattleInterface& battles() { return *SceneBattleInterface::Instance(); }

struct MSG_RESP_EXTENDHEROINFOEX {  // 1535
    MsgHead head;
    uint8_t spare[11];
    uint8_t count;
    struct {
        uint8_t hero, fallen, lineup, inscriptionLevel;
        uint16_t inscriptions[4];
    } heroes[80];
};
static_assert(offsetof(MSG_RESP_EXTENDHEROINFOEX, heroes) == 16);

struct MSG_RESP_HEROEXTENDINFO2 {  // 1547
    MsgHead head;
    uint8_t spare[12];
    uint8_t count;
    struct {
        uint8_t hero, hallow, spare[10];
    } heroes[83];
};
static_assert(offsetof(MSG_RESP_HEROEXTENDINFO2, heroes) == 17);

struct MSG_RESP_CHOOSEPLAYERHEROINFO {  // 3622
    MsgHead head;
    uint8_t spare4;
    uint8_t count;
    uint8_t spare6[10];
    struct {
        uint8_t spare, fate;
        uint16_t kind, spare4;
    } heroes[168];
};
static_assert(offsetof(MSG_RESP_CHOOSEPLAYERHEROINFO, heroes) == 16);

struct MSG_RESP_CHOOSEPROTECTORSINFO {  // 4206
    MsgHead head;
    uint8_t spare[20];
    uint16_t levels[3];
};

}  // namespace

void ChoosePlayer::ResetAll() {
    // Whoever fights there is gone with it.
    if (forBattle) {
        GameAIManager::Instance()->endBattle();
        kernel().EndBattle();
    }
    if (IScene* scene = SceneManager::GetInstance()->FindScene(SceneKind::Battle)) scene->ResetAll();
    PlayerBase::ResetAll();
    forBattle = false;
    m_protectors = {};
}

void ChoosePlayer::SetSceneSkinId(int32_t skin) {
    const int map = MapManager::GetInstance()->mapOfSkin(skin);
    PlayerBase::SetSceneSkinId(map);
    auto* scene = SceneManager::GetInstance()->GetScene<BattleScene>(SceneKind::Battle, map);
    if (scene && scene->GetMapId() != map) scene->ChangeMap(map);
    battles().InitRegionInfo(map);
}

void ChoosePlayer::SetPlunderSacle(float scale) {
    PlayerBase::SetPlunderSacle(scale);
    int money = 0, crystal = 0;
    for (auto [id, building] : GetBuildingList()) {
        if (!building->GetBuildInfo()) break;
        const float share = float(GetBuildingStorage(id));
        if (building->is(0, 4) || building->is(0, 6)) money = int(float(money) + share);
        if (building->is(0, 5) || building->is(0, 7)) crystal = int(float(crystal) + share);
    }
    ModifyStorageMoney(money);
    ModifyStorageCrystal(crystal);
}

void ChoosePlayer::UpdatePlayerData(E_UpdatePlayerType type) {
    if (!forBattle) return;
    for (BattleScreen* screen : BattleHub::get().screens) screen->UpdatePlayerStorage(type);
}

uint16_t ChoosePlayer::GetProtectorLvl(int folk) const {
    return folk >= 1 && size_t(folk) <= m_protectors.size() ? m_protectors[size_t(folk - 1)] : uint16_t(0);
}

// --- Buildings

void ChoosePlayer::Server_RespBuildingInfo(const Message& message) {
    battles().ReSetTeamId(-1);
    const auto m = message.as<MSG_RESP_BUILDINGINFO>();
    for (const BuildingEntry& entry : Message::entries(m.buildings, m.count)) {
        Building* building = addBuilding(entry, true);
        if (building && forBattle) defend(*building);
    }
    if (m.last) _initSoldierBuilding();
}

void ChoosePlayer::defend(Building& building) {
    const auto id = uint16_t(building.GetID());
    const CBaseBuilding* unit = kernel().PushDungeonBuilding({.value = int32_t(building.GetStored()),
                                                              .id = id,
                                                              .x = int16_t(building.GetX()),
                                                              .y = int16_t(building.GetY()),
                                                              .level = uint8_t(building.GetLvl() - 1),
                                                              .staticId = uint8_t(building.GetBaseID())},
                                                             &building);
    if (!unit) return;
    using Change = QZ_Scene_Addtional;
    const auto change = [&](uint8_t attribute, int32_t value, double factor) {
        kernel().SetSceneAddtional({.id = unit->objectId,
                                    .camp = CampDefender,
                                    .attribute = attribute,
                                    .value = value,
                                    .factor = factor});
    };
    if (const int more = buildingSkins.GetPlayerBuildSkinAdd(building, SkinAddsHp); more > 0)
        for (uint8_t attribute : {Change::HP, Change::MaxHP})
            change(Change::OfBuildings + attribute, 0, (more + 100) / 100.0);
    if (const T_SkillInfo* skill = buildingSkins.GetBuildSkinSkillInfo(&building))
        change(Change::Skill, skill->Id, 0);

    const Hero* hero = building.bindsHero() ? GetHeroById(uint32_t(int32_t(building.GetStored()))) : nullptr;
    if (!hero) return;
    if (building.is(0, 10)) {
        battles().PushDefenderHero(*hero, id);
        return;
    }
    const T_SkillInfo* skill = StaticDB::Instance()->GetSkillInfo(hero->GetSkillId());
    const uint8_t most = StaticDB::Instance()->GetHeroTotemSkillLv(
        building.GetLvl(), uint8_t(skill ? hero->GetSkillLvlAll() : 1));
    battles().PushHeroBindTotemBuild(*hero, id, most);
}

void ChoosePlayer::Server_RespBuildingBindHero(const Message& message) {
    PlayerBase::Server_RespBuildingBindHero(message);
    const auto m = message.as<MSG_RESP_BUILDINGBINDHERO>();
    if (!forBattle || m.count <= 0) return;
    for (const auto& entry : Message::entries(m.towers, m.count))
        for (uint8_t id : Message::entries(entry.heroes, entry.count))
            if (const Hero* hero = GetBuilding(entry.building) ? GetHeroById(id) : nullptr)
                battles().PushHeroBindBuild(*hero, entry.building);
    kernel().region.Server_RespBuildingBindHero({message.bytes(), message.length()});
}

// --- Soldiers

void ChoosePlayer::Server_RespSoldierLevel(const Message& message) {
    const auto m = message.as<MSG_RESP_SOLDIERLEVEL>();
    for (const auto& entry : Message::entries(m.levels, m.count))
        m_soldierLevels[entry.soldier] = uint8_t(entry.level + 1);
}

void ChoosePlayer::Server_RespSoldierInfo(const Message& message) {
    const auto m = message.as<MSG_RESP_SOLDIERINFO>();
    for (SoldierCount entry : Message::entries(m.soldiers, m.count)) {
        m_trained[m.barracks][entry.soldier] = entry.count;
        _addSoldierNode(GetBuilding(m.barracks), entry.soldier, entry.count);
        if (forBattle) defend(m.barracks, entry.soldier, entry.count);
    }
}

// Those who have just come to their barracks.
void ChoosePlayer::defend(int32_t barracks, uint16_t kind, int count) {
    const auto& soldiers = GetSoldiersList(barracks);
    for (size_t i = soldiers.size() - std::min(soldiers.size(), size_t(count)); i < soldiers.size(); ++i) {
        const CBaseSoldier* unit =
            kernel().PushSoldier(uint16_t(barracks), kind, GetSoldierLevel(kind), soldiers[i]);
        if (unit) BattleNodes::place(*unit);
    }
}

// --- Heroes

void ChoosePlayer::Server_RespHeroInfo(const Message& message) {
    const auto m = message.as<MSG_RESP_HEROINFOEX>();
    for (const MSG_RESP_HEROINFO_TEMPEX& record : Message::entries(m.heroes, m.count)) {
        auto* hero = static_cast<Hero*>(GameObjectManager::Instance()->CreateObject(ObjectHero, record.kind));
        if (!hero) continue;
        hero->SetID(record.id);
        hero->SetExp(int32_t(record.exp));
        hero->SetSkillExp(record.skillExp);
        hero->SetTalentID(record.talent);
        hero->peakExp = record.peakExp;
        hero->SetTopLevel(record.peakLevel);
        if (const int folk = hero->GetHeroInfo()->Race; folk >= 1 && folk <= 3)
            hero->SetProtectorLv(uint8_t(GetProtectorLvl(folk)));
        AddHero(hero);
    }
}

void ChoosePlayer::Server_RespExtendHeroinfo(const Message& message) {
    const auto m = message.as<MSG_RESP_EXTENDHEROINFOEX>();
    for (const auto& entry : Message::entries(m.heroes, m.count)) {
        Hero* hero = GetHeroById(entry.hero);
        if (!hero) continue;
        const auto& lines = entry.inscriptions;
        hero->fallenInLeague = entry.fallen != 0;
        hero->lineup = entry.lineup;
        hero->SetPosyInfo(entry.inscriptionLevel, lines[0], lines[1], lines[2], lines[3]);
    }
}

void ChoosePlayer::Server_RespExtendHeroinfo2(const Message& message) {
    const auto m = message.as<MSG_RESP_HEROEXTENDINFO2>();
    for (const auto& entry : Message::entries(m.heroes, m.count))
        if (Hero* hero = GetHeroById(entry.hero)) hero->hallow = entry.hallow;
}

// A whole family shares its fate.
void ChoosePlayer::Server_RespChoosePlayerHeroInfo(const Message& message) {
    const auto m = message.as<MSG_RESP_CHOOSEPLAYERHEROINFO>();
    for (const auto& entry : Message::entries(m.heroes, m.count)) {
        const T_HeroInfo* row = StaticDB::Instance()->GetHeroInfo(entry.kind);
        if (!row) continue;
        for (auto [id, hero] : GetHeroList())
            if (hero->GetHeroInfo()->Mark == row->Mark) hero->SetFateLvl(entry.fate);
    }
}

void ChoosePlayer::Server_RespChooseProtectorsInfo(const Message& message) {
    const auto m = message.as<MSG_RESP_CHOOSEPROTECTORSINFO>();
    std::copy(std::begin(m.levels), std::end(m.levels), m_protectors.begin());
}

void InstallChoosePlayer() {
    ChoosePlayer* other = ChoosePlayer::Instance();
    Messages::on(1535, [=](const Message& m) { other->Server_RespExtendHeroinfo(m); });
    Messages::on(1547, [=](const Message& m) { other->Server_RespExtendHeroinfo2(m); });
    Messages::on(3622, [=](const Message& m) { other->Server_RespChoosePlayerHeroInfo(m); });
    Messages::on(4206, [=](const Message& m) { other->Server_RespChooseProtectorsInfo(m); });
}
