// The room where a team of up to four players meets before a team dungeon or a team defence: how the player
// enters it, its members and leader, the countdown to the battle, and the player's tries.
#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <string>
#include <utility>

#include "Classes/Logic/TeamRooms/TeamRooms.h"
#include "Classes/Logic/TeamRooms/TeamSeats.h"
#include "Classes/Net/NetCenter/TeamRoomsMessages.h"
#include "Classes/Platform/base/NetHooks.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Signal.h"
#include "Classes/Platform/base/Texts.h"

// Events for the screen of a room.
enum class RoomNews {
    Asked,      // the player has asked to enter: until the answer the buttons for it are disabled
    Refused,    // the server has refused, and the buttons are enabled again
    NoTeam,     // the player has to choose a line-up or plan first
    Queued,     // the player waits for a room; `queue()` has the number of players
    Opens,      // a room opens: the screen is shown before the room has members
    Entered,    // the player is in the room, and its members are known
    Left,       // the player has left the room, or was removed
    Countdown,  // the leader has started the countdown, or stopped it
    Starts,     // the battle begins
    Tries,      // the number of the player's tries has changed
    Rewarded,   // the player got a reward, perhaps the one for his first victory in a stage
};

// The part of a room that is the same for all types of members.
class AnyRoom {
public:
    int32_t room() const { return m_room; }  // the room's id; 0: the player is in none
    const TeamSeats& seats() const { return m_seats; }
    bool isLeader() const { return m_leader && m_leader == me(); }  // whether the player leads the room
    // The leader's name; "" if the player himself leads, or if the room has no leader.
    virtual std::string otherLeader() const = 0;
    bool hasBegun() const { return m_hasBegun; }  // whether the battle has begun
    ReadyCountdown countdown;                     // the screen shows it, and lets it run

    struct Queue {
        int seats = 0, persons = 0;  // `seats`: the seats of a team; `persons`: how many are taken
    };
    const Queue& queue() const { return m_queue; }
    // Requests a room of the player's own, or a place in the queue for one. Without a line-up or plan, he is
    // told so.
    static constexpr bool OwnRoom = true, ThroughQueue = false;  // values for `ownRoom`
    virtual void enter(uint16_t stage, bool ownRoom) = 0;
    // Leaves the queue at once, even if the answer to the request is still on its way.
    void leaveQueue() {
        const bool asked = std::exchange(m_asked, false),
                   queued = std::exchange(playerTeamRooms->queued, false);
        if (!asked && !queued) return;
        m_turnedBack = true;
        m_requests.leaveQueue();
    }
    // Leaves the room. The server tells the other members.
    void leave() {
        if (m_room && !m_hasBegun) m_requests.leaveRoom();
        forget();
    }
    // Clears the room. The stage stays, since the battle needs it.
    virtual void forget() {
        m_seats.clear();
        m_room = 0;
        m_leader = 0;
        m_hasBegun = false;
        countdown = {};
    }

    virtual void inviteGuild() = 0;
    int guildWait() const { return m_guildWait; }  // seconds until the guild can be invited again
    float nextTry() const { return m_nextTry; }    // seconds until the player gets one more try

protected:
    struct Requests {
        void (*leaveQueue)();
        void (*leaveRoom)();
    };
    explicit AnyRoom(Requests requests) : m_requests(requests) {}

    int32_t m_room = 0;
    uint16_t m_stage = 0;  // the room's stage, or the stage that the player has asked for
    int64_t m_leader = 0;  // 0: none
    bool m_hasBegun = false;
    TeamSeats m_seats;
    int m_guildWait = 0;
    float m_nextTry = 0;
    Requests m_requests;
    bool m_asked = false;       // the player has asked to enter, and the answer hasn't arrived
    bool m_turnedBack = false;  // the player no longer wants to enter: a room that opens now is too late
    Queue m_queue;
};

// `Member` needs a `userId` and a `name`. Each mode has its own `Member`, and so its own signals.
template <class Member>
class RoomOfFour : public AnyRoom {
public:
    static inline Signal<RoomNews> news;
    static inline Signal<int64_t> memberChanged;  // this user has entered or left, or his data has changed
    // The server has given or refused a reward. True: the player can now open the reward boxes.
    static inline Signal<bool> rewardAnswered;

