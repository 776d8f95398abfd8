#include "server/World.h"

#include <algorithm>

#include "server/Account.h"

namespace sample {

namespace {

constexpr Written people[] = {
    {Tilda, "Tilda", 24, 180'000, 150'000, 2'500, 12'000},
    {Pim, "Cousin Pim", 20, 120'000, 90'000, 1'200, 6'000},
    {Newcomer, "", 1, 3'000, 3'000, 300, 0},
    {FirstNeighbour, "Hubert", 24, 180'000, 150'000, 0, 50},
    {FirstNeighbour + 1, "Old Mother Crumb", 24, 180'000, 150'000, 0, 50},
    {FirstNeighbour + 2, "Sir Loin", 24, 180'000, 150'000, 0, 50},
    {FirstNeighbour + 3, "Petronella", 24, 180'000, 150'000, 0, 50},
};

}  // namespace

std::span<const Written> World::written() { return people; }

World::World() = default;
World::~World() = default;

Account* World::find(int64_t userId) {
    if (auto known = m_accounts.find(userId); known != m_accounts.end()) return known->second.get();
    const auto* found = std::find_if(std::begin(people), std::end(people),
                                     [=](const Written& person) { return person.userId == userId; });
    if (found == std::end(people)) return nullptr;
    return (m_accounts[userId] = std::make_unique<Account>(*this, *found)).get();
}

}  // namespace sample
