// The fair's page: its list of notices and games, and the games that are played there. FairGamesTest.cpp and
// LuckyStallTest.cpp test those with screens of their own.
#include "tests/UI/ActivityTest.h"

#include "Classes/Logic/Activity/HolidayGifts.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Activity/HolidayGiftFrame.h"
#include "Classes/UI/Base/ShadeFrame.h"
#include "Classes/Widgets/D_ScrollView.h"
#include "engine/files/Files.h"
#include "engine/render/Image.h"
#include "server/Activity.h"
#include "server/Deeds.h"

namespace {

using Bank = MSG_RESP_AC_TAG_SAVINGBANK_INFO;

// Announces a new list of events.
MSG_RESP_AC_INFO newList() { return {.coins = 20, .user = GetMainPlayer()->GetUserId(), .theme = 1}; }
// Returns a part of the list, with the games from mark `first` to `last`.
enum ListPart { MoreFollow, IsLast };
MSG_RESP_AC_OUTLINE events(int first, int last, ListPart part) {
    MSG_RESP_AC_OUTLINE m{.isLast = part == IsLast};
    for (int mark = first; mark <= last; ++mark)
        m.entries[m.count++] = {.title = "An event", .type = ActivityEntry, .mark = uint8_t(mark), .seen = 1};
    return m;
}

template <class Info>
Info infoOf(int mark) {
    Info m{};
    m.seconds = 1'000;
    m.mark = uint8_t(mark);
    return m;
}

// Returns the bytes of a small picture.
std::string picture() {
    const std::string file = engine::writablePath() + "drawn.png";
    engine::Image::create(8, 8, 3)->savePng(file);
    return *engine::readFile(file);
}

// The fair's news: a notice with a text and these pictures.
std::string noticeWith(const std::vector<std::string>& pictures) {
    std::string items = "<Item><Type>1</Type><Content>Come in!</Content></Item>";
    for (const std::string& address : pictures)
        items += "<Item><Type>2</Type><Content>" + address + "</Content></Item>";
    return "<News><List><Entry><MarkId>1</MarkId><Title>Tents</Title><List>" + items +
           "</List></Entry></List></News>";
}

}  // namespace

// --- The list, and notices

TEST_F(ActivityTest, the_list_of_events_appears_when_its_last_part_arrives) {
    open();
    receive(newList());
    receive(events(1, 14, MoreFollow));
    receive(events(15, 28, MoreFollow));
    EXPECT_EQ(entries()->Count(), 0);
    receive(events(29, 30, IsLast));
    EXPECT_EQ(entries()->Count(), 30);
}

TEST_F(ActivityTest, a_game_is_shown_from_its_first_record_until_it_ends) {
    constexpr uint8_t mark = 4;  // mark of a bingo game that the sample servers don't have
    open();
    receive(newList());
    receive(events(1, mark, IsLast));
    frame(10);  // time for the servers to answer for the entry that was chosen first
    choose(mark);
    EXPECT_TRUE(until([&] {
        const auto last = server.last<MSG_REQUEST_AC_TAG>();
        return last.type == ActivityEntry && last.mark == mark;
    }));

    // Texts can contain zeros, which the game leaves out.
    receive(MSG_RESP_AC_CONTENT{.head = {6063}, .mark = mark, .text = "Fill a li\0ne.", .part = LastPart});
    EXPECT_FALSE(isReady());
    EXPECT_TRUE(isShown(page, "RightCanvas.ContentLoading"));
    auto game = infoOf<MSG_RESP_AC_TAG_BINGO_INFO>(mark);
    receive(game);
    EXPECT_TRUE(isReady());
    EXPECT_EQ(*activities->content(mark), "Fill a line.");

    game.status = ActivityGone;
    receive(game);
    EXPECT_FALSE(page->IsShow());
    EXPECT_EQ(activities->GetAcTime(mark), 0);
}

TEST_F(ActivityTest, the_picture_of_a_notice_is_loaded_only_once) {
    const auto downloads = [&](const char* url) { return std::ranges::count(server.urls, url); };
    const std::string stored = engine::writablePath() + "ActivityEx/tent.png";
    server.documents["/pictures/tent.png"] = picture();
    server.documents["/fair-news"] = noticeWith({server.httpAddress() + "/pictures/tent.png"});
    for (int visit = 1; visit <= 2; ++visit) {
        open();
        ASSERT_TRUE(until([&] { return isReady() && engine::exists(stored); })) << visit;
        EXPECT_EQ(textOf(page, Content + "Title.Label"), "Tents");
        auto* parts = control<D_ScrollView>(page, Content + "NoticeCanvas.ScrollContent");
        EXPECT_TRUE(until([&] {
            auto* picture = dynamic_cast<D_Canvas*>(parts->GetControl("ImgCanvas"));
            return picture && picture->Find("Img")->isVisible();
        }));
        EXPECT_EQ(downloads("/pictures/tent.png"), 1);
        EXPECT_EQ(downloads("/fair-news"), visit);
        page->Close();
    }
}

