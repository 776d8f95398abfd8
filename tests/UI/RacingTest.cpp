// The Contest Green: the list of rivals, races from the line-up to the result, and the player's own defence.
#include <limits>

#include "Classes/Battle/BattleNodes.h"
#include "Classes/Battle/kernel/SceneArenaProcessor.h"
#include "Classes/Battle/video/GameBattlePlayer.h"
#include "Classes/Battle/video/VideoFileManager.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Racing/Racing.h"
#include "Classes/Logic/scene/ArenaScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/NetCenter/PartnerMessages.h"
#include "Classes/Net/NetCenter/PetsMessages.h"
#include "Classes/Net/NetCenter/SoulArmsMessages.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/EventHelpFrame.h"
#include "Classes/UI/Common/TipFrames.h"
#include "Classes/UI/Partner/SocialFrame.h"
#include "Classes/UI/Racing/ArenaFrame.h"
#include "Classes/UI/Racing/RacingFrame.h"
#include "Classes/UI/Racing/RacingSetting.h"
#include "Classes/UI/Ranks/RankFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"
#include "engine/files/Files.h"
#include "server/Heroes.h"
#include "server/RaceCheck.h"
#include "server/RacingLadder.h"
#include "tests/support/GameTest.h"

namespace {

struct RacingTest : GameTest {
    RacingTest() {
        constexpr uint16_t lastAwakening = 7;  // difference between the ids of the hero's first and last kind
        server.account().get<sample::Heroes>().find(awakened)->kind = FennRushlight + lastAwakening;
        enterMainCity();
        for (const auto& [id, hero] : player->GetHeroList())
            if (hero->GetHeroInfo() && !hero->GetHeroInfo()->UnFight) heroes.push_back(int32_t(id));
        LocalData_Racing& saved = UserLocalData::Instance()->GetRacingHeroInfo();
        saved.first = saved.second = heroes;
        clientConfig().videoPush = clientConfig().videoPull = serverAddress + "/video";
    }
    void open() {
        Screens::show("RacingFrame");
        ASSERT_TRUE(until([this] { return screen->IsShow(); }));
        frame(3);
    }
    ArenaScene* green() { return SceneManager::GetInstance()->FindScene<ArenaScene>(SceneKind::Arena); }
    D_ListBox* rivals() { return control<D_ListBox>(screen, "CanvasMain.CanvasEnemy.ListBoxEnemy"); }
    // Chooses the rival in this row of the list, and challenges him.
    void challenge(int row = 0) {
        constexpr int pause = 30;  // frames, so that it isn't a double tap
        for (int i = 0; i < 2; ++i, frame(pause)) tap(rivals()->Data(row)->Find("CanvasItem"));
        expectLineup();
    }
    void expectLineup() {
        ASSERT_TRUE(until([this] { return game->GetState() == StateArena; }));
        frame(2);
        EXPECT_EQ(arena->status(), ArenaFrame::AttackIsPlaced);
    }
    // Returns the middle of the square's first cell on the map.
    engine::Point cornerOf(const CellTypeInfo& square) {
        return green()->GetMapLayer()->grid().GetMapPositionByCell(MainArea, square.x, square.y,
                                                                   CellPoint::Centre);
    }
    // Taps the hero in this row of the bar, and places him on the square with this number.
    void place(E_Game_Camp_State camp, int row, int number = 1) {
        tap(control<D_ListBox>(arena, "CanvasHero.ListBoxHero")->Data(row)->Find("CanvasItem"));
        const CellTypeInfo* square = ArenaFrame::squareOf(camp, number);
        ASSERT_TRUE(square);
        arena->SendHero(cornerOf(*square), square);
    }
    // Begins the race with the placed heroes.
    void startRace() {
        tap(arena, "CanvasTop.CanvasStart");
        ASSERT_TRUE(until([this] { return arena->status() == ArenaFrame::Fights; }));
    }
    void awaitResult() {
        ASSERT_TRUE(until([this] { return arena->status() == ArenaFrame::Over; }));
    }
    void leaveResult() {
        tap(arena, "CanvasWinFlag.CanvasReportExit");
        ASSERT_TRUE(until([this] { return screen->IsShow(); }));
    }
    // Returns a sign for each hero in the lists beside the result: x if he has died, - if he lives.
    std::string fallen() {
        std::string all;
        for (const char* side : {"CanvasWinFlag.CanvasLeft", "CanvasWinFlag.CanvasRight"}) {
            auto* list = control<D_ListBox>(arena, side + std::string(".ListBoxBattle"));
            for (int i = 0; i < list->Count(); ++i)
                for (const char* dizzy : {"Fallen_1.ImgDead", "Fallen_2.ImgDead"})
                    all += list->Data(i)->Find(dizzy)->IsVisibleEx() ? 'x' : '-';
            all += ' ';
        }
        return all;
    }

