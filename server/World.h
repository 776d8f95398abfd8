// Who lives in the valley: the players of this machine, and their neighbours.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <vector>

namespace sample {

class Account;

// How a player starts. His town is a list of "building*level", each with the cells where such houses stand;
// hedges grow from one cell to another.
struct PlayerStart {
    int64_t userId;
    const char* name;
    uint8_t level;
    int32_t money, crystal, credit, honor;
    const char* town;
};

enum : int64_t {
    Tilda = 1001,  // level 24, with all features open: who plays first on a new device
    Pim = 1002,    // her cousin, who plays with her on a second one
    Newcomer = 1003,
    Learner = 1004,  // level 9, after the first hour: everything else is still to be shown to him
    Climber = 1005,  // level 20: all but the last things has been shown to her
    FirstNeighbour = 2001,
    FirstRival = 2101,     // whom raiders find
    FirstVillager = 3001,  // who fill clubs and rankings, and can be visited like everybody
};
// Everybody but the players: the servers decide for them.
constexpr bool isSimulated(int64_t user) { return user >= FirstNeighbour; }

class World {
public:
    World();
    ~World();
    std::string address;  // where its pages are read

    Account* find(int64_t userId);  // null for strangers, and whoever isn't anybody
    // Keeps what belongs to nobody alone, such as the clubs.
    Account& sharedData();
    static constexpr int64_t Villagers = 80, Rivals = 14;
    // From the smallest town to the largest.
    static std::span<const PlayerStart> neighbours();
    // Made by now.
    std::map<int64_t, std::unique_ptr<Account>>& accounts() { return m_accounts; }
    // Those of them that somebody plays. What happens to all is reckoned for all, whoever's step it is.
    std::vector<Account*> players();

private:
    Account* open(int64_t userId);

    std::map<int64_t, std::unique_ptr<Account>> m_accounts;
};

}  // namespace sample
