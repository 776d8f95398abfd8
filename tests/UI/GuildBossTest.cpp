// Bosses that a guild fights together: who may wake one, its remaining HP, and the pause between two fights.
#include <algorithm>

#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Battle/kernel/Region.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/GuildTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/GuildBoss/GuildBoss.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Net/NetCenter/BossRecords.h"
#include "Classes/Net/NetCenter/DungeonsRecords.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "Classes/UI/Battle/BattleReportFrame.h"
#include "Classes/UI/GuildBoss/BossHeroSetting.h"
#include "Classes/UI/GuildBoss/BossTimingFrame.h"
#include "Classes/UI/GuildBoss/ConsortiaBossFrame.h"
#include "Classes/UI/HeroTeams/FormationAlertFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/scene/Host.h"
#include "engine/scene/Keys.h"
#include "server/GuildBoss.h"
#include "tests/support/GameTest.h"

namespace {

struct GuildBossTest : GameTest {
    GuildBossTest() {
        enterMainCity();
        until([] { return Guild::record().guildId == NoGuild; });
        RequestJoinConsortia(sample::SoupClub);
        until([] { return Guild::isMember(); });
        UserLocalData::Instance()->heroes(LocalGuildBoss) = {int32_t(player->GetHeroList().begin()->first)};
    }

    // Returns a boss in the list of single bosses. The first one is the easiest.
    D_Canvas* row(int boss) {
        return control<D_ListBox>(screen, "BossListBox_1")->Data(boss)->Find<D_Canvas>("ItemCanvas");
    }

    // Opens the window, and waits until the simulated leader has woken the first boss.
    void awaitBoss() {
        screen->Show();
        ASSERT_TRUE(until([this] { return boss.state() == GuildBoss::Fights; }));
        frame(5);
    }
    void enterFight() {
        tap(row(0)->Find("CanvasTime.CanvasEnter"));
        ASSERT_TRUE(until([this] { return game->GetState() == StateGuildBoss; }));
    }
    // Returns the middle of a cell of the map on which the boss is fought. A single boss is at 41, 41.
    static battle::Point cell(int x, int y) {
        const engine::Point middle = SceneManager::GetInstance()->GetCurMap()->grid().GetMapPositionByCell(
            MainArea, x, y, CellPoint::Centre);
        return {middle.x, middle.y};
    }
    // Makes the player a vice leader, who may wake bosses.
    void becomeVice() {
        sample::clubOf(server.account())->find(player->GetUserId())->job = JobVice;
        RequestConsortiaMySelf();
        ASSERT_TRUE(until([] { return Guild::isManager(); }));
    }
    // Returns the boss as the servers store it.
    sample::ClubBoss& fought() {
        sample::Account& me = server.account();
        return sample::bossOf(me.world, *sample::clubOf(me));
    }

