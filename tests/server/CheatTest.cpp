// A player whose game sends any request that he likes, and an honest one on the same server. The environment
// variable CHEATS sets how many days are tried, each with other random numbers.
#include <cstdlib>

#include "Classes/Data/GoblinTable.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Encrypt/MD5.h"
#include "Classes/Net/HallowRecords.h"
#include "Classes/Net/HeroTeamRecords.h"
#include "Classes/Net/NetCenter/ChatMessages.h"
#include "Classes/Net/NetCenter/CoopMessages.h"
#include "Classes/Net/NetCenter/DefenceMessages.h"
#include "Classes/Net/NetCenter/FriendsMessages.h"
#include "Classes/Net/NetCenter/GoblinMessages.h"
#include "Classes/Net/NetCenter/GuildBossMessages.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "Classes/Net/NetCenter/HeroBattleMessages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Net/NetCenter/RacingMessages.h"
#include "Classes/Net/NetCenter/RewardTaskMessages.h"
#include "Classes/Net/NetCenter/RunesMessages.h"
#include "Classes/Net/NetCenter/SandTableMessages.h"
#include "server/Barracks.h"
#include "server/CoopRooms.h"
#include "server/Friends.h"
#include "server/GuildBoss.h"
#include "server/HeroTeams.h"
#include "server/Mail.h"
#include "server/Pages.h"
#include "server/PropRoom.h"
#include "server/RacingLadder.h"
#include "server/SandTable.h"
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
    std::map<int, int64_t> earned;  // all gains of each currency; what he spends isn't subtracted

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
    constexpr uint8_t tower = domainKind(ClubHouses::ClubTower);
    constexpr int most = 3;
    join(me, 1);
    const int32_t plates = club(1).renameItems;
    me.get<Bag>().counts[NamePlate] = 0;
    ask(MSG_REQUEST_CONSORTIAPRESENT{.kind = PresentRenameItems, .amount = 1});
    EXPECT_EQ(club(1).renameItems, plates);
    makeLeader(club(1), Tilda);
    club(1).wealth = 10'000'000;
    for (uint16_t i = 0; i <= most; ++i) {
        ask(Build{.kind = tower, .building = Build::New, .x = uint16_t(20 + 4 * i), .y = 20});
        wait(Day);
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
    // A player who knows the number of his own video can't guess that of another player's next one.
    const uint32_t next = nextVideo(other);
    for (uint32_t i = 1; i < 1'000; ++i) send(fight + i, "junk");
    send(next, "hers");
    EXPECT_EQ(shown(next), "hers");

    // The server stores no layouts of simulated or unknown players, and none that are too large. They would
    // slow it down for all players.
    const std::pair<int64_t, size_t> plans[] = {{FirstSimulated, 1}, {-1, 1}, {Tilda, 600'000}};
    for (const auto& [whose, size] : plans)
        EXPECT_EQ(upload("/cloud/push", CMD5::MDString(std::to_string(whose) + "_qz") + ".gz",
                         std::string(size, 'x')),
                  R"({"errcode":1})");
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
    makeLeader(club(5), me.userId);
    const HillHouse &hall = hillOf(world, club(5)).houses.front(), &tower = *hillOf(world, club(5)).find(9);
    const uint16_t x = hall.x, towerX = tower.x;
    ask(MSG_REQUEST_DOMAIN_MOVEBUILD{.building = hall.id, .x = 60'000, .y = 60'000});
    ask(MSG_REQUEST_DOMAIN_MOVEBUILD{.building = tower.id, .x = hall.x, .y = hall.y});
    EXPECT_EQ(hall.x, x);
    EXPECT_EQ(tower.x, towerX);
}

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

TEST_F(Valley, a_hero_without_the_requirements_gets_no_relic_or_verse) {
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

TEST_F(Valley, a_shared_field_keeps_ink_without_room_and_stays_below_the_players_level) {
    constexpr int64_t number = 5;
    ask(MSG_REQUEST_SANDTABLEPVPFIELD{});
    SandTable::FieldHolder& field = *holderOfField(me, number);
    field.owner = Tilda;
    field.stored = 100;
    purse[BlueInk] = SandTableRules::MostInk - 40;
    ask(GatherSharedField, MSG_REQUEST_SHAREDFIELD{.field = number});
    EXPECT_EQ(purse[BlueInk], SandTableRules::MostInk);
    EXPECT_GE(field.stored, 60);

    purse[RedInk] = 1'000'000;
    for (const auto& [experience, grows] : {std::pair(0, false), {1'000'000, true}}) {
        me.get<SandTable>().exp = experience;
        const int32_t before = field.exp;
        ask(UpgradeSharedField, MSG_REQUEST_SHAREDFIELD{.field = number});
        EXPECT_EQ(field.exp > before, grows);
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
    makeLeader(club(1), Tilda);
    ask(MSG_REQUEST_CONSORTIABOSSSETTIME{.boss = strongest, .slot = noon, .set = 1});
    EXPECT_EQ(bossOf(world, club(1)).planned[0], 0);
    const int32_t pledges = purse[GuildWealth];
    constexpr int32_t lastNight = 20;
    ask(MSG_REQUEST_GUILD_DEFEND_GET_REWARD{.level = lastNight - 65'536, .kind = DefendDaily});
    EXPECT_EQ(purse[GuildWealth], pledges);
}

TEST_F(Valley, donating_too_few_soldiers_completes_no_task) {
    ask(AskForBoard);
    const auto board = last<MSG_RESP_EXTBATTLETASKINFO>(me);
    for (const ExtBattleTask& task : Message::entries(board.tasks, board.count))
        ask(MSG_REQUEST_DONATESOLDIERTASK{.task = task.id, .count = 1, .soldiers = {{0, 1, 2}}});
    ask(AskForBoard);
    const auto after = last<MSG_RESP_EXTBATTLETASKINFO>(me);
    for (int i = 0; i < board.count; ++i)
        EXPECT_EQ(after.tasks[i].done, board.tasks[i].done) << after.tasks[i].id;
}

}  // namespace
}  // namespace sample
