// Dungeons that up to four players attack together: the room where they meet, and the player's attempts.
#pragma once

#include <array>
#include <string>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Logic/TeamRooms/RoomOfFour.h"
#include "Classes/Net/NetCenter/TeamDungeonMessages.h"

class Hero;
struct T_TeamDungeonInfo;

struct TeamDungeonPlayerInfo {
    int64_t userId = 0;
    std::string name;
    int cell = 0;  // one of the 36 cells from which a dungeon can be attacked
    int hero = 0;  // the hero who is shown on this cell
    int level = 0, power = 0;
};

class TeamDungeon : public RoomOfFour<TeamDungeonPlayerInfo> {
public:
    TeamDungeon() : RoomOfFour({RequestCancelJoinRoom, RequestTeamDungeonExitRoom}) {}

    static constexpr int Cells = 36, LineupCells = 9;
    static constexpr uint16_t Ticket = 67, LastOpen = 2004;  // ids of an item and of a stage

    // The stage of the room, or the one that the player has asked for.
    const T_TeamDungeonInfo* stage() const;
    const TeamDungeonPlayerInfo* memberAt(int cell) const;

    // The line-up of a member, which the player looks at.
    struct Look {
        int64_t userId = 0;
        int64_t power = 0;
        std::array<uint16_t, LineupCells> heroes{}, pets{};
    };
    const Look& look() const { return m_look; }
    static inline Signal<> looked;  // the line-up for `look()` has arrived

    // --- Entering
    void enter(uint16_t stage, bool ownRoom) override;
    void acceptInvitation(int32_t room);
    void callGuild() override;

    // --- Attempts and rewards
    bool firstRewardWaits(uint16_t stage) const;
    void fill(const MSG_RESP_ROLEINFO& role);
    using RoomOfFour::countEntries;
    using RoomOfFour::countGuildWait;

    void Server_RespJoinRoom(const MSG_RESP_TEAM_QUEUE& message) { joined(message); }
    void Server_RespEnterRoom(const MSG_RESP_ROOM_ENTER_ROOM& message);
    void Server_RespCreateRoom(const MSG_RESP_ROOM_CREATE_ROOM& message);
    void Server_RespTeamDungeonChangePos(const MSG_RESP_ROOM_VALUE& message);
    void Server_RespTeamExitRoom(const MSG_RESP_ROOM_USER& message) { left(message); }
    void Server_RespTeamDungeonAgreeInvite(const MSG_RESP_ROOM_AGREE_INVITE& message);
    void Server_RespTeamDungeonRoomReady(const MSG_RESP_ROOM_READY& message) { ready(message); }
    void Server_RespTeamDungeonStart();
    void Server_RespRoomPlayerLineup(const MSG_RESP_ROOM_PLAYER_LINEUP& message);
    void Server_RespRoomChangeLineup(const MSG_RESP_ROOM_CHANGE_LINEUP& message);
    void Server_RespTeamDungeonEnterNum(const MSG_RESP_ROOM_ENTRIES& message);
    void Server_RespRoomDungeonReward(const MSG_RESP_ROOM_REWARD& message) { rewarded(message); }

private:
    void refuse(uint8_t result) override;

    Look m_look;
};

extern PerAccount<TeamDungeon> playerTeamDungeon;
