// The fair: its page of events, each of its games, and unexpected records from the servers.
#include "Classes/Auth/AuthManager.h"
#include "Classes/Logic/Activity/Activities.h"
#include "Classes/Logic/Activity/HolidayGifts.h"
#include "Classes/Logic/Activity/SlotMachine.h"
#include "Classes/Logic/Mail/Mail.h"
#include "Classes/Logic/Start/InfoFeeds.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Activity/ActivityExFrame.h"
#include "Classes/UI/Activity/BingoFrame.h"
#include "Classes/UI/Activity/HolidayGiftFrame.h"
#include "Classes/UI/Activity/LuckMallFrame.h"
#include "Classes/UI/Activity/NewActivityFrame.h"
#include "Classes/UI/Activity/SlotMachineFrame.h"
#include "Classes/UI/Activity/SmashEggFrame.h"
#include "Classes/UI/Activity/TreasureFrame.h"
#include "Classes/UI/Activity/TruntableFrame.h"
#include "Classes/UI/Bag/GetRewardFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_ScrollView.h"
#include "engine/base/FormatText.h"
#include "engine/files/Files.h"
#include "engine/render/Image.h"
#include "server/Activity.h"
#include "server/Deeds.h"
#include "server/Fair.h"
#include "server/Mail.h"
#include "tests/support/GameTest.h"
#include "tests/support/Requests.h"

