// The domain of a guild, a hill with buildings of its own: entering and leaving it, its buildings, gifts and
// defences.
#include "Classes/Data/GameStates.h"
#include "Classes/Data/GuildTables.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/GuildDomain/ConsortiaPlayer.h"
#include "Classes/Logic/GuildDomain/GuildDomain.h"
#include "Classes/Logic/GuildDomain/GuildShop.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/Player/Entrances.h"
#include "Classes/Logic/scene/ConsortiaScene.h"
#include "Classes/Logic/scene/HomeNews.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/NetCenter/FlameMessages.h"
#include "Classes/Net/NetCenter/GuildBattleMessages.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Battle/VisitFrame.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/Flame/FlameRewardFrame.h"
#include "Classes/UI/Guild/MyConsortiaFrame.h"
#include "Classes/UI/GuildDomain/CD_BuildingFrame.h"
#include "Classes/UI/GuildDomain/CD_BuildingShopFrame.h"
#include "Classes/UI/GuildDomain/CD_GuildDefendBattleFrame.h"
#include "Classes/UI/GuildDomain/CD_GuildDefendFrame.h"
#include "Classes/UI/GuildDomain/CD_HeroFrame.h"
#include "Classes/UI/GuildDomain/CD_HeroRecruitFrame.h"
#include "Classes/UI/GuildDomain/CD_HeroSiteFrame.h"
#include "Classes/UI/GuildDomain/CD_MainFrame.h"
#include "Classes/UI/GuildDomain/ConsortiaResearchFrame.h"
#include "Classes/UI/GuildDomain/ConsortiaShopFrame.h"
#include "Classes/UI/GuildDomain/ConsortiaWelfareHouseFrame.h"
#include "Classes/UI/GuildDomain/ConsortiaWelfareRedRecordFrame.h"
#include "Classes/UI/Interlude/InterludeFrame.h"
#include "Classes/UI/RewardTask/RewardAlertFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_Progress.h"
#include "engine/files/Files.h"
#include "engine/scene/Touch.h"
#include "server/Bag.h"
#include "server/Feature.h"
#include "server/Guild.h"
#include "server/GuildDomain.h"
#include "server/Purse.h"
#include "tests/support/GameTest.h"

namespace {

constexpr int32_t hall = 1, clubShop = 4, porch = 7, hedge = 10;  // ids of buildings on the hill
constexpr size_t housesAtFirst = 15;

// Returns the number of a kind of building in messages about the hill.
constexpr uint8_t kindOnHill(uint16_t baseId) {
    return uint8_t(domainKind(baseId));
}

struct GuildDomainTest : GameTest {
    GuildDomainTest() {
        enterMainCity();
        until([] { return Guild::record().guildId == NoGuild; });
        constexpr int banner = 37, neededPower = 500;
        RequestCreateConsortia("Ladle Lovers", "Ladles up!", banner, neededPower);
        until([] { return Guild::isLeader(); });
    }

    void go() {
        hill->GoToDomain(Guild::record());
        ASSERT_TRUE(until([this] { return hill->isOpen(); }));
    }
    void comeHome() {
        hill->ReturnHome();
        until([this] { return game->GetState() == StateMainCity; });
    }
    static void chooseGood(int id) {
        auto* shelves = control<D_ListBox>(ConsortiaShopFrame::Instance(), "ListBoxItem");
        for (int i = 0; i < shelves->Count() * 4; ++i)
            if (D_Control* cell = shelves->Data(i / 4)->Find("CanvasItem_" + std::to_string(i % 4 + 1));
                cell->getTag() == id)
                tap(cell);
    }
    Building* house(int32_t id) { return hill->GetBuilding(id); }

