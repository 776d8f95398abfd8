// Up to four players lay their plans side by side and defend the base that this makes. Here is the room where
// they meet, what their houses have learned, and what the servers say about the battle.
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
    uint8_t nobility = 0;  // a row of the ranks
    bool master = false;
    int area = 0;  // of the sixteen on the map
    TeamDefendBuilding layout{};
    TeamDefendHelpers helpers{};
};

// As the servers get it. What there is no room for stays at home, and so do heroes who are gone.
TeamDefendBuilding MakeTeamDefendBuilding(const BuildingLayout& layout);
bool hasHouse(const BuildingLayout& layout);  // walls alone are lost before anybody comes
int32_t GetTeamDefendPower(const TeamDefendBuilding& layout);
uint8_t levelIn(const TeamDefendBuilding& layout, uint16_t kind);  // 0: none is named

// A house in the base that all of them make.
struct TeamHouse {
    uint16_t id = 0, kind = 0;  // ids are counted on from one member to the next
    uint8_t level = 0;
    TeamDefendPoint at{};
    HeroSpec hero{};                // on its porch; of no kind: nobody
    int towerKind = -1;             // of a tower with a crew
    std::array<uint8_t, 3> crew{};  // what that gives it, by the quality of its heroes
};
// One of them, and where the servers have put his houses.
struct TeamDefender {
    TeamDefendPlayerInfo player;
    std::array<TeamDefendPoint, TeamDefendBuilding::Buildings> places{};

    std::vector<TeamHouse> houses(int member, uint16_t lastId) const;  // members count from 0
};
int teamDefendMap(int32_t stage);

// Who comes, as the servers say it. False when it is too many to be true.
bool addMonsters(std::vector<DefenceWave>& waves, const MSG_RESP_TEAMDEFEND_SOLDIERS& message);
bool addMonsters(std::vector<DefenceWave>& waves, const MSG_RESP_TEAMDEFEND_HEROES& message);

class TeamDefend : public RoomOfFour<TeamDefendPlayerInfo> {
public:
    TeamDefend() : RoomOfFour({RequestTeamDefendCancelJoinRoom, RequestTeamDefendExitRoom}) {}
    static inline Signal<float> secondPassed;   // or more
    static inline Signal<uint8_t> kindChanged;  // of his houses: it learns, or has learned
    // With whom he fights himself.
    static inline Signal<const std::vector<Hero*>&> battleBegins;

    static constexpr int Areas = 16, Plans = 3;
    static constexpr uint16_t Ticket = 87, LastOpen = 2008;  // an item, a stage
    static constexpr uint32_t NeededPower = 20'000;

    const T_TeamDefendInfo* stage() const;  // that is played in the room
    int group() const;                      // of the stage
    const TeamDefendPlayerInfo* memberAt(int area) const;
    int32_t GetTeamDefendPowerByUserId(int64_t userId) const;

    // --- Ways in and out. They tell him what is missing.
    void enter(uint16_t stage, bool ownRoom) override;
    void acceptInvitation(int32_t room);
    void callGuild() override;
    void changePlan();  // brings the next one
    void turnOwn();
    // The plan in use, else the first that there is; null: none. And which that is.
    static const BuildingLayout* plan(int* index = nullptr);

    // --- How often
    int entries() const { return m_entries; }
    bool firstRewardWaits(uint16_t stage) const;

    // --- What his houses have learned, kind by kind
    Building* kind(uint16_t baseId);  // null for one that isn't used here
    const std::map<uint16_t, std::shared_ptr<Building>>& kinds();
    Building* GetUpgradeBuilding();  // null: none is being raised
    void SetTeamDefendLevelUp(uint8_t kind, uint32_t seconds);
    void SetTeamDefendLevel(uint8_t kind, uint8_t level);

    // --- The battle
    std::vector<TeamDefender> fighters() const;  // in the room's order
    // Every member counts his heroes from 1; in the battle each has so many numbers.
    static constexpr int HeroesEach = 256;
    int32_t homeIdOf(int32_t inBattle) const;  // 0: another member's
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
    void Server_RespTeamDefendBuildingLevelUpSpeedUp(const MSG_RESP_TEAMDEFEND_LEVEL& message);
    void Server_RespTeamDefendBuildingLevelUpComplete(const MSG_RESP_TEAMDEFEND_LEVEL& message);

private:
    void enterRoom(int32_t room, uint16_t stage, int64_t master, TeamDefendPlayerInfo own);
    void refuse(uint8_t result);
    void levelReached(uint8_t kind, uint8_t level);

    int m_plan = 0, m_entries = 0;
    std::map<uint16_t, std::shared_ptr<Building>> m_kinds;
    std::map<uint8_t, uint8_t> m_levels;

    std::vector<DefenceWave> m_waves;
    bool m_damaged = false;  // more monsters come than any gate can have
    std::vector<TeamDefendPlayerInfo> m_fighters;
    std::map<int64_t, MSG_RESP_TEAMDEFEND_PLACES> m_places;
};

extern PerAccount<TeamDefend> playerTeamDefend;
