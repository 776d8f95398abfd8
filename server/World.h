// All accounts of the sample servers: the players of this machine, and simulated players.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <vector>

namespace sample {

class Account;

// How a player starts. `town` lists buildings by id and level, each with the cells where they are placed:
// "8*2 25,39 53,39". Walls fill the cells between two corners: "20*3 34,38-44,38".
struct PlayerStart {
    int64_t userId;
    const char* name;
    uint8_t level;
    int32_t money, crystal, credit, honor;
    const char* town;
};

enum : int64_t {
    Tilda = 1001,  // level 24, with a large town
    Pim = 1002,    // her cousin, for a second device
    Newcomer = 1003,
    Learner = 1004,  // level 9, after the first hour of play: the guides of later features are still to come
    Climber = 1005,  // level 20: has seen all guides but the last ones
    FirstSimulated = 2001,
    FirstRival = 2101,     // can be found by a search for a town to raid
    FirstVillager = 3001,  // fill guilds and rankings; their towns can be visited, too
};
// Whether the servers play this account.
constexpr bool isSimulated(int64_t user) { return user >= FirstSimulated; }

class World {
public:
    World();
    ~World();
    std::string address;  // URL of the HTTP server, for links to its pages

    Account* find(int64_t userId);  // null for unknown ids
    // Stores what all accounts share, such as the guilds.
    Account& sharedData();
    static constexpr int64_t Villagers = 80, Rivals = 14;
    // The simulated players in `people()`, from the smallest town to the largest.
    static std::span<const PlayerStart> simulatedPlayers();
    // All saved accounts, those that have been used since the start, and the shared data.
    std::map<int64_t, std::unique_ptr<Account>>& accounts() { return m_accounts; }
    // The accounts for real players.
    std::vector<Account*> players();

private:
    Account* open(int64_t userId);  // like `find`, but also opens the shared data

    std::map<int64_t, std::unique_ptr<Account>> m_accounts;
};

}  // namespace sample
