// The room where a team of up to four players meets before a team dungeon or a team defence: how the player
// enters it, its members and leader, the countdown to the battle, and the player's attempts.
#pragma once

#include <map>

#include "Classes/Logic/TeamRooms/TeamRooms.h"
#include "Classes/Logic/TeamRooms/TeamSeats.h"
#include "Classes/Net/NetCenter/TeamRoomsMessages.h"
#include "Classes/Platform/base/NetHooks.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Signal.h"
#include "Classes/Platform/base/Texts.h"

// Events for the screen of a room.
enum class RoomNews {
    Asked,     // the player has asked to enter: until the answer the buttons for it are disabled
    Refused,   // the server has refused, and the buttons are enabled again
    NoTeam,    // the player has to choose a line-up or plan first
    Queued,    // the player waits for a room; `queue()` has the number of players
    Opens,     // a room opens, still without members
    IsOpen,    // the player is in the room
    Left,      // the player has left the room, or was removed
    Counts,    // the leader has started the countdown, or stopped it
    Starts,    // the battle begins
    Entries,   // the number of the player's attempts has changed
    Rewarded,  // the player got a reward, perhaps the one for his first victory in a stage
};

// The part of a room that is the same for all types of members.
class AnyRoom {
public:
    int32_t room() const { return m_room; }  // 0: none
    const TeamSeats& seats() const { return m_seats; }
    bool isMaster() const { return m_master && m_master == me(); }
    // The name of the leader; "" if the player leads, or the room has no leader.
    virtual std::string host() const = 0;
    bool hasBegun() const { return m_begun; }
    ReadyCountdown countdown;

    struct Queue {
        int places = 0, persons = 0;
    };
    const Queue& queue() const { return m_queue; }
    // Requests a room of the player's own, or a place in the queue for one. Without a line-up or plan, he is
    // told so.
    virtual void enter(uint16_t stage, bool ownRoom) = 0;
    // Leaves the queue at once, even if the answer to the request is still on its way.
    void leaveQueue() {
        const bool asked = std::exchange(m_asked, false),
                   queued = std::exchange(playerTeamRooms->queued, false);
        if (!asked && !queued) return;
        m_gone = true;
        m_ask.outOfQueue();
    }
    // Leaves the room. The server tells the other members.
    void leave() {
        if (m_room && !m_begun) m_ask.outOfRoom();
        forget();
    }
    // Clears the room. The stage stays, since the battle needs it.
    virtual void forget() {
        m_seats.clear();
        m_room = 0;
        m_master = 0;
        m_begun = false;
        countdown = {};
    }

    virtual void callGuild() = 0;
    int guildWait() const { return m_guildWait; }    // seconds until it can be called again
    float nextEntry() const { return m_nextEntry; }  // seconds

protected:
    struct Requests {
        void (*outOfQueue)();
        void (*outOfRoom)();
    };
    explicit AnyRoom(Requests ask) : m_ask(ask) {}

    int32_t m_room = 0;
    uint16_t m_stage = 0;
    int64_t m_master = 0;
    bool m_begun = false;
    TeamSeats m_seats;
    int m_guildWait = 0;
    float m_nextEntry = 0;
    Requests m_ask;
    bool m_asked = false;  // the player has asked to enter
    bool m_gone = false;   // the player has left before the answer, or before a room was found
    Queue m_queue;
};

// `Member` needs a `userId` and a `name`.
template <class Member>
class RoomOfFour : public AnyRoom {
public:
    static inline Signal<RoomNews> news;
    static inline Signal<int64_t> memberChanged;  // a member has entered, left or changed
    // A reward was collected, or refused. True: boxes can be opened now.
    static inline Signal<bool> rewardTaken;

    const std::map<int64_t, Member>& members() const { return m_members; }
    const Member* member(int64_t userId) const {  // null if he isn't in the room
        const auto found = m_members.find(userId);
        return found == m_members.end() ? nullptr : &found->second;
    }
    std::string host() const override {
        const Member* master = isMaster() ? nullptr : member(m_master);
        return master ? master->name : "";
    }
    void forget() override {
        m_members.clear();
        AnyRoom::forget();
    }

protected:
    using AnyRoom::AnyRoom;

    // The player has asked to enter: `await` from the lobby, which waits for the answer, `expect` after an
    // invitation.
    void await() {
        expect();
        m_asked = true;
        news(RoomNews::Asked);
    }
    void expect() { m_gone = false; }
    void refused() {
        m_asked = false;
        news(RoomNews::Refused);
    }
    // Tells the player why the servers have refused him a room, and calls `refused`.
    virtual void refuse(uint8_t result) = 0;
    // Opens a room without members. If the server's answer arrives too late, leaves the room again and
    // returns false.
    bool open(int32_t room, uint16_t stage, int64_t master) {
        m_asked = false;
        if (m_gone || (room != m_room && !isWhereRoomsOpen())) {
            m_ask.outOfRoom();
            return false;
        }
        news(RoomNews::Opens);
        forget();
        m_comrades.clear();
        m_room = room;
        m_stage = stage;
        m_master = master;
        playerTeamRooms->queued = false;
        return true;
    }
    void add(Member member) {
        const int64_t userId = member.userId;
        m_members[userId] = std::move(member);
        m_seats.add(userId);
    }
    // Null if he isn't in the room. Call `memberChanged` after changing him.
    Member* find(int64_t userId) { return const_cast<Member*>(member(userId)); }

    // --- Messages that are the same in both modes
    void joined(const MSG_RESP_TEAM_QUEUE& m) {
        if (m.result) return refuse(m.result);
        if (m_gone) return;
        m_asked = false;
        forget();
        playerTeamRooms->queued = true;
        m_queue = {m.places, m.persons};
        news(RoomNews::Queued);
    }
    void left(const MSG_RESP_ROOM_USER& m) {
        if (m.userId == me()) {
            forget();
            return news(RoomNews::Left);
        }
        if (const auto comrade = m_comrades.extract(m.userId)) sayHasLeft(comrade.mapped());
        m_members.erase(m.userId);
        m_seats.remove(m.userId);
        memberChanged(m.userId);
    }
    void ready(const MSG_RESP_ROOM_READY& m) {
        countdown.start(m.seconds);
        news(RoomNews::Counts);
    }
    // False if the player has left meanwhile.
    bool starts() {
        if (!m_room) return false;
        countdown = {};
        m_begun = true;
        for (const auto& [userId, member] : m_members)
            if (userId != me()) m_comrades[userId] = member.name;
        news(RoomNews::Starts);
        return true;
    }
    void rewarded(const MSG_RESP_ROOM_REWARD& m) {
        if (m.result) return rewardTaken(false);
        m_firstRewards = m.firstRewards;
        news(RoomNews::Rewarded);
        say(Texts::ThisOneIsYours);
        rewardTaken(!m.done);
    }

    // --- Time
    static constexpr int GuildPause = 20;
    void countEntries(float seconds) { m_nextEntry = std::max(m_nextEntry - seconds, 0.f); }
    void countGuildWait(float seconds) { m_guildWait = std::max(m_guildWait - int(seconds + 0.5f), 0); }

    std::map<int64_t, Member> m_members;
    uint32_t m_firstRewards = 0;  // first rewards that the player has collected, one bit each

private:
    // Names of the player's teammates in the battle.
    std::map<int64_t, std::string> m_comrades;
};
