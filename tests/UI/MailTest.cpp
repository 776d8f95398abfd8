// Mails: reports of raids, parcels and announcements.
#include "Classes/Battle/BattleNodes.h"
#include "Classes/Battle/video/GameBattlePlayer.h"
#include "Classes/Battle/video/VideoFileManager.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Mail/Mail.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Base/Places.h"
#include "Classes/UI/Base/ShadeFrame.h"
#include "Classes/UI/Battle/BattleReportFrame.h"
#include "Classes/UI/Heroes/ReviveHeroFrame.h"
#include "Classes/UI/Mail/BattleNoticeFrame.h"
#include "Classes/UI/Mail/EmailFrame.h"
#include "Classes/UI/Mail/EmailGetGoodAllAlertFrame.h"
#include "Classes/UI/Mail/NoticeEmailFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "server/Mail.h"
#include "tests/support/GameTest.h"

namespace {

struct MailTest : GameTest {
    MailTest() {
        server.account().get<sample::Mail>().toSimulate.clear();  // without simulated raids
        enterMainCity();
        until([this] { return mail.newCount() > 0; });
    }

    ~MailTest() override {
        if (fallen) fallen->reviveTime = 0;
    }

    void openBox() {
        box->Show();
        frame(20);  // the reports and parcels arrive
    }
    void openParcels() {
        openBox();
        tap(box, "CanvasTab_3");
        ASSERT_EQ(parcels()->Count(), Parcels);
    }
    D_ListBox* reports() { return control<D_ListBox>(box, "EMailCanvss.CanvasMain.BattleListBox"); }
    D_ListBox* parcels() { return control<D_ListBox>(box, "GoodsCanvas.CanvasMain.GoodsListBox"); }
    // Taps a control inside a list's item.
    void tapIn(D_ListBox* list, int item, const char* path) {
        tap(list->Data(item)->Find(path));
        frame(5);
    }

    // Starts the replay of a raid, which the server simulates first.
    void watchAgain(int report) {
        clientConfig().videoPull = serverAddress + "/video";
        auto& post = server.account().get<sample::Mail>();
        post.toSimulate = {post.reports[size_t(report)].video};
        box->Show();
        ASSERT_TRUE(until([&] { return post.toSimulate.empty() && reports()->Count() == Reports; }));
        frame(20);  // until the window has opened fully
        tapIn(reports(), report, "ItemCanvas.ImgPlay");
        ASSERT_TRUE(until([this] { return game->GetState() == StateRaidReplay; }));
    }

    // Returns the notice that "Neighbour 0" to "Neighbour 9" have raided the player while he was away.
    static MSG_RESP_BATTLEEMAILNOTICE raidsOfNeighbours() {
        MSG_RESP_BATTLEEMAILNOTICE m{.count = 40};  // more than the message has entries
        for (int i = 0; i < int(std::size(m.attacks)); ++i) {
            setText(m.attacks[i].name, "Neighbour " + std::to_string(i));
            m.attacks[i].battlePower = 900 + i;
            m.attacks[i].age = raidAge;
        }
        return m;
    }

    // The reports that the player has at first, in their order. The first two are new.
    enum Report { OttosRaid, NansRaid, PimsPractice, PuddlesRaid, Reports };
    static constexpr int Parcels = 4;                             // how many parcels the player has at first
    static constexpr int32_t raidAge = 3'700;                     // seconds
    static constexpr double Minute = 60'000, Hour = 60 * Minute;  // for `Time::step`

