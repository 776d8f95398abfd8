// A town that the player lays out for a mode, guarded by copies of his heroes: whoever stands there is still
// at home, too.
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
    std::vector<const Hero*> GetBattleHeros() const;  // on the porches

    static inline Signal<const Building*> stationed, crewChanged;  // another guard, or none
    // Its screen shows all of it.
    std::function<void()> changed = [] {};

protected:
    using Opponent::Opponent;
    static bool isTower(const Building& building);

    void copyHeroes();
    HeroIds heroesOf(const Building& building);
    // Whoever was there leaves. Who isn't the player's any more doesn't come.
    void post(Building& building, const HeroIds& heroes);
    // After it has been moved its guard stands where it does.
    void follow(Building& building) { post(building, heroesOf(building)); }
};

// Of nobody's towers yet, for Server_RespBuildingBindHero.
MSG_RESP_BUILDINGBINDHERO towersOf(int64_t user);
