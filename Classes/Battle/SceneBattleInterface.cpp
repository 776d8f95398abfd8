#include "Classes/Battle/SceneBattleInterface.h"

#include "Classes/Battle/BattleHub.h"
#include "Classes/Battle/BattleNodes.h"
#include "Classes/Battle/FightCamera.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/Items.h"
#include "Classes/Logic/Object/GameState.h"
#include "Classes/Logic/Object/Soldier.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/map/SceneMap.h"

using battle::Point;

namespace {

PlayerBase* ownerOf(E_Game_Camp_State camp) {
    return camp == CampAttacker ? GetMainPlayer() : battlePlayer();
}

// Puts monsters on the map that the player sees.
struct ShownMonsters final : MonsterMaker {
    Hero* hero(const HeroSpec& spec, Point at) override {
        Hero* hero = spec.makeForBattle();
        if (hero) BattleNodes::add(*hero, at, Facing::Down);
        return hero;
    }
    Soldier* soldier(uint16_t id, uint8_t level, Point at) override {
        Soldier* soldier = BattleNodes::soldier(id);
        if (soldier) BattleNodes::add(*soldier, level, at);
        return soldier;
    }
    void allCame(int attackers) override {
        constexpr float seconds = 0.6f;
        FightCamera::begin(seconds);
        for (BattleScreen* screen : BattleHub::get().screens) screen->BattleBegin(attackers);
    }
};

}  // namespace

SceneBattleInterface* SceneBattleInterface::Instance() {
    static ShownMonsters monsters;
    static SceneBattleInterface battles(*SceneBattleProcessor::Instance(), &monsters);
    return &battles;
}

// --- Before a battle

void SceneBattleInterface::SetBattleMode(const MSG_RESP_BATTLE_OPERATION& message) {
    m_operations.setMode(message.mode);
    m_battle.SetRandomSeed(message.seed);
}

void SceneBattleInterface::SetBattleBaseHero(const MSG_RESP_BATTLEBASEHERO& message) {
    m_baseHeroes.clear();
    for (uint8_t hero : Message::entries(message.heroes, message.count)) m_baseHeroes.insert(hero);
}

void SceneBattleInterface::SetDefenderBattlePower(int32_t power, uint16_t plunderScale) {
    m_battle.policy.side(CampDefender).power = power;
    m_battle.SetPlunderScale(plunderScale);
}

void SceneBattleInterface::InitRegionInfo(int map) {
    const CBaseAreaInfo* ground = SceneMap::Instance()->GetAreaInfo(map);
    m_battle.InitRegionInfo(ground ? *ground : CBaseAreaInfo{});
    BattleHub::get().map = map;
}

void SceneBattleInterface::Start(E_Game_State state) {
    const Player& player = *GetMainPlayer();
    std::vector<const Hero*> heroes;
    for (const auto& [id, hero] : player.GetHeroList())
        if (m_baseHeroes.contains(int32_t(id))) heroes.push_back(hero);
    Start(state, int32_t(player.GetBattlePower()), heroes);
}

void SceneBattleInterface::Start(E_Game_State state, int32_t power, const std::vector<const Hero*>& heroes) {
    const BattleRules& rules = gameState(state).rules;
    ClearOperationData();
    m_legion.clear();
    m_legionHeroes = 0;
    if (rules.attackerPower) AddAttackerHeroList(power, heroes);
    const T_NobilityInfo* rank = rules.league ? itemTables().GetNobilityInfoByBattlePower(power) : nullptr;
    if (rank) m_battle.SetLeagueHeroAddin(rank->LeagueHeroAttack, rank->LeagueHeroHP);
    m_battle.StartBattle(state);
}

void SceneBattleInterface::AddAttackerHeroList(int32_t power, const std::vector<const Hero*>& heroes) {
    m_battle.policy.side(CampAttacker).power = power;
    int heroPower = 0, levels = 0;
    for (const Hero* hero : heroes) {
        CBaseSoldier probe(UnitType::Hero);
        probe.staticId = hero->GetBaseID();
        probe.level = uint8_t(hero->GetLvl());
        probe.skillId = hero->GetSkillId();
        heroPower += m_battle.GetHeroBattlePower(probe);
        levels += probe.level;
    }
    m_battle.region.attackerHeroPower = heroPower;
    m_battle.region.attackerHeroLevel = levels;
}

// --- What the player does

CBaseSoldier* SceneBattleInterface::AddAttackerSoldier(INode* node, Soldier* soldier) {
    if (!node || !soldier) return nullptr;
    const uint16_t kind = soldier->GetBaseID();
    CBaseSoldier* unit = addSoldier(kind, GetMainPlayer()->GetBattleSoldierLevel(kind),
                                    BattleNodes::positionOf(*node), soldier);
    if (unit) m_operations.add(SoldierDeployed, kind, unit->position());
    return unit;
}

