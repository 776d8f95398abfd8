// A town as the game server keeps it: what stands where, and what is being worked on.
#pragma once

#include "server/Account.h"

namespace sample {

struct Building {  // as it is sent
    int32_t workTime, stored;
    uint16_t x, y, id;
    uint8_t baseId;
    int8_t level;  // counts from 0; -1 during the first construction
};

struct Town {
    explicit Town(Account& owner);

    struct Job {
        int32_t building;
        double ends;
        bool removes;
    };
    std::vector<Building> buildings;
    std::vector<Job> jobs;
    auto fields() { return std::tie(buildings, jobs); }

    Building* find(int32_t id);
    Building& add(uint8_t kind, uint16_t x, uint16_t y);
    void remove(int32_t id);
};

// The builders begin: a new house or a level more, or they take it away.
void build(Account& me, Building& building);
void takeAway(Account& me, Building& building);

}  // namespace sample
