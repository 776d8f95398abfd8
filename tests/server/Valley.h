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
#include "tests/support/Requests.h"

namespace sample {

using namespace Requests;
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

    Club& club(int32_t id) { return *world.sharedData().get<Clubs>().find(id); }
    void join(Account& who, int32_t id);

    Account& other = *world.find(Pim);
};

}  // namespace sample
