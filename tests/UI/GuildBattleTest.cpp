// The season of guild battles: the scores of a group, the clock, and an attack from the list to its result.
#include "Classes/Battle/BattleHub.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/GuildBattle/GuildBattle.h"
#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/GuildBattle/ConsortiaBattleFrame.h"
#include "Classes/UI/GuildBattle/ConsortiaBattleMemberFrame.h"
#include "Classes/UI/GuildBattle/ConsortiaBattleReportFrame.h"
#include "Classes/UI/GuildBattle/ConsortiaBattleWatchFrame.h"
#include "Classes/UI/Interlude/InterludeFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "server/Barracks.h"
#include "server/Guild.h"
#include "server/Heroes.h"
#include "server/Raid.h"
#include "server/ServerBattle.h"
#include "tests/support/GameTest.h"

namespace {

struct GuildBattleTest : GameTest {
    GuildBattleTest() {
        enterMainCity();
        until([] { return Guild::record().guildId == NoGuild; });
        RequestJoinConsortia(sample::SoupClub);
        until([] { return Guild::isMember(); });
    }

    // Returns the message about a season that ends after this time.
    MSG_RESP_CONSORTIA_BATTLE_TIME season(uint32_t seconds) const {
        MSG_RESP_CONSORTIA_BATTLE_TIME m{};
        m.userId = player->GetUserId();
        m.seconds = seconds;
        m.runs = true;
        return m;
    }
    // `scores`: of the player's guild, then of its opponents.
    MSG_RESP_CONSORTIA_BATTLE_INFO info(std::vector<uint32_t> scores) const {
        constexpr uint32_t firstId = 90;  // no guild of the server has one of these ids
        MSG_RESP_CONSORTIA_BATTLE_INFO m{};
        m.userId = player->GetUserId();
        m.guildScore = scores[0];
        for (uint32_t i = 0; i < GuildOpponents; ++i)
            m.opponents[i] = {
                .guildId = firstId + i, .score = scores[i + 1], .battlePower = 1'000, .banner = 1};
        return m;
    }

    static int countOf(const PlayerBase::TrainedSoldiers& soldiers) {
        int sum = 0;
        for (const auto& [barracks, kinds] : soldiers)
            for (auto [kind, count] : kinds) sum += count;
        return sum;
    }
    int soldiers() const { return countOf(player->GetTrainedSoldiers()); }
    // Lets soldiers from the first barracks die in the battle.
    void loseSoldiers(int count) {
        const auto& [barracks, kinds] = *player->GetTrainedSoldiers().begin();
        for (int i = 0; i < count; ++i) player->BattleLosingSoldier(kinds.begin()->first, barracks);
    }

    // Opens the list with the members of an opponent.
    void chooseClub() {
        window->Show(nullptr);
        ASSERT_TRUE(until([this] { return battle.IsConsortiaBattleValid(); }));
        frame(5);
        // The first tap chooses the guild, the second one opens it.
        for (int taps = 0; taps < 2; ++taps) tap(window, "CanvasMain.CanvasItem_1");
        ASSERT_TRUE(until([this] { return members->IsShow() && isShown(members, "CanvasItem1"); }));
    }
    // Opens the list of an opponent's members, and attacks the town of the first one.
    void attack() {
        chooseClub();
        doubleTap(members, "CanvasItem1");
        ASSERT_NE(game->GetState(), StateGuildBattle) << "he has only chosen it";
        tap(members, "BtnChallenge");
        ASSERT_TRUE(until([this] { return game->GetState() == StateGuildBattle; }));
    }
    void beginFight() {
        hud->SetStatus(BattleRuns);
        frame(5);
    }
    void finishFight() {
        hud->SetStatus(BattleFinishes);
        ASSERT_TRUE(until([this] { return report->IsShow(); }));
    }
    // Attacks a town, destroys it, and waits for the points. The report stays open.
    void winAttack() {
        attack();
        beginFight();
        server.account().get<sample::Raid>().percent = 100;
        finishFight();
        ASSERT_TRUE(until([this] { return battle.info().ownScore > 0; }));
        frame(5);
    }
    // Lets the season end. Its results are shown until the next one begins.
    void endSeason() {
        constexpr double longerThanASeason = 21 * sample::Hour;
        engine::Time::step(sample::ms(longerThanASeason));
        enterMainCity();
        battle.MyRequestConsortiaBattleTime();
        ASSERT_TRUE(until([this] {
            return battle.rewardHonor() > 0 && !battle.IsLastSeasonNoRanking() &&
                   battle.GetSelfLastSeasonRankInfo();
        }));
    }

    GuildBattle& battle = *playerGuildBattle;
    ConsortiaBattleFrame* window = ConsortiaBattleFrame::Instance();
    ConsortiaBattleMemberFrame* members = ConsortiaBattleMemberFrame::Instance();
    ConsortiaBattleWatchFrame* hud = ConsortiaBattleWatchFrame::Instance();
    ConsortiaBattleReportFrame* report = ConsortiaBattleReportFrame::Instance();
};

TEST_F(GuildBattleTest, equal_scores_share_a_place_and_the_first_place_has_a_bonus) {
    receive(season(3'600));
    receive(info({30, 30, 20, 20, 0}));
    std::vector<int> places;
    for (const GuildBattle::Standing& standing : battle.group()) places.push_back(standing.place);
    EXPECT_EQ(places, (std::vector<int>{0, 0, 2, 2, 4}));
    EXPECT_EQ(battle.bonus(), 50);
    receive(info({0, 0, 0, 0, 0}));
    EXPECT_EQ(battle.bonus(), 0);
}

TEST_F(GuildBattleTest, without_an_attempt_left_a_message_appears_instead_of_an_attack) {
    chooseClub();
    MSG_RESP_CONSORTIA_BATTLE_INFO tired = battle.info();
    tired.used = uint8_t(GuildBattle::attacksMax());
    receive(tired);
    members->ShowFrame();
    MsgInfoFrame::Instance()->Close();
    tap(members, "BtnChallenge");
    EXPECT_TRUE(MsgInfoFrame::Instance()->IsShow());
    EXPECT_EQ(server.count(Requests::AttackClub), 0);
}

TEST_F(GuildBattleTest, an_attack_that_never_began_can_be_requested_again) {
    server.answer(Requests::AttackClub, [](const auto&) {});
    chooseClub();
    tap(members, "CanvasItem1");
    tap(members, "BtnChallenge");
    ASSERT_TRUE(until([this] { return server.count(Requests::AttackClub) == 1; }));
    constexpr float tooLong = 31;  // seconds without an answer, after which the player can go back
    InterludeFrame::Instance()->Update(tooLong);
    tap(InterludeFrame::Instance(), "CanvasBack");
    seconds(1);
    tap(members, "BtnChallenge");
    EXPECT_TRUE(until([this] { return server.count(Requests::AttackClub) == 2; }));
}

TEST_F(GuildBattleTest, after_a_season_new_data_is_requested_only_while_its_screen_is_open) {
    constexpr int left = 2;  // seconds until the season ends
    // Returns after how many seconds the next times are requested; 0: not at all.
    const auto secondsUntilAsked = [this](bool open) {
        receive(season(left));
        if (open) window->Show(nullptr);
        frame(5);
        receive(season(left));
        const auto before = server.count(Requests::AskForClubBattle);
        for (int second = 1; second <= 20; ++second) {
            battle.tick(1);
            frame(2);
            if (server.count(Requests::AskForClubBattle) > before) return second;
        }
        return 0;
    };
    EXPECT_EQ(secondsUntilAsked(false), 0);
    // The game waits a while before it sends the request: for some players longer than for others.
    const int asked = secondsUntilAsked(true);
    EXPECT_GE(asked, left + 6);
    EXPECT_LE(asked, left + 12);
}

TEST_F(GuildBattleTest, an_attack_counts_even_if_the_connection_is_lost_during_it) {
    attack();
    beginFight();
    server.account().get<sample::Raid>().percent = 100;
    server.mayResume = false;
    server.hangUp();
    ASSERT_TRUE(until([] { return alert() == AlertConnectionLost; }));
    pressOk();
    ASSERT_TRUE(until([this] {
        usleep(1'000);  // the accounts' answers take real time, and not the game's
        return game->GetState() == StateMainCity && Guild::isMember();
    }));
    window->Show(nullptr);
    ASSERT_TRUE(until([this] { return battle.IsHaveCBQualification(); }));
    EXPECT_EQ(battle.attacksLeft(), GuildBattle::attacksMax() - 1);

    // A ticket restores the attempt.
    tap(window, "CanvasMain.BottomCanvas.ImgAdd");
    EXPECT_TRUE(until([] { return !CItemMgr::Instance()->GetItemNumByID(ClubTicket); }));
    battle.MyRequestConsortiaBattleInfo();
    frame(30);
    EXPECT_EQ(battle.attacksLeft(), GuildBattle::attacksMax());
    EXPECT_FALSE(window->get("CanvasMain.BottomCanvas.ImgAdd")->isVisible());
}

TEST_F(GuildBattleTest, a_lost_attack_costs_neither_soldiers_nor_an_attempt) {
    const int troops = soldiers();
    attack();
    ASSERT_TRUE(hud->IsShow());
    EXPECT_GT(battle.storage(), 0u);
    EXPECT_EQ(textOf(hud, "LootCanvas.LabelNum"), amountText(int(battle.storage())));

    // Buffs of the guild's domain aren't used in guild battles.
    receive(MSG_RESP_DOMAIN_BATTLE_BUFFER{.buffs = {1}, .count = 1});
    beginFight();
    EXPECT_EQ(server.count(Requests::ReportLosses), 0);

    // Loses a soldier, but destroys nothing. So the attack counts as lost, and costs neither the soldier nor
    // an attempt.
    const uint16_t kind = player->battleSet.soldiers.begin()->first;
    constexpr int anyBarracks = -1;
    player->BattleLosingSoldier(kind, anyBarracks);
    EXPECT_EQ(soldiers(), troops - 1);
    // The servers also send this information without a request, whenever a player ends an attack.
    battle.MyRequestConsortiaBattleInfo();
    EXPECT_TRUE(until([this] { return battle.attacksLeft() == GuildBattle::attacksMax() - 1; }));
    finishFight();
    EXPECT_EQ(soldiers(), troops);
    EXPECT_TRUE(until([this] { return battle.attacksLeft() == GuildBattle::attacksMax(); }));
    tap(report, "ExitBtn");
    frame(5);
    EXPECT_EQ(game->GetState(), StateMainCity);
    EXPECT_TRUE(members->IsShow());
}

// The score of an attack depends on the damage that the servers have computed.
TEST_F(GuildBattleTest, game_and_server_compute_the_same_fight) {
    for (const sample::Club& club : sample::clubs(server.world).all)
        for (const sample::ClubMember& member : club.members)  // leaves the opponents hardly any defenders
            if (sample::Account& foe = *server.world.find(member.userId); sample::isSimulated(foe.userId)) {
                foe.get<sample::Barracks>().soldiers.clear();
                foe.get<sample::Heroes>().crew.resize(1);
            }
    attack();
    const sample::Raid& raid = server.account().get<sample::Raid>();
    const std::shared_ptr<sample::ServerBattle> simulation = raid.simulation;
    ASSERT_TRUE(simulation);
    engine::Point meadow{1'400, 2'560};
    while (hud->SendSoldier(meadow.x, meadow.y) >= 0) frame(2);  // lands all soldiers
    int damage = 0;
    const auto isOver = [&] {
        damage = std::max(damage, hud->damage());
        return report->IsShow();
    };
    ASSERT_TRUE(until(isOver) || until(isOver));  // a whole battle has more frames than `until` runs
    EXPECT_TRUE(simulation->checksumsMatch());
    EXPECT_EQ(raid.percent, damage);
    EXPECT_TRUE(until([this] { return battle.info().ownScore > 0; }));
    EXPECT_EQ(textOf(report, "CanvasCenter.CanvasIntegra.LabelNum"),
              "+" + std::to_string(battle.info().ownScore));
    tap(report, "ExitBtn");
}

TEST_F(GuildBattleTest, the_season_pays_the_promised_reward) {
    winAttack();
    const double share = double(battle.info().guildReward) / battle.info().guildScore;
    tap(report, "ExitBtn");
    endSeason();
    const auto* page = battle.GetSelfLastSeasonRankInfo();
    const auto* own =
        std::ranges::find(page->ranks, player->GetUserId(), [](auto& rank) { return rank.userId; });
    uint32_t guildScore = 0;
    for (const GuildBattle::Standing& standing : battle.group())
        if (standing.guild.guildId == uint32_t(Guild::record().guildId)) guildScore = standing.guild.score;
    constexpr double rounding = 2;
    EXPECT_NEAR(battle.rewardHonor(), own->score + guildScore * share * (100 + battle.bonus()) / 100,
                rounding);
    constexpr uint8_t unknownResult = 2;
    receive(MSG_RESP_CONSORTIA_BATTLE_REWARD{.result = unknownResult});
    EXPECT_EQ(battle.rewardHonor(), 0u);  // a refusal removes the reward, too
}

// Before the next season begins, its ranking isn't requested.
TEST_F(GuildBattleTest, the_ranking_of_the_last_season_stays_visible) {
    winAttack();
    tap(report, "ExitBtn");
    endSeason();
    const int asked = server.count(Requests::AskForBattleScore);
    window->Show(nullptr);
    // The hint to choose a guild is hidden, since none can be attacked yet.
    EXPECT_TRUE(isHidden(window, "CanvasMain.BottomCanvas.HintLabel"));
    tap(window, "CanvasTab_2");
    frame(5);
    EXPECT_TRUE(isShown(window, "CanvasRank"));
    EXPECT_EQ(server.count(Requests::AskForBattleScore), asked);
}

TEST_F(GuildBattleTest, a_repeated_attack_result_does_not_touch_the_next_raid) {
    attack();
    beginFight();
    finishFight();
    tap(report, "ExitBtn");

    player->AttackPlayer(sample::FirstSimulated);
    BattleFrame* raid = BattleFrame::Instance();
    ASSERT_TRUE(until([=, this] { return game->GetState() == StateRaid && raid->IsShow(); }));
    raid->SetStatus(BattleRuns);
    // If the result of the attack arrives again, it must not touch the soldiers lost in the raid.
    const int asked = server.count(Requests::AskForBattleScore);
    constexpr int barracks = 1, soldier = 1;
    player->lostSoldiers[barracks][soldier] = 2;
    receive(MSG_RESP_CONSORTIA_BATTLE_RESULT{});
    EXPECT_FALSE(player->lostSoldiers.empty());
    EXPECT_TRUE(until([&] { return server.count(Requests::AskForBattleScore) > asked; }));
    server.answer(Requests::FinishBattle, [](const auto&) {});
    tap(raid, "CanvasCenter.BtnEndBattle");
    receive(MSG_RESP_FINISHBATTLE{.head = {}, .result = 40});
    EXPECT_TRUE(Screens::isShown("BattleReportFrame"));
    Screens::close("BattleReportFrame", false);
}

TEST_F(GuildBattleTest, leaving_an_attack_before_sending_a_unit_shows_no_report) {
    attack();
    frame(5);
    tap(hud, "CanvasCenter.BtnEndBattle");
    ASSERT_EQ(game->GetState(), StateMainCity);
    receive(MSG_RESP_CONSORTIA_BATTLE_RESULT{});
    EXPECT_FALSE(report->IsShow());
}

TEST_F(GuildBattleTest, lost_soldiers_return_if_no_result_arrives_within_a_minute) {
    const int before = soldiers();
    attack();
    hud->SetStatus(BattleRuns);
    loseSoldiers(3);
    leaveWithoutResult(hud);
    EXPECT_EQ(soldiers(), before - 3);
    seconds(62);
    EXPECT_EQ(soldiers(), before);
}

// The result may arrive late, even after another battle.
TEST_F(GuildBattleTest, a_victory_whose_result_is_late_costs_an_attempt_and_the_lost_soldiers) {
    constexpr int lostInAttack = 3, lostInRaid = 2, points = 700;
    const MSG_RESP_CONSORTIA_BATTLE_RESULT defeat{}, victory{.stars = 3, .counted = 1, .points = points};
    for (const bool wins : {false, true}) {
        SCOPED_TRACE(wins);
        const int before = soldiers();
        const uint32_t score = battle.info().ownScore;
        attack();
        const int64_t enemy = ChoosePlayer::Instance()->GetUserId();
        Hero* hero = player->GetHeroById(player->battleSet.heroes.at(0));
        hud->SetStatus(BattleRuns);
        loseSoldiers(lostInAttack);
        player->BattleLosingHero(uint16_t(hero->GetID()));
        leaveWithoutResult(hud);
        EXPECT_EQ(soldiers(), before - lostInAttack);
        EXPECT_EQ(countOf(player->lostSoldiers), 0);  // the result isn't known yet

        player->AttackPlayer(sample::FirstSimulated);
        BattleFrame* raid = BattleFrame::Instance();
        ASSERT_TRUE(until([=] { return raid->GetStatus() == BattlePrepares; }));
        raid->SetStatus(BattleRuns);
        loseSoldiers(lostInRaid);
        leaveWithoutResult(raid);
        const int attacks = battle.attacksLeft();
        // The result arrives twice, but counts once.
        for (int times = 0; times < 2; ++times) receive(wins ? victory : defeat);
        const int lost = lostInRaid + (wins ? lostInAttack : 0);
        EXPECT_EQ(soldiers(), before - lost);
        EXPECT_EQ(countOf(player->lostSoldiers), lost);
        EXPECT_EQ(hero->reviveTime > 0, wins);
        EXPECT_EQ(battle.info().ownScore, score + (wins ? points : 0));
        EXPECT_EQ(battle.isBeaten(enemy), wins);
        EXPECT_EQ(battle.attacksLeft(), attacks - wins);
        EXPECT_EQ(game->GetState(), StateMainCity);
    }
}

TEST(GuildBattleStorage, each_star_takes_a_larger_part_of_the_points) {
    EXPECT_EQ(ConsortiaBattleWatchFrame::storageLeft(1'000, 1), 500);
    EXPECT_EQ(ConsortiaBattleWatchFrame::storageLeft(1'000, 2), 300);
    EXPECT_EQ(ConsortiaBattleWatchFrame::storageLeft(1'000, 3), 0);
}

TEST_F(GuildBattleTest, only_reports_of_victories_show_a_score) {
    window->Show(nullptr);
    ASSERT_TRUE(until([this] { return battle.IsConsortiaBattleValid(); }));
    frame(5);
    tap(window, "CanvasTab_3");
    auto* reports = control<D_ListBox>(window, "ReportCanvs.BattleListBox");
    ASSERT_TRUE(until([=] { return reports->Count() > 0; }));
    for (int i = 0; i < reports->Count(); ++i)
        EXPECT_EQ(reports->Data(i)->Find<D_Label>("ItemCanvas.LabelResult")->GetText() ==
                      GetTextInfo(Texts::Beaten),
                  reports->Data(i)->Find("ItemCanvas.ScoreCanvas")->isVisible());
}

}  // namespace
