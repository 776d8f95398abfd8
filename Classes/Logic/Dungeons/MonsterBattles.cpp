// Battles of heroes only: against monsters, players and bosses of the sand table, against monsters of the
// uncharted lands, and in best of three. The heroes of both sides are created first, and enter when the
// screen starts their wave.
#include "Classes/Battle/GameInstanceManager.h"
#include "Classes/Battle/SceneBattleBridge.h"
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/StaticDB_ST.h"
#include "Classes/Data/StaticDB_Uncharted.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/TorchScene.h"
#include "Classes/Net/NetCenter/SandTableMessages.h"
#include "Classes/Platform/device/Stage.h"

namespace {

// Owners of heroes in the battle, besides players and `NoOwner`: the attendants of a boss, and a friend who
// helps against him.
constexpr int64_t Attendants = -2, Friend = 1;

// The waves in which the heroes enter: `BossWave` against a boss of the sand table, else `Wave`.
enum Wave { OthersEnter, OwnEnter, Waves };
enum BossWave { BossEnters, AttendantsEnter, FriendsEnter, OwnFollow, BossWaves };

// `skillLevel`: counts from 1, unlike in some of the entries.
template <class Entry>
HeroSpec specOf(const Entry& entry, int skillLevel) {
    HeroSpec spec = HeroSpec::of(entry);
    spec.skillLevel = skillLevel;
    spec.x = entry.x, spec.y = entry.y;
    return spec;
}
HeroSpec specOf(const FoeEntry& entry) { return specOf(entry, entry.skillLevel + 1); }

HeroSpec specOf(const FighterEntry& entry, std::span<const FighterPet> pets) {
    HeroSpec spec = specOf(entry, entry.skillLevel);
    for (const FighterPet& pet : pets)
        if (pet.hero == entry.id && pet.kind)
            spec.pet = {.kind = pet.kind, .id = pet.kind, .level = pet.level, .skillExp = pet.skillExp};
    return spec;
}

// Creates heroes for one side of the battle. Those of an unknown kind are left out.
void join(std::vector<Hero*>& side, const HeroSpec& hero) {
    if (Hero* made = hero.make()) side.push_back(made);
}
void join(std::vector<Hero*>& side, std::span<const FoeEntry> entries) {
    for (const FoeEntry& entry : entries) join(side, specOf(entry));
}
void join(std::vector<Hero*>& side, std::span<const FighterEntry> entries, std::span<const FighterPet> pets) {
    for (const FighterEntry& entry : entries) join(side, specOf(entry, pets));
}

// Gives each heirloom to the first hero with the id in its record.
void arm(const std::vector<Hero*>& side, std::span<const EctypeSoulArms> heirlooms) {
    for (const EctypeSoulArms& heirloom : heirlooms) {
        const auto wearer = std::ranges::find(side, heirloom.hero, &Hero::GetID);
        if (wearer != side.end()) (*wearer)->SetSoulArmsInEctype(heirloom);
    }
}

// Whether the player is on the sand table. In other states, its messages would clear another battle's field.
// Messages that SandTableBattles.cpp passes on need no such test: it passes them on only while the player
// waits for them.
bool isOnSandTable() { return GameLogic::Instance()->GetState() == StateSandTable; }

}  // namespace

// Prepares a battle on the map of this state.
void DungePlayer::clearField(E_Game_State battle) {
    ResetAll();
    SceneBattleInterface::Instance()->InitRegionInfo(gameState(battle).map);
}

// --- The sand table

void DungePlayer::Server_RespSandTableBattle(const MSG_RESP_SAND_TABLE_BATTLE& m) {
    if (m.result) {
        // The server may have another position for the player than this device has.
        RequestSandTableInfo(StaticDB_ST::Instance()->bossVersion());
        return Battles::giveUp();
    }
    if (!Battles::arrived()) return;
    clearField(StateSandTableMonster);
    join(m_others, Message::entries(m.foes, m.foeCount));
    join(m_own, Message::entries(m.own, m.ownCount), Message::entries(m.pets, m.petCount));
    arm(m_own, Message::entries(m.arms, m.armsCount));
    GameLogic::Instance()->SetGameState(StateSandTableMonster);
}

