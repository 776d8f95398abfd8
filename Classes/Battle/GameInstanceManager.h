// The attackers of defensive battles and of hero invasions. The server sends them in several messages; with
// the last one they stand at the edges of the map, wave by wave.
#pragma once

#include <vector>

#include "Classes/Battle/HeroRecords.h"
#include "Classes/Net/Message.h"

class GameInstanceManager {
public:
    static GameInstanceManager* Instance();

    // --- Defensive battle
    void PushGamePet(const Message& message);
    void PushGameHero(const Message& message);
    void PushGameSoldier(const Message& message);
    // --- Hero invasion
    void PushInvaders(const Message& message);

    void Reset() { *this = {}; }

    // The folk that most of these heroes belong to; -1 where there is none, or two have as many.
    static int GetProtectorRace(const std::vector<uint16_t>& heroes);
    // The guardian of that folk, as far as the first of its heroes has raised him. Heroes without one don't
    // count.
    static ProtectorData GetProtectorData(const std::vector<const Hero*>& heroes);
    static ProtectorData GetProtectorData(int folk, int level);

private:
    struct HeroEntry {
        uint16_t staticId, talentId;
        uint8_t skillLevel, level, heroId, wave;
    };
    struct SoldierEntry {
        uint8_t staticId, level;
        uint16_t count;
        uint8_t wave;
    };
    struct PetEntry {
        uint16_t skillLevel, staticId, level, owner;
    };
    void attack();
    Hero* heroOf(const HeroEntry& entry) const;

    std::vector<HeroEntry> m_heroes;
    std::vector<SoldierEntry> m_soldiers;
    std::vector<PetEntry> m_pets;
    int m_lastWave = 0;
};
