// Team defence: up to four players put the bases that they have planned side by side, and defend them
// together. This class has the room where they meet (TeamDefend.cpp), the levels of the player's buildings
// for this mode (TeamDefendKinds.cpp), and the servers' data about the battle (TeamDefendBattle.cpp).
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "Classes/Battle/BattleHub.h"
#include "Classes/Data/Modes.h"
#include "Classes/Logic/LocalData/LocalRecords.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Object/HeroSpec.h"
#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Logic/TeamRooms/RoomOfFour.h"
#include "Classes/Net/NetCenter/TeamDefendMessages.h"

// A member of the room.
struct TeamDefendPlayerInfo {
    int64_t userId = 0;
    std::string name;
    uint8_t nobility = 0;  // row in the table of ranks
    int area = 0;          // the number of his part of the map, from 0 to `TeamDefend::Areas` - 1
    TeamDefendBuilding layout{};
    TeamDefendHelpers helpers{};
};

// --- Layouts (TeamDefendLayout.cpp)

// Converts a plan to the servers' record. Leaves out buildings that don't fit, and heroes whom the player no
// longer has.
TeamDefendBuilding MakeTeamDefendBuilding(const BuildingLayout& layout);
// Whether the layout has a building that isn't a wall.
bool hasHouse(const BuildingLayout& layout);
int32_t GetTeamDefendPower(const TeamDefendBuilding& layout);
uint8_t levelIn(const TeamDefendBuilding& layout, uint16_t kind);  // 0: not in `layout.levels`

// A building in the common base.
struct TeamHouse {
    uint16_t id = 0, kind = 0;  // `id`: is counted on from one member's buildings to the next member's
    uint8_t level = 0;
    TeamDefendPoint at{};
    HeroSpec hero{};                // the hero on this porch; without a `kind`: none
    int towerKind = -1;             // kind of a tower that has heroes; -1: none
    std::array<uint8_t, 3> crew{};  // bonuses from the tower's heroes, by their quality
};
// A member of the battle, with the positions that the servers have given his buildings.
struct TeamDefender {
    TeamDefendPlayerInfo player;
    std::array<TeamDefendPoint, TeamDefendBuilding::Buildings> places{};

    // `member`: his number in the team, from 0. `lastId`: the highest id of the earlier members' buildings.
    std::vector<TeamHouse> houses(int member, uint16_t lastId) const;
};
int teamDefendMap(int32_t stage);  // number of the map on which this stage is fought

// Add the monsters that the servers have sent. Return false if there are impossibly many.
bool addMonsters(std::vector<DefenceWave>& waves, const MSG_RESP_TEAMDEFEND_SOLDIERS& message);
bool addMonsters(std::vector<DefenceWave>& waves, const MSG_RESP_TEAMDEFEND_HEROES& message);

class TeamDefend : public RoomOfFour<TeamDefendPlayerInfo> {
public:
    TeamDefend()
        : RoomOfFour(
              {.leaveQueue = RequestTeamDefendCancelJoinRoom, .leaveRoom = RequestTeamDefendExitRoom}) {}
    static inline Signal<float> secondPassed;   // sent once a second, with the seconds that have passed
    static inline Signal<uint8_t> kindChanged;  // a kind of building is being upgraded, or has been
    // Sent when the battle begins, with the player's own heroes in it.
    static inline Signal<const std::vector<Hero*>&> battleBegins;

    static constexpr int Areas = 16, Plans = int(MostSaved);
    static constexpr uint8_t QuarterTurns = 4;
    static constexpr int SecondGroup = 2;       // group of stages, which has other maps than the first
    static constexpr uint16_t Ticket = 87;      // id of the item that gives another try
    static constexpr uint16_t LastOpen = 2008;  // id of the last stage that can be played so far
    // The least battle power with which players can take part.
    static constexpr uint32_t NeededPower = 20'000;

    const T_TeamDefendInfo* stage() const;  // of the room, or the one that the player has asked for
    int group() const;                      // the group of that stage
    const TeamDefendPlayerInfo* memberAt(int area) const;  // null: the area is free
    // The battle power of the player's own layout, whichever id is passed.
    int32_t GetTeamDefendPowerByUserId(int64_t userId) const;

    // --- Entering. Without a try or a plan, the player is told so
    void enter(uint16_t stage, bool ownRoom) override;
    void acceptInvitation(int32_t room);
    void inviteGuild() override;
    void changePlan();  // in the room: replaces the player's layout by his next plan
    void turnOwn();     // in the room: turns the player's layout by a quarter
    // Returns the plan in use; if it is empty, the first one that isn't; null: all are empty. Sets `slot` to
    // the plan's number, from 0.
    static const BuildingLayout* plan(int* slot = nullptr);

