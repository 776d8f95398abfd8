// The room where a team of up to four meets, whatever they are up to: the way into one, who is there, who
// leads, how long everybody still waits, and how often the player may go.
#pragma once

#include <map>

#include "Classes/Logic/TeamRooms/TeamRooms.h"
#include "Classes/Logic/TeamRooms/TeamSeats.h"
#include "Classes/Net/NetCenter/TeamRoomsMessages.h"
#include "Classes/Platform/base/NetHooks.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Signal.h"
#include "Classes/Platform/base/Texts.h"

// What the screen of a room hears.
enum class RoomNews {
    Asked,     // to be let in: until the answer the ways in rest
    Refused,   // they can be tried again
    NoTeam,    // he has to choose one first
    Queued,    // he waits for a room; queue() has how many have come
    Opens,     // a room: whatever was shown is over,
    IsOpen,    // and this is who is there
    Left,      // he is out, by himself or not
    Counts,    // the leader has said "now", or has taken it back
    Starts,    // the battle calls
    Entries,   // how often he may go
    Rewarded,  // for his first victory: the stages show what is left
};

// Whoever its members are.
class AnyRoom {
public:
    int32_t room() const { return m_room; }  // 0: none
    const TeamSeats& seats() const { return m_seats; }
    bool isMaster() const { return m_master && m_master == me(); }
    // Who says when it begins, if it isn't he; "": nobody needs to.
    virtual std::string host() const = 0;
    bool hasBegun() const { return m_begun; }
    ReadyCountdown countdown;

    struct Queue {
        int places = 0, persons = 0;
    };
    const Queue& queue() const { return m_queue; }
    // A room of his own, or the queue for one. Tells him what is missing.
    virtual void enter(uint16_t stage, bool ownRoom) = 0;
    // Whoever goes has gone, whichever answer is still on its way.
    void leaveQueue() {
        const bool asked = std::exchange(m_asked, false),
                   queued = std::exchange(playerTeamRooms->queued, false);
        if (!asked && !queued) return;
        m_gone = true;
        m_ask.outOfQueue();
    }
    // The others hear of it.
    void leave() {
        if (m_room && !m_begun) m_ask.outOfRoom();
        forget();
    }
    // The room is gone. The stage stays for the battle.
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
    bool m_asked = false;  // to be let in
    bool m_gone = false;   // before that was answered, or a room was found
    Queue m_queue;
};

// A member has a userId and a name.
template <class Member>
class RoomOfFour : public AnyRoom {
public:
    static inline Signal<RoomNews> news;
    static inline Signal<int64_t> memberChanged;  // he has come, gone, or done something
    static inline Signal<bool> rewardTaken;       // whether boxes follow

    const std::map<int64_t, Member>& members() const { return m_members; }
    const Member* member(int64_t userId) const {  // null for one who isn't there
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

    // He wants to be let in: from the lobby, which waits for the answer, or as a guest.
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
    // A new room, with nobody in it yet. Once they are, IsOpen tells. False for one that comes too late: he leaves it.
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
    // Null unless he is there. memberChanged tells what has been done to him.
    Member* find(int64_t userId) { return const_cast<Member*>(member(userId)); }

    // --- Answers that both modes get alike
    void joined(const MSG_RESP_TEAM_QUEUE& m) {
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
    // False when he has left meanwhile.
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
        say(Texts::TakenAlready);
        rewardTaken(!m.done);
    }

    // --- Time
    static constexpr int GuildPause = 20;
    void countEntries(float seconds) { m_nextEntry = std::max(m_nextEntry - seconds, 0.f); }
    void countGuildWait(float seconds) { m_guildWait = std::max(m_guildWait - int(seconds + 0.5f), 0); }

    std::map<int64_t, Member> m_members;
    uint32_t m_firstRewards = 0;  // taken, by bits

private:
    std::map<int64_t, std::string> m_comrades;  // who fights with him, by name: the room is gone by then
};
