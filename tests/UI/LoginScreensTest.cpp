// The screens before the town, such as login and update, and windows that open in the town after a login.
#include <algorithm>
#include <set>
#include <string>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Start/InfoFeeds.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/UI/Base/MapCovers.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/Login/AnnounceFrame.h"
#include "Classes/UI/Login/AppPromotionFrame.h"
#include "Classes/UI/Login/CreateRoleFrame.h"
#include "Classes/UI/Login/LoadFrame.h"
#include "Classes/UI/Login/LoginFrame.h"
#include "Classes/UI/Login/NoticeVersionFrame.h"
#include "Classes/Widgets/D_EditBox.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/files/Files.h"
#include "engine/render/Image.h"
#include "server/Account.h"
#include "tests/support/GameTest.h"

namespace {

constexpr size_t NameInRequest = 16;  // byte at which a player's new name begins

struct LoginScreensTest : GameTest {
    // Returns the text of a label, even if the label is hidden.
    static std::string label(BaseFrame* screen, const std::string& path) {
        auto* found = control<D_Label>(screen, path);
        return found ? found->GetText() : "(none)";
    }
    // Waits for a request with this number. Returns the last one, or an empty text if none arrives.
    std::string last(uint16_t id) {
        until([&] { return server.count(id) > 0; });
        for (auto request = server.requests.rbegin(); request != server.requests.rend(); ++request)
            if (request->id == id) return request->bytes;
        return {};
    }
    bool isInTown() const { return game->GetState() == StateMainCity && !LoadFrame::Instance()->IsShow(); }
    // Opens the window in which a new player chooses his name.
    CreateRoleFrame* askForName() {
        enterMainCity();
        server.account().get<sample::Profile>().name.clear();
        CreateRoleFrame::Instance()->Show();
        return CreateRoleFrame::Instance();
    }
    static std::string repeated(const std::string& text, int count) {
        std::string all;
        for (int i = 0; i < count; ++i) all += text;
        return all;
    }
};

TEST_F(LoginScreensTest, the_loading_screen_shows_its_progress_and_closes_the_login) {
    LoadFrame* load = LoadFrame::Instance();
    login();
    ASSERT_TRUE(until([&] { return load->IsShow(); }));
    EXPECT_TRUE(LoginFrame::Instance()->IsShow());
    struct Case {
        int maximum, progress;
        const char* text;
    };
    for (Case c : {Case{700, 350, "50%"}, {700, 900, "100%"}, {0, 5, "0%"}}) {
        load->SetProgressMax(c.maximum);
        load->SetProgressCur(c.progress);
        EXPECT_EQ(label(load, "LoadCanvs.LoadPreLabel"), c.text);
    }

    constexpr size_t tips = 12;  // how many tips the table has; each is shown once before they begin again
    std::set<std::string> seen;
    for (size_t i = 0; i < tips; ++i) {
        seen.insert(label(load, "LoadCanvs.TipLabel"));
        load->Close();
        load->Show();
    }
    EXPECT_EQ(seen.size(), tips);

    // Unlike other screens, the login screen ignores `Close`. It closes together with the loading screen.
    LoginFrame::Instance()->Show();
    LoginFrame::Instance()->Close();
    EXPECT_TRUE(LoginFrame::Instance()->IsShow());
    load->Close();
    EXPECT_FALSE(LoginFrame::Instance()->IsShow());
}

TEST_F(LoginScreensTest, the_language_can_be_chosen_at_the_login) {
    login();
    ASSERT_TRUE(until([this] { return isInTown(); }));
    LoginFrame* screen = LoginFrame::Instance();
    game->SetGameState(StateLogin);
    tap(screen, "LangCanvs");
    auto* list = control<D_ListBox>(screen, "LanguagesCanvas.LangListBox");
    EXPECT_EQ(list->Count() + 1, int(textTables().languages().size()));  // all but the current one
    int row = 0;
    while (row < list->Count() &&
           list->Data(row)->Find<D_Label>("ItemCanvs.LangLabel")->GetText() != "Français")
        ++row;
    ASSERT_LT(row, list->Count());
    const uint8_t before = g_Lang;
    tap(list->Data(row)->Find("ItemCanvs"));
    EXPECT_TRUE(isHidden(screen, "LanguagesCanvas"));
    EXPECT_EQ(label(screen, "ChatCanvas.Label"), "Aide");
    ASSERT_TRUE(until([this] { return isInTown(); }));
    constexpr uint32_t settings = 1701;  // text
    EXPECT_EQ(GetTextInfo(settings), "Réglages");

    game->LangChange(before);
    ASSERT_TRUE(until([this] { return isInTown(); }));
}

TEST_F(LoginScreensTest, an_optional_update_can_be_postponed) {
    constexpr uint32_t update = 9;  // text
    AnnounceFrame* news = AnnounceFrame::Instance();
    server.update = "<version>1.3.0</version><content>A new hill.</content>";
    login();
    ASSERT_TRUE(until([&] { return news->IsShow(); }));
    EXPECT_EQ(label(news, "FrameCanvs.FuncBtn_2.TxtLabel"), GetTextInfo(update));
    EXPECT_TRUE(isHidden(news, "FrameCanvs.FuncBtn"));
    tap(news, "CanvasBkg");
    EXPECT_TRUE(news->IsShow());

    // If the server has newer resources, they are loaded first.
    g_nResVersion = 900'000'000;
    tap(news, "FrameCanvs.FuncBtn_3");
    EXPECT_EQ(game->GetState(), StateUpdate);
    EXPECT_FALSE(LoginFrame::Instance()->IsShow());
    g_nResVersion = 0;
    game->SetGameState(StateLogin);
    news->Show(AnnounceUpdate);
    tap(news, "FrameCanvs.FuncBtn_3");
    EXPECT_TRUE(until([this] { return game->GetState() == StateMainCity; }));
}

TEST_F(LoginScreensTest, after_maintenance_the_player_can_log_in) {
    AnnounceFrame* news = AnnounceFrame::Instance();
    server.update = "<isMaintain>1</isMaintain><Message>Back at nine.</Message>";
    login();
    ASSERT_TRUE(until([&] { return news->IsShow(); }));
    server.update.clear();
    tap(news, "FrameCanvs.FuncBtn_3");
    EXPECT_TRUE(until([this] { return game->GetState() == StateMainCity; }));
}

TEST_F(LoginScreensTest, a_player_without_a_name_is_told_to_enter_one) {
    CreateRoleFrame* window = askForName();
    tap(window, "CanvasMain.CanvsOK");
    EXPECT_EQ(server.count(Requests::CreatePlayer), 0);
    EXPECT_TRUE(MsgInfoFrame::Instance()->IsShow());
    const auto place = [](BaseFrame* frame, const char* path) {
        return MapCovers::placeOf(*control<D_Control>(frame, path));
    };
    EXPECT_FALSE(place(MsgInfoFrame::Instance(), "MsgInfoCanvas2.bgImg")
                     .intersects(place(window, "TitleLabel")));  // the title tells the player what to enter
    window->Close();
}

TEST_F(LoginScreensTest, a_long_name_is_cut_after_a_whole_character) {
    CreateRoleFrame* window = askForName();
    // The field takes up to 16 letters, but fewer if they don't fit into the record. This letter needs 3
    // bytes.
    auto* field = control<D_EditBox>(window, "CanvasMain.NameEditBox");
    const std::string soup = "汤";
    field->SetText(repeated(soup, 11));
    EXPECT_EQ(field->GetText(), repeated(soup, 10));
    const std::string name = "Tillüla Müllerin";  // 16 letters
    field->SetText(name + "!");
    for (int quick = 0; quick < 2; ++quick) tap(window, "CanvasMain.CanvsOK");
    const std::string request = last(Requests::CreatePlayer);
    ASSERT_EQ(request.size(), 56u);
    EXPECT_EQ(request.substr(NameInRequest), name + std::string(40 - name.size(), '\0'));
    EXPECT_TRUE(until([&] { return player->GetName() == name; }));
    EXPECT_EQ(server.count(Requests::CreatePlayer), 1);  // a second request would find the name taken
    EXPECT_FALSE(window->IsShow());

    // The record of a new name has space for 31 bytes: 15 characters of two bytes.
    window->ReqChangeName(repeated("ü", 20));
    EXPECT_EQ(last(Requests::RenamePlayer).substr(NameInRequest, 32),
              repeated("ü", 15) + std::string(2, '\0'));
}

TEST_F(LoginScreensTest, changing_a_name_needs_a_confirmation) {
    enterMainCity();
    CreateRoleFrame* window = CreateRoleFrame::Instance();
    window->Show();
    window->SetName("Matilda");
    tap(window, "CanvasMain.CanvsOK");
    EXPECT_EQ(alert(), AlertRenamePlayer);
    EXPECT_FALSE(window->IsShow());
    tap(AlertFrame::Instance(), "CanvasMain.CloseImg");
    EXPECT_TRUE(window->IsShow());
    EXPECT_EQ(control<D_EditBox>(window, "CanvasMain.NameEditBox")->GetText(), "Matilda");
    EXPECT_EQ(server.count(Requests::RenamePlayer), 0);

    tap(window, "CanvasMain.CanvsOK");
    pressOk();
    const std::string request = last(Requests::RenamePlayer);
    ASSERT_EQ(request.size(), 80u);
    EXPECT_STREQ(request.c_str() + NameInRequest, "Matilda");
    EXPECT_TRUE(until([this] { return player->GetName() == "Matilda"; }));

    // The change has used up the only Name Plate.
    EXPECT_TRUE(until([] { return CItemMgr::Instance()->GetItemNumByID(NamePlate) == 0; }));
    window->ReqChangeName("Mattie");
    frame(60);
    EXPECT_EQ(player->GetName(), "Matilda");
}

TEST_F(LoginScreensTest, an_accepted_user_agreement_is_reported_to_the_server) {
    enterMainCity();
    NoticeVersionFrame* notice = NoticeVersionFrame::Instance();
    constexpr uint32_t agreementChanged = 558, agreementIsNew = 559;  // texts
    for (auto [version, text] : {std::pair{1, agreementChanged}, {2, agreementIsNew}}) {
        player->noticeVersion = uint8_t(version);
        notice->Show();
        EXPECT_EQ(label(notice, "CanvasInfo.CanvasMain.LabelContent"), GetTextInfo(text));
        notice->Close();
    }
    notice->Show();
    tap(notice, "CanvasInfo.CanvasMain.SubMitCanvas");
    EXPECT_EQ(player->noticeVersion, 0);
    EXPECT_FALSE(notice->IsShow());
    EXPECT_EQ(last(Requests::AcceptNotice).size(), 12u);
}

TEST_F(LoginScreensTest, an_advertisement_is_loaded_once_and_shown_only_if_it_is_a_picture) {
    enterMainCity();
    AppPromotionFrame* window = AppPromotionFrame::Instance();
    if (window->layout()) GTEST_SKIP() << "it opens by itself only once, and has done so in an earlier test";
    InfoFeeds* feeds = InfoFeeds::Instance();
    const auto replyWith = [this](const std::string& picture) {
        return R"({"error":0,"result":{"img":")" + server.httpAddress() + picture + R"("}})";
    };
    const std::string reply = replyWith("/ads/banner.png");
    const std::string kept = engine::writablePath() + "AppPromotion/banner.png";
    const auto fetched = [this](const char* picture) {
        return std::count(server.urls.begin(), server.urls.end(), picture);
    };

    server.documents["/ads/banner.png"] = "<html>Please log in.</html>";
    feeds->_completeAppPromotion(reply);
    EXPECT_TRUE(until([&] { return fetched("/ads/banner.png") == 1; }));
    frame(30);
    EXPECT_FALSE(engine::exists(kept));
    EXPECT_FALSE(window->AutoShow());

    // A picture without a file extension in its address isn't loaded.
    feeds->_completeAppPromotion(replyWith("/ads/today"));
    frame(30);
    EXPECT_EQ(fetched("/ads/today"), 0);

    // Once the address leads to a picture, it is loaded and stored.
    engine::Image::create(8, 8, 3)->savePng((folder / "picture.png").string());
    server.documents["/ads/banner.png"] = *engine::readFile((folder / "picture.png").string());
    feeds->_completeAppPromotion(reply);
    EXPECT_TRUE(until([&] { return engine::exists(kept); }));
    feeds->_completeAppPromotion(reply);
    frame(30);
    EXPECT_EQ(fetched("/ads/banner.png"), 2);  // the stored picture isn't loaded again

    EXPECT_TRUE(window->AutoShow());
    window->Close();
    EXPECT_FALSE(window->AutoShow());
}

}  // namespace