TEST_F(ActivityTest, a_picture_that_was_missing_is_loaded_later) {
    const auto isStored = [](const char* name) {
        return engine::exists(engine::writablePath() + "ActivityEx/" + name);
    };
    const std::string pictures = server.httpAddress() + "/pictures/";
    server.documents["/pictures/lantern.png"] = picture();
    server.documents["/fair-news"] = noticeWith({pictures + "missing.png", pictures + "lantern.png"});
    open();
    ASSERT_TRUE(until([&] { return isStored("lantern.png"); }));
    frame(30);  // the notice requests the missing picture again, in vain
    page->Close();
    server.documents["/pictures/missing.png"] = picture();
    open();
    EXPECT_TRUE(until([&] { return isStored("missing.png"); }));
}

// --- Games that are played on the page

TEST_F(ActivityTest, rewards_for_errands_are_collected_on_the_fairs_page) {
    chooseGame(HeroMark);
    auto* errands = control<D_ListBox>(page, Content + "HeroCanvas.ListBox");
    const auto button = [&] { return errands->Data(0)->Find("ItemCanvas.Btn"); };
    ASSERT_FALSE(button()->isVisible());
    sample::did(server.account(), sample::Deed::TrainSoldier, 20);
    choose(BankMark);
    choose(HeroMark);  // requests the progress of this game again
    ASSERT_TRUE(until([&] { return button()->isVisible(); }));
    const int32_t before = newestParcel();
    tap(button());
    ASSERT_TRUE(until([&] { return newestParcel() > before; }));
    EXPECT_TRUE(until([&] { return !button()->IsTouchEnable(); }));
}

TEST_F(ActivityTest, the_first_piggy_bank_is_free_and_the_next_one_is_bought) {
    struct Store : Device {
        int purchases = 0;
        std::optional<engine::JavaValue> call(const char* type, const char* method, const char* signature,
                                              const std::vector<engine::JavaValue>& arguments) override {
            purchases += !strcmp(method, "buyItem");
            return Device::call(type, method, signature, arguments);
        }
    } store;
    engine::setJavaHost(&store);
    chooseGame(BankMark);
    const auto bank = [] { return *activities->get<Bank>(BankMark); };
    const int32_t before = newestParcel();
    const std::string breakButton = Content + "SavingBankCanvas.MainCanvas.Btn";
    constexpr int betweenTaps = 7;  // frames
    tapAhead(page->get(breakButton), page->get(breakButton), betweenTaps);
    EXPECT_TRUE(until([&] { return newestParcel() > before; }));
    EXPECT_EQ(store.purchases, 0) << "the first one is free, and hurried taps don't buy the second";
    frame(30);  // after this pause, a tap counts for the second piggy bank
    tap(page, breakButton);
    EXPECT_EQ(store.purchases, 1);
    engine::setJavaHost(&device);

    ASSERT_TRUE(until([&] { return bank().state == Bank::ForSale; }));
    // The purchase is reported to the servers twice, but counts once.
    EXPECT_TRUE(sample::sellTinPig(server.account(), int(bank().product)));
    EXPECT_FALSE(sample::sellTinPig(server.account(), int(bank().product))) << "sold twice";
    EXPECT_TRUE(until([&] { return bank().state == Bank::Ready; }));
}

TEST_F(ActivityTest, the_list_of_piggy_banks_marks_the_current_one) {
    const std::string pages = Content + "SavingBankCanvas.";
    const auto markedBank = [&] {  // from 1
        tap(page, pages + "MainCanvas.BtnMore");
        auto* banks = control<D_ListBox>(page, pages + "ListCanvas.ListBox");
        int row = 0;
        while (row < banks->Count() && !banks->Data(row)->Find("ItemCanvas.Bkg")->isVisible()) ++row;
        Stage::Instance()->keyBackClicked();
        EXPECT_TRUE(isShown(page, pages + "MainCanvas"));
        return row + 1;
    };
    chooseGame(BankMark);
    EXPECT_EQ(markedBank(), 1);
    tap(page, pages + "MainCanvas.Btn");
    ASSERT_TRUE(until([] { return activities->get<Bank>(BankMark)->state == Bank::ForSale; }));
    EXPECT_EQ(markedBank(), 2);
}

