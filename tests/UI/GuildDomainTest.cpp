// The domain of a guild: entering and leaving it, its screens, and visits from there.
#include "tests/UI/GuildDomainTest.h"

#include <functional>
#include <initializer_list>
#include <typeinfo>

#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Friends/Friends.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/Player/Entrances.h"
#include "Classes/Logic/scene/ConsortiaScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/NetCenter/FlameMessages.h"
#include "Classes/Net/NetCenter/GuildBattleMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Battle/VisitFrame.h"
#include "Classes/UI/Flame/FlameRewardFrame.h"
#include "Classes/UI/Guild/MyConsortiaFrame.h"
#include "Classes/UI/GuildDomain/CD_BuildingFrame.h"
#include "Classes/UI/GuildDomain/CD_BuildingShopFrame.h"
#include "Classes/UI/GuildDomain/CD_GuildDefendFrame.h"
#include "Classes/UI/GuildDomain/CD_MainFrame.h"
#include "Classes/UI/GuildDomain/ConsortiaResearchFrame.h"
#include "Classes/UI/GuildDomain/ConsortiaShopFrame.h"
#include "Classes/UI/GuildDomain/ConsortiaWelfareHouseFrame.h"
#include "Classes/UI/Interlude/InterludeFrame.h"
#include "Classes/UI/RewardTask/RewardAlertFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "engine/scene/Touch.h"
#include "server/Feature.h"

