// The seats of a room. When a player leaves, those behind him move up.
#pragma once

#include <algorithm>
#include <array>
#include <cstdint>

#include "Classes/Net/NetCenter/TeamRoomsMessages.h"

class TeamSeats {
public:
    static constexpr int Count = int(TeamSize);

    // Gives a player the first free seat. Does nothing if all seats are taken, if the player already has one,
    // or if `userId` is 0.
    void add(int64_t userId) {
        if (!userId || contains(userId) || isFull()) return;
        *std::find(m_users.begin(), m_users.end(), 0) = userId;
    }
    void remove(int64_t userId) {
        const auto rest = std::remove(m_users.begin(), m_users.end(), userId);
        std::fill(rest, m_users.end(), 0);
    }
    void clear() { m_users = {}; }

    bool contains(int64_t userId) const {
        return userId && std::find(m_users.begin(), m_users.end(), userId) != m_users.end();
    }
    bool isFull() const { return m_users.back() != 0; }
    // The user on a seat; 0: none. Seats count from 0.
    int64_t operator[](int seat) const { return m_users[size_t(seat)]; }

private:
    std::array<int64_t, Count> m_users{};  // users by seat; the taken seats come first
};
