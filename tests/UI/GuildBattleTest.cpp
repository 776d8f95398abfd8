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

    MSG_RESP_CONSORTIA_BATTLE_TIME time(uint32_t seconds, bool runs) const {
        MSG_RESP_CONSORTIA_BATTLE_TIME m{};
        m.userId = player->GetUserId();
        m.seconds = seconds;
        m.runs = runs;
        return m;
    }
    // `scores`: of the player's guild, then of its opponents.
    MSG_RESP_CONSORTIA_BATTLE_INFO info(std::vector<uint32_t> scores) const {
        MSG_RESP_CONSORTIA_BATTLE_INFO m{};
        m.userId = player->GetUserId();
        m.guildScore = scores[0];
        for (uint32_t i = 0; i < GuildOpponents; ++i)
            m.opponents[i] = {.guildId = 90 + i, .score = scores[i + 1], .battlePower = 1'000, .banner = 1};
        return m;
    }
    int soldiers() const {
        int sum = 0;
        for (const auto& [barracks, kinds] : player->GetTrainedSoldiers())
            for (auto [kind, count] : kinds) sum += count;
        return sum;
    }

    void chooseClub() {
        season->Show(nullptr);
        ASSERT_TRUE(until([this] { return battle.IsConsortiaBattleValid(); }));
        frame(5);
        tap(season, "CanvasMain.CanvasItem_1");
        tap(season, "CanvasMain.CanvasItem_1");
        ASSERT_TRUE(until([this] { return members->IsShow() && isShown(members, "CanvasItem1"); }));
    }
    // Opens the list of opponents, and attacks the town of the first one.
    void attack() {
        chooseClub();
        doubleTap(members, "CanvasItem1");
        ASSERT_NE(game->GetState(), StateGuildBattle) << "he has only chosen it";
        tap(members, "BtnChallenge");
        ASSERT_TRUE(until([this] { return game->GetState() == StateGuildBattle; }));
    }

    ConsortiaBattleMemberFrame* members = ConsortiaBattleMemberFrame::Instance();
    ConsortiaBattleWatchFrame* hud = ConsortiaBattleWatchFrame::Instance();
    GuildBattle& battle = *playerGuildBattle;
    ConsortiaBattleFrame* season = ConsortiaBattleFrame::Instance();
};

