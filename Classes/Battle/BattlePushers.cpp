// Adds the units of modes to battles on bases: defenders, heroes in towers and totems, attackers at fixed
// places, monsters, and summoned heroes.
#include "Classes/Battle/BattleNodes.h"
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/Buildings.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Logic/Object/GameState.h"
#include "Classes/Logic/Object/Soldier.h"
#include "Classes/Logic/Player/BuildingSkins.h"

using battle::Point;

namespace {

// The kernel doesn't change the hero: it passes him to the display, which moves his figure.
GameObject* shown(const Hero& hero) { return const_cast<Hero*>(&hero); }

// Scales both percentages in `repress`: `raceBonus` in the upper byte, `raceResist` in the lower one.
int32_t boosted(int32_t repress, const HeroBoost& boost) {
    const int bonus = (repress >> 8 & 0xff) * boost.raceBonusPercent / 100;
    const int resist = (repress & 0xff) * boost.raceResistPercent / 100;
    return (bonus & 0xff) << 8 | (resist & 0xff);
}

// Multiplies an attribute of a unit that isn't set up yet.
void multiply(SceneBattleProcessor& battle, const CBaseObject& unit, uint8_t attribute, double factor) {
    battle.SetSceneAddtional(
        {.id = unit.objectId, .camp = unit.camp, .attribute = attribute, .factor = factor});
}

}  // namespace

void SceneBattleInterface::addPet(const Hero& hero, CBaseSoldier& unit) {
    if (!hero.companion) return;
    CBaseSoldier* pet =
        m_battle.CreatePet(petData(*hero.companion, m_owner, unit.primaryId), unit.camp, hero.companion);
    if (!pet) return;
    pet->setPosition(unit.position());
    pet->direction = unit.direction;
    BattleNodes::place(*pet);
}

CBaseSoldier* SceneBattleInterface::stand(const Hero& hero, CBaseSoldier* unit, Point at, int facing) {
    if (!unit) return nullptr;
    unit->setPosition(at);
    unit->direction = uint8_t(facing);
    addPet(hero, *unit);
    return unit;
}

void SceneBattleInterface::Strengthen(const CBaseSoldier& unit, double hp, double attack) {
    using Change = QZ_Scene_Addtional;
    multiply(m_battle, unit, Change::HP, hp);
    multiply(m_battle, unit, Change::MaxHP, hp);
    multiply(m_battle, unit, Change::Attack, attack);
}

// --- Defenders: before their porch, inside a building, or where the mode has put them

CBaseSoldier* SceneBattleInterface::pushDefender(const Hero& hero, const QZ_Hero_Data& data) {
    CBaseSoldier* unit = m_battle.PushDefenderHero(data, shown(hero));
    if (!unit) return nullptr;
    if (data.siteId) BattleNodes::place(*unit);
    addPet(hero, *unit);
    return unit;
}

void SceneBattleInterface::PushHouse(const EctypeBuilding& house, const BuildingSkins& paint,
                                     const Hero* hero, GameObject* shown) {
    const CBaseBuilding* unit = m_battle.PushDungeonBuilding(house, shown);
    if (!unit || !unit->row) return;
    using Change = QZ_Scene_Addtional;
    if (const int percent = paint.GetPlayerBuildSkinAdd(house.staticId, SkinAddsHp); percent > 0)
        for (uint8_t attribute : {Change::HP, Change::MaxHP})
            multiply(m_battle, *unit, Change::OfBuildings + attribute, (100 + percent) / 100.0);
    if (const T_SkillInfo* skill = paint.GetBuildSkinSkillInfo(house.staticId))
        m_battle.SetSceneAddtional(
            {.id = unit->objectId, .camp = unit->camp, .attribute = Change::Skill, .value = skill->Id});
    if (!hero) return;
    if (kindOf(*unit->row) == HouseKind::HeroPorch)
        PushDefenderHero(*hero, house.id);
    else
        PushHeroBindTotemBuild(*hero, house.id);
}

void SceneBattleInterface::PushTower(uint16_t tower, const std::vector<const Hero*>& heroes) {
    std::vector<uint8_t> ids;
    for (const Hero* hero : heroes) {
        PushHeroBindBuild(*hero, tower);
        ids.push_back(uint8_t(hero->GetID()));
    }
    m_battle.region.Server_RespBuildingBindHero(tower, ids);
}

CBaseSoldier* SceneBattleInterface::PushDungeonHero(const Hero& hero, uint16_t site) {
    QZ_Hero_Data data = heroData(hero, m_owner, site);
    data.talentSkillId = data.talentId = 0;
    return pushDefender(hero, data);
}

