// Connects the game with battles on bases. Modes add their units here, and the battle screen the player's
// soldiers, heroes and spells. His operations go on to the server, and losses to the units' owners.
#pragma once

#include <map>
#include <set>

#include "Classes/Battle/BattleHub.h"
#include "Classes/Battle/HeroRecords.h"
#include "Classes/Battle/OperationBatch.h"
#include "Classes/Battle/kernel/SceneBattleProcessor.h"

class BuildingSkins;
class INode;
class Soldier;

// Makes the monsters that modes send, and shows them on clients.
class MonsterMaker {
public:
    virtual ~MonsterMaker() = default;
    virtual Hero* hero(const HeroSpec& spec, battle::Point at) = 0;  // lives as long as the battle
    virtual Soldier* soldier(uint16_t /*id*/, uint8_t /*level*/, battle::Point) { return nullptr; }
    virtual void allCame(int /*attackers*/) {}  // called when all monsters that the server has sent are added
};

class SceneBattleInterface final : public BattleOwner {
public:
    static SceneBattleInterface* Instance();
    // Without `monsters`, `SpawnSoldier` and `SpawnHero` add nothing.
    explicit SceneBattleInterface(SceneBattleProcessor& battle, MonsterMaker* monsters = nullptr)
        : m_battle(battle), m_monsters(monsters) {}

    // --- Before a battle
    // Sets the battle's seed, and whether operations are sent to the server.
    void SetBattleMode(const MSG_RESP_BATTLE_OPERATION& message);
    bool GetSceneBattleMode() const { return m_operations.synchronised(); }  // whether operations are sent
    // Sets the heroes whom the server allows for the next battle.
    void SetBattleBaseHero(const MSG_RESP_BATTLEBASEHERO& message);
    static constexpr int64_t NoOwner = -1;  // in place of a player's id, for most enemies
    // Sets the owner of the heroes that are added next.
    void ReSetTeamId(int64_t owner) { m_owner = owner; }
    // `plunderScale`: the part of the defender's resources that can be robbed, in 1/10,000.
    void SetDefenderBattlePower(int32_t power, uint16_t plunderScale);
    void InitRegionInfo(int map);    // sets the map under the base, by its number
    void Start(E_Game_State state);  // starts a battle with the player's power and heroes
    // Starts a battle for another attacker: his battle power, and the heroes whom he could send.
    void Start(E_Game_State state, int32_t power, const std::vector<const Hero*>& heroes);

    // --- The player's operations, at the position of `node`. Null or false if one isn't possible.
    CBaseSoldier* AddAttackerSoldier(INode* node, Soldier* soldier);
    CBaseSoldier* AddAttackerHero(INode* node, Hero* hero);
    bool CastMagicFromPlayer(INode* node, uint16_t magic);
    void StopMagicFromPlayer(const INode* node) { m_battle.magic.StopMagicFromPlayer(node); }

    // --- Units that modes add. Null if a unit can't be added. Heroes bring their pets, except those who stay
    // inside a building.
    // A house with its skin and the hero who lives in it: before a Hero Porch, or inside a Carved Post.
    void PushHouse(const EctypeBuilding& house, const BuildingSkins& paint, const Hero* hero,
                   GameObject* shown = nullptr);
    void PushTower(uint16_t tower, const std::vector<const Hero*>& heroes);  // adds a tower's heroes
    // Adds a hero in a dungeon, without the talent that he has drawn. He keeps those of his kind.
    CBaseSoldier* PushDungeonHero(const Hero& hero, uint16_t site);
    // Adds a hero whose HP and attack are `hp` and `attack` percent of the usual values; 0: unchanged.
    CBaseSoldier* PushCampDungeonHero(const Hero& hero, uint16_t site, int hp, int attack);
    CBaseSoldier* PushDefenderHero(const Hero& hero, uint16_t site);  // places him before his porch
    CBaseSoldier* PushDefenderHeroWithPos(const Hero& hero, battle::Point at, int facing);
    // The hero stays inside a tower, or a Carved Post, which may limit his skill level.
    CBaseSoldier* PushHeroBindBuild(const Hero& hero, uint16_t building);
    CBaseSoldier* PushHeroBindTotemBuild(const Hero& hero, uint16_t building);
    CBaseSoldier* PushAttackerHero(const Hero& hero, battle::Point at, int facing);
    // Adds an attacking hero with his pet, and applies the mode's `boost`.
    CBaseSoldier* addAttacker(const Hero& hero, battle::Point at, const HeroBoost& boost = {});
    // Adds a hero of a team at the position of `node`, in modes in which several players fight together.
    CBaseSoldier* TeamDungeonAddAttackerHero(INode* node, Hero* hero);
    // Multiplies HP and attack of a unit that isn't set up yet. Below a millionth: unchanged.
    void Strengthen(const CBaseSoldier& unit, double hp, double attack);
    CBaseSoldier* PushProtector(const ProtectorData& guardian, E_Game_Camp_State camp, int64_t owner);

