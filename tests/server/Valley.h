// The whole valley as the servers know it, with Tilda at home and awake; nobody's screen is open. Tests ask for what her
// game would ask for, and look at what it is told.
#pragma once

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Net/BaseRecords.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "Classes/Net/NetCenter/WorldBossMessages.h"
#include "engine/base/Time.h"
#include "server/Deeds.h"
#include "server/Feature.h"
#include "server/Guild.h"
#include "server/GuildDomain.h"
#include "server/Heroes.h"
#include "server/Raid.h"
#include "server/Town.h"

namespace sample {

// What shares its record with others, or has none.
enum Asked : uint16_t {
    ReadChat = 1013,
    OpenLetters = 1102,
    TakeParcel = 1107,
    Talk = 1121,
    ChangeFriendship = 1221,
    CancelBuilding = 1305,
    HurryBuilding = 1311,
    Gather = 1319,
    EvolveHouse = 1321,
    Demolish = 1325,
    ReceivePedlar = 1346,
    AskForPedlars = 1349,
    UpgradeSoldier = 1411,
    SendRecruitHome = 1405,
    HurryTraining = 1414,
    SendSoldierAway = 1416,
    PromoteHero = 1508,
    AskForKeepsake = 1554,
    SellSpell = 1608,
    StartRace = 1762,
    SendAttackers = 1830,
    OpenBox = 1835,
    BeginNight = 1852,
    FaceCampBoss = 1870,
    SendHero = 2007,
    StartBattle = 2009,
    BuyStamina = 2114,
    GoBackToStart = 2115,
    FightGuards = 2120,
    SnatchGuards = 2123,
    AskForOwnClub = 2206,
    LeaveClub = 2214,
    GiveClubAway = 2221,
    InviteToClub = 2254,
    AskForVote = 2275,
    VoteForLeader = 2277,
    FightClubBoss = 2286,
    AskForClubBoss = 2302,
    AskForFlame = 2400,
    AskForThieves = 2408,
    AskForFlameHelpers = 2419,
    StormDungeon = 2636,
    ClaimTeamPrize = 2642,
    AskForClubBattle = 3100,
    AskForBattleScore = 3102,
    AskForClubRanks = 3104,
    AskForClubFighters = 3106,
    AskForClubReports = 3119,
    AskForTerritory = 3200,
    Watch = 3124,
    SetLineup = 3208,
    March = 3210,
    LayEgg = 3414,
    AskForWarmth = 3418,
    AskForHill = 3501,
    LendBuff = 3512,
    AskForClubChests = 3516,
    TakeFromChestHouse = 3520,
    HoldNight = 3551,
    AskForReels = 3850,
    PullLever = 3854,
    LeaveCoop = 4104,
    StartCoop = 4125,
    SignSquare = 6073,
    TakeBingoPrize = 6075,
    TurnCard = 6115,
    TakeCard = 6117,
};
enum Answered : uint16_t {
    LetterArrived = 1112,
    HouseEvolved = 1322,
    SoldierUpgraded = 1412,
    HeroPromoted = 1509,
    OwnHeroDetails = 1560,
    HeroesCalled = 2522,
    TeamDungeonResult = 2630,
    TeamDungeonTries = 2633,
    TerritoryEnrolled = 3203,
    TerritoryFightOver = 3234,
};

struct Valley : testing::Test {
    Valley();
    ~Valley() override { longestWait = 5; }

    template <class Record>
    void askAs(Account& who, std::type_identity_t<Number<Record>> id, Record record) {
        static_cast<MsgHead&>(record.head) = {sizeof record, id};
        ASSERT_TRUE(answerRequest(who, Message(record)));
    }
    template <KnowsNumber Record>
    void askAs(Account& who, const Record& record) {
        ASSERT_TRUE(answerRequest(who, Message(record)));
    }
    template <class Record>
    void ask(std::type_identity_t<Number<Record>> id, const Record& record) {
        askAs(me, id, record);
    }
    template <KnowsNumber Record>
    void ask(const Record& record) {
        askAs(me, record);
    }
    void ask(uint16_t id, int32_t value = 0) { ask(id, MSG_REQUEST_VALUE{{}, 0, value}); }

    // What somebody's game was sent since it was last asked.
    static std::vector<Message> sentTo(Account& who);
    // How often the game was sent this since then.
    int heard(uint16_t id);
    template <KnowsNumber Record>
    int heard() {
        return heard(numberOf<Record>);
    }
    // The last one of those; full of zeros if there was none.
    template <class Record>
    static Record last(Account& who, Number<Record> id = {}) {
        Record found{};
        static_cast<MsgHead&>(found.head) = {};
        for (const Message& m : sentTo(who))
            if (m.id() == id) found = m.as<Record>();
        return found;
    }

    void wait(double seconds);
    static void signIn(Account& who);
    void stayAway(double seconds);  // Tilda's game is closed for so long

    void build(int32_t building, bool sparksHelp = false);
    int32_t idOf(uint8_t kind);  // of her first house of this kind
    // All whom she has fight where she has set out to, to the end.
    void fightThere();
    // His own town is attacked, and his game shows it until dawn.
    void lookOn(Account& who);
    // Against the world boss's legion, each house where it stands at home, and some elsewhere.
    void layTownOut(std::initializer_list<WBBuildingPosInfo> more = {});
    // And against somebody's town; returns the coins that it has brought.
    int32_t raid(int64_t userId);
    // With a guide on its porch, who will hold it. Tilda leads the club, and fights until she asks for her club again.
    void beginFirstNight(const Club& club);

    World world;
    Account& me = *world.find(Tilda);
    Purse& purse = me.get<Purse>();
};

// Pim plays, too.
struct TwoPlayers : Valley {
    TwoPlayers() { other.online = true; }

    Club& club(int32_t id) { return *world.commons().get<Clubs>().find(id); }
    void join(Account& who, int32_t id);

    Account& other = *world.find(Pim);
};

}  // namespace sample
