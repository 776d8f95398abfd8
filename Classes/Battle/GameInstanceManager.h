// The attackers of defensive battles and of hero invasions. For a defensive battle, the server sends them in
// several messages: the first one with heroes begins a new list. After the last one with soldiers, all
// attackers are placed at the edges of the map, each wave at its own position.
//
// Also chooses the guardian of a line-up, in all modes.
#pragma once

#include <vector>

#include "Classes/Battle/HeroRecords.h"
#include "Classes/Net/NetCenter/DefenceMessages.h"

class SceneBattleInterface;

class GameInstanceManager {
public:
    static GameInstanceManager* Instance();
    explicit GameInstanceManager(SceneBattleInterface& battles) : m_battles(battles) {}

    // --- Defensive battle
    void PushGamePet(const MSG_RESP_INSTANCE_PET& message);
    void PushGameHero(const MSG_RESP_INSTANCE_HERO& message);
    void PushGameSoldier(const MSG_RESP_INSTANCE_SOLDIER& message);
    // --- Hero invasion
    void PushInvaders(const MSG_RESP_HERO_INVADE_HERO& message);

    void Reset() { m_arrived = {}; }  // forgets attackers whose last message hasn't arrived

    // --- Guardians
    // Returns the race that most heroes of these kinds belong to; -1 without heroes, or in a tie.
    static int GetProtectorRace(const std::vector<uint16_t>& heroes);
    // Returns the guardian of the race that most heroes belong to, at the level of its first hero. Heroes
    // without a guardian don't count. Without heroes, or in a tie, there is none.
    static ProtectorData GetProtectorData(const std::vector<const Hero*>& heroes);
    static ProtectorData GetProtectorData(int race, int level);  // empty if the tables don't have it

private:
    struct HeroEntry {
        uint16_t kind, talent;
        uint8_t skillLevel, level, id, wave;  // monsters of one wave enter near each other
    };
    struct SoldierEntry {
        uint8_t kind, level;
        uint16_t count;
        uint8_t wave;
    };
    struct PetEntry {
        uint16_t skillLevel, kind, level, owner;  // `owner`: the `id` of its hero
    };
    void addAttackers();  // adds the attackers in `m_arrived` to the battle
    HeroSpec specOf(const HeroEntry& entry) const;

    SceneBattleInterface& m_battles;
    // The attackers of a defensive battle whose messages have arrived so far.
    struct {
        std::vector<HeroEntry> heroes;
        std::vector<SoldierEntry> soldiers;
        std::vector<PetEntry> pets;
        int lastWave = 0;
    } m_arrived;
};
