// The map of the war for territory: paths between forts, the menu of a fort, and line-ups that march on by
// themselves.
#include "tests/UI/TerritoryTest.h"

#include <algorithm>
#include <vector>

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Friends/Friends.h"
#include "Classes/Logic/Player/Entrances.h"
#include "Classes/Logic/scene/ArenaScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/NetClient.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/TeamRooms/InviteFriendFrame.h"
#include "Classes/UI/Territory/TerritoryFormationFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_ScrollView.h"
#include "engine/scene/Director.h"

namespace {

using Path = std::vector<uint8_t>;  // ids of forts

//   1 - 2
//   |   |
//   3 - 4   5
Stronghold square() {
    Stronghold map;
    for (uint8_t id : {1, 2, 3, 4, 5}) map.forts.push_back({.id = id});
    for (auto [from, to] : {std::pair(1, 2), {1, 3}, {2, 4}, {3, 4}})
        map.lines.push_back({.from = uint8_t(from), .to = uint8_t(to)});
    return map;
}

TEST(TerritoryWayTest, of_equally_short_paths_the_one_over_forts_listed_first_is_taken) {
    constexpr int unknown = 9;
    ccwalk::GraphRegion graph;
    Stronghold map = square();
    graph.InitRegionInfo(map);
    const auto path = [&](int from, int to) {
        graph.StartSearch(from, to);
        return graph.GetPathList();
    };
    EXPECT_EQ(path(1, 4), (Path{1, 2, 4}));
    EXPECT_EQ(path(2, 2), (Path{2}));
    EXPECT_TRUE(path(1, 5).empty());
    EXPECT_TRUE(path(1, unknown).empty());
    std::swap(map.forts[1], map.forts[2]);  // fort 3 is listed before fort 2 now
    graph.InitRegionInfo(map);
    EXPECT_EQ(path(1, 4), (Path{1, 3, 4}));
    graph.BlockFort(3);
    EXPECT_EQ(path(1, 4), (Path{1, 2, 4}));
    graph.BlockLine(1, 2);
    EXPECT_TRUE(path(1, 4).empty());
    graph.DredgeFort(3);
    EXPECT_EQ(path(1, 4), (Path{1, 3, 4}));
}

// --- Line-ups

struct TerritoryLineupTest : TerritoryTest {
    // Returns how many marching orders were sent, and the target of the last one.
    std::pair<int, int> ordered() {
        frame(3);
        return {server.count(Requests::March), server.last<MSG_REQUEST_TERRITORY_MOVE>().fort};
    }
    static constexpr int First = 0;  // index of the first line-up
};

TEST_F(TerritoryLineupTest, one_tap_sends_a_lineup_over_several_forts) {
    for (uint8_t fort : {OwnCamp, OnTheWay, BeforeCastle}) hold(fort, own);
    arrive(OwnCamp);
    map->_fortClick(Castle);  // it has no owner
    Path path;
    EXPECT_EQ(map->_reconfirmOperatorTeamStatus(First, path), TerritoryFrame::NoError);
    EXPECT_EQ(path, (Path{OwnCamp, OnTheWay, BeforeCastle, Castle}));
    war.SetReservePath(First, path);
    war.MyRequestTerritoryMove(First, OnTheWay);
    receive(MSG_RESP_TERRITORY_MOVE{.fort = OnTheWay});
    EXPECT_TRUE(war.IsTerritoryLineupMoving(First));
    EXPECT_EQ(war.GetReservePath(First), (Path{OnTheWay, BeforeCastle, Castle}));
    arrive(OnTheWay);  // the line-up marches on by itself
    map->_fortClick(BehindCastle);
    EXPECT_EQ(map->_reconfirmOperatorTeamStatus(First, path), TerritoryFrame::NoWay);
    EXPECT_EQ(ordered(), std::pair(2, int(BeforeCastle)));

    // A line-up that only passes a fort of its guild marches on even during a battle there. Otherwise it
    // stays to defend the fort.
    hold(BeforeCastle, own, Others);
    for (const Purpose purpose : {PassesThrough, Stays}) {
        war.SetReservePath(First, {BeforeCastle, Castle});
        arrive(BeforeCastle, purpose);
        EXPECT_EQ(war.GetReservePath(First).empty(), purpose == Stays);
        EXPECT_EQ(ordered(), std::pair(3, int(Castle)));
    }
}

TEST_F(TerritoryLineupTest, a_refused_lineup_keeps_its_path_if_it_can_march_on_later) {
    constexpr uint8_t notNow = 1, isOld = MSG_RESP_TERRITORY_MOVE::Outdated;
    for (uint8_t refusal : {notNow, isOld}) {
        war.SetReservePath(First, {BeforeCastle, Castle});
        receive(MSG_RESP_TERRITORY_MOVE{.result = refusal, .fort = Castle});
        EXPECT_EQ(war.GetReservePath(First).empty(), refusal == isOld);
    }
}

TEST_F(TerritoryLineupTest, a_lineup_that_arrives_during_another_battle_causes_a_message) {
    MsgInfoFrame* messages = MsgInfoFrame::Instance();
    // Lets the line-up arrive at a fort. Returns whether the player is told that others fight there.
    const auto isTold = [&](uint8_t fort) {
        messages->ShowMsg("Hm.");
        arrive(fort);
        frame(2);
        return textOf(messages, "MsgInfoCanvas2.Label") == GetTextInfo(War::TextOthersFight);
    };
    for (uint8_t fort : {OwnCamp, OnTheWay}) hold(fort, own);
    EXPECT_FALSE(isTold(OnTheWay));
    // First the line-up arrives at a fort where other guilds fight, then at the fort before it on its path.
    hold(BeforeCastle, Others, Third);
    EXPECT_TRUE(isTold(BeforeCastle));
    war.SetReservePath(First, {OnTheWay, BeforeCastle});
    EXPECT_TRUE(isTold(OnTheWay));
    EXPECT_TRUE(war.GetReservePath(First).empty());
}

TEST_F(TerritoryLineupTest, dead_heroes_return_in_the_next_round) {
    using TerritoryRules::RoundSeconds;
    constexpr int moments = 20;  // seconds: more than it takes to enter
    war.Clear();
    sendPhase(War::Fights, 2 * RoundSeconds - 1 + moments);
    war.GotoTerritoryWorld();
    ASSERT_TRUE(until([this] { return war.mapState() == War::OnMap; }));
    EXPECT_EQ(war.round(), 1);
    war.Update(moments);
    EXPECT_EQ(war.round(), 2);
    EXPECT_NEAR(war.roundSecondsLeft(), RoundSeconds - 1, moments);
    arrive(OwnCamp);
    loseHeroes();
    EXPECT_EQ(war.deadHeroes(), (std::vector<uint8_t>{ItsHero}));
    war.Update(RoundSeconds);
    EXPECT_EQ(war.round(), 3);
    EXPECT_TRUE(war.deadHeroes().empty());
}

struct TerritoryFormationTest : TerritoryLineupTest {
    TerritoryFormationTest() {
        war.GotoTerritoryFormation();
        until([this] { return formation->IsShow(); });
        frame(3);
        heroes = control<D_ListBox>(formation, "CanvasHero.ListBoxHero");
    }
    // Taps on one of the player's own squares, which the map shows at first.
    void tapSquare(int id) {
        const auto* ground = SceneManager::GetInstance()->FindScene<ArenaScene>(SceneKind::Territory);
        const INode* square = ground->GetCellTypeInfoByCamp(MapSide::Left, id)->marker;
        tap(square->getParent()->toWorld(square->getPosition()));
    }
    void place(int hero, int square) {
        tap(heroes->Data(hero)->Find("HeroCanvs"));
        tapSquare(square);
    }
    // Opens another line-up, which sends the changes of the first one, and then the first one again.
    void lookAtAnother() {
        for (const char* lineup : {"TeamSetCanvas.CanvasTeam1", "TeamSetCanvas.CanvasTeam"})
            tap(formation, lineup);
    }