    const std::map<int64_t, Member>& members() const { return m_members; }
    const Member* member(int64_t userId) const {  // null if he isn't in the room
        const auto found = m_members.find(userId);
        return found == m_members.end() ? nullptr : &found->second;
    }
    std::string otherLeader() const override {
        const Member* leader = isLeader() ? nullptr : member(m_leader);
        return leader ? leader->name : "";
    }
    void forget() override {
        m_members.clear();
        AnyRoom::forget();
    }

protected:
    using AnyRoom::AnyRoom;

    // --- Entering. Call one of the first two functions when the request to enter has been sent
    void expectRoom() { m_turnedBack = false; }
    void expectRoomInLobby() {  // as `expectRoom`, but for the lobby, whose buttons wait for the answer
        expectRoom();
        m_asked = true;
        news(RoomNews::Asked);
    }
    void refuse(uint8_t result) {
        sayRefusal(result);
        m_asked = false;
        news(RoomNews::Refused);
    }
    // Tells the player why the servers have refused him a room.
    virtual void sayRefusal(uint8_t result) = 0;
    // Opens a room without members. If the player no longer wants to enter, or if no room may open at the
    // moment, leaves the room again and returns false.
    bool open(int32_t room, uint16_t stage, int64_t leader) {
        m_asked = false;
        const bool isNew = room != m_room;  // the servers can send a room again when its members change
        if (m_turnedBack || (isNew && !isWhereRoomsOpen())) {
            m_requests.leaveRoom();
            return false;
        }
        news(RoomNews::Opens);  // sent before `m_room` is set, since a screen that opens clears the room
        forget();
        m_teammates.clear();
        m_room = room;
        m_stage = stage;
        m_leader = leader;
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
    void handleQueue(const MSG_RESP_TEAM_QUEUE& m) {
        if (m.result) return refuse(m.result);
        if (m_turnedBack) return;
        m_asked = false;
        forget();
        playerTeamRooms->queued = true;
        m_queue = {.seats = m.seats, .persons = m.persons};
        news(RoomNews::Queued);
    }
    void handleLeft(const MSG_RESP_ROOM_USER& m) {
        if (m.userId == me()) {
            forget();
            return news(RoomNews::Left);
        }
        if (const auto teammate = m_teammates.extract(m.userId)) sayHasLeft(teammate.mapped());
        m_members.erase(m.userId);
        m_seats.remove(m.userId);
        memberChanged(m.userId);
    }
    void handleReady(const MSG_RESP_ROOM_READY& m) {
        countdown.start(m.seconds);
        news(RoomNews::Countdown);
    }
    // Called when the battle starts. If the player has already left the room, does nothing and returns false.
    bool handleStart() {
        if (!m_room) return false;
        countdown = {};
        m_hasBegun = true;
        for (const auto& [userId, member] : m_members)
            if (userId != me()) m_teammates[userId] = member.name;
        news(RoomNews::Starts);
        return true;
    }
    void handleReward(const MSG_RESP_ROOM_REWARD& m) {
        if (m.result) return rewardAnswered(false);
        m_firstRewards = m.firstRewards;
        news(RoomNews::Rewarded);
        say(Texts::ThisOneIsYours);
        rewardAnswered(!m.done);
    }

    // --- Time. `seconds`: the time since the last call
    static constexpr int GuildPause = 20;  // seconds between two invitations of the guild
    void updateNextTry(float seconds) { m_nextTry = std::max(m_nextTry - seconds, 0.f); }
    void updateGuildWait(float seconds) { m_guildWait = std::max(m_guildWait - int(seconds + 0.5f), 0); }

    std::map<int64_t, Member> m_members;
    uint32_t m_firstRewards = 0;  // first rewards that the player has collected, one bit each

private:
    // The names of the other members, by user, once the battle has begun. They are kept when the room is
    // cleared, so that the player is still told who leaves.
    std::map<int64_t, std::string> m_teammates;
};
