// The guild's window: its pages for each rank, its requests, and what happens if a rank changes.
#include "Classes/Data/GuildTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/scene/HomeNews.h"
#include "Classes/Net/NetCenter/ChatMessages.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/Places.h"
#include "Classes/UI/Chat/ChatFrame.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/ExitFrame.h"
#include "Classes/UI/Guild/MyConsortiaFrame.h"
#include "Classes/UI/Guild/MyConsortiaPresentFrame.h"
#include "Classes/UI/Guild/MyConsortiaRecruitAlertFrame.h"
#include "Classes/UI/Guild/MyConsortiaRenameFrame.h"
#include "Classes/UI/Ranks/RankFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_EditBox.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/scene/Host.h"
#include "server/Feature.h"
#include "server/Guild.h"
#include "tests/support/GameTest.h"

namespace {

struct GuildScreensTest : GameTest {
    GuildScreensTest() {
        enterMainCity();
        until([] { return Guild::record().guildId == NoGuild; });
    }

    void open() {
        screen->Show();
        frame(8);
    }
    // Opens the window without a guild, and waits for the list of guilds to join.
    void openList(int leastGuilds = 1) {
        open();
        ASSERT_TRUE(until([=, this] { return guilds()->Count() >= leastGuilds; }));
    }
    void join(int32_t club) {
        RequestJoinConsortia(club);
        ASSERT_TRUE(until([=] { return Guild::record().guildId == club; }));
    }
    void found() {
        constexpr uint8_t banner = 37;
        constexpr int32_t neededPower = 500;
        RequestCreateConsortia("Ladle Lovers", "Ladles up!", banner, neededPower);
        ASSERT_TRUE(until([] { return Guild::isLeader(); }));
    }
    // Returns a line that another member has written in the guild's chat.
    static MSG_REQUEST_SOCIAL_CHAT guildLine(const char* name, const char* words) {
        auto line = blank<MSG_REQUEST_SOCIAL_CHAT>(Requests::Talk);
        line.channel = line.OwnGuild;
        setText(line.name, name);
        setText(line.text, words);
        return line;
    }

    D_ListBox* list(const std::string& path) { return control<D_ListBox>(screen, path); }
    D_ListBox* guilds() { return list("CanvsRank.ConsortiaListBox"); }
    D_ListBox* members() { return list("CanvsPresent.CanvsMemberList.MemberListBox"); }
    static D_ListBox* guildChat() {
        return control<D_ListBox>(ChatFrame::Instance(), "Panel.CanvasFrame.CanvasChat.ListBoxConsortia");
    }

