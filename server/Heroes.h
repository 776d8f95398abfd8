// A player's heroes.
#pragma once

#include "Classes/Net/HeroRecords.h"
#include "server/Account.h"

namespace sample {

using Hero = MSG_RESP_HEROINFO_TEMPEX;

struct Heroes {
    explicit Heroes(Account& owner);
    std::vector<Hero> crew;
    uint8_t places = 20;
    int honorRecruits = 0;
    uint32_t newcomers = 0;                  // who comes next
    uint16_t drawn = 0;                      // a talent that isn't kept yet
    double freeRecruit = 0, freeTalent = 0;  // when the next one costs nothing
    std::map<uint8_t, double> recover;       // who has fallen, and when he is well again
    auto fields() {
        return std::tie(crew, places, honorRecruits, newcomers, drawn, freeRecruit, freeTalent, recover);
    }

    Hero* find(uint32_t id);
};

// Books, pages, tea, and what friends have left: what message 2504 uses for a hero.
void learnFromThings(Account& me, const Message& message);

int levelOf(const Hero& hero);
// He has fallen in a battle.
void takeToBed(Account& me, const Hero& hero);

}  // namespace sample
