// Starts arena battles from two queues of heroes. Reports the course to the arena's screen, and the player's
// operations to the server.
#pragma once

#include <array>
#include <optional>
#include <vector>

#include "Classes/Battle/OperationBatch.h"
#include "Classes/Battle/kernel/SceneArenaProcessor.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"

class INode;

// The arena's screen, which shows the course of a battle or replay.
class ArenaScreen {
public:
    virtual ~ArenaScreen() = default;
    // The maximum and the current HP of a side's main building.
    virtual void InitArenaProgressMax(E_Game_Camp_State camp, int32_t hp) = 0;
    virtual void SetArenaProgress(E_Game_Camp_State camp, int32_t hp) = 0;
    // `honor`: see `SceneArenaRoad::GetHonor`. `won`: whether the attacker has won.
    virtual void ArenaBattleEnd(int32_t honor, bool won) = 0;
    // Called when a hero of that camp enters in a replay.
    virtual void SetSendHeroInfo(E_Game_Camp_State, uint16_t /*kind*/, int /*level*/) {}
    // The battle power of a ranked opponent; 0 against friends and in practice.
    virtual int32_t opponentPower() const { return 0; }
};

class SceneArenaInterface final : public ArenaOwner {
public:
    static SceneArenaInterface* Instance();
    explicit SceneArenaInterface(SceneArenaProcessor& battle) : m_battle(battle) {}

    ArenaScreen* screen = nullptr;  // the arena's screen while it is open

    // --- Before the battle
    // Sets the seed of the random numbers, and whether the player's operations are sent to the server.
    void SetBattleMode(const MSG_RESP_BATTLE_OPERATION& message);
    // Sets the battle power of both players. The side whose power gives the higher rank is stronger.
    void SetNobilityPower(int32_t ownPower, int32_t enemyPower);
    // Whether the server gets the player's operations, to compute the battle again.
    bool GetArenaBattleMode() const { return m_operations.synchronised(); }
    // Queue heroes for the next battle. An attacker begins where his `node` is on the map, a defender at a
    // random position on his square. `slot`: the number of the hero's square and of his road.
    void AddDefenderHero(INode* node, Hero* hero, uint8_t slot) {
        if (node && hero) add(CampDefender, *hero, slot);
    }
    void AddAttackerHero(INode* node, Hero* hero, uint8_t slot);
    void ResetAttackerHero() { m_queues[CampAttacker].clear(); }
    // Without `at`, the hero gets a random position on the square at the start of his road.
    void add(E_Game_Camp_State camp, Hero& hero, uint8_t slot, std::optional<battle::Point> at = {}) {
        m_queues[camp].push_back(
            {&hero, slot, at, uint8_t(camp == CampAttacker ? Facing::Right : Facing::Left)});
    }

    // Starts the battle of the queued heroes. `attacker`: the owner of those who attack. False if a battle is
    // running already.
    bool StartBattle(int64_t attacker = ownId());
    void EndBattle(bool report);  // `report`: shows the result on the screen

    // --- ArenaOwner
    void AddFPS() override;
    void InitArenaProgressMax(E_Game_Camp_State camp, int32_t hp) override;
    void SetArenaProgress(E_Game_Camp_State camp, int32_t hp) override;
    void ArenaBattleEnd(E_Game_Camp_State winner) override;
    GameObject* ShowSummoned(const QZ_Hero_Data& data, const CBaseObject& by) override;

private:
    struct Queued {
        Hero* hero;
        uint8_t slot;
        std::optional<battle::Point> at;  // in map units
        uint8_t direction;
    };
    void push(const std::vector<Queued>& heroes, E_Game_Camp_State camp, int64_t owner);
    void pushBuilding(E_Game_Camp_State camp);  // adds the side's main building

    SceneArenaProcessor& m_battle;
    OperationBatch m_operations{120};             // a batch covers 120 frames: four seconds
    std::array<std::vector<Queued>, 2> m_queues;  // by camp
};
