// The war for territory: paths between forts, the rounds, and line-ups that march on by themselves.
#include "Classes/Battle/BattleWatchPlayer.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Friends/Friends.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Territory/ConsortiaTerritoryMgr.h"
#include "Classes/Logic/scene/ArenaScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Bag/GetRewardFrame.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/Guild/ConsortiaActivityFrame.h"
#include "Classes/UI/Interlude/InterludeFrame.h"
#include "Classes/UI/TeamRooms/InviteFriendFrame.h"
#include "Classes/UI/Territory/TerritoryBattleWatchFrame.h"
#include "Classes/UI/Territory/TerritoryFormationFrame.h"
#include "Classes/UI/Territory/TerritoryFrame.h"
#include "Classes/UI/Territory/TerritoryRankFrame.h"
#include "Classes/UI/Territory/TerritoryResultFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_ScrollView.h"
#include "engine/scene/Director.h"
#include "tests/support/GameTest.h"

namespace {

using War = ConsortiaTerritoryMgr;

// Forts of the sample map. The first four are on the shortest path from the guild's camp to the castle.
enum : uint8_t {
    OwnCamp = 1,
    OnTheWay = 5,
    BeforeCastle = 11,
    Castle = 15,
    BehindCastle = 14,
    Elsewhere = 6
};

//   1 - 2
//   |   |
//   3 - 4   5
Stronghold square() {
    Stronghold map;
    for (uint8_t id : {1, 2, 3, 4, 5}) map.forts.push_back({.id = id});
    map.lines = {{1, 2, {}}, {1, 3, {}}, {2, 4, {}}, {3, 4, {}}};
    return map;
}

TEST(TerritoryWayTest, of_equally_short_paths_the_one_over_forts_listed_first_is_taken) {
    ccwalk::GraphRegion graph;
    Stronghold map = square();
    graph.InitRegionInfo(map);
    const auto way = [&](int from, int to) {
        graph.StartSearch(from, to);
        return graph.GetPathList();
    };
    EXPECT_EQ(way(1, 4), (std::vector<uint8_t>{1, 2, 4}));
    EXPECT_EQ(way(2, 2), (std::vector<uint8_t>{2}));
    EXPECT_TRUE(way(1, 5).empty());
    EXPECT_TRUE(way(1, 9).empty());
    std::swap(map.forts[1], map.forts[2]);  // fort 3 is listed before fort 2 now
    graph.InitRegionInfo(map);
    EXPECT_EQ(way(1, 4), (std::vector<uint8_t>{1, 3, 4}));
    graph.BlockFort(3);
    EXPECT_EQ(way(1, 4), (std::vector<uint8_t>{1, 2, 4}));
    graph.BlockLine(1, 2);
    EXPECT_TRUE(way(1, 4).empty());
    graph.DredgeFort(3);
    EXPECT_EQ(way(1, 4), (std::vector<uint8_t>{1, 3, 4}));
}

struct TerritoryTest : GameTest {
    TerritoryTest() {
        enterMainCity();
        until([] { return Guild::record().guildId == NoGuild; });
        RequestJoinConsortia(1);
        until([] { return Guild::isMember(); });
        own = uint32_t(Guild::record().guildId);
        war.MyRequestTerritoryTime();
        until([this] { return war.time().phase == War::Fights; });
        war.GotoTerritoryWorld();
        until([this] { return war.world() == War::OnMap && map->IsShow(); });
    }
    ~TerritoryTest() override { war.Clear(); }

    // Reports that the first line-up has arrived at a fort. `passes`: it only passes through.
    void stand(uint8_t fort, bool passes = false) {
        MSG_RESP_TERRITORY_UPDATE_LINEUP m{};
        m.lineup.fort = fort;
        m.lineup.mark = passes;
        m.lineup.count = 1;
        m.lineup.heroes[0].hero = itsHero;
        m.lineup.heroes[0].cell = 1;
        receive(m);
    }
    // Reports which guild holds a fort, and which one attacks it; 0: none.
    void hold(uint8_t fort, uint32_t guild, uint32_t attacker = 0) {
        MSG_RESP_TERRITORY_UPDATE_FORT m{};
        m.fort = {.fort = fort, .isFought = attacker != 0, .attacker = attacker, .holder = guild};
        receive(m);
    }
    // Sends the video of a battle for the fort `OnTheWay`. If `number` is 0, there is no battle yet.
    void video(uint16_t number, bool last = true) {
        MSG_RESP_TERRITORY_WATCHEX m{};
        m.attacker = own;
        m.fort = OnTheWay;
        m.count = number > 0;
        m.last = last;
        m.video.number = number;
        m.video.lineup = 1;
        m.video.attackerCount = 1;
        m.video.attackers[0].kind = MartaRye;
        m.video.attackers[0].level = 20;
        m.video.attackers[0].position = 1;
        receive(m);
    }
    // Returns how many marching orders were sent, and the target of the last one.
    std::pair<int, int> ordered() {
        frame(3);
        return {server.count(Requests::March), server.last<MSG_REQUEST_TERRITORY_MOVE>().fort};
    }

