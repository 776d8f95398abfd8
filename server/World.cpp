#include "server/World.h"

#include <algorithm>

#include "server/Account.h"
#include "server/People.h"
#include "server/Rivals.h"

namespace sample {

namespace {

constexpr PlayerStart valley{.userId = -1, .name = "The valley", .town = ""};  // owner of the shared data

// A simulated player that a newer version of the servers has added. This version doesn't have him, but saved
// guilds and rankings may contain his id.
const PlayerStart* ofNewerVersion(int64_t userId) {
    constexpr int64_t mostNew = 100;  // higher ids are taken for errors
    const int64_t end =
        userId < FirstVillager ? FirstRival + World::Rivals : FirstVillager + World::Villagers;
    if (!isSimulated(userId) || userId >= end + mostNew) return nullptr;
    static std::map<int64_t, PlayerStart> all;
    const PlayerStart& firstSimulated = people()[PlayerStarts];  // new players begin with his values
    PlayerStart& start = all.try_emplace(userId, firstSimulated).first->second;
    start.userId = userId;
    start.name = "Somebody New";
    return &start;
}

const PlayerStart* startOf(int64_t userId) {
    if (userId == valley.userId) return &valley;
    if (userId >= FirstVillager && userId < FirstVillager + World::Villagers)
        return &villagers()[size_t(userId - FirstVillager)];
    if (isRival(userId)) return &rivals()[size_t(userId - FirstRival)];
    const auto all = people();
    const auto found = std::ranges::find(all, userId, &PlayerStart::userId);
    return found == all.end() ? ofNewerVersion(userId) : &*found;
}

}  // namespace

std::span<const PlayerStart> World::simulatedPlayers() { return people().subspan(PlayerStarts); }

World::World() = default;
World::~World() = default;

// The ids come from requests, which mustn't reach the shared data: it has a negative id.
Account* World::find(int64_t userId) { return userId > 0 ? open(userId) : nullptr; }

Account* World::open(int64_t userId) {
    if (auto known = m_accounts.find(userId); known != m_accounts.end()) return known->second.get();
    const PlayerStart* start = startOf(userId);
    if (!start) return nullptr;
    return (m_accounts[userId] = std::make_unique<Account>(*this, *start)).get();
}

std::vector<Account*> World::players() {
    std::vector<Account*> found;
    for (auto& [userId, account] : m_accounts)
        if (userId > 0 && !isSimulated(userId)) found.push_back(account.get());
    return found;
}

Account& World::sharedData() { return *open(valley.userId); }

}  // namespace sample