    ConsortiaBossFrame* screen = ConsortiaBossFrame::Instance();
    GuildBoss& boss = *playerGuildBoss;
};

TEST_F(GuildBossTest, a_boss_can_be_planned_from_the_next_half_hour_on) {
    constexpr uint32_t hour = 3'600, minute = 60;
    const std::pair<uint32_t, int> slots[] = {{10 * hour, 20},
                                              {10 * hour + minute, 21},
                                              {10 * hour + 31 * minute, 22},
                                              {23 * hour + 45 * minute, 0}};
    for (auto [time, slot] : slots) EXPECT_EQ(GuildBoss::nextSlot(time), slot) << time;
    EXPECT_EQ(GuildBoss::slotText(21), "10:30");
}

TEST_F(GuildBossTest, leaving_with_the_back_key_asks_about_an_unsaved_choice_of_heroes) {
    auto* choice = BossHeroSetting::Instance();
    choice->Show(LocalGuildBoss, screen);
    tap(control<D_ListBox>(choice, "CanvsMain.CanvsTop.SelectedListBox")->Data(0)->Find("HeroCanvs_1"));
    Stage::Instance()->keyBackClicked();
    EXPECT_TRUE(choice->IsShow());
    EXPECT_TRUE(Screens::isShown("FormationAlertFrame"));
    tap(FormationAlertFrame::Instance(), "CanvasInfo.CloseImg");
    EXPECT_FALSE(choice->IsShow());
}

TEST_F(GuildBossTest, the_fight_begins_after_the_heroes_are_chosen) {
    auto* choice = BossHeroSetting::Instance();
    UserLocalData::Instance()->heroes(LocalGuildBoss) = {};
    screen->Show();
    bool fights = false;
    choice->Show(LocalGuildBoss, screen, [&] { fights = true; });
    tap(control<D_ListBox>(choice, "CanvsMain.CanvsBottom.HeroListBox")->Data(0)->Find("HeroCanvs"));
    tap(choice, "CanvsMain.CanvasSave");
    EXPECT_TRUE(!choice->IsShow() && fights);
}

TEST_F(GuildBossTest, after_a_fight_the_player_has_to_pause) {
    ASSERT_TRUE(until([] { return Guild::record().bossOpen; }));
    awaitBoss();
    enterFight();
    BattleFrame::Instance()->SetStatus(BattleRuns);
    player->FinishAttack();
    ASSERT_TRUE(until([this] { return boss.restLeft() > 0; }));
    constexpr int pause = 15;
    EXPECT_LE(boss.restLeft(), pause);
    EXPECT_EQ(server.count(Requests::HitClubBoss), 1);
}

TEST_F(GuildBossTest, a_removed_member_is_not_led_back_to_the_boss) {
    awaitBoss();
    constexpr int price = 10;
    sample::earn(server.account(), sample::GuildWealth, price);
    ASSERT_TRUE(until([this] { return player->GetConsortiaWealth() >= price; }));
    PayAlertFrame* question = PayAlertFrame::Instance();
    question->DoPay(PayOwnGuildWealth, price, PayGuildBoss, {GuildBoss::AttackRest}, screen);
    ASSERT_TRUE(question->IsShow());
    sample::Account& me = server.account();
    GuildUserRequest remove{.userId = me.userId};
    remove.head = {sizeof remove, Requests::LeaveClub};
    sample::answerRequest(*me.world.find(sample::clubOf(me)->leader()->userId), Message(remove));
    ASSERT_TRUE(until([] { return !Guild::isMember(); }));
    EXPECT_FALSE(question->IsShow() || screen->IsShow());

    // He may have set out just before the servers removed him.
    boss.EnterConsortiaBoss(false);
    EXPECT_TRUE(Screens::isShown("InterludeFrame"));
    EXPECT_TRUE(until([] { return !Screens::isShown("InterludeFrame"); }));
    EXPECT_FALSE(screen->IsShow());
}

TEST_F(GuildBossTest, the_pause_after_a_fight_starts_even_if_its_result_is_late) {
    awaitBoss();
    enterFight();
    BattleFrame* battle = BattleFrame::Instance();
    ASSERT_TRUE(until([=] { return battle->GetStatus() == BattlePrepares; }));
    battle->SetStatus(BattleRuns);
    leaveWithoutResult(battle);
    player->AttackPlayer(sample::FirstSimulated);
    ASSERT_TRUE(until([this] { return game->GetState() == StateRaid; }));
    EXPECT_EQ(boss.restLeft(), 0);
    receive(MSG_RESP_FINISHBATTLE{.head = {}, .result = 10});
    EXPECT_GT(boss.restLeft(), 0);
}

TEST_F(GuildBossTest, a_beaten_boss_cannot_be_fought_again_today) {
    awaitBoss();
    sample::ClubBoss& beaten = fought();
    beaten.damage[player->GetUserId()] = uint32_t(beaten.health());
    std::ranges::fill(beaten.hp, 0);
    beaten.ends = 0;
    tap(row(0)->Find("InfoImg"));
    ASSERT_TRUE(until([this] { return boss.isDone(GuildBoss::Single); }));
    EXPECT_TRUE(isShown(screen, "BossInfoCanvas"));  // the player can go on reading
    frame(3);
    const std::string result = row(0)->Find<D_Label>("ResultLabel")->GetText();
    EXPECT_NE(result.find(player->GetName()), std::string::npos) << result;
    EXPECT_FALSE(row(0)->Find("CanvasOpen")->isVisible());  // an ordinary member can't wake a boss
    // Number of the third boss: members see which level their guild needs for him.
    constexpr int tooStrong = 2;
    EXPECT_TRUE(row(tooStrong)->Find("CanvasOpen.TipLabel")->IsVisibleEx());
    // The player appears once in the list of attackers.
    auto* ranks = control<D_ListBox>(screen, "CanvasButtom_Right.RankListBox");
    int own = 0;
    for (int i = 0; i < ranks->Count(); ++i)
        own += ranks->Data(i)->Find<D_Label>("ItemCanvas.NameLabel")->GetText() == player->GetName();
    EXPECT_EQ(own, 1);

    becomeVice();
    screen->InitConsortiaBossInfo();
    EXPECT_TRUE(row(0)->Find("CanvasOpen")->IsVisibleEx());
    constexpr uint32_t textTomorrow = 992542;
    EXPECT_EQ(row(0)->Find<D_Label>("CanvasOpen.TipLabel")->GetText(), GetTextInfo(textTomorrow));
}

TEST_F(GuildBossTest, the_member_with_the_last_hit_has_won) {
    awaitBoss();
    enterFight();
    // Other members have left the boss a single HP.
    std::ranges::fill(fought().hp, 1);
    battle::Point at = cell(40, 37);
    ASSERT_TRUE(BattleFrame::Instance()->Deploy(at));
    const CBaseSoldier* grumble =
        *SceneBattleProcessor::Instance()->policy.sides[CampDefender].heroes.begin();
    ASSERT_TRUE(until([=] { return grumble->hp < grumble->maxHp; }));
    BattleFrame::Instance()->RequestFinishBattle();
    auto* report = BattleReportFrame::Instance();
    ASSERT_TRUE(until([=] { return report->IsShow(); }));
    constexpr uint32_t textBeaten = 31480;
    EXPECT_EQ(textOf(report, "CanvasCenter.CanvasTitle_3.LabelContent"), GetTextInfo(textBeaten));
}

TEST_F(GuildBossTest, the_report_lists_a_beaten_boss) {
    awaitBoss();
    std::ranges::fill(fought().hp, 1);
    enterFight();
    battle::Point at = cell(40, 40);
    ASSERT_TRUE(until([&] { return BattleFrame::Instance()->Deploy(at); }));
    auto* report = BattleReportFrame::Instance();
    ASSERT_TRUE(until([=] { return report->IsShow(); }));
    EXPECT_EQ(control<D_ListBox>(report, "CanvasRight.ListBoxBattle")->Count(), 1);
}

TEST_F(GuildBossTest, an_unknown_boss_is_not_shown) {
    screen->Show();
    MSG_RESP_CONSORTIABOSSINFOEX m{};
    m.userId = player->GetUserId();
    m.boss = 250;  // the tables have no such boss
    m.seconds = 600;
    m.onlyHP = 1'000;
    m.hpCount = 1;
    receive(m);
    ASSERT_EQ(boss.state(), GuildBoss::Fights);
    EXPECT_TRUE(isShown(screen, "NobodyCanvas"));
}

TEST_F(GuildBossTest, only_living_bosses_of_a_pair_fight) {
    constexpr uint8_t pair = 4;  // id of the first bosses in a pair
    MSG_RESP_ENTERCONSORTIABOSS m{};
    m.boss = pair;
    m.count = 2;
    sample::shorten(m, m.hp, m.count);
    const Battles::Departure toHim{BattleGuildBoss, DungePlayer::Instance(), {}};
    ASSERT_TRUE(Battles::setOut(toHim));
    receive(m);  // both bosses have died meanwhile
    EXPECT_EQ(game->GetState(), StateMainCity);

    constexpr uint16_t grumble = 571;
    const MSG_RESP_ECTYPEHERO heroes{.count = 2,
                                     .heroes = {{.kind = grumble, .level = 9, .id = 0, .skillLevel = 1},
                                                {.kind = grumble, .level = 9, .id = 1, .skillLevel = 1}}};
    ASSERT_TRUE(Battles::setOut(toHim));
    receive(heroes);
    m.hp[1] = 5'000;
    receive(m);
    ASSERT_EQ(game->GetState(), StateGuildBoss);
    ASSERT_EQ(SceneBattleProcessor::Instance()->policy.side(CampDefender).heroes.size(), 1u);
    player->FinishAttack();
    frame(5);
    EXPECT_EQ(server.last<MSG_REQUEST_ATTACKCONSORTIABOSSHPEX>().count, 2);
}

TEST_F(GuildBossTest, only_leaders_of_the_guild_can_wake_a_boss) {
    screen->Show();
    ASSERT_TRUE(until([this] { return boss.state() != GuildBoss::NotKnown; }));
    const T_ConsortiaBoss& first = *guildTables().GetConsortiaBossInfo(1);
    EXPECT_NE(GuildBoss::refusal(first), 0u);
    auto* timing = BossTimingFrame::Instance();
    for (auto kind : {OpenBossNow, ChangeBossTime}) {
        timing->Show(kind, first.ID, screen);
        tap(timing, "OKCanvs");
        frame(3);
    }
    EXPECT_EQ(server.count(Requests::WakeClubBoss) + server.count(Requests::PlanClubBoss), 0);

    // A vice leader may wake bosses up to the guild's level, and plan one for each day.
    becomeVice();
    EXPECT_EQ(GuildBoss::refusal(first), 0u);
    T_ConsortiaBoss later = first;
    for (int above : {1, 2}) {  // a guild's level counts from 0, a boss's `Level` from 1
        later.Level = decltype(later.Level)(Guild::record().level + above);
        EXPECT_EQ(GuildBoss::refusal(later) == 0, above == 1);
    }
    timing->Show(ChangeBossTime, first.ID, screen);
    const std::string offered = textOf(timing, "TimeTxtLabel");
    for (int i = 0; i < GuildBoss::SlotsADay; ++i) tap(timing, "LstBtn");  // once round the clock
    tap(timing, "OKCanvs");
    ASSERT_TRUE(until([&] { return boss.planned(GuildBoss::Single) == first.ID; }));
    EXPECT_EQ(GuildBoss::slotText(boss.slot(GuildBoss::Single)), offered);

    timing->Show(OpenBossNow, first.ID, screen);
    frame(20);
    engine::hostKey(engine::KeyDispatcher::Back);  // this leads to the previous screen, not to the town
    frame(20);
    EXPECT_TRUE(screen->IsShow() && !timing->IsShow());
}

}  // namespace
