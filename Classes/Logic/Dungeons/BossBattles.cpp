// Battles against bosses, each on a platform of his own: those of the guild, of the world boss's legion,
// under the Folk Moot, and in the uncharted lands.
#include "Classes/Battle/BattleHub.h"
#include "Classes/Battle/BattleNodes.h"
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/EventTables.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/GuildTables.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/StaticDB_Uncharted.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Player/Expeditions.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/IScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "engine/base/Random.h"

namespace {

constexpr uint8_t PlatformKind = Houses::HeroPorch;
// Levels of the platforms: of a single boss, of the guild's bosses in a group, and in the uncharted lands.
constexpr uint8_t PlatformLevel = 5, GroupPlatformLevel = 25, UnchartedPlatformLevel = 4;

SceneBattleInterface& battles() { return *SceneBattleInterface::Instance(); }

// In messages about the guild's bosses and the legion's leader, the field for a hero's building contains the
// boss's talent.
void takeTalent(Hero& boss) { boss.SetTalentID(uint16_t(boss.site)); }

}  // namespace

void DungePlayer::prepareBosses(int map) {
    prepare(map, map);
    battles().ReSetTeamId(NoOwner);
    _initBuilding();
    BattleHub::get().bosses.clear();
}

void DungePlayer::presetHP(CBaseSoldier* boss, int32_t hp, int32_t maxHP) {
    if (!boss) return;
    boss->origin = CBaseObject::PresetHP;
    boss->hp = hp;
    boss->maxHp = boss->fullHp = maxHP;
}

// Builds a platform, which is invisible and can't be attacked.
bool DungePlayer::build(const Platform& platform) {
    auto* building =
        static_cast<Building*>(GameObjectManager::Instance()->CreateObject(ObjectBuilding, PlatformKind));
    if (!building) return false;
    building->SetID(platform.id);
    building->SetPos(uint16_t(platform.x), uint16_t(platform.y));
    building->SetLvl(platform.level);
    building->SetStored(1);
    if (!_addBuilding(building, false)) {
        GameObjectManager::Instance()->DestoryObject(building);
        return false;
    }
    CBaseBuilding* unit = SceneBattleProcessor::Instance()->PushDungeonBuilding({.id = platform.id,
                                                                                 .x = int16_t(platform.x),
                                                                                 .y = int16_t(platform.y),
                                                                                 .level = platform.levelSent,
                                                                                 .staticId = PlatformKind},
                                                                                building);
    if (unit) unit->shown = false;
    return true;
}

CBaseSoldier* DungePlayer::showBoss(Hero& boss, const Platform& platform) {
    const SceneStage& stage = SceneBattleProcessor::Instance()->region.stage;
    const IScene* scene = SceneManager::GetInstance()->FindScene(SceneKind::Battle);
    if (NormalMap* map = scene ? scene->GetMapLayer() : nullptr)
        BattleNodes::add(*map, boss, stage.GetMapPositionByCell(platform.x, platform.y, true),
                         engine::randomInt() % 8);
    boss.site = platform.id;
    return battles().PushDefenderHero(boss, platform.id);
}

// --- Bosses of the guild

void DungePlayer::Server_RespEnterConsortiaBoss(const MSG_RESP_ENTERCONSORTIABOSS& m) {
    const T_ConsortiaBoss* row = guildTables().GetConsortiaBossInfo(m.boss);
    if (!row) return Battles::giveUp();
    prepareBosses(Maps::FogRoad);
    const uint8_t level = m.count >= 2 ? GroupPlatformLevel : PlatformLevel;
    for (size_t i = 0; i < row->heroes.size() && i < std::size(m.hp); ++i) {
        const T_ConsortiaBossInfo& spot = row->heroes[i];
        // An earlier message has added the heroes.
        Hero* hero = GetHeroById(uint32_t(i));
        if (!hero) continue;
        const int32_t hp = m.count == 1 ? m.onlyHP : m.hp[i];
        SetBossHP(uint16_t(hero->GetID()), hp);
        takeTalent(*hero);
        const Platform platform{.id = uint16_t(i + 1),
                                .x = spot.PosX,
                                .y = spot.PosY,
                                .level = level,
                                .levelSent = uint8_t(level - 1)};
        if (hp && build(platform)) presetHP(showBoss(*hero, platform), hp, spot.HP);
    }
    SetName(GetTextInfo(uint32_t(row->NameID)));
    SetUserId(row->ID);
    SetHonorPoint(uint32_t(row->Honor));
    Battles::begin({StateGuildBoss, this});
}

// --- The leader of the world boss's legion, who revives each time he dies

