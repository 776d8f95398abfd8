// The four seats of a room. When a player leaves, those behind him move up.
#pragma once

#include <algorithm>
#include <array>
#include <cstdint>

class TeamSeats {
public:
    static constexpr size_t Count = 4;

    // False if all seats are taken, if the player already has one, or if `userId` is 0.
    bool add(int64_t userId) {
        if (!userId || contains(userId) || isFull()) return false;
        *std::find(m_users.begin(), m_users.end(), 0) = userId;
        return true;
    }
    void remove(int64_t userId) {
        const auto rest = std::remove(m_users.begin(), m_users.end(), userId);
        std::fill(rest, m_users.end(), 0);
        std::stable_partition(m_users.begin(), m_users.end(), [](int64_t user) { return user != 0; });
    }
    void clear() { m_users = {}; }

    bool contains(int64_t userId) const {
        return userId && std::find(m_users.begin(), m_users.end(), userId) != m_users.end();
    }
    bool isFull() const { return m_users.back() != 0; }
    int64_t operator[](size_t seat) const { return seat < Count ? m_users[seat] : 0; }  // 0: empty
    auto begin() const { return m_users.begin(); }
    auto end() const { return m_users.end(); }

private:
    std::array<int64_t, Count> m_users{};
};