CBaseSoldier* SceneBattleInterface::PushCampDungeonHero(const Hero& hero, uint16_t site, int hp, int attack) {
    CBaseSoldier* unit = pushDefender(hero, heroData(hero, m_owner, site));
    if (unit) Strengthen(*unit, hp / 100.0, attack / 100.0);
    return unit;
}

CBaseSoldier* SceneBattleInterface::PushDefenderHero(const Hero& hero, uint16_t site) {
    return pushDefender(hero, heroData(hero, m_owner, site));
}

CBaseSoldier* SceneBattleInterface::PushDefenderHeroWithPos(const Hero& hero, Point at, int facing) {
    return stand(hero, m_battle.PushDefenderHero(heroData(hero, m_owner), shown(hero)), at, facing);
}

CBaseSoldier* SceneBattleInterface::PushHeroBindBuild(const Hero& hero, uint16_t building) {
    return m_battle.PushHeroBindBuild(heroData(hero, m_owner, building), shown(hero));
}

CBaseSoldier* SceneBattleInterface::PushHeroBindTotemBuild(const Hero& hero, uint16_t building) {
    const CBaseBuilding* post = m_battle.region.GetBaseBuilding(building);
    const uint8_t postLevel = post ? post->level : uint8_t(0);
    const int skillLevel = skillTables().GetSkillInfo(hero.GetSkillId()) ? hero.GetSkillLvlAll() : 1;
    const uint8_t allowed = heroSkinTables().GetHeroTotemSkillLv(postLevel, uint8_t(skillLevel));
    QZ_Hero_Data data = heroData(hero, m_owner, building);
    data.skillLevel = std::min(data.skillLevel, allowed);
    return m_battle.PushHeroBindBuild(data, shown(hero));
}

CBaseSoldier* SceneBattleInterface::PushProtector(const ProtectorData& guardian, E_Game_Camp_State camp,
                                                  int64_t owner) {
    if (!guardian) return nullptr;
    CBaseSoldier* unit = m_battle.PushProtector(guardian.record(owner), camp);
    if (unit) unit->manaDivisor = guardian.manaDivisor;
    return unit;
}

// --- Attackers

CBaseSoldier* SceneBattleInterface::addSoldier(uint16_t kind, uint8_t level, Point at, Soldier* shown) {
    constexpr uint16_t none = 0;  // no barracks: only defenders have some in a battle
    CBaseSoldier* unit = m_battle.PushSoldier(none, kind, level, shown);
    if (!unit) return nullptr;
    unit->setPosition(at);
    m_battle.AddAttackerSoldier(*unit);
    return unit;
}

CBaseSoldier* SceneBattleInterface::PushAttackerHero(const Hero& hero, Point at, int facing) {
    return stand(hero, m_battle.PushQZHero(heroData(hero, m_owner), shown(hero)), at, facing);
}

CBaseSoldier* SceneBattleInterface::addAttacker(const Hero& hero, Point at, const HeroBoost& boost) {
    QZ_Hero_Data data = heroData(hero, m_owner);
    data.repress = boosted(data.repress, boost);
    CBaseSoldier* unit = m_battle.PushQZHero(data, shown(hero));
    if (!unit) return nullptr;
    if (boost.percent >= 0) Strengthen(*unit, boost.percent / 100.0, boost.percent / 100.0);
    unit->setPosition(at);
    m_battle.AddAttackerHero(*unit);
    addPet(hero, *unit);
    return unit;
}

CBaseSoldier* SceneBattleInterface::TeamDungeonAddAttackerHero(INode* node, Hero* hero) {
    const int state = gameState();
    if (!node || !hero || (state != StateTeamDungeon && state != StateCoopRoom)) return nullptr;
    return addAttacker(*hero, BattleNodes::positionOf(*node));
}

CBaseSoldier* SceneBattleInterface::AddMonsterAttackHero(const Hero& hero, Point at) {
    CBaseSoldier* unit = addAttacker(hero, at);
    if (unit) m_operations.markFrame();
    return unit;
}

CBaseSoldier* SceneBattleInterface::AddMonsterAttackSoldier(uint16_t id, uint8_t level, Point at,
                                                            Soldier* shown) {
    CBaseSoldier* unit = addSoldier(id, level, at, shown);
    if (unit) m_operations.markFrame();
    return unit;
}

GameObject* SceneBattleInterface::ShowSummoned(const QZ_Hero_Data& data, const CBaseObject& by) {
    Hero* hero = summoned(data).makeForBattle();
    if (hero) BattleNodes::add(*hero, m_battle.region.stage.GetNodePosition(by), by.direction);
    return hero;
}