    ConsortiaPlayer* hill = GetConsortiaPlayer();
};

TEST_F(GuildDomainTest, the_domain_shows_its_buildings_and_their_buttons) {
    go();
    EXPECT_EQ(hill->GetBuildingList().size(), housesAtFirst);
    ASSERT_TRUE(house(hall));
    EXPECT_EQ(house(hall)->GetBaseID(), ClubHouses::ClubHall);
    EXPECT_EQ(house(hall)->GetX(), 40);
    EXPECT_TRUE(CD_MainFrame::Instance()->IsShow());
    EXPECT_TRUE(Screens::isShown("ChatFrame"));
    // The buttons are visible only while a building is selected.
    const auto* buttons = control<D_Control>(CD_MainFrame::Instance(), "ButtomCanvas");
    for (bool chosen : {true, false}) {
        hill->PickUpGameObject(chosen ? house(hall) : nullptr, true);
        EXPECT_TRUE(until([=] { return buttons->isVisible() == chosen; })) << chosen;
    }
    hill->ReturnHome();
    EXPECT_TRUE(until([this] { return game->GetState() == StateMainCity; }));
    EXPECT_FALSE(CD_MainFrame::Instance()->IsShow());
}

// The post is in the same grid as the buildings, and nothing else on the map may cover it.
TEST_F(GuildDomainTest, a_tap_on_the_domains_post_opens_the_defence_screen) {
    go();
    until([] { return !InterludeFrame::Instance()->IsShow(); });
    auto* scene = SceneManager::GetInstance()->FindScene<ConsortiaScene>(SceneKind::Guild);
    NormalMap* ground = scene->map();
    INode* post = ground->GetMapNode(0);
    ASSERT_TRUE(post);
    EXPECT_EQ(ground->grid().GetNodeByCell(MainArea, post->column, post->row), post);
    // The hill is shown from farther away than a town, so that its signs are a little smaller.
    EXPECT_FLOAT_EQ(ground->GetZoomScale(), ground->zoomToWindows(1.5f));
    EXPECT_LT(scene->relativeZoom(), 1);
    const engine::Point there = ground->GetScenePoint(post->column + 1, post->row + 1);
    engine::TouchDispatcher::dispatch(engine::TouchDispatcher::Down, 1, there);
    frame();
    engine::TouchDispatcher::dispatch(engine::TouchDispatcher::Up, 1, there);
    EXPECT_TRUE(until([] { return CD_GuildDefendFrame::Instance()->IsShow(); }));

    // The map also has a touch area for the post. It opens the defences even where a building is.
    constexpr int itsArea = 1;
    CD_GuildDefendFrame::Instance()->Close(false);
    scene->MapTouched(itsArea, 0, 0, house(hall)->GetNode());
    EXPECT_TRUE(CD_GuildDefendFrame::Instance()->IsShow());
}

TEST_F(GuildDomainTest, the_list_of_who_took_a_gift_is_not_shown_for_another_gift) {
    auto* takers = ConsortiaWelfareRedRecordFrame::Instance();
    const auto list = [=] { return control<D_ListBox>(takers, "RedRecordListBox"); };
    server.answer(Requests::AskForTakers, [](const auto&) {});
    const auto answer = [this](uint8_t count) {
        MSG_RESP_DOMAIN_REDPACKET_RECORD m{};
        m.count = count;
        receive(m);
        frame(3);
    };
    takers->Show(nullptr, 1);
    takers->Close();
    takers->Show(nullptr, 2);
    answer(3);
    EXPECT_EQ(list()->Count(), 0);
    answer(1);
    EXPECT_EQ(list()->Count(), 1);
    takers->Close();
}

TEST_F(GuildDomainTest, a_player_can_leave_if_the_domain_never_loads) {
    server.answer(Requests::AskForHill, [](const auto&) {});
    hill->GoToDomain(Guild::record());
    InterludeFrame* interlude = InterludeFrame::Instance();
    EXPECT_TRUE(until([=] { return interlude->get("CanvasBack")->IsTouchEnable(); }));
    tap(interlude, "CanvasBack");
    ASSERT_TRUE(until([this] { return game->GetState() == StateMainCity; }));
    server.answer(Requests::AskForHill, [this](const SampleServer::Request& asked) {
        sample::answerRequest(server.account(), Message({reinterpret_cast<const uint8_t*>(asked.bytes.data()),
                                                         asked.bytes.size()}));
    });
    go();
    EXPECT_EQ(hill->GetBuildingList().size(), housesAtFirst);
}

TEST_F(GuildDomainTest, a_guild_in_debt_lacks_the_whole_price) {
    Guild::edit([](MSG_RESP_CONSORTIAMYSELF& guild) { guild.wealth = INT32_MIN; });
    const PayInfo price = GetMainPlayer()->GetPayInfoBuilding(ClubHouses::ClubHall, 2);
    EXPECT_GT(price.amount, 0);
    EXPECT_EQ(price.remainder, -price.amount);
}

TEST_F(GuildDomainTest, after_a_visit_to_a_member_the_player_is_back_in_the_domain) {
    go();
    MyConsortiaFrame::Instance()->Show();
    player->VisitPlayer(sample::FirstSimulated, EntranceGuild);
    MyConsortiaFrame::Instance()->Close(false);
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

TEST_F(GuildDomainTest, when_building_work_ends_its_result_is_requested_once) {
    go();
    MSG_RESP_DOMAIN_OPERATEBUILD m{};
    m.operation = DomainUpgraded;
    m.count = 1;
    m.buildings[0] = {
        .seconds = 30, .x = 40, .y = 47, .id = clubShop, .kind = kindOnHill(ClubHouses::ClubShop)};
    receive(m);
    EXPECT_TRUE(playerDomain->isBuilding());
    const int asked = server.count(Requests::CheckClubHouse);
    for (int i = 0; i < 40; ++i) hill->update(1);
    frame(3);
    EXPECT_EQ(server.count(Requests::CheckClubHouse), asked + 1);
}

TEST_F(GuildDomainTest, a_moved_building_keeps_its_work_and_its_hero) {
    go();
    constexpr int guide = 1, atWork = 30;
    playerDomain->_respOperateDomainBuild(DomainUpgraded,
                                          {.seconds = atWork,
                                           .x = 34,
                                           .y = 48,
                                           .id = porch,
                                           .kind = kindOnHill(ClubHouses::ClubPorch),
                                           .value = guide},
                                          true);
    hill->MoveEndGameObject(house(porch), 34, 60);
    const int moved = server.count(Requests::MoveClubHouse);
    ASSERT_TRUE(until([&] { return server.count(Requests::MoveClubHouse) > moved; }));
    frame(10);
    EXPECT_EQ(house(porch)->GetY(), 60);
    EXPECT_EQ(house(porch)->GetStored(), guide);
    EXPECT_GT(house(porch)->GetWorkTime(), 0);

    // If work ends while the player is away, one second is left, so that he requests the result when he
    // returns.
    playerDomain->_updateDomain(atWork + 1);
    for (const auto& record : playerDomain->GetDomainBuildingData())
        EXPECT_EQ(record.seconds, record.id == porch ? 1 : 0);
}

TEST_F(GuildDomainTest, buildings_moved_together_are_sent_in_as_few_messages_as_possible) {
    go();
    const int one = server.count(Requests::MoveClubHouse), many = server.count(Requests::MoveClubHouses);
    hill->MoveEndGameObject(house(clubShop), house(clubShop)->GetX(), house(clubShop)->GetY());
    frame(3);
    EXPECT_EQ(server.count(Requests::MoveClubHouse), one);
    hill->MoveEndGameObject(house(clubShop), 40, 50);
    frame(3);
    EXPECT_EQ(server.count(Requests::MoveClubHouse), one + 1);
    RequestDomainBuildBatchUpdate(DomainMoved, std::vector<DomainPlace>(61));
    frame(3);
    EXPECT_EQ(server.count(Requests::MoveClubHouses), many + 2);
}

TEST_F(GuildDomainTest, the_guild_pays_for_its_buildings) {
    sample::Club& club = server.world.sharedData().get<sample::Clubs>().all.back();
    club.wealth = 100'000;
    go();
    // An upgrade takes time, which can be skipped for a price.
    RequestDomainCreateBuild(kindOnHill(ClubHouses::ClubHall), hall, 40, 40);
    ASSERT_TRUE(until([this] { return !house(hall)->IsIdle(); }));
    RequestDomainSpeedBuilding(hall);
    EXPECT_TRUE(until([this] { return house(hall)->IsIdle() && house(hall)->GetLvl() == 2; }));
    EXPECT_EQ(Guild::record().wealth, club.wealth);
    // The guild's level and its limit of members rise with the hall.
    EXPECT_EQ(Guild::record().level, 1);
    EXPECT_EQ(Guild::record().maxMembers, 25);
    // Hedges are upgraded together and at once, up to the level of the hall.
    const int32_t wealth = club.wealth;
    RequestDomainBuildBatchUpdate(DomainUpgraded, {{.building = hedge}, {.building = hedge + 1}});
    EXPECT_TRUE(until([=, this] { return house(hedge)->GetLvl() == 2 && house(hedge + 1)->GetLvl() == 2; }));
    EXPECT_EQ(Guild::record().wealth, wealth - 2 * 300);
}

TEST_F(GuildDomainTest, only_two_buffs_can_be_active) {
    constexpr int32_t oneBuff = 1, another = 6;
    MSG_RESP_DOMAIN_BUFFERINFO m{};
    m.buffs[0] = {.id = oneBuff, .seconds = 600};
    m.buffs[1] = {.id = another, .seconds = 600};
    m.count = 2;
    go();
    player->SetConsortiaWealth(10'000);
    const auto counts = [](const std::string& place) {
        auto* time = control<D_Label>(CD_MainFrame::Instance(), "MagicCanvs." + place + ".TimeLabel");
        return time->GetText().find(':') != std::string::npos;
    };
    EXPECT_FALSE(counts("MagicCanvs1") || counts("MagicCanvs2"));
    receive(m);
    EXPECT_TRUE(until([&] { return counts("MagicCanvs1") && counts("MagicCanvs2"); }));
    ConsortiaResearchFrame::Instance()->Show();
    frame(8);
    const int asked = server.count(Requests::LendBuff);
    tap(control<D_ListBox>(ConsortiaResearchFrame::Instance(), "CanvasMain.ListBoxMagicInfo")
            ->Data(2)
            ->Find("CanvasItem"));
    frame(8);
    EXPECT_FALSE(PayAlertFrame::Instance()->IsShow());
    EXPECT_EQ(server.count(Requests::LendBuff), asked);
    ConsortiaResearchFrame::Instance()->Close();
}

TEST_F(GuildDomainTest, an_upgraded_buff_keeps_its_remaining_time) {
    const T_BuffInfo *low = guildTables().GetBuffInfo(1), *high = guildTables().GetBuffInfo(2);
    ASSERT_TRUE(low && high && low->GroupID == high->GroupID);
    MSG_RESP_DOMAIN_BUFFERINFO m{};
    m.buffs[0] = {.id = low->ID, .seconds = 600};
    m.count = 1;
    receive(m);
    playerDomain->_upgradeDomainBuff(high->ID);
    EXPECT_FALSE(playerDomain->GetDomainBuffSurplusTime(low->ID));
    EXPECT_NEAR(playerDomain->GetDomainBuffSurplusTime(high->ID).value_or(0), 600, 1);
}

TEST_F(GuildDomainTest, the_reward_of_a_defence_is_announced_in_the_town) {
    EXPECT_FALSE(HomeNews::waits(News::GuildRewards));
    MSG_RESP_CONSORTIACHATBRO held{};
    held.kind = held.DefendValues;
    held.guildId = Guild::record().guildId;
    held.defendLevel = 2;
    receive(held);
    ASSERT_TRUE(HomeNews::waits(News::GuildRewards));
    HomeNews::open(News::GuildRewards, nullptr);
    EXPECT_TRUE(until([] { return CD_GuildDefendFrame::Instance()->IsShow(); }));
    comeHome();
}

TEST_F(GuildDomainTest, a_new_count_of_purchases_replaces_the_old_one) {
    constexpr uint16_t good = 7;
    MSG_RESP_GUILD_SHOP_DB m{};
    m.count = 1;
    for (uint16_t times : {3, 4}) {
        m.goods[0] = {.good = good, .times = times};
        receive(m);
    }
    EXPECT_EQ(playerGuildPurchases->GetGuildShopItemBuyNum(good), 4);
}

TEST_F(GuildDomainTest, monsters_that_enter_in_the_same_frame_form_one_wave) {
    hill->defence.ClearGuildDefendBattle();
    MSG_RESP_GUILD_DEFEND_MONSTER_SOLDIER soldiers{};
    soldiers.count = 2;
    soldiers.groups[0] = {.frame = 300, .count = 1, .monsters = {{.id = Panhead, .level = 2, .count = 5}}};
    soldiers.groups[1] = {.frame = 600, .count = 1, .monsters = {{.id = Pebbler, .level = 2, .count = 5}}};
    receive(soldiers);
    MSG_RESP_GUILD_DEFEND_MONSTER_HERO heroes{};
    heroes.count = 1;
    heroes.groups[0] = {
        .frame = 300, .count = 1, .monsters = {{.kind = SoupGrumble, .level = 3, .count = 1}}};
    receive(heroes);
    const auto& waves = hill->defence.waves();
    ASSERT_EQ(waves.size(), 2u);
    EXPECT_EQ(waves[0].soldiers.size(), 1u);
    EXPECT_EQ(waves[0].heroes.size(), 1u);
    hill->defence.ClearGuildDefendBattle();
}

TEST_F(GuildDomainTest, each_building_of_the_domain_has_its_screen) {
    go();
    CD_BuildingFrame::Instance()->Show(house(hall), CD_BuildingFrame::WithNextLevel);
    frame(8);
    EXPECT_TRUE(CD_BuildingFrame::Instance()->IsShow());
    CD_BuildingFrame::Instance()->Close();
    CD_BuildingShopFrame::Instance()->Show();
    frame(8);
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

TEST_F(GuildDomainTest, the_shop_sells_only_what_fits_into_the_bag_up_to_a_daily_limit) {
    constexpr uint16_t itsGood = 12;
    sample::Account& me = server.account();
    const auto has = [this](int count) {
        return until([=] { return CItemMgr::Instance()->GetItemNumByID(Hourglass60) == count; });
    };
    go();
    sample::earn(me, sample::GuildWealth, 1'000);
    sample::put(me, Hourglass60, 20'000);
    const int stack = sample::countOf(me, Hourglass60);
    ASSERT_TRUE(has(stack));
    auto* shop = ConsortiaShopFrame::Instance();
    shop->Show();
    chooseGood(itsGood);
    const auto buysAll = [&] {
        tap(shop, "InfoCanvas.SellCanvas");
        if (!shop->get("CanvasPop")->isVisible()) return false;
        tap(shop, "CanvasPop.CanvasCount.tomaxBtn");
        tap(shop, "CanvasPop.ComfirmBtn");
        return true;
    };
    EXPECT_FALSE(buysAll());
    sample::take(me, Hourglass60, 100);
    ASSERT_TRUE(has(stack - 100));
    EXPECT_TRUE(buysAll());
    EXPECT_TRUE(has(stack - 97));
    EXPECT_TRUE(until([=] { return textOf(shop, "InfoCanvas.LimitBuyLabel") == "3/3"; }));
    EXPECT_FALSE(buysAll());
    shop->Close();
    comeHome();
}

TEST_F(GuildDomainTest, the_shop_shows_where_a_ware_is_used_and_what_is_missing) {
    constexpr int crest = 32;
    go();
    auto* shop = ConsortiaShopFrame::Instance();
    shop->Show();
    const auto note = [&] { return textOf(shop, "InfoCanvas.LimitLabel2"); };
    const auto missing = [&] { return textOf(shop, "InfoCanvas.MissingLabel"); };
    EXPECT_EQ(note(), "");  // the first ware, a keepsake, needs no note
    EXPECT_EQ(missing(), "");
    chooseGood(crest);
    EXPECT_EQ(note(), "Heirloom Smithy");
    EXPECT_EQ(missing(), "Needs a club shop of level 3.");
    shop->Close();
    comeHome();
}

TEST_F(GuildDomainTest, guild_heroes_can_be_trained_and_posted) {
    go();
    ASSERT_EQ(hill->GetHeroList().size(), 1u);
    const uint32_t guide = uint32_t(hill->GetHeroList().begin()->first);
    auto* screen = CD_HeroFrame::Instance();
    screen->ShowHeroDonate(guide, DonateExp);
    frame(8);
    const uint32_t before = hill->GetHeroById(guide)->GetExp();
    tap(screen, "HeroDonateCanvs.ChoiceCanvs.Item1.DonateCanvs");
    EXPECT_TRUE(until([&] { return uint32_t(hill->GetHeroById(guide)->GetExp()) > before; }));
    screen->Close();
    hill->MyRequestSetGuildHeroBase(porch, hill->GetHeroById(guide));
    EXPECT_TRUE(until([&] { return int(house(porch)->GetStored()) == int(guide); }));
    CD_HeroSiteFrame::Instance()->Show(house(porch));
    frame(8);
    CD_HeroSiteFrame::Instance()->Close();
    CD_HeroRecruitFrame::Instance()->Show();
    frame(8);
    CD_HeroRecruitFrame::Instance()->Close();
    comeHome();
}

TEST_F(GuildDomainTest, a_defence_can_be_watched_again) {
    go();
    hill->MyRequestSetGuildHeroBase(porch, hill->GetHeroList().begin()->second);
    ASSERT_TRUE(until([this] { return house(porch)->GetStored(); }));
    auto* screen = CD_GuildDefendFrame::Instance();
    screen->Show();
    frame(8);
    tap(screen, "FRewardCanvas.BtnChallenge");
    ASSERT_TRUE(until([this] { return game->GetState() == StateGuildDefend; }));
    EXPECT_TRUE(until([] { return Guild::isNightOn(); }));
    const auto waves = hill->defence.waves();
    ASSERT_EQ(waves.size(), 5u);
    constexpr int threeSeconds = 90;
    EXPECT_LE(waves[0].frame, threeSeconds);
    // The death of another hero must not change the health bar of a wounded one.
    const uint32_t guide = hill->defence.heroes().at(0).id;
    auto* guides = control<D_ListBox>(CD_GuildDefendBattleFrame::Instance(), "CanvasSoldier.ListBoxSoldier");
    NC::Notify(NC::HealthChanges, guide, 200, 80);
    CD_GuildDefendBattleFrame::Instance()->HeroDead(guide + 1);
    EXPECT_EQ(guides->Data(0)->Find<D_Progress>("ItemCanvas.ProgressHp")->GetCurrentValue(), 80);
    const auto leave = [this] {
        auto* battle = CD_GuildDefendBattleFrame::Instance();
        EXPECT_TRUE(until([=] { return battle->GetStatus() == BattleRuns; }));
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
    hill->defence.MyRequestGuildDefendVideo(CD_GuildDefendFrame::Instance());
    ASSERT_TRUE(until([this] { return game->GetState() == StateGuildDefend; }));
    EXPECT_EQ(hill->defence.waves().size(), waves.size());
    EXPECT_TRUE(hill->defence.isWon());
    leave();
    // The servers don't have this video.
    Guild::edit([](MSG_RESP_CONSORTIAMYSELF& guild) { guild.defendRecordVideo = 77; });
    hill->defence.MyRequestGuildDefendVideo(CD_GuildDefendFrame::Instance());
    EXPECT_TRUE(until([] { return !InterludeFrame::Instance()->IsShow(); }));
    EXPECT_EQ(game->GetState(), StateGuildDomain);
    comeHome();
}

// The shown battle has to end at the same time as the servers' simulation.
TEST_F(GuildDomainTest, a_shown_defence_ends_like_the_servers_simulation) {
    constexpr double untilItShows = 10, framesASecond = 30;
    go();
    hill->MyRequestSetGuildHeroBase(porch, hill->GetHeroList().begin()->second);
    ASSERT_TRUE(until([this] { return house(porch)->GetStored(); }));
    const double begun = sample::now() / 1'000;
    hill->defence.MyRequestGuildDefend(1);
    ASSERT_TRUE(until([this] { return game->GetState() == StateGuildDefend && Guild::isNightOn(); }));
    const double seconds = Guild::record().defendRecordTime - begun - untilItShows;
    const SceneBattleProcessor& battle = *SceneBattleProcessor::Instance();
    int frames = 0, standing = 0;
    const int all = battle.policy.GetBuildingNum(CampDefender);
    const auto isOver = [&] {
        if (battle.IsEnd()) return true;
        frames = battle.GetCurrFPS();
        standing = battle.policy.GetBuildingNum(CampDefender);
        return false;
    };
    ASSERT_TRUE(until(isOver) || until(isOver));  // it may take until the time limit
    EXPECT_NEAR(frames / framesASecond, seconds, 2);
    EXPECT_EQ(hill->defence.isWon(), 3 * standing >= 2 * all);
    tap(CD_GuildDefendBattleFrame::Instance(), "CanvasWin.ExitBtn");
    EXPECT_TRUE(until([this] { return hill->isOpen(); }));
    comeHome();
}

TEST_F(GuildDomainTest, a_defence_without_a_posted_hero_is_lost) {
    go();
    sample::Account& me = server.account();
    sample::hillOf(me.world, *sample::clubOf(me)).guildHeroes.clear();  // otherwise the servers post one
    auto* screen = CD_GuildDefendFrame::Instance();
    screen->Show();
    frame(8);
    tap(screen, "FRewardCanvas.BtnChallenge");  // the first tap only warns that no hero is posted
    EXPECT_TRUE(CD_HeroSiteFrame::Instance()->IsShow());
    CD_HeroSiteFrame::Instance()->Close();
    screen->Show();
    tap(screen, "FRewardCanvas.BtnChallenge");
    ASSERT_TRUE(until([this] { return game->GetState() == StateGuildDefend; }));
    EXPECT_FALSE(hill->defence.isWon());
    EXPECT_TRUE(until([] { return Guild::record().defendFights == 1; }));
    EXPECT_EQ(Guild::record().defendLevel, 1);
}

TEST_F(GuildDomainTest, the_next_defence_is_blocked_only_while_one_runs) {
    go();
    auto* screen = CD_GuildDefendFrame::Instance();
    screen->Show();
    frame(8);
    const auto canFight = [&](int64_t over) {
        Guild::edit([&](MSG_RESP_CONSORTIAMYSELF& guild) {
            guild.defendRecordVideo = 77;
            guild.defendRecordLevel = guild.defendLevel;
            guild.defendRecordTime = int32_t(GetMainPlayer()->GetServerTime() + over);
        });
        screen->Refresh();
        return control<D_Control>(screen, "FRewardCanvas.BtnChallenge")->IsTouchEnable();
    };
    EXPECT_FALSE(canFight(60));
    EXPECT_TRUE(canFight(-60));
}

TEST_F(GuildDomainTest, a_damaged_video_is_refused) {
    go();
    constexpr int video = 78;
    const auto bytesOf = [](const auto& record) {
        return std::string(reinterpret_cast<const char*>(&record), sizeof record);
    };
    MSG_RESP_GUILD_DEFEND_MONSTER_SOLDIER soldiers{};
    soldiers.count = 1;
    soldiers.groups[0] = {.frame = 300, .count = 1, .monsters = {{.id = Panhead, .level = 2, .count = 5}}};
    MSG_RESP_GUILD_DEFEND_MONSTER_SOLDIER crowd{};
    crowd.count = 8;
    for (auto& group : crowd.groups) {
        group = {.frame = 300, .count = 10};
        std::ranges::fill(group.monsters, GuildDefendMonsterSoldier{.id = Panhead, .level = 2, .count = 255});
    }
    const std::string begins = bytesOf(MSG_RESP_GUILD_DEFEND{});
    const std::string folder = engine::writablePath() + "DOWN/", path = folder + std::to_string(video);
    engine::makeFolder(folder);
    clientConfig().videoPull = server.httpAddress() + "/video";
    Guild::edit([](MSG_RESP_CONSORTIAMYSELF& guild) { guild.defendRecordVideo = video; });
    for (const std::string& bytes :
         {bytesOf(soldiers), begins + bytesOf(soldiers), bytesOf(crowd) + begins}) {
        SCOPED_TRACE(bytes.size());
        MsgInfoFrame::Instance()->Close();
        ASSERT_TRUE(engine::writeFile(path, bytes));
        hill->defence.MyRequestGuildDefendVideo(CD_GuildDefendFrame::Instance());
        frame(20);
        EXPECT_TRUE(hill->defence.waves().empty());
        EXPECT_EQ(game->GetState(), StateGuildDomain);
        EXPECT_LT(engine::fileSize(path), 0);
        EXPECT_TRUE(MsgInfoFrame::Instance()->IsShow());
    }
}

TEST_F(GuildDomainTest, posting_guild_heroes_needs_a_rank) {
    go();
    auto* screen = CD_HeroSiteFrame::Instance();
    screen->Show(house(porch));
    frame(8);
    const auto tapGuide = [&] {
        tap(control<D_ListBox>(screen, "ListBoxCanvs.HeroListBox")->Data(0)->Find("HeroCanvs"));
        frame(8);
    };
    const uint8_t job = Guild::record().job;
    Guild::edit([](MSG_RESP_CONSORTIAMYSELF& guild) { guild.job = 0; });
    const int asked = server.count(Requests::SeatGuide);
    tapGuide();
    EXPECT_EQ(server.count(Requests::SeatGuide), asked);
    Guild::edit([=](MSG_RESP_CONSORTIAMYSELF& guild) { guild.job = job; });
    tapGuide();
    EXPECT_EQ(server.count(Requests::SeatGuide), asked + 1);
    screen->Close();
}

TEST_F(GuildDomainTest, a_double_tap_posts_a_guild_hero_once) {
    go();
    const int guide = hill->GetHeroList().begin()->first;
    const auto sits = [&] { return int(house(porch)->GetStored()) == guide; };
    ASSERT_FALSE(sits());
    auto* screen = CD_HeroSiteFrame::Instance();
    screen->Show(house(porch));
    doubleTap(screen, "ListBoxCanvs.HeroListBox.0.HeroCanvs");
    frame(30);
    EXPECT_TRUE(sits());
    tap(control<D_ListBox>(screen, "ListBoxCanvs.HeroListBox")->Data(0)->Find("HeroCanvs"));
    EXPECT_TRUE(until([&] { return !sits(); }));
    screen->Close();
}

TEST_F(GuildDomainTest, guild_rewards_are_shown_in_the_domain_and_after_a_battle) {
    go();
    const struct {
        FormBase* told;
        std::function<void()> answer;
    } rewards[] = {{FlameRewardFrame::Instance(),
                    [] { receive(MSG_RESP_FLAME_REWARD{.honor = 1'800, .keepsakes = 1'800}); }},
                   {RewardAlertFrame::Instance(), [] {
                        MSG_RESP_CONSORTIA_BATTLE_REWARD m{};
                        m.honor = 40;
                        receive(m);
                    }}};
    for (const auto& [told, answer] : rewards) {
        SCOPED_TRACE(typeid(*told).name());
        answer();
        EXPECT_TRUE(told->IsShow());
        Screens::closeAll();
    }
    game->SetGameState(StateMainCity);
    for (const auto& [told, answer] : rewards) {
        SCOPED_TRACE(typeid(*told).name());
        game->SetGameState(StateRaid);
        answer();
        EXPECT_FALSE(told->IsShow());
        game->SetGameState(StateMainCity);
        EXPECT_TRUE(until([told = told] {
            playerNotices->CheckNotify();
            return told->IsShow();
        }));
        Screens::closeAll();
    }
}

TEST_F(GuildDomainTest, a_full_list_of_buffs_stays_as_it_is) {
    Guild::edit([](MSG_RESP_CONSORTIAMYSELF& guild) { guild.buffCount = uint8_t(std::size(guild.buffs)); });
    const MSG_RESP_CONSORTIAMYSELF before = Guild::record();
    playerDomain->_upgradeDomainBuff(1);
    EXPECT_EQ(std::memcmp(&before, &Guild::record(), sizeof before), 0);
}

TEST_F(GuildDomainTest, gifts_with_ids_above_255_can_be_taken) {
    const int asked = server.count(Requests::TakeFromChestHouse);
    constexpr uint16_t gift = 300;
    RequestDomainGainWelfare(gift, WelfareRedPacket);
    ASSERT_TRUE(until([=, this] { return server.count(Requests::TakeFromChestHouse) > asked; }));
    EXPECT_EQ(server.last<DomainChoice>(Requests::TakeFromChestHouse).target, gift);
}

TEST_F(GuildDomainTest, chests_and_gifts_count_as_news_until_they_are_taken) {
    auto* house = ConsortiaWelfareHouseFrame::Instance();
    const auto lookIn = [&] {
        const int answered = server.count(Requests::AskForClubChests);
        house->Show();
        ASSERT_TRUE(until([&] { return server.count(Requests::AskForClubChests) > answered; }));
        frame(10);
    };
    MSG_RESP_DOMAIN_BROADCAST came{};
    came.kind = came.ChestCame;
    came.chest = {.seconds = 3'600, .id = 1, .kind = 1};
    receive(came);
    EXPECT_TRUE(playerDomain->hasNews());
    lookIn();
    MSG_RESP_DOMAIN_GUILDCHEST waiting{};
    waiting.chests[waiting.count++] = came.chest;
    receive(waiting);
    house->Close(false);
    EXPECT_TRUE(playerDomain->hasNews());
    // Gifts that the player hasn't taken count as news, too.
    for (const bool giftWaits : {true, false}) {
        lookIn();
        MSG_RESP_DOMAIN_REDPACKET gifts{};
        gifts.last = gifts.count = 1;
        gifts.packets[0] = {
            .seconds = 3'600, .id = 1, .gift = 1, .shares = 3, .sender = "Pim", .taken = !giftWaits};
        receive(gifts);
        EXPECT_EQ(control<D_Control>(house, "CanvasTab_2.ImgRoundStone")->isVisible(), giftWaits);
        house->Close(false);
        EXPECT_EQ(playerDomain->hasNews(), giftWaits);
    }
    // The answer about a taken chest arrives after the player has closed the window.
    receive(came);
    lookIn();
    receive(waiting);
    house->Close(false);
    EXPECT_TRUE(playerDomain->hasNews());
    MSG_RESP_DOMAIN_GAINWELFARE taken{};
    taken.kind = WelfareChests;
    receive(taken);
    EXPECT_FALSE(playerDomain->hasNews());
}

TEST_F(GuildDomainTest, the_salary_button_works_again_after_a_lost_answer) {
    auto* house = ConsortiaWelfareHouseFrame::Instance();
    house->ShowType(WelfareTabRedPackets);
    frame(20);
    // Receives an incomplete list of gifts. After a refresh, the next message replaces it.
    MSG_RESP_DOMAIN_REDPACKET page{};
    page.count = 1;
    page.packets[0] = {.seconds = 3'600, .id = 1, .gift = 1, .shares = 3, .sender = "Pim"};
    receive(page);
    house->Refresh();
    page.last = 1;
    receive(page);
    EXPECT_EQ(control<D_ListBox>(house, "CanvsSnatch.GiftListBox")->Count(), 1);

    server.answer(Requests::TakeSalary, [](const SampleServer::Request&) {});
    MSG_RESP_GUILD_SALARY_INFO pay{};
    pay.open = 1;
    pay.amount = 5;
    house->ShowType(WelfareTabSalary);
    frame(10);
    receive(pay);
    tap(house, "CanvsSalary.GetSalaryCanvs");
    const auto* button = control<D_Control>(house, "CanvsSalary.GetSalaryCanvs");
    EXPECT_FALSE(button->IsTouchEnable());
    receive(pay);
    EXPECT_TRUE(button->IsTouchEnable());
    house->Close();
}

TEST_F(GuildDomainTest, a_taken_salary_is_no_news_even_if_the_window_was_closed_early) {
    auto* house = ConsortiaWelfareHouseFrame::Instance();
    house->ShowType(WelfareTabSalary);
    ASSERT_TRUE(until([] { return playerDomain->salaryWaits(); }));
    frame(10);
    tap(house, "CanvsSalary.GetSalaryCanvs");
    house->Close(false);
    EXPECT_TRUE(until([] { return !playerDomain->salaryWaits(); }));
}

TEST_F(GuildDomainTest, a_gift_can_be_taken_only_once) {
    RequestConsortiaCheckIn();  // the first members who check in each day leave a gift
    ASSERT_TRUE(until([] { return playerGuild->checkedIn(); }));
    auto* house = ConsortiaWelfareHouseFrame::Instance();
    house->ShowType(WelfareTabRedPackets);
    auto* gifts = control<D_ListBox>(house, "CanvsSnatch.GiftListBox");
    ASSERT_TRUE(until([&] { return gifts->Count() > 0; }));
    const int sparks = player->GetCredit(), asked = server.count(Requests::TakeFromChestHouse);
    tap(gifts->Data(0)->Find("ItemCanvs.SnatchCanvs"));
    EXPECT_TRUE(until([&] { return player->GetCredit() > sparks; }));
    frame(5);
    tap(gifts->Data(0)->Find("ItemCanvs.SnatchCanvs"));
    frame(5);
    EXPECT_EQ(server.count(Requests::TakeFromChestHouse), asked + 1);
    house->Close();
}

}  // namespace
