// A player whose game sends any request that he likes, and an honest one on the same server. The environment
// variable CHEATS sets how many days are tried, each with other random numbers.
#include <cstdlib>

#include "Classes/Battle/SceneBattleBridge.h"
#include "Classes/Battle/kernel/AStarWalk.h"
#include "Classes/Battle/kernel/SceneStage.h"
#include "Classes/Data/GoblinTable.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Encrypt/MD5.h"
#include "Classes/Logic/scene/map/MapManager.h"
#include "Classes/Logic/scene/map/SceneMap.h"
#include "Classes/Net/HallowRecords.h"
#include "Classes/Net/HeroTeamRecords.h"
#include "Classes/Net/NetCenter/BossRecords.h"
#include "Classes/Net/NetCenter/CampMessages.h"
#include "Classes/Net/NetCenter/ChatMessages.h"
#include "Classes/Net/NetCenter/CoopMessages.h"
#include "Classes/Net/NetCenter/DefenceMessages.h"
#include "Classes/Net/NetCenter/DungeonsMessages.h"
#include "Classes/Net/NetCenter/FlameMessages.h"
#include "Classes/Net/NetCenter/FriendsMessages.h"
#include "Classes/Net/NetCenter/GoblinMessages.h"
#include "Classes/Net/NetCenter/GuildBattleMessages.h"
#include "Classes/Net/NetCenter/GuildBossMessages.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "Classes/Net/NetCenter/HeroBattleMessages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/NetCenter/LeagueMessages.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Net/NetCenter/RacingMessages.h"
#include "Classes/Net/NetCenter/RewardTaskMessages.h"
#include "Classes/Net/NetCenter/RunesMessages.h"
#include "Classes/Net/NetCenter/SandTableMessages.h"
#include "Classes/Net/NetCenter/UnchartedMessages.h"
#include "server/Barracks.h"
#include "server/CoopRooms.h"
#include "server/Defenders.h"
#include "server/Friends.h"
#include "server/GuildBoss.h"
#include "server/HeroTeams.h"
#include "server/Mail.h"
#include "server/Pages.h"
#include "server/PropRoom.h"
#include "server/RacingLadder.h"
#include "server/SandTable.h"
#include "server/ServerBattle.h"
#include "server/TeamRooms.h"
#include "tests/server/Valley.h"
#include "tests/support/Onslaught.h"

namespace sample {
namespace {

class Cheat {
public:
    explicit Cheat(uint32_t day) : m_seed(day) {
        for (Account* player : {&me, &honest}) Valley::signIn(*player);
    }

    World world;
    Account &me = *world.find(Tilda), &honest = *world.find(Pim);
    std::map<int, int64_t> earned;  // all gains of each currency, without what he has spent

