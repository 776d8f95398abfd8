// How a player gets heroes, what makes them stronger, and how battle power counts them.
#include <set>

#include "Classes/Data/UnitKinds.h"
#include "Classes/Net/HallowRecords.h"
#include "Classes/Net/HeroGrowthRecords.h"
#include "Classes/Net/HeroTeamRecords.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Net/NetCenter/BossRecords.h"
#include "Classes/Net/NetCenter/ChatMessages.h"
#include "Classes/Net/NetCenter/HeroFateMessages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/NetCenter/SandTableMessages.h"
#include "server/Barracks.h"
#include "tests/server/Valley.h"

namespace sample {
namespace {

TEST_F(Valley, a_dozen_keepsakes_used_at_once_bring_a_dozen_heroes) {
    constexpr uint16_t keepsake = keepsakeOf(MartaRye);
    constexpr int dozen = 12;  // more than fit into one message
    put(me, keepsake, dozen);
    const size_t before = me.get<Heroes>().crew.size();
    ask(MSG_REQUEST_USEITEM{.count = 1, .items = {{keepsake, dozen}}});
    EXPECT_EQ(me.get<Heroes>().crew.size(), before + dozen);
    EXPECT_EQ(heard(HeroesCalled), 2);
}

TEST_F(Valley, enough_pieces_of_a_keepsake_can_be_swapped_for_it) {
    constexpr int32_t hero = Burl;
    const int before = countOf(me, keepsakeOf(hero));
    for (int i = 0; i < 2; ++i) ask(AskForKeepsake, hero);  // there are enough pieces for one keepsake
    EXPECT_EQ(countOf(me, keepsakeOf(hero)), before + 1);
}

TEST_F(Valley, everything_that_strengthens_a_hero_adds_battle_power) {
    const auto power = [this] {
        wait(2);  // the server counts battle power again from time to time
        return me.get<Profile>().battlePower();
    };
    wait(0);
    uint32_t before = power();
    const auto grows = [&](const char* by) {
        const uint32_t now = power();
        EXPECT_GT(now, before) << by;
        before = now;
    };
    Hero& marta = me.get<Heroes>().crew.front();
    marta.skillExp += 100'000;
    grows("a skill");
    marta.peakLevel += 3;
    grows("peaks");
    ++me.get<Barracks>().levels[Panhead];
    grows("soldiers");

    constexpr int32_t martasSkin = 2111;
    purse[Coins] = purse[Ribbons] = 1'000'000;
    put(me, BoltOfCloth, 500);
    ask(RaiseHeroSkin, martasSkin);
    EXPECT_EQ(last<MSG_RESP_NEW_HEROSKINUP>(me).level, 3);
    const size_t levels = tables().GetHeroSkinUpInfo(martasSkin)->Levels.size();
    for (size_t tap = 0; tap < levels; ++tap) ask(RaiseHeroSkin, martasSkin);
    EXPECT_EQ(last<MSG_RESP_NEW_HEROSKINUP>(me).level, levels);
    grows("a skin");

    // A hero who can only teach others adds no battle power.
    Hero teacher = marta;
    teacher.id = 200;
    teacher.kind = StrawFellow;
    me.get<Heroes>().crew.push_back(teacher);
    EXPECT_EQ(power(), before);
}

TEST_F(Valley, a_heros_skill_and_peak_levels_are_sent_with_him_everywhere) {
    constexpr uint16_t peak = 3;
    for (Hero& hero : me.get<Heroes>().crew) {
        hero.skillExp = 100'000;
        hero.peakLevel = peak;
    }
    const auto hasLearned = [](const auto& seen) { return seen.skillLevel > 1 && seen.peakLevel == peak; };
    ask(MSG_REQUEST_SANDTABLEINFO{});
    const int16_t guards = last<MSG_RESP_SANDTABLEECTYPE>(me).teams[0].cell;
    constexpr uint32_t stamina = 8;  // stamina that the path takes
    ask(MSG_REQUEST_MOVEPLOTPOINT{.cell = uint16_t(guards), .steps = stamina});
    ask(FightGuards);
    const auto fight = last<MSG_RESP_SAND_TABLE_BATTLE>(me);
    EXPECT_GT(fight.ownCount, 0);
    EXPECT_TRUE(std::ranges::all_of(Message::entries(fight.own, fight.ownCount), hasLearned));
    MSG_REQUEST_SOCIAL_CHAT line{.channel = line.World, .kind = ChatContent::Hero};
    setText(line.text, std::to_string(me.get<Heroes>().crew.front().id));
    ask(Talk, line);
    EXPECT_TRUE(hasLearned(last<MSG_RESP_GETWORLDCHAT_HEROINFO>(me).heroes[0]));
}

TEST_F(Valley, the_fates_of_a_newcomers_heroes_start_at_level_zero) {
    Account& newcomer = *world.find(Newcomer);
    signIn(newcomer);
    const auto stories = last<MSG_RESP_HEROFATE_INFO>(newcomer);
    EXPECT_EQ(stories.fateCount, 1);  // Marta's
    for (const SingleHeroFateInfo& story : Message::entries(stories.fates, stories.fateCount))
        EXPECT_EQ(story.level, 0);
}

TEST_F(Valley, a_new_hero_with_the_id_of_a_removed_one_inherits_nothing) {
    constexpr uint8_t relic = 2;
    constexpr uint16_t awakenedFenn = FennRushlight + 5;  // only awakened heroes have relics
    Heroes& heroes = me.get<Heroes>();
    purse[Keepsakes] = 1'000'000;
    ask(MSG_REQUEST_BATCHEXCHANGEHEROCHIP{.kind = FennRushlight, .count = 1});
    heroes.crew.back().kind = awakenedFenn;
    const uint8_t id = heroes.crew.back().id;
    ask(MSG_REQUEST_HALLOW_EQUIP{.equipment = relic, .count = 1, .heroes = {id}});
    startRecovery(me, *heroes.find(id));
    EXPECT_EQ(specOf(me, *heroes.find(id)).hallow, relic);
    heroes.crew.front().peakLevel = 2;
    ask(MSG_REQUEST_UPGRADEHERO{.hero = heroes.crew.front().id, .count = 1, .materials = {id}});
    ASSERT_FALSE(heroes.find(id));
    EXPECT_EQ(last<MSG_RESP_UPGRADEHERO>(me).peakLevel, 2);  // a lesson takes nothing away

    ask(MSG_REQUEST_BATCHEXCHANGEHEROCHIP{.kind = FennRushlight, .count = 1});
    ASSERT_TRUE(heroes.find(id));
    EXPECT_EQ(specOf(me, *heroes.find(id)).hallow, 0);
    EXPECT_FALSE(heroes.recover.contains(id));
}

TEST_F(Valley, login_sends_all_heroes_even_if_it_takes_several_messages) {
    addPlaces(me, 100);
    purse[Keepsakes] = 1'000'000;
    ask(MSG_REQUEST_BATCHEXCHANGEHEROCHIP{.kind = FennRushlight, .count = 80});
    const size_t all = me.get<Heroes>().crew.size();
    ASSERT_GT(all, 80u);

    me.outbox.clear();
    logIn(me);
    std::set<uint8_t> home, described;
    for (const Message& m : sentTo(me)) {
        if (m.id() == numberOf<MSG_RESP_HEROINFOEX>)
            for (auto list = m.as<MSG_RESP_HEROINFOEX>();
                 const auto& hero : Message::entries(list.heroes, list.count))
                home.insert(uint8_t(hero.id));
        if (m.id() == OwnHeroDetails)
            for (auto list = m.as<MSG_RESP_EXTENDHEROINFOEX>();
                 const auto& hero : Message::entries(list.heroes, list.count))
                described.insert(hero.hero);
    }
    EXPECT_EQ(home.size(), all);
    EXPECT_EQ(described.size(), all);
}

}  // namespace
}  // namespace sample