    static constexpr uint8_t awakened = 2;  // the id of an awakened hero, who can wear an heirloom
    RacingFrame* screen = RacingFrame::Instance();
    ArenaFrame* arena = ArenaFrame::Instance();
    HeroIds heroes;
};

// Closes the Contest Green each day between these minutes, as long as the object exists.
struct Closed {
    Closed(int from, int to) { times.StartingTime = from, times.EndTime = to; }
    ~Closed() { times = before; }

    RacingConfig& times = const_cast<RacingConfig&>(arenaTables().GetRacingConfig());
    const RacingConfig before = times;
};

TEST_F(RacingTest, a_double_tap_only_chooses_a_rival_and_the_next_tap_challenges_him) {
    open();
    ASSERT_EQ(rivals()->Count(), 5);
    doubleTap(rivals()->Data(0)->Find("CanvasItem"));
    frame(30);
    EXPECT_EQ(game->GetState(), StateMainCity);
    tap(rivals()->Data(0)->Find("CanvasItem"));
    expectLineup();
}

TEST_F(RacingTest, a_touch_beside_a_square_counts_for_it) {
    open();
    challenge();
    const CellTypeInfo* square = ArenaFrame::squareOf(CampAttacker, 1);
    ASSERT_TRUE(square);
    const MapGrid& grid = green()->GetMapLayer()->grid();
    int x = int(cornerOf(*square).x);
    const int y = int(cornerOf(*square).y);
    while (square->holds(grid.GetCellPosition(x, y))) --x;
    EXPECT_EQ(green()->GetCellTypeInfo(x, y), square);
}

TEST_F(RacingTest, a_race_runs_to_its_result_and_can_be_watched_again) {
    open();
    challenge();
    place(CampAttacker, 0);
    startRace();
    awaitResult();
    const D_Control* report = arena->get("CanvasWinFlag");
    EXPECT_LT(report->getPositionY(), 0);  // the winners cheer first
    seconds(2);
    EXPECT_EQ(report->getPositionY(), 0);
    EXPECT_TRUE(until([this] { return server.count(Requests::FinishRace) == 1; }));
    const std::string inTheRace = fallen();
    EXPECT_TRUE(inTheRace.find('x') != std::string::npos);
    leaveResult();
    EXPECT_EQ(server.count(Requests::StartRace), 1);
    EXPECT_EQ(playerRacing->info.reportCount, 1);

    // The video was uploaded, and is loaded again for the replay.
    ASSERT_TRUE(until([this] { return std::ranges::count(server.urls, "/video?g_id=7") == 1; }));
    tap(screen, "CanvasMain.CanvsTop.Tab_2");
    auto* reports = control<D_ListBox>(screen, "CanvasMain.CanvsTop.TabCanvas_2.ListBoxReport");
    tap(reports->Data(0)->Find("CanvasItem.ImgPlay"));
    ASSERT_TRUE(until([this] { return game->GetState() == StateArenaReplay; }));
    EXPECT_TRUE(isShown(arena, "CanvasTop.CanvasTime"));
    awaitResult();
    EXPECT_EQ(fallen(), inTheRace);
    leaveResult();
    EXPECT_EQ(server.count(Requests::FinishRace), 1);
}

TEST_F(RacingTest, after_the_replay_of_an_attack_on_the_player_the_winners_cheer) {
    open();
    challenge();
    place(CampAttacker, 0);
    startRace();
    awaitResult();
    leaveResult();
    ASSERT_TRUE(until([this] { return std::ranges::count(server.urls, "/video?g_id=7") == 1; }));
    frame(30);
    MSG_RESP_NEW_RACING_INFO info = playerRacing->info;
    info.reports[0].attacked = false;
    receive(info);
    tap(screen, "CanvasMain.CanvsTop.Tab_2");
    auto* reports = control<D_ListBox>(screen, "CanvasMain.CanvsTop.TabCanvas_2.ListBoxReport");
    tap(reports->Data(0)->Find("CanvasItem.ImgPlay"));
    const E_Game_Camp_State winner = info.reports[0].attackerWon ? CampAttacker : CampDefender;
    std::vector<const INode*> winners;
    const auto& units = GameBattlePlayer::Instance()->units();
    ASSERT_TRUE(until([&] {
        if (!units.empty()) winners.clear();
        for (const auto& [id, unit] : units)
            if (unit->camp == winner && unit->is(UnitType::Hero) && unit->hp > 0)
                winners.push_back(BattleNodes::of(*unit));
        return arena->status() == ArenaFrame::Over;
    }));
    ASSERT_FALSE(winners.empty());
    for (const INode* hero : winners) EXPECT_EQ(ActionPlayer::GetActionType(hero), ActionCheer);
}

TEST_F(RacingTest, heroes_on_the_same_square_are_drawn_apart_before_the_race_and_do_not_jump_when_it_begins) {
    open();
    challenge();
    std::vector<const INode*> placed;
    for (int row : {0, 1, 2}) place(CampAttacker, row);
    green()->GetMapLayer()->ForeachNode([&](const INode* node) {
        const auto* object = static_cast<const GameObject*>(node->GetData());
        if (object && object->GetType() == ObjectHero) placed.push_back(node);
    });
    ASSERT_EQ(placed.size(), 3);
    frame(60);
    constexpr float apart = 100, step = 30;  // map units
    EXPECT_GT((placed[0]->drawnAt() - placed[1]->drawnAt()).length(), apart);
    std::vector<engine::Point> before;
    for (const INode* hero : placed) before.push_back(hero->drawnAt());
    const float size = placed[0]->getScale();
    tap(arena, "CanvasTop.CanvasStart");
    while (arena->status() != ArenaFrame::Fights) frame(1);
    frame(1);
    for (size_t i = 0; i < placed.size(); ++i) EXPECT_LT((placed[i]->drawnAt() - before[i]).length(), step);
    EXPECT_EQ(placed[0]->getScale(), size);
}

// The servers simulate a won race again to check its result.
TEST_F(RacingTest, game_and_server_compute_the_same_race) {
    server.failing["/video"] = 500;  // the upload fails, so that the video stays on the device
    constexpr uint16_t family = FennRushlight, pet = 40'001, heirloom = 1;
    RequestPetPossessionHero(pet, awakened);
    RequestEquipSoulArms(family, heirloom);
    RequestProtectorActivate(1);
    ASSERT_TRUE(until([this] { return player->GetHeroById(awakened)->GetSoulArmsId(); }));
    const auto withoutHead = [](const std::string& packed) {
        std::string unpacked;
        EXPECT_TRUE(VideoFileManager::unpackVideo(packed, unpacked));
        return unpacked.erase(0, sizeof(video::Head));
    };
    // The first opponent is another player, placed right above the test's player in the ranking: her heroes
    // have more skills than those of simulated players.
    auto& places = sample::ladder(server.account().world).places;
    places.insert(places.begin() + sample::placeOf(server.account()) - 1, sample::Climber);
    int victories = 0;
    for (int race = 0; race < 4; ++race) {
        open();
        const auto& offered = playerRacing->info.enemies;
        int row = race;
        if (race == 0) {
            const auto* climber = std::ranges::find(offered, sample::Climber, &NewRacingEnemyInfo::userId);
            ASSERT_NE(climber, std::end(offered));
            EXPECT_TRUE(playerRacing->GetRacingEnemyPetInfo(sample::Climber));
            row = int(climber - offered);
        }
        challenge(row);
        // The first race has one of the weaker heroes, the last one the four best. The heroes share three
        // squares.
        const int strongest = 6 - 2 * race, squares = 3;
        for (int i = 0; i <= race; ++i) place(CampAttacker, strongest + i, i % squares);
        startRace();
        awaitResult();
        ASSERT_TRUE(until([&] { return server.count(Requests::FinishRace) == race + 1; }));
        const bool won = server.last<MSG_REQUEST_NEW_RACING_BATTLE_END>().result == RacingWon;
        if (won) ++victories;
        const auto number = uint32_t(playerRacing->battle.report);
        const auto recorded =
            engine::readFile(engine::writablePath() + "UP/" + std::to_string(number) + ".gz");
        ASSERT_TRUE(recorded);
        const auto again = sample::runAgain(server.account(), playerRacing->battle.enemy);
        EXPECT_EQ(again.attackerWon, won) << number;
        EXPECT_TRUE(withoutHead(again.video) == withoutHead(*recorded)) << number;
        leaveResult();
    }
    EXPECT_GT(victories, 0);
}

TEST_F(RacingTest, a_race_costs_one_attempt_even_if_its_answer_is_late) {
    open();
    const int tries = player->racingNum;
    challenge();
    place(CampAttacker, 0);
    auto& link = server.links[player->GetUserId()];
    link.pausedUntil = std::numeric_limits<double>::max();
    for (int asked = 0; asked < 2; ++asked) {
        tap(arena, "CanvasTop.CanvasStart");
        frame(10);
        constexpr float untilLocksOpen = 16;  // seconds
        RequestLock::advance(untilLocksOpen);
    }
    link.pausedUntil = 0;
    ASSERT_TRUE(until(
        [this] { return server.count(Requests::StartRace) == 2 && arena->status() == ArenaFrame::Fights; }));
    frame(30);
    EXPECT_EQ(player->racingNum, tries - 1);
}

TEST_F(RacingTest, a_tap_on_the_reward_names_it) {
    open();
    tap(screen, "CanvasMain.CanvasRight.CanvasItem1.Img");
    EXPECT_EQ(textOf(ResTipInfoPopFrame::Instance(), "CanvasInfo.NameLabel"), "Ribbons");
}

TEST_F(RacingTest, the_map_follows_the_race_until_the_player_looks_elsewhere) {
    open();
    challenge();
    place(CampAttacker, 0);
    startRace();
    const auto& racers = SceneArenaProcessor::Instance()->policy.side(CampAttacker).heroes;
    NormalMap* map = green()->GetMapLayer();
    const engine::Rect start = map->GetViewRect();
    ASSERT_TRUE(until([&] { return !racers.empty() && float(racers[0]->x) > start.maxX(); }));
    frame(90);
    ASSERT_FALSE(racers.empty());
    EXPECT_TRUE(map->GetViewRect().contains({float(racers[0]->x), float(racers[0]->y)}));
    ASSERT_TRUE(until([&] {  // until the camera doesn't move
        const engine::Point at = map->GetViewRect().origin;
        frame(35);
        return map->GetViewRect().origin == at;
    }));
    constexpr float atOnce = 0;
    map->CameraMoveTo(0, 0, atOnce);
    const engine::Point looksAt = map->GetViewRect().origin;
    frame(90);
    EXPECT_EQ(map->GetViewRect().origin, looksAt);
}

TEST_F(RacingTest, the_rivals_of_the_guide_disappear_when_it_ends) {
    StepManager* guides = StepManager::Instance();
    // The player is a beginner, and has seen all other guides.
    UserLocalData::Instance()->GetRacingHeroInfo() = {};
    playerRacing->defence = {};
    player->SetBattlePower(9'000);
    guides->SetGuide(INT64_MAX & ~guideBit(Guide::Racing), 0);
    ASSERT_TRUE(guides->CheckGuideByFormShow(Guide::Racing));
    open();
    EXPECT_EQ(playerRacing->info.enemies[0].rank, NewRacingEnemyInfo::Practice);
    guides->Pause();
    EXPECT_TRUE(until([] { return playerRacing->info.enemies[0].rank > 0; }));
    guides->ResetAll();
}

TEST_F(RacingTest, a_double_tap_pays_only_once_for_new_rivals) {
    open();
    playerRacing->info.freeRefreshes = 0;
    const auto asked = server.count(Requests::AskForRaces);
    for (int tap = 0; tap < 2; ++tap) screen->RefreshEnemy();
    frame(90);
    EXPECT_EQ(server.count(Requests::AskForRaces), asked + 1);
}

TEST_F(RacingTest, the_window_stays_open_while_other_rivals_are_looked_for) {
    open();
    const auto asked = server.count(Requests::AskForRaces);
    server.links[player->GetUserId()].delay = 2'000;  // milliseconds
    tap(screen, "CanvasMain.RefreshCanvs");
    ASSERT_FALSE(screen->IsShow());
    tap(AlertFrame::Instance(), "CanvasMain.SubMitCanvas");
    EXPECT_TRUE(screen->IsShow());
    for (int i = 0; i < 2; ++i, frame(15)) tap(rivals()->Data(0)->Find("CanvasItem"));
    EXPECT_FALSE(player->GetBattleRequest()) << "This rival is about to be replaced";
    frame(60);
    EXPECT_EQ(server.count(Requests::AskForRaces), asked + 1);
    EXPECT_EQ(server.count(Requests::StartRace), 0);

    // If they arrive while the player reads the help, he finds them when he returns.
    tap(screen, "CanvasMain.RefreshCanvs");
    tap(AlertFrame::Instance(), "CanvasMain.SubMitCanvas");
    tap(screen, "CanvasMain.BtnHelp");
    ASSERT_FALSE(screen->IsShow());
    frame(90);
    tap(EventHelpFrame::Instance(), "BackImg");
    ASSERT_TRUE(screen->IsShow());
    EXPECT_TRUE(until([&] { return server.count(Requests::AskForRaces) == asked + 3; }));
}

TEST_F(RacingTest, a_race_against_a_friend_costs_no_attempt_and_can_be_left) {
    constexpr int64_t somebody = sample::FirstSimulated;  // a simulated player, who always has a defence
    SocialFrame* friends = SocialFrame::Instance();
    friends->Show();
    friends->DoExpand(true);
    RequestFriendRacingInfo(somebody);
    ASSERT_TRUE(until([this] { return game->GetState() == StateFriendRacing; }));
    frame(2);
    place(CampAttacker, 0);
    tap(arena, "CanvasTop.CanvasStart");
    EXPECT_EQ(arena->status(), ArenaFrame::Fights);
    EXPECT_EQ(server.count(Requests::StartRace), 0);  // it uses no attempt
    frame(60);
    EXPECT_FALSE(SceneArenaProcessor::Instance()->policy.side(CampDefender).heroes.empty());
    tap(arena, "CanvasExit");
    EXPECT_TRUE(until([this] {
        return game->GetState() == StateMainCity && server.count(Requests::FinishFriendRace) == 1;
    }));
    RequestFriendRacingInfo(player->GetUserId());  // a race against himself isn't possible
    frame(60);
    EXPECT_EQ(game->GetState(), StateMainCity);
}

TEST_F(RacingTest, reports_show_the_result_and_the_change_of_rank) {
    enum : uint32_t {
        WonNothing = 34853,
        Held = 34854,
        Climbed = 60304,
        Fell = 60305,
        Lost = 60306,
        Beaten = 60307
    };
    const struct {
        bool attacked, attackerWon;
        int change;
        uint32_t text;
    } cases[] = {{.attacked = true, .text = Lost},
                 {.attacked = true, .attackerWon = true, .change = 3, .text = Climbed},
                 {.attacked = true, .attackerWon = true, .text = WonNothing},
                 {.attackerWon = true, .change = -3, .text = Fell},
                 {.attackerWon = true, .text = Beaten},
                 {.text = Held}};
    open();
    MSG_RESP_NEW_RACING_INFO info{{}};
    for (const auto& one : cases) {
        info.reportCount = 1;
        info.reports[0] = {.attacked = one.attacked, .change = one.change, .attackerWon = one.attackerWon};
        ::setText(info.reports[0].name, "Sir Puddle");
        receive(info);
        const std::string told = control<D_ListBox>(screen, "CanvasMain.CanvsTop.TabCanvas_2.ListBoxReport")
                                     ->Data(0)
                                     ->Find<D_Label>("CanvasItem.LabelContent")
                                     ->GetText();
        EXPECT_EQ(told, engine::formatText(GetTextInfo(one.text), FormateTime(1, FormateSeconds, true),
                                           "Sir Puddle", std::abs(one.change)));
    }
}

TEST_F(RacingTest, the_placed_defence_is_saved) {
    open();
    tap(screen, "CanvasMain.CanvasRight.CanvasSet");
    auto* squads = RacingSetting::Instance();
    tap(squads, "CanvasTab_2");
    tap(squads, "CanvsMain.CanvasPage_2.CanvasStart");
    ASSERT_TRUE(until([this] { return game->GetState() == StateRacingSetup; }));
    frame(2);
    const size_t crowd = green()->GetMapLayer()->nodes().size();
    constexpr int square = 2;  // in the town, a house stands at its place
    place(CampDefender, 0, square);
    EXPECT_GT(green()->GetMapLayer()->nodes().size(), crowd);  // the hero is shown on the map
    frame(10);
    green()->GetMapLayer()->ForeachNode([](const INode* node) {
        EXPECT_EQ(node->drawnAt(), node->getPosition()) << "drawn beside its square";
    });
    // It arrives although the connection is lost for a moment.
    server.hangUp();
    ASSERT_TRUE(until([] { return g_GameSrvConnetState == LinkLost; }));
    tap(arena, "CanvasCheck");
    ASSERT_TRUE(until(
        [this] { return server.count(Requests::SetRaceLineup) == 1 && playerRacing->defence.count == 1; }));
    tap(arena, "CloseImg");
    EXPECT_TRUE(until([this] { return game->GetState() == StateMainCity; }));
}

TEST_F(RacingTest, while_races_are_closed_every_entrance_shows_when_they_open) {
    constexpr int contestGreen = 8;  // the Contest Green's number among the buildings' subtypes
    {
        // In minutes. `twoHours` is a bit longer than two hours, so that the screens still show two hours.
        constexpr int aDay = 1'440, twoHours = 125;
        const int minute = int(player->GetServerTime() / 60 % aDay);
        const Closed closed((minute + aDay - 1) % aDay, (minute + twoHours) % aDay);
        // Each entrance uses another number for the Contest Green.
        for (auto [entrance, number] : {std::pair(From::HouseMain, contestGreen),
                                        {From::RewardTask, 117},
                                        {From::SevenDays, 8},
                                        {From::FreeLottery, 5},
                                        {From::Growth, 10011},
                                        {From::Help, 10011}}) {
            EXPECT_FALSE(Shortcuts::go(entrance, number)) << number;
            EXPECT_EQ(alert(), AlertContestRests) << number;
            const std::string told = textOf(AlertFrame::Instance(), "CanvasMain.TipLabel");
            EXPECT_NE(told.find("2h"), std::string::npos) << told;
            pressOk();
        }
    }
    EXPECT_EQ(server.count(Requests::AskForRaces), 0);
    EXPECT_TRUE(Shortcuts::go(From::HouseMain, contestGreen));
    EXPECT_TRUE(until([this] { return screen->IsShow(); }));
}

TEST_F(RacingTest, rankings_open_for_players_and_guilds) {
    auto* ranks = RankFrame::Instance();
    Screens::show("RankFrame", {.tab = RankFrame::Power});
    auto* list = control<D_ListBox>(ranks, "RankCanvas.RankList");
    ASSERT_TRUE(until([&] { return list->Count() > 0; }));
    EXPECT_EQ(server.count(Requests::AskForRanks), 1);
    tap(ranks, "CanvasTab_3");
    auto* clubs = control<D_ListBox>(ranks, "ConsortiaWealthCanvas.RankList");
    EXPECT_TRUE(until([&] { return clubs->Count() > 0; }));
}

TEST_F(RacingTest, while_races_are_closed_no_page_of_their_ranking_is_requested) {
    auto* ranks = RankFrame::Instance();
    Screens::show("RankFrame", {.tab = RankFrame::Power});
    tap(ranks, "CanvasTab_2");
    auto* racers = control<D_ListBox>(ranks, "RacingCanvas.RankList");
    ASSERT_TRUE(until([&] { return racers->Count() > 0; }));
    const auto asked = server.count(Requests::AskForRanks);
    {
        constexpr int aDay = 1'440;
        const Closed closed(0, aDay);
        tap(ranks, "RacingCanvas.PageCanvs.FirstBtn");
        EXPECT_TRUE(isHidden(ranks, "RacingCanvas.LabelLoading"));
        EXPECT_EQ(server.count(Requests::AskForRanks), asked);
    }
    tap(ranks, "RacingCanvas.PageCanvs.FirstBtn");
    EXPECT_TRUE(until([&] { return server.count(Requests::AskForRanks) == asked + 1; }));
}

}  // namespace