namespace {

TEST_F(GuildDomainTest, the_domain_shows_its_buildings_and_their_buttons) {
    go();
    EXPECT_EQ(hill->GetBuildingList().size(), HousesAtFirst);
    ASSERT_TRUE(house(Hall));
    EXPECT_EQ(house(Hall)->GetBaseID(), ClubHouses::ClubHall);
    EXPECT_EQ(house(Hall)->GetX(), 40);  // where the server has placed it
    EXPECT_TRUE(CD_MainFrame::Instance()->IsShow());
    EXPECT_TRUE(Screens::isShown("ChatFrame"));
    // The buttons are visible only while a building is selected.
    const auto* buttons = control<D_Control>(CD_MainFrame::Instance(), "ButtomCanvas");
    constexpr bool wholeRow = true;
    for (const bool chosen : {true, false}) {
        hill->PickUpGameObject(chosen ? house(Hall) : nullptr, wholeRow);
        EXPECT_TRUE(until([=] { return buttons->isVisible() == chosen; })) << chosen;
    }
    comeHome();
    EXPECT_EQ(game->GetState(), StateMainCity);
    EXPECT_FALSE(CD_MainFrame::Instance()->IsShow());
}

TEST_F(GuildDomainTest, the_domains_buttons_do_not_cover_a_practice_battle) {
    go();
    constexpr bool revive = false;
    playerFriends->PlayerFriend(sample::FirstSimulated + 2, EntranceFriends, revive);
    ASSERT_TRUE(until([this] { return game->GetState() == StateFriendBattle; }));
    EXPECT_FALSE(CD_MainFrame::Instance()->IsShow());
    EXPECT_FALSE(Screens::isShown("ChatFrame"));
}

TEST_F(GuildDomainTest, the_domain_is_shown_from_farther_away_than_a_town) {
    go();
    until([] { return !InterludeFrame::Instance()->IsShow(); });
    auto* scene = SceneManager::GetInstance()->FindScene<ConsortiaScene>(SceneKind::Guild);
    const NormalMap* ground = scene->map();
    EXPECT_FLOAT_EQ(ground->GetZoomScale(), ground->zoomToWindows(1.5f));
    EXPECT_LT(scene->relativeZoom(), 1);  // so the signs on the map are a little smaller
}

// The post is in the same grid as the buildings, and nothing else on the map may cover it.
TEST_F(GuildDomainTest, a_tap_on_the_domains_post_opens_the_defence_screen) {
    go();
    until([] { return !InterludeFrame::Instance()->IsShow(); });
    auto* scene = SceneManager::GetInstance()->FindScene<ConsortiaScene>(SceneKind::Guild);
    NormalMap* ground = scene->map();
    constexpr int firstNode = 0, finger = 1;
    INode* post = ground->GetMapNode(firstNode);
    ASSERT_TRUE(post);
    EXPECT_EQ(ground->grid().GetNodeByCell(MainArea, post->column, post->row), post);
    const engine::Point there = ground->GetScenePoint(post->column + 1, post->row + 1);
    engine::TouchDispatcher::dispatch(engine::TouchDispatcher::Down, finger, there);
    frame();
    engine::TouchDispatcher::dispatch(engine::TouchDispatcher::Up, finger, there);
    EXPECT_TRUE(until([] { return CD_GuildDefendFrame::Instance()->IsShow(); }));

    // The map also has a touch area for the post. It opens the defences even where a building is.
    constexpr int itsArea = 1;
    CD_GuildDefendFrame::Instance()->Close();
    scene->MapTouched(itsArea, 0, 0, house(Hall)->GetNode());
    EXPECT_TRUE(CD_GuildDefendFrame::Instance()->IsShow());
}

TEST_F(GuildDomainTest, each_building_of_the_domain_has_its_screen) {
    go();
    CD_BuildingFrame::Instance()->Show(house(Hall), CD_BuildingFrame::WithNextLevel);
    frame(WindowOpens);
    EXPECT_TRUE(CD_BuildingFrame::Instance()->IsShow());
    CD_BuildingFrame::Instance()->Close();
    CD_BuildingShopFrame::Instance()->Show();
    frame(WindowOpens);
    EXPECT_TRUE(CD_BuildingShopFrame::Instance()->IsShow());
    CD_BuildingShopFrame::Instance()->Close();
    auto* scene = SceneManager::GetInstance()->FindScene<ConsortiaScene>(SceneKind::Guild);
    EXPECT_TRUE(scene->TestAddBuilding(ClubHouses::ClubPorch));  // beside the hall, in the middle of the view
    scene->CancelTestAddBuilding();
    for (FormBase* screen :
         std::initializer_list<FormBase*>{ConsortiaResearchFrame::Instance(), ConsortiaShopFrame::Instance(),
                                          ConsortiaWelfareHouseFrame::Instance()}) {
        SCOPED_TRACE(typeid(*screen).name());
        screen->Show();
        frame(20);
        EXPECT_TRUE(screen->IsShow());
        screen->Close();
    }
    comeHome();
}

TEST_F(GuildDomainTest, a_player_can_leave_if_the_domain_never_loads) {
    server.answer(Requests::AskForHill, [](const auto&) {});
    hill->GoToDomain(Guild::record());
    InterludeFrame* interlude = InterludeFrame::Instance();
    EXPECT_TRUE(until([=] { return interlude->get("CanvasBack")->IsTouchEnable(); }));
    tap(interlude, "CanvasBack");
    ASSERT_TRUE(until([this] { return game->GetState() == StateMainCity; }));
    // From now on the server answers as usual.
    server.answer(Requests::AskForHill, [this](const SampleServer::Request& asked) {
        sample::answerRequest(server.account(), Message({reinterpret_cast<const uint8_t*>(asked.bytes.data()),
                                                         asked.bytes.size()}));
    });
    go();
    EXPECT_EQ(hill->GetBuildingList().size(), HousesAtFirst);
}

TEST_F(GuildDomainTest, after_a_visit_to_a_member_the_player_is_back_in_the_domain) {
    go();
    MyConsortiaFrame::Instance()->Show();
    player->VisitPlayer(sample::FirstSimulated, EntranceGuild);
    MyConsortiaFrame::Instance()->Close();
    ASSERT_TRUE(until([this] { return game->GetState() == StateVisit; }));
    EXPECT_FALSE(MyConsortiaFrame::Instance()->IsShow());
    tap(VisitFrame::Instance(), "CanvasExit");
    EXPECT_EQ(game->GetState(), StateGuildDomain);
    EXPECT_TRUE(hill->isOpen());
    EXPECT_TRUE(MyConsortiaFrame::Instance()->IsShow());
}

TEST_F(GuildDomainTest, a_member_removed_during_a_visit_returns_to_his_town) {
    go();
    player->VisitPlayer(sample::FirstSimulated, EntranceGuild);
    ASSERT_TRUE(until([this] { return game->GetState() == StateVisit; }));
    MSG_RESP_CONSORTIACHATBRO news{};
    news.guildId = Guild::record().guildId;
    news.kind = news.Left;
    news.userId = player->GetUserId();
    receive(news);
    ASSERT_FALSE(Guild::isMember());
    tap(VisitFrame::Instance(), "CanvasExit");
    EXPECT_EQ(game->GetState(), StateMainCity);
    EXPECT_FALSE(MyConsortiaFrame::Instance()->IsShow());
}

// A building in his town has the same number.
TEST_F(GuildDomainTest, a_removed_member_is_not_asked_any_more_to_pay_for_a_building_there) {
    go();
    PayAlertFrame* question = PayAlertFrame::Instance();
    constexpr int price = 0;
    question->DoPay(PayGuildWealth, price, PayFinishWork, {Hall});
    ASSERT_TRUE(question->IsShow());
    MSG_RESP_CONSORTIACHATBRO news{};
    news.guildId = Guild::record().guildId;
    news.kind = news.Left;
    news.userId = player->GetUserId();
    receive(news);
    EXPECT_EQ(game->GetState(), StateMainCity);
    EXPECT_FALSE(question->IsShow());
}

TEST_F(GuildDomainTest, guild_rewards_are_shown_in_the_domain_and_after_a_battle) {
    go();
    struct Reward {
        FormBase* window;
        std::function<void()> arrive;
    };
    const Reward rewards[] = {
        {.window = FlameRewardFrame::Instance(),
         .arrive = [] { receive(MSG_RESP_FLAME_REWARD{.honor = 1'800, .keepsakes = 1'800}); }},
        {.window = RewardAlertFrame::Instance(), .arrive = [] {
             MSG_RESP_CONSORTIA_BATTLE_REWARD m{};
             m.honor = 40;
             receive(m);
         }}};
    for (const Reward& reward : rewards) {
        SCOPED_TRACE(typeid(*reward.window).name());
        reward.arrive();
        EXPECT_TRUE(reward.window->IsShow());
        Screens::closeAll();
    }
    game->SetGameState(StateMainCity);
    for (const Reward& reward : rewards) {
        SCOPED_TRACE(typeid(*reward.window).name());
        game->SetGameState(StateRaid);
        reward.arrive();
        EXPECT_FALSE(reward.window->IsShow());
        game->SetGameState(StateMainCity);
        EXPECT_TRUE(until([&] {
            playerNotices->CheckNotify();
            return reward.window->IsShow();
        }));
        Screens::closeAll();
    }
}

}  // namespace
