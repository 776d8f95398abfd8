// The room where a team of up to four meets, whatever they are up to: who is there, who leads, and how long
// everybody still waits. A member has a userId.
#pragma once

#include <map>

#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/TeamRooms/TeamRooms.h"
#include "Classes/Logic/TeamRooms/TeamSeats.h"

template <class Member>
class RoomOfFour {
public:
    int32_t room() const { return m_room; }  // 0: none
    const std::map<int64_t, Member>& members() const { return m_members; }
    const Member* member(int64_t userId) const {  // null for one who isn't there
        const auto found = m_members.find(userId);
        return found == m_members.end() ? nullptr : &found->second;
    }
    const TeamSeats& seats() const { return m_seats; }
    bool isMaster() const { return m_master && m_master == GetMainPlayer()->GetUserId(); }
    bool hasBegun() const { return m_begun; }
    ReadyCountdown countdown;

    int guildWait() const { return m_guildWait; }    // seconds until it can be called again
    float nextEntry() const { return m_nextEntry; }  // seconds

protected:
    static constexpr int GuildPause = 20;

    // The stage stays for the battle.
    void empty() {
        m_members.clear();
        m_seats.clear();
        m_room = 0;
        m_master = 0;
        m_begun = false;
        countdown = {};
    }
    // Whether anybody has waited for it.
    bool countGuildWait(float seconds) {
        if (m_guildWait <= 0) return false;
        m_guildWait = std::max(m_guildWait - int(seconds + 0.5f), 0);
        return true;
    }

    int32_t m_room = 0;
    uint16_t m_stage = 0;
    int64_t m_master = 0;
    bool m_begun = false;
    std::map<int64_t, Member> m_members;
    TeamSeats m_seats;
    int m_guildWait = 0;
    float m_nextEntry = 0;
    uint32_t m_firstRewards = 0;  // taken, by bits
};
