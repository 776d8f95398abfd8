// Sets up the battles that two players fight together. Both clients and the server add the same units through
// here, in the same order, so that all get the same results.
#pragma once

#include <map>
#include <vector>

#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Logic/Object/HeroSpec.h"
#include "Classes/Net/NetCenter/CoopMessages.h"

// The defenders of a round.
struct CoopWave {
    std::vector<PveTeamTower> towers;
    std::vector<PveTeamHeroBase> bases;
    std::vector<PveTeamHero> heroes;
};

// The heroes of both players, with what they wear and their pets.
struct CoopTeams {
    std::vector<RoomPlayerHero> heroes;
    std::map<uint16_t, EctypeSoulArms> soulArms;  // by hero id, as are `pets` and `skins`
    std::map<uint16_t, HeroSpec::Pet> pets;
    std::map<uint16_t, RoomPlayerHeroAddAttr> skins;

    void add(const MSG_RESP_MPVE_SOULARMS& m);
    void add(const MSG_RESP_MPVE_PET& m);
    void add(const MSG_RESP_MPVE_HEROADDATTR& m);

    const RoomPlayerHero* find(uint16_t hero) const;
    HeroSpec specOf(const RoomPlayerHero& hero) const;
};

// Makes heroes for the battle. On clients, it also shows what `CoopField` adds.
class CoopUnits {
public:
    virtual ~CoopUnits() = default;
    // Makes a hero who lives as long as the round. Null for an unknown kind.
    virtual Hero* make(const HeroSpec& spec) = 0;
    virtual GameObject* build(const EctypeBuilding&) { return nullptr; }  // shows a building; may return null
    virtual void strengthen(const MSG_RESP_ECTYPEBUILDINGPLUS&) {}        // shows the bonuses of towers
    virtual void defends(Hero&, uint16_t /*building*/) {}                 // shows a hero at his building
    virtual void lands(Hero&, battle::Point) {}                           // shows an attacking hero
    virtual void casts(int /*spell*/, int /*level*/, battle::Point) {}    // shows a spell
};

class CoopField {
public:
    CoopField(SceneBattleProcessor& battle, SceneBattleInterface& sides, CoopUnits& units)
        : m_battle(battle), m_sides(sides), m_units(units) {}

    // --- Set up a round, in this order. `info` has its seed, and how strong the defenders are.
    void begin(const MSG_RESP_MPVE_INFO& info, bool isFirstRound);
    void add(const MSG_RESP_MPVE_INFO& info, const CoopWave& wave);
    // Adds the guardians that the players have, in the order in which the players' heroes are listed.
    void guard(const CoopTeams& teams);

    // Carries out an operation of a player. Returns the hero's unit, or null for a spell, and for a hero whom
    // neither player has.
    CBaseSoldier* apply(const BattleOperationPlace& place, const CoopTeams& teams);

    // Call before each step. Stores a checksum of the positions and HP of units, the same on all devices.
    void recordChecksum();
    using Checksums = std::vector<uint64_t>;
    const std::map<int, Checksums>& checksums() const { return m_checksums; }  // by round, from 1
    void forget() { m_checksums.clear(); }  // call it before another battle

private:
    uint64_t digest() const;
    // The next unit that is added with this id gets these percentages of its usual HP and attack.
    void setPercentages(uint16_t id, uint16_t health, uint16_t attack);
    void addBuilding(const MSG_RESP_MPVE_INFO& info, const EctypeBuilding& entry);
    void addTowers(const MSG_RESP_MPVE_INFO& info, const std::vector<PveTeamTower>& towers);
    void addDefender(const MSG_RESP_MPVE_INFO& info, const PveTeamHero& entry);

    SceneBattleProcessor& m_battle;
    SceneBattleInterface& m_sides;
    CoopUnits& m_units;
    int m_round = 0;  // from 1
    std::map<int, Checksums> m_checksums;
};