bool SceneBattleInterface::mayDeploy(const Hero& hero) const {
    const BattleHeroes rule = gameState(gameState()).heroes;
    if (rule == BattleHeroes::All) return true;
    const PlayerBase* enemy = battlePlayer();
    const bool isPractice = enemy && enemy->GetUserId() == 0;
    if (rule == BattleHeroes::ListedOrDungeon && isPractice) return true;
    return m_baseHeroes.contains(hero.GetID());
}

CBaseSoldier* SceneBattleInterface::AddAttackerHero(INode* node, Hero* hero) {
    if (!node || !hero || !mayDeploy(*hero)) return nullptr;
    const auto& boost = BattleHub::get().mode(gameState()).boost;
    CBaseSoldier* unit =
        addAttacker(*hero, BattleNodes::positionOf(*node), boost ? boost(*hero) : HeroBoost());
    if (!unit) return nullptr;
    m_operations.add(HeroDeployed, uint16_t(hero->GetID()), unit->position());
    return unit;
}

bool SceneBattleInterface::CastMagicFromPlayer(INode* node, uint16_t magic) {
    if (!node) return false;
    const Point at = BattleNodes::positionOf(*node);
    m_battle.PlayerOperationInit();
    const bool cast = m_battle.magic.CastMagicFromPlayer(node, magic, at);
    // Recorded even if the spell wasn't cast: `PlayerOperationInit` has changed the random seed all the same.
    m_operations.add(SpellCast, magic, at);
    return cast;
}

// Some spells follow the player's finger.
void SceneBattleInterface::CheckMagicTouch() {
    const auto& spells = m_battle.magic.playerSpells();
    for (size_t slot = 0; slot < spells.size(); ++slot) {
        const PlayerSpell& spell = spells[slot];
        if (!spell.isCast() || !spell.node) continue;
        const Point at = BattleNodes::positionOf(*spell.node);
        if (at == spell.position()) continue;
        m_battle.magic.SetMagicPostion(int(slot), at);
        m_operations.add(SpellMoved, uint16_t(slot), at);
    }
}

void SceneBattleInterface::test(int frame) { GetMainPlayer()->BattleByFPS(frame); }

// --- Sending operations

void SceneBattleInterface::ClearOperationData() { m_operations.clear(); }

void SceneBattleInterface::SendFPS() {
    if (!m_operations.wantsCheck()) return;
    m_operations.check(m_battle.GetRandCheck());
    m_operations.send();
}

// --- Losses

void SceneBattleInterface::BattleLosingSoldier(E_Game_Camp_State camp, uint16_t id, uint16_t barracks) {
    constexpr int notKnown = -1;
    const bool hasNone = camp == CampAttacker && barracks == NoBarracks;
    if (PlayerBase* owner = ownerOf(camp)) owner->BattleLosingSoldier(id, hasNone ? notKnown : barracks);
}

void SceneBattleInterface::BattleLosingHero(E_Game_Camp_State camp, uint16_t id) {
    if (PlayerBase* owner = ownerOf(camp)) owner->BattleLosingHero(id);
}

void SceneBattleInterface::BattleLosingBuilding(E_Game_Camp_State camp, uint16_t id, int32_t hp,
                                                uint8_t percent) {
    if (PlayerBase* owner = ownerOf(camp)) owner->BattleLosingBuilding(id, hp, percent);
}

void SceneBattleInterface::MonsterSoldierDead(uint16_t id) {
    toScreens([id](BattleScreen& screen) { screen.MonsterSoldierDead(id); });
}

void SceneBattleInterface::MonsterHeroDead(uint16_t id) {
    toScreens([id](BattleScreen& screen) { screen.MonsterHeroDead(id); });
}

void SceneBattleInterface::SetDamageStar(uint8_t percent, uint8_t stars) {
    toScreens([=](BattleScreen& screen) { screen.SetDamageStar(percent, stars); });
}

void SceneBattleInterface::CheckFinishAttack() { GetMainPlayer()->CheckFinishAttack(); }

// --- The end

void SceneBattleInterface::InitFinishFlag(bool starts) {
    if (!starts)
        m_finishing = 0;
    else if (!m_finishing)
        m_finishing = 1;
}

void SceneBattleInterface::CheckFinishFlag() {
    constexpr uint8_t LastFrame = 59;  // frames to wait before the end: almost two seconds
    if (!m_finishing) return;
    if (m_finishing < LastFrame) {
        ++m_finishing;
        return;
    }
    m_finishing = 0;
    FinishAttack();
}

void SceneBattleInterface::FinishAttack() {
    if (const auto& finish = BattleHub::get().mode(gameState()).finishAttack)
        finish();
    else
        GetMainPlayer()->FinishAttack();
}

void SceneBattleInterface::RequestFinishBattle() {
    toScreens([](BattleScreen& screen) { screen.RequestFinishBattle(); });
}

void SceneBattleInterface::FlameBattleEnd(bool won) {
    constexpr bool force = true;
    SendRequestOperation(force);
    if (const auto& end = BattleHub::get().flameBattleEnd) end(won);
}