    MyConsortiaFrame* screen = MyConsortiaFrame::Instance();
};

TEST_F(GuildScreensTest, members_are_requested_page_by_page) {
    join(sample::SoupClub);
    const int asked = server.count(Requests::AskForMembers),
              askedMyself = server.count(Requests::AskForOwnClub);
    open();
    EXPECT_EQ(screen->tab(), GuildTabMyself);
    EXPECT_EQ(server.count(Requests::AskForOwnClub), askedMyself + 1);
    EXPECT_EQ(server.count(Requests::AskForMembers), asked + 1);
    screen->ChangeTab(GuildTabMembers);
    ASSERT_TRUE(until([this] { return members()->Count() == 10; }));
    EXPECT_EQ(textOf(screen, "CanvsPresent.CanvsMemberList.PageCanvs.PageLabel"), "1/3");
    tap(screen, "CanvsPresent.CanvsMemberList.PageCanvs.LastBtn");
    ASSERT_TRUE(until([this] { return members()->Count() == 5; }));
    EXPECT_EQ(server.last<MSG_REQUEST_CONSORTIAMEMBER>().page, 2);
}

TEST_F(GuildScreensTest, a_tap_outside_closes_a_menu) {
    join(sample::SoupClub);
    open();
    screen->ChangeTab(GuildTabMembers);
    ASSERT_TRUE(until([this] { return members()->Count() == 10; }));
    tap(members()->Data(1)->Find("ItemCanvs.JobImg"));
    auto* menu = control<D_Canvas>(screen, "CanvasMenu_2");
    EXPECT_TRUE(menu->IsVisibleEx());
    tap(screen, "CanvsPresent.InfoCanvs");
    EXPECT_FALSE(menu->isVisible());
    EXPECT_TRUE(members()->IsEnabled());
}

TEST_F(GuildScreensTest, refused_applicants_leave_the_list) {
    found();
    open();
    screen->ChangeTab(GuildTabReview);
    auto* applicants = list("CanvsPresent.CanvsReview.ReviewListBox");
    ASSERT_TRUE(until([&] {
        if (!applicants->Count()) screen->Reflash(GuildApplicantsChanged);
        frame(30);
        return applicants->Count() > 0;
    }));
    const int before = applicants->Count();
    tap(applicants->Data(0)->Find("ItemCanvs.RefuseCanvs"));
    EXPECT_TRUE(until([&] { return applicants->Count() < before; }));
}

TEST_F(GuildScreensTest, a_search_does_not_change_the_list_of_guilds) {
    openList(3);
    const auto nameIn = [this](int row) {
        return guilds()->Data(row)->Find<D_Label>("ItemCanvs.NameLabel")->GetText();
    };
    const std::string first = nameIn(0);
    screen->ChangeTab(GuildTabSearch);
    control<D_EditBox>(screen, "CanvsSearch.NameEdit")->SetText(nameIn(1));
    tap(screen, "CanvsSearch.SearchBtn");
    ASSERT_TRUE(until([this] { return list("CanvsSearch.ConsortiaListBox")->Count() == 1; }));
    frame(5);
    screen->ChangeTab(GuildTabList);
    EXPECT_EQ(nameIn(0), first);
    tap(guilds()->Data(0)->Find("ItemCanvs.ViewCanvs"));
    EXPECT_TRUE(Screens::isShown("ConsortiaViewFrame"));
}

TEST_F(GuildScreensTest, after_joining_a_guild_its_page_opens) {
    openList();
    constexpr int letsIn = sample::SoupClub;  // players join it without waiting
    int row = 0;
    while (row < guilds()->Count() && guilds()->Data(row)->Find("ItemCanvs")->getTag() != letsIn) ++row;
    ASSERT_LT(row, guilds()->Count());
    tap(guilds()->Data(row)->Find("ItemCanvs.ViewCanvs"));
    ASSERT_TRUE(Screens::isShown("ConsortiaViewFrame"));
    join(letsIn);
    frame(5);
    EXPECT_FALSE(Screens::isShown("ConsortiaViewFrame"));
    EXPECT_TRUE(screen->IsShow());
    EXPECT_EQ(screen->tab(), GuildTabMyself);
}

TEST_F(GuildScreensTest, incomplete_records_of_guilds_are_not_listed) {
    open();
    constexpr int complete = 3, firstId = 50;
    constexpr size_t partOfTheNext = 40;  // bytes
    MSG_RESP_RANKCONSORTIA m{};
    m.head.length =
        uint16_t(offsetof(MSG_RESP_RANKCONSORTIA, guilds) + complete * sizeof m.guilds[0] + partOfTheNext);
    m.kind = MSG_REQUEST_RANKCONSORTIA::List;
    m.count = 30;  // more guilds than the message contains
    for (int i = 0; i <= complete; ++i) m.guilds[i].guildId = firstId + i;
    Messages::dispatch(Message({reinterpret_cast<const uint8_t*>(&m), m.head.length}));
    EXPECT_EQ(guilds()->Count(), complete);
    EXPECT_EQ(guilds()->Data(0)->Find("ItemCanvs")->getTag(), firstId);
    // A late page of the ranking must not replace the list.
    m.count = 1;
    m.kind = MSG_REQUEST_RANKCONSORTIA::ByPower;
    receive(m);
    EXPECT_EQ(guilds()->Count(), complete);
    // An empty answer doesn't clear the list.
    m.kind = MSG_REQUEST_RANKCONSORTIA::List;
    m.count = 0;
    receive(m);
    EXPECT_EQ(guilds()->Count(), complete);
}

TEST_F(GuildScreensTest, a_tap_in_the_guild_ranking_opens_the_guild) {
    auto* ranks = RankFrame::Instance();
    ranks->Show(RankFrame::GuildWealth);
    auto* clubs = control<D_ListBox>(ranks, "ConsortiaWealthCanvas.RankList");
    ASSERT_TRUE(until([&] { return clubs->Count() > 0; }));
    frame(5);
    tap(clubs->Data(0)->Find("ItemCanvs.ViewCanvs"));
    frame(5);
    EXPECT_TRUE(Screens::isShown("ConsortiaViewFrame"));
    EXPECT_EQ(game->GetState(), StateMainCity);
}

TEST_F(GuildScreensTest, the_input_for_a_new_guild_is_checked) {
    open();
    screen->ChangeTab(GuildTabCreate);
    const auto type = [this](const char* box, const char* text) {
        control<D_EditBox>(screen, std::string("CanvsCreate.") + box)->SetText(text);
    };
    type("NameEdit", "Ladle Lovers");
    type("BattlePowerEdit", "0012");
    for (int coins : {player->GetMoney(), 0}) {  // without coins the player would pay with sparks
        SCOPED_TRACE(coins);
        const int before = player->GetMoney();
        player->SetMoney(coins);
        tap(screen, "CanvsCreate.CanvasOk");
        frame(5);
        EXPECT_EQ(server.count(Requests::FoundClub), 0);
        EXPECT_FALSE(PayAlertFrame::Instance()->IsShow());
        player->SetMoney(before);
    }
    type("BattlePowerEdit", "400000");
    tap(screen, "CanvsCreate.CanvasOk");
    ASSERT_TRUE(until([this] { return server.count(Requests::FoundClub) == 1; }));
    EXPECT_EQ(server.last<MSG_REQUEST_CREATECONSORTIA>().neededPower, Guild::MostNeededPower);
}

TEST_F(GuildScreensTest, the_price_of_a_guild_in_sparks_includes_its_banner) {
    open();
    screen->ChangeTab(GuildTabCreate);
    control<D_EditBox>(screen, "CanvsCreate.NameEdit")->SetText("Ladle Lovers");
    tap(screen, "CanvsCreate.CanvsChoose");
    frame(5);
    tap(list("CanvsBanner.BannerListBox_1")->Data(0)->Find("ItemCanvs_1"));
    const std::string banner = textOf(screen, "CanvsCreate.ProduceCanvas.Num");
    player->SetMoney(0);
    tap(screen, "CanvsCreate.CanvasOk");
    ASSERT_TRUE(PayAlertFrame::Instance()->IsShow());
    const int coins = Player::ProduceExchange(guildTables().guildCosts().CreateMoney, PayMoney);
    EXPECT_EQ(textOf(PayAlertFrame::Instance(), "CanvasMain.SubMitCanvas.NumLabel"),
              std::to_string(coins + std::stoi(banner)));
    PayAlertFrame::Instance()->Close();
}

TEST_F(GuildScreensTest, a_call_for_members_is_posted_for_the_typed_price) {
    found();
    open();
    screen->ChangeTab(GuildTabPosts);
    ASSERT_TRUE(until([this] { return list("CanvsRecruit.CanvsRecruitList.RecruitListBox")->Count() > 0; }));
    tap(screen, "CanvsRecruit.InfoCanvs.ExpendEdit");
    engine::hostText("300");
    tap(screen, "CanvsRecruit.InfoCanvs.RecruitBtnCanvs");
    // The second of two taps must not reach the list behind the window.
    const engine::Point at =
        middleOf(control<D_Canvas>(MyConsortiaRecruitAlertFrame::Instance(), "CanvasMain.SubMitCanvas"));
    frame(10);
    for (int taps = 0; taps < 2; ++taps) tap(at);
    EXPECT_FALSE(MyConsortiaRecruitAlertFrame::Instance()->IsShow());
    frame(10);
    EXPECT_FALSE(Screens::isShown("ConsortiaViewFrame"));
    ASSERT_TRUE(until([] { return playerGuild->postTime() > 0; }));
    EXPECT_EQ(server.last<MSG_REQUEST_CONSORTIARECRUITMENTPUBLISH>().wealth, 300);
}

TEST_F(GuildScreensTest, renaming_a_guild_costs_ten_name_plates) {
    found();
    sample::clubOf(server.account())->renameItems = Guild::RenameCosts;
    RequestConsortiaMySelf();
    ASSERT_TRUE(until([] { return Guild::record().renameItems == Guild::RenameCosts; }));
    open();
    auto* rename = MyConsortiaRenameFrame::Instance();
    rename->Show(screen);
    tap(rename, "Canvs_1.OKCanvs");
    EXPECT_TRUE(rename->IsShow()) << "nothing was typed";
    control<D_EditBox>(rename, "Canvs_1.NameEdit")->SetText("Spoon Friends");
    frame(30);
    tap(rename, "Canvs_1.OKCanvs");
    seconds(1);
    pressOk();
    ASSERT_TRUE(until([] { return text(Guild::record().name) == "Spoon Friends"; }));
    EXPECT_EQ(Guild::record().renameItems, 0);
    EXPECT_TRUE(screen->IsShow());
}

TEST_F(GuildScreensTest, leaving_a_guild_clears_its_chat) {
    join(sample::SoupClub);
    ChatFrame* chat = ChatFrame::Instance();
    chat->DoExpand(true, ChatGuild);
    auto* letter = control<D_EditBox>(chat, "Panel.CanvasFrame.CanvasTop.CanvasEditChat.EditChat_3");
    letter->SetText("Dear comrades");
    chat->DoExpand(false);
    const auto receiveLine = [this] {
        auto line = guildLine("Walt", "Who has my sofa?");
        line.sender = 9001;
        receive(line);
        frame(5);
    };
    const D_Control* badge = chat->get("Panel.CanvasTip.NumCanvas");
    receiveLine();
    EXPECT_GT(guildChat()->Count(), 0);
    EXPECT_TRUE(badge->IsVisibleEx());
    RequestConsortiaDelMember(player->GetUserId());
    ASSERT_TRUE(until([] { return !Guild::isMember(); }));
    receiveLine();  // a line from before the player left
    EXPECT_EQ(guildChat()->Count(), 0);
    EXPECT_FALSE(badge->isVisible());
    EXPECT_EQ(letter->GetText(), "");
    chat->DoExpand(true);
    EXPECT_FALSE(guildChat()->isVisible()) << "nobody is there";
    chat->DoExpand(false);
}

TEST_F(GuildScreensTest, guild_news_without_a_sender_is_shown_in_the_chat) {
    join(sample::SoupClub);
    ChatFrame::Instance()->DoExpand(true, ChatGuild);
    receive(guildLine("Club news", "0 eggs are left."));
    EXPECT_TRUE(until([] {
        const D_ListBox* lines = guildChat();
        for (int i = 0; i < lines->Count(); ++i)
            if (lines->Data(i)->Find<D_Label>("CanvasItem.LabelContent")->GetText().starts_with("0 eggs"))
                return true;
        return false;
    }));
}

// A mark is shown above the guild's building in the town, and at the tab of the applicants.
TEST_F(GuildScreensTest, applicants_and_votes_are_announced_in_the_town) {
    found();
    EXPECT_FALSE(HomeNews::waits(News::GuildNotices));
    sample::clubOf(server.account())->applicants.push_back(sample::FirstVillager + 60);
    RequestConsortiaAuthUser(0);
    ASSERT_TRUE(until([] { return HomeNews::waits(News::GuildNotices); }));
    HomeNews::open(News::GuildNotices, nullptr);
    frame(8);
    EXPECT_EQ(screen->tab(), GuildTabReview);
    EXPECT_TRUE(isShown(screen, "CanvasTab_2.NumCanvas"));
    screen->Close();
    Guild::edit([](MSG_RESP_CONSORTIAMYSELF& guild) { guild.voting = 1; });
    HomeNews::open(News::GuildNotices, nullptr);
    EXPECT_TRUE(isShown(screen, "CanvasVote"));
}

TEST_F(GuildScreensTest, the_button_of_a_guild_shows_the_players_application) {
    openList(3);
    constexpr int asksFirst = sample::MothAndCandle;
    const auto button = [this]() -> D_Canvas* {
        for (int i = 0; i < guilds()->Count(); ++i)
            if (auto* row = guilds()->Data(i)->Find<D_Canvas>("ItemCanvs"); row->getTag() == asksFirst)
                return row->Find<D_Canvas>("JionCanvs");
        return nullptr;
    };
    ASSERT_TRUE(button());
    EXPECT_EQ(button()->Find<D_Label>("Label")->GetText(), "Join");
    const auto says = [&](const char* label) {
        return until([&] { return button() && button()->Find<D_Label>("Label")->GetText() == label; });
    };
    tap(button());
    EXPECT_TRUE(says("Knocked"));

    sample::World& world = server.account().world;
    const int64_t leader = sample::clubs(world).find(asksFirst)->leader()->userId;
    sample::answerRequest(*world.find(leader),
                          Message(MSG_REQUEST_DEALCONSORTIAAUTHUSER{.userId = player->GetUserId()}));
    ASSERT_TRUE(until([] { return !playerGuild->hasAppliedTo(asksFirst); }));
    EXPECT_TRUE(says("Join"));
}

TEST_F(GuildScreensTest, a_new_rank_is_announced_with_its_name) {
    join(sample::SoupClub);
    constexpr uint32_t textIsVice = 992505, textIsNoVice = 992506, textOtherPowers = 34768;
    constexpr struct {
        uint8_t before, now;
        uint32_t text;
    } offices[] = {{JobNone, JobVice, textIsVice},
                   {JobVice, JobNone, textIsNoVice},
                   {JobNone, JobReviewer, textOtherPowers}};
    for (const auto& [before, now, text] : offices) {
        open();
        Guild::edit([=](MSG_RESP_CONSORTIAMYSELF& guild) { guild.job = before; });
        MSG_RESP_CONSORTIACHATBRO news{};
        news.kind = news.JobChanged;
        news.userId = player->GetUserId();
        news.job = now;
        receive(news);
        EXPECT_EQ(textOf(AlertFrame::Instance(), "CanvasMain.TipLabel"), GetTextInfo(text));
        AlertFrame::Instance()->Close();
    }
}

TEST_F(GuildScreensTest, a_leader_who_has_lost_his_rank_can_give_no_more_orders) {
    found();
    auto& club = *sample::clubOf(server.account());
    const int64_t other = sample::FirstVillager + 79;
    club.members.push_back({other});
    open();
    EXPECT_TRUE(isShown(screen, "CanvasTab_4"));

    // The player makes another member the leader. After that, neither a question that was still open nor the
    // editor sends a request.
    RequestConsortiaGiven(other);
    ASSERT_TRUE(until([] { return !Guild::isLeader(); }));
    EXPECT_FALSE(screen->IsShow());
    EXPECT_EQ(alert(), AlertPowersChanged);
    const int sent = server.count(Requests::LeaveClub), edited = server.count(Requests::EditClub);
    ExitFrame::Instance()->Show(AskSendAwayMember, {other});
    tap(ExitFrame::Instance(), "OKCanvs");
    screen->editor.DoEditConsortia();
    frame(5);
    EXPECT_EQ(server.count(Requests::LeaveClub), sent);
    EXPECT_EQ(server.count(Requests::EditClub), edited);
    open();
    EXPECT_TRUE(isHidden(screen, "CanvasTab_4"));
}

TEST_F(GuildScreensTest, donations_have_a_daily_limit) {
    join(sample::SoupClub);
    auto* present = MyConsortiaPresentFrame::Instance();
    present->Show(screen);
    auto* amount = control<D_EditBox>(present, "CanvsChip.HeroClipEdit");
    const auto* ok = control<D_Control>(present, "OKCanvs");
    amount->SetText("15");
    tap(present, "OKCanvs");
    frame(30);
    auto& delay = server.links[player->GetUserId()].delay;  // milliseconds
    delay = 1'000;
    tap(PayAlertFrame::Instance(), "CanvasMain.SubMitCanvas");
    present->Show(screen);
    EXPECT_FALSE(ok->IsTouchEnable()) << "no second gift is sent before the answer";
    ASSERT_TRUE(until([] { return playerGuild->donatedToday() == 15; }));
    delay = 0;
    EXPECT_TRUE(until([=] { return ok->IsTouchEnable(); }));
    EXPECT_EQ(sample::donationsOf(server.account()), 15);  // 15 keepsakes, not one request
    tap(present, "CanvsChip.TomaxBtn");
    EXPECT_EQ(amount->GetText(), "5");
    for (const char* typed : {"6", "2147483647", "0"}) {
        amount->SetText(typed);
        tap(present, "OKCanvs");
        EXPECT_TRUE(present->IsShow()) << typed;
    }
    amount->SetText("5");
    tap(present, "OKCanvs");
    EXPECT_TRUE(Screens::isShown("PayAlertFrame"));
}

}  // namespace
