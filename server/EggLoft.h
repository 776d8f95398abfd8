// A player's pets, their eggs, and the three nests in which one egg hatches after the other.
#pragma once

#include <algorithm>
#include <vector>

#include "Classes/Data/Pets.h"
#include "Classes/Logic/Pets/Player_Pet.h"
#include "Classes/Net/NetCenter/PetsMessages.h"
#include "server/Account.h"

namespace sample {

using Pet = MSG_RESP_PETINFO_TEMP;
constexpr int EggTypes = PetEggLast;                      // numbered from 1
constexpr uint16_t TeapotSnail = 40001, SockOwl = 40011;  // pets that hatch from eggs

struct EggLoft {
    explicit EggLoft(Account& owner) {
        if (owner.userId == Newcomer || owner.userId == Learner) return;
        pets.push_back({.id = TeapotSnail, .level = 1});
        eggsOf(1) = 2;
        eggsOf(2) = 1;
    }
    std::vector<Pet> pets;
    uint16_t eggs[EggTypes] = {};  // eggs that aren't in a nest: see `eggsOf`
    uint16_t draws = 5;            // eggs that can still be drawn today
    double tomorrow = 0;           // when `draws` is renewed, as `now()` counts (Clock.h)
    // Types of the eggs in the nests. The first `ready` of them can be opened for free.
    std::vector<uint8_t> nests;
    uint8_t ready = 0;
    double hatches = 0;           // when the next egg is ready
    uint8_t helpAsked = 0,        // 1: the guild was asked to warm the egg that began to hatch last
        helps = 0;                // how often members have warmed it
    std::vector<int64_t> warmed;  // simulated players whose eggs this player has warmed today
    uint32_t chances = 0;         // how often `chance` was called
    uint16_t tasks = 0;           // finished tasks that have given draws today
    int32_t spentSparks = 0;      // today
    auto fields() {
        return std::tie(pets, eggs, draws, tomorrow, nests, ready, hatches, helpAsked, helps, warmed, chances,
                        tasks, spentSparks);
    }

    Pet* find(uint16_t id) {  // null if the player doesn't have this pet
        auto found = std::ranges::find(pets, id, &Pet::id);
        return found == pets.end() ? nullptr : &*found;
    }
    uint16_t& eggsOf(int type) { return eggs[type - 1]; }  // the number of eggs that aren't in a nest
    bool isHatching() const { return ready < nests.size(); }
    // Returns the player's next random number below `end`. The factor spreads successive numbers.
    uint32_t chance(uint32_t end) { return (chances++ * 2654435761u >> 8) % end; }
};

const PetHatching& eggRules();
// Returns the value for a type of eggs from one of the lists in `eggRules()`.
template <class List>
auto ofType(const List& list, int type) {
    return list[size_t(type - 1)];
}
// Give further draws on the same day: for a finished task of the Notice Board, and for certain amounts of
// sparks that the player has spent.
void countTaskForDraws(Account& me);
void countSparksForDraws(Account& me, int64_t spent);
void tellNests(Account& me);  // sends the eggs in the nests, and when the next one is ready

}  // namespace sample