TEST_F(ActivityTest, one_of_three_cards_is_turned_and_its_prize_taken) {
    chooseGame(CardMark);
    const std::string cards = Content + "FreeLotteryCanvas.MainCanvas.",
                      prizes = Content + "FreeLotteryCanvas.ListCanvas";
    EXPECT_TRUE(isHidden(page, prizes));
    tap(page, cards + "BtnMore");
    EXPECT_TRUE(isShown(page, prizes));
    tap(page, Content + "BackImg");
    EXPECT_TRUE(isHidden(page, prizes));
    tap(page, cards + "Item_2");
    ASSERT_TRUE(until([&] { return isShown(page, cards + "Item_2.Item"); }));
    const int32_t before = newestParcel();
    tap(page, cards + "BtnCanvas.Btn_1");  // the player takes half of the prize at once
    ASSERT_EQ(alert(), AlertTakePrize);
    pressOk();
    ASSERT_TRUE(until([&] { return newestParcel() > before; }));
    ASSERT_TRUE(until([&] { return isShown(page, cards + "TipCanvas"); }));
    EXPECT_TRUE(isHidden(page, cards + "Item_2.Item"));
}

TEST_F(ActivityTest, new_cards_are_shown_even_if_they_come_while_the_player_reads_the_rules) {
    chooseGame(CardMark);
    const std::string cards = Content + "FreeLotteryCanvas.MainCanvas.";
    activities->change<MSG_RESP_AC_TAG_FREELOTTERY_INFO>(CardMark,
                                                         [](auto& info) { info.drawn = info.draws; });
    activities->setNext(CardMark, 1);  // the next free draw is possible after one second
    page->recordChanged(CardMark);
    EXPECT_TRUE(isShown(page, cards + "CDCanvas"));  // shows the time until new cards
    tap(page, Content + "InfoImg");
    EXPECT_TRUE(isHidden(page, Content + "FreeLotteryCanvas"));
    ASSERT_TRUE(until([] { return activities->untilNext(CardMark) <= 0; }));
    tap(page, Content + "BottomCanvs.Canvs_1.Btn");
    tap(page, cards + "Item_1");
    EXPECT_TRUE(until([&] { return isShown(page, cards + "Item_1.Item"); }));
}

// The fair can have several savings banks. A message for one of them doesn't change the others, whichever is
// selected.
TEST_F(ActivityTest, an_answer_changes_only_the_game_that_it_is_for) {
    constexpr uint8_t otherBank = BankMark + 1;
    chooseGame(BankMark);
    receive(infoOf<Bank>(otherBank));
    receive(MSG_RESP_AC_SAVINGBANK_UPDATESTATUS{.mark = otherBank, .seen = 1, .state = Bank::Taken});
    EXPECT_EQ(activities->get<Bank>(otherBank)->state, Bank::Taken);
    EXPECT_EQ(activities->get<Bank>(BankMark)->state, Bank::Ready);
}

// --- Holiday gifts

TEST_F(ActivityTest, after_a_holiday_gift_is_collected_the_next_one_is_offered) {
    auto* screen = HolidayGiftFrame::Instance();
    ASSERT_TRUE(until([] { return holidayGifts->current(); }));
    screen->Show();
    const int first = holidayGifts->current()->gift;
    const int32_t before = newestParcel();
    tap(screen, "GoBtn");
    ASSERT_TRUE(until([&] { return newestParcel() > before; }));
    ASSERT_TRUE(until([&] { return holidayGifts->current() && holidayGifts->current()->gift != first; }));
    // The server's answer may arrive twice, while the rewards are still flying.
    receive(MSG_RESP_HOLIDAYGIFT_GET{.result = MSG_RESP_HOLIDAYGIFT_GET::Taken, .gift = uint8_t(first)});
    ASSERT_TRUE(until([&] { return control<D_Control>(screen, "GoBtn")->IsTouchEnable(); }));
}

TEST_F(ActivityTest, the_town_is_lit_while_a_holiday_gift_shrinks_into_its_icon) {
    auto* screen = HolidayGiftFrame::Instance();
    ASSERT_TRUE(until([] { return holidayGifts->current(); }));
    screen->Show();
    ASSERT_TRUE(ShadeFrame::Instance()->IsShow());
    tap(screen, "CloseImg");
    frames(5);
    EXPECT_TRUE(screen->IsShow());
    EXPECT_FALSE(ShadeFrame::Instance()->IsShow());
    seconds(0.5f);
    EXPECT_FALSE(screen->IsShow());
}

TEST_F(ActivityTest, a_holiday_gift_without_contents_disappears_once_it_was_taken) {
    auto* screen = HolidayGiftFrame::Instance();
    ASSERT_TRUE(until([] { return holidayGifts->current(); }));
    screen->Show();
    MSG_RESP_HOLIDAYGIFT_INFO empty{};
    empty.seconds = 100;
    empty.gift = 9;
    empty.isLast = 1;
    receive(empty);
    ASSERT_EQ(holidayGifts->current()->gift, empty.gift);
    receive(MSG_RESP_HOLIDAYGIFT_GET{.result = MSG_RESP_HOLIDAYGIFT_GET::Taken, .gift = empty.gift});
    EXPECT_FALSE(holidayGifts->current());
    EXPECT_FALSE(screen->IsShow());
}
