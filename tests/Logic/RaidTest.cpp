// Raids, from the menu in the town back to the town: sending units, spells, the search for a town.
// RaidReportTest.cpp tests the reports.
#include "tests/Logic/RaidTest.h"

#include "Classes/Battle/kernel/UnitRows.h"
#include "Classes/Battle/video/GameBattlePlayer.h"
#include "Classes/Battle/video/VideoFileManager.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Logic/Player/Entrances.h"
#include "Classes/Logic/scene/BattleScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/HealthBar.h"
#include "Classes/Logic/scene/act/MagicPlayer.h"
#include "Classes/Logic/scene/map/DefenseInfo.h"
#include "Classes/Net/BaseRecords.h"
#include "Classes/Net/NetCenter/GuildDomainRecords.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Base/Places.h"
#include "Classes/UI/Battle/VisitFrame.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Interlude/InterludeFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ProgressEx.h"
#include "engine/files/Files.h"

TEST_F(RaidTest, a_raid_begins_and_ends_in_the_town_and_brings_loot) {
    raid();
    EXPECT_EQ(server.count(Requests::RaidTown), 1);
    const ChoosePlayer* enemy = ChoosePlayer::Instance();
    const int savings = enemy->GetStorageMoney();
    EXPECT_GT(savings, 0);
    EXPECT_FALSE(enemy->GetName().empty() || enemy->GetBuildingList().empty());
    EXPECT_FALSE(SceneBattleProcessor::Instance()->policy.sides[CampDefender].heroes.empty());
    EXPECT_EQ(battle->GetStatus(), BattlePrepares);

    const int money = player->GetMoney();
    EXPECT_EQ(send(Meadow), SelectHero);
    EXPECT_EQ(battle->GetStatus(), BattleRuns);
    sendAll();
    EXPECT_EQ(attackers(), HeroesOffered + SoldiersOffered);
    ASSERT_TRUE(until([&] { return player->GetMoney() > money || attackers() == 0; }));
    EXPECT_GT(player->GetMoney(), money);
    EXPECT_LT(enemy->GetStorageMoney(), savings);

    ASSERT_TRUE(endBattle());
    EXPECT_FALSE(battle->IsShow());
    EXPECT_EQ(server.count(Requests::FinishBattle), 1);
    EXPECT_EQ(server.count(Requests::SendHero), HeroesOffered);
    EXPECT_GE(server.count(Requests::SendSoldier), 1);
    EXPECT_EQ(attackers(), 0);

    const int won = player->GetMoney();
    frame(5);
    tap(report, leaveButton());
    EXPECT_EQ(game->GetState(), StateMainCity);
    EXPECT_TRUE(GameFrame::Instance()->IsShow());
    EXPECT_EQ(player->GetMoney(), won);
    EXPECT_EQ(me.get<sample::Purse>()[sample::Coins], won);
    EXPECT_FALSE(SceneManager::GetInstance()->FindScene(SceneKind::Battle));
}

// --- Sending units

TEST_F(RaidTest, units_cannot_land_among_buildings) {
    raid();
    EXPECT_EQ(send(Yard), -1);
    EXPECT_EQ(attackers(), 0);
    EXPECT_EQ(battle->GetStatus(), BattlePrepares);
    auto* scene = static_cast<BattleScene*>(SceneManager::GetInstance()->GetCurScene());
    constexpr bool clamp = true;  // moves a point beside the map to its edge, as for a tap
    constexpr engine::Point outside{-5000, -5000};
    engine::Point at = outside;
    EXPECT_EQ(scene->GetCellValueByPosion(at, !clamp), BattleScene::OffTheMap);
    EXPECT_EQ(scene->GetCellValueByPosion(at, clamp), DefenseInfo::Free);
    EXPECT_GT(at.x, outside.x);
}

