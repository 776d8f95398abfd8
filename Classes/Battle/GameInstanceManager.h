// The attackers of defensive battles and of hero invasions. For a defensive battle, the server sends them in
// several messages. After the last message, all attackers are placed at the edges of the map, each wave at
// its own position.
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

    void Reset() { m_all = {}; }

    // Returns the race that most of these heroes belong to; -1 without heroes, or in a tie.
    static int GetProtectorRace(const std::vector<uint16_t>& heroes);
    // The guardian of the race that most heroes belong to, at the level of its first hero. Heroes without a
    // guardian don't count.
    static ProtectorData GetProtectorData(const std::vector<const Hero*>& heroes);
    static ProtectorData GetProtectorData(int race, int level);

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
    void addAttackers();
    HeroSpec specOf(const HeroEntry& entry) const;

    SceneBattleInterface& m_battles;
    struct {
        std::vector<HeroEntry> heroes;
        std::vector<SoldierEntry> soldiers;
        std::vector<PetEntry> pets;
        int lastWave = 0;
    } m_all;
};