void DungePlayer::Server_RespWorldBossLegionStart(const T_WB_Leader* leader) {
    Hero* hero = GetHeroById(0);
    if (!leader || !hero) return Battles::giveUp();
    prepareBosses(Maps::FogRoad);
    SceneBattleProcessor::Instance()->InitRevivalBossNum();
    // The player's guardian is added before the boss. `begin` would add him afterwards.
    const auto& set = GetMainPlayer()->GetBattleHeroes();
    guard({set.begin(), set.end()}, CampAttacker, GetMainPlayer()->GetUserId());
    SetBossHP(uint16_t(hero->GetID()), leader->HP);
    SetBossMaxHP(leader->HP);
    takeTalent(*hero);
    const Platform platform{.id = 1,
                            .x = leader->PosX,
                            .y = leader->PosY,
                            .level = PlatformLevel,
                            .levelSent = PlatformLevel - 1};
    if (build(platform)) presetHP(showBoss(*hero, platform), leader->HP, leader->HP);
    SetName("");
    SetUserId(hero->GetID());
    Battles::begin({.state = StateWorldBossLegion, .enemy = this, .guarded = false});
}

// --- The boss under the Folk Moot

void DungePlayer::Server_RespCampBossBattle(const MSG_RESP_CAMP_BOSS_BATTLE& m) {
    constexpr int Id = 1;
    Hero* hero = HeroSpec{.kind = uint16_t(m.boss),
                          .id = Id,
                          .level = m.level,
                          .skillLevel = m.skillLevel,
                          .talent = m.talent}
                     .make();
    if (!hero) return Battles::giveUp();
    AddHero(hero);
    prepareBosses(Maps::GuardiansSteps);
    SceneBattleProcessor::Instance()->InitRevivalBossNum();
    const Platform platform{
        .id = Id, .x = m.x, .y = m.y, .level = PlatformLevel, .levelSent = PlatformLevel - 1};
    CBaseSoldier* unit = build(platform) ? showBoss(*hero, platform) : nullptr;
    presetHP(unit, m.hp, m.maxHP);
    constexpr double sameHP = 0;
    if (unit) battles().Strengthen(*unit, sameHP, m.bonus / 100.0);
    SetName("");
    SetUserId(Id);
    SetBossMaxHP(m.hp);
    BattleHub::get().bosses.push_back({Id, hero->GetBaseID()});
    Battles::begin({StateCampBoss, this});
}

// --- Bosses of the uncharted lands. They get stronger with each floor

void DungePlayer::unchartedBoss() {
    ResetAll();
    if (!unchartedProgress().isActive) return Battles::giveUp();
    StaticDB_Uncharted* tables = StaticDB_Uncharted::Instance();
    const T_UNC_BOSS* row = tables->GetBossInfo(uncharted.boss);
    const T_UNC_GROUP* group = tables->GetGroupInfo(uncharted.group);
    const UnchartedSettings* settings = tables->GetMightLim();
    if (!row || !group || !settings || row->heroes.empty()) return Battles::giveUp();
    prepareBosses(Maps::FogRoad);
    SetName(GetTextInfo(uint32_t(row->NameId)));
    SetUserId(row->BossId);
    constexpr int32_t whole = 10'000;  // the table counts in parts of 10,000
    const auto grown = [this](int32_t step) {
        return (whole + step * (uncharted.floor - 1)) / double(whole);
    };
    uint16_t next = 1;
    std::vector<const Hero*> bosses;
    for (size_t i = 0; i < row->heroes.size(); ++i) {
        const T_UNC_BOSS_HERO& spot = row->heroes[i];
        Hero* hero = HeroSpec{.kind = spot.hero,
                              .id = int32_t(i + 1),
                              .level = group->heroLevel,
                              .skillLevel = group->skillLevel,
                              .talent = spot.talent}
                         .make();
        if (!hero) continue;
        // Unlike for other bosses, the battle gets the level of the building itself, not one less.
        const Platform platform{.id = next,
                                .x = spot.x,
                                .y = spot.y,
                                .level = UnchartedPlatformLevel,
                                .levelSent = UnchartedPlatformLevel};
        if (!build(platform)) {
            GameObjectManager::Instance()->DestoryObject(hero);
            continue;
        }
        AddHero(hero);
        if (const CBaseSoldier* unit = showBoss(*hero, platform))
            battles().Strengthen(*unit, grown(settings->AddHpBoss), grown(settings->AddAttBoss));
        BattleHub::get().bosses.push_back({uint16_t(hero->GetID()), hero->GetBaseID()});
        bosses.push_back(hero);
        ++next;
    }
    Battles::begin({.state = StateUnchartedBoss, .enemy = this, .defenders = bosses});
}