    // --- Monsters that attack. DefenceWaves.cpp.
    CBaseSoldier* AddMonsterAttackHero(const Hero& hero, battle::Point at);
    CBaseSoldier* AddMonsterAttackSoldier(uint16_t id, uint8_t level, battle::Point at, Soldier* shown);
    void clearAttackers();  // removes the attackers; later heroes are the server's
    battle::Point edge() { return m_battle.region.GetRandPos(); }
    // Adds a monster somewhere near a cell.
    CBaseSoldier* SpawnSoldier(uint16_t id, uint8_t level, battle::Point centre);
    CBaseSoldier* SpawnHero(const HeroSpec& spec, battle::Point centre);
    // Called once all attackers that the server has sent are added.
    void AddMonsterAttackData(int attackers) { allCame(SoldierWave, attackers); }
    void AddHeroAttackData(int attackers) { allCame(HeroWave, attackers); }
    void spawn(const DefenceWave& wave);
    void spawnLegion(const DefenceWave& wave);
    int64_t legionDamage() const;  // returns the HP that the world boss's legion has lost

    // --- Repeats a battle from the operations that the server has got, for tests. Before each frame, `test`
    // does on the battle screen what the player did then.
    RecordedOperations recorded;
    void test(int frame);

    // --- The end
    // True: the attacker has no units left, so the battle ends in two seconds. False: cancels that.
    void InitFinishFlag(bool starts);
    // Sends the player's operations once they fill a batch; with `force` at once.
    void SendRequestOperation(bool force) { m_operations.send(force); }
    int GetBattleTimeMS() const { return m_battle.GetBattleTimeMS(); }
    void GetWBLegionAttackHP();  // reports `legionDamage`

    // --- BattleOwner
    void ClearOperationData() override;
    void InitFinishFlag() override { InitFinishFlag(false); }
    void CheckMagicTouch() override;
    void AddFPS() override { m_operations.nextFrame(); }
    void SendFPS() override;
    void CheckFinishFlag() override;
    bool addDueWave(uint16_t frame) override;
    GameObject* ShowSummoned(const QZ_Hero_Data& data, const CBaseObject& by) override;
    void BattleLosingSoldier(E_Game_Camp_State camp, uint16_t id, uint16_t barracks) override;
    void BattleLosingHero(E_Game_Camp_State camp, uint16_t id) override;
    void BattleLosingBuilding(E_Game_Camp_State camp, uint16_t id, int32_t hp, uint8_t percent) override;
    void MonsterSoldierDead(uint16_t id) override;
    void MonsterHeroDead(uint16_t id) override;
    void SetDamageStar(uint8_t percent, uint8_t stars) override;
    void CheckFinishAttack() override;
    void FinishAttack() override;
    void RequestFinishBattle() override;
    void FlameBattleEnd(bool won) override;

private:
    using enum ClientOperation::Kind;

    bool mayDeploy(const Hero& hero) const;
    // Sets the attacker's battle power, and the sums over all heroes whom he could send.
    void AddAttackerHeroList(int32_t power, const std::vector<const Hero*>& heroes);
    CBaseSoldier* pushDefender(const Hero& hero, const QZ_Hero_Data& data);
    // Adds an attacker.
    CBaseSoldier* addSoldier(uint16_t kind, uint8_t level, battle::Point at, Soldier* shown);
    // Adds the hero's pet beside his unit.
    void addPet(const Hero& hero, CBaseSoldier& unit);
    // Places a hero's unit, and adds his pet. Null stays null.
    CBaseSoldier* stand(const Hero& hero, CBaseSoldier* unit, battle::Point at, int facing);
    static void toScreens(auto&& tell) {
        for (BattleScreen* screen : BattleHub::get().screens) tell(*screen);
    }

    void allCame(uint8_t wave, int attackers);  // `wave`: `SoldierWave` or `HeroWave`
    battle::Point placeNear(battle::Point centre);

    SceneBattleProcessor& m_battle;
    MonsterMaker* m_monsters;
    OperationBatch m_operations{60};       // a batch covers 60 frames: two seconds
    int64_t m_owner = 0;                   // see `ReSetTeamId`
    std::set<int32_t> m_baseHeroes;        // see `SetBattleBaseHero`
    uint8_t m_finishing = 0;               // frames since `InitFinishFlag(true)`; 0: they aren't counted
    int m_legionHeroes = 0;                // how many heroes of the legion have entered so far
    std::map<uint16_t, int32_t> m_legion;  // HP with which the legion's heroes entered, by their number
};
