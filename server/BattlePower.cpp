// Battle power grows with every house and every hero, and opens what a town has become strong enough for.
#include "Classes/Data/Buildings.h"
#include "server/Feature.h"
#include "server/Heroes.h"
#include "server/Town.h"

namespace sample {

namespace {

constexpr uint8_t Power = 4;  // of what message 1006 counts
constexpr int64_t ALevel = 1'025, HouseCounts = 3, HeroLevel = 25, Beginner = 100;

int64_t worthOf(const Town& town, const Heroes& heroes) {
    int64_t worth = 0;
    for (const Building& building : town.buildings)
        if (const T_BuildLvlInfo* level = levelOf(building)) worth += HouseCounts * level->Fighting_Power;
    for (const Hero& hero : heroes.crew) worth += HeroLevel * levelOf(hero);
    return worth;
}

struct Strength {
    explicit Strength(Account& owner) : first(worthOf(Town(owner), Heroes(owner))) {}
    int64_t first, last = 0;
};

bool hasGrown(Account& me) {
    Strength& strength = me.get<Strength>();
    const int64_t worth = worthOf(me.get<Town>(), me.get<Heroes>());
    if (std::exchange(strength.last, worth) == worth) return false;
    // Whoever is new begins with next to nothing: as long as that lasts, the game finds a place for each new
    // house by itself.
    const int64_t before = me.begins.level > 1 ? me.begins.level * ALevel : Beginner;
    const int64_t power = before + std::max<int64_t>(worth - strength.first, 0);
    Profile& profile = me.get<Profile>();
    profile.level = uint8_t(std::clamp<int64_t>(power / ALevel, 1, 200));
    profile.more = int32_t(power - profile.level * ALevel);
    return true;
}

}  // namespace

void InstallBattlePower() {
    whileAway([](Account& me) {
        me.get<Strength>().last = 0;
        hasGrown(me);
    });
    eachStep([](Account& me) {
        if (hasGrown(me)) tellAmount(me, Power, int32_t(me.get<Profile>().battlePower()));
    });
}

}  // namespace sample
