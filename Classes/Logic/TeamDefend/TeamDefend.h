// Team defence: up to four players put the bases that they have planned side by side, and defend them
// together. Here are the room where they meet, the levels of the player's buildings for this mode, and the
// servers' data about the battle.
#pragma once

#include <array>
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

struct TeamDefendPlayerInfo {
    int64_t userId = 0;
    std::string name;
    uint8_t nobility = 0;  // row in the table of ranks
    bool master = false;
    int area = 0;  // one of 16 on the map
    TeamDefendBuilding layout{};
    TeamDefendHelpers helpers{};
};

// Converts a plan to the servers' record. Leaves out buildings that don't fit, and heroes whom the player no
// longer has.
TeamDefendBuilding MakeTeamDefendBuilding(const BuildingLayout& layout);
// Whether the layout has a building that isn't a wall.
bool hasHouse(const BuildingLayout& layout);
int32_t GetTeamDefendPower(const TeamDefendBuilding& layout);
uint8_t levelIn(const TeamDefendBuilding& layout, uint16_t kind);  // 0: not in `layout.levels`

// A building in the common base.
struct TeamHouse {
    uint16_t id = 0, kind = 0;  // ids continue from one member to the next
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

    std::vector<TeamHouse> houses(int member, uint16_t lastId) const;  // `member`: counted from 0
};
int teamDefendMap(int32_t stage);

// Adds the monsters that the servers have sent. False if there are impossibly many.
bool addMonsters(std::vector<DefenceWave>& waves, const MSG_RESP_TEAMDEFEND_SOLDIERS& message);
bool addMonsters(std::vector<DefenceWave>& waves, const MSG_RESP_TEAMDEFEND_HEROES& message);

class TeamDefend : public RoomOfFour<TeamDefendPlayerInfo> {
public:
    TeamDefend() : RoomOfFour({RequestTeamDefendCancelJoinRoom, RequestTeamDefendExitRoom}) {}
    static inline Signal<float> secondPassed;   // called once a second, with the seconds that have passed
    static inline Signal<uint8_t> kindChanged;  // a kind of building is being upgraded, or has been
    // Called with the player's own heroes in the battle.
    static inline Signal<const std::vector<Hero*>&> battleBegins;

    static constexpr int Areas = 16, Plans = 3;
    static constexpr uint16_t Ticket = 87, LastOpen = 2008;  // ids of an item and of a stage
    static constexpr uint32_t NeededPower = 20'000;

    const T_TeamDefendInfo* stage() const;  // of the room, or the one that the player has asked for
    int group() const;                      // the group of that stage
    const TeamDefendPlayerInfo* memberAt(int area) const;
    int32_t GetTeamDefendPowerByUserId(int64_t userId) const;

    // --- Entering. Without a try or a plan, the player is told so
    void enter(uint16_t stage, bool ownRoom) override;
    void acceptInvitation(int32_t room);
    void callGuild() override;
    void changePlan();  // sends his next plan
    void turnOwn();
    // The plan in use, else the first one that isn't empty; null: none. `index` gets its number.
    static const BuildingLayout* plan(int* index = nullptr);

    // --- Attempts and rewards
    int entries() const { return m_entries; }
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

    void fill(const MSG_RESP_ROLEINFO& role);
    void Update(float seconds);

    void Server_RespTeamDefendCreateRoom(const MSG_RESP_TEAMDEFEND_ROOM& message);
    void Server_RespTeamDefendJoinRoom(const MSG_RESP_TEAM_QUEUE& message);
    void Server_RespTeamDefendEnterRoom(const MSG_RESP_TEAMDEFEND_ROOM& message);
    void Server_RespTeamDefendAgreeInvitePlayer(const MSG_RESP_TEAMDEFEND_AGREE& message);
    void Server_RespTeamDefendOtherPlayer(const MSG_RESP_TEAMDEFEND_OTHER& message);
    void Server_RespTeamDefendChangeBuilding(const MSG_RESP_TEAMDEFEND_CHANGE& message);
    void Server_RespTeamDefendChangePosition(const MSG_RESP_ROOM_VALUE& message);
    void Server_RespTeamDefendChangeRatate(const MSG_RESP_ROOM_VALUE& message);
    void Server_RespTeamDefendExitRoom(const MSG_RESP_ROOM_USER& message) { left(message); }
    void Server_RespTeamDefendKickPlayer(const MSG_RESP_ROOM_USER& message);
    void Server_RespTeamDefendRoomReady(const MSG_RESP_ROOM_READY& message) { ready(message); }
    void Server_RespTeamDefendStart();
    void Server_RespTeamDefendBattle();
    void Server_RespTeamDefendBattlePlayer(const MSG_RESP_TEAMDEFEND_FIGHTER& message);
    void Server_RespTeamDefendBattlePlayerPos(const MSG_RESP_TEAMDEFEND_PLACES& message);
    void Server_RespTeamDefendBattleSoldier(const MSG_RESP_TEAMDEFEND_SOLDIERS& message);
    void Server_RespTeamDefendBattleHero(const MSG_RESP_TEAMDEFEND_HEROES& message);
    void Server_RespTeamDefendNum(const MSG_RESP_ROOM_ENTRIES& message);
    void Server_RespTeamDefendReward(const MSG_RESP_ROOM_REWARD& message) { rewarded(message); }
    void Server_RespTeamDefendBuildingLevelUp(const MSG_RESP_TEAMDEFEND_LEVELUP& message);
    void Server_RespTeamDefendBuildingLevelUpSpeedUp(const MSG_RESP_TEAMDEFEND_LEVELBOUGHT& message);
    void Server_RespTeamDefendBuildingLevelUpComplete(const MSG_RESP_TEAMDEFEND_LEVELREACHED& message);

private:
    void enterRoom(int32_t room, uint16_t stage, int64_t master, TeamDefendPlayerInfo own);
    void refuse(uint8_t result) override;
    void levelReached(uint8_t kind, uint8_t level);

    int m_plan = 0, m_entries = 0;
    std::map<uint16_t, std::shared_ptr<Building>> m_kinds;
    std::map<uint8_t, uint8_t> m_levels;

    std::vector<DefenceWave> m_waves;
    bool m_damaged = false;  // the servers have sent impossibly many monsters
    std::vector<TeamDefendPlayerInfo> m_fighters;
    std::map<int64_t, MSG_RESP_TEAMDEFEND_PLACES> m_places;
};

extern PerAccount<TeamDefend> playerTeamDefend;
