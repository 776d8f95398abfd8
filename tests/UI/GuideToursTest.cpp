// A player who only taps where the guides point: in his first hour, and later through all features.
#include <algorithm>
#include <map>
#include <set>
#include <vector>

#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Dungeons/Dungeons.h"
#include "Classes/Logic/Heroes/HeroNews.h"
#include "Classes/Logic/Pets/Player_Pet.h"
#include "Classes/Logic/Racing/Racing.h"
#include "Classes/Logic/SoulArms/Player_SoulArms.h"
#include "Classes/Logic/Tasks/Achievements.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/SelfScene.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/Places.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/Heroes/HeroAwakeFrame.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_ListBox.h"
#include "tests/UI/Clicks.h"
#include "tests/UI/GuideTest.h"
#include "tests/support/LastStep.h"

using namespace engine;

namespace {

constexpr uint32_t LevelForStar = 20;  // the guide to stars begins once a hero has this level

// A player who taps only where the guides point.
struct FollowerTest : GuideTest {
    explicit FollowerTest(int64_t who) {
        server.guest = who;
        frame(2);
        enterMainCity();
    }
};

struct FirstHourTest : FollowerTest {
    FirstHourTest() : FollowerTest(sample::Newcomer) {}

    // Returns which orders for the town the server has received, from request number `first` on.
    std::vector<int> ordersSince(size_t first) const {
        std::vector<int> orders;
        for (size_t i = first; i < server.requests.size(); ++i)
            if (const int id = server.requests[i].id;
                id == Requests::BuildHouse || id == Requests::HurryBuilding || id == Requests::SeatHero)
                orders.push_back(id);
        return orders;
    }
    // Sends a hero and all soldiers into the dungeon, and returns with the loot.
    void fightWithoutGuide() {
        constexpr Point grass{400, 160}, soldiers{85, 63}, done{608, 73};
        for (int taps = 0; taps < 200 && game->GetState() == StateDungeon; ++taps) {
            tap(taps == 1 ? soldiers : taps < 20 ? grass : done);
            frame(30);
        }
    }
};

// The guide skips steps that don't fit the town. Here it has to reach each step that shows something.
void expectAllShown(const IGuideFrame& guide, const std::set<int>& reached) {
    for (int number = 0; const GuideStep& step : guide.steps()) {
        ++number;
        EXPECT_TRUE(reached.contains(number) || !showsSomething(step)) << "Nobody sees step " << number;
    }
}

TEST_F(FirstHourTest, a_new_player_first_sees_the_story) {
    BaseFrame* story = Screens::get("GuideFrameCartoon");
    const auto words = [&] { return textOf(story, "LabelBottomTip"); };
    ASSERT_TRUE(until([&] { return story->IsShow(); }));
    constexpr uint32_t first = 45231, last = 45235;   // texts of the story's pages
    constexpr int untilTapCounts = 60, turning = 30;  // frames
    EXPECT_EQ(words(), GetTextInfo(first));
    tap(Anywhere);  // too early, so that it is ignored
    for (uint32_t page = first + 1; page <= last; ++page) {
        frame(untilTapCounts);
        tap(Anywhere);
        frame(turning);
        EXPECT_EQ(words(), GetTextInfo(page));
    }
    frame(untilTapCounts);
    tap(Anywhere);
    frame(turning);
    EXPECT_FALSE(isShown(story, "Next")) << "The story's arrow lies over the town";
    EXPECT_TRUE(until([&] { return !story->IsShow(); }));
    EXPECT_TRUE(finished(Guide::Cartoon));
    EXPECT_TRUE(steps->IsRunning());  // the next guide
}

TEST_F(FirstHourTest, following_the_guides_builds_the_first_town) {
    bool fought = false, wentAway = false;
    size_t requestsForBell = 0;  // how many requests were sent before the guide of the bell had ended
    const IGuideFrame* porchGuide = Guides::get(Guide::HeroSite);
    std::set<int> reached;  // its steps, from 1
    for (int taps = 0; taps < 400 && !finished(Guide::HeroSite); ++taps) {
        read();
        if (porchGuide->IsShow()) reached.insert(porchGuide->step());
        tapHand();
        fought |= game->GetState() == StateDungeon;
        if (!finished(Guide::HeroAltar)) requestsForBell = server.requests.size();
        // A paused guide continues at the same step.
        if (!wentAway && steps->IsRunning(Guide::HeroSite) && player->GetCityCenter()->GetLvl() == 2) {
            wentAway = true;
            EXPECT_TRUE(steps->Pause());
            EXPECT_FALSE(steps->IsRunning());
            g_bDoCheckNotify = true;
        }
    }
    expectAllShown(*porchGuide, reached);
    // The player upgrades the lamp, builds the porch, and posts a hero there.
    EXPECT_EQ(ordersSince(requestsForBell),
              (std::vector<int>{Requests::BuildHouse, Requests::HurryBuilding, Requests::BuildHouse,
                                Requests::HurryBuilding, Requests::SeatHero}));
    EXPECT_TRUE(fought && finished(Guide::FirstBattle) && finished(Guide::FirstBattleEnd));
    EXPECT_TRUE(finished(Guide::HeroAltar) && player->IsBuilt(Houses::CallingBell) &&
                player->IsBuilt(Houses::HeroPorch));
    EXPECT_EQ(player->GetCityCenter()->GetLvl(), 2);
    EXPECT_TRUE(player->GetHeroList().begin()->second->site);

    // Follows the guides for the first soldiers and the Fog Road.
    for (int taps = 0; taps < 40 && !finished(Guide::DungenSub); ++taps) followHand();
    EXPECT_TRUE(finished(Guide::Barracks) && finished(Guide::DungenSub));

    ASSERT_TRUE(until([&] { return game->GetState() == StateDungeon; }));
    const int coins = player->GetMoney();
    fightWithoutGuide();
    EXPECT_GT(player->GetMoney(), coins);
    // These actions count for achievements, and have raised the battle power.
    constexpr uint8_t trained = 6, stars = 7;  // ids of achievements
    EXPECT_GE(playerAchievements->GetAchievementTask(trained)->progress, 16u);
    EXPECT_GT(playerAchievements->GetAchievementTask(stars)->progress, 0u);
    EXPECT_GT(player->GetBattlePower(), 300u);
    for (int taps = 0; taps < 10 && !Screens::isShown("CreateRoleFrame"); ++taps) followHand();
    EXPECT_TRUE(Screens::isShown("CreateRoleFrame") && finished(Guide::Name));
    tap({500, 380});  // beside the window
    EXPECT_FALSE(player->GetPickedObject());
}

TEST_F(FirstHourTest, a_guide_waits_until_the_last_window_has_closed) {
    steps->ResetAll();
    finishAllBut(Guide::HeroAltar);
    closeWindows();
    BaseFrame* letters = Screens::get("EmailFrame");
    letters->Show();
    constexpr bool animated = true;
    letters->Close(animated);
    g_bDoCheckNotify = true;  // something else has ended in the same frame
    EXPECT_TRUE(until([&] {
        EXPECT_FALSE(steps->IsRunning() && letters->layout()->IsVisible());
        return steps->IsRunning(Guide::HeroAltar);
    }));
}

TEST_F(FirstHourTest, a_guide_waits_for_the_answer_of_a_slow_server_to_a_new_building) {
    steps->ResetAll();
    finishAllBut(Guide::HeroAltar);
    closeWindows();
    g_bDoCheckNotify = true;
    ASSERT_TRUE(until([this] { return steps->IsRunning(Guide::HeroAltar); }));
    for (int taps = 0; taps < 10 && !guide::placingButton()(); ++taps) followHand();
    ASSERT_TRUE(guide::placingButton()());
    server.links[server.guest].delay = 2'000;  // milliseconds
    const Clicks clicks;
    followHand();
    EXPECT_FALSE(guide::placingButton()());
    EXPECT_TRUE(PlayerGuide::Instance()->isShown()) << "The screen flashes if the answer comes soon";
    frame(15);
    EXPECT_FALSE(PlayerGuide::Instance()->isShown());
    const auto bellsOnMap = [] {
        int bells = 0;
        SceneManager::GetInstance()->GetSelfScene()->map()->ForeachNode(
            [&](const INode* node) { bells += node->GetNodeId() == Houses::CallingBell; });
        return bells;
    };
    EXPECT_EQ(bellsOnMap(), 1);
    EXPECT_TRUE(until(
        [this] { return guide::buildingOf(Houses::CallingBell) || !steps->IsRunning(Guide::HeroAltar); }));
    EXPECT_TRUE(steps->IsRunning(Guide::HeroAltar));
    EXPECT_EQ(bellsOnMap(), 1);
    ASSERT_TRUE(until([this] { return player->GetPickedObject(); }));
    EXPECT_EQ(Clicks::heard, std::vector<int>{Tap}) << "The guide selects the bell";
}

TEST_F(FirstHourTest, the_barracks_guide_continues_even_if_the_soldiers_are_ready_early) {
    enum { PointsAtHurry = 6, PointsAtBill = 7 };  // numbers of the guide's steps
    sample::longestWait = 2;                       // seconds until the soldiers are ready
    steps->ResetAll();
    steps->SetGuide(AllGuides & ~(guideBit(Guide::Barracks) | guideBit(Guide::DungenSub)), 0);
    steps->FinishGuide(Guide::HeroSite);  // although no porch is built
    closeWindows();
    ASSERT_TRUE(steps->IsRunning(Guide::Barracks));
    const IGuideFrame* guide = Guides::get(Guide::Barracks);
    for (int taps = 0; taps < 12 && guide->IsShow(); ++taps) {
        read();
        if (guide->step() == PointsAtHurry) break;
        tapHand();
    }
    // The guide stays at this step even if the soldiers are ready by themselves.
    ASSERT_TRUE(until([&] { return !player->GetTrainedSoldiers().empty(); }));
    EXPECT_TRUE(guide->IsShow() && guide->step() == PointsAtHurry);
    for (int taps = 0; taps < 4 && guide->IsShow() && guide->step() != PointsAtBill; ++taps) followHand();
    EXPECT_EQ(guide->step(), PointsAtBill);
    EXPECT_TRUE(until([&] { return finished(Guide::Barracks); }));  // without a payment
    EXPECT_FALSE(Screens::isShown("PayAlertFrame"));
}

// Follows the guides of all features, one after the other.
struct Tour : FollowerTest {
    explicit Tour(int64_t who) : FollowerTest(who) {}
    static IGuideFrame* running() {
        for (int guide = 0; guide < int(Guide::Count); ++guide)
            if (IGuideFrame* frame = Guides::get(Guide(guide)); frame && frame->IsShow()) return frame;
        return nullptr;
    }
    // Leaves the mode to which a guide has led.
    void comeHome() {
        if (game->GetState() == StateCampDungeon) {
            defeat(CampDefender);
            ASSERT_TRUE(until([] { return Screens::isShown("CampBattleReportFrame"); }));
            tap(Screens::get("CampBattleReportFrame"), "ExitBtn");
        } else if (game->GetState() != StateMainCity) {
            game->SetGameState(StateMainCity);
        }
    }
    // Follows guides until no further one starts.
    void follow() {
        constexpr int mostIdle = 8;  // the loop ends after this number of rounds without a guide
        for (int taps = 0, idle = 0; taps < 600 && idle < mostIdle; ++taps) {
            read();
            if (IGuideFrame* guide = running()) {
                idle = 0;
                seen[guide->guide()] = std::max(seen[guide->guide()], guide->step());
                tapHand();
                continue;
            }
            // Ends what the last guide has begun, and skips the pause after it, since both delay the next
            // guide.
            ++idle;
            comeHome();
            constexpr double threeMinutes = 3 * 60'000;
            if (steps->isResting()) engine::Time::step(threeMinutes);
            if (auto* ok = dynamic_cast<D_Control*>(guide::placingButton()())) {
                EXPECT_TRUE(ok->IsTouchEnable());  // the building was placed where it fits
                tap(middleOf(ok));
            }
            SceneManager::GetInstance()->GetSelfScene()->CancelTestAddBuilding();
            closeWindows();
        }
    }
    // Checks that the guides were followed to their last step, and finished.
    void expectSeen(const std::vector<Guide>& guides) {
        for (Guide guide : guides) {
            EXPECT_GE(seen[guide], lastShownStep(guide)) << Guides::screenName(guide);
            EXPECT_TRUE(finished(guide)) << Guides::screenName(guide);
        }
    }
    // From now on, only this guide can begin.
    void only(Guide guide) {
        steps->Pause();
        finishAllBut(guide);
        closeWindows();
    }
    std::map<Guide, int> seen;  // the highest step that each guide has reached
};

struct TourTest : Tour {
    TourTest() : Tour(sample::Learner) {}
};

TEST_F(TourTest, following_the_guides_shows_one_feature_after_the_other) {
    follow();
    expectSeen({Guide::SevenDay, Guide::BuildingPet, Guide::BuildingConsortia, Guide::JoinConsortia,
                Guide::Goblin, Guide::Racing, Guide::DefensiveBattle, Guide::HeroFate, Guide::TeamDungeon,
                Guide::HeroBattle, Guide::WorldBoss, Guide::League, Guide::MultiPve, Guide::HeroChampionship,
                Guide::Best3Start, Guide::Best3Team, Guide::HeroTotem, Guide::PetEgg});
    EXPECT_EQ(playerRacing->defence.count, 1);  // the guide has placed a defender
    EXPECT_TRUE(server.count(Requests::DrawEgg) == 1 &&
                server.count(Requests::LayEgg) == 1);  // one egg, in one nest

    // The egg has hatched by now.
    ASSERT_TRUE(until([] { return Player_Pet::Instance()->GetHatchSlotStatus(0) == HatchReady; }));
    Screens::show("PetHatcheryFrame");
    tap(Screens::get("PetHatcheryFrame"), "HeroMainCanvs.ItemCanvas1.EggCanvas");
    BaseFrame* opened = Screens::get("PetGetFrame");
    ASSERT_TRUE(until([&] { return opened->IsShow() && isShown(opened, "BottomCanvas.ExitBtn"); }));
    tap(opened, "BottomCanvas.ExitBtn");
    follow();
    expectSeen({Guide::Pet});
    EXPECT_TRUE(player->GetPossessionHeroByPetId(player->GetPetList().begin()->first));
}

// A player who has unlocked more features.
struct LaterTourTest : Tour {
    LaterTourTest() : Tour(sample::Climber) {}
};

TEST_F(LaterTourTest, following_the_guides_shows_the_last_features) {
    follow();
    expectSeen({Guide::BuildingTotem, Guide::BuildingCamp, Guide::CampDungeon, Guide::CampActive,
                Guide::SandTable, Guide::TowerEvolution});
}

TEST_F(LaterTourTest, guides_explain_awakening_and_verses) {
    only(Guide::HeroAwake);
    Screens::show("HeroFrame");
    follow();
    only(Guide::HeroPosy);
    HeroFrame::Instance()->ShowHeroPosy();
    follow();
    expectSeen({Guide::HeroAwake, Guide::HeroPosy});
}

TEST_F(LaterTourTest, awakening_a_hero_unlocks_heirlooms) {
    constexpr uint16_t sleeper = 525;  // this hero's id, once awake, is the next one
    finishAll();
    closeWindows();
    Hero* hero = nullptr;
    for (auto [id, one] : player->GetHeroList())
        if (one->GetBaseID() == sleeper) hero = one;
    ASSERT_TRUE(hero);
    EXPECT_FALSE(Player_SoulArms::Instance()->IsSoulArmsOpen());
    auto* screen = HeroAwakeFrame::Instance();
    screen->Show(hero);
    // Chooses the hero whom the player gives for the awakening.
    tap(screen, "HeroAwakeCanvs.TermCanvs.HeroCanvs");
    tap(control<D_ListBox>(screen, "CanvasPopChooseHero.HeroListBox")->Data(0)->Find("HeroCanvs"));
    tap(screen, "CanvasPopChooseHero.RtnTermCanvs");
    // Awakens the hero, and agrees twice.
    tap(screen, "HeroAwakeCanvs.TermCanvs.AwakeCanvs");
    for (int questions = 0; questions < 2; ++questions) tap(screen, "CanvasPop.CanvasMain.SubMitCanvas");
    EXPECT_TRUE(until([&] { return hero->GetBaseID() == sleeper + 1; }));
    EXPECT_TRUE(Player_SoulArms::Instance()->IsSoulArmsOpen());
}

TEST_F(TourTest, opening_the_egg_loft_starts_its_guide) {
    only(Guide::BuildingPet);
    follow();
    finishAllBut(Guide::PetEgg);
    Screens::show("Pet_GashaponFrame");
    ASSERT_TRUE(until([&] { return running() && running()->guide() == Guide::PetEgg; }));
    follow();
    expectSeen({Guide::PetEgg});
    EXPECT_GE(server.count(Requests::LayEgg), 1);  // an egg in a nest
}

TEST_F(TourTest, guides_start_when_their_screen_opens) {
    const int32_t building = player->GetBuildingByBaseId(Houses::SlingerTower)->GetID();
    struct Case {
        Guide guide;
        const char* screen;
    };
    for (const Case& c : {Case{Guide::Training, "TrainingFrame"}, Case{Guide::HeroTower, "HeroTowerFrame"},
                          Case{Guide::HeroDevour, "HeroFrame"}, Case{Guide::HeroPromotion, "HeroFrame"}}) {
        only(c.guide);
        Screens::show(c.screen, {.building = building});
        follow();
        expectSeen({c.guide});
    }
    EXPECT_EQ(player->GetSoldierLevel(Panhead), 2);
}

TEST_F(TourTest, during_an_upgrade_the_guide_explains_how_to_speed_it_up) {
    sample::longestWait = 3'600;
    send(request(Requests::UpgradeSoldier, int32_t(Panhead)));
    ASSERT_TRUE(until([&] { return player->soldierUpgrade.soldier == Panhead; }));
    only(Guide::Training);
    Screens::show("TrainingFrame");
    follow();
    EXPECT_EQ(player->GetSoldierLevel(Panhead), 2);
}

TEST_F(TourTest, no_guide_starts_on_a_heros_page_that_was_opened_directly) {
    only(Guide::HeroPromotion);
    const Hero* ready = nullptr;
    for (auto [id, hero] : player->GetHeroList())
        if (hero->GetLvl() == LevelForStar) ready = hero;
    ASSERT_TRUE(ready);
    Screens::show("HeroFrame");
    HeroFrame::Instance()->ShowHeroInfo(ready);
    frame(60);
    EXPECT_FALSE(steps->IsRunning());
    tap(HeroFrame::Instance(), "CloseImg");
    EXPECT_TRUE(until([] { return !HeroFrame::Instance()->IsShow(); }));
}

TEST_F(TourTest, a_guide_finds_another_hero_if_a_filter_hides_the_first) {
    steps->Pause();
    finishAll();
    closeWindows();
    Hero *hidden = nullptr, *atPorch = nullptr;  // the guide's first choice, and its second
    for (auto [id, hero] : player->GetHeroList())
        if (hidden)
            atPorch = hero;
        else if (hero->GetLvl() == LevelForStar)
            hidden = hero;
    ASSERT_TRUE(atPorch);
    atPorch->SetLvl(LevelForStar);
    for (auto [id, hero] : player->GetHeroList()) hero->site = hero == atPorch ? 1 : 0;
    Screens::show("HeroFrame");
    // The filter hides all heroes who aren't on a porch.
    tap(HeroFrame::Instance(), "HeroCanvasTab_1.CanvasTab");
    tap(HeroFrame::Instance(), "HeroCanvasTab_1.ListCanvas.Item_1");
    // What the player needs for another star.
    player->SetMoney(100'000);
    player->SetHonorPoint(1'000);
    playerDungeons->SetDungensStar(1, 3);
    finishAllBut(Guide::HeroPromotion);
    ASSERT_TRUE(steps->CheckGuideByFormShow(Guide::HeroPromotion));
    EXPECT_TRUE(steps->IsRunning(Guide::HeroPromotion));
    follow();
    expectSeen({Guide::HeroPromotion});
    EXPECT_EQ(server.count(Requests::PromoteHero), 1);  // the promotion was requested, too
}

TEST_F(TourTest, the_porch_guide_ends_even_if_the_answer_is_late) {
    player->GetCityCenter()->SetLvl(2);
    for (auto [id, hero] : player->GetHeroList()) hero->site = 0;
    only(Guide::HeroSite);
    ASSERT_TRUE(steps->CheckGuideByFormShow(Guide::HeroSite));
    const int heroIsPosted = lastShownStep(Guide::HeroSite);
    for (int taps = 0; taps < 10 && running() && running()->step() < heroIsPosted; ++taps) followHand();
    ASSERT_TRUE(running());
    frame(10);
    for (auto [id, hero] : player->GetHeroList()) hero->site = 0;  // as if the answer hadn't arrived yet
    followHand();
    EXPECT_TRUE(steps->IsRunning(Guide::HeroSite) && !Screens::isShown("HeroSiteFrame"));
    Building* place = player->GetBuildingByBaseId(Houses::HeroPorch);
    player->GetHeroList().begin()->second->site = place->GetID();
    HeroNews::stationed(place);
    EXPECT_TRUE(finished(Guide::HeroSite));
}

TEST_F(TourTest, a_step_with_a_signpost_accepts_a_tap_anywhere) {
    only(Guide::TeamDungeon);
    player->SetName("");
    ASSERT_TRUE(steps->CheckGuideByFormShow(Guide::TeamDungeon));
    followHand();
    ASSERT_EQ(running()->step(), 2);  // points at the signpost
    read();
    tap({30, 740});  // far from the signpost
    EXPECT_EQ(running()->step(), 3);
    follow();
    expectSeen({Guide::TeamDungeon});
}

TEST_F(TourTest, the_guide_of_fates_ends_even_without_enough_keepsakes) {
    only(Guide::HeroFate);
    player->SetHeroClip(0);
    ASSERT_TRUE(steps->CheckGuideByFormShow(Guide::HeroFate));
    follow();
    expectSeen({Guide::HeroFate});
}

TEST_F(TourTest, strong_players_skip_guides_for_beginners) {
    constexpr int strong = 10'000;
    player->SetBattlePower(strong);
    for (Guide guide : {Guide::Racing, Guide::TeamDungeon, Guide::WorldBoss, Guide::MultiPve, Guide::League,
                        Guide::HeroChampionship}) {
        only(guide);
        EXPECT_FALSE(steps->CheckGuideByFormShow(guide)) << Guides::screenName(guide);
        EXPECT_TRUE(finished(guide)) << Guides::screenName(guide);
    }
}

}  // namespace
