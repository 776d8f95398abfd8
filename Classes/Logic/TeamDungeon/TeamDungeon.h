// Dungeons that up to four players storm together: the room where they meet, and how often the player may
// still go.
#pragma once

#include <array>
#include <map>
#include <string>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Logic/TeamRooms/TeamRooms.h"
#include "Classes/Logic/TeamRooms/TeamSeats.h"
#include "Classes/Net/Message.h"

struct T_TeamDungeonInfo;

struct TeamDungeonPlayerInfo {
    int64_t userId = 0;
    std::string name;
    int cell = 0;  // of the 36 from which a dungeon can be attacked
    int hero = 0;  // who stands there for him
    int level = 0, power = 0;
};

class TeamDungeon {
public:
    static constexpr int Cells = 36, LineupCells = 9;
    static constexpr uint16_t Ticket = 67, LastOpen = 2004;  // an item, a stage

    // --- The room
    int32_t room() const { return m_room; }  // 0: none
    const T_TeamDungeonInfo* stage() const;  // that is played there
    const std::map<int64_t, TeamDungeonPlayerInfo>& members() const { return m_members; }
    const TeamDungeonPlayerInfo* member(int64_t userId) const;
    const TeamDungeonPlayerInfo* memberAt(int cell) const;
    const TeamSeats& seats() const { return m_seats; }
    bool isMaster() const;
    bool hasBegun() const { return m_begun; }
    int ownTeam() const { return m_ownTeam; }
    ReadyCountdown countdown;

    // Whose line-up the player looks at.
    struct Look {
        int64_t userId = 0;
        int64_t power = 0;
        std::array<uint16_t, LineupCells> heroes{}, pets{};
    };
    const Look& look() const { return m_look; }

    // --- Ways in and out
    // Tells him what is missing.
    void enter(uint16_t stage, bool ownRoom);
    void acceptInvitation(int32_t room);
    void leaveQueue();
    void leave();    // the room, and says so to the others
    void forget();  // the room is gone
    void callGuild();
    int guildWait() const { return m_guildWait; }  // seconds until it can be called again

    // --- How often
    float nextEntry() const { return m_nextEntry; }  // seconds
    bool firstRewardWaits(uint16_t stage) const;
    void fill(const MSG_RESP_ROLEINFO& role);
    void tick(float seconds);
    void tickGuildWait(float seconds);

    void Server_RespJoinRoom(const Message& message);
    void Server_RespEnterRoom(const Message& message);
    void Server_RespCreateRoom(const Message& message);
    void Server_RespTeamDungeonChangePos(const Message& message);
    void Server_RespTeamExitRoom(const Message& message);
    void Server_RespTeamDungeonAgreeInvite(const Message& message);
    void Server_RespTeamDungeonRoomReady(const Message& message);
    void Server_RespTeamDungeonStart();
    void Server_RespRoomPlayerLineup(const Message& message);
    void Server_RespRoomChangeLineup(const Message& message);
    void Server_RespTeamDungeonEnterNum(const Message& message);
    void Server_RespRoomDungeonReward(const Message& message);

private:
    void add(TeamDungeonPlayerInfo member);
    void open(int32_t room, uint16_t stage);

    int32_t m_room = 0;
    uint16_t m_stage = 0;
    int64_t m_master = 0;
    bool m_begun = false;
    int m_ownTeam = 0;
    std::map<int64_t, TeamDungeonPlayerInfo> m_members;
    TeamSeats m_seats;
    Look m_look;
    int m_guildWait = 0;
    float m_nextEntry = 0;
    uint32_t m_firstRewards = 0;  // taken, by bits
};

extern PerAccount<TeamDungeon> playerTeamDungeon;

void InstallTeamDungeon();
