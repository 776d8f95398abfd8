// A battle on a base. It runs in frames of a thirtieth of a second, and in every sixth its units think. Start
// with `Run` and `Process` in SceneBattleProcessor.cpp; the rest is in:
//
//     SetUp.cpp        units become ready to fight, and the sides' strength is weighed
//     UnitStep.cpp     a unit chooses its target, walks there, strikes
//     Strike.cpp       what a blow does
//     Towers.cpp       towers, their shells, traps and totems
//     Defenders.cpp    barracks and hero sites, and pets
//     Losses.cpp       who is lost, how much is destroyed and robbed
#pragma once

#include <optional>
#include <utility>

#include "Classes/Battle/kernel/Battle.h"
#include "Classes/Battle/kernel/BattleOwner.h"

class SceneBattleProcessor final : public Battle {
public:
    // The game's instance, made in Classes/Battle/GameBattles.cpp.
    static SceneBattleProcessor* Instance();

    SceneBattleProcessor(const BattleTables& tables, AStarWalk& walk, BattleOwner* owner = nullptr);

    void setOwner(BattleOwner* owner);  // null: the callbacks do nothing

    // --- The life of a battle: the map, its units, the seed; then it starts, and runs until the rules of
    // the mode or the mode itself end it.
    void InitRegionInfo(const CBaseAreaInfo& area);
    void StartBattle(E_Game_State mode);
    void Run();       // one frame
    int EndBattle();  // returns `GetBattleTimeMS()`
    bool IsEnd() const { return m_mode == StateNone; }

    // --- Units. Some may come while it runs.
    CBaseBuilding* PushDungeonBuilding(const EctypeBuilding& entry, GameObject* shown = nullptr);
    CBaseSoldier* PushSoldier(uint16_t barracks, uint16_t id, uint8_t level, GameObject* shown = nullptr);
    // Adds an attacking hero. After placing him, call `AddAttackerHero` if the battle is running.
    CBaseSoldier* PushQZHero(const QZ_Hero_Data& data, GameObject* shown = nullptr);
    CBaseSoldier* PushDefenderHero(const QZ_Hero_Data& data, GameObject* shown = nullptr);
    CBaseSoldier* PushHeroBindBuild(const QZ_Hero_Data& data, GameObject* shown = nullptr);
    CBaseSoldier* PushProtector(const QZ_Hero_Data& data, E_Game_Camp_State camp,
                                GameObject* shown = nullptr);
    CBaseSoldier* CreateHero(const QZ_Hero_Data& data, GameObject* shown, CBaseObject* beside,
                             E_Game_Camp_State camp) override;
    CBaseSoldier* CreatePet(const QZ_Hero_Data& data, E_Game_Camp_State camp, GameObject* shown = nullptr);
    // Sends a unit into the running attack, after it was pushed and placed.
    void AddAttackerSoldier(CBaseSoldier& soldier);
    void AddAttackerHero(CBaseSoldier& hero);
    void ClearBattleObject(E_Game_Camp_State camp);  // removes the side's units

    // --- Conditions of the mode, before the start
    bool SetSceneAddtional(const QZ_Scene_Addtional& change) { return operation.additional.set(change); }
    void SetLeagueHeroAddin(int attackPercent, int hpPercent) {
        m_leagueAttack = attackPercent, m_leagueHP = hpPercent;
    }
    void SetPlunderScale(uint16_t scale) { m_plunderScale = scale; }  // in 1/10000 of what a building stores

    // --- Operations of the player
    void PlayerOperationInit() { NextRandomize(); }  // called before the player casts a spell
    // Draws a random number below `n`; 0: below 1000. The server compares such numbers with its own.
    uint16_t GetRandCheck(int n = 0) { return uint16_t(walk.randGet(n ? n : 1000)); }

    // --- State of the battle
    int GetBattleTime() const { return int(m_time / 1000); }
    int GetBattleTimeMS() const;  // on the attacker's clock: see `SetBattleBegin`
    void SetBattleBegin() override;
    int GetRevivalBossNum() const { return m_bossDeaths; }  // deaths of bosses, in modes whose bosses return
    void InitRevivalBossNum() { m_bossDeaths = 0; }
    using Robbed = std::map<uint16_t, int32_t>;  // by building
    const Robbed& GetRobMoney() const { return m_robbedMoney; }
    const Robbed& GetRobCrystal() const { return m_robbedCrystal; }
    struct Loot {
        Robbed money, crystal;
    };
    // The loot since the last call.
    Loot TakeRobbed() { return {std::exchange(m_robbedMoney, {}), std::exchange(m_robbedCrystal, {})}; }

private:
    void Reset();
    void Process();          // the AI step
    bool isOver();           // whether the battle is over; first adds a wave of monsters if one is due
    void HumanBattleStop();  // counts the last frames, and ends the battle after them