void DungePlayer::Server_RespSandTablePvp(const MSG_RESP_SAND_TABLE_PVP& m) {
    if (!isOnSandTable()) return;
    clearField(StateSandTableMonster);  // also this battle uses the cells of the monsters' map
    join(m_others, Message::entries(m.others, m.otherCount), Message::entries(m.otherPets, m.otherPetCount));
    join(m_own, Message::entries(m.own, m.ownCount), Message::entries(m.ownPets, m.ownPetCount));
}

void DungePlayer::Server_RespSandTablePvpEX(const MSG_RESP_SAND_TABLE_PVP_EX& m) {
    if (!isOnSandTable()) return;
    arm(m_others, Message::entries(m.others, m.otherCount));
    arm(m_own, Message::entries(m.own, m.ownCount));
    if (Battles::arrived()) GameLogic::Instance()->SetGameState(StateSandTablePlayer);
}

void DungePlayer::Server_RespSandTableBoss(const MSG_RESP_SAND_TABLE_BOSS& m) {
    if (!m.boss.kind) return Battles::giveUp();  // the server has refused: the boss has left, for example
    clearField(StateSandTableBoss);
    join(m_others, Message::entries(m.friends, m.friendCount),
         Message::entries(m.friendPets, m.friendPetCount));
    join(m_own, Message::entries(m.own, m.ownCount), Message::entries(m.ownPets, m.ownPetCount));
    join(m_bosses, specOf(m.boss));
    if (m_bosses.empty()) return;  // the boss is of an unknown kind
    join(m_attendants, Message::entries(m.attendants, m.attendantCount));
    SetBossHP(SandTableBoss, m.hp);
    SetBossMaxHP(m.maxHP);
    SetUserId(m.boss.id);
}

void DungePlayer::Server_RespSandTableBossEX(const MSG_RESP_SAND_TABLE_BOSS_EX& m) {
    if (!isOnSandTable()) return;
    arm(m_others, Message::entries(m.friends, m.friendCount));
    arm(m_own, Message::entries(m.own, m.ownCount));
    if (Battles::arrived()) GameLogic::Instance()->SetGameState(StateSandTableBoss);
}

// --- The uncharted lands

void DungePlayer::Server_RespUnchartedBattle(const MSG_RESP_UNCHARTED_BATTLE& m) {
    if (m.result) return;
    if (m.kind == m.Monsters) unchartedMonsters();
    if (m.kind == m.Boss) unchartedBoss();
}

void DungePlayer::unchartedMonsters() {
    if (!uncharted.monsters) return;
    clearField(StateUnchartedMonster);
    // Returns the point on the map for a position in the line-ups; none if the table doesn't have it.
    const auto pointOf = [](int position) -> std::optional<battle::Point> {
        const T_Positon* cell = StaticDB_Uncharted::Instance()->GetBattlePosition(uint8_t(position));
        if (!cell) return {};
        const SceneStage& stage = SceneBattleProcessor::Instance()->region.stage;
        return stage.GetMapPositionByCell(int(cell->PosX), int(cell->PosY), SceneStage::Centre);
    };
    for (const auto& entry : Message::entries(uncharted.monsters->monsters, uncharted.monsters->count)) {
        const auto at = pointOf(entry.position + StaticDB_Uncharted::MonsterPositions);
        if (!at) continue;
        HeroSpec spec = HeroSpec::of(entry);
        spec.skillLevel = entry.skillLevel;
        spec.soulArms = entry.arms;
        spec.x = uint16_t(at->x), spec.y = uint16_t(at->y);
        spec.pet = {
            .kind = entry.pet, .id = entry.pet, .level = entry.petLevel, .skillLevel = entry.petSkillLevel};
        join(m_others, spec);
    }
    for (size_t i = 0; i < uncharted.team.size(); ++i) {
        const Hero* own = uncharted.team[i] > 0 ? ownHero(uint32_t(uncharted.team[i])) : nullptr;
        const auto at = pointOf(int(i + 1));
        Hero* hero = own && at ? own->Clone() : nullptr;
        if (!hero) continue;
        hero->SetPos(uint16_t(at->x), uint16_t(at->y));
        if (own->companion) hero->companion = own->companion->Clone();
        m_own.push_back(hero);
    }
    if (Battles::arrived()) GameLogic::Instance()->SetGameState(StateUnchartedMonster);
}

// --- Best of three

