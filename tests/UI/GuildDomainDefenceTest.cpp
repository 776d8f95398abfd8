// The nights in which monsters attack a guild's domain, and their videos.
#include <algorithm>
#include <string>

#include "Classes/Battle/kernel/SceneBattleProcessor.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/scene/HomeNews.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/GuildDomain/CD_GuildDefendBattleFrame.h"
#include "Classes/UI/GuildDomain/CD_GuildDefendFrame.h"
#include "Classes/UI/GuildDomain/CD_HeroSiteFrame.h"
#include "Classes/UI/Interlude/InterludeFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_Progress.h"
#include "engine/files/Files.h"
#include "server/Clock.h"
#include "server/GuildDomain.h"
#include "tests/UI/GuildDomainTest.h"

namespace {

struct GuildDomainDefenceTest : GuildDomainTest {
    static constexpr int Early = 300, Late = 600;  // when monsters enter, in frames

    // Posts the guild's first hero at a porch.
    void postHero() {
        hill->MyRequestSetGuildHeroBase(Porch, hill->GetHeroList().begin()->second);
        ASSERT_TRUE(until([this] { return house(Porch)->GetStored(); }));
    }
    void openNights() {
        nights->Show();
        frame(WindowOpens);
    }

    CD_GuildDefendFrame* nights = CD_GuildDefendFrame::Instance();
    CD_GuildDefendBattleFrame* battle = CD_GuildDefendBattleFrame::Instance();
};

TEST_F(GuildDomainDefenceTest, a_defence_can_be_watched_again) {
    go();
    postHero();
    openNights();
    tap(nights, "FRewardCanvas.BtnChallenge");
    ASSERT_TRUE(until([this] { return game->GetState() == StateGuildDefend; }));
    EXPECT_TRUE(until([] { return Guild::isNightOn(); }));
    const auto waves = hill->defence.waves();
    ASSERT_EQ(waves.size(), 5u);
    constexpr int threeSeconds = 90;
    EXPECT_LE(waves[0].frame, threeSeconds);
    // The death of another hero must not change the health bar of a wounded one.
    const uint32_t guildHero = hill->defence.heroes().at(0).id;
    auto* heroList = control<D_ListBox>(battle, "CanvasSoldier.ListBoxSoldier");
    constexpr int mostHealth = 200, health = 80;
    NC::Notify(NC::HealthChanges, guildHero, mostHealth, health);
    battle->HeroDead(guildHero + 1);
    EXPECT_EQ(heroList->Data(0)->Find<D_Progress>("ItemCanvas.ProgressHp")->GetCurrentValue(), health);
    const auto leave = [this] {
        EXPECT_TRUE(until([this] { return battle->GetStatus() == BattleRuns; }));
        frame(30);
        battle->RequestFinishBattle();
        frame(4);
        tap(battle, "CanvasWin.ExitBtn");
        EXPECT_TRUE(until([this] { return hill->isOpen(); }));
    };
    leave();
    EXPECT_TRUE(until([] { return !Guild::isNightOn(); }));
    EXPECT_TRUE(hill->defence.waves().empty());
    ASSERT_TRUE(Guild::record().defendRecordVideo);
    clientConfig().videoPull = server.httpAddress() + "/video";
    openNights();
    tap(nights, "ReporterCanvas.ImgPlay");
    EXPECT_TRUE(nights->IsShow()) << "the hill flashes before the loading screen covers it";
    ASSERT_TRUE(until([this] { return game->GetState() == StateGuildDefend; }));
    EXPECT_FALSE(nights->IsShow());
    EXPECT_EQ(hill->defence.waves().size(), waves.size());
    EXPECT_TRUE(hill->defence.isWon());
    leave();

    constexpr int unknownVideo = 77;
    Guild::edit([](MSG_RESP_CONSORTIAMYSELF& guild) { guild.defendRecordVideo = unknownVideo; });
    hill->defence.MyRequestGuildDefendVideo(nights);
    EXPECT_TRUE(until([] { return !InterludeFrame::Instance()->IsShow(); }));
    EXPECT_EQ(game->GetState(), StateGuildDomain);
    comeHome();
}

// The shown battle has to end at the same time as the servers' simulation.
TEST_F(GuildDomainDefenceTest, a_shown_defence_ends_like_the_servers_simulation) {
    constexpr double untilItShows = 10, framesASecond = 30;
    constexpr int firstNight = 1;
    go();
    postHero();
    const double begun = sample::now() / 1'000;
    hill->defence.MyRequestGuildDefend(firstNight);
    ASSERT_TRUE(until([this] { return game->GetState() == StateGuildDefend && Guild::isNightOn(); }));
    const double seconds = Guild::record().defendRecordTime - begun - untilItShows;
    const SceneBattleProcessor& simulation = *SceneBattleProcessor::Instance();
    int frames = 0, standing = 0;
    const int all = simulation.policy.GetBuildingNum(CampDefender);
    const auto isOver = [&] {
        if (simulation.IsEnd()) return true;
        frames = simulation.GetCurrFPS();
        standing = simulation.policy.GetBuildingNum(CampDefender);
        return false;
    };
    ASSERT_TRUE(until(isOver) || until(isOver));  // it may take until the time limit
    EXPECT_NEAR(frames / framesASecond, seconds, 2);
    // The guild wins if two thirds of the buildings stand.
    EXPECT_EQ(hill->defence.isWon(), 3 * standing >= 2 * all);
    tap(battle, "CanvasWin.ExitBtn");
    EXPECT_TRUE(until([this] { return hill->isOpen(); }));
    comeHome();
}

TEST_F(GuildDomainDefenceTest, a_defence_without_a_posted_hero_is_lost) {
    go();
    sample::Account& me = server.account();
    sample::hillOf(me.world, *sample::clubOf(me)).guildHeroes.clear();  // otherwise the servers post one
    openNights();
    tap(nights, "FRewardCanvas.BtnChallenge");  // the first tap only warns that no hero is posted
    EXPECT_TRUE(CD_HeroSiteFrame::Instance()->IsShow());
    CD_HeroSiteFrame::Instance()->Close();
    nights->Show();
    tap(nights, "FRewardCanvas.BtnChallenge");
    ASSERT_TRUE(until([this] { return game->GetState() == StateGuildDefend; }));
    EXPECT_FALSE(hill->defence.isWon());
    EXPECT_TRUE(until([] { return Guild::record().defendFights == 1; }));
    EXPECT_EQ(Guild::record().defendLevel, 1);
}

TEST_F(GuildDomainDefenceTest, the_next_defence_is_blocked_only_while_one_runs) {
    go();
    openNights();
    constexpr int someVideo = 77;
    // Returns whether a night can begin if the last one ends in `secondsLeft`.
    const auto canFight = [&](int64_t secondsLeft) {
        Guild::edit([&](MSG_RESP_CONSORTIAMYSELF& guild) {
            guild.defendRecordVideo = someVideo;
            guild.defendRecordLevel = guild.defendLevel;
            guild.defendRecordTime = int32_t(player->GetServerTime() + secondsLeft);
        });
        nights->Refresh();
        return control<D_Control>(nights, "FRewardCanvas.BtnChallenge")->IsTouchEnable();
    };
    EXPECT_FALSE(canFight(60));
    EXPECT_TRUE(canFight(-60));
}

TEST_F(GuildDomainDefenceTest, a_damaged_video_is_refused) {
    go();
    constexpr int video = 78;
    const auto bytesOf = [](const auto& record) {
        return std::string(reinterpret_cast<const char*>(&record), sizeof record);
    };
    MSG_RESP_GUILD_DEFEND_MONSTER_SOLDIER soldiers{};
    soldiers.count = 1;
    soldiers.groups[0] = {.frame = Early, .count = 1, .monsters = {{.id = Panhead, .level = 2, .count = 5}}};
    MSG_RESP_GUILD_DEFEND_MONSTER_SOLDIER crowd{};  // more monsters than a battle has room for
    crowd.count = 8;
    for (auto& group : crowd.groups) {
        group = {.frame = Early, .count = 10};
        std::ranges::fill(group.monsters, GuildDefendMonsterSoldier{.id = Panhead, .level = 2, .count = 255});
    }
    // The message that starts the battle, with which a video ends.
    const std::string start = bytesOf(MSG_RESP_GUILD_DEFEND{});
    const std::string folder = engine::writablePath() + "DOWN/", path = folder + std::to_string(video);
    engine::makeFolder(folder);
    clientConfig().videoPull = server.httpAddress() + "/video";
    Guild::edit([](MSG_RESP_CONSORTIAMYSELF& guild) { guild.defendRecordVideo = video; });
    // The first two videos don't end with the start of the battle, and the third one has too many monsters.
    for (const std::string& bytes : {bytesOf(soldiers), start + bytesOf(soldiers), bytesOf(crowd) + start}) {
        SCOPED_TRACE(bytes.size());
        MsgInfoFrame::Instance()->Close();
        ASSERT_TRUE(engine::writeFile(path, bytes));
        hill->defence.MyRequestGuildDefendVideo(nights);
        frame(20);
        EXPECT_TRUE(hill->defence.waves().empty());
        EXPECT_EQ(game->GetState(), StateGuildDomain);
        EXPECT_LT(engine::fileSize(path), 0);
        EXPECT_TRUE(MsgInfoFrame::Instance()->IsShow());
    }
}

TEST_F(GuildDomainDefenceTest, monsters_that_enter_in_the_same_frame_form_one_wave) {
    hill->defence.ClearGuildDefendBattle();
    MSG_RESP_GUILD_DEFEND_MONSTER_SOLDIER soldiers{};
    soldiers.count = 2;
    soldiers.groups[0] = {.frame = Early, .count = 1, .monsters = {{.id = Panhead, .level = 2, .count = 5}}};
    soldiers.groups[1] = {.frame = Late, .count = 1, .monsters = {{.id = Pebbler, .level = 2, .count = 5}}};
    receive(soldiers);
    MSG_RESP_GUILD_DEFEND_MONSTER_HERO heroes{};
    heroes.count = 1;
    heroes.groups[0] = {
        .frame = Early, .count = 1, .monsters = {{.kind = SoupGrumble, .level = 3, .count = 1}}};
    receive(heroes);
    const auto& waves = hill->defence.waves();
    ASSERT_EQ(waves.size(), 2u);
    EXPECT_EQ(waves[0].soldiers.size(), 1u);
    EXPECT_EQ(waves[0].heroes.size(), 1u);
    hill->defence.ClearGuildDefendBattle();
}

TEST_F(GuildDomainDefenceTest, the_reward_of_a_defence_is_announced_in_the_town) {
    EXPECT_FALSE(HomeNews::waits(News::GuildRewards));
    MSG_RESP_CONSORTIACHATBRO night{};
    night.kind = night.DefendValues;
    night.guildId = Guild::record().guildId;
    night.defendLevel = 2;
    receive(night);
    ASSERT_TRUE(HomeNews::waits(News::GuildRewards));
    HomeNews::open(News::GuildRewards, nullptr);
    EXPECT_TRUE(until([this] { return nights->IsShow(); }));
    comeHome();
}

}  // namespace
