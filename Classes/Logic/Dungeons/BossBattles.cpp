// Battles against bosses, each on a platform of his own: those of the guild, of the world boss's legion,
// under the Folk Moot, and in the uncharted lands.
#include "Classes/Battle/BattleHub.h"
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
    SceneBattleProcessor::Instance()->InitRevivalBossNum();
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
    const EctypeBuilding entry{.id = platform.id,
                               .x = int16_t(platform.x),
                               .y = int16_t(platform.y),
                               .level = platform.levelSent,
                               .staticId = PlatformKind};
    Building* building = newBuilding(entry);
    if (!building) return false;
    building->SetLvl(platform.level);
    building->SetStored(1);  // a porch stores its hero's id: with 1, it counts as taken
    constexpr bool isShown = false;
    if (!keep(building, isShown)) return false;
    CBaseBuilding* unit = SceneBattleProcessor::Instance()->PushDungeonBuilding(entry, building);
    if (unit) unit->shown = isShown;
    return true;
}

CBaseSoldier* DungePlayer::addBoss(Hero& boss, const Platform& platform) {
    showAt(boss, platform.x, platform.y);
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
        Hero* hero = GetHeroById(uint32_t(i));  // an earlier message has added the bosses
        if (!hero) continue;
        const int32_t hp = m.count == 1 ? m.onlyHP : m.hp[i];
        SetBossHP(uint16_t(hero->GetID()), hp);
        takeTalent(*hero);
        const Platform platform{.id = uint16_t(i + 1),
                                .x = spot.PosX,
                                .y = spot.PosY,
                                .level = level,
                                .levelSent = uint8_t(level - 1)};
        if (hp && build(platform)) presetHP(addBoss(*hero, platform), hp, spot.HP);
    }
    SetName(GetTextInfo(uint32_t(row->NameID)));
    SetUserId(row->ID);
    SetHonorPoint(uint32_t(row->Honor));
    Battles::begin({StateGuildBoss, this});
}

// --- The leader of the world boss's legion, who revives each time he dies

void DungePlayer::Server_RespWorldBossLegionStart(const T_WB_Leader* leader) {
    Hero* hero = GetHeroById(0);  // an earlier message has added him
    if (!leader || !hero) return Battles::giveUp();
    prepareBosses(Maps::FogRoad);
    // The player's guardian is added before the boss. `begin` would add him afterwards.
    guard(GetMainPlayer()->GetBattleHeroes(), CampAttacker, GetMainPlayer()->GetUserId());
    SetBossHP(uint16_t(hero->GetID()), leader->HP);
    SetBossMaxHP(leader->HP);
    takeTalent(*hero);
    const Platform platform{.id = 1,
                            .x = leader->PosX,
                            .y = leader->PosY,
                            .level = PlatformLevel,
                            .levelSent = PlatformLevel - 1};
    if (build(platform)) presetHP(addBoss(*hero, platform), leader->HP, leader->HP);
    SetName("");
    SetUserId(hero->GetID());
    Battles::begin({.state = StateWorldBossLegion, .enemy = this, .guarded = false});
}

// --- The boss under the Folk Moot

void DungePlayer::Server_RespCampBossBattle(const MSG_RESP_CAMP_BOSS_BATTLE& m) {
    constexpr int Id = 1;  // of the boss and of his platform
    Hero* hero = HeroSpec{.kind = uint16_t(m.boss),
                          .id = Id,
                          .level = m.level,
                          .skillLevel = m.skillLevel,
                          .talent = m.talent}
                     .make();
    if (!hero) return Battles::giveUp();
    AddHero(hero);
    prepareBosses(Maps::GuardiansSteps);
    const Platform platform{
        .id = Id, .x = m.x, .y = m.y, .level = PlatformLevel, .levelSent = PlatformLevel - 1};
    CBaseSoldier* unit = build(platform) ? addBoss(*hero, platform) : nullptr;
    presetHP(unit, m.hp, m.maxHP);
    constexpr double sameHP = 0;
    if (unit) battles().Strengthen(*unit, sameHP, m.bonus / 100.0);
    SetName("");
    SetUserId(Id);
    SetBossMaxHP(m.hp);  // not `m.maxHP`, since the damage is counted from `m.hp`
    BattleHub::get().bosses.push_back({.id = Id, .kind = hero->GetBaseID()});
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
    // Returns the factor for a value that grows by `growth` (in 1/10,000) with each floor after the first.
    const auto factor = [this](int32_t growth) {
        constexpr int32_t whole = 10'000;
        return (whole + growth * (uncharted.floor - 1)) / double(whole);
    };
    uint16_t platformId = 1;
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
        const Platform platform{.id = platformId,
                                .x = spot.x,
                                .y = spot.y,
                                .level = UnchartedPlatformLevel,
                                .levelSent = UnchartedPlatformLevel};
        if (!build(platform)) {
            GameObjectManager::Instance()->DestoryObject(hero);
            continue;
        }
        AddHero(hero);
        if (const CBaseSoldier* unit = addBoss(*hero, platform))
            battles().Strengthen(*unit, factor(settings->AddHpBoss), factor(settings->AddAttBoss));
        BattleHub::get().bosses.push_back({.id = hero->GetID(), .kind = hero->GetBaseID()});
        bosses.push_back(hero);
        ++platformId;
    }
    Battles::begin({.state = StateUnchartedBoss, .enemy = this, .defenders = bosses});
}