TEST_F(GuildBattleTest, equal_scores_share_a_place_and_the_first_place_has_a_bonus) {
    receive(time(3'600, true));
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
    const auto secondsUntilAsked = [this](bool open) {
        receive(time(2, true));
        if (open) season->Show(nullptr);
        frame(5);
        receive(time(2, true));
        const auto before = server.count(Requests::AskForClubBattle);
        for (int second = 1; second <= 20; ++second) {
            battle.tick(1);
            frame(2);
            if (server.count(Requests::AskForClubBattle) > before) return second;
        }
        return 0;
    };
    EXPECT_EQ(secondsUntilAsked(false), 0);
    const int asked = secondsUntilAsked(true);
    EXPECT_GE(asked, 2 + 6);
    EXPECT_LE(asked, 2 + 12);
}

TEST_F(GuildBattleTest, an_attack_counts_even_if_the_connection_is_lost_during_it) {
    attack();
    hud->SetStatus(BattleRuns);
    frame(5);
    server.account().get<sample::Raid>().percent = 100;
    server.mayResume = false;
    server.hangUp();
    ASSERT_TRUE(until([] { return alert() == AlertConnectionLost; }));
    pressOk();
    ASSERT_TRUE(until([this] {
        usleep(1'000);
        return game->GetState() == StateMainCity && Guild::isMember();
    }));
    season->Show(nullptr);
    ASSERT_TRUE(until([this] { return battle.IsHaveCBQualification(); }));
    EXPECT_EQ(battle.attacksLeft(), GuildBattle::attacksMax() - 1);

    // A ticket restores the attempt.
    tap(season, "CanvasMain.BottomCanvas.ImgAdd");
    EXPECT_TRUE(until([] { return !CItemMgr::Instance()->GetItemNumByID(ClubTicket); }));
    battle.MyRequestConsortiaBattleInfo();
    frame(30);
    EXPECT_EQ(battle.attacksLeft(), GuildBattle::attacksMax());
    EXPECT_FALSE(season->get("CanvasMain.BottomCanvas.ImgAdd")->isVisible());
}

TEST_F(GuildBattleTest, a_lost_attack_costs_neither_soldiers_nor_an_attempt) {
    const int troops = soldiers();
    attack();
    ASSERT_TRUE(hud->IsShow());
    EXPECT_GT(battle.storage(), 0u);
    EXPECT_EQ(textOf(hud, "LootCanvas.LabelNum"), amountText(int(battle.storage())));

    // Buffs of the guild's domain aren't used in guild battles.
    receive(MSG_RESP_DOMAIN_BATTLE_BUFFER{.buffs = {1}, .count = 1});
    hud->SetStatus(BattleRuns);
    frame(5);
    EXPECT_EQ(server.count(Requests::ReportLosses), 0);

    // Loses a soldier, but destroys nothing. So the attack counts as lost, and costs neither the soldier nor
    // an attempt.
    const uint16_t kind = player->battleSet.soldiers.begin()->first;
    player->BattleLosingSoldier(kind, -1);
    EXPECT_EQ(soldiers(), troops - 1);
    // The servers also send this information without a request, whenever a player ends an attack.
    battle.MyRequestConsortiaBattleInfo();
    EXPECT_TRUE(until([this] { return battle.attacksLeft() == GuildBattle::attacksMax() - 1; }));
    hud->SetStatus(BattleFinishes);
    auto* report = ConsortiaBattleReportFrame::Instance();
    ASSERT_TRUE(until([=] { return report->IsShow(); }));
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
    const std::shared_ptr<sample::ServerBattle> again = raid.simulation;
    ASSERT_TRUE(again);
    for (engine::Point meadow{1'400, 2'560}; hud->SendSoldier(meadow.x, meadow.y) >= 0;) frame(2);
    int damage = 0;
    auto* report = ConsortiaBattleReportFrame::Instance();
    const auto isOver = [&] {
        damage = std::max(damage, hud->damage());
        return report->IsShow();
    };
    ASSERT_TRUE(until(isOver) || until(isOver));
    EXPECT_TRUE(again->checksumsMatch());
    EXPECT_EQ(raid.percent, damage);
    EXPECT_TRUE(until([this] { return battle.info().ownScore > 0; }));
    EXPECT_EQ(textOf(report, "CanvasCenter.CanvasIntegra.LabelNum"),
              "+" + std::to_string(battle.info().ownScore));
    tap(report, "ExitBtn");
}

TEST_F(GuildBattleTest, the_season_pays_the_promised_reward) {
    attack();
    hud->SetStatus(BattleRuns);
    frame(5);
    server.account().get<sample::Raid>().percent = 100;
    hud->SetStatus(BattleFinishes);
    auto* report = ConsortiaBattleReportFrame::Instance();
    ASSERT_TRUE(until([=, this] { return report->IsShow() && battle.info().ownScore > 0; }));
    frame(5);
    const double share = double(battle.info().guildReward) / battle.info().guildScore;
    tap(report, "ExitBtn");

    constexpr double hour = 3'600'000;
    engine::Time::step(21 * hour);
    enterMainCity();
    battle.MyRequestConsortiaBattleTime();
    ASSERT_TRUE(until([this] { return battle.rewardHonor() > 0 && !battle.IsLastSeasonNoRanking(); }));
    const auto* page = battle.GetSelfLastSeasonRankInfo();
    ASSERT_TRUE(until([&] { return (page = battle.GetSelfLastSeasonRankInfo()) != nullptr; }));
    const auto* own =
        std::ranges::find(page->ranks, player->GetUserId(), [](auto& rank) { return rank.userId; });
    uint32_t club = 0;
    for (const GuildBattle::Standing& standing : battle.group())
        if (standing.guild.guildId == uint32_t(Guild::record().guildId)) club = standing.guild.score;
    EXPECT_NEAR(battle.rewardHonor(), own->score + club * share * (100 + battle.bonus()) / 100, 2);
    receive(MSG_RESP_CONSORTIA_BATTLE_REWARD{.result = 2});
    EXPECT_EQ(battle.rewardHonor(), 0u);  // a refusal removes the reward, too

    // The ranking of the last season stays visible. Before the next season begins, its ranking isn't
    // requested.
    const int asked = server.count(Requests::AskForBattleScore);
    season->Show(nullptr);
    // The hint to choose a guild is hidden, since none can be attacked yet.
    EXPECT_TRUE(isHidden(season, "CanvasMain.BottomCanvas.HintLabel"));
    tap(season, "CanvasTab_2");
    frame(5);
    EXPECT_TRUE(isShown(season, "CanvasRank"));
    EXPECT_EQ(server.count(Requests::AskForBattleScore), asked);
}

TEST_F(GuildBattleTest, a_repeated_attack_result_does_not_touch_the_next_raid) {
    attack();
    hud->SetStatus(BattleRuns);
    frame(5);
    hud->SetStatus(BattleFinishes);
    auto* report = ConsortiaBattleReportFrame::Instance();
    ASSERT_TRUE(until([=] { return report->IsShow(); }));
    tap(report, "ExitBtn");

    player->AttackPlayer(sample::FirstSimulated);
    BattleFrame* raid = BattleFrame::Instance();
    ASSERT_TRUE(until([=, this] { return game->GetState() == StateRaid && raid->IsShow(); }));
    raid->SetStatus(BattleRuns);
    // If the result of the attack arrives again, it must not touch the soldiers lost in the raid.
    const int asked = server.count(Requests::AskForBattleScore);
    player->lostSoldiers[1][1] = 2;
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
    EXPECT_FALSE(ConsortiaBattleReportFrame::Instance()->IsShow());
}

// The result may arrive late, even after another battle.
TEST_F(GuildBattleTest, a_victory_whose_result_is_late_costs_an_attempt_and_the_lost_soldiers) {
    const auto fall = [this](int count) {
        const auto& [barracks, kinds] = *player->GetTrainedSoldiers().begin();
        for (int i = 0; i < count; ++i) player->BattleLosingSoldier(kinds.begin()->first, barracks);
    };
    const auto lost = [this] {
        int sum = 0;
        for (const auto& [barracks, kinds] : player->lostSoldiers)
            for (auto [kind, count] : kinds) sum += count;
        return sum;
    };
    // If no result arrives within a minute, the lost soldiers return.
    const int all = soldiers();
    attack();
    hud->SetStatus(BattleRuns);
    fall(3);
    leaveWithoutResult(hud);
    EXPECT_EQ(soldiers(), all - 3);
    seconds(62);
    EXPECT_EQ(soldiers(), all);

    const MSG_RESP_CONSORTIA_BATTLE_RESULT defeat{}, victory{.stars = 3, .counted = 1, .points = 700};
    for (const bool wins : {false, true}) {
        SCOPED_TRACE(wins);
        const int troops = soldiers();
        const uint32_t score = battle.info().ownScore;
        attack();
        const int64_t beaten = ChoosePlayer::Instance()->GetUserId();
        Hero* hero = player->GetHeroById(player->battleSet.heroes.at(0));
        hud->SetStatus(BattleRuns);
        fall(3);
        player->BattleLosingHero(uint16_t(hero->GetID()));
        leaveWithoutResult(hud);
        EXPECT_EQ(soldiers(), troops - 3);
        EXPECT_EQ(lost(), 0);  // the result isn't known yet

        player->AttackPlayer(sample::FirstSimulated);
        BattleFrame* raid = BattleFrame::Instance();
        ASSERT_TRUE(until([=] { return raid->GetStatus() == BattlePrepares; }));
        raid->SetStatus(BattleRuns);
        fall(2);
        leaveWithoutResult(raid);
        const int attacks = battle.attacksLeft();
        // The result arrives twice, but counts once.
        for (int times = 0; times < 2; ++times) receive(wins ? victory : defeat);
        EXPECT_EQ(soldiers(), troops - (wins ? 5 : 2));
        EXPECT_EQ(lost(), wins ? 5 : 2);
        EXPECT_EQ(hero->reviveTime > 0, wins);
        EXPECT_EQ(battle.info().ownScore, score + (wins ? 700 : 0));
        EXPECT_EQ(battle.isBeaten(beaten), wins);
        EXPECT_EQ(battle.attacksLeft(), attacks - wins);
        EXPECT_EQ(game->GetState(), StateMainCity);
    }
    EXPECT_EQ(ConsortiaBattleWatchFrame::storageLeft(1'000, 1), 500);
    EXPECT_EQ(ConsortiaBattleWatchFrame::storageLeft(1'000, 2), 300);
    EXPECT_EQ(ConsortiaBattleWatchFrame::storageLeft(1'000, 3), 0);

    // Each report has a text for the result. Only victories show a score.
    season->Show();
    frame(5);
    tap(season, "CanvasTab_3");
    frame(5);
    auto* reports = control<D_ListBox>(season, "ReportCanvs.BattleListBox");
    ASSERT_GT(reports->Count(), 0);
    for (int i = 0; i < reports->Count(); ++i)
        EXPECT_EQ(reports->Data(i)->Find<D_Label>("ItemCanvas.LabelResult")->GetText() ==
                      GetTextInfo(Texts::Beaten),
                  reports->Data(i)->Find("ItemCanvas.ScoreCanvas")->isVisible());
}

}  // namespace
