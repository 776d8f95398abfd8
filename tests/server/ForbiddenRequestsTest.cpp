// Requests that the game's own screens never send, since they check limits and requirements. The server has to
// check them, too, as a cheat uses no screens.
#include "Classes/Data/GoblinTable.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/UnitKinds.h"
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
#include "server/SandTable.h"
#include "tests/server/Valley.h"
#include "tests/support/Onslaught.h"

namespace sample {
namespace {

bool isTent(const Building& house) { return isA(house, HouseType::Tent); }

// --- The town

// If a drill yard could be demolished, its soldiers would stay, and a new yard would hold as many again.
TEST_F(Valley, a_drill_yard_cannot_be_demolished) {
    const int32_t yard = idOf(Houses::DrillYard);
    ask(Demolish, MSG_REQUEST_BUILDING_WITH{.building = yard});
    EXPECT_TRUE(me.get<Town>().find(yard));
}

TEST_F(TwoPlayers, buildings_can_be_placed_only_where_attackers_can_reach_them) {
    std::vector<Building>& houses = me.get<Town>().buildings;
    const Building lamp = *me.get<Town>().find(idOf(Houses::GreatLamp));
    const int32_t post = houses.back().id;
    const auto place = [&] {
        const Building& house = *me.get<Town>().find(post);
        return std::pair(int(house.x), int(house.y));
    };
    const auto moveTo = [&](uint16_t x, uint16_t y) {
        ask(MSG_REQUEST_MOVEBUILD{.building = post, .x = x, .y = y});
    };
    const auto before = place();
    moveTo(lamp.x, lamp.y);
    wait(10);
    EXPECT_EQ(place(), before);
    moveTo(2, 2);
    wait(10);
    EXPECT_EQ(place(), std::pair(2, 2));
    ask(MSG_REQUEST_GOBLIN_EVENT_TRIGGER{.goblin = 1, .credits = 1, .x = lamp.x, .y = lamp.y});
    EXPECT_TRUE(std::ranges::none_of(houses, isTent));

    // No building can be placed at the edge of the map, where raiders land. Otherwise a player could shut
    // them out.
    moveTo(0, 0);
    wait(10);
    EXPECT_EQ(place(), std::pair(2, 2));
    me.get<Profile>().device = "hers";
    me.online = false;
    askAs(other, MSG_REQUEST_BATTLEPLAYER{.user = me.userId});
    const uint8_t raider = porchHeroes(other).front();
    askAs(other, landing(raider, 1, 1));
    EXPECT_EQ(other.get<Raid>().sent, std::vector{raider});
    askAs(other, MSG_REQUEST_FINISHBATTLE{});
    me.online = true;

    // When a defence begins, the buildings are still where they were.
    moveTo(lamp.x, lamp.y);
    ask(BeginNight, MSG_REQUEST_INSTANCE{.battle = 1});
    EXPECT_EQ(place(), std::pair(2, 2));
}

TEST_F(Valley, a_town_has_no_more_buildings_than_its_lamp_and_builders_allow) {
    const auto count = [this](uint8_t kind) {
        return std::ranges::count(me.get<Town>().buildings, kind, &Building::baseId);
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
    EXPECT_EQ(std::ranges::count_if(me.get<Town>().buildings, isTent),
              goblinTable().GetGoblinEventNum(me.get<Town>().builders));
}

TEST_F(Valley, a_soldier_whose_requirements_are_missing_cannot_be_trained) {
    constexpr int32_t balloon = 8;
    me.get<Barracks>().soldiers.clear();  // so that there is room for the balloon
    ask(MSG_REQUEST_CREATESOLDIER{.barracks = idOf(Houses::DrillYard), .soldier = balloon, .count = 1});
    EXPECT_TRUE(me.get<Barracks>().recruits.empty());
}

// --- Heroes and modes

TEST_F(Valley, requests_that_no_screen_offers_change_nothing) {
    constexpr uint8_t best = 10;
    MSG_REQUEST_UNCHARTED_SAVE_LINEUP moor{.count = 9};
    for (uint16_t i = 0; i < moor.count; ++i) moor.places[i] = {best, uint16_t(i + 1)};
    ask(moor);
    EXPECT_EQ(std::ranges::count(unchartedLineup(me), best), 1);

    constexpr int32_t pepTalk = 20;  // a spell that only guardians have
    ask(CookSpell, pepTalk);
    EXPECT_FALSE(std::ranges::count(me.get<Spells>().held, pepTalk));

    constexpr uint16_t raids = 10'301;  // id of a task for which no soldiers can be given
    const auto soldiers = me.get<Barracks>().soldiers;
    ask(MSG_REQUEST_DONATESOLDIERTASK{
        .task = raids, .count = 1, .soldiers = {{.soldier = Panhead, .count = 5}}});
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

TEST_F(Valley, a_newcomer_cannot_use_modes_that_open_later) {
    Account& newcomer = *world.find(Newcomer);
    const Raid& battle = newcomer.get<Raid>();
    askAs(newcomer, MSG_REQUEST_MOVEPLOTPOINT{.cell = 1, .steps = 20});
    EXPECT_EQ(newcomer.get<SandTable>().cell, 0);
    askAs(newcomer, FaceCampBoss, MSG_REQUEST_VALUE{});
    EXPECT_EQ(battle.since, 0);
    askAs(newcomer, WakeGuardians, MSG_REQUEST_VALUE{});
    EXPECT_EQ(specOf(newcomer, newcomer.get<Heroes>().crew.front()).protectorLevel, 0);
    askAs(newcomer, MSG_REQUEST_WORLDBOSS_LEGIONSTART{.kind = LegionLeader});
    askAs(newcomer, BeginNight, MSG_REQUEST_INSTANCE{.battle = 1});
    constexpr uint16_t martaRye = 211;
    askAs(newcomer, MSG_REQUEST_HERO_INVADE_START{.level = 1, .hero = martaRye});
    EXPECT_EQ(battle.since, 0);
    askAs(newcomer, MSG_REQUEST_MPVE_JOIN{});
    EXPECT_FALSE(coopRoomOf(newcomer));
    askAs(newcomer, MSG_REQUEST_GOBLIN_EVENT_TRIGGER{.goblin = 1, .credits = 1, .x = 14, .y = 4});
    EXPECT_TRUE(std::ranges::none_of(newcomer.get<Town>().buildings, isTent));
    askAs(newcomer, DrawEgg, MSG_REQUEST_VALUE{});
    askAs(newcomer, MSG_REQUEST_RACINGINFO{});
    const int64_t rival = last<MSG_RESP_NEW_RACING_INFO>(newcomer).enemies[0].userId;
    askAs(newcomer, MSG_REQUEST_NEW_RACING_BATTLE{.enemy = rival});
    askAs(newcomer, StartRace, MSG_REQUEST_VALUE{});
    askAs(newcomer, MSG_REQUEST_NEW_RACING_BATTLE_END{});
    EXPECT_EQ(done(newcomer, Deed::Egg) + done(newcomer, Deed::Race), 0);
}

TEST_F(Valley, requests_that_break_the_rules_are_ignored) {
    constexpr uint16_t outside = 60'000;
    const int32_t lamp = idOf(Houses::GreatLamp), x = me.get<Town>().find(lamp)->x;
    ask(MSG_REQUEST_MOVEBUILD{.building = lamp, .x = outside, .y = outside});
    EXPECT_EQ(me.get<Town>().find(lamp)->x, x);

    constexpr int32_t keepsake = 6'731;  // only a Double Stamp raises the amounts of these gifts
    const int32_t thanks = purse[Thanks];
    ask(TakeCampGifts, keepsake);
    EXPECT_LT(purse[Thanks], thanks + 1'000);

    MSG_REQUEST_CREATEROLE name{};
    setText(name.name, "Somebody Else");
    ask(name);
    EXPECT_EQ(me.get<Profile>().name, "Tilda");
}

// --- Friends and the chat

TEST_F(Valley, no_player_can_be_his_own_friend) {
    MSG_REQUEST_USER himself{};
    himself.userId = me.userId;
    ask(ChangeFriendship, himself);
    EXPECT_FALSE(isIn(me.get<Friends>().applicants, me.userId));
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

TEST_F(TwoPlayers, no_player_can_speak_as_another_or_flood_him) {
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
    // A player who has blocked the sender gets nothing.
    EXPECT_EQ(last<MSG_REQUEST_VOICECHAT>(other, SendVoice).sender, 0);
}

// --- Files that games upload

std::string upload(World& world, const char* page, const std::string& name, const std::string& file) {
    return pageAt(world, page,
                  "--x\r\nContent-Disposition: form-data; name=\"video\"; filename=\"" + name + "\"\r\n\r\n" +
                      file + "\r\n--x--\r\n");
}

TEST_F(TwoPlayers, no_player_can_overwrite_a_video) {
    const auto send = [&](uint32_t video, const std::string& film) {
        upload(world, "/video", std::to_string(video), film);
    };
    const auto shown = [&](uint32_t video) { return pageAt(world, "/video?video=" + std::to_string(video)); };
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
}

// Layouts that are too large would slow the server down for all players.
TEST_F(Valley, layouts_that_are_too_large_or_of_simulated_or_unknown_players_are_refused) {
    constexpr int64_t unknown = -1;
    constexpr size_t tooLarge = 600'000;
    const std::pair<int64_t, size_t> layouts[] = {{FirstSimulated, 1}, {unknown, 1}, {Tilda, tooLarge}};
    for (const auto& [owner, size] : layouts) {
        const std::string name = CMD5::MDString(std::to_string(owner) + "_qz") + ".gz";
        EXPECT_EQ(upload(world, "/cloud/push", name, std::string(size, 'x')), R"({"errcode":1})");
    }
}

// --- Guilds

TEST_F(Valley, a_guild_that_asks_first_cannot_be_joined_by_an_invitation_that_it_never_sent) {
    ASSERT_FALSE(clubOf(me));
    ask(MSG_REQUEST_DEALCONSORTIAINVITE{.guildId = MothAndCandle});
    EXPECT_FALSE(clubOf(me));
}

TEST_F(TwoPlayers, a_guild_has_at_most_three_towers_and_only_donated_name_plates) {
    using Build = MSG_REQUEST_DOMAIN_CREATEBUILD;
    constexpr uint8_t tower = domainKind(ClubHouses::ClubTower);
    constexpr int most = 3;
    join(me, SoupClub);
    const int32_t plates = club(SoupClub).renameItems;
    me.get<Bag>().counts[NamePlate] = 0;
    ask(MSG_REQUEST_CONSORTIAPRESENT{.kind = PresentRenameItems, .amount = 1});
    EXPECT_EQ(club(SoupClub).renameItems, plates);
    makeLeader(club(SoupClub), Tilda);
    club(SoupClub).wealth = 10'000'000;
    for (uint16_t i = 0; i <= most; ++i) {
        ask(Build{.kind = tower, .building = Build::New, .x = uint16_t(20 + 4 * i), .y = 20});
        wait(Day);
    }
    EXPECT_EQ(std::ranges::count(hillOf(world, club(SoupClub)).houses, tower, &HillHouse::kind), most);
}

TEST_F(TwoPlayers, a_guilds_buildings_can_be_moved_only_to_free_cells) {
    constexpr uint16_t outside = 60'000, towerId = 9;
    join(me, PanLidChoir);
    makeLeader(club(PanLidChoir), me.userId);
    Hill& hill = hillOf(world, club(PanLidChoir));
    const HillHouse &hall = hill.houses.front(), &tower = *hill.find(towerId);
    const uint16_t hallX = hall.x, towerX = tower.x;
    ask(MSG_REQUEST_DOMAIN_MOVEBUILD{.building = hall.id, .x = outside, .y = outside});
    ask(MSG_REQUEST_DOMAIN_MOVEBUILD{.building = tower.id, .x = hall.x, .y = hall.y});
    EXPECT_EQ(hall.x, hallX);
    EXPECT_EQ(tower.x, towerX);
}

TEST_F(TwoPlayers, a_guild_cannot_plan_a_boss_or_take_a_reward_that_is_above_its_level) {
    constexpr uint8_t strongest = 3, noon = 24;  // `noon`: in half hours
    join(me, SoupClub);
    makeLeader(club(SoupClub), Tilda);
    ask(MSG_REQUEST_CONSORTIABOSSSETTIME{.boss = strongest, .slot = noon, .set = 1});
    EXPECT_EQ(bossOf(world, club(SoupClub)).planned[0], 0);

    // As a number of 16 bits, `looksLower` is the same.
    constexpr int32_t lastNight = 20, looksLower = lastNight - 65'536;
    const int32_t pledges = purse[GuildWealth];
    ask(MSG_REQUEST_GUILD_DEFEND_GET_REWARD{.level = looksLower, .kind = DefendDaily});
    EXPECT_EQ(purse[GuildWealth], pledges);
}

}  // namespace
}  // namespace sample