    // --- Tries and rewards
    int tries() const { return m_tries; }  // tries that the player has left
    bool firstRewardWaits(uint16_t stage) const;

    // --- The levels of the player's buildings for this mode, by kind
    Building* kind(uint16_t baseId);  // null for a kind that this mode doesn't have
    const std::map<uint16_t, std::shared_ptr<Building>>& kinds();
    Building* GetUpgradeBuilding();  // the kind that is being upgraded; null: none
    // `seconds`: until this kind reaches its next level; 0: it isn't being upgraded.
    void SetTeamDefendLevelUp(uint8_t kind, uint32_t seconds);
    void SetTeamDefendLevel(uint8_t kind, uint8_t level);

    // --- The battle
    std::vector<TeamDefender> fighters() const;  // in the order of the members
    // Each member's heroes have ids from 1. In the battle the ids of each member begin `HeroesEach` higher
    // than those of the last one.
    static constexpr int HeroesEach = 256;
    int32_t homeIdOf(int32_t inBattle) const;  // 0 for another member's hero
    const std::vector<DefenceWave>& GetMonsterRush() const { return m_waves; }

    void fill(const MSG_RESP_ROLEINFO& role);  // called at login
    void Update(float seconds);                // called once a second

    void Server_RespTeamDefendCreateRoom(const MSG_RESP_TEAMDEFEND_ROOM& message);
    void Server_RespTeamDefendJoinRoom(const MSG_RESP_TEAM_QUEUE& message);
    void Server_RespTeamDefendEnterRoom(const MSG_RESP_TEAMDEFEND_ROOM& message);
    void Server_RespTeamDefendAgreeInvitePlayer(const MSG_RESP_TEAMDEFEND_AGREE& message);
    void Server_RespTeamDefendOtherPlayer(const MSG_RESP_TEAMDEFEND_OTHER& message);
    void Server_RespTeamDefendChangeBuilding(const MSG_RESP_TEAMDEFEND_CHANGE& message);
    void Server_RespTeamDefendChangePosition(const MSG_RESP_ROOM_VALUE& message);
    void Server_RespTeamDefendChangeRatate(const MSG_RESP_ROOM_VALUE& message);
    void Server_RespTeamDefendExitRoom(const MSG_RESP_ROOM_USER& message) { handleLeft(message); }
    void Server_RespTeamDefendKickPlayer(const MSG_RESP_ROOM_USER& message);
    void Server_RespTeamDefendRoomReady(const MSG_RESP_ROOM_READY& message) { handleReady(message); }
    void Server_RespTeamDefendStart();
    void Server_RespTeamDefendBattle();
    void Server_RespTeamDefendBattlePlayer(const MSG_RESP_TEAMDEFEND_FIGHTER& message);
    void Server_RespTeamDefendBattlePlayerPos(const MSG_RESP_TEAMDEFEND_PLACES& message);
    void Server_RespTeamDefendBattleSoldier(const MSG_RESP_TEAMDEFEND_SOLDIERS& message);
    void Server_RespTeamDefendBattleHero(const MSG_RESP_TEAMDEFEND_HEROES& message);
    void Server_RespTeamDefendNum(const MSG_RESP_ROOM_TRIES& message);
    void Server_RespTeamDefendReward(const MSG_RESP_ROOM_REWARD& message) { handleReward(message); }
    void Server_RespTeamDefendBuildingLevelUp(const MSG_RESP_TEAMDEFEND_LEVELUP& message);
    void Server_RespTeamDefendBuildingLevelUpSpeedUp(const MSG_RESP_TEAMDEFEND_LEVELBOUGHT& message);
    void Server_RespTeamDefendBuildingLevelUpComplete(const MSG_RESP_TEAMDEFEND_LEVELREACHED& message);

private:
    void enterRoom(int32_t room, uint16_t stage, int64_t leader, TeamDefendPlayerInfo own);
    void sayRefusal(uint8_t result) override;
    void levelReached(uint8_t kind, uint8_t level);

    int m_plan = 0;  // slot of the plan that the player has chosen last
    int m_tries = 0;
    std::map<uint16_t, std::shared_ptr<Building>> m_kinds;  // see `kinds`
    std::map<uint8_t, uint8_t> m_levels;  // by kind of building; kinds that aren't listed have level 1

    // The current battle, as the servers have sent it.
    std::vector<DefenceWave> m_waves;
    bool m_damaged = false;  // the servers have sent impossibly many monsters
    std::vector<TeamDefendPlayerInfo> m_fighters;
    std::map<int64_t, MSG_RESP_TEAMDEFEND_PLACES> m_places;  // where the members' buildings are, by user
};

extern PerAccount<TeamDefend> playerTeamDefend;