    War& war = *War::Instance();
    TerritoryFrame* map = TerritoryFrame::Instance();
    uint32_t own = 0;
    static constexpr uint8_t itsHero = 9;  // the hero of the first line-up
};

TEST_F(TerritoryTest, friends_can_be_invited_again_after_leaving_the_war) {
    const auto& friends = playerFriends->list();
    const auto awake =
        std::ranges::find_if(friends, [](const auto& user) { return playerFriends->IsOnline(user.userId); });
    ASSERT_NE(awake, friends.end());
    auto* friendsHere = InviteFriendFrame::Instance();
    friendsHere->Show();
    const auto isCalled = [&] {
        constexpr int called = -2;
        auto* list = control<D_ListBox>(friendsHere, "CanvsFriend.ListBoxFriend");
        for (int i = 0; i < list->Count(); ++i)
            if (list->Data(i)->Find("ItemCanvs.InviteCanvs")->getTag() == called) return true;
        return false;
    };
    friendsHere->SetUserInvite(awake->userId, true);
    ASSERT_TRUE(isCalled());
    tap(map, "HomeCanvas");
    EXPECT_FALSE(friendsHere->IsShow());
    ASSERT_TRUE(until([this] { return game->GetState() == StateMainCity; }));
    friendsHere->Show();
    EXPECT_FALSE(isCalled());
    friendsHere->Close();
}

TEST_F(TerritoryTest, one_tap_sends_a_lineup_over_several_forts) {
    for (uint8_t fort : {OwnCamp, OnTheWay, BeforeCastle}) hold(fort, own);
    stand(OwnCamp);
    map->_fortClick(Castle);  // it has no owner
    std::vector<uint8_t> way;
    EXPECT_EQ(map->_reconfirmOperatorTeamStatus(0, way), TerritoryFrame::NoError);
    EXPECT_EQ(way, (std::vector<uint8_t>{OwnCamp, OnTheWay, BeforeCastle, Castle}));
    war.SetReservePath(0, way);
    war.MyRequestTerritoryMove(0, OnTheWay);
    receive(MSG_RESP_TERRITORY_MOVE{.fort = OnTheWay});
    EXPECT_TRUE(war.IsTerritoryLineupMoving(0));
    EXPECT_EQ(war.GetReservePath(0), (std::vector<uint8_t>{OnTheWay, BeforeCastle, Castle}));
    stand(OnTheWay);  // the line-up marches on by itself
    map->_fortClick(BehindCastle);
    EXPECT_EQ(map->_reconfirmOperatorTeamStatus(0, way), TerritoryFrame::NoWay);
    EXPECT_EQ(ordered(), std::pair(2, int(BeforeCastle)));

    // A line-up that only passes a fort of its guild marches on even during a battle there. Otherwise it
    // stays to defend the fort.
    constexpr uint32_t others = 77;
    hold(BeforeCastle, own, others);
    for (bool passes : {true, false}) {
        war.SetReservePath(0, {BeforeCastle, Castle});
        stand(BeforeCastle, passes);
        EXPECT_EQ(war.GetReservePath(0).empty(), !passes);
        EXPECT_EQ(ordered(), std::pair(3, int(Castle)));
    }

    // After the refusal "not now" the path is kept, since the line-up can march on later.
    constexpr uint8_t notNow = 1, isOld = MSG_RESP_TERRITORY_MOVE::Outdated;
    for (uint8_t refusal : {notNow, isOld}) {
        war.SetReservePath(0, {BeforeCastle, Castle});
        receive(MSG_RESP_TERRITORY_MOVE{.result = refusal, .fort = Castle});
        EXPECT_EQ(war.GetReservePath(0).empty(), refusal == isOld);
    }
}

TEST_F(TerritoryTest, a_lineup_that_arrives_during_another_battle_causes_a_message) {
    constexpr uint32_t others = 77, third = 78;
    MsgInfoFrame* toasts = MsgInfoFrame::Instance();
    const auto isTold = [&](auto come) {
        toasts->ShowMsg("Hm.");
        come();
        frame(2);
        return textOf(toasts, "MsgInfoCanvas2.Label") == GetTextInfo(War::TextOthersFight);
    };
    for (uint8_t fort : {OwnCamp, OnTheWay}) hold(fort, own);
    EXPECT_FALSE(isTold([this] { stand(OnTheWay); }));
    // First the line-up arrives at a fort where other guilds fight, then at the fort before it on its path.
    hold(BeforeCastle, others, third);
    EXPECT_TRUE(isTold([this] { stand(BeforeCastle); }));
    EXPECT_TRUE(isTold([this] {
        war.SetReservePath(0, {OnTheWay, BeforeCastle});
        stand(OnTheWay);
    }));
    EXPECT_TRUE(war.GetReservePath(0).empty());
}

TEST_F(TerritoryTest, dead_heroes_return_in_the_next_round) {
    const auto enterWith = [this](uint32_t seconds) {
        war.Clear();
        MSG_RESP_TERRITORY_TIME m{};
        m.userId = player->GetUserId();
        m.seconds = seconds;
        m.phase = War::Fights;
        receive(m);
        war.GotoTerritoryWorld();
        return until([this] { return war.world() == War::OnMap; });
    };
    using TerritoryRules::RoundSeconds;
    constexpr int moments = 20;  // seconds: more than it takes to enter
    ASSERT_TRUE(enterWith(2 * RoundSeconds - 1 + moments));
    EXPECT_EQ(war.round(), 1);
    war.Update(moments);
    EXPECT_EQ(war.round(), 2);
    EXPECT_NEAR(war.roundSeconds(), RoundSeconds - 1, moments);
    stand(OwnCamp);
    MSG_RESP_TERRITORY_UPDATE_LINEUP m{};
    receive(m);  // the line-up has lost its heroes
    EXPECT_EQ(war.deadHeroes(), (std::vector<uint8_t>{itsHero}));
    war.Update(RoundSeconds);
    EXPECT_EQ(war.round(), 3);
    EXPECT_TRUE(war.deadHeroes().empty());
}

TEST_F(TerritoryTest, of_two_waiting_battles_the_newer_one_is_shown) {
    hold(OnTheWay, 0, own);
    war.MyRequestTerritoryWatch(Elsewhere);
    video(1);  // for another fort than the player wants to watch
    frame(5);
    EXPECT_NE(game->GetState(), StateTerritoryWatch);
    war.MyRequestTerritoryWatch(OnTheWay);
    video(1, false);
    video(2);
    auto* watch = TerritoryBattleWatchFrame::Instance();
    ASSERT_TRUE(until([=] { return watch->IsShow(); }));
    EXPECT_EQ(game->GetState(), StateTerritoryWatch);
    EXPECT_EQ(war.GetTyCurBattleVideo()->number, 2);
    watch->ChangeStatus(TerritoryBattleWatchFrame::Fights);
    watch->FinishAttack();
    EXPECT_EQ(war.GetTyCurBattleVideo(), nullptr);
    EXPECT_EQ(watch->GetStatus(), TerritoryBattleWatchFrame::WaitsForNext);
    for (int i = 0; i < 4; ++i) war.LogWaitNextBattleTimeOver();
    EXPECT_TRUE(until([this] { return server.count(Requests::AskForWatchedFight) == 1; }));
    war.ReturnHomeFromTyBattle();
    frame(3);
    EXPECT_EQ(game->GetState(), StateMainCity);
    EXPECT_TRUE(map->IsShow());
}

TEST_F(TerritoryTest, no_battle_opens_over_another_screen) {
    hold(OnTheWay, 0, own);
    stand(OwnCamp);
    war.MyRequestTerritoryWatch(OnTheWay);
    tap(map, "RankCanvas");
    video(1);
    frame(5);
    EXPECT_TRUE(TerritoryRankFrame::Instance()->IsShow());
    tap(TerritoryRankFrame::Instance(), "CloseImg");
    video(2);
    ASSERT_TRUE(until([this] { return game->GetState() == StateTerritoryWatch; }));
    TerritoryBattleWatchFrame::Instance()->ChangeStatus(TerritoryBattleWatchFrame::Fights);
    TerritoryBattleWatchFrame::Instance()->FinishAttack();
    for (uint16_t next : {3, 4}) video(next, next == 4);
    EXPECT_EQ(war.GetTyCurBattleVideo()->number, 3) << "only at first one is passed over";
    war.ReturnHomeFromTyBattle();
    frame(3);

    war.MyRequestTerritoryWatch(OnTheWay);
    war.GotoTerritoryFormation();
    frame(3);
    video(3);
    frame(5);
    EXPECT_EQ(game->GetState(), StateTerritory);
    TerritoryFormationFrame::Instance()->Close();
}

TEST_F(TerritoryTest, no_battle_is_shown_after_the_player_has_gone_home) {
    hold(OnTheWay, 0, own);
    war.MyRequestTerritoryWatch(OnTheWay);
    video(0);  // there is no battle
    tap(map, "HomeCanvas");
    frame(3);
    war.Update(11);
    video(1);
    frame(5);
    EXPECT_EQ(game->GetState(), StateMainCity);
    EXPECT_FALSE(map->IsShow());
}

TEST_F(TerritoryTest, the_menu_of_a_fort_closes_when_its_owner_changes) {
    hold(OnTheWay, 0, own);
    frame(3);
    map->_fortClick(OnTheWay);
    frame(15);
    auto* ground = control<D_ScrollView>(map, "MapCanvas")->content();
    const D_Control* menu = ground->Find("CanvasOperate");
    EXPECT_TRUE(menu->IsVisibleEx());
    const auto middle = [](const D_Control* control) {
        const engine::Size size = control->getContentSize();
        return control->toWorld({size.width / 2, size.height / 2}).x;
    };
    EXPECT_NEAR(middle(menu), middle(ground->Find("CanvasFort.5_Fort")), 1);  // the menu surrounds the fort
    EXPECT_TRUE(isHidden(map, "HomeCanvas"));
    hold(Elsewhere, 0);
    frame(15);
    EXPECT_TRUE(menu->IsVisibleEx());
    hold(OnTheWay, own);
    frame(15);
    EXPECT_FALSE(menu->isVisible());
    EXPECT_TRUE(isShown(map, "HomeCanvas"));
}

TEST_F(TerritoryTest, the_menu_of_each_fort_is_completely_on_the_screen) {
    const D_Control* menu = control<D_ScrollView>(map, "MapCanvas")->content()->Find("CanvasOperate");
    const engine::Size window = engine::Director::winSize(), size = menu->getContentSize();
    for (const T_Ty_FortData& fort : war.map().forts) {
        SCOPED_TRACE(int(fort.id));
        if (fort.type == T_Ty_FortData::Camp) continue;
        hold(fort.id, 0, own);
        frame(3);
        map->_fortClick(fort.id);
        frame(15);
        ASSERT_TRUE(menu->IsVisibleEx());
        const engine::Point low = menu->toWorld({0, 0}), high = menu->toWorld({size.width, size.height});
        EXPECT_TRUE(low.x > -1 && low.y > -1 && high.x < window.width + 1 && high.y < window.height + 1);
    }
}

TEST_F(TerritoryTest, the_ranking_shows_how_many_forts_each_guild_holds) {
    auto* ranks = TerritoryRankFrame::Instance();
    ranks->Show(nullptr);
    auto* clubs = control<D_ListBox>(ranks, "CanvasRankBattle.ConsortiaListBox");
    ASSERT_TRUE(until([=] { return clubs->Count() > 0; }));
    int held = 0, told = 0;
    for (const T_Ty_FortData& fort : war.map().forts)
        held += fort.type != T_Ty_FortData::Camp && war.GetTerritoryFort(fort.id)->holder;
    for (int i = 0; i < clubs->Count(); ++i)
        told += std::stoi(clubs->Data(i)->Find<D_Label>("ItemCanvas.LabelForts")->GetText());
    EXPECT_GT(held, 0);
    EXPECT_EQ(told, held);
}

TEST_F(TerritoryTest, heroes_placed_on_the_map_are_saved_in_the_lineup) {
    war.GotoTerritoryFormation();
    auto* formation = TerritoryFormationFrame::Instance();
    ASSERT_TRUE(until([=] { return formation->IsShow(); }));
    frame(3);
    auto* heroes = control<D_ListBox>(formation, "CanvasHero.ListBoxHero");
    ASSERT_GE(heroes->Count(), 2);
    tap(heroes->Data(0)->Find("HeroCanvs"));
    // At first the map shows the player's own cells.
    const auto* ground = SceneManager::GetInstance()->FindScene<ArenaScene>(SceneKind::Territory);
    const INode* square = ground->GetCellTypeInfoByCamp(MapSide::Left, 4)->marker;
    const engine::Point at = square->getParent()->toWorld(square->getPosition());
    tap(at);
    tap(formation, "CloseImg");
    ASSERT_TRUE(until([this] { return war.GetTerritoryLineup(0); }));
    EXPECT_EQ(war.GetTerritoryLineup(0)->heroes[0].cell, 4);
    EXPECT_EQ(war.GetLineupStatus(0), War::Stands);
    EXPECT_TRUE(map->IsShow());

    // Dead heroes are listed last.
    const int first = war.GetTerritoryLineup(0)->heroes[0].hero;
    MSG_RESP_TERRITORY_UPDATE_LINEUP fallen{};
    receive(fallen);
    war.GotoTerritoryFormation();
    ASSERT_TRUE(until([=] { return formation->IsShow(); }));
    EXPECT_EQ(heroes->Data(heroes->Count() - 1)->Find("HeroCanvs")->getTag(), first);
    // The screen can still be closed after another game state has begun.
    game->SetGameState(StateMainCity);
    formation->Close();
    EXPECT_FALSE(formation->IsShow());
}

TEST_F(TerritoryTest, a_guild_can_enrol_only_once) {
    MSG_RESP_TERRITORY_TIME time{};
    time.userId = player->GetUserId();
    time.seconds = 600;
    time.phase = War::Enrols;
    receive(time);
    for (const bool enrolled : {false, true}) {
        SCOPED_TRACE(enrolled);
        if (enrolled) receive(MSG_RESP_TERRITORY_ENROLL{});
        Screens::show("ConsortiaActivityFrame", {.tab = GuildActivityTerritory});
        auto* button = Screens::get("ConsortiaActivityFrame")->get("DetailCanvas.Button_1");
        EXPECT_EQ(button->isVisible(), !enrolled);
        if (!enrolled) {
            BaseFrame* hours = Screens::get("TerritoryEnrollFrame");
            hours->Show();
            tap(hours, "CheckCanvs_2");
            tap(hours, "OKCanvs");
            ASSERT_TRUE(until([this] { return server.count(Requests::EnrolForWar) == 1; }));
            EXPECT_EQ(server.last<MSG_REQUEST_TERRITORY_ENROLL>().slot, 2);
        }
        Screens::close("ConsortiaActivityFrame", false);
    }
}

TEST_F(TerritoryTest, the_end_of_the_war_shows_the_ranking_and_the_reward) {
    MSG_RESP_TERRITORY_RESULT m{};
    m.userId = player->GetUserId();
    m.count = 3;
    for (uint32_t i = 0; i < 3; ++i)
        m.guilds[i] = {.guildId = i + 1,
                       .name = "Club",
                       .battlePower = 10,
                       .forts = i ? 50u : 20u,
                       .score = 30,
                       .banner = 1};
    receive(m);
    std::vector<int> ranks;
    for (const War::Ranked& row : War::SortBattleRank({war.result().guilds, 3})) ranks.push_back(row.rank);
    EXPECT_EQ(ranks, (std::vector<int>{0, 0, 2}));
    // A player who has joined his guild later sees why he gets no reward.
    MSG_RESP_TERRITORY_TIME time{};
    time.userId = player->GetUserId();
    time.seconds = 600;
    for (auto [trunks, said] : {std::pair(0, "You came after this war"), {3, "3 Hero's Trunks"}}) {
        time.reward = uint16_t(trunks);
        receive(time);
        EXPECT_THAT(textOf(TerritoryResultFrame::Instance(), "CanvasResult.PayLabel"),
                    testing::StartsWith(said));
    }
    EXPECT_EQ(textOf(TerritoryResultFrame::Instance(), "CanvasResult.CanvasItem1.LabelPoints"), "30 points");
    // The result counts as a window, so that no guide opens over it.
    EXPECT_TRUE(Screens::isWindowOpen());
    // The reward can be taken on this screen.
    EXPECT_TRUE(isShown(TerritoryResultFrame::Instance(), "CanvasResult.BtnTake"));
    receive(MSG_RESP_TERRITORY_REWARD{});
    EXPECT_TRUE(isHidden(TerritoryResultFrame::Instance(), "CanvasResult.BtnTake"));
    GetRewardFrame::Instance()->Close();
    tap(TerritoryResultFrame::Instance(), "CanvasResult.BtnExit");
    frame(3);
    EXPECT_FALSE(map->IsShow());

    // If the war ends while the map is loading, the loading screen closes.
    war.GotoTerritoryWorld();
    EXPECT_EQ(war.world(), War::Loading);
    receive(m);
    EXPECT_TRUE(until([] { return !InterludeFrame::Instance()->IsShow(); }));
}

}  // namespace