    EmailFrame* box = EmailFrame::Instance();
    BattleNoticeFrame* raids = BattleNoticeFrame::Instance();
    Mail& mail = *playerMail;
    Hero* fallen = nullptr;  // a dead hero, who is revived at the end of the test
};

TEST_F(MailTest, the_badge_counts_new_reports_and_parcels) {
    const auto badge = [] {
        return textOf(GameFrame::Instance(), "CanvasShop.EmailCanvas.NumCanvas.NameLabel");
    };
    EXPECT_EQ(badge(), "6");  // two reports and four parcels
    openBox();
    EXPECT_EQ(mail.reports().size(), size_t(Reports));
    EXPECT_EQ(mail.newCount(), 0);
    EXPECT_EQ(badge(), "4");
    // Two digits leave the white ring of the red dot free.
    receive(MSG_RESP_NEWEMAILNOTICE{.count = 20});
    const auto* number = GameFrame::Instance()->get<D_Label>("CanvasShop.EmailCanvas.NumCanvas.NameLabel");
    EXPECT_EQ(number->GetText(), "24");
    constexpr float insideRing = 0.8f;
    EXPECT_LT(number->textRect().size.width, insideRing * number->getParent()->getContentSize().width);
    receive(MSG_RESP_NEWEMAILNOTICE{.count = UINT32_MAX});
    EXPECT_EQ(badge(), std::to_string(INT32_MAX));
}

// After a notice, all reports are requested, since only the server knows where in the list the new ones
// belong.
TEST_F(MailTest, reports_are_requested_again_only_after_a_notice) {
    openBox();
    const int asked = server.count(Requests::OpenLetters);
    box->Close();
    openBox();
    EXPECT_EQ(server.count(Requests::OpenLetters), asked);
    box->Close();
    receive(MSG_RESP_NEWEMAILNOTICE{.count = 1});
    openBox();
    EXPECT_EQ(server.count(Requests::OpenLetters), asked + 1);
    EXPECT_EQ(reports()->Count(), Reports);
}

TEST_F(MailTest, the_age_of_reports_is_up_to_date_when_the_mail_box_opens) {
    openBox();
    const auto age = [this] {
        return reports()->Data(NansRaid)->Find<D_Label>("ItemCanvas.LabelTime")->GetText();
    };
    EXPECT_EQ(age(), "7h ago");
    box->Close();
    engine::Time::step(2 * Hour);
    box->Show();
    EXPECT_EQ(age(), "9h ago");
}

TEST_F(MailTest, after_a_new_login_read_reports_are_still_listed) {
    openBox();
    box->Close();
    engine::Time::step(Minute);  // the connection is cut by then
    enterMainCity();
    ASSERT_TRUE(until([this] { return mail.parcelCount() > 0; }));
    openBox();
    EXPECT_TRUE(isShown(box, "EMailCanvss"));
    EXPECT_EQ(reports()->Count(), Reports);
}

TEST_F(MailTest, pages_of_mails_are_requested_until_all_have_arrived) {
    constexpr int all = 20, pages = 3;  // each page has up to nine reports
    auto& post = server.account().get<sample::Mail>();
    post.reports.resize(1);
    for (int id = 2; id <= all; ++id) {
        post.reports.push_back(post.reports[0]);
        post.reports.back().id = id;
    }
    openBox();
    EXPECT_TRUE(until([this] { return mail.reports().size() == all; }));
    EXPECT_EQ(server.count(Requests::OpenLetters), pages);
    EXPECT_EQ(mail.newCount(), 0);

    // Neither a repeated page nor an empty one may lead to further requests, although more mails are
    // announced.
    MSG_RESP_EMAILINFO page{
        .page = pages - 1, .count = 2, .total = all, .mails = {post.reports[18], post.reports[19]}};
    receive(page);
    EXPECT_EQ(mail.reports().size(), size_t(all));
    page.count = 0;
    page.total = 99;
    receive(page);
    frame(5);
    EXPECT_EQ(server.count(Requests::OpenLetters), pages);
}

TEST_F(MailTest, a_report_shows_the_result_and_the_losses_of_a_raid) {
    openBox();
    const auto text = [this](int row, const char* label) {
        return reports()->Data(row)->Find<D_Label>(std::string("ItemCanvas.") + label)->GetText();
    };
    const auto shows = [this](int row, const char* control) {
        return reports()->Data(row)->Find(std::string("ItemCanvas.") + control)->isVisible();
    };
    EXPECT_EQ(text(OttosRaid, "DefenseCanvas.Label"), "Town held!");
    EXPECT_EQ(text(OttosRaid, "MoneyCanvas.LabelNum"), "0");
    EXPECT_EQ(text(NansRaid, "DefenseCanvas.Label"), "They got in");
    EXPECT_EQ(text(NansRaid, "LabelDamage"), "72%");
    EXPECT_EQ(text(NansRaid, "CrystalCanvas.LabelNum"), "-3100");
    EXPECT_EQ(text(NansRaid, "LabelTime"), "7h ago");
    EXPECT_FALSE(shows(PimsPractice, "MoneyCanvas"));
    EXPECT_TRUE(shows(PimsPractice, "CenterCanvas.TopCanvas.Label"));
    const auto isWon = [this](int row, const char* star) {
        const auto* image = reports()->Data(row)->Find<D_Image>(std::string("ItemCanvas.StarCanvas.") + star);
        return image->getOpacity() == 255;
    };
    EXPECT_TRUE(isWon(NansRaid, "ImgStar_1"));
    EXPECT_FALSE(isWon(NansRaid, "ImgStar_2"));
    EXPECT_TRUE(isWon(PuddlesRaid, "ImgStar_3"));
}

TEST_F(MailTest, after_a_report_the_mail_box_opens_again) {
    openBox();
    tapIn(reports(), PuddlesRaid, "ItemCanvas.CenterCanvas");  // opens a menu, which the next tap closes
    const engine::Point button = middleOf(reports()->Data(NansRaid)->Find("ItemCanvas.ReportCanvas"));
    server.hangUp();  // the report comes once the connection is resumed
    ASSERT_TRUE(until([] { return g_GameSrvConnetState == LinkLost; }));
    tap(button);
    auto* report = BattleReportFrame::Instance();
    ASSERT_TRUE(until([=] { return report->IsShow(); }));
    EXPECT_FALSE(control<D_Canvas>(box, "EMailCanvss.CanvasMenu")->isVisible());
    EXPECT_EQ(textOf(report, "CanvasCenter.CanvasRes.CanvasMoney.LabelNum"), "-6 400");
    EXPECT_FALSE(box->IsShow());
    tap(report, "ExitBtn");
    EXPECT_TRUE(box->IsShow());
    EXPECT_TRUE(GameFrame::Instance()->IsShow());
    EXPECT_TRUE(Screens::isShown("ChatFrame"));

    // A late report isn't shown after the mail box was closed, or another page was opened.
    box->Close();
    receive(MSG_RESP_READEMAIL{.id = 1});
    EXPECT_FALSE(report->IsShow());
    openBox();
    server.links[player->GetUserId()].delay = 2'000;  // milliseconds
    tapIn(reports(), NansRaid, "ItemCanvas.ReportCanvas");
    tap(box, "CanvasTab_3");
    frame(100);
    EXPECT_FALSE(report->IsShow());
    // Nor does it open over an attack that the player has begun meanwhile.
    tap(box, "CanvasTab_1");
    tapIn(reports(), NansRaid, "ItemCanvas.ReportCanvas");
    tapIn(reports(), OttosRaid, "ItemCanvas.CenterCanvas");
    tap(box, "EMailCanvss.CanvasMenu.CanvasAttack");
    EXPECT_TRUE(until([this] { return game->GetState() == StateRaid; }));
    EXPECT_FALSE(report->IsShow());
}

TEST_F(MailTest, the_name_in_a_report_opens_a_menu_to_attack_this_player) {
    openBox();
    auto* menu = control<D_Canvas>(box, "EMailCanvss.CanvasMenu");
    const auto attack = [this] { return textOf(box, "EMailCanvss.CanvasMenu.CanvasAttack.Label"); };
    tapIn(reports(), OttosRaid, "ItemCanvas.CenterCanvas");
    EXPECT_TRUE(menu->IsVisibleEx());
    EXPECT_EQ(attack(), "Attack");
    tapIn(reports(), PimsPractice, "ItemCanvas.CenterCanvas");
    EXPECT_FALSE(menu->isVisible());
    tapIn(reports(), PimsPractice, "ItemCanvas.CenterCanvas");
    EXPECT_EQ(attack(), "Practise");
    frame(5);
    EXPECT_TRUE(menu->IsVisibleEx());
    // The list follows a thumb that rolls while it taps the menu. Only scrolling closes the menu.
    for (float way : {10.f, 40.f}) {
        reports()->AdjustViewOffset(reports()->GetViewOffset() + engine::Point{0, way});
        EXPECT_EQ(menu->isVisible(), way == 10);
    }
}

// If a hero is still recovering, the player is asked first whether to revive him. He can also cancel the raid.
TEST_F(MailTest, before_an_attack_in_return_fallen_heroes_can_be_revived) {
    openBox();
    fallen = player->GetPreferenceHeroes().empty() ? player->GetHeroList().begin()->second
                                                   : player->GetPreferenceHeroes().front();
    ASSERT_TRUE(fallen->site);
    fallen->reviveTime = 60;
    auto* revive = ReviveHeroFrame::Instance();
    tapIn(reports(), NansRaid, "ItemCanvas.CenterCanvas");
    tap(box, "EMailCanvss.CanvasMenu.CanvasAttack");
    ASSERT_TRUE(revive->IsShow());
    EXPECT_EQ(textOf(revive, "PopFrame.ReviveCanvs.NumLabel"), "10");
    tap(revive, "PopFrame.CloseImg");
    EXPECT_FALSE(revive->IsShow());
    EXPECT_FALSE(player->GetBattleRequest());
    tap(box, "EMailCanvss.CanvasMenu.CanvasAttack");
    tap(revive, "PopFrame.ReviveCanvs");
    EXPECT_TRUE(until([this] { return server.count(Requests::RaidTown) > 0; }));
}

// Soldiers spread as they walk. The map must not move to them again and again, with a stop after each second.
TEST_F(MailTest, at_the_start_of_a_replay_the_map_moves_to_the_raiders_once) {
    watchAgain(NansRaid);
    frame(10);  // until they have landed
    const NormalMap& map = *SceneManager::GetInstance()->GetCurMap();
    int moves = 0;
    float speed = 0;  // pixels in a frame
    for (int i = 0; i < 200; ++i) {
        const engine::Rect before = map.GetViewRect();
        frame();
        const engine::Rect now = map.GetViewRect();
        const engine::Point way{now.midX() - before.midX(), now.midY() - before.midY()};
        const float last = std::exchange(speed, way.length() * map.GetZoomScale());
        if (last < 0.5f && speed > 1) ++moves;
    }
    EXPECT_EQ(moves, 1);
}

TEST_F(MailTest, after_a_replay_the_winners_cheer_before_the_report_slides_in) {
    watchAgain(OttosRaid);
    std::vector<INode*> defenders;
    const auto& units = GameBattlePlayer::Instance()->units();
    ASSERT_TRUE(until([&] {
        if (units.empty()) return !defenders.empty();
        defenders.clear();
        for (const auto& [id, unit] : units)
            if (unit->camp == CampDefender && unit->is(UnitType::Hero) && unit->hp > 0)
                defenders.push_back(BattleNodes::of(*unit));
        return false;
    }));
    auto* report = BattleReportFrame::Instance();
    ASSERT_TRUE(until([=] { return report->IsShow(); }));
    for (const INode* hero : defenders) EXPECT_EQ(ActionPlayer::GetActionType(hero), ActionCheer);
    const D_Canvas* root = report->layout()->GetRoot();
    EXPECT_LT(root->getPositionY(), 0);
    seconds(2);
    EXPECT_EQ(root->getPositionY(), 0);
    tap(report, "ExitBtn");
    EXPECT_TRUE(until([this] { return box->IsShow(); }));
}

TEST_F(MailTest, the_mail_box_opens_again_if_a_video_is_missing) {
    openBox();
    box->Close();
    VideoFileManager::Instance()->RequestDownload(1, VideoOfMail);
    EXPECT_TRUE(until([this] { return box->IsShow(); }));
}

TEST_F(MailTest, a_collected_parcel_leaves_the_list) {
    openParcels();
    EXPECT_EQ(textOf(box, "CanvasTab_3.Label_1"), "4/40");
    const int coins = player->GetMoney();
    tapIn(parcels(), 0, "ItemCanvas.RewardCanvs");
    ASSERT_TRUE(until([this] { return parcels()->Count() == Parcels - 1; }));
    EXPECT_EQ(player->GetMoney(), coins + 12'000);
    EXPECT_EQ(textOf(box, "CanvasTab_3.Label_1"), "3/40");
}

TEST_F(MailTest, a_refused_parcel_stays_in_the_list_unless_it_no_longer_exists) {
    openParcels();
    using Answer = MSG_RESP_EMAILGOODS;
    constexpr uint32_t unknown = 77;
    const int32_t first = mail.parcels().begin()->first;
    for (uint32_t refused :
         {uint32_t(Answer::NoHeroPlace), uint32_t(Answer::NotNow), uint32_t(Answer::BagFull), unknown})
        receive(Answer{.result = refused, .id = first});
    EXPECT_EQ(mail.parcelCount(), Parcels);
    receive(Answer{.result = Answer::Gone, .id = first});
    EXPECT_EQ(parcels()->Count(), Parcels - 1);
}

// A parcel that is already known isn't replaced. A parcel of an unknown kind is counted, but not shown.
TEST_F(MailTest, the_mail_box_is_full_with_forty_parcels) {
    openParcels();
    constexpr uint8_t unknownKind = 7;
    MSG_RESP_GOODSEMAILINFO more{.count = 2, .total = Mail::MostParcels};
    more.mails[0].id = mail.parcels().begin()->first;
    more.mails[1].id = 900;
    more.mails[1].kind = unknownKind;
    receive(more);
    EXPECT_EQ(parcels()->Count(), Parcels);
    EXPECT_EQ(mail.parcels().size(), size_t(Parcels + 1));
    EXPECT_EQ(textOf(box, "CanvasTab_3.Label_1"), "40/40");
    EXPECT_FALSE(mail.ChecktGoodsEmailCount());
    more.total = Mail::MostParcels - 1;
    receive(more);
    EXPECT_TRUE(mail.ChecktGoodsEmailCount());
}

TEST_F(MailTest, all_parcels_can_be_collected_at_once) {
    auto* unpacked = EmailGetGoodAllAlertFrame::Instance();
    openParcels();
    MSG_RESP_AUTO_EMAILGOODS refused{};
    refused.result = refused.NothingTaken;
    receive(refused);
    EXPECT_FALSE(unpacked->IsShow());
    EXPECT_EQ(mail.parcelCount(), Parcels);

    const int glasses = CItemMgr::Instance()->GetItemNumByID(Hourglass5);
    tap(box, "GoodsCanvas.CanvasMain.GetGoodsAllCanvs.GetGoodsAllBtn");
    ASSERT_TRUE(until([=] { return unpacked->IsShow(); }));
    EXPECT_TRUE(ShadeFrame::Instance()->showsPicture());  // the mail box stays in sight
    EXPECT_EQ(CItemMgr::Instance()->GetItemNumByID(Hourglass5), glasses + 3);
    EXPECT_EQ(mail.parcelCount(), 0);
    EXPECT_TRUE(control<D_Control>(box, "GoodsCanvas.CanvasMain.TipLabel")->isVisible());
    receive(MSG_RESP_AUTO_EMAILGOODS{});  // the answer to a second tap, without rewards
    EXPECT_EQ(control<D_ListBox>(unpacked, "CanvasMain.RewardListBox")->Count(), 1);
    tap(unpacked, "CanvasMain.SubMitCanvas");
    EXPECT_FALSE(unpacked->IsShow());
    EXPECT_TRUE(box->IsShow());
}

// The list has five rewards in a row, each with the picture of its kind.
TEST_F(MailTest, the_contents_of_all_parcels_are_listed_together) {
    constexpr uint16_t unknownItem = 65'000, teapotSnail = 40001;
    std::vector<MailReward> rewards(12, {.count = 3, .type = RewardRedEssence});
    rewards[0] = {.count = 1, .id = MartaRye, .type = MailReward::HeroSoul};
    rewards[1] = {.count = 1, .id = teapotSnail, .type = MailReward::Pet};
    rewards[2] = {.count = 1, .id = unknownItem, .type = MailReward::Item};
    rewards[3] = {.count = 3, .id = Hourglass5, .type = MailReward::Item};
    auto* unpacked = EmailGetGoodAllAlertFrame::Instance();
    openBox();
    unpacked->InitItem(rewards);
    frame(20);  // until the window has opened
    auto* list = control<D_ListBox>(unpacked, "CanvasMain.RewardListBox");
    const auto shows = [=](int row, const char* path) {
        return list->Data(row)->Find(std::string("ListRow.") + path)->isVisible();
    };
    ASSERT_EQ(list->Count(), 3);
    EXPECT_TRUE(shows(2, "Reward_2"));
    EXPECT_FALSE(shows(2, "Reward_3"));
    const auto picture = [=](int row, const char* path) {
        return list->Data(row)->Find<D_Image>(std::string("ListRow.") + path)->GetImage().name;
    };
    EXPECT_EQ(picture(0, "Reward_1.Mark"), "ui/res/hero_clip.png");
    EXPECT_FALSE(shows(0, "Reward_3.Mark"));
    EXPECT_EQ(picture(1, "Reward_1.Icon"), "ui/res/giftbag/type_7.png");
    // A tap on a reward opens its description in front of the list.
    for (const char* thing : {"ListRow.Reward_1", "ListRow.Reward_4", "ListRow.Reward_5"}) {
        tapIn(list, 0, thing);
        BaseFrame* about = FrameManager::Instance()->GetFrontFrame();
        EXPECT_NE(about, unpacked) << thing;
        about->Close();
    }
    tap(unpacked, "CanvasMain.SubMitCanvas");
    seconds(1);
    EXPECT_FALSE(unpacked->IsShow());
    // If the answer is late, the list waits until the player has closed the window that he has opened since.
    Screens::show("BagFrame");
    MSG_RESP_AUTO_EMAILGOODS taken{.rewardCount = 1};
    taken.rewards[0] = rewards[0];
    receive(taken);
    EXPECT_FALSE(unpacked->IsShow());
    constexpr bool animated = true;
    Screens::close("BagFrame", animated);
    EXPECT_TRUE(until([=] { return unpacked->IsShow(); }));
}

TEST_F(MailTest, raids_during_the_players_absence_are_listed_with_their_losses) {
    receive(raidsOfNeighbours());
    playerNotices->CheckNotify();
    ASSERT_TRUE(raids->IsShow());
    auto* list = control<D_ListBox>(raids, "CanvasMain.CanvsTop.InfoCanvs.NoticedListBox");
    ASSERT_EQ(list->Count(), 10);
    const auto text = [=](const char* label) {
        return list->Data(9)->Find<D_Label>(std::string("ItemCanvas.") + label)->GetText();
    };
    EXPECT_EQ(text("NameLabel"), "Neighbour 9");
    EXPECT_EQ(text("PowerCanvas.LabelNum"), "909");
    EXPECT_EQ(text("TimeLabel"), "1h ago");

    // The losses arrive with the reports.
    MSG_RESP_EMAILINFO reports{.count = 1, .total = 1};
    setText(reports.mails[0].name, "Neighbour 9");
    reports.mails[0].age = raidAge + 2;
    reports.mails[0].money = 350;
    receive(reports);
    EXPECT_EQ(text("MoneyCanvas.LabelNum"), "-350");
    EXPECT_EQ(text("CrystalCanvas.LabelNum"), "0");
    EXPECT_EQ(text("ResultLabel"), "Town held!");
    EXPECT_FALSE(list->Data(8)->Find("ItemCanvas.MoneyCanvas")->isVisible());
    // The reports still count as unread.
    ASSERT_TRUE(until([this] { return mail.reports().size() > Reports; }));
    EXPECT_EQ(server.count(Requests::ReadReport), 0);
    EXPECT_EQ(mail.newCount(), 2);
}

// If the player leaves the town, the list of raids opens again when he returns. Once he has confirmed the
// list, it stays closed.
TEST_F(MailTest, raids_during_the_players_absence_are_shown_until_he_confirms_them) {
    receive(raidsOfNeighbours());
    playerNotices->CheckNotify();
    ASSERT_TRUE(raids->IsShow());
    ASSERT_TRUE(until([this] { return mail.reports().size() == Reports; }));
    player->entrance = 0;
    game->SetGameState(StateVisit);
    EXPECT_FALSE(raids->IsShow());
    playerNotices->CheckNotify();
    EXPECT_FALSE(raids->IsShow());
    game->SetGameState(StateMainCity);
    ASSERT_TRUE(until([this] { return raids->IsShow(); }));
    tap(raids, "CanvasMain.OkBtn");
    seconds(1);
    playerNotices->CheckNotify();
    raids->Show();
    EXPECT_FALSE(raids->IsShow());
    openBox();
    EXPECT_EQ(mail.newCount(), 0);
}

TEST_F(MailTest, another_account_gets_no_list_of_raids) {
    receive(raidsOfNeighbours());
    player->SetUserId(player->GetUserId() + 1);
    player->Init();
    EXPECT_EQ(mail.attacks().count, 0);
}

TEST_F(MailTest, reports_loaded_for_the_notice_are_not_listed_twice) {
    openBox();
    ASSERT_EQ(reports()->Count(), Reports);
    box->Close();
    receive(MSG_RESP_BATTLEEMAILNOTICE{.count = 1});
    playerNotices->CheckNotify();
    ASSERT_TRUE(raids->IsShow());
    frame(20);
    Screens::close("BattleNoticeFrame", false);
    openBox();
    EXPECT_EQ(reports()->Count(), Reports);
}

TEST_F(MailTest, announcements_are_shown_one_after_the_other) {
    auto* notice = NoticeEmailFrame::Instance();
    notice->Show();
    EXPECT_FALSE(notice->IsShow());

    constexpr int count = 3;
    MSG_RESP_NOTICEEMAIL m{.count = count};
    for (int i = 0; i < count; ++i) {
        setText(m.notices[i].text, "Notice " + std::to_string(i));
        m.notices[i].id = 7 + i;
    }
    FrameManager::Instance()->CloseAllFrame();
    GameFrame::Instance()->Show();
    receive(m);
    ASSERT_TRUE(notice->IsShow());
    for (int i = 0; i < count; ++i) {
        EXPECT_EQ(textOf(notice, "CanvasMain.CanvsTop.InfoCanvs.ContentLabel"),
                  "Notice " + std::to_string(i));
        EXPECT_EQ(textOf(notice, "CanvasMain.OkBtn.Label"), i < count - 1 ? "Next" : "OK");
        EXPECT_TRUE(until([&] { return server.count(Requests::DeleteReport) == i + 1; }));
        tap(notice, "CanvasMain.OkBtn");
    }
    seconds(1);
    EXPECT_FALSE(notice->IsShow());
}

// The town's map is still being loaded then.
TEST_F(GameTest, an_announcement_that_comes_during_the_login_waits_for_the_town) {
    EXPECT_FALSE(engine::Ptr<SelfScene>::adopt(new SelfScene)->GetTestAddNode());
    MSG_RESP_NOTICEEMAIL m{.count = 1};
    setText(m.notices[0].text, "Welcome back!");
    server.replaceMessage = [m, isSent = false](const std::string& message) mutable {
        std::vector<std::string> all{message};
        if (!std::exchange(isSent, true)) all.emplace_back(reinterpret_cast<const char*>(&m), sizeof m);
        return all;
    };
    login();
    auto* notice = NoticeEmailFrame::Instance();
    ASSERT_TRUE(until([=] {
        usleep(1'000);  // the HTTP client has a thread of its own
        return notice->IsShow();
    }));
    EXPECT_EQ(textOf(notice, "CanvasMain.CanvsTop.InfoCanvs.ContentLabel"), "Welcome back!");
    EXPECT_EQ(game->GetState(), StateMainCity);
    notice->Close();
}

}  // namespace
