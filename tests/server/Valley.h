// A sample server with all its accounts, without a game or its screens. Tilda is logged in: tests send the
// requests of her game, and look at the messages that it gets.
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
#include "tests/support/Requests.h"

namespace sample {

using namespace Requests;
// Numbers of messages that the server sends, for `heard` and `last`.
enum Answered : uint16_t {
    LetterArrived = 1112,
    HouseEvolved = 1322,
    SoldierUpgraded = 1412,
    HeroPromoted = 1509,
    OwnHeroDetails = 1560,
    AchievementChanged = 1904,
    ChoreChanged = 1909,
    HeroesCalled = 2522,
    TeammateLeft = 2611,
    TeamDungeonResult = 2630,
    TeamDungeonTries = 2633,
    DefenceRoomOpened = 2714,
    TeamDefenceResult = 2730,
    TerritoryEnrolled = 3203,
    TerritoryFightOver = 3234,
    CoopRoomOpened = 4142,
};

constexpr uint16_t FirstTeamDungeon = 1001, FirstTeamDefence = 2001;  // ids of stages

struct Valley : testing::Test {
    Valley();
    ~Valley() override { longestWait = usualWait; }

    // Send a request of a player's game to the server; `ask` sends a request of Tilda's game.
    template <class Record>
    void askAs(Account& who, std::type_identity_t<Number<Record>> id, Record record) {
        static_cast<MsgHead&>(record.head) = {sizeof record, id};
        ASSERT_TRUE(answerRequest(who, Message(record)));
    }
    template <KnowsNumber Record>
    void askAs(Account& who, const Record& record) {
        ASSERT_TRUE(answerRequest(who, Message(record)));
    }
    void askAs(Account& who, uint16_t id, int32_t value = 0) {
        askAs(who, id, MSG_REQUEST_VALUE{.value = value});
    }
    template <class Record>
    void ask(std::type_identity_t<Number<Record>> id, const Record& record) {
        askAs(me, id, record);
    }
    template <KnowsNumber Record>
    void ask(const Record& record) {
        askAs(me, record);
    }
    void ask(uint16_t id, int32_t value = 0) { ask(id, MSG_REQUEST_VALUE{.value = value}); }

    // The messages that a player's game was sent since they were last read, by this function, `heard` or
    // `last`.
    static std::vector<Message> sentTo(Account& who);
    // How often Tilda's game was sent this message since its messages were last read.
    int heard(uint16_t id);
    template <KnowsNumber Record>
    int heard() {
        return heard(numberOf<Record>);
    }
    // The last message with this id since the player's messages were last read; full of zeros if there was
    // none.
    template <class Record>
    static Record last(Account& who, Number<Record> id = {}) {
        Record found{};
        static_cast<MsgHead&>(found.head) = {};
        for (const Message& m : sentTo(who))
            if (m.id() == id) found = m.as<Record>();
        return found;
    }

    void wait(double seconds);  // lets time pass on the server
    // Sends a player all that his game gets when it starts; `signIn` also makes him appear online.
    static void logIn(Account& who) { sendLoginData(who); }
    static void signIn(Account& who);
    void stayAway(double seconds);             // closes Tilda's game for this time
    static void loseConnection(Account& who);  // the player's game can still resume it

    // Starts the next level of a building. With `sparksHelp`, sparks replace the coins and dew that Tilda
    // lacks.
    void build(int32_t building, bool sparksHelp = false);
    int32_t idOf(uint8_t kind);  // the id of her first building of this kind; 0 without one
    // Lets all her heroes and soldiers fight the battle that she has begun, to the end.
    void fightThere();
    void restoreArmy();     // Tilda has all her soldiers again, and no hero has to recover
    uint32_t experience();  // the experience of all Tilda's heroes together
    // Lets the player's battle run to its end. His game reports each frame, and he gives no orders.
    void watchBattle(Account& who);
    // Starts a defence of the player's town, and lets it run to its end.
    void lookOn(Account& who);
    // Sends the town that fights the world boss's legion: her buildings where they are at home, and then
    // `more`.
    void layTownOut(std::initializer_list<WBBuildingPosInfo> more = {});
    // Raids a player's town with all her units; returns the coins that she has won.
    int32_t raid(int64_t userId);
    static void makeLeader(Club& club, int64_t member);  // the old leader gets the member's post
    // Begins the guild's first defence, with a strong hero at a porch. Tilda has to lead the guild, and
    // watches the defence until she sends `AskForOwnClub`.
    void beginFirstNight(const Club& club);

    const double usualWait = longestWait;
    World world;
    Account& me = *world.find(Tilda);
    Purse& purse = me.get<Purse>();
};

// For tests with two players: Pim is online, too.
struct TwoPlayers : Valley {
    TwoPlayers() { other.online = true; }

    // `id`: a `FirstClub`, or the id of a new guild.
    Club& club(int32_t id) { return *world.sharedData().get<Clubs>().find(id); }
    void join(Account& who, int32_t id);  // the player also leaves his old guild

    Account& other = *world.find(Pim);
};

}  // namespace sample
