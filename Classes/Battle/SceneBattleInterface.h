// The way from the game into battles on bases. Modes bring their units here, the battle screen deploys the
// player's soldiers, heroes and spells; whatever he does goes to the server, and whoever falls to his owner.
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

// Makes those who come by themselves, and shows them where somebody looks on.
class MonsterStage {
public:
    virtual ~MonsterStage() = default;
    virtual Hero* hero(const HeroSpec& spec, battle::Point at) = 0;  // lives as long as the battle
    virtual Soldier* soldier(uint16_t /*id*/, uint8_t /*level*/, battle::Point) { return nullptr; }
    virtual void allCame(int /*attackers*/) {}  // of a message of the server
};

class SceneBattleInterface final : public BattleOwner {
public:
    static SceneBattleInterface* Instance();
    // Without a stage nobody comes by himself.
    explicit SceneBattleInterface(SceneBattleProcessor& battle, MonsterStage* stage = nullptr)
        : m_battle(battle), m_stage(stage) {}

    // --- Before a battle
    void SetBattleMode(const MSG_RESP_BATTLE_OPERATION& message);  // its seed, and whether the server listens
    bool GetSceneBattleMode() const { return m_operations.synchronised(); }
    // The heroes whom the player may send.
    void SetBattleBaseHero(const MSG_RESP_BATTLEBASEHERO& message);
    // Whose the heroes are that come next; -1 for the server's.
    void ReSetTeamId(int64_t owner) { m_owner = owner; }
    void SetDefenderBattlePower(int32_t power, uint16_t plunderScale);
    void InitRegionInfo(int map);
    void Start(E_Game_State state);  // the player sets out
    // Somebody of that power, who could send these heroes.
    void Start(E_Game_State state, int32_t power, const std::vector<const Hero*>& heroes);

    // --- What the player does. The node stands where he has tapped. Null where it isn't allowed.
    CBaseSoldier* AddAttackerSoldier(INode* node, Soldier* soldier);
    CBaseSoldier* AddAttackerHero(INode* node, Hero* hero);
    bool CastMagicFromPlayer(INode* node, uint16_t magic);
    void StopMagicFromPlayer(const INode* node) { m_battle.magic.StopMagicFromPlayer(node); }

    // --- Whom the modes bring. Each has his pet with him. Null for those for whom there is no place.
    // A house of somebody's town, with its paint and whoever lives in it: before his porch, or inside of his post.
    void PushHouse(const EctypeBuilding& house, const BuildingSkins& paint, const Hero* hero,
                   GameObject* shown = nullptr);
    void PushTower(uint16_t tower, const std::vector<const Hero*>& heroes);  // with all who are in it
    // In dungeons, where no talent counts.
    CBaseSoldier* PushDungeonHero(const Hero& hero, uint16_t site);
    // With these percentages of his HP and his attack; 0 leaves them.
    CBaseSoldier* PushCampDungeonHero(const Hero& hero, uint16_t site, int hp, int attack);
    CBaseSoldier* PushDefenderHero(const Hero& hero, uint16_t site);  // before his porch
    CBaseSoldier* PushDefenderHeroWithPos(const Hero& hero, battle::Point at, int facing);
    // He stays inside of a tower, or of a carved post, which may hold his skill down.
    CBaseSoldier* PushHeroBindBuild(const Hero& hero, uint16_t building);
    CBaseSoldier* PushHeroBindTotemBuild(const Hero& hero, uint16_t building);
    CBaseSoldier* PushAttackerHero(const Hero& hero, battle::Point at, int facing);
    // Comes to attack with his pet, and with what the mode changes on him.
    CBaseSoldier* attack(const Hero& hero, battle::Point at, const HeroBoost& boost = {});
    // Another player's, who fights beside us, where his node stands.
    CBaseSoldier* TeamDungeonAddAttackerHero(INode* node, Hero* hero);
    // Factors, before he is set up. Below a millionth: as he is.
    void Strengthen(const CBaseSoldier& unit, double hp, double attack);
    CBaseSoldier* PushProtector(const ProtectorData& guardian, E_Game_Camp_State camp, int64_t owner);

    // --- Monsters that attack. DefenceWaves.cpp.
    CBaseSoldier* AddMonsterAttackHero(const Hero& hero, battle::Point at);
    CBaseSoldier* AddMonsterAttackSoldier(uint16_t id, uint8_t level, battle::Point at, Soldier* shown);
    void clearAttackers();  // others follow, who are the server's
    battle::Point edge() { return m_battle.region.GetRandPos(); }
    // Somewhere near a cell, on the stage.
    CBaseSoldier* SpawnSoldier(uint16_t id, uint8_t level, battle::Point centre);
    CBaseSoldier* SpawnHero(const HeroSpec& spec, battle::Point centre);
    // Once all of them have come that one message of the server has brought.
    void AddMonsterAttackData(int attackers) { allCame(SoldierWave, attackers); }
    void AddHeroAttackData(int attackers) { allCame(HeroWave, attackers); }
    void spawn(const DefenceWave& wave);
    void spawnLegion(const DefenceWave& wave);
    int64_t legionDamage() const;  // what the world boss's legion has suffered

    // --- The same battle once more, from what the server has heard of it: for tools and tests. Before each frame
    // the player's own battle screen does what was done before it.
    RecordedOperations recorded;
    void test(int frame);

    // --- The end
    // True: the attacker has nobody left, and it ends in two seconds. False: it doesn't, a new one begins.
    void InitFinishFlag(bool starts);
    void SendRequestOperation(bool force) { m_operations.send(force); }
    int GetBattleTimeMS() const { return m_battle.GetBattleTimeMS(); }
    void GetWBLegionAttackHP();  // reports it

    // --- BattleOwner
    void ClearOperationData() override;
    void InitFinishFlag() override { InitFinishFlag(false); }
    void CheckMagicTouch() override;
    void AddFPS() override { m_operations.nextFrame(); }
    void SendFPS() override;
    void CheckFinishFlag() override;
    bool CheckDefendFrame(uint16_t frame) override;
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
    void AddAttackerHeroList(int32_t power, const std::vector<const Hero*>& heroes);
    CBaseSoldier* pushDefender(const Hero& hero, const QZ_Hero_Data& data);
    // Beside its hero, as he stands now.
    void addPet(const Hero& hero, CBaseSoldier& unit);
    // Where the mode wants him, with his pet. Nobody stays nobody.
    CBaseSoldier* stand(const Hero& hero, CBaseSoldier* unit, battle::Point at, int facing);
    static void toScreens(auto&& tell) {
        for (BattleScreen* screen : BattleHub::get().screens) tell(*screen);
    }

    void allCame(uint8_t wave, int attackers);
    battle::Point placeNear(battle::Point centre);

    SceneBattleProcessor& m_battle;
    MonsterStage* m_stage;
    OperationBatch m_operations{60};
    int64_t m_owner = 0;
    std::set<int32_t> m_baseHeroes;
    uint8_t m_finishing = 0;  // frames since nobody was left; 0: somebody is
    int m_legionHeroes = 0;
    std::map<uint16_t, int32_t> m_legion;  // HP of its heroes as they came, by their number
};