    // Sends each request that the server has a handler for. Its fields are all the same number, count up from
    // it, are zero in part, or are random.
    void askForEverything() {
        for (uint16_t id : requests()) {
            uint32_t words[MaxMessage / sizeof(uint32_t)];
            enum { Same, Counting, Wide, Mixed };
            const uint32_t kind = draw() % 4;
            const uint32_t first = number();
            for (uint32_t i = 0; i < std::size(words); ++i)
                words[i] = kind == Same       ? first
                           : kind == Counting ? first + i
                           : kind == Wide     ? (i % 2 ? 0 : first)
                                              : number();
            const MsgHead head{uint16_t(draw()), id};
            std::memcpy(words, &head, sizeof head);
            const size_t length =
                draw() % 4 ? sizeof words : sizeof head + draw() % (sizeof words - sizeof head);
            ask(Message({reinterpret_cast<const uint8_t*>(words), length}));
        }
    }

private:
    void ask(const Message& message) {
        const Purse before = me.get<Purse>();
        answerRequest(me, message);
        for (int kind = 0; kind < int(std::size(before.amounts)); ++kind)
            earned[kind] += std::max(me.get<Purse>().amounts[kind] - before.amounts[kind], 0);
        for (Account* reader : {&me, &honest})
            for (const std::string& sent : std::exchange(reader->outbox, {}))
                ASSERT_EQ(Message({reinterpret_cast<const uint8_t*>(sent.data()), sent.size()})
                              .as<MsgHead>()
                              .length,
                          sent.size())
                    << "in the answer to " << message.id();
    }
    uint32_t draw() { return (m_seed = m_seed * 1664525 + 1013904223) >> 8; }
    // Returns a number that may be the id of a building, hero, item or player, in fields of any width, or no
    // id at all.
    uint32_t number() {
        const uint32_t few = draw() % 16, many = draw() % 160, thing = 1 + draw() % 400;
        const uint32_t all[] = {0,
                                few,
                                many,
                                few * 0x01010101,
                                few * 0x00010001,
                                Pim,
                                Tilda,
                                UINT32_MAX,
                                INT32_MAX,
                                uint32_t(INT32_MIN),
                                1 << 16 | few,
                                few << 16 | thing,
                                UINT16_MAX << 16 | thing,
                                draw()};
        return all[draw() % std::size(all)];
    }
    uint32_t m_seed;
};

std::vector<int64_t> belongings(Account& who) {
    std::vector<int64_t> all{int64_t(who.get<Heroes>().crew.size()), 0, 0};
    for (const Building& house : who.get<Town>().buildings) all[1] += 1 + house.level;
    for (const auto& [yard, soldiers] : who.get<Barracks>().soldiers)
        for (auto [soldier, count] : soldiers) all[2] += count;
    for (int32_t amount : who.get<Purse>().amounts) all.push_back(amount);
    return all;
}

size_t memoryOf(World& world) {
    size_t size = 0;
    for (const Account* who : {world.find(Tilda), world.find(Pim), &world.sharedData()})
        for (const auto& [name, bytes] : who->memory()) size += bytes.size();
    return size;
}

TEST_F(Valley, random_requests_gain_nothing_and_harm_no_other_player) {
    // The most that a player can honestly earn in a day by gifts, tasks and events, with a margin.
    constexpr std::pair<Money, int64_t> aDay[] = {{Coins, 2'000'000}, {Dew, 2'000'000},   {Ribbons, 40'000},
                                                  {Sparks, 300},      {Keepsakes, 2'000}, {RedInk, 5'000}};
    constexpr size_t aTown = 100'000;  // bytes of both players and of the shared data
    const char* days = std::getenv("CHEATS");
    for (int day = 1; day <= (days ? std::atoi(days) : 8) && !HasFailure(); ++day) {
        SCOPED_TRACE("day " + std::to_string(day));
        Cheat cheat(uint32_t(day) * 7919);
        const std::vector<int64_t> before = belongings(cheat.honest);
        for (int i = 0; i < 200; ++i) {
            if (i >= 100)  // in the second half he can also pay for everything
                for (int32_t& amount : cheat.me.get<Purse>().amounts) amount = 1'000'000;
            cheat.askForEverything();
        }
        for (auto [money, most] : aDay) EXPECT_LE(cheat.earned[money], most) << "money " << money;
        EXPECT_LE(cheat.me.get<Heroes>().crew.size(), UINT8_MAX);
        EXPECT_LE(memoryOf(cheat.world), aTown);
        const std::vector<int64_t> after = belongings(cheat.honest);
        for (size_t i = 0; i < before.size(); ++i) EXPECT_GE(after[i], before[i]) << "the honest one's " << i;
        for (Account* player : {&cheat.me, &cheat.honest}) signIn(*player);
    }
}

// --- Cheats that need several matching requests, which random ones don't find

TEST_F(Valley, a_race_that_was_not_run_pays_nothing) {
    const int32_t ribbons = purse[Ribbons];
    for (int i = 0; i < 5; ++i) {
        ask(MSG_REQUEST_RACINGINFO{});
        ask(MSG_REQUEST_NEW_RACING_BATTLE{.enemy = last<MSG_RESP_NEW_RACING_INFO>(me).enemies[0].userId});
        ask(MSG_REQUEST_NEW_RACING_BATTLE_END{.result = 1});
    }
    EXPECT_EQ(purse[Ribbons], ribbons);
    const int32_t place = placeInRaces(me);
    for (int i = 0; i < 5; ++i) {
        ask(MSG_REQUEST_RACINGINFO{});
        ask(MSG_REQUEST_NEW_RACING_BATTLE{.enemy = last<MSG_RESP_NEW_RACING_INFO>(me).enemies[0].userId});
        ask(StartRace);
        wait(60 * i);  // a race that is too short, or without any of his heroes
        ask(MSG_REQUEST_NEW_RACING_BATTLE_END{.result = 1});
    }
    EXPECT_EQ(placeInRaces(me), place);
}

TEST_F(Valley, a_new_task_board_does_not_pay_for_the_same_task_again) {
    constexpr int32_t firstTask = 10'101;
    ask(CollectTask, firstTask);  // the task is completed from the beginning
    const int32_t coins = purse[Coins];
    for (int i = 0; i < 5; ++i) ask(PinUpNewTasks), ask(CollectTask, firstTask);
    EXPECT_EQ(purse[Coins], coins);
}

TEST_F(Valley, cancelling_a_recruit_refunds_exactly_his_price) {
    const int32_t yard = idOf(Houses::DrillYard);
    const int trained = done(me, Deed::TrainSoldier);
    for (int i = 0; i < 5; ++i) {
        ask(MSG_REQUEST_CREATESOLDIER{.barracks = yard, .soldier = 1, .count = 1});
        ask(SendRecruitHome, MSG_REQUEST_SOLDIER{.barracks = yard, .soldier = 1});
    }
    EXPECT_EQ(done(me, Deed::TrainSoldier), trained);
    // The refund is what the recruit has cost, even if his kind has become dearer since.
    const int32_t dew = purse[Dew];
    ask(MSG_REQUEST_CREATESOLDIER{.barracks = yard, .soldier = 1, .count = 1});
    ++me.get<Barracks>().levels[1];
    ask(SendRecruitHome, MSG_REQUEST_SOLDIER{.barracks = yard, .soldier = 1});
    EXPECT_EQ(purse[Dew], dew);
}

// If a drill yard could be demolished, its soldiers would stay, and a new yard would hold as many again.
TEST_F(Valley, a_drill_yard_cannot_be_demolished) {
    const int32_t yard = idOf(Houses::DrillYard);
    ask(Demolish, MSG_REQUEST_BUILDING_WITH{.building = yard});
    EXPECT_TRUE(me.get<Town>().find(yard));
}

TEST_F(Valley, no_player_can_be_his_own_friend) {
    MSG_REQUEST_USER himself{};
    himself.userId = me.userId;
    ask(ChangeFriendship, himself);
    EXPECT_FALSE(isIn(me.get<Friends>().applicants, me.userId));
}

struct Boaster : TwoPlayers {
    // Reports a destroyed town without any fight, as fast as the connection allows.
    void raze() {
        ask(StartBattle);
        for (const Building& house : std::vector<Building>(me.get<Raid>().houses)) {
            ask(MSG_REQUEST_GETBATTLERESOURCE{.count = 1, .entries = {{house.id, INT32_MAX}}});
            ask(MSG_REQUEST_DEFENDERBATTLELOSING{.value = house.id, .kind = LostBuilding, .percent = 100});
        }
        ask(MSG_REQUEST_DEFENDERBATTLELOSING{.value = -1, .kind = LostSoldier, .id = 1});
        // Sends more frames of the battle than there was time for.
        ask(MSG_REQUEST_CLIENT_OPERATION{.frameCount = 160});
        ask(MSG_REQUEST_FINISHBATTLE{});
    }
};

TEST_F(Boaster, victories_that_are_only_claimed_bring_nothing) {
    constexpr int many = 200;
    const std::map<int32_t, std::map<uint16_t, uint16_t>> soldiers = other.get<Barracks>().soldiers;
    const int32_t theirs = other.get<Purse>()[Coins];
    other.online = false;
    for (int i = 0; i < many; ++i) {
        const int32_t ribbons = purse[Ribbons], coins = purse[Coins];
        ask(MSG_REQUEST_BATTLEPLAYER{.user = i % 2 ? int64_t(Pim) : -1});
        raze();
        EXPECT_LE(purse[Ribbons], ribbons);
        EXPECT_LE(purse[Coins], coins);
    }
    EXPECT_EQ(other.get<Purse>()[Coins], theirs);
    EXPECT_EQ(other.get<Barracks>().soldiers, soldiers);
}

TEST_F(Valley, leaving_a_dungeon_with_loot_uses_an_attempt) {
    constexpr int tries = 10;
    int robbed = 0;
    wait(3'600);
    for (int i = 0; i < tries + 2; ++i) {
        purse[Coins] = 0;
        me.get<Barracks>() = Barracks(me);
        me.get<Heroes>().recover.clear();
        ask(MSG_REQUEST_ECTYPEINFO{.dungeon = 204});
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
            askAs(newcomer, MSG_REQUEST_GETBATTLERESOURCE{.count = 1, .entries = {{house.id, INT32_MAX}}});
        return newcomer.get<Purse>()[Coins] - before;
    };
    EXPECT_GT(fetch(), 0);
    EXPECT_EQ(fetch(), 0);
}

TEST_F(Boaster, a_claimed_victory_in_the_camps_dungeon_gives_no_experience) {
    const Hero& hero = me.get<Heroes>().crew.front();
    const uint32_t learned = hero.exp;
    wait(3'600);
    ask(ClimbCamp);
    ask(SendHero, int32_t(hero.id));
    raze();
    EXPECT_EQ(hero.exp, learned);
}

TEST_F(Boaster, practising_against_a_stranger_sends_him_no_report) {
    other.get<Friends>().friends.clear();
    me.get<Friends>().friends.clear();
    const size_t letters = other.get<Mail>().reports.size();
    wait(3'600);
    ask(MSG_REQUEST_PLAYERFRIEND{.userId = Pim});
    raze();
    EXPECT_EQ(other.get<Mail>().reports.size(), letters);
}

// Pim's hero steals from the guild's flame, and Tilda's game claims each time that her hero has stopped him.
TEST_F(TwoPlayers, a_flame_thief_can_only_be_stopped_by_a_real_fight) {
    constexpr uint16_t small = 201, grown = 245, strong = 248;
    constexpr double pastAnyFight = 240;
    join(me, 1), join(other, 2);
    Hero &runs = other.get<Heroes>().crew.front(), &guards = me.get<Heroes>().crew.front();
    runs.kind = grown;
    runs.talent = 7;
    runs.exp = guards.exp = 100'000'000;
    askAs(other, MSG_REQUEST_FLAME_GRAB{.hero = runs.id, .guildId = 1});
    const struct {
        uint16_t guard;
        double fights;
        bool stopsHim;
    } tries[] = {{strong, 0, false}, {small, pastAnyFight, false}, {strong, pastAnyFight, true}};
    for (const auto& [guard, fights, stopsHim] : tries) {
        SCOPED_TRACE(testing::Message() << guard << " after " << fights << " s");
        ask(AskForThieves, MSG_REQUEST_FLAME_PAGE{});
        const auto all = last<MSG_RESP_FLAME_DEFEND_LIST>(me);
        const auto* him = std::ranges::find(all.thieves, int64_t(Pim), &FlameThief::id);
        ASSERT_NE(him, std::end(all.thieves));
        const uint32_t learned = guards.exp;
        const int32_t pledges = purse[GuildWealth];
        guards.kind = guard;
        ask(MSG_REQUEST_FLAME_DEFEND{.hero = guards.id, .id = him->id, .number = him->number});
        // The thief fights with his talent.
        EXPECT_EQ(last<MSG_RESP_FLAME_DEFEND>(me).talent, runs.talent);
        ask(StartBattle);
        ask(SendHero, int32_t(guards.id));
        ask(MSG_REQUEST_DEFENDERBATTLELOSING{.value = 1, .kind = LostBuilding, .percent = 100});
        wait(fights);
        ask(MSG_REQUEST_FLAME_DEFEND_RESULT{.won = 1});
        ask(MSG_REQUEST_FINISHBATTLE{});
        EXPECT_EQ(guards.exp, learned);
        EXPECT_EQ(purse[GuildWealth], pledges + (stopsHim ? ThiefStopped : 0));
        askAs(other, 2404, MSG_REQUEST_FLAME_GRAB_HERO{.guildId = 1});
        EXPECT_EQ(last<MSG_RESP_FLAME_GRAB_HERO>(other).travellerCount, !stopsHim);
    }
}

TEST_F(Valley, an_id_that_is_sent_twice_counts_once) {
    const int32_t post = idOf(Houses::HedgeWall), level = me.get<Town>().find(post)->level;
    ask(MSG_REQUEST_UPGRADEWALL{.count = 3, .walls = {uint16_t(post), uint16_t(post), uint16_t(post)}});
    EXPECT_EQ(me.get<Town>().find(post)->level, level + 1);

    constexpr int32_t best = 10;
    for (const Building& porch : std::vector(me.get<Town>().buildings))
        if (isA(porch, HouseKind::HeroPorch))
            ask(MSG_REQUEST_SETHEROBASE{.building = porch.id, .hero = best});
    EXPECT_EQ(std::ranges::count(porchHeroes(me), best), 1);
    constexpr int32_t relative = 6;
    me.get<Heroes>().find(relative)->kind = me.get<Heroes>().find(best)->kind;
    for (const Building& porch : std::vector(me.get<Town>().buildings))
        if (isA(porch, HouseKind::HeroPorch))
            ask(MSG_REQUEST_SETHEROBASE{.building = porch.id, .hero = relative});
    EXPECT_EQ(std::ranges::count(porchHeroes(me), best) + std::ranges::count(porchHeroes(me), relative), 1);

    const auto lookout = uint16_t(idOf(Houses::SlingerTower));
    const auto free = std::ranges::find_if(me.get<Heroes>().crew,
                                           [this](const Hero& hero) { return !hasPost(me, hero.id); });
    ask(MSG_REQUEST_BUILDINGBINDHERO{.building = lookout, .count = 2, .heroes = {free->id, free->id}});
    EXPECT_EQ(me.get<Heroes>().towers[lookout].size(), 1u);
}

TEST_F(Valley, requests_that_break_the_rules_are_ignored) {
    const int32_t lamp = idOf(Houses::GreatLamp), x = me.get<Town>().find(lamp)->x;
    ask(MSG_REQUEST_MOVEBUILD{.building = lamp, .x = 60'000, .y = 60'000});
    EXPECT_EQ(me.get<Town>().find(lamp)->x, x);

    constexpr int32_t keepsake = 6'731;
    const int32_t thanks = purse[Thanks];
    ask(TakeCampGifts, keepsake);
    EXPECT_LT(purse[Thanks], thanks + 1'000);

    MSG_REQUEST_CREATEROLE name{};
    setText(name.name, "Somebody Else");
    ask(name);
    EXPECT_EQ(me.get<Profile>().name, "Tilda");

    constexpr int32_t asksFirst = 4;
    ASSERT_FALSE(clubOf(me));
    ask(MSG_REQUEST_DEALCONSORTIAINVITE{.guildId = asksFirst});
    EXPECT_FALSE(clubOf(me));
}

TEST_F(TwoPlayers, names_are_never_blank_and_texts_have_no_line_breaks) {
    MSG_REQUEST_RENAME plate{};
    me.get<Bag>().counts[NamePlate] = 2;
    for (const auto& [written, called] : {std::pair("  ", "Tilda"), {"Til\n\n\nda\n", "Tilda"}}) {
        setText(plate.name, written);
        ask(plate);
        EXPECT_EQ(me.get<Profile>().name, called);
    }
    MSG_REQUEST_SOCIAL_CHAT line{.target = Pim, .channel = MSG_REQUEST_SOCIAL_CHAT::Private};
    setText(line.text, "One\nline");
    ask(Talk, line);
    EXPECT_EQ(text(last<MSG_REQUEST_SOCIAL_CHAT>(other, Talk).text), "One line");
}

TEST_F(TwoPlayers, a_guild_has_at_most_three_towers_and_only_donated_name_plates) {
    using Build = MSG_REQUEST_DOMAIN_CREATEBUILD;
    constexpr uint8_t tower = ClubHouses::ClubTower - MSG_RESP_DOMAIN_BUILDINFO_TEMP::Before;
    constexpr int most = 3;
    join(me, 1);
    const int32_t plates = club(1).renameItems;
    me.get<Bag>().counts[NamePlate] = 0;
    ask(MSG_REQUEST_CONSORTIAPRESENT{.kind = PresentRenameItems, .amount = 1});
    EXPECT_EQ(club(1).renameItems, plates);
    std::swap(club(1).leader()->job, club(1).find(Tilda)->job);
    club(1).wealth = 10'000'000;
    for (uint16_t i = 0; i <= most; ++i) {
        ask(Build{.kind = tower, .building = Build::New, .x = uint16_t(20 + 4 * i), .y = 20});
        wait(86'400);
    }
    EXPECT_EQ(std::ranges::count(hillOf(world, club(1)).houses, tower, &HillHouse::kind), most);
}

TEST_F(TwoPlayers, no_player_can_speak_as_another_or_overwrite_his_video) {
    MSG_REQUEST_VOICECHAT voice{};
    voice.sender = FirstSimulated;
    voice.target = Pim;
    voice.channel = VoiceChannel::Private;
    ask(SendVoice, voice);
    EXPECT_EQ(last<MSG_REQUEST_VOICECHAT>(other, SendVoice).sender, me.userId);
    for (int i = 0; i < 1'000; ++i) ask(SendVoice, voice);
    EXPECT_LE(sentTo(other).size(), 200u);
    MSG_REQUEST_SOCIAL_CHAT line{.target = Pim, .channel = MSG_REQUEST_SOCIAL_CHAT::Private};
    setText(line.text, "And another thing");
    for (int i = 0; i < 1'000; ++i) ask(Talk, line);
    EXPECT_LE(sentTo(other).size(), 30u);
    wait(10);
    other.get<Friends>().blocked = {me.userId};
    ask(SendVoice, voice);
    EXPECT_EQ(last<MSG_REQUEST_VOICECHAT>(other, SendVoice).sender, 0);

    const auto upload = [&](const char* page, const std::string& name, const std::string& file) {
        return pageAt(world, page,
                      "--x\r\nContent-Disposition: form-data; name=\"video\"; filename=\"" + name +
                          "\"\r\n\r\n" + file + "\r\n--x--\r\n");
    };
    const auto send = [&](uint32_t number, const std::string& film) {
        upload("/video", std::to_string(number), film);
    };
    const auto shown = [&](uint32_t number) {
        return pageAt(world, "/video?video=" + std::to_string(number));
    };
    const uint32_t fight = nextVideo(me);
    send(fight, "his");
    send(fight, "another");
    for (int i = 0; i < 40; ++i) nextVideo(other);
    EXPECT_EQ(shown(fight), "his");
    // Whoever knows his own number knows nobody else's.
    const uint32_t next = nextVideo(other);
    for (uint32_t i = 1; i < 1'000; ++i) send(fight + i, "junk");
    send(next, "hers");
    EXPECT_EQ(shown(next), "hers");

    // Everybody would wait for plans of three hundred neighbours, or for endless ones.
    const std::pair<int64_t, size_t> plans[] = {{FirstSimulated, 1}, {-1, 1}, {Tilda, 600'000}};
    for (const auto& [whose, size] : plans)
        EXPECT_EQ(upload("/cloud/push", CMD5::MDString(std::to_string(whose) + "_qz") + ".gz",
                         std::string(size, 'x')),
                  R"({"errcode":1})");
}

// The operation by which a game reports that a hero lands on this cell of the town.
MSG_REQUEST_CLIENT_OPERATION landing(uint8_t hero, int x, int y) {
    SceneStage hill(*AStarWalk::Instance());
    hill.SetAreaInfo(*SceneMap::Instance()->GetAreaInfo(MapManager::GetInstance()->mapOfSkin(-1)));
    const battle::Point at = hill.GetMapPositionByCell(x, y, true);
    MSG_REQUEST_CLIENT_OPERATION batch{.frameCount = 1, .count = 1};
    batch.operations[0] = {hero, uint16_t(at.x), uint16_t(at.y), ClientOperation::HeroDeployed, 0};
    return batch;
}

// Raids that the game itself wouldn't allow.
TEST_F(TwoPlayers, landings_and_raids_that_the_game_forbids_are_refused) {
    other.online = false;
    const auto setOut = [&](int64_t userId) {
        ask(MSG_REQUEST_BATTLEPLAYER{.user = userId});
        ask(StartBattle);
    };

    // No hero can land beside the Great Lamp, even on a free cell.
    setOut(FirstSimulated + 7);
    const auto& houses = me.get<Raid>().houses;
    const Building lamp = *std::ranges::find(houses, Houses::GreatLamp, &Building::baseId);
    const uint8_t hero = porchHeroes(me).front();
    ask(landing(hero, lamp.x - 1, lamp.y - 1));
    EXPECT_TRUE(me.get<Raid>().sent.empty());
    ask(SendHero, int32_t(hero));  // a hero who hasn't landed gains no experience
    EXPECT_TRUE(me.get<Raid>().sent.empty());
    // Nor can he land outside of the map, where nothing could hit him.
    MSG_REQUEST_CLIENT_OPERATION away{.frameCount = 1, .count = 1};
    away.operations[0] = {hero, 0, 0, ClientOperation::HeroDeployed, 0};
    ask(away);
    EXPECT_TRUE(me.get<Raid>().sent.empty());
    ask(landing(hero, 4, 40));
    EXPECT_EQ(me.get<Raid>().sent, std::vector{hero});

    // If the raider attacks the next town without finishing this raid, the defender still gets a report.
    const size_t letters = other.get<Mail>().reports.size();
    setOut(Pim);
    setOut(FirstSimulated + 7);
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

TEST_F(TwoPlayers, buildings_can_be_placed_only_where_attackers_can_reach_them) {
    std::vector<Building>& houses = me.get<Town>().buildings;
    const Building lamp = *me.get<Town>().find(idOf(Houses::GreatLamp));
    const auto placeOf = [&](int32_t id) {
        const Building& house = *me.get<Town>().find(id);
        return std::pair(int(house.x), int(house.y));
    };
    const int32_t post = houses.back().id;
    const auto before = placeOf(post);
    ask(MSG_REQUEST_MOVEBUILD{.building = post, .x = lamp.x, .y = lamp.y});
    wait(10);
    EXPECT_EQ(placeOf(post), before);
    ask(MSG_REQUEST_MOVEBUILD{.building = post, .x = 2, .y = 2});
    wait(10);
    EXPECT_EQ(placeOf(post), std::pair(2, 2));
    ask(MSG_REQUEST_GOBLIN_EVENT_TRIGGER{.goblin = 1, .credits = 1, .x = lamp.x, .y = lamp.y});
    EXPECT_TRUE(
        std::ranges::none_of(houses, [](const Building& house) { return isA(house, HouseType::Tent); }));
    // No building can be placed at the edge of the map, where raiders land. Otherwise a player could shut
    // them out.
    ask(MSG_REQUEST_MOVEBUILD{.building = post, .x = 0, .y = 0});
    wait(10);
    EXPECT_EQ(placeOf(post), std::pair(2, 2));
    me.get<Profile>().device = "hers";
    me.online = false;
    askAs(other, MSG_REQUEST_BATTLEPLAYER{.user = me.userId});
    const uint8_t raider = porchHeroes(other).front();
    askAs(other, landing(raider, 1, 1));
    EXPECT_EQ(other.get<Raid>().sent, std::vector{raider});
    askAs(other, MSG_REQUEST_FINISHBATTLE{});
    me.online = true;
    // When a defence begins, the buildings are still where they were.
    ask(MSG_REQUEST_MOVEBUILD{.building = post, .x = lamp.x, .y = lamp.y});
    ask(BeginNight, MSG_REQUEST_INSTANCE{.battle = 1});
    EXPECT_EQ(placeOf(post), std::pair(2, 2));

    join(me, 5);
    club(5).leader()->job = JobNone;
    club(5).find(me.userId)->job = JobLeader;
    const HillHouse &hall = hillOf(world, club(5)).houses.front(), &tower = *hillOf(world, club(5)).find(9);
    const uint16_t x = hall.x, towerX = tower.x;
    ask(MSG_REQUEST_DOMAIN_MOVEBUILD{.building = hall.id, .x = 60'000, .y = 60'000});
    ask(MSG_REQUEST_DOMAIN_MOVEBUILD{.building = tower.id, .x = hall.x, .y = hall.y});
    EXPECT_EQ(hall.x, x);
    EXPECT_EQ(tower.x, towerX);
}

TEST_F(Valley, only_one_hero_of_a_family_can_fight_in_the_league) {
    MSG_REQUEST_PROTECTOR_LINEUP team{};
    int chosen = 0;
    for (const Hero& hero : me.get<Heroes>().crew)
        if (chosen < int(std::size(team.heroes))) team.heroes[chosen++] = hero.id;
    ask(team);
    ask(MSG_REQUEST_LEAGUEPLAYER{.stage = 1});
    ask(StartBattle);
    MSG_REQUEST_CLIENT_OPERATION batch{.frameCount = 1, .count = uint8_t(chosen)};
    for (int i = 0; i < chosen; ++i)
        batch.operations[i] = {uint16_t(team.heroes[i]), 2880, 3496, ClientOperation::HeroDeployed, 0};
    ask(batch);
    std::set<int> families;
    for (uint8_t hero : me.get<Raid>().sent) families.insert(familyOf(me.get<Heroes>().find(hero)->kind));
    EXPECT_EQ(families.size(), me.get<Raid>().sent.size());
    EXPECT_LT(int(families.size()), chosen);

    // A hero who is deleted during the battle can't land any more. If he has landed before, the others can
    // still land beside him.
    ask(MSG_REQUEST_LEAGUEPLAYER{.stage = 1});
    ask(StartBattle);
    batch.count = 1;
    ask(batch);
    for (int i : {0, 1}) removeHero(me, team.heroes[i]);
    batch.count = uint8_t(chosen);
    ask(batch);
    EXPECT_GT(me.get<Raid>().sent.size(), 1u);
    EXPECT_FALSE(std::ranges::count(me.get<Raid>().sent, team.heroes[1]));
}

// --- Requests that no screen of the game offers

TEST_F(Valley, requests_that_no_screen_offers_change_nothing) {
    constexpr uint8_t best = 10;
    MSG_REQUEST_UNCHARTED_SAVE_LINEUP moor{.count = 9};
    for (uint16_t i = 0; i < moor.count; ++i) moor.places[i] = {best, uint16_t(i + 1)};
    ask(moor);
    EXPECT_EQ(std::ranges::count(unchartedLineup(me), best), 1);

    constexpr int32_t pepTalk = 20;  // a spell that only guardians have
    ask(CookSpell, pepTalk);
    EXPECT_FALSE(std::ranges::count(me.get<Spells>().held, pepTalk));

    constexpr uint16_t raids = 10'301;
    const auto soldiers = me.get<Barracks>().soldiers;
    ask(MSG_REQUEST_DONATESOLDIERTASK{.task = raids, .count = 1, .soldiers = {{.soldier = 1, .count = 5}}});
    EXPECT_EQ(me.get<Barracks>().soldiers, soldiers);
}

TEST_F(Valley, a_hero_needs_awakening_for_a_relic_and_versecraft_for_a_verse) {
    const Hero& hero = me.get<Heroes>().crew.front();
    constexpr uint8_t relic = 2;
    constexpr int32_t line = 3111;
    ask(MSG_REQUEST_HALLOW_EQUIP{.equipment = relic, .count = 1, .heroes = {hero.id}});
    ask(MSG_REQUEST_INLAYHEROPOSY{
        .operation = InlayIntoEmpty, .hero = int32_t(hero.id), .item = line, .position = 1});
    EXPECT_EQ(specOf(me, hero).hallow, 0);
    EXPECT_EQ(specOf(me, hero).posys[0], 0);
}

TEST_F(Valley, another_players_field_can_be_taken_only_from_beside_it) {
    constexpr int64_t field = 5;
    ask(MSG_REQUEST_SANDTABLEPVPFIELD{});
    for (const auto& [cell, result] : {std::pair(0, 1), {int(field - 1), 0}}) {
        me.get<SandTable>().cell = cell;
        ask(TakeField, MSG_REQUEST_SHAREDFIELD{.field = field});
        EXPECT_EQ(last<MSG_RESP_SANDTABLEPLAYER>(me).result, result);
    }
    // An event on the map begins only if the player is on its field, and he can't choose which one it is.
    SandTable& table = me.get<SandTable>();
    for (const auto& [cell, turn] : {std::pair(0, 0), {int(field), 2}}) {
        table.surprise = int(field), table.nextSurprise = uint8_t(turn);
        table.cell = cell;
        ask(MSG_REQUEST_ADVANCEDEVENTTRIGGER{.kind = TriggerNewChest});
        EXPECT_EQ(last<MSG_RESP_UPDATECHESTINFO>(me).head.length, 0);
    }
}

TEST_F(Valley, a_newcomer_cannot_use_modes_that_open_later) {
    Account& newcomer = *world.find(Newcomer);
    askAs(newcomer, MSG_REQUEST_MOVEPLOTPOINT{.cell = 1, .steps = 20});
    EXPECT_EQ(newcomer.get<SandTable>().cell, 0);
    askAs(newcomer, FaceCampBoss, MSG_REQUEST_VALUE{});
    EXPECT_EQ(newcomer.get<Raid>().since, 0);
    askAs(newcomer, WakeGuardians, MSG_REQUEST_VALUE{});
    EXPECT_EQ(specOf(newcomer, newcomer.get<Heroes>().crew.front()).protectorLevel, 0);
    askAs(newcomer, MSG_REQUEST_WORLDBOSS_LEGIONSTART{.kind = LegionLeader});
    askAs(newcomer, BeginNight, MSG_REQUEST_INSTANCE{.battle = 1});
    constexpr uint16_t atHome = 211;
    askAs(newcomer, MSG_REQUEST_HERO_INVADE_START{.level = 1, .hero = atHome});
    EXPECT_EQ(newcomer.get<Raid>().since, 0);
    askAs(newcomer, MSG_REQUEST_MPVE_JOIN{});
    EXPECT_FALSE(coopRoomOf(newcomer));
    askAs(newcomer, MSG_REQUEST_GOBLIN_EVENT_TRIGGER{.goblin = 1, .credits = 1, .x = 14, .y = 4});
    EXPECT_TRUE(std::ranges::none_of(newcomer.get<Town>().buildings,
                                     [](const Building& house) { return isA(house, HouseType::Tent); }));
    askAs(newcomer, DrawEgg, MSG_REQUEST_VALUE{});
    askAs(newcomer, MSG_REQUEST_RACINGINFO{});
    const int64_t rival = last<MSG_RESP_NEW_RACING_INFO>(newcomer).enemies[0].userId;
    askAs(newcomer, MSG_REQUEST_NEW_RACING_BATTLE{.enemy = rival});
    askAs(newcomer, StartRace, MSG_REQUEST_VALUE{});
    askAs(newcomer, MSG_REQUEST_NEW_RACING_BATTLE_END{});
    EXPECT_EQ(done(newcomer, Deed::Egg) + done(newcomer, Deed::Race), 0);
}

// The game's screens check limits and requirements. The server has to check them, too, as a cheat uses no
// screens.
TEST_F(TwoPlayers, the_server_checks_limits_and_requirements) {
    const auto stand = [&](auto isOne) { return std::ranges::count_if(me.get<Town>().buildings, isOne); };
    const auto count = [&](uint8_t kind) {
        return stand([=](const Building& house) { return house.baseId == kind; });
    };
    constexpr uint8_t signpost = 62;
    const auto towers = count(Houses::SlingerTower);
    for (int32_t kind : {int32_t(Houses::SlingerTower), int32_t(signpost)})
        ask(MSG_REQUEST_BUILD{.baseId = kind, .building = -1, .x = 5, .y = 5});
    // The limit includes towers that were upgraded to other kinds.
    EXPECT_EQ(count(Houses::SlingerTower), towers);
    EXPECT_EQ(count(signpost), 1);

    for (uint8_t pedlar = 1; pedlar <= 3; ++pedlar)
        ask(MSG_REQUEST_GOBLIN_EVENT_TRIGGER{
            .goblin = pedlar, .credits = 1, .x = uint16_t(2 + 8 * pedlar), .y = 4});
    EXPECT_EQ(stand([](const Building& house) { return isA(house, HouseType::Tent); }),
              goblinTable().GetGoblinEventNum(me.get<Town>().builders));

    constexpr int32_t balloon = 8;
    me.get<Barracks>().soldiers.clear();
    ask(MSG_REQUEST_CREATESOLDIER{.barracks = idOf(Houses::DrillYard), .soldier = balloon, .count = 1});
    EXPECT_TRUE(me.get<Barracks>().recruits.empty());

    constexpr uint8_t strongest = 3, noon = 24;
    join(me, 1);
    std::swap(club(1).leader()->job, club(1).find(Tilda)->job);
    ask(MSG_REQUEST_CONSORTIABOSSSETTIME{.boss = strongest, .slot = noon, .set = 1});
    EXPECT_EQ(bossOf(world, club(1)).planned[0], 0);
    const int32_t pledges = purse[GuildWealth];
    constexpr int32_t lastNight = 20;
    ask(MSG_REQUEST_GUILD_DEFEND_GET_REWARD{.level = lastNight - 65'536, .kind = DefendDaily});
    EXPECT_EQ(purse[GuildWealth], pledges);
}

// Looking at the boss uses no attempt. Fighting does, even if the game never reports the start of the battle.
TEST_F(Valley, attacking_the_camps_boss_uses_an_attempt) {
    MSG_REQUEST_PROTECTOR_LINEUP team{};
    std::ranges::copy(porchHeroes(me), team.heroes);
    int paid = 0;
    for (int i = 0; i < tables().campBossAttempts() + 2; ++i) {
        const int32_t keepsakes = purse[Keepsakes];
        ask(team);
        ask(FaceCampBoss);
        ask(MSG_REQUEST_ATTACKCAMPBOSSHP{});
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
    EXPECT_EQ(paid, tables().campBossAttempts());
}

// The player pays to skip the guards, and then also wins the battle against them.
TEST_F(Valley, guards_on_the_sand_table_pay_only_once) {
    me.get<SandTable>().exp = 0;
    ask(MSG_REQUEST_SANDTABLEINFO{});
    const auto guards = last<MSG_RESP_SANDTABLEECTYPE>(me).teams[0];
    ask(MSG_REQUEST_MOVEPLOTPOINT{.cell = guards.cell, .steps = 8});
    for (Hero& hero : me.get<Heroes>().crew) hero.exp = 100'000'000;
    ask(FightGuards);
    for (uint32_t foe = 1; foe <= 9; ++foe)
        ask(MSG_REQUEST_DEFENDERBATTLELOSING{.value = -1, .kind = LostHero, .id = foe});
    const int32_t before = purse[RedInk];
    ask(SnatchGuards);
    const int32_t once = purse[RedInk];
    EXPECT_GT(once, before);
    ask(MSG_REQUEST_FINISHBATTLE{});
    EXPECT_EQ(purse[RedInk], once);
    // The next guards on the field haven't been beaten yet.
    ask(GoBackToStart);
    me.get<SandTable>().surprise = -1;
    wait(3'700);
    ask(MSG_REQUEST_SANDTABLEINFO{});
    ASSERT_FALSE(me.get<SandTable>().meetings[guards.cell].over);
    ask(SnatchGuards);
    EXPECT_EQ(purse[RedInk], once);
}

// A program that plays battles four times as fast as a phone, and starts the next one at once.
TEST_F(Valley, playing_battles_faster_wins_no_more_in_an_hour) {
    constexpr int cleared = 3, fastest = 4, aSecond = 30, longest = 180;
    constexpr double anHour = 3'600'000;
    MSG_REQUEST_PROTECTOR_LINEUP team{};
    std::ranges::copy(porchHeroes(me), team.heroes);
    const auto lessons = [this] {
        uint32_t all = 0;
        for (const Hero& hero : me.get<Heroes>().crew) all += hero.exp;
        return all;
    };
    // Returns how many towns were destroyed.
    const auto hurry = [&](auto setOut, double milliseconds, int pace) {
        int fallen = 0;
        for (const double until = now() + milliseconds; now() < until;) {
            setOut();
            for (int second = 0; second < longest && me.get<Raid>().percent < 100; ++second) {
                if (me.get<Raid>().sent.empty())
                    for (uint8_t hero : me.get<Raid>().allowedHeroes) ask(landing(hero, 4, 40));
                wait(1);
                ask(MSG_REQUEST_CLIENT_OPERATION{.frameCount = uint8_t(pace * aSecond - 1)});
            }
            fallen += me.get<Raid>().percent == 100;
            ask(MSG_REQUEST_FINISHBATTLE{});
        }
        return fallen;
    };
    // Enemies in the camp's dungeon who were beaten before give no experience.
    const uint32_t before = lessons();
    EXPECT_GT(hurry([&] { ask(team), ask(ClimbCamp, cleared); }, 60'000, fastest), 0);
    EXPECT_EQ(lessons(), before);
    wait(anHour / 1'000);
    const auto raid = [&] { ask(MSG_REQUEST_BATTLEPLAYER{.user = FirstSimulated}); };
    const int byHand = hurry(raid, anHour, 1);
    EXPECT_GT(byHand, 30);
    constexpr int chance = 4;  // a margin, as battles don't all last equally long
    EXPECT_LE(hurry(raid, anHour, fastest), byHand + chance);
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

// Rewards that are given once in a while, but are requested again and again in other ways.
struct Repeater : TwoPlayers {
    static constexpr int many = 8;

    Repeater() {
        MSG_REQUEST_PROTECTOR_LINEUP team{};
        for (int i = 0; i < many; ++i) team.heroes[i] = i + 1;
        ask(team);
    }
    void landThere() {
        MSG_REQUEST_CLIENT_OPERATION batch{.frameCount = 1};
        for (uint8_t hero : me.get<Raid>().allowedHeroes)
            batch.operations[batch.count++] = {hero, 4'000, 1'500, ClientOperation::HeroDeployed, 0};
        ask(batch);
        for (int second = 0; second < 180; second += 2) {
            wait(2);
            ask(MSG_REQUEST_CLIENT_OPERATION{.frameCount = 60});
        }
    }
};

TEST_F(Repeater, attacking_a_boss_without_starting_the_battle_uses_an_attempt) {
    int paid = 0;
    for (int i = 0; i < many; ++i) {
        const int32_t keepsakes = purse[Keepsakes];
        ask(FaceCampBoss);
        landThere();
        ask(MSG_REQUEST_ATTACKCAMPBOSSHP{});
        ask(MSG_REQUEST_FINISHBATTLE{});
        paid += purse[Keepsakes] > keepsakes;
    }
    EXPECT_EQ(paid, tables().campBossAttempts());
}

TEST_F(Repeater, changing_guilds_does_not_pay_for_more_guild_bosses) {
    int grumbles = 0;
    for (int i = 0; i < 3; ++i) {
        MSG_REQUEST_CREATECONSORTIA found{.banner = 37};
        setText(found.name, "Club " + std::to_string(i));
        Account& founder = i < 2 ? me : other;
        askAs(founder, found);
        ASSERT_TRUE(clubOf(founder));
        if (&founder != &me) join(me, clubOf(founder)->id);
        askAs(founder, MSG_REQUEST_OPENCONSORTIABOSS{.boss = 1});
        const int32_t ribbons = purse[Ribbons];
        ask(FightClubBoss, MSG_REQUEST_GUILDBOSS{});
        landThere();
        ask(MSG_REQUEST_ATTACKCONSORTIABOSSHPEX{});
        wait(1'800);
        grumbles += purse[Ribbons] > ribbons;
        GuildUserRequest himself{};
        himself.userId = me.userId;
        ask(LeaveClub, himself);
    }
    EXPECT_EQ(grumbles, 1);
}

TEST_F(Repeater, a_guild_scores_only_once_for_stopping_the_same_attacker) {
    join(me, 1), join(other, 2);
    for (int i = 0; i < many; ++i) {
        ask(MSG_REQUEST_CONSORTIA_BATTLE{.target = Pim});
        ask(StartBattle);
        ask(MSG_REQUEST_FINISHBATTLE{});
    }
    constexpr uint32_t forHolding = 20;
    askAs(other, AskForBattleScore, MSG_REQUEST_VALUE{});
    EXPECT_EQ(last<MSG_RESP_CONSORTIA_BATTLE_INFO>(other).ownScore, forHolding);
}

TEST_F(Valley, two_donated_soldiers_complete_no_task) {
    ask(AskForBoard);
    const auto board = last<MSG_RESP_EXTBATTLETASKINFO>(me);
    for (const ExtBattleTask& task : Message::entries(board.tasks, board.count))
        ask(MSG_REQUEST_DONATESOLDIERTASK{.task = task.id, .count = 1, .soldiers = {{0, 1, 2}}});
    ask(AskForBoard);
    const auto after = last<MSG_RESP_EXTBATTLETASKINFO>(me);
    for (int i = 0; i < board.count; ++i)
        EXPECT_EQ(after.tasks[i].done, board.tasks[i].done) << after.tasks[i].id;
}

// --- Cheats against teammates, hosts, and players who are away

TEST_F(Valley, a_player_without_a_guild_cannot_steal_from_a_flame) {
    ASSERT_FALSE(clubOf(me));
    me.get<Heroes>().crew.front().exp = 100'000'000;
    ask(MSG_REQUEST_FLAME_GRAB{.hero = me.get<Heroes>().crew.front().id, .guildId = 1});
    EXPECT_NE(last<MSG_RESP_FLAME_GRAB>(me).result, 0);
}

TEST_F(TwoPlayers, a_player_cannot_be_removed_from_a_room_while_he_fights) {
    joinRoom(world, openRoom(me, TeamDungeons, 1001, true), Pim);
    countDown(me, TeamDungeons);
    wait(4);
    askAs(other, StormDungeon, MSG_REQUEST_VALUE{});
    MSG_REQUEST_ROOM_KICK kick{};
    kick.userId = Pim;
    ask(SendOutOfDungeonRoom, kick);
    other.get<Raid>().percent = 100;
    askAs(other, MSG_REQUEST_FINISHBATTLE{});
    EXPECT_TRUE(last<MSG_RESP_ROOM_RESULT>(other, TeamDungeonResult).won);
}

TEST_F(Valley, looking_at_a_simulated_town_does_not_change_its_coins) {
    // A newcomer looks at a town while it is being robbed. Simulated towns fit the size of the player who
    // sees them, and for him it would be a small one.
    const int64_t rival = FirstRival + 3;
    Account& newcomer = *world.find(Newcomer);
    signIn(newcomer);
    ask(MSG_REQUEST_BATTLEPLAYER{.user = rival});
    const auto there = [&] { return world.find(rival)->get<Purse>()[Coins]; };
    const int32_t coins = there();
    askAs(newcomer, MSG_REQUEST_CHOOSEPLAYER{.user = rival});
    EXPECT_EQ(there(), coins);
    ask(MSG_REQUEST_FINISHBATTLE{});
    // A simulated player also saves as much if his town is looked at all the time.
    world.find(rival)->get<Purse>()[Coins] = 0;
    for (int second = 0; second < 3'600; ++second) {
        wait(1);
        ask(MSG_REQUEST_CHOOSEPLAYER{.user = rival});
    }
    EXPECT_GT(there(), 0);
}

TEST_F(TwoPlayers, a_player_who_is_raided_all_day_keeps_half_of_his_soldiers) {
    // A hundred raids without a fight send one report at most.
    other.online = false;
    const auto soldiers = [this] {
        int all = 0;
        for (const auto& [yard, kinds] : other.get<Barracks>().soldiers)
            for (auto [kind, count] : kinds) all += count;
        return all;
    };
    const int before = soldiers();
    for (int i = 0; i < 4; ++i) {
        me.get<Barracks>() = Barracks(me);
        me.get<Heroes>().recover.clear();
        raid(Pim);
    }
    EXPECT_LT(soldiers(), before);
    EXPECT_GE(soldiers(), before / 2);
    const auto& reports = other.get<Mail>().reports;
    const size_t letters = reports.size();
    for (int i = 0; i < 100; ++i) {
        ask(MSG_REQUEST_BATTLEPLAYER{.user = Pim});
        ask(StartBattle);
        ask(MSG_REQUEST_FINISHBATTLE{});
    }
    EXPECT_LE(reports.size(), letters + 1);
}

// Only the second player has fought. While he chooses his prize, the leader of the room sends requests that
// his game wouldn't send.
TEST_F(TwoPlayers, the_leader_of_a_coop_room_cannot_take_his_teammates_prize) {
    ask(MSG_REQUEST_MPVE_CREATE_ROOM{});
    const int32_t room = last<MSG_RESP_MPVE_ROOM>(me, 4142).room;
    ask(MSG_REQUEST_MPVE_INVITE{.invitee = Pim});
    MSG_REQUEST_MPVE_JOIN join{.room = room};
    for (size_t i = 0; i < std::size(join.team.heroes); ++i) join.team.heroes[i] = uint16_t(i + 1);
    askAs(other, join);
    for (Account* player : {&other, &me}) askAs(*player, GetReadyForCoop, MSG_REQUEST_MPVE_READY{.ready = 1});
    for (Account* player : {&other, &me}) askAs(*player, StartCoop, MSG_REQUEST_MPVE_USER{});
    MSG_REQUEST_MPVE_PLACE_OBJECT come{.count = 10};
    for (uint16_t i = 0; i < 10; ++i)
        come.places[i] = {
            .object = uint16_t(11 + i), .x = 4'000, .y = 1'000, .kind = BattleOperationPlace::Hero};
    askAs(other, come);
    CoopReward prize{};
    int second = 0;
    for (; second < 900 && !prize.kind; ++second) {
        wait(1);
        prize = last<MSG_RESP_MPVE_REWARD_LIST>(other).rewards[0];
    }
    ASSERT_TRUE(prize.kind);
    EXPECT_LT(second, tables().multiPveTime() / 2) << "he waits all the time for heroes who never come";
    const auto owned = [&] {
        const Purse& his = other.get<Purse>();
        return prize.kind == RewardItem ? countOf(other, prize.id)
                                        : his.amounts[Coins] + his.amounts[Dew] + his.amounts[Ribbons];
    };
    const int before = owned();
    ask(GetReadyForCoop, MSG_REQUEST_MPVE_READY{.ready = 1});
    EXPECT_FALSE(coopRoomOf(me)->runs());
    ask(MSG_REQUEST_MPVE_KICK{.other = Pim});
    EXPECT_EQ(owned(), before + prize.amount);
}

TEST_F(TwoPlayers, a_practice_battle_does_not_protect_a_town_from_raids) {
    other.online = false;
    Account& friendly = *world.find(Climber);
    signIn(friendly);
    friendly.get<Friends>().friends.push_back(Pim);
    MSG_REQUEST_PLAYERFRIEND practice{};
    practice.userId = Pim;
    askAs(friendly, practice);
    askAs(friendly, StartBattle, MSG_REQUEST_VALUE{});
    ASSERT_TRUE(friendly.get<Raid>().begun);
    ask(MSG_REQUEST_BATTLEPLAYER{.user = Pim});
    EXPECT_EQ(me.get<Raid>().enemy, Pim);
}

// While a raider only looks at a town, or when his last unit has been dead for half a minute, others can raid
// it. He may still send units later, and then nobody else can raid the town.
TEST_F(TwoPlayers, a_raider_without_living_units_does_not_block_other_raiders) {
    using Answer = MSG_RESP_BATTLEPLAYER;
    constexpr int aSecond = 30;
    other.online = false;
    Account& friendly = *world.find(Climber);
    signIn(friendly);
    const auto setOut = [this](Account& who) {
        askAs(who, MSG_REQUEST_BATTLEPLAYER{.user = Pim});
        return last<MSG_RESP_BATTLEPLAYER>(who).result;
    };
    const auto fightOn = [&](int seconds) {
        for (int second = 0; second < seconds; ++second) {
            wait(1);
            askAs(friendly, MSG_REQUEST_CLIENT_OPERATION{.frameCount = aSecond});
        }
    };
    ASSERT_EQ(setOut(friendly), Answer::Found);
    fightOn(30);
    askAs(friendly, StartBattle, MSG_REQUEST_VALUE{});  // his game starts the battle after this time
    EXPECT_EQ(setOut(me), Answer::Found);
    const uint8_t hero = porchHeroes(friendly).front();
    askAs(friendly, landing(hero, 4, 40));
    EXPECT_EQ(friendly.get<Raid>().sent, std::vector{hero});
    EXPECT_EQ(setOut(me), Answer::IsRaided);
    const auto isThere = [&] {
        return !friendly.get<Raid>().ours.contains(friendly.get<Heroes>().find(hero)->kind);
    };
    for (int second = 0; second < 180 && isThere(); ++second) fightOn(1);
    EXPECT_EQ(setOut(me), Answer::IsRaided);
    fightOn(31);
    EXPECT_EQ(setOut(me), Answer::Found);
}

// Another player opens a room, and never starts the dungeon.
TEST_F(TwoPlayers, a_search_for_teammates_skips_a_leader_who_never_starts) {
    constexpr uint16_t dungeon = 1001;
    openRoom(other, TeamDungeons, dungeon, true);
    for (bool meets : {true, false, true}) {
        SCOPED_TRACE(meets);
        if (meets) wait(600);  // after ten minutes the search tries his room again
        queueForRoom(me, TeamDungeons, dungeon);
        wait(4);
        ASSERT_TRUE(roomOf(me, TeamDungeons));
        EXPECT_EQ(roomOf(me, TeamDungeons)->find(Pim) != nullptr, meets);
    }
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
        const battle::Point at = ground.GetMapPositionByCell(column, row, true);
        ask(MSG_REQUEST_MPVE_PLACE_OBJECT{.count = 1,
                                          .places = {{.object = hero,
                                                      .x = uint16_t(at.x),
                                                      .y = uint16_t(at.y),
                                                      .kind = BattleOperationPlace::Hero}}});
        return coopRoomOf(me)->came.contains(hero);
    };
    constexpr int tower = 34, porch = 50,
                  far = 20;  // the tower of the first round, and the Hero Porch behind it
    EXPECT_FALSE(lands(1, tower, tower));
    EXPECT_FALSE(lands(1, tower + 1, porch));
    EXPECT_TRUE(lands(1, far, far));
}

TEST_F(TwoPlayers, after_a_fight_with_the_guild_boss_a_player_waits_or_pays) {
    join(me, 1), join(other, 1);
    wait(1);
    constexpr int32_t pledges = 1'000;
    const auto paysFor = [&](Account& member) {
        member.get<Purse>()[GuildWealth] = pledges;
        askAs(member, FightClubBoss, MSG_REQUEST_GUILDBOSS{});
        return pledges - member.get<Purse>()[GuildWealth];
    };
    EXPECT_EQ(paysFor(me), 0);
    ask(MSG_REQUEST_ATTACKCONSORTIABOSSHPEX{});
    ask(MSG_REQUEST_FINISHBATTLE{});
    EXPECT_GT(paysFor(me), 0);
    EXPECT_EQ(paysFor(other), 0);
    constexpr int rest = 15;
    wait(rest);
    EXPECT_EQ(paysFor(me), 0);
}

TEST_F(Valley, a_week_on_the_uncharted_map_ends_without_a_request) {
    constexpr int week = 7 * Day;
    const auto comesToTheNextFloor = [this] {
        ask(MSG_REQUEST_UNCHARTED_MOVE{.kind = UnchartedPaid});
        return !last<MSG_RESP_UNCHARTED_REFRESH>(me).result;
    };
    purse[Sparks] = 10'000;
    ask(MSG_REQUEST_UNCHARTED_INFO{});
    EXPECT_TRUE(comesToTheNextFloor());
    engine::Time::setCalendar(engine::Time::calendar() + week);
    EXPECT_FALSE(comesToTheNextFloor());
    ask(MSG_REQUEST_UNCHARTED_INFO{});
    EXPECT_TRUE(comesToTheNextFloor());
}

// If a player could choose the next opponent, he would save the price of searching on.
TEST_F(Valley, looking_at_towns_does_not_change_whom_a_search_finds) {
    constexpr int64_t wanted = FirstRival + World::Rivals - 1;
    for (int64_t other = FirstRival; other < wanted; ++other) ask(MSG_REQUEST_CHOOSEPLAYER{.user = other});
    ask(MSG_REQUEST_BATTLEPLAYER{});
    EXPECT_NE(me.get<Raid>().enemy, wanted);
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
    constexpr int aFight = 300'000, aSecond = 1'000;
    EXPECT_LE(me.get<Raid>().simulation->sinceArrival(), aFight + aSecond);
}

TEST_F(TwoPlayers, changing_guilds_brings_no_more_chests_in_a_day) {
    const auto chests = [this] {
        ask(TakeFromChestHouse, DomainChoice{.kind = WelfareChests});
        return countOf(me, 301) + countOf(me, 302) + countOf(me, 303);
    };
    const int before = chests(), aDay = tables().welfareChestsMax();
    constexpr int muchHelp = 100'000;
    for (int32_t next : {1, 3, 5}) {
        join(me, next);
        earnPledges(me, muchHelp);
        EXPECT_EQ(chests(), before + aDay);
    }
    wait(Day);
    earnPledges(me, muchHelp);
    EXPECT_EQ(chests(), before + 2 * aDay);
}

TEST_F(TwoPlayers, a_flames_reward_depends_on_the_time_in_the_guild) {
    join(me, 1), join(other, 2);
    wait(1);
    const auto flame = [this](Account& who) {
        askAs(who, AskForFlame, MSG_REQUEST_FLAME_PLAIN{});
        return last<MSG_RESP_FLAME_INFO>(who);
    };
    wait(flame(me).left - Hour);
    join(me, 2);
    wait(Hour + Minute);
    EXPECT_GT(flame(other).rewardValue, 0);
    EXPECT_LE(flame(me).rewardValue, flame(other).rewardValue / 10);
}

}  // namespace
}  // namespace sample
