// What two players fight together, as the battle itself sees it. Both games and the server lay out the same
// rounds and bring in the same heroes through here, in one order, so that all of them see the same hits.
#pragma once

#include <map>
#include <vector>

#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Logic/Object/HeroSpec.h"
#include "Classes/Net/NetCenter/CoopMessages.h"

struct CoopWave {
    std::vector<PveTeamTower> towers;
    std::vector<PveTeamHeroBase> bases;
    std::vector<PveTeamHero> heroes;
};

// What both players have brought along.
struct CoopTeams {
    std::vector<RoomPlayerHero> heroes;
    std::map<uint16_t, EctypeSoulArms> soulArms;  // these by hero
    std::map<uint16_t, HeroSpec::Pet> pets;
    std::map<uint16_t, RoomPlayerHeroAddAttr> skins;

    void add(const MSG_RESP_MPVE_SOULARMS& m);
    void add(const MSG_RESP_MPVE_PET& m);
    void add(const MSG_RESP_MPVE_HEROADDATTR& m);

    const RoomPlayerHero* find(uint16_t hero) const;
    HeroSpec specOf(const RoomPlayerHero& hero) const;
};

// Keeps the records, and shows them where somebody looks on.
class CoopStage {
public:
    virtual ~CoopStage() = default;
    virtual Hero* make(const HeroSpec& spec) = 0;  // lives as long as the round
    virtual GameObject* build(const EctypeBuilding&) { return nullptr; }
    virtual void strengthen(const MSG_RESP_ECTYPEBUILDINGPLUS&) {}
    virtual void defends(Hero&, uint16_t /*building*/) {}
    virtual void lands(Hero&, battle::Point) {}
    virtual void casts(int /*spell*/, int /*level*/, battle::Point) {}
};

class CoopField {
public:
    CoopField(SceneBattleProcessor& battle, SceneBattleInterface& sides, CoopStage& stage)
        : m_battle(battle), m_sides(sides), m_stage(stage) {}

    // The ground and the seed of a round. On the first one they come in another order.
    void begin(const MSG_RESP_MPVE_INFO& info, bool first);
    void add(const MSG_RESP_MPVE_INFO& info, const CoopWave& wave);
    // A guardian for each player, in the order in which their heroes are listed.
    void guard(const CoopTeams& teams);
    // Null for a spell, and for a hero whom nobody has brought.
    CBaseSoldier* apply(const BattleOperationPlace& place, const CoopTeams& teams);

    // Before each step. What was seen is the same on all devices, frame by frame: one number for who stands
    // where with how much health.
    void look();
    using Sights = std::vector<uint64_t>;
    const std::map<int, Sights>& seen() const { return m_seen; }  // by round, from 1
    void forget() { m_seen.clear(); }

private:
    uint64_t digest() const;
    void change(uint16_t id, uint16_t health, uint16_t attack);
    void build(const MSG_RESP_MPVE_INFO& info, const EctypeBuilding& entry);

    SceneBattleProcessor& m_battle;
    SceneBattleInterface& m_sides;
    CoopStage& m_stage;
    int m_round = 0;
    std::map<int, Sights> m_seen;
};