namespace {

using engine::formatText;

constexpr uint8_t Bingo = sample::BingoMark, Turntable = sample::TurntableMark, Errands = sample::HeroMark,
                  Eggs = sample::EggMark, Bank = sample::BankMark, Chest = sample::ChestMark,
                  Stall = sample::StallMark, ThreeCards = sample::CardMark;
constexpr uint8_t OtherRefusal = 9;  // a result for which the games have no text
const std::string Content = "RightCanvas.ContentCanvas.";

TEST_F(GameTest, the_news_open_once_after_the_login) {
    std::string& page = server.documents["/events"];
    page.replace(page.find("<isOpen>0"), 9, "<isOpen>1");  // as when a new fair has begun
    enterMainCity();
    BaseFrame* news = ActivityExFrame::Instance();
    const auto windowCloses = [&] {
        usleep(1'000);
        g_bDoCheckNotify = true;
        return news->IsShow();
    };
    EXPECT_TRUE(until(windowCloses));
    Screens::close("ActivityExFrame", false);
    frame(3);
    EXPECT_FALSE(windowCloses());
    frame(3);
    EXPECT_FALSE(news->IsShow());
}

struct ActivityTest : GameTest {
    ActivityTest() { enterMainCity(); }
    ~ActivityTest() override {
        for (const char* name : {"PayAlertFrame", "GetRewardFrame", "AlertFrame", "SmashEggRewardFrame",
                                 "TruntableFrame", "BingoFrame", "SmashEggFrame", "TreasureFrame",
                                 "LuckMallFrame", "SlotMachineFrame", "HolidayGiftFrame", "ActivityExFrame"})
            Screens::close(name, false);
    }

    D_ListBox* entries() { return control<D_ListBox>(page, "LeftCanvas.AcListBox"); }
    bool isReady() { return isShown(page, "RightCanvas.ContentCanvas"); }

    void open() {
        Screens::show("ActivityExFrame");
        ASSERT_TRUE(until([&] { return entries()->Count() > 0; }));
    }
    void choose(int mark) {
        for (int i = 0; i < entries()->Count(); ++i) {
            D_Control* row = entries()->Data(i)->Find("ItemCanvs");
            if (row->getTag() != mark) continue;
            entries()->AdjustViewAtIndex(i);
            return tap(row);
        }
        FAIL() << "no entry " << mark;
    }
    void openGame(uint8_t mark, const char* canvas = nullptr) {
        open();
        tap(page, "TopCanvs.Btn_2");
        choose(mark);
        ASSERT_TRUE(until([&] { return isReady(); }));
        if (canvas) tap(page, Content + canvas + ".Btn");
    }
    void pullDown(const D_Control* lever) {
        const engine::Point top = lever->toWorld({float(lever->Width()) / 2, 0.8f * float(lever->Height())});
        down(top);
        frame();
        for (int step = 1; step <= 6; ++step) {
            move(top - engine::Point{0, 15 * float(step)});
            frame();
        }
        up(top - engine::Point{0, 90});
    }
    // Returns a number that grows when a parcel arrives, even if it is added to an equal one, which then gets
    // a new id.
    size_t letters() {
        size_t newest = 0;
        for (const auto& parcel : server.account().get<sample::Mail>().parcels)
            newest = std::max(newest, size_t(INT32_MAX - parcel.id));  // ids count down
        return newest;
    }

    ActivityExFrame* page = ActivityExFrame::Instance();
};

MSG_RESP_AC_INFO eventsOf(Player* player, const std::string& address = {}) {
    MSG_RESP_AC_INFO info{.coins = 20, .user = player->GetUserId(), .theme = 1};
    address.copy(info.address, sizeof info.address - 1);
    return info;
}
MSG_RESP_AC_OUTLINE part(int first, int count, bool isLast) {
    MSG_RESP_AC_OUTLINE m{.count = uint8_t(count), .isLast = isLast};
    for (int i = 0; i < count; ++i)
        m.entries[i] = {.title = "An event", .type = ActivityEntry, .mark = uint8_t(first + i), .seen = 1};
    return m;
}
template <class Info>
Info infoOf(uint8_t mark) {
    Info m{};
    m.seconds = 1'000;
    m.mark = mark;
    return m;
}

}  // namespace

// --- The page of events

TEST_F(ActivityTest, the_list_of_events_appears_when_its_last_part_arrives) {
    open();
    receive(eventsOf(player));
    receive(part(1, 14, false));
    receive(part(15, 14, false));
    EXPECT_EQ(entries()->Count(), 0);
    receive(part(29, 2, true));
    ASSERT_EQ(entries()->Count(), 30);

    frame(10);
    constexpr uint8_t mark = 4;  // unknown to the sample servers
    choose(mark);
    EXPECT_TRUE(until([&] {
        const auto last = server.last<MSG_REQUEST_AC_TAG>();
        return last.type == ActivityEntry && last.mark == mark;
    }));

    receive(MSG_RESP_AC_CONTENT{.head = {6063}, .mark = mark, .text = "Fill a li\0ne.", .part = LastPart});
    EXPECT_FALSE(isReady());
    EXPECT_TRUE(isShown(page, "RightCanvas.ContentLoading"));
    receive(infoOf<MSG_RESP_AC_TAG_BINGO_INFO>(mark));
    EXPECT_TRUE(isReady());
    EXPECT_EQ(*activities->content(mark), "Fill a line.");

    // If the record of an event says that it has ended, the page closes.
    auto over = infoOf<MSG_RESP_AC_TAG_BINGO_INFO>(mark);
    over.status = ActivityGone;
    receive(over);
    EXPECT_FALSE(page->IsShow());
    EXPECT_EQ(activities->GetAcTime(mark), 0);
}

TEST_F(ActivityTest, the_picture_of_a_notice_is_loaded_only_once) {
    const auto fetched = [&](const char* url) { return std::ranges::count(server.urls, url); };
    const std::string kept = engine::writablePath() + "ActivityEx/tent.png";
    const std::string drawn = (folder / "drawn.png").string();
    engine::Image::create(8, 8, 3)->savePng(drawn);
    server.documents["/pictures/tent.png"] = *engine::readFile(drawn);
    server.documents["/fair-news"] =
        "<News><List><Entry><MarkId>1</MarkId><Title>Tents</Title><List><Item><Type>1</Type><Content>Come in!"
        "</Content></Item><Item><Type>2</Type><Content>" +
        server.httpAddress() + "/pictures/tent.png</Content></Item></List></Entry></List></News>";
    for (int visit = 1; visit <= 2; ++visit) {
        open();
        ASSERT_TRUE(until([&] { return isReady() && engine::exists(kept); })) << visit;
        EXPECT_EQ(textOf(page, Content + "Title.Label"), "Tents");
        auto* parts = control<D_ScrollView>(page, Content + "NoticeCanvas.ScrollContent");
        EXPECT_TRUE(until([&] {
            auto* picture = dynamic_cast<D_Canvas*>(parts->GetControl("ImgCanvas"));
            return picture && picture->Find("Img")->isVisible();
        }));
        EXPECT_EQ(fetched("/pictures/tent.png"), 1);
        EXPECT_EQ(fetched("/fair-news"), visit);
        page->Close();
    }
}

// --- The games of the fair, as a new player finds them

TEST_F(ActivityTest, the_turntable_stops_and_shows_what_was_won) {
    auto* game = TruntableFrame::Instance();
    openGame(Turntable, "TruntableCanvas");
    ASSERT_TRUE(game->IsShow());
    EXPECT_FALSE(page->IsShow());
    const std::string go = "FormCanvas.CenterCanvas.Go_1";
    const int coins = activities->coins();
    tap(game, go);
    EXPECT_FALSE(control<D_Control>(game, go)->IsTouchEnable());
    ASSERT_TRUE(until([&] { return control<D_Control>(game, go)->IsTouchEnable(); }));
    EXPECT_LT(activities->coins(), coins);

    // The light also stops if the answer contains cells that don't exist.
    MSG_RESP_AC_TRUNTABLE_BEGIN turn{};
    turn.mark = Turntable;
    turn.spins = 10;
    turn.coins = 5;
    for (uint8_t cell : {6, 0, 6, 21, 6}) turn.cells[turn.count++] = cell;
    receive(turn);
    ASSERT_TRUE(until([&] { return isShown(game, "FormCanvas.Item_6.Num"); }));
    EXPECT_EQ(textOf(game, "FormCanvas.Item_6.Num"), "x3");
    EXPECT_TRUE(control<D_Control>(game, go)->IsTouchEnable());

    // An answer also starts the light if the window was closed and opened again before it arrived.
    tap(game, "BackBtn");
    game->Show(Turntable);
    receive(turn);
    EXPECT_FALSE(control<D_Control>(game, go)->IsTouchEnable());
    ASSERT_TRUE(until([&] { return control<D_Control>(game, go)->IsTouchEnable(); }));

    // The back key leads to the page of events, even if a reward for the spins hasn't been taken yet.
    ASSERT_TRUE(activities->get<MSG_RESP_AC_TAG_TRUNTABLE_INFO>(Turntable)->reachedCount > 0);
    Stage::Instance()->keyBackClicked();
    EXPECT_TRUE(page->IsShow());
}

TEST_F(ActivityTest, a_line_of_bingo_brings_a_prize) {
    auto* game = BingoFrame::Instance();
    sample::giveFairButtons(server.account(), 100);
    openGame(Bingo, "BingoCanvas");
    ASSERT_TRUE(game->IsShow());
    const auto info = [] { return *activities->get<MSG_RESP_AC_TAG_BINGO_INFO>(Bingo); };
    for (int square = 1; square <= 4; ++square) {
        doubleTap(game, formatText("FormCanvas.Sign_%d", square));
        ASSERT_TRUE(until([&] { return info().signedCount == square; }));
        EXPECT_EQ(server.count(Requests::SignSquare), square) << "paid twice";
        frame(15);
    }
    ASSERT_EQ(info().prizeCount, 2);  // at both ends of the row
    tap(game, "FormCanvas.Reward_7");
    ASSERT_TRUE(until([&] { return info().prizes[0].taken; }));
    EXPECT_TRUE(GetRewardFrame::Instance()->IsShow());
    EXPECT_TRUE(isShown(game, "FormCanvas.Reward_7.ImgTick"));

    // A card has 16 squares and 20 prizes. Once all are stored, further ones are ignored.
    MSG_RESP_AC_BINGO_SIGN more{};
    more.mark = Bingo;
    more.prizeCount = 20;
    for (uint8_t i = 0; i < 20; ++i) more.prizes[i] = {uint8_t(100 + i), 0, 0, 0};
    for (int i = 0; i < 20; ++i) {
        more.cell = uint8_t(5 + i);
        receive(more);
    }
    EXPECT_EQ(info().prizeCount, 20);
    EXPECT_EQ(info().signedCount, 16);
}

TEST_F(ActivityTest, every_face_on_a_new_bingo_card_soon_moves) {
    openGame(Bingo, "BingoCanvas");
    std::set<int> moved;
    for (int i = 0; i < 24; ++i) {  // 0.8 seconds
        frame();
        for (int square = 1; square <= 16; ++square) {
            const auto* face = control<D_Control>(BingoFrame::Instance(),
                                                  formatText("FormCanvas.Sign_%d.ImgSmile", square));
            if (face->getScaleX() != face->getScaleY()) moved.insert(square);
        }
    }
    EXPECT_EQ(moved.size(), 16u);
}

TEST_F(ActivityTest, after_a_lost_answer_a_bingo_square_is_paid_only_once) {
    auto* game = BingoFrame::Instance();
    openGame(Bingo, "BingoCanvas");
    const int buttons = activities->coins();
    const auto info = [] { return *activities->get<MSG_RESP_AC_TAG_BINGO_INFO>(Bingo); };
    server.replaceMessage = [](std::string message) {
        const Message m({reinterpret_cast<const uint8_t*>(message.data()), message.size()});
        const bool lost = m.id() == numberOf<MSG_RESP_AC_BINGO_SIGN>;
        return lost ? std::vector<std::string>() : std::vector{message};
    };
    tap(game, "FormCanvas.Sign_3");
    seconds(6);
    EXPECT_TRUE(isShown(game, "FormCanvas.Sign_3.ImgSmile"));
    tap(game, "FormCanvas.Sign_3");
    EXPECT_TRUE(until([&] { return info().signedCount == 1; }));
    server.replaceMessage = nullptr;
    EXPECT_TRUE(isShown(game, "FormCanvas.Sign_3.ImgStar"));
    EXPECT_EQ(activities->coins(), buttons - info().price);
}

TEST_F(ActivityTest, a_bingo_card_is_replaced_once_all_prizes_are_taken) {
    auto* game = BingoFrame::Instance();
    sample::Fair& fair = sample::fair(server.account());
    fair.squares = 0x7FFF;
    fair.prizesTaken = 0xFFFFF & ~(1 << 9);
    openGame(Bingo, "BingoCanvas");
    tap(game, "FormCanvas.Sign_16");
    const auto info = [] { return *activities->get<MSG_RESP_AC_TAG_BINGO_INFO>(Bingo); };
    ASSERT_TRUE(until([&] { return info().signedCount == 16; }));
    tap(game, "FormCanvas.Reward_10");
    ASSERT_TRUE(until([&] { return !info().signedCount && !info().prizeCount; }));
    EXPECT_EQ(info().status, 0);
    EXPECT_TRUE(isShown(game, "FormCanvas.Sign_16.ImgSmile"));
    EXPECT_TRUE(isHidden(game, "FormCanvas.Reward_10.ImgTick"));
}

TEST_F(ActivityTest, a_smashed_egg_is_replaced_by_a_new_one) {
    auto* game = SmashEggFrame::Instance();
    openGame(Eggs, "SmashEggCanvas");
    ASSERT_TRUE(game->IsShow());
    const size_t before = letters();
    const std::string egg = "FormCanvas.EggCanvas_2";
    tap(game, egg);
    EXPECT_FALSE(control<D_Control>(game, egg)->IsTouchEnable());
    // A change of the balance during the animation must not show the egg whole again.
    sample::giveFairButtons(server.account(), 3);
    ASSERT_TRUE(until([&] { return isShown(game, egg + ".Img_1"); }));
    ASSERT_TRUE(until([&] { return control<D_Control>(game, egg)->IsTouchEnable(); }));
    EXPECT_TRUE(isHidden(game, egg + ".Img_1"));
    EXPECT_GT(letters(), before);

    // An answer for another egg game also unlocks the eggs.
    tap(game, egg);
    MSG_RESP_AC_SMASHEGG_BEGIN other{};
    other.mark = Eggs + 1;
    receive(other);
    EXPECT_TRUE(control<D_Control>(game, egg)->IsTouchEnable());
}

TEST_F(ActivityTest, the_first_draw_from_the_chest_is_free) {
    auto* game = TreasureFrame::Instance();
    openGame(Chest, "TreasureCanvas");
    ASSERT_TRUE(game->IsShow());
    const int sparks = player->GetCredit();
    tap(game, "FormCanvas.Canvas_X1.Box");
    ASSERT_TRUE(until([] { return GetRewardFrame::Instance()->IsShow(); }));
    EXPECT_EQ(player->GetCredit(), sparks);
    EXPECT_FALSE(game->IsShow());
    ASSERT_TRUE(until([this] { return isShown(GetRewardFrame::Instance(), "ExitBtn"); }));
    tap(GetRewardFrame::Instance(), "ExitBtn");
    ASSERT_TRUE(game->IsShow());
    tap(game, "FormCanvas.Canvas_X1.Box");
    ASSERT_TRUE(PayAlertFrame::Instance()->IsShow());
    payNow();
    EXPECT_TRUE(until([&] { return player->GetCredit() == sparks - 20; }));

    // The button "Once more" is disabled until an answer arrives, even a refusal.
    auto* won = GetRewardFrame::Instance();
    ASSERT_TRUE(until([&] { return won->IsShow() && isShown(won, "AgainBtn"); }));
    server.answer(Requests::OpenTreasure, [](const auto&) {});
    tap(won, "AgainBtn");
    EXPECT_FALSE(control<D_Control>(won, "AgainBtn")->IsTouchEnable());
    MSG_RESP_AC_TREASURE_BEGIN refusal{};
    refusal.mark = Chest;
    refusal.result = OtherRefusal;
    receive(refusal);
    EXPECT_TRUE(control<D_Control>(won, "AgainBtn")->IsTouchEnable());
}

TEST_F(ActivityTest, the_lucky_stall_sells_each_ware_once) {
    for (auto [price, discount, reduced] :
         {std::array{99, 15, 84}, {10, 25, 8}, {10, 0, 10}, {10, 100, 0}, {10, 255, 0}})
        EXPECT_EQ(LuckMallFrame::priceOf({.price = uint32_t(price), .currency = AC_LuckMallGoods::Credits},
                                         discount),
                  reduced);

    auto* game = LuckMallFrame::Instance();
    openGame(Stall, "LuckMallCanvas");
    ASSERT_TRUE(game->IsShow());
    const std::string ware = "LeftCanvas.Item_3";  // paid with fair buttons
    tap(game, ware);
    ASSERT_TRUE(isShown(game, "OfferCanvas"));
    tap(game, "OfferCanvas.Btn");
    ASSERT_TRUE(until([&] { return !control<D_Control>(game, ware)->IsTouchEnable(); }));
    EXPECT_TRUE(isHidden(game, "OfferCanvas"));

    // After a refusal the button works again.
    tap(game, "RightCanvas.BtnFree");
    MSG_RESP_AC_LUCKMALLL_REFRESH refusal{};
    refusal.mark = Stall;
    refusal.result = OtherRefusal;
    receive(refusal);
    EXPECT_TRUE(control<D_Control>(game, "RightCanvas.BtnFree")->IsTouchEnable());
}

TEST_F(ActivityTest, an_offer_closes_if_its_price_or_goods_change) {
    auto* game = LuckMallFrame::Instance();
    openGame(Stall, "LuckMallCanvas");
    const auto wares = [] { return *activities->get<MSG_RESP_AC_TAG_LUCKMALL_INFO>(Stall); };
    const auto putOut = [&](int discount, int amount) {
        const auto now = wares();
        MSG_RESP_AC_LUCKMALLL_REFRESH m{};
        m.mark = Stall;
        m.newGoods = 1;
        m.discount = uint8_t(discount);
        m.count = now.count;
        std::copy(std::begin(now.goods), std::end(now.goods), m.goods);
        for (AC_LuckMallGoods& ware : m.goods) ware.good.amount = uint16_t(ware.good.amount + amount);
        receive(m);
    };
    const struct {
        int discount, more;
        bool stays;
    } answers[] = {{0, 0, true}, {0, 1, false}, {20, 0, false}};
    for (uint8_t currency : {AC_LuckMallGoods::Credits, AC_LuckMallGoods::Coins}) {
        int place = 0;
        while (wares().goods[place].currency != currency) ++place;
        for (auto [discount, more, stays] : answers) {
            SCOPED_TRACE(formatText("currency %d: %d %d", currency, discount, more));
            tap(game, formatText("LeftCanvas.Item_%d", place + 1));
            ASSERT_TRUE(isShown(game, "OfferCanvas"));
            putOut(wares().discount + discount, more);
            EXPECT_EQ(isShown(game, "OfferCanvas"), stays);
            if (stays) tap(game, "OfferCanvas.CloseImg");
        }
    }

    // A price in sparks needs a confirmation. If other goods arrive meanwhile, the question closes.
    int place = 0;
    while (wares().goods[place].currency != AC_LuckMallGoods::Credits) ++place;
    for (bool isOther : {true, false}) {
        SCOPED_TRACE(isOther);
        frame(20);
        tap(game, formatText("LeftCanvas.Item_%d", place + 1));
        tap(game, "OfferCanvas.Btn");
        ASSERT_TRUE(PayAlertFrame::Instance()->IsShow());
        putOut(wares().discount, isOther);
        EXPECT_EQ(PayAlertFrame::Instance()->IsShow(), !isOther);
        EXPECT_EQ(game->IsShow(), isOther);
    }
}

// A tap beside an offer closes it, but further quick taps on the ware that has opened it must not do so.
TEST_F(ActivityTest, quick_taps_that_open_an_offer_do_not_close_it) {
    auto* game = LuckMallFrame::Instance();
    openGame(Stall, "LuckMallCanvas");
    const auto* ware = control<D_Control>(game, "LeftCanvas.Item_1");
    for (int taps : {1, 2, 3, 4}) {
        frame(60);
        tapQuickly(ware, taps);
        EXPECT_TRUE(isShown(game, "OfferCanvas")) << taps;
        frame(60);
        tapQuickly(ware, 1);
        EXPECT_TRUE(isHidden(game, "OfferCanvas")) << taps;
    }
}

TEST_F(ActivityTest, quick_taps_during_an_animation_do_not_start_a_second_game) {
    const struct {
        uint8_t mark;
        const char* canvas;
        BaseFrame* game;
        std::string button, next;
        uint16_t request;
    } games[] = {
        {Turntable, "TruntableCanvas", TruntableFrame::Instance(), "FormCanvas.CenterCanvas.Go_1", "",
         Requests::SpinTurntable},
        {Eggs, "SmashEggCanvas", SmashEggFrame::Instance(), "FormCanvas.EggCanvas_2", "", Requests::SmashEgg},
        {Stall, "LuckMallCanvas", LuckMallFrame::Instance(), "RightCanvas.BtnFree", "RightCanvas.Btn",
         Requests::VisitStall},
        {Stall, "LuckMallCanvas", LuckMallFrame::Instance(), "LeftCanvas.Btn", "", Requests::VisitStall},
        {0, "", SlotMachineFrame::Instance(), "MainCanvas.GoBtn", "", Requests::PullLever}};
    sample::giveFairButtons(server.account(), 100);
    for (const auto& [mark, canvas, game, button, next, request] : games) {
        SCOPED_TRACE(button);
        if (mark) {
            openGame(mark, canvas);
        } else {
            open();
            tap(page, "TopCanvs.Btn_4");
            ASSERT_TRUE(until([] { return SlotMachine::Instance().GetSlotMachineInfo(); }));
        }
        ASSERT_TRUE(game->IsShow());
        frame(30);
        auto* again = control<D_Control>(game, next.empty() ? button : next);
        const int before = server.count(request);
        tapAhead(control<D_Control>(game, button), again);
        EXPECT_EQ(server.count(request), before + 1);
        frame(30);
        tap(again);
        frame(30);
        EXPECT_EQ(server.count(request), before + 2) << "he has paused, and means it";
        Screens::closeAll();
    }
}

TEST_F(ActivityTest, rewards_for_errands_are_collected_on_the_fairs_page) {
    openGame(Errands);
    auto* list = control<D_ListBox>(page, Content + "HeroCanvas.ListBox");
    const auto isPaid = [&] { return list->Data(0)->Find("ItemCanvas.Btn")->isVisible(); };
    ASSERT_FALSE(isPaid());
    sample::did(server.account(), sample::Deed::TrainSoldier, 20);
    choose(Bank);
    choose(Errands);
    ASSERT_TRUE(until(isPaid));
    const size_t before = letters();
    tap(list->Data(0)->Find("ItemCanvas.Btn"));
    ASSERT_TRUE(until([&] { return letters() > before; }));
    EXPECT_TRUE(until([&] { return !list->Data(0)->Find("ItemCanvas.Btn")->IsTouchEnable(); }));
}

TEST_F(ActivityTest, the_first_piggy_bank_is_free_and_the_next_one_is_bought) {
    openGame(Bank);
    const size_t before = letters();
    const auto bank = [] { return *activities->get<MSG_RESP_AC_TAG_SAVINGBANK_INFO>(Bank); };
    const auto markedLevel = [&] {
        tap(page, Content + "SavingBankCanvas.MainCanvas.BtnMore");
        auto* levels = control<D_ListBox>(page, Content + "SavingBankCanvas.ListCanvas.ListBox");
        int marked = 0;
        while (marked < levels->Count() && !levels->Data(marked)->Find("ItemCanvas.Bkg")->isVisible())
            ++marked;
        Stage::Instance()->keyBackClicked();
        EXPECT_TRUE(isShown(page, Content + "SavingBankCanvas.MainCanvas"));
        return marked + 1;
    };
    EXPECT_EQ(markedLevel(), 1);
    struct Store : Device {
        int asked = 0;
        std::optional<engine::JavaValue> call(const char* type, const char* method, const char* signature,
                                              const std::vector<engine::JavaValue>& arguments) override {
            asked += !strcmp(method, "buyItem");
            return Device::call(type, method, signature, arguments);
        }
    } store;
    engine::setJavaHost(&store);
    const D_Control* breakIt = page->get(Content + "SavingBankCanvas.MainCanvas.Btn");
    tapAhead(breakIt, breakIt, 7);
    EXPECT_TRUE(until([&] { return letters() > before; }));
    EXPECT_EQ(store.asked, 0) << "the first one is free; who taps on doesn't buy the second";
    frame(30);
    tap(page, Content + "SavingBankCanvas.MainCanvas.Btn");
    EXPECT_EQ(store.asked, 1);
    engine::setJavaHost(&device);
    EXPECT_EQ(markedLevel(), 2);
    // The next tin pig is bought in the store.
    ASSERT_TRUE(until([&] { return bank().state == MSG_RESP_AC_TAG_SAVINGBANK_INFO::ForSale; }));
    EXPECT_TRUE(sample::sellTinPig(server.account(), int(bank().product)));
    EXPECT_FALSE(sample::sellTinPig(server.account(), int(bank().product)));
    EXPECT_TRUE(until([&] { return bank().state == MSG_RESP_AC_TAG_SAVINGBANK_INFO::Ready; }));
}

TEST_F(ActivityTest, one_of_three_cards_is_turned_and_its_prize_taken) {
    openGame(ThreeCards);
    const std::string cards = Content + "FreeLotteryCanvas.MainCanvas.",
                      all = Content + "FreeLotteryCanvas.ListCanvas";
    EXPECT_TRUE(isHidden(page, all));
    tap(page, cards + "BtnMore");
    EXPECT_TRUE(isShown(page, all));
    tap(page, Content + "BackImg");
    EXPECT_TRUE(isHidden(page, all));
    tap(page, cards + "Item_2");
    ASSERT_TRUE(until([&] { return isShown(page, cards + "Item_2.Item"); }));
    const size_t before = letters();
    tap(page, cards + "BtnCanvas.Btn_1");
    ASSERT_EQ(alert(), AlertTakePrize);
    pressOk();
    ASSERT_TRUE(until([&] { return letters() > before; }));
    ASSERT_TRUE(until([&] { return isShown(page, cards + "TipCanvas"); }));
    EXPECT_TRUE(isHidden(page, cards + "Item_2.Item"));

    // The cards are shown again even if the pause between draws ends while the player reads the rules.
    activities->change<MSG_RESP_AC_TAG_FREELOTTERY_INFO>(ThreeCards,
                                                         [](auto& info) { info.drawn = info.draws; });
    activities->setNext(ThreeCards, 1);
    page->recordChanged(ThreeCards);
    EXPECT_TRUE(isShown(page, cards + "CDCanvas"));
    tap(page, Content + "InfoImg");
    EXPECT_TRUE(isHidden(page, Content + "FreeLotteryCanvas"));
    ASSERT_TRUE(until([] { return activities->untilNext(ThreeCards) <= 0; }));
    tap(page, Content + "BottomCanvs.Canvs_1.Btn");
    tap(page, cards + "Item_1");
    EXPECT_TRUE(until([&] { return isShown(page, cards + "Item_1.Item"); }));
}

// The fair can have several savings banks. A message for one of them doesn't change the others, whichever is
// selected.
TEST_F(ActivityTest, an_answer_changes_only_the_game_that_it_is_for) {
    using Info = MSG_RESP_AC_TAG_SAVINGBANK_INFO;
    openGame(Bank);
    auto other = infoOf<Info>(Bank + 1);
    other.capacity = 0;
    receive(other);
    receive(MSG_RESP_AC_SAVINGBANK_UPDATESTATUS{.mark = Bank + 1, .seen = 1, .state = Info::Taken});
    EXPECT_EQ(activities->get<Info>(Bank + 1)->state, Info::Taken);
    EXPECT_EQ(activities->get<Info>(Bank)->state, Info::Ready);
}

// --- Other screens of the fair

TEST_F(ActivityTest, the_slot_machine_takes_coins_and_sells_more) {
    auto* game = SlotMachineFrame::Instance();
    open();
    tap(page, "TopCanvs.Btn_4");
    ASSERT_TRUE(until([] {
        const auto* info = SlotMachine::Instance().GetSlotMachineInfo();
        return info && info->freePulls;
    }));
    const auto& info = *SlotMachine::Instance().GetSlotMachineInfo();
    const int free = info.freePulls, coins = info.coins;
    for (int i = 0; i <= free; ++i) {
        const uint32_t pulls = info.pulls;
        i ? doubleTap(game, "MainCanvas.GoBtn") : pullDown(game->get("MainCanvas.GoBtn"));
        ASSERT_TRUE(until([&] { return info.pulls == pulls + 1; }));
        frame(60);  // until the reels stand still
    }
    EXPECT_EQ(info.freePulls, 0);
    EXPECT_EQ(info.coins, coins - 1);
    frame(60);

    const int sparks = player->GetCredit();
    tap(game, "MainCanvas.BuyBtn");
    tap(game->GetPopFrame(), "PopFrame.CanvasCount.tomaxBtn");  // ten more
    tap(game->GetPopFrame(), "PopFrame.BuyBtn");
    ASSERT_TRUE(PayAlertFrame::Instance()->IsShow());
    // If the player declines to pay, the window for the amount opens again with the same number.
    tap(PayAlertFrame::Instance(), "CloseImg");
    frame(10);
    ASSERT_TRUE(game->IsShow() && game->GetPopFrame()->IsShow());
    tap(game->GetPopFrame(), "PopFrame.BuyBtn");
    payNow();
    EXPECT_TRUE(until([&] { return info.coins == coins + 10; }));
    EXPECT_LT(player->GetCredit(), sparks);
    EXPECT_TRUE(game->IsShow() && !game->GetPopFrame()->IsShow());  // ready for the next pull
}

TEST_F(ActivityTest, after_a_holiday_gift_is_collected_the_next_one_is_offered) {
    auto* screen = HolidayGiftFrame::Instance();
    ASSERT_TRUE(until([] { return holidayGifts->current(); }));
    screen->Show();
    const int first = holidayGifts->current()->gift;
    const size_t before = letters();
    tap(screen, "GoBtn");
    ASSERT_TRUE(until([&] { return letters() > before; }));
    ASSERT_TRUE(until([&] { return holidayGifts->current() && holidayGifts->current()->gift != first; }));
    ASSERT_TRUE(until([&] { return control<D_Control>(screen, "GoBtn")->IsTouchEnable(); }));

    // A gift without contents disappears once it was taken.
    MSG_RESP_HOLIDAYGIFT_INFO empty{};
    empty.seconds = 100;
    empty.gift = 9;
    empty.isLast = 1;
    receive(empty);
    ASSERT_EQ(holidayGifts->current()->gift, 9);
    receive(MSG_RESP_HOLIDAYGIFT_GET{.result = MSG_RESP_HOLIDAYGIFT_GET::Taken, .gift = 9});
    EXPECT_FALSE(holidayGifts->current());
    EXPECT_FALSE(screen->IsShow());
}

// After a return to the login, late answers must not reach deleted data.
TEST_F(ActivityTest, games_of_the_fair_survive_a_lost_connection) {
    server.mayResume = false;
    const std::pair<uint8_t, const char*> games[] = {
        {Turntable, "TruntableCanvas"}, {Bingo, "BingoCanvas"},    {Eggs, "SmashEggCanvas"},
        {Chest, "TreasureCanvas"},      {Stall, "LuckMallCanvas"}, {ThreeCards, nullptr}};
    for (auto [mark, canvas] : games) {
        SCOPED_TRACE(canvas);
        openGame(mark, canvas);
        server.hangUp();
        ASSERT_TRUE(until([] { return alert() == AlertConnectionLost; }));
        pressOk();
        receive(MSG_CHARGESERVER_UPDATE_ACCOINS{.coins = 7});
        ASSERT_TRUE(until([&] { return game->GetState() == StateMainCity; }));
        frame(60);
    }
}

TEST_F(ActivityTest, after_a_lost_answer_a_game_can_be_tried_again) {
    const struct {
        uint8_t mark;
        const char* canvas;
        BaseFrame* game;
        const char* button;
        uint16_t request;
    } games[] = {
        {Turntable, "TruntableCanvas", TruntableFrame::Instance(), "FormCanvas.CenterCanvas.Go_1",
         Requests::SpinTurntable},
        {Eggs, "SmashEggCanvas", SmashEggFrame::Instance(), "FormCanvas.EggCanvas_1", Requests::SmashEgg},
        {Stall, "LuckMallCanvas", LuckMallFrame::Instance(), "LeftCanvas.Btn", Requests::VisitStall},
    };
    for (const auto& [mark, canvas, game, button, request] : games) {
        SCOPED_TRACE(request);
        openGame(mark, canvas);
        server.answer(request, [](const auto&) {});
        for (int asked = 1; asked <= 2; ++asked) {
            tap(game, button);
            EXPECT_TRUE(until([&] { return server.count(request) == asked; }));
            EXPECT_FALSE(control<D_Control>(game, button)->IsTouchEnable()) << "while it may still come";
            frame(500);
        }
        game->Close();
    }
}

TEST_F(ActivityTest, an_announcement_shows_all_of_its_buttons) {
    std::string doors;
    for (int kind : {9, 9, 9, 9, 5})
        doors += formatText("<array><ButtonName>Go</ButtonName><ButtonType>%d</ButtonType></array>", kind);
    InfoFeeds()._completeActivityInfoEx("<a><b><ActivityReport><array><Name>Fair</Name><ActivityButton>" +
                                        doors + "</ActivityButton></array></ActivityReport></b></a>");
    auto* news = NewActivityExFrame::Instance();
    news->Show();
    auto* row = control<D_Canvas>(news, "CanvasInfo.CanvasContent.CanvasBtn");
    float right = 0;
    for (const auto& door : row->controls()) {
        SCOPED_TRACE(door->GetName());
        EXPECT_TRUE(door->IsVisibleEx());
        EXPECT_GE(door->getPositionX(), right);
        right = door->getPositionX() + float(door->Width()) * door->getScale();
    }
    EXPECT_LE(right, float(row->Width()) + 1);
    ASSERT_EQ(row->controls().size(), 5u);
    tap(row->controls().back());
    EXPECT_TRUE(Screens::isShown("DungenMainFrame"));
    Screens::closeAll();
}

TEST_F(ActivityTest, only_the_publishers_own_pages_get_the_players_key) {
    struct Browser : Device {
        std::optional<engine::JavaValue> call(const char* type, const char* method, const char* signature,
                                              const std::vector<engine::JavaValue>& values) override {
            if (method == std::string("openBrowserSkip")) opened = std::get<std::string>(values.at(0));
            return Device::call(type, method, signature, values);
        }
        std::string opened;
    } browser;
    engine::setJavaHost(&browser);
    AuthManager::Instance()->SetAccessKey("secret");
    auto* news = NewActivityFrame::Instance();
    for (const auto& [page, isOwn] : {std::pair(serverAddress + "/fair", true),
                                      {serverAddress + "/fair?day=2", true},
                                      {"https://fair.example.org/", false}}) {
        InfoFeeds()._completeActivityInfo(
            "<a><b><ActivityReport><array><Name>Fair</Name><TaskID>2</TaskID>"
            "<Url>" +
            page + "</Url></array></ActivityReport></b></a>");
        news->Show();
        tap(news, "CanvasInfo.CanvasContent.OkBtn");
        EXPECT_TRUE(browser.opened.starts_with(page)) << browser.opened;
        EXPECT_EQ(browser.opened.find("signed_key=secret") != std::string::npos, isOwn) << browser.opened;
        PlatformImpl::getInstance()->WebColosedNotice();
        news->Close(false);
    }
    engine::setJavaHost(&device);
}
