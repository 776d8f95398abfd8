// Dungeons that up to four players attack together: the room where they meet, and the player's tries.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Logic/TeamRooms/RoomOfFour.h"
#include "Classes/Net/NetCenter/TeamDungeonMessages.h"

struct T_TeamDungeonInfo;

struct TeamDungeonPlayerInfo {
    int64_t userId = 0;
    std::string name;
    int cell = 0;   // the member's cell, below `TeamDungeon::Cells`
    int hero = 0;   // kind of the hero who is shown on this cell
    int level = 0;  // level of this hero
    int power = 0;  // battle power of the whole line-up
};

class TeamDungeon : public RoomOfFour<TeamDungeonPlayerInfo> {
public:
    TeamDungeon()
        : RoomOfFour({.leaveQueue = RequestCancelJoinRoom, .leaveRoom = RequestTeamDungeonExitRoom}) {}

    static constexpr int Cells = 36;                // number of cells from which a dungeon can be attacked
    static constexpr uint16_t Ticket = TeamTicket;  // the item for one more try
    static constexpr uint16_t LastOpen = 2004;      // id of the last stage that can be entered so far

    // The stage of the room, or the one that the player has asked for; null: none.
    const T_TeamDungeonInfo* stage() const;
    const TeamDungeonPlayerInfo* memberAt(int cell) const;  // null: the cell is free

    // The line-up that the player looks at.
    struct MemberLineup {
        int64_t userId = 0;  // the member with this line-up; 0: no line-up has arrived yet
        int64_t power = 0;
        std::array<uint16_t, LineupCells> heroes{}, pets{};  // kinds of heroes and pets, by cell; 0: none
    };
    const MemberLineup& memberLineup() const { return m_memberLineup; }
    static inline Signal<> lineupArrived;  // `memberLineup` has changed

    // --- Entering
    static bool hasTeam();  // whether one of the player's line-ups for team dungeons has a hero
    void enter(uint16_t stage, bool ownRoom) override;
    void acceptInvitation(int32_t room);
    void inviteGuild() override;

    // --- Tries and rewards
    // Whether the player can still get the reward for his first victory in this stage.
    bool firstRewardWaits(uint16_t stage) const;
    void fill(const MSG_RESP_ROLEINFO& role);
    using RoomOfFour::updateGuildWait;
    using RoomOfFour::updateNextTry;

    void Server_RespJoinRoom(const MSG_RESP_TEAM_QUEUE& message) { handleQueue(message); }
    void Server_RespEnterRoom(const MSG_RESP_ROOM_ENTER_ROOM& message);
    void Server_RespCreateRoom(const MSG_RESP_ROOM_CREATE_ROOM& message);
    void Server_RespTeamDungeonChangePos(const MSG_RESP_ROOM_VALUE& message);
    void Server_RespTeamExitRoom(const MSG_RESP_ROOM_USER& message) { handleLeft(message); }
    void Server_RespTeamDungeonAgreeInvite(const MSG_RESP_ROOM_AGREE_INVITE& message);
    void Server_RespTeamDungeonRoomReady(const MSG_RESP_ROOM_READY& message) { handleReady(message); }
    void Server_RespTeamDungeonStart();
    void Server_RespRoomPlayerLineup(const MSG_RESP_ROOM_PLAYER_LINEUP& message);
    void Server_RespRoomChangeLineup(const MSG_RESP_ROOM_CHANGE_LINEUP& message);
    void Server_RespTeamDungeonEnterNum(const MSG_RESP_ROOM_TRIES& message);
    void Server_RespRoomDungeonReward(const MSG_RESP_ROOM_REWARD& message) { handleReward(message); }

private:
    void sayRefusal(uint8_t result) override;

    MemberLineup m_memberLineup;
};

extern PerAccount<TeamDungeon> playerTeamDungeon;
