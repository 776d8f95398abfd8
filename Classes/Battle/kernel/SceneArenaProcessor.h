// A battle between two line-ups of heroes. They walk along three roads towards the other side's main building
// and fight whomever they meet; the side whose building falls has lost.
#pragma once

#include <array>
#include <vector>

#include "Classes/Battle/kernel/Battle.h"

// The arena's three roads: points in map units, from the attackers' side to the defenders'.
using ArenaRoads = std::array<std::vector<battle::GridPoint>, 3>;

// Callbacks of an arena battle: its course for the screen, and its frames for the server.
class ArenaOwner {
public:
    virtual ~ArenaOwner() = default;
    virtual void AddFPS() {}  // at the end of every frame
    // The maximum and the current HP of a side's main building.
    virtual void InitArenaProgressMax(E_Game_Camp_State, int32_t /*hp*/) {}
    virtual void SetArenaProgress(E_Game_Camp_State, int32_t /*hp*/) {}
    virtual void ArenaBattleEnd(E_Game_Camp_State /*winner*/) {}
    // Makes the figure of a summoned hero.
    virtual GameObject* ShowSummoned(const QZ_Hero_Data&, const CBaseObject& /*by*/) { return nullptr; }
};

class SceneArenaProcessor final : public Battle {
public:
    // The game's instance, made in Classes/Battle/GameBattles.cpp.
    static SceneArenaProcessor* Instance();

    SceneArenaProcessor(const BattleTables& tables, AStarWalk& walk, ArenaOwner* owner = nullptr);

    void setOwner(ArenaOwner* owner);  // null: the callbacks do nothing

    // --- Before the start: the ground, the heroes on their roads, one building for each side
    void InitRegionInfo(const CBaseAreaInfo& area) { region.InitRegionInfo(area); }
    CBaseSoldier* PushHero(const QZ_Hero_Data& data, E_Game_Camp_State camp, GameObject* shown = nullptr);
    CBaseSoldier* CreatePet(const QZ_Hero_Data& data, E_Game_Camp_State camp, GameObject* shown = nullptr);
    CBaseSoldier* PushProtector(const QZ_Hero_Data& data, E_Game_Camp_State camp,
                                GameObject* shown = nullptr);
    CBaseBuilding* PushBuilding(const EctypeBuilding& entry, E_Game_Camp_State camp,
                                GameObject* shown = nullptr);
    // Sets the ranks of both sides. Heroes of the side with the higher rank are stronger by the difference,
    // in percent.
    void SetNobilityPower(int32_t attacker, int32_t defender) {
        operation.SetNobilityPower(attacker, defender);
    }

    void StartBattle(const ArenaRoads& roads);
    void Run();  // one frame
    // Runs the next five seconds of the battle, up to three minutes in all. True when it is over.
    bool ResumeBattle();
    void EndBattle(bool report);  // `report`: tells the owner who has won
    bool IsEnd() const { return m_state == NotRunning; }

    E_Game_Camp_State GetWinner() const;  // the defender, unless his main building has fallen
    // Sets a hero's path to his road, beginning at his own side.
    static void RunWalk(CBaseSoldier& hero, const ArenaRoads& roads);
    CBaseBuilding* GetBuilding(E_Game_Camp_State camp) const { return m_main[camp]; }
    // Draws a random number, which the server compares with its own.
    uint16_t GetRandCheck() { return uint16_t(walk.randGet(300)); }

    // Summons a hero. He follows the path of `beside`, or of its hero if that is a pet.
    CBaseSoldier* CreateHero(const QZ_Hero_Data& data, GameObject* shown, CBaseObject* beside,
                             E_Game_Camp_State camp) override;

private:
    enum State : uint8_t {
        NotRunning,
        Running,
        Finishing,  // a main building has fallen
    };

    // `counts`: whether the hero's strength counts for his side. That of pets and summoned heroes doesn't.
    void HeroInit(CBaseSoldier& hero, bool counts);
    static constexpr bool Counts = true, DoesNotCount = false;
    void ProtectorInit(CBaseSoldier& protector);
    void BuildingInit(CBaseBuilding& building);

    void Processor();                        // the AI step
    void RunBattle(E_Game_Camp_State camp);  // the AI step of one side's heroes
    void seekTarget(CBaseSoldier& hero);
    void stand(CBaseSoldier& hero);  // stops him, but he keeps his path
    void PetRun();                   // the AI step of pets
    void followOwner(CBaseSoldier& pet, const CBaseSoldier& owner);
    void StopWalk();  // stops all heroes, and clears their paths
    void showProgress();
    void FightLossTotal(CBaseObject& unit) override { unit.lossCounted = true; }

    ArenaOwner* m_owner;
    State m_state = NotRunning;
    uint8_t m_finishing = 0;                 // frames since a main building has fallen
    std::array<CBaseBuilding*, 2> m_main{};  // by camp
    std::array<int32_t, 2> m_heroHP{};       // by camp; the main buildings' HP follow from it
    srt_BattleFunction m_balance;            // the line-ups' strength, while they are set up
};