    // --- SetUp.cpp
    void BattleInit();
    void BuildingInit(CBaseBuilding& building);
    uint16_t trapInit(CBaseBuilding& trap);  // returns the kind of a totem's hero; 0 for other traps
    void SoldierInit(CBaseSoldier& soldier, E_Game_Camp_State camp);
    void HeroInit(CBaseSoldier& hero, bool joins);
    // Whether a hero joins the battle, or stays inside a totem.
    static constexpr bool Joins = true, StaysInside = false;
    void ProtectorInit(CBaseSoldier& protector);
    void BuildingBindHero(CBaseBuilding& tower);  // adds the bonuses of its heroes
    uint16_t GetBuildingBindHerosValue(const CBaseBuilding& tower) const;
    srt_BattleFunction HeroStrengthInit() const;  // compares the strength of both sides

    // --- UnitStep.cpp
    void AttackerAI();
    void GameObjectRun(CBaseSoldier& unit, E_Game_Camp_State enemies);  // the AI step of one unit
    void AttackerTargetTo(CBaseSoldier& attacker);                      // chooses the first target
    void chooseTarget(CBaseSoldier& unit, E_Game_Camp_State enemies);
    // Chooses the cell of the unit's target to which the unit walks. `targetCell` returns this cell later.
    battle::Point GetAttackCell(battle::Point from, CBaseSoldier& unit);
    battle::Point targetCell(const CBaseSoldier& unit) const;
    void approach(CBaseSoldier& unit, battle::Point from, battle::Point to, E_Game_Camp_State enemies);
    struct Way {
        bool moves = false;
        std::optional<battle::Point> wall;  // the wall that blocks the path, if there is one
    };
    Way AttackerWalk(CBaseSoldier& unit, battle::Point from, battle::Point to, uint8_t range,
                     bool wallsAreDear);
    void flyTo(CBaseSoldier& unit, battle::Point cell);
    // Sends a defender, who can jump over walls, on a path. `anySpot`: to any spot of its cells, not only to
    // their corners. False if there is no path.
    bool defenderWalk(CBaseSoldier& unit, battle::Point from, battle::Point to, uint8_t range,
                      bool anySpot = true);
    bool pathEndsInRange(const CBaseSoldier& unit, battle::Point cell) const;
    void goOn(CBaseSoldier& unit);

    // --- Strike.cpp
    void DealAttackDamage(CBaseObject& attacker, CBaseObject& target, const Blow& blow);
    // The attacker whom this defender has struck may turn against him.
    void DealAttackerHatred(CBaseSoldier& defender);

    // --- Towers.cpp
    struct Shot {
        CBaseBuilding* tower;
        battle::Point cell;
        uint8_t shells, countdown;  // `shells`: how many will still land; `countdown`: frames until the next
    };
    void TrapBomb();  // sets off the first trap that an attacker has reached
    bool detonate(CBaseBuilding& trap, CBaseSoldier& victim);
    void castTotem(CBaseBuilding& totem, CBaseSoldier& victim);
    void FortificationAI();  // the AI step of all towers
    void towerStep(CBaseBuilding& tower);
    void shoot(CBaseBuilding& tower, battle::Point cell);
    void BarbetteFly();                  // counts the frames until shells land
    void BarbetteCallBack();             // lands the shells whose time has come
    void CallbackFight(uint16_t tower);  // called when a shell of this tower lands
    // Strikes the attackers around a cell, or around the building itself. Returns whether there were any.
    bool FortificationRun(CBaseBuilding& building, std::optional<battle::Point> impact, uint8_t radius);

    // --- Defenders.cpp
    void BarrackAlert();  // soldiers attack the enemies that their barracks sees, or return to it
    // Heroes attack the enemies that their porch sees, or stay near it. Heroes without a porch attack all.
    void HeroAlert();
    void DefenderRun(CBaseSoldier& defender, const std::vector<CBaseSoldier*>& foes);
    // Sends soldiers without enemies back to their barracks.
    void SoldierBack(const SceneBattlePolicy::Alert& home, const std::vector<CBaseSoldier*>& soldiers);
    void roam(CBaseSoldier& hero, const SceneBattlePolicy::Alert& site);
    void PetRun();
    void followOwner(CBaseSoldier& pet, CBaseSoldier& owner);

    // --- Losses.cpp
    void FightLossTotal(CBaseObject& unit) override;
    void buildingLost(CBaseBuilding& building);
    int32_t CalculateResource(CBaseObject& unit) override;
    void AttackerNone();  // called when a wall has fallen: attackers of other walls choose new targets
    void AddRevivalBossNum(const CBaseObject& unit) override;

    BattleOwner* m_owner;
    uint16_t m_beginFrame;    // the frame in which the attacker's clock started
    uint8_t m_finishing = 0;  // frames since the end was decided

    // Sums of the maximum HP of the defender's buildings without walls and traps: of all, and of the
    // destroyed ones.
    int64_t m_countedHP = 0, m_destroyedHP = 0;
    bool m_mainBuildingFell = false;
    uint16_t m_plunderScale = 0;  // see `SetPlunderScale`
    Robbed m_robbedMoney, m_robbedCrystal;
    int m_leagueAttack = 0, m_leagueHP = 0;  // percent that attacking heroes gain in the league
    int m_bossDeaths = 0;
    std::map<uint16_t, std::vector<Shot>> m_shots;  // by the tower's object id
};
