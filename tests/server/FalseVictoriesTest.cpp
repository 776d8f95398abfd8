// A player whose game claims victories, or fights as the rules don't allow.
#include "Classes/Battle/SceneBattleBridge.h"
#include "Classes/Battle/kernel/AStarWalk.h"
#include "Classes/Battle/kernel/SceneStage.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/scene/map/SceneMap.h"
#include "Classes/Net/NetCenter/CampMessages.h"
#include "Classes/Net/NetCenter/CoopMessages.h"
#include "Classes/Net/NetCenter/DefenceMessages.h"
#include "Classes/Net/NetCenter/DungeonsMessages.h"
#include "Classes/Net/NetCenter/FlameMessages.h"
#include "Classes/Net/NetCenter/FriendsMessages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/NetCenter/LeagueMessages.h"
#include "Classes/Net/NetCenter/SandTableMessages.h"
#include "server/Barracks.h"
#include "server/CoopRooms.h"
#include "server/Defenders.h"
#include "server/Friends.h"
#include "server/Mail.h"
#include "server/SandTable.h"
#include "server/ServerBattle.h"
#include "tests/server/Valley.h"
#include "tests/support/Onslaught.h"

namespace sample {
namespace {

// A free cell at the edge of the map, where heroes can land.
constexpr int EdgeX = 4, EdgeY = 40;
constexpr uint8_t Whole = 100;  // percent

struct Boaster : TwoPlayers {
    // Reports a destroyed town without any fight, as fast as the connection allows.
    void raze() {
        ask(StartBattle);
        for (const Building& house : std::vector<Building>(me.get<Raid>().houses)) {
            ask(MSG_REQUEST_GETBATTLERESOURCE{.count = 1,
                                              .entries = {{.id = house.id, .amount = INT32_MAX}}});
            ask(MSG_REQUEST_DEFENDERBATTLELOSING{.value = house.id, .kind = LostBuilding, .percent = Whole});
        }
        ask(MSG_REQUEST_DEFENDERBATTLELOSING{.value = -1, .kind = LostSoldier, .id = Panhead});
        // Sends more frames of the battle than there was time for.
        ask(MSG_REQUEST_CLIENT_OPERATION{.frameCount = 160});
        ask(MSG_REQUEST_FINISHBATTLE{});
    }
};

TEST_F(Boaster, victories_that_are_only_claimed_bring_nothing) {
    constexpr int many = 200;
    constexpr int64_t anybody = -1;
    const auto soldiers = other.get<Barracks>().soldiers;
    const int32_t theirs = other.get<Purse>()[Coins];
    other.online = false;
    for (int i = 0; i < many; ++i) {
        const int32_t ribbons = purse[Ribbons], coins = purse[Coins];
        ask(MSG_REQUEST_BATTLEPLAYER{.user = i % 2 ? int64_t(Pim) : anybody});
        raze();
        EXPECT_LE(purse[Ribbons], ribbons);
        EXPECT_LE(purse[Coins], coins);
    }
    EXPECT_EQ(other.get<Purse>()[Coins], theirs);
    EXPECT_EQ(other.get<Barracks>().soldiers, soldiers);
}

TEST_F(Valley, loot_from_a_dungeon_uses_an_attempt_even_without_a_victory) {
    constexpr int tries = 10;
    constexpr uint32_t dungeon = 204;
    int robbed = 0;
    wait(Hour);
    for (int i = 0; i < tries + 2; ++i) {
        purse[Coins] = 0;
        restoreArmy();
        ask(MSG_REQUEST_ECTYPEINFO{.dungeon = dungeon});
        // Tilda never reports the end of the battle.
        attackWithAll(
            me, [this](const auto& record) { answerRequest(me, Message(record)); },
            [](double seconds) { engine::Time::step(seconds * 1'000); });
        robbed += purse[Coins] > 0;
    }
    EXPECT_EQ(robbed, tries);
}

TEST_F(Valley, the_loot_of_the_first_dungeon_is_given_only_once) {
    Account& newcomer = *world.find(Newcomer);
    const auto fetch = [&] {
        askAs(newcomer, MSG_REQUEST_ECTYPEINFO{});
        askAs(newcomer, StartBattle, MSG_REQUEST_VALUE{});
        const int32_t before = newcomer.get<Purse>()[Coins];
        for (const Building& house : std::vector<Building>(newcomer.get<Raid>().houses))
            askAs(newcomer, MSG_REQUEST_GETBATTLERESOURCE{
                                .count = 1, .entries = {{.id = house.id, .amount = INT32_MAX}}});
        return newcomer.get<Purse>()[Coins] - before;
    };
    EXPECT_GT(fetch(), 0);
    EXPECT_EQ(fetch(), 0);
}

TEST_F(Boaster, a_claimed_victory_in_the_camps_dungeon_gives_no_experience) {
    const Hero& hero = me.get<Heroes>().crew.front();
    const uint32_t learned = hero.exp;
    wait(Hour);
    ask(ClimbCamp);
    ask(SendHero, int32_t(hero.id));
    raze();
    EXPECT_EQ(hero.exp, learned);
}

TEST_F(Boaster, practising_against_a_stranger_sends_him_no_report) {
    other.get<Friends>().friends.clear();
    me.get<Friends>().friends.clear();
    const size_t letters = other.get<Mail>().reports.size();
    wait(Hour);
    ask(MSG_REQUEST_PLAYERFRIEND{.userId = Pim});
    raze();
    EXPECT_EQ(other.get<Mail>().reports.size(), letters);
}

// Pim's hero steals from the guild's flame, and Tilda's game claims each time that her hero has stopped him.
TEST_F(TwoPlayers, a_flame_thief_can_only_be_stopped_by_a_real_fight) {
    constexpr uint16_t small = 201, grown = 245, strong = 248;  // kinds of heroes
    constexpr double pastAnyFight = 240;                        // seconds
    join(me, SoupClub);
    join(other, DraughtExcluders);
    Hero &thief = other.get<Heroes>().crew.front(), &guard = me.get<Heroes>().crew.front();
    thief.kind = grown;
    thief.talent = 7;
    thief.exp = guard.exp = 100'000'000;
    askAs(other, MSG_REQUEST_FLAME_GRAB{.hero = thief.id, .guildId = SoupClub});
    const struct {
        uint16_t guardKind;
        double seconds;  // how long the fight lasts
        bool stopsHim;
    } tries[] = {{strong, 0, false}, {small, pastAnyFight, false}, {strong, pastAnyFight, true}};
    for (const auto& [guardKind, seconds, stopsHim] : tries) {
        SCOPED_TRACE(testing::Message() << guardKind << " after " << seconds << " s");
        ask(AskForThieves, MSG_REQUEST_FLAME_PAGE{});
        const auto all = last<MSG_RESP_FLAME_DEFEND_LIST>(me);
        const auto* entry = std::ranges::find(all.thieves, int64_t(Pim), &FlameThief::userId);
        ASSERT_NE(entry, std::end(all.thieves));
        const uint32_t learned = guard.exp;
        const int32_t pledges = purse[GuildWealth];
        guard.kind = guardKind;
        ask(MSG_REQUEST_FLAME_DEFEND{.hero = guard.id, .userId = entry->userId, .number = entry->number});
        EXPECT_EQ(last<MSG_RESP_FLAME_DEFEND>(me).talent, thief.talent);  // the thief fights with his talent
        ask(StartBattle);
        ask(SendHero, int32_t(guard.id));
        ask(MSG_REQUEST_DEFENDERBATTLELOSING{.value = 1, .kind = LostBuilding, .percent = Whole});
        wait(seconds);
        ask(MSG_REQUEST_FLAME_DEFEND_RESULT{.won = 1});
        ask(MSG_REQUEST_FINISHBATTLE{});
        EXPECT_EQ(guard.exp, learned);
        EXPECT_EQ(purse[GuildWealth], pledges + (stopsHim ? ThiefStopped : 0));
        constexpr int askForTravellers = 2404;
        askAs(other, askForTravellers, MSG_REQUEST_FLAME_GRAB_HERO{.guildId = SoupClub});
        EXPECT_EQ(last<MSG_RESP_FLAME_GRAB_HERO>(other).travellerCount, !stopsHim);
    }
}

TEST_F(TwoPlayers, landings_and_raids_that_the_game_forbids_are_refused) {
    other.online = false;
    const auto setOut = [&](int64_t userId) {
        ask(MSG_REQUEST_BATTLEPLAYER{.user = userId});
        ask(StartBattle);
    };

    // No hero can land beside the Great Lamp, even on a free cell.
    constexpr int64_t simulated = FirstSimulated + 7;
    setOut(simulated);
    const auto& houses = me.get<Raid>().houses;
    const Building lamp = *std::ranges::find(houses, Houses::GreatLamp, &Building::baseId);
    const uint8_t hero = porchHeroes(me).front();
    ask(landing(hero, lamp.x - 1, lamp.y - 1));
    EXPECT_TRUE(me.get<Raid>().sent.empty());
    ask(SendHero, int32_t(hero));  // a hero who hasn't landed gains no experience
    EXPECT_TRUE(me.get<Raid>().sent.empty());
    // Nor can he land outside of the map, where nothing could hit him.
    MSG_REQUEST_CLIENT_OPERATION away{.frameCount = 1, .count = 1};
    away.operations[0] = {.value = hero, .x = 0, .y = 0, .kind = ClientOperation::HeroDeployed};
    ask(away);
    EXPECT_TRUE(me.get<Raid>().sent.empty());
    ask(landing(hero, EdgeX, EdgeY));
    EXPECT_EQ(me.get<Raid>().sent, std::vector{hero});

    // If the raider attacks the next town without finishing this raid, the defender still gets a report.
    const size_t letters = other.get<Mail>().reports.size();
    setOut(Pim);
    setOut(simulated);
    EXPECT_EQ(other.get<Mail>().reports.size(), letters + 1);

    // An account that no player has taken yet can't be raided.
    ask(MSG_REQUEST_BATTLEPLAYER{.user = Climber});
    EXPECT_NE(me.get<Raid>().enemy, Climber);
}

// The server simulates each defence itself, and ignores the losses that the game reports.
TEST_F(Valley, a_defence_is_won_only_by_defenders_who_fight) {
    Account& newcomer = *world.find(Newcomer);
    signIn(newcomer);
    const struct {
        Account& who;
        bool fights, holds;
    } nights[] = {{me, false, false}, {newcomer, true, false}, {me, true, true}};
    for (const auto& [who, fights, holds] : nights) {
        const MSG_REQUEST_INSTANCE night{.battle = 1};
        askAs(who, BeginNight, night);
        // A second request for the attackers doesn't change the result.
        for (int calls = 0; calls < 2; ++calls) {
            askAs(who, SendAttackers, night);
            if (fights) lookOn(who);
        }
        for (uint16_t leader : std::vector(who.get<Siege>().heroes))
            askAs(who, MSG_REQUEST_DEFENDERBATTLELOSING{.value = -1, .kind = LostHero, .id = leader});
        askAs(who, MSG_REQUEST_FINISHBATTLE{});
        EXPECT_EQ(last<MSG_RESP_INSTANCE_STATUS>(who).won, holds);
    }
}

struct LeagueCheat : Valley {
    // Begins a battle of the league, and chooses as many heroes for it as possible.
    void begin() {
        chosen = 0;
        for (const Hero& hero : me.get<Heroes>().crew)
            if (chosen < int(std::size(team.heroes))) team.heroes[chosen++] = hero.id;
        ask(team);
        ask(MSG_REQUEST_LEAGUEPLAYER{.stage = 1});
        ask(StartBattle);
    }
    void land(int count) {  // lands the first of the chosen heroes, all at the same place
        MSG_REQUEST_CLIENT_OPERATION batch{.frameCount = 1, .count = uint8_t(count)};
        for (int i = 0; i < count; ++i)
            batch.operations[i] = {.value = uint16_t(team.heroes[i]),
                                   .x = 2880,
                                   .y = 3496,
                                   .kind = ClientOperation::HeroDeployed};
        ask(batch);
    }
    MSG_REQUEST_PROTECTOR_LINEUP team{};
    int chosen = 0;
    const std::vector<uint8_t>& landed = me.get<Raid>().sent;
};

TEST_F(LeagueCheat, only_one_hero_of_a_family_can_fight) {
    begin();
    land(chosen);
    std::set<int> families;
    for (uint8_t hero : landed) families.insert(familyOf(me.get<Heroes>().find(hero)->kind));
    EXPECT_EQ(families.size(), landed.size());
    EXPECT_LT(int(families.size()), chosen);
}

// If the player deletes a hero who has already landed, the other heroes can still land beside him.
TEST_F(LeagueCheat, a_hero_who_is_deleted_during_the_battle_cannot_land_any_more) {
    begin();
    land(1);
    for (int i : {0, 1}) removeHero(me, team.heroes[i]);
    land(chosen);
    EXPECT_GT(landed.size(), 1u);
    EXPECT_FALSE(std::ranges::count(landed, team.heroes[1]));
}

// Looking at the boss uses no attempt. Fighting does, even if the game never reports the start of the battle.
TEST_F(Valley, attacking_the_camps_boss_uses_an_attempt) {
    MSG_REQUEST_PROTECTOR_LINEUP team{};
    std::ranges::copy(porchHeroes(me), team.heroes);
    const int attempts = tables().campBossAttempts();
    int paid = 0;
    for (int i = 0; i < attempts + 2; ++i) {
        const int32_t keepsakes = purse[Keepsakes];
        ask(team);
        ask(FaceCampBoss);
        ask(MSG_REQUEST_ATTACKCAMPBOSSHP{});  // this report comes without a fight
        ask(FaceCampBoss);
        attackWithAll(
            me,
            [this](const auto& record) {
                if (Message(record).id() != StartBattle) answerRequest(me, Message(record));
            },
            [this](double seconds) { wait(seconds); });
        ask(MSG_REQUEST_ATTACKCAMPBOSSHP{});
        ask(MSG_REQUEST_FINISHBATTLE{});
        paid += purse[Keepsakes] > keepsakes;
    }
    EXPECT_EQ(paid, attempts);
}

// The player pays to skip the guards, and then also wins the battle against them.
TEST_F(Valley, guards_on_the_sand_table_pay_only_once) {
    me.get<SandTable>().exp = 0;
    ask(MSG_REQUEST_SANDTABLEINFO{});
    const auto guards = last<MSG_RESP_SANDTABLEECTYPE>(me).teams[0];
    ask(MSG_REQUEST_MOVEPLOTPOINT{.cell = guards.cell, .steps = 8});
    for (Hero& hero : me.get<Heroes>().crew) hero.exp = 100'000'000;
    ask(FightGuards);
    constexpr uint32_t mostGuards = 9;
    for (uint32_t foe = 1; foe <= mostGuards; ++foe)
        ask(MSG_REQUEST_DEFENDERBATTLELOSING{.value = -1, .kind = LostHero, .id = foe});
    const int32_t before = purse[RedInk];
    ask(SnatchGuards);
    const int32_t once = purse[RedInk];
    EXPECT_GT(once, before);
    ask(MSG_REQUEST_FINISHBATTLE{});
    EXPECT_EQ(purse[RedInk], once);
    // The next guards on the field haven't been beaten yet.
    ask(GoBackToStart);
    me.get<SandTable>().surprise = -1;  // no event appears on the guards' field
    wait(Hour + 100);
    ask(MSG_REQUEST_SANDTABLEINFO{});
    ASSERT_FALSE(me.get<SandTable>().meetings[guards.cell].over);
    ask(SnatchGuards);
    EXPECT_EQ(purse[RedInk], once);
}

// A program that plays battles four times as fast as a phone, and starts the next one at once.
TEST_F(Valley, playing_battles_faster_wins_no_more_in_an_hour) {
    constexpr int fastest = 4, aSecond = 30, longest = 180;  // a speed factor, frames, and seconds
    MSG_REQUEST_PROTECTOR_LINEUP team{};
    std::ranges::copy(porchHeroes(me), team.heroes);
    // Fights again and again for some seconds. Returns how many towns were destroyed.
    const auto hurry = [&](auto setOut, double seconds, int pace) {
        int fallen = 0;
        for (const double until = now() + ms(seconds); now() < until;) {
            setOut();
            for (int second = 0; second < longest && me.get<Raid>().percent < Whole; ++second) {
                if (me.get<Raid>().sent.empty())
                    for (uint8_t hero : me.get<Raid>().allowedHeroes) ask(landing(hero, EdgeX, EdgeY));
                wait(1);
                ask(MSG_REQUEST_CLIENT_OPERATION{.frameCount = uint8_t(pace * aSecond - 1)});
            }
            fallen += me.get<Raid>().percent == Whole;
            ask(MSG_REQUEST_FINISHBATTLE{});
        }
        return fallen;
    };
    // Enemies in the camp's dungeon who were beaten before give no experience.
    constexpr int clearedFloor = 3;
    const auto climb = [&] {
        ask(team);
        ask(ClimbCamp, clearedFloor);
    };
    const uint32_t before = experience();
    EXPECT_GT(hurry(climb, Minute, fastest), 0);
    EXPECT_EQ(experience(), before);
    wait(Hour);
    const auto raid = [&] { ask(MSG_REQUEST_BATTLEPLAYER{.user = FirstSimulated}); };
    const int byHand = hurry(raid, Hour, 1);
    EXPECT_GT(byHand, 30);
    constexpr int chance = 4;  // a margin, as battles don't all last equally long
    EXPECT_LE(hurry(raid, Hour, fastest), byHand + chance);
}

TEST_F(TwoPlayers, a_hero_who_is_chosen_twice_enters_once) {
    constexpr uint16_t best = 10;
    MSG_REQUEST_MPVE_JOIN alone{};
    std::ranges::fill(alone.team.heroes, best);
    ask(alone);
    int came = 0;
    for (const RoomPlayerHero& hero : last<MSG_RESP_MPVE_HERO>(me).heroes) came += hero.owner == me.userId;
    EXPECT_EQ(came, 1);
}

// The server refuses the same cells as the game's screen.
TEST_F(Valley, heroes_cannot_land_beside_the_buildings_of_a_coop_dungeon) {
    MSG_REQUEST_MPVE_JOIN alone{};
    for (size_t i = 0; i < std::size(alone.team.heroes); ++i) alone.team.heroes[i] = uint16_t(i + 1);
    ask(alone);
    ask(StartCoop, MSG_REQUEST_MPVE_USER{});
    AStarWalk walk;
    SceneStage ground(walk);
    ground.SetAreaInfo(*SceneMap::Instance()->GetAreaInfo(Maps::FogRoad));
    const auto lands = [&](uint16_t hero, int column, int row) {
        const battle::Point at = ground.GetMapPositionByCell(column, row, SceneStage::Centre);
        ask(MSG_REQUEST_MPVE_PLACE_OBJECT{.count = 1,
                                          .places = {{.object = hero,
                                                      .x = uint16_t(at.x),
                                                      .y = uint16_t(at.y),
                                                      .kind = BattleOperationPlace::Hero}}});
        return coopRoomOf(me)->usedHeroes.contains(hero);
    };
    // Columns or rows: the tower of the first round, the Hero Porch behind it, and a cell far from both.
    constexpr int tower = 34, porch = 50, far = 20;
    constexpr uint16_t hero = 1;
    EXPECT_FALSE(lands(hero, tower, tower));
    EXPECT_FALSE(lands(hero, tower + 1, porch));
    EXPECT_TRUE(lands(hero, far, far));
}

TEST_F(Valley, a_paused_battle_has_only_a_limited_time_to_catch_up) {
    constexpr uint16_t night = 8;
    ask(BeginNight, MSG_REQUEST_INSTANCE{.battle = night});
    ASSERT_TRUE(me.get<Raid>().simulation);
    wait(Hour);
    for (int again = 0; again < 5; ++again) {
        ask(SendAttackers, MSG_REQUEST_INSTANCE{.battle = night});
        for (int i = 0; i < 40; ++i) ask(MSG_REQUEST_CLIENT_OPERATION{.frameCount = 250});
    }
    constexpr int aFight = 300'000, aSecond = 1'000;  // milliseconds
    EXPECT_LE(me.get<Raid>().simulation->sinceArrival(), aFight + aSecond);
}

}  // namespace
}  // namespace sample
