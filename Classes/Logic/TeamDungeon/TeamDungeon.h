// Dungeons that up to four players storm together: the room where they meet, and how often the player may
// still go.
#pragma once

#include <array>
#include <string>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Logic/TeamRooms/RoomOfFour.h"
#include "Classes/Net/Message.h"

struct T_TeamDungeonInfo;

struct TeamDungeonPlayerInfo {
    int64_t userId = 0;
    std::string name;
    int cell = 0;  // of the 36 from which a dungeon can be attacked
    int hero = 0;  // who stands there for him
    int level = 0, power = 0;
};

class TeamDungeon : public RoomOfFour<TeamDungeonPlayerInfo> {
public:
    static constexpr int Cells = 36, LineupCells = 9;
    static constexpr uint16_t Ticket = 67, LastOpen = 2004;  // an item, a stage

    const T_TeamDungeonInfo* stage() const;  // that is played there
    const TeamDungeonPlayerInfo* memberAt(int cell) const;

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
    void leave();   // the room, and says so to the others
    void forget();  // the room is gone
    void callGuild();

    // --- How often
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

    Look m_look;
};

extern PerAccount<TeamDungeon> playerTeamDungeon;

void InstallTeamDungeon();