TEST_F(RaidTest, taps_on_controls_over_the_map_send_no_unit) {
    raid();
    SceneManager::GetInstance()->GetCurScene()->GetMapLayer()->CameraMoveTo(int(Meadow.x), int(Meadow.y), 0);
    frame(5);
    for (const char* part : {"CanvasCenter.CanvasTime", "CanvasRightTop.NameGround", "SelfMoneyCanvs"}) {
        tap(middleOf(battle->get(part)));
        EXPECT_EQ(attackers(), 0) << part;
    }
    constexpr engine::Point middle{512, 384};  // middle of the window, where the meadow is now
    tap(middle);
    EXPECT_EQ(attackers(), 1);
    // A tap just below the button doesn't end the battle.
    const D_Control* end = battle->get(EndButton);
    tap(end->toWorld({end->getContentSize().width / 2, -5}));
    frame(10);
    EXPECT_EQ(attackers(), 1);
    EXPECT_EQ(battle->GetStatus(), BattleRuns);
}

TEST_F(RaidTest, a_held_finger_sends_one_soldier_after_the_other) {
    raid();
    for (int hero = 0; hero < HeroesOffered; ++hero) send(Meadow);
    const int heroes = attackers();
    down(MeadowInWindow);
    frame(12);
    EXPECT_EQ(attackers(), heroes);
    frame(18);  // a second has passed
    const int sent = attackers() - heroes;
    EXPECT_GE(sent, 4);
    EXPECT_LE(sent, 10);

    // All soldiers of one kind are sent, and none of the next.
    const std::string next = left(HeroesOffered + 1);
    frame(600);
    up(MeadowInWindow);
    frame();
    EXPECT_EQ(left(HeroesOffered), "x0");
    EXPECT_EQ(left(HeroesOffered + 1), next);
}

TEST_F(RaidTest, taps_from_before_the_raid_send_no_unit_and_quick_ones_only_one_hero) {
    GameFrame* city = GameFrame::Instance();
    tap(city, "AttackCanvas.AttackImg");
    frame(15);
    tap(city, "ShowAttackMoreBtnCanvas.AttackCanvas");
    while (game->GetState() != StateRaid) touch(6);
    for (int i = 0; i < 15; ++i) touch(6);  // the player goes on tapping without a pause
    EXPECT_EQ(attackers(), 0);
    EXPECT_EQ(battle->GetStatus(), BattlePrepares);
    frame(30);
    for (int i = 0; i < 3; ++i) touch(5);
    EXPECT_EQ(attackers(), 1);
    frame(10);
    touch(1);
    EXPECT_EQ(attackers(), 2);
}

TEST_F(RaidTest, taps_in_haste_after_the_last_soldier_send_no_hero) {
    raid();
    constexpr int last = HeroesOffered + 2;  // the third kind of soldiers
    const int soldiers = std::stoi(left(last).substr(1));
    tap(unit(last));
    for (int i = 0; i < soldiers + 5; ++i) touch(4);
    for (int i = 0; i < 5; ++i) touch(12);
    EXPECT_EQ(left(last), "x0");
    EXPECT_EQ(attackers(), soldiers);
    frame(20);
    touch(1);
    EXPECT_EQ(attackers(), soldiers + 1) << "he has paused, and means the unit that is chosen now";
}

TEST_F(RaidTest, a_slow_drag_moves_the_map_and_sends_no_unit) {
    raid();
    const NormalMap* map = SceneManager::GetInstance()->GetCurScene()->GetMapLayer();
    const engine::Point before = map->ScenePointToMapPoint({});
    constexpr int frames = 90;
    down(MeadowInWindow);
    frame();
    for (int i = 1; i <= frames; ++i) {
        move(MeadowInWindow + engine::Point{float(i), 0});
        frame();
    }
    up(MeadowInWindow + engine::Point{frames, 0});
    frame(10);
    EXPECT_EQ(attackers(), 0);
    EXPECT_LT(map->ScenePointToMapPoint({}).x, before.x - 50);
}