void DungePlayer::ShowBest3Round(int round, const Best3Side& side) {
    SceneBattleProcessor::Instance()->EndBattle();
    clearField(StateBestOfThree);
    const SceneStage& stage = SceneBattleProcessor::Instance()->region.stage;
    constexpr bool others = false, own = true;
    for (const HeroSpec& hero : side(others, stage)) join(m_others, hero);
    for (const HeroSpec& hero : side(own, stage)) join(m_own, hero);
    SceneManager* scenes = SceneManager::GetInstance();
    const bool goesOn = GameLogic::Instance()->GetState() == StateBestOfThree;
    GameLogic::Instance()->SetGameState(StateBestOfThree);
    auto* ground =
        dynamic_cast<TorchScene*>(scenes->GetScene(SceneKind::HeroBattle, gameState(StateBestOfThree).map));
    if (!ground) return;
    if (goesOn) {  // the state doesn't change, so the new map has to be shown here
        Stage::Instance()->SetMap(ground->GetMapLayer());
        scenes->InitCurScene();
    }
    ground->ShowMapNode(round - 1);
}

// --- Waves

int DungePlayer::GetWaitingEnterHeroCount(int wave) const {
    switch (GameLogic::Instance()->GetState()) {
        case StateSandTableMonster:
        case StateSandTablePlayer:
        case StateBestOfThree:
        case StateUnchartedMonster: return wave < Waves;
        case StateSandTableBoss: return wave < BossWaves;
        default: return 0;
    }
}

void DungePlayer::guard(const Heroes& side, E_Game_Camp_State camp, int64_t owner) {
    SceneBattleInterface::Instance()->PushProtector(
        GameInstanceManager::GetProtectorData({side.begin(), side.end()}), camp, owner);
}

void DungePlayer::enter(const Heroes& side, E_Game_Camp_State camp, int64_t owner,
                        const std::function<void(Hero&)>& push) {
    SceneBattleInterface::Instance()->ReSetTeamId(owner);
    for (Hero* hero : side) push(*hero);
    if (owner != Attendants) guard(side, camp, owner);
}

void DungePlayer::DoSandTableHeroEnter(int wave) {
    SceneBattleBridge* bridge = SceneBattleBridge::Instance();
    if (wave == OthersEnter)
        enter(m_others, CampDefender, NoOwner, [=](Hero& hero) { bridge->PushSandTableDefendHero(hero); });
    if (wave == OwnEnter)
        enter(m_own, CampAttacker, ownId(), [=](Hero& hero) { bridge->PushSandTableAttackHero(hero); });
}

void DungePlayer::DoSandTableBossEnter(int wave) {
    constexpr bool ofFriend = true;
    SceneBattleBridge* bridge = SceneBattleBridge::Instance();
    if (wave == BossEnters)
        enter(m_bosses, CampDefender, NoOwner, [=, this](Hero& hero) {
            presetHP(bridge->PushSandTableBoss(hero), GetBossHP(SandTableBoss), GetBossMaxHP());
        });
    if (wave == AttendantsEnter)
        enter(m_attendants, CampDefender, Attendants,
              [=](Hero& hero) { bridge->PushSandTableBossAttendants(hero); });
    if (wave == FriendsEnter)
        enter(m_others, CampAttacker, Friend,
              [=](Hero& hero) { bridge->PushSandTableBossAttackHero(hero, ofFriend); });
    if (wave == OwnFollow)
        enter(m_own, CampAttacker, ownId(),
              [=](Hero& hero) { bridge->PushSandTableBossAttackHero(hero, !ofFriend); });
}

void DungePlayer::DoBest3HeroEnter(int wave) {
    SceneBattleBridge* bridge = SceneBattleBridge::Instance();
    if (wave == OthersEnter)
        enter(m_others, CampDefender, NoOwner, [=](Hero& hero) { bridge->PushBest3DefendHero(hero); });
    if (wave == OwnEnter)
        enter(m_own, CampAttacker, ownId(), [=](Hero& hero) { bridge->PushBest3AttackHero(hero); });
}

void DungePlayer::DoUnchartedHeroEnter(int wave) {
    SceneBattleBridge* bridge = SceneBattleBridge::Instance();
    if (wave == OthersEnter)
        enter(m_others, CampDefender, NoOwner,
              [=, this](Hero& hero) { bridge->PushUnchartedDefendHero(hero, uncharted.floor); });
    if (wave == OwnEnter)
        enter(m_own, CampAttacker, ownId(), [=](Hero& hero) { bridge->PushUnchartedAttackHero(hero); });
}
