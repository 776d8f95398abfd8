// Raids on players: by simulated players while he is away, and by other players. Their reports and videos.
#include <cmath>
#include <set>

#include "Classes/Battle/DefenceWaves.h"
#include "Classes/Battle/video/VideoFileManager.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Platform/base/Languages.h"
#include "server/Barracks.h"
#include "server/Friends.h"
#include "server/Mail.h"
#include "server/Pages.h"
#include "server/PropRoom.h"
#include "server/Ranking.h"
#include "tests/server/Valley.h"

namespace sample {
namespace {

constexpr int64_t SirPuddle = FirstSimulated + 8;

std::string download(World& world, uint32_t video) {  // as games download videos
    return pageAt(world, "/video?video=" + std::to_string(video) + ".gz&g_id=7");
}

std::optional<video::Video> unpacked(const std::string& video) {
    std::string raw;
    if (!VideoFileManager::unpackVideo(video, raw)) return std::nullopt;
    return video::read(raw);
}

// Three times, the player logs in, and then stays away for six hours.
void visitThreeTimes(Account& player) {
    for (int visit = 0; visit < 3; ++visit) {
        Valley::logIn(player);
        engine::Time::step(ms(6 * Hour));
    }
}

TEST_F(Valley, every_second_absence_brings_a_raider_who_is_not_too_strong) {
    constexpr int absences = 12;
    const Mail& mail = me.get<Mail>();
    const auto before = int32_t(mail.reports.size());  // numbered from 1
    for (int i = 0; i < absences; ++i) {
        stayAway(6 * Hour);
        EXPECT_TRUE(me.get<Heroes>().recover.empty());  // heroes who died hours ago have recovered
        wait(60);
    }
    EXPECT_EQ(mail.reports.front().id - before, absences / 2);
    int percent = 0;
    for (const auto& report : mail.reports) {
        SCOPED_TRACE(report.userId);
        if (report.id <= before) continue;
        Account& raider = *world.find(report.userId);
        EXPECT_LE(raider.get<Profile>().battlePower(), me.get<Profile>().battlePower());
        EXPECT_FALSE(isIn(me.get<Friends>().friends, raider.userId));
        percent += percentOf(report.result);
    }
    EXPECT_LT(percent / (absences / 2), 90);  // usually about 65; a raider who is too strong reaches 100
}

TEST_F(Valley, the_first_raids_on_a_new_player_take_only_a_little) {
    Account& learner = *world.find(Learner);
    visitThreeTimes(learner);
    logIn(learner);
    ASSERT_EQ(learner.get<Mail>().reports.size(), 2u);
    const auto& latest = learner.get<Mail>().reports.front();
    EXPECT_GT(latest.money + latest.crystal, 0);
    EXPECT_LT(percentOf(latest.result), PercentForStar[0]);
    EXPECT_LE(world.find(latest.userId)->get<Profile>().battlePower(), learner.get<Profile>().battlePower());
}

TEST_F(Valley, beginners_are_not_raided) {
    Account& beginner = *world.find(Newcomer);
    visitThreeTimes(beginner);
    EXPECT_TRUE(beginner.get<Mail>().reports.empty());
}

TEST_F(Valley, a_robbed_player_raids_back_and_the_raid_can_be_watched) {
    const Mail& mail = me.get<Mail>();
    const size_t before = mail.reports.size();
    raid(SirPuddle);
    me.get<Barracks>() = Barracks(me);
    // A moment's absence brings no raid, even if a new minute begins meanwhile.
    constexpr double minute = ms(Minute);
    wait((minute - std::fmod(now(), minute) - 100) / 1'000);
    engine::Time::step(200);
    logIn(me);
    ASSERT_EQ(mail.reports.size(), before);
    const int32_t coins = purse[Coins];
    const int defenders = me.get<Barracks>().total();
    useLanguage(Language::German);  // that of the player who was served last
    stayAway(120);

    ASSERT_EQ(mail.reports.size(), before + 1);
    const auto& report = mail.reports.front();
    EXPECT_EQ(report.userId, SirPuddle);
    EXPECT_NEAR(double(report.age), now() / 1'000 - 60, 60);
    EXPECT_EQ(text(report.name), "Sir Puddle");
    EXPECT_GT(percentOf(report.result), 0);
    EXPECT_LT(purse[Coins], coins);
    EXPECT_GE(report.money, coins - purse[Coins]);  // the mills were robbed, too
    EXPECT_LT(me.get<Barracks>().total(), defenders);
    const auto seen = unpacked(download(world, report.video));
    ASSERT_TRUE(seen);
    EXPECT_GT(seen->frames.size(), 100u);
}

// Each step of the server simulates a part of the raids. Tilda's mail is sent after the last part, with the same
// results as in the videos.
TEST_F(Valley, raids_from_before_the_first_login_are_simulated_when_the_mail_is_opened) {
    const Mail& mail = me.get<Mail>();
    const uint32_t oldest = mail.reports.back().video;
    EXPECT_EQ(download(world, oldest), "");
    sentTo(me);
    ask(OpenLetters);
    MSG_RESP_EMAILINFO letters{};
    int steps = 0;
    for (; !letters.count && steps < 1'000; ++steps) {
        wait(0.01);
        letters = last<MSG_RESP_EMAILINFO>(me);
    }
    EXPECT_GT(steps, 20);
    ASSERT_EQ(size_t(letters.count), mail.reports.size());
    for (int i = 0; i < letters.count; ++i) {
        const auto& letter = letters.mails[i];
        EXPECT_EQ(letter.result, mail.reports[size_t(i)].result);
        // A raider who has destroyed nothing has no loot.
        EXPECT_TRUE(letter.result || !(letter.money || letter.crystal)) << text(letter.name);
    }
    const auto seen = unpacked(download(world, oldest));
    ASSERT_TRUE(seen);
    EXPECT_GT(seen->frames.size(), 100u);
}

// --- Raids by other players

struct RaidOnPim : Valley {
    MSG_RESP_BATTLEPLAYER setOut() {
        me.outbox.clear();
        ask(MSG_REQUEST_BATTLEPLAYER{.user = Pim});
        return last<MSG_RESP_BATTLEPLAYER>(me);
    }
    int32_t coins() {  // coins in Pim's purse and in his mills
        int32_t all = other.get<Purse>()[Coins];
        for (const Building& mill : other.get<Town>().buildings)
            if (isA(mill, HouseKind::PennyMill)) all += mill.stored;
        return all;
    }
    int32_t robAll() {  // robs all buildings, and returns how many coins Pim loses
        const int32_t before = coins();
        for (const Building& house : std::vector<Building>(other.get<Town>().buildings))
            rob(me, house.id, INT32_MAX);
        return before - coins();
    }
    Account& other = *world.find(Pim);
};

TEST_F(RaidOnPim, a_robbed_player_gets_a_report_with_the_raiders_video) {
    const uint32_t video = setOut().reportId;
    EXPECT_EQ(robAll(), 0);  // the attack hasn't begun: Tilda only looks around
    ask(StartBattle);
    other.online = true;  // now he logs in, of which the raider's game isn't told
    const int32_t robbed = robAll();
    EXPECT_GT(robbed, 0);
    handleOwnLoss(me, {.kind = UsedSpell, .id = uint32_t(me.get<Spells>().held.front())});
    ask(MSG_REQUEST_FINISHBATTLE{});
    EXPECT_EQ(other.get<Mail>().fights.at(video).units, text(last<MSG_RESP_FINISHBATTLE>(me).units));
    const auto& report = other.get<Mail>().reports.front();
    EXPECT_EQ(report.userId, me.userId);
    EXPECT_EQ(report.money, robbed);
    EXPECT_EQ(report.video, video);  // the raider's game uploads it under this number
    EXPECT_GT(last<Answer>(other, LetterArrived).value, 0);
    EXPECT_EQ(setOut().result, MSG_RESP_BATTLEPLAYER::IsProtected);
    // In the ranking, nobody can attack him either.
    askAs(other, MSG_REQUEST_RANKINFO{.type = RankPower, .page = -1});
    const auto ranks = last<MSG_RESP_RANKINFO>(other);
    EXPECT_TRUE(ranks.entries[(ranks.ownRank - 1) % ranks.EntriesAPage].isSafe);
    // A game that has lost its connection is still being played.
    loseConnection(other);
    EXPECT_EQ(setOut().result, MSG_RESP_BATTLEPLAYER::IsProtected);
}

TEST_F(RaidOnPim, a_player_loses_at_most_a_tenth_of_his_coins_a_day_to_raiders) {
    const int32_t had = coins();
    const auto raidAgain = [this] {
        setOut();
        ask(StartBattle);
        return robAll();
    };
    for (int raids = 0; raids < 40; ++raids) raidAgain();
    EXPECT_LT(coins(), had);
    EXPECT_GE(coins(), had - had / 10);
    engine::Time::step(ms(Day));
    EXPECT_GT(raidAgain(), 0);
}

// --- The simulation

TEST_F(Valley, simulated_raiders_land_side_by_side_and_destroy_a_weak_town) {
    const Fight result = fight(*world.find(SirPuddle), *world.find(Newcomer), 1);
    EXPECT_EQ(result.percent, 100);
    EXPECT_TRUE(result.lampFell);
    const auto seen = unpacked(result.video);
    ASSERT_TRUE(seen);
    std::set<std::pair<int, int>> places;
    size_t raiders = 0;
    for (const auto& [frame, shown] : seen->frames)
        for (const video::Init& one : shown.inits) {
            if (one.typeAndCamp != video::Init::unitOf(UnitType::Soldier, CampAttacker)) continue;
            ++raiders;
            places.emplace(one.x, one.y);
        }
    EXPECT_GT(raiders, 12u);
    EXPECT_EQ(places.size(), raiders);
}

// Gives a player the largest possible town: all buildings at their highest levels, a strong hero at each Hero
// Porch, and full drill yards.
void growUp(Account& owner) {
    constexpr int from = 4, to = 80;  // the buildings fill these columns and rows
    std::map<uint16_t, uint16_t> allowed =
        tables().GetBuildInfo(Houses::GreatLamp)->Levels.back().BuildingNum;
    allowed[Houses::GreatLamp] = 1;
    Town& town = owner.get<Town>();
    Barracks& barracks = owner.get<Barracks>();
    auto& crew = owner.get<Heroes>().crew;
    town.buildings.clear();
    barracks.soldiers.clear();
    barracks.levels[Panhead] = 9;
    crew.resize(1);
    int x = from, y = from;
    for (int size = 5; size; --size)  // sizes in tiles of 2 x 2 cells; the largest buildings first
        for (auto [kind, count] : allowed) {
            const T_BuildInfo* row = tables().GetBuildInfo(kind);
            for (int i = 0; row->Size == size && i < count; ++i) {
                if (x + 2 * size > to) x = from, y += 2 * size;
                ASSERT_LE(y + 2 * size, to);
                Building& house = town.add(uint8_t(kind), uint16_t(x), uint16_t(y));
                x += 2 * size;
                house.level = int8_t(row->Levels.size() - 1);
                if (kind == Houses::HeroPorch) {
                    crew.push_back(crew.front());
                    crew.back().exp = 1'000'000'000;
                    house.stored = crew.back().id = uint8_t(crew.size());
                }
                if (kind == Houses::DrillYard)
                    barracks.soldiers[house.id][Panhead] = uint16_t(levelOf(house)->Soldiers_Total_Number);
            }
        }
}

TEST_F(Valley, the_video_of_the_largest_possible_battle_can_be_saved) {
    constexpr size_t margin = 3;  // factor for pets, skills and spells, which this battle lacks
    Account& other = *world.find(Pim);
    growUp(me);
    growUp(other);
    const Fight result = fight(me, other, 6);
    EXPECT_LE(margin * result.video.size(), video::LargestFile);
    const auto seen = unpacked(result.video);
    ASSERT_TRUE(seen);
    size_t inits = 0, all = 0, raiders = 0;
    for (const auto& [frame, shown] : seen->frames) {
        inits += shown.inits.size();
        all += shown.size();
        EXPECT_LE(margin * shown.size(), video::MostAtOnce) << frame;
        for (const video::Init& one : shown.inits) raiders += one.camp() == CampAttacker;
    }
    EXPECT_LE(margin * inits, video::MostInits);
    EXPECT_LE(margin * all, video::MostEntries);
    EXPECT_GT(raiders, 400u);
    EXPECT_LE(2 * raiders, MostMonsters);
}

}  // namespace
}  // namespace sample