    TerritoryFormationFrame* formation = TerritoryFormationFrame::Instance();
    D_ListBox* heroes = nullptr;
};

TEST_F(TerritoryFormationTest, a_changed_lineup_stays_shown_until_its_own_answer_arrives) {
    constexpr int firstSquare = 4, secondSquare = 5;
    const auto isPlaced = [this](int square) {
        tapSquare(square);  // selects the hero who is there
        return isShown(formation, "CanvasClear");
    };
    std::vector<std::string> answers;  // of the server, which haven't arrived yet
    server.replaceMessage = [&](const std::string& message) {
        const Message m({reinterpret_cast<const uint8_t*>(message.data()), message.size()});
        if (m.id() != numberOf<MSG_RESP_TERRITORY_SET_LINEUP>) return std::vector{message};
        answers.push_back(message);
        return std::vector<std::string>();
    };
    place(0, firstSquare);
    lookAtAnother();
    EXPECT_TRUE(isPlaced(firstSquare));
    place(1, secondSquare);
    lookAtAnother();
    frame(3);
    server.replaceMessage = nullptr;
    ASSERT_EQ(answers.size(), 2u);
    server.send(answers.front());
    ASSERT_TRUE(until([this] { return war.GetTerritoryLineup(First); }));
    lookAtAnother();
    EXPECT_TRUE(isPlaced(secondSquare));  // the answer to the first change doesn't undo the second

    // The second answer is lost with the connection, so the game sends the change again.
    server.hangUp();
    ASSERT_TRUE(until([] { return g_GameSrvConnetState == LinkLost; }));
    ASSERT_TRUE(until([] { return g_GameSrvConnetState == LinkUp; }));
    lookAtAnother();
    EXPECT_TRUE(until([this] { return war.GetTerritoryLineup(First)->count == 2; }));
}

TEST_F(TerritoryFormationTest, heroes_placed_on_the_map_are_saved_in_the_lineup) {
    constexpr int chosenSquare = 4;
    ASSERT_GE(heroes->Count(), 2);
    place(0, chosenSquare);
    tap(formation, "CloseImg");
    ASSERT_TRUE(until([this] { return war.GetTerritoryLineup(First); }));
    EXPECT_EQ(war.GetTerritoryLineup(First)->heroes[0].cell, chosenSquare);
    EXPECT_EQ(war.GetLineupStatus(First), War::Stands);
    EXPECT_TRUE(map->IsShow());

    // Dead heroes are listed last.
    const int dead = war.GetTerritoryLineup(First)->heroes[0].hero;
    loseHeroes();
    war.GotoTerritoryFormation();
    ASSERT_TRUE(until([this] { return formation->IsShow(); }));
    EXPECT_EQ(heroes->Data(heroes->Count() - 1)->Find("HeroCanvs")->getTag(), dead);
    // The screen can still be closed after another game state has begun.
    game->SetGameState(StateMainCity);
    formation->Close();
    EXPECT_FALSE(formation->IsShow());
}

// --- The map

TEST_F(TerritoryTest, the_menu_of_a_fort_closes_when_its_owner_changes) {
    hold(OnTheWay, Nobody, own);
    frame(3);
    map->_fortClick(OnTheWay);
    frame(MenuMoves);
    auto* ground = control<D_ScrollView>(map, "MapCanvas")->content();
    const D_Control* menu = ground->Find("CanvasOperate");
    EXPECT_TRUE(menu->IsVisibleEx());
    const auto middle = [](const D_Control* control) {
        const engine::Size size = control->getContentSize();
        return control->toWorld({size.width / 2, size.height / 2}).x;
    };
    EXPECT_NEAR(middle(menu), middle(ground->Find("CanvasFort.5_Fort")), 1);  // the menu surrounds the fort
    EXPECT_TRUE(isHidden(map, "HomeCanvas"));
    hold(Elsewhere, Nobody);
    frame(MenuMoves);
    EXPECT_TRUE(menu->IsVisibleEx());
    hold(OnTheWay, own);
    frame(MenuMoves);
    EXPECT_FALSE(menu->isVisible());
    EXPECT_TRUE(isShown(map, "HomeCanvas"));
}

TEST_F(TerritoryTest, the_menu_of_each_fort_is_completely_on_the_screen) {
    const D_Control* menu = control<D_ScrollView>(map, "MapCanvas")->content()->Find("CanvasOperate");
    const engine::Size window = engine::Director::winSize(), size = menu->getContentSize();
    for (const T_Ty_FortData& fort : war.map().forts) {
        SCOPED_TRACE(int(fort.id));
        if (fort.type == T_Ty_FortData::Camp) continue;
        hold(fort.id, Nobody, own);
        frame(3);
        map->_fortClick(fort.id);
        frame(MenuMoves);
        ASSERT_TRUE(menu->IsVisibleEx());
        const engine::Point low = menu->toWorld({0, 0}), high = menu->toWorld({size.width, size.height});
        EXPECT_TRUE(low.x > -1 && low.y > -1 && high.x < window.width + 1 && high.y < window.height + 1);
    }
}

TEST_F(TerritoryTest, the_map_closes_when_a_practice_battle_begins) {
    constexpr bool revive = false;
    playerFriends->PlayerFriend(sample::FirstSimulated + 2, EntranceFriends, revive);
    ASSERT_TRUE(until([this] { return game->GetState() == StateFriendBattle; }));
    EXPECT_FALSE(map->IsShow());
}

TEST_F(TerritoryTest, friends_can_be_invited_again_after_leaving_the_war) {
    const auto& friends = playerFriends->list();
    const auto online =
        std::ranges::find_if(friends, [](const auto& user) { return playerFriends->IsOnline(user.userId); });
    ASSERT_NE(online, friends.end());
    auto* invitations = InviteFriendFrame::Instance();
    invitations->Show();
    const auto isInvited = [&] {
        constexpr int invited = -2;  // tag of the button for a friend who is already invited
        auto* list = control<D_ListBox>(invitations, "CanvsFriend.ListBoxFriend");
        for (int i = 0; i < list->Count(); ++i)
            if (list->Data(i)->Find("ItemCanvs.InviteCanvs")->getTag() == invited) return true;
        return false;
    };
    invitations->SetUserInvite(online->userId, true);
    ASSERT_TRUE(isInvited());
    tap(map, "HomeCanvas");
    EXPECT_FALSE(invitations->IsShow());
    ASSERT_TRUE(until([this] { return game->GetState() == StateMainCity; }));
    invitations->Show();
    EXPECT_FALSE(isInvited());
    invitations->Close();
}

}  // namespace
