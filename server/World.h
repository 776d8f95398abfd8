// Who lives in the valley: the players of this machine, and their neighbours.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <span>

namespace sample {

class Account;

// How a player starts. His town is a list of "building*level", each with the cells where such houses stand;
// hedges grow from one cell to another.
struct Written {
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
    FirstNeighbour = 2001,
};

class World {
public:
    World();
    ~World();

    Account* find(int64_t userId);  // null for strangers
    // Whose towns may be looked for, from the smallest to the largest.
    static std::span<const Written> neighbours();
    // Made by now.
    std::map<int64_t, std::unique_ptr<Account>>& accounts() { return m_accounts; }

private:
    std::map<int64_t, std::unique_ptr<Account>> m_accounts;
};

}  // namespace sample
