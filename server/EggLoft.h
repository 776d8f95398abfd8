// A player's pets, their eggs, and the three nests in which one egg hatches after the other.
#pragma once

#include <algorithm>

#include "Classes/Net/NetCenter/PetsMessages.h"
#include "server/Account.h"

struct PetHatching;

namespace sample {

using Pet = MSG_RESP_PETINFO_TEMP;
constexpr int EggTypes = 3;  // numbered from 1

struct EggLoft {
    explicit EggLoft(Account& owner) {
        if (owner.userId == Newcomer || owner.userId == Learner) return;
        constexpr uint16_t first = 40001;
        pets.push_back({.id = first, .level = 1});
        eggs[0] = 2, eggs[1] = 1;
    }
    std::vector<Pet> pets;
    uint16_t eggs[EggTypes] = {};  // eggs that aren't in a nest, by type
    uint16_t draws = 5;            // eggs that can still be drawn today
    double tomorrow = 0;           // when `draws` is renewed
    // Types of the eggs in the nests. The first `ready` of them can be opened for free.
    std::vector<uint8_t> nests;
    uint8_t ready = 0;
    double hatches = 0;           // when the next egg is ready
    uint8_t helpAsked = 0,        // 1: the guild was asked to warm the egg that began to hatch last
        helps = 0;                // how often members have warmed it
    std::vector<int64_t> warmed;  // simulated players whose eggs this player has warmed today
    uint32_t drawn = 0;           // how often `draw` was called
    auto fields() {
        return std::tie(pets, eggs, draws, tomorrow, nests, ready, hatches, helpAsked, helps, warmed, drawn);
    }

    Pet* find(uint16_t id) {
        auto found = std::ranges::find(pets, id, &Pet::id);
        return found == pets.end() ? nullptr : &*found;
    }
    bool isHatching() const { return ready < nests.size(); }
    uint32_t draw() { return drawn++ * 2654435761u >> 8; }  // the player's next random number
};

const PetHatching& eggRules();
void tellNests(Account& me);  // sends the eggs in the nests, and when the next one is ready

}  // namespace sample