TEST_F(RaidTest, the_unit_that_is_sent_next_is_visible_in_the_list) {
    const int32_t yard = player->GetTrainedSoldiers().begin()->first;
    // More kinds than the strip has room for.
    for (uint16_t kind : {2, 3, 4, 5, 6, 7, 8}) player->AddTrainedSoldiers(yard, kind, 1);
    raid();
    D_ListBox* offered = strip("CanvasSoldier.ListBoxSoldier");
    ASSERT_GT(offered->Count(), 9);
    EXPECT_EQ(offered->GetViewOffset().x, 0);
    for (int hero = 0; hero < HeroesOffered; ++hero) send(Meadow);
    frame(20);
    EXPECT_EQ(offered->GetViewOffset().x, 0);
    sendAll();
    frame(20);
    EXPECT_LT(offered->GetViewOffset().x, 0);
}

TEST_F(RaidTest, health_bars_still_work_if_the_server_sends_enemy_heroes_again) {
    const auto read = [](const std::string& bytes) {
        return Message({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
    };
    std::string heroes;  // the last message with the defender's heroes
    server.sent = [&](const std::string& message) {
        if (read(message).id() == numberOf<MSG_RESP_HEROINFOEX>) heroes = message;
    };
    raid();
    server.sent = nullptr;
    std::map<const CBaseSoldier*, engine::Ptr<INode>> figures;
    for (const CBaseSoldier* unit : SceneBattleProcessor::Instance()->policy.sides[CampDefender].heroes)
        figures[unit] = unit->gameObject->GetNode();
    ASSERT_FALSE(figures.empty());
    ASSERT_FALSE(heroes.empty());
    Messages::dispatch(read(heroes));

    sendAll();
    // Their health bars still follow the battle.
    EXPECT_TRUE(until([&] {
        return std::ranges::any_of(figures, [](const auto& entry) {
            const auto [unit, figure] = entry;
            if (unit->hp >= unit->maxHp) return false;
            auto* bar = figure->findChild(HealthBar::GroupTag)->findChild(HealthBar::HealthTag);
            return static_cast<D_ProgressEx*>(bar)->GetCurrentValue() < unit->maxHp;
        });
    }));
}

TEST_F(RaidTest, a_raid_goes_on_if_the_server_sends_the_players_own_buildings_again) {
    raid();
    receive(MSG_RESP_BUILDINGINFO{.last = 1, .userId = player->GetUserId()});
    tap(unit(1));
    EXPECT_EQ(send(Meadow), SelectHero);
}

TEST_F(RaidTest, healthy_heroes_on_porches_take_part_in_a_raid) {
    player->_initBattleSoldiers();
    EXPECT_EQ(player->battleSet.heroes.size(), size_t(HeroesOffered));
    EXPECT_EQ(player->battleSet.soldiers[Panhead].count, 36);
    EXPECT_EQ(player->battleSet.soldiers[Panhead].level, 4);
    EXPECT_EQ(player->battleSet.spells.size(), 3u);
    player->_doDeadHero(1);
    EXPECT_GT(player->GetHeroById(1)->reviveTime, 100);
    constexpr bool heroesOnly = true;
    player->_initBattleSoldiers(heroesOnly);
    EXPECT_EQ(player->battleSet.heroes.size(), size_t(HeroesOffered - 1));
    EXPECT_TRUE(player->battleSet.soldiers.empty());
}

TEST_F(RaidTest, a_dead_soldier_of_an_unknown_drill_yard_is_subtracted_from_the_fullest_one) {
    const auto& yards = player->GetTrainedSoldiers();
    const auto first = yards.begin()->first, last = yards.rbegin()->first;
    constexpr int unknown = -1;
    constexpr uint16_t nobody = 99;  // no drill yard has such soldiers
    player->BattleLosingSoldier(Panhead, first);
    EXPECT_EQ(yards.at(first).at(Panhead), 11);
    player->BattleLosingSoldier(Panhead, unknown);
    // Two drill yards have equally many of these soldiers: the first yard loses one.
    EXPECT_EQ(yards.at(last).at(Panhead), 12);
    EXPECT_EQ(trained(Panhead), 34);
    player->BattleLosingSoldier(nobody, unknown);
    EXPECT_EQ(trained(Panhead), 34);
}

// --- Spells and buffs

TEST_F(RaidTest, a_battle_can_begin_with_a_spell) {
    raid();
    tap(firstSpell());
    ASSERT_EQ(send(Yard), SelectMagic);
    EXPECT_EQ(battle->GetStatus(), BattleRuns);
    const sample::Raid& onServer = raidOnServer();
    ASSERT_TRUE(until([&] { return onServer.begun || !onServer.spells.empty(); }));
    EXPECT_TRUE(onServer.begun);
    EXPECT_TRUE(until([&] { return !onServer.spells.empty(); }));
}

TEST_F(RaidTest, spells_of_one_group_wait_for_each_other) {
    enum { pepper = 1, firecracker = 3, hail = 6 };
    MSG_RESP_MAGICINFO spells{};
    for (int32_t spell : {pepper, firecracker, hail}) spells.held[spells.heldCount++] = spell;
    receive(spells);
    raid();
    const auto item = [this](int spell) -> D_Control* {
        D_ListBox* list = strip("CanvasMagic.ListBoxMagic");
        for (int i = 0; i < list->Count(); ++i)
            if (D_Control* found = list->Data(i)->Find("ItemCanvas"); found->getTag() == spell) return found;
        return nullptr;
    };
    tap(item(hail));
    ASSERT_EQ(send(Yard), SelectMagic);
    EXPECT_EQ(strip("CanvasMagic.ListBoxMagic")->Count(), 3);  // the others stay where they are
    EXPECT_FALSE(item(firecracker)->IsTouchEnable());
    EXPECT_TRUE(item(pepper)->IsTouchEnable());
    ASSERT_TRUE(until([&] { return item(firecracker)->IsTouchEnable(); }));
    tap(item(firecracker));
    EXPECT_EQ(send(Yard), SelectMagic);
}

TEST_F(RaidTest, spells_are_shown_in_the_video) {
    raid();
    constexpr int video = 77;  // the video's id
    BattleHub::get().reportId = video;
    ASSERT_EQ(send(Meadow), SelectHero);
    frame(10);
    tap(firstSpell());
    ASSERT_EQ(send(Yard), SelectMagic);
    frame(90);
    tap(battle, EndButton);
    const std::string file = engine::writablePath() + "UP/" + std::to_string(video) + ".gz";
    std::string packed, raw;
    ASSERT_TRUE(until([&] {  // the file is deleted as soon as the servers have it
        packed = engine::readFile(file).value_or("");
        return !packed.empty();
    }));
    ASSERT_TRUE(until([this] { return report->IsShow(); }));
    EXPECT_EQ(raidOnServer().spells.size(), 1u);
    BattleHub::get().reportId = 0;
    ASSERT_TRUE(VideoFileManager::unpackVideo(packed, raw));
    auto recorded = video::read(raw);
    ASSERT_TRUE(recorded);
    int falls = 0, works = 0;
    for (const auto& [number, shown] : recorded->frames)
        for (const video::Init& entry : shown.inits) {
            const bool isSpell = entry.typeAndCamp == video::Init::unitOf(UnitType::Spell, CampAttacker);
            falls += entry.typeAndCamp == video::Init::FallingSpell;
            works += isSpell && entry.staticId;
        }
    EXPECT_EQ(falls, 1);
    EXPECT_EQ(works, 1);
    report->Close();
    game->SetGameState(StateMainCity);

    ASSERT_TRUE(GameBattlePlayer::Instance()->Play(std::move(*recorded)));
    EXPECT_TRUE(until([] { return MagicPlayer::GetInstance()->IsPlaying(); }));
    game->ReloadGame();  // the connection is lost; the next video can be watched all the same
    EXPECT_FALSE(GameBattlePlayer::Instance()->GetVideoPlaying());
}

TEST_F(RaidTest, a_buff_of_the_guild_works_for_each_unit_that_enters) {
    raid();
    constexpr uint32_t coats = 6;  // with this buff, units take two percent less damage
    receive(MSG_RESP_DOMAIN_BATTLE_BUFFER{.buffs = {coats}, .count = 1});
    const auto& heroes = SceneBattleProcessor::Instance()->policy.sides[CampAttacker].heroes;
    for (size_t sent = 1; sent <= 2; ++sent) {
        send(Meadow);
        ASSERT_EQ(heroes.size(), sent);
        EXPECT_TRUE(until([&] { return heroes.back()->buffs.damageTaken < 1; }));
        EXPECT_NEAR(heroes.back()->buffs.damageTaken, 0.98, 0.001);
    }
    // The buff isn't a spell on the map, for which the end of the battle would wait.
    EXPECT_FALSE(MagicPlayer::GetInstance()->IsPlaying());
}

// --- The search for a town, and the end

TEST_F(RaidTest, only_one_raid_is_requested_at_a_time_and_never_on_oneself) {
    player->AttackPlayer(player->GetUserId());
    EXPECT_FALSE(player->GetBattleRequest());
    player->AttackPlayer(sample::FirstSimulated, EntranceRanks);
    player->AttackPlayer(sample::FirstSimulated + 1, EntranceChat);
    EXPECT_EQ(player->entrance, EntranceRanks);
    receive(MSG_RESP_BATTLEPLAYER{.result = MSG_RESP_BATTLEPLAYER::IsProtected});
    EXPECT_FALSE(player->GetBattleRequest());
    EXPECT_FALSE(ChoosePlayer::Instance()->forBattle);
}

TEST_F(RaidTest, a_search_that_cannot_be_paid_never_ends_on_an_empty_map) {
    raid();
    const int money = player->GetMoney();
    me.get<sample::Purse>()[sample::Coins] = 0;
    player->SetMoney(0);
    tap(battle, "CanvasNext");
    frame(10);
    EXPECT_EQ(server.count(Requests::RaidTown), 1);  // the player stays in this town
    EXPECT_TRUE(battle->IsShow());
    EXPECT_EQ(battle->GetStatus(), BattlePrepares);

    player->SetMoney(money);  // only the server knows that he can't pay
    tap(battle, "CanvasNext");
    ASSERT_TRUE(until([this] { return game->GetState() == StateMainCity; }));
    EXPECT_TRUE(GameFrame::Instance()->IsShow());
}

TEST_F(RaidTest, before_the_attack_the_player_can_leave_or_search_on) {
    raid();
    const std::string first = ChoosePlayer::Instance()->GetName();
    tap(battle, "CanvasNext");
    // The loading screen hides the map at once, since that is empty now.
    EXPECT_EQ(control<D_Image>(InterludeFrame::Instance(), "BkImg")->getOpacity(), 255);
    const auto isNext = [&] { return ChoosePlayer::Instance()->GetName() != first && battle->IsShow(); };
    // Taps on the map during the search, and the first ones after it, send no units.
    for (int taps = 0, afterwards = 0; taps < 500 && afterwards < 6; ++taps) {
        touch(6);
        afterwards += isNext();
    }
    ASSERT_TRUE(isNext());
    EXPECT_EQ(attackers(), 0);
    EXPECT_EQ(game->GetState(), StateRaid);
    EXPECT_FALSE(SceneBattleProcessor::Instance()->policy.sides[CampDefender].heroes.empty());
    tap(battle, EndButton);
    EXPECT_EQ(game->GetState(), StateMainCity);
    frame(20);
    EXPECT_FALSE(report->IsShow());
    EXPECT_TRUE(player->CheckBattle());
}

TEST_F(RaidTest, a_raid_starts_and_ends_by_itself_when_the_time_is_up) {
    raid();
    const auto time = [this] { return textOf(battle, "CanvasCenter.CanvasTime.LabelTime"); };
    battle->Update(20);  // seconds
    EXPECT_EQ(battle->GetStatus(), BattlePrepares);
    battle->Update(20);
    EXPECT_EQ(battle->GetStatus(), BattleRuns);
    EXPECT_EQ(time(), "3m 0s");
    battle->Update(119);
    EXPECT_EQ(time(), "1m 1s");
    battle->Update(1);
    EXPECT_EQ(time(), "60s");
    battle->Update(60);
    EXPECT_EQ(battle->GetStatus(), BattleFinishes);
    ASSERT_TRUE(until([this] { return report->IsShow(); }));
}

TEST_F(RaidTest, a_hint_shows_how_much_is_missing_for_the_next_star) {
    raid();
    const D_Control* hint = control<D_Control>(battle, "CanvasNearStar");
    // The Great Lamp is worth a star, but there is none before half of the town is destroyed.
    for (CBaseBuilding* house : SceneBattleProcessor::Instance()->region.buildings) {
        if (!battle::isHouse(*house, HouseKind::GreatLamp)) continue;
        const int32_t hp = std::exchange(house->hp, 0);
        constexpr uint8_t percent = 26, stars = 0;
        battle->SetDamageStar(percent, stars);
        house->hp = hp;
    }
    EXPECT_EQ(textOf(battle, "CanvasNearStar.Label"), "24% more for two stars");
    const struct {
        uint8_t percent, stars;
        // The percentage that the hint names as missing for the next star. Null: there is no hint, since more
        // than ten percent are missing. With one star the hint is always shown, since the Great Lamp would be
        // enough for the second.
        const char* missing;
    } cases[] = {{12, 0, nullptr}, {46, 0, "4"}, {51, 1, "39"}, {83, 1, "7"}, {84, 2, nullptr}, {97, 2, "3"}};
    for (const auto& [percent, stars, missing] : cases) {
        SCOPED_TRACE(int(percent));
        battle->SetDamageStar(percent, stars);
        ASSERT_EQ(hint->isVisible(), missing != nullptr);
        const std::string said = missing ? textOf(battle, "CanvasNearStar.Label") : "";
        EXPECT_TRUE(said.starts_with(missing ? missing : ""));
    }
}

TEST_F(RaidTest, closing_an_alert_does_not_end_a_raid) {
    raid();
    for (int kind : {AlertFriendlyOver, AlertNotNow, AlertGiftArrived}) {
        AlertFrame::Instance()->Show(kind);
        ASSERT_EQ(alert(), kind);
        AlertFrame::Instance()->Close();
        EXPECT_EQ(game->GetState(), StateRaid) << kind;
    }
    EXPECT_GE(send(Meadow), 0);
}

TEST_F(RaidTest, the_back_key_opens_and_closes_the_question_whether_to_leave) {
    raid();
    for (bool asks : {true, false}) {
        Stage::Instance()->keyBackClicked();
        EXPECT_EQ(Screens::isShown("ExitFrame"), asks);
    }
    EXPECT_TRUE(battle->IsShow());
}

// The screens that watch a defence end it like any other battle.
TEST_F(RaidTest, a_watched_defence_can_end) {
    game->SetGameState(StateDefence);
    EXPECT_TRUE(player->FinishAttack());
    frame(10);
    EXPECT_EQ(server.count(Requests::FinishBattle), 1);
}

TEST_F(RaidTest, a_visit_shows_a_town_without_a_battle) {
    player->VisitPlayer(sample::FirstSimulated, EntranceNone);
    ASSERT_TRUE(until([this] { return game->GetState() == StateVisit; }));
    EXPECT_FALSE(ChoosePlayer::Instance()->GetBuildingList().empty());
    EXPECT_TRUE(SceneBattleProcessor::Instance()->region.buildings.empty());
    tap(VisitFrame::Instance(), "CanvasExit");
    EXPECT_EQ(game->GetState(), StateMainCity);
}
