// A town that the player builds for a mode. Copies of his heroes defend it; the heroes themselves keep their
// posts in the real town.
#pragma once

#include <functional>

#include "Classes/Logic/LocalData/LocalRecords.h"
#include "Classes/Logic/Owner/Opponent.h"
#include "Classes/Logic/Player/HeroPosts.h"
#include "Classes/Platform/base/Signal.h"

class LaidTown : public Opponent, public HeroPosts {
public:
    PlayerBase& owner() override { return *this; }
    void station(const Building& place, const Hero* hero) override;
    void setCrew(const Building& tower, const std::vector<uint8_t>& heroes) override;
    std::vector<const Hero*> GetBattleHeros() const;  // heroes on the porches

    static inline Signal<const Building*> stationed, crewChanged;  // a building has other heroes, or none
    // Set by the mode's screen, which then shows all changes.
    std::function<void()> changed = [] {};

protected:
    using Opponent::Opponent;

    void copyHeroes();  // adds copies of the player's heroes who can fight
    HeroIds heroesOf(const Building& building);
    // Replaces the heroes of a building. Heroes whom the player no longer has are left out.
    void post(Building& building, const HeroIds& heroes);
    // Called after a building was moved: moves its heroes, too.
    void follow(Building& building) { post(building, heroesOf(building)); }
};

// A message for `Server_RespBuildingBindHero`, without towers.
MSG_RESP_BUILDINGBINDHERO emptyTowerList(int64_t user);
