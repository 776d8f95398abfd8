// Who lives in the valley: the players of this machine, and their neighbours.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <span>

namespace sample {

class Account;

// How a player starts.
struct Written {
    int64_t userId;
    const char* name;
    uint8_t level;
    int32_t money, crystal, credit, honor;
};

enum Player : int64_t {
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
    // Made by now.
    std::map<int64_t, std::unique_ptr<Account>>& accounts() { return m_accounts; }

    static std::span<const Written> written();

private:
    std::map<int64_t, std::unique_ptr<Account>> m_accounts;
};

}  // namespace sample
