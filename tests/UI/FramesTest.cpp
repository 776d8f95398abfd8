// What all screens share: showing, closing, the shade, pop frames, and the screens of a game state.
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Base/ShadeFrame.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/PlayerMoneyFrame.h"
#include "Classes/UI/Common/TipFrames.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/net/Http.h"
#include "engine/scene/Layer.h"
#include "tests/support/ScreenTest.h"

using namespace engine;

namespace {

class FramesTest : public ScreenTest {
protected:
    ~FramesTest() override { g_missingControl = {}; }

    FrameManager* manager = FrameManager::Instance();

    // Returns the roots of all open screens, from back to front.
    static std::vector<Node*> onLayer() { return D_UI::Instance()->GetLayer()->children(); }
    // Runs frames until a window that closes with an animation has disappeared.
    static void untilClosed() { frames(15); }
    static constexpr bool Animated = true;

    // Collects controls that look like buttons but ignore taps.
    static void findIdleButtons(const Node* node, const std::string& path, std::vector<std::string>& idle) {
        for (const Node* child : node->children()) {
            const auto* control = dynamic_cast<const D_Control*>(child);
            if (control && control->doesSomething()) continue;
            const bool isButton = control && control->GetBackgroundFile().starts_with("ui/base/button");
            if (isButton) idle.push_back(path + control->GetName());
            findIdleButtons(child, control ? path + control->GetName() + "." : path, idle);
        }
    }
};

}  // namespace

TEST_F(FramesTest, an_exclusive_window_closes_the_one_before) {
    BaseFrame *first = Screens::get("PlayerMoneyFrame"), *second = Screens::get("SettingFrame"),
              *aside = Screens::get("InviteFriendFrame");
    first->Show();
    aside->Show();
    second->Show();
    EXPECT_FALSE(first->IsShow());
    EXPECT_TRUE(aside->IsShow());
    EXPECT_TRUE(second->IsShow());
    EXPECT_EQ(manager->GetCurPopFrame(), second);

    aside->Close();
    second->Close();
}

TEST_F(FramesTest, the_shade_is_directly_behind_the_newest_window_and_fades_with_it) {
    BaseFrame *window = Screens::get("SettingFrame"), *aside = Screens::get("InviteFriendFrame");
    aside->Show();
    window->Show();
    const ShadeFrame* shade = ShadeFrame::Instance();
    const std::vector<Node*> roots = onLayer();
    const auto at = std::ranges::find(roots, window->layout()->GetRoot());
    ASSERT_NE(at, roots.begin());
    EXPECT_EQ(at[-1], shade->layout()->GetRoot());
    window->Close(Animated);
    EXPECT_FALSE(window->IsShow());
    frames(2);
    EXPECT_TRUE(shade->IsShow());
    EXPECT_LT(shade->get<D_Image>("ImgBkg")->getOpacity(), 255);
    untilClosed();
    EXPECT_FALSE(shade->IsShow());
    EXPECT_FALSE(window->layout()->IsVisible());
    aside->Close();
}

TEST_F(FramesTest, the_window_behind_a_message_stays_in_sight_until_the_message_has_closed) {
    const ShadeFrame* shade = ShadeFrame::Instance();
    BaseFrame *window = Screens::get("SettingFrame"), *message = Screens::get("ItemInfoAlertFrame");
    window->Show();
    EXPECT_FALSE(shade->showsPicture());
    message->Show();
    EXPECT_FALSE(window->IsShow());
    EXPECT_TRUE(shade->showsPicture());
    message->Close(Animated);
    while (message->layout()->IsVisible()) {
        EXPECT_TRUE(shade->showsPicture());
        EXPECT_EQ(shade->get<D_Image>("ImgBkg")->getOpacity(), 255) << "the town flashes up";
        frames();
    }
    EXPECT_FALSE(shade->showsPicture());

    const size_t controls = shade->layout()->GetRoot()->children().size();
    window->Show();
    message->Show();
    Screens::get("RewardAlertFrame")->Show();
    EXPECT_TRUE(shade->showsPicture());
    Screens::get("RewardAlertFrame")->Close();
    EXPECT_EQ(shade->layout()->GetRoot()->children().size(), controls) << "a picture stays behind all windows";
}

TEST_F(FramesTest, opening_a_window_hides_its_hints_but_returning_to_it_does_not) {
    BaseFrame* window = Screens::get("PlayerMoneyFrame");
    window->Show();
    auto* tip = control<D_Control>(window, "CanvasTip");
    ASSERT_FALSE(tip->isVisible());
    tip->setVisible(true);
    window->Show();  // already open
    EXPECT_TRUE(tip->IsVisibleEx());
    tap(window, "CloseImg");
    EXPECT_FALSE(window->IsShow());
    window->ShowFrame();  // during its closing animation
    EXPECT_TRUE(window->IsShow());
    untilClosed();
    EXPECT_TRUE(window->IsShow());
    EXPECT_TRUE(window->layout()->IsVisible());
    EXPECT_TRUE(tip->IsVisibleEx());
    window->Close();
    window->ShowFrame();
    EXPECT_TRUE(tip->IsVisibleEx());
    window->Close();
    window->Show();
    EXPECT_FALSE(tip->isVisible());
    window->Close();
}

TEST_F(FramesTest, a_pop_frame_closes_with_its_screen) {
    BaseFrame* window = Screens::get("PlayerMoneyFrame");
    window->Show();
    TipInfoPopFrame* tip = TipInfoPopFrame::Instance();
    tip->ShowContent("Soup is ready.", nullptr);
    EXPECT_FALSE(tip->IsShow());
    tip->ShowContent("Soup is ready.", window);
    EXPECT_TRUE(tip->IsShow());
    EXPECT_TRUE(window->IsShow());
    EXPECT_EQ(manager->GetCurFrame(), window);
    window->Close();
    EXPECT_FALSE(tip->IsShow());
}

TEST_F(FramesTest, closing_all_windows_does_not_reopen_the_one_behind_a_question) {
    auto* window = PlayerMoneyFrame::Instance();
    AlertFrame* question = AlertFrame::Instance();
    for (bool all : {false, true}) {
        SCOPED_TRACE(all);
        window->Show();
        question->Show(AlertNoSparks, {}, window);
        EXPECT_FALSE(window->IsShow());
        if (all)
            manager->CloseAllFrame();
        else
            question->Close(Animated);
        untilClosed();
        EXPECT_FALSE(question->IsShow());
        EXPECT_EQ(window->IsShow(), !all);
        EXPECT_EQ(manager->GetShownFrames().empty(), all);
    }
}

TEST_F(FramesTest, the_default_layouts_are_chosen_and_no_popup_is_shown) {
    EXPECT_EQ(manager->folder(), "ui/");
    EXPECT_FALSE(manager->IsShowPop());
}

TEST_F(FramesTest, global_screens_are_made_in_stages) {
    int stage = 0, calls = 0;
    while (!manager->LoadGameUI(stage)) ASSERT_LT(++calls, 10);
    EXPECT_EQ(stage, 6);
}

TEST_F(FramesTest, every_side_panel_closes_with_the_others) {
    int panels = 0;
    for (const std::string& name : Screens::names()) {
        BaseFrame* screen = Screens::get(name);
        if (!dynamic_cast<SidePanel*>(screen)) continue;
        ++panels;
        screen->BaseFrame::Show();
        EXPECT_TRUE(screen->IsShow()) << name;
        Screens::closePanels();
        EXPECT_FALSE(screen->IsShow()) << name << " is missing in Screens.cpp";
    }
    EXPECT_GT(panels, 0);
}

// Each control that a screen looks for is in its layout, and each button there does something.
TEST_F(FramesTest, every_screen_finds_its_controls) {
    std::vector<std::string> missing, idle;
    std::string opened;
    g_missingControl = [&](const D_Canvas* canvas, const std::string& path) {
        missing.push_back(opened + ": " + canvas->GetName() + "." + path);
    };
    for (const std::string& screen : Screens::names()) {
        opened = screen;
        BaseFrame* frame = Screens::get(screen);
        if (!frame) continue;
        frame->Show();
        if (!frame->IsShow()) frame->BaseFrame::Show();  // some screens need a building or a guild
        EXPECT_TRUE(frame->layout()) << screen;
        for (int i = 0; i < 2; ++i) {
            engine::endFetches();  // otherwise an alert about missing answers would cover the next screen
            frames();
        }
        findIdleButtons(frame->layout()->GetRoot(), screen + ": ", idle);
        frame->Close();
        engine::endFetches();
        EXPECT_FALSE(ShadeFrame::Instance()->IsShow()) << screen << " leaves its shade behind";
    }
    EXPECT_THAT(missing, testing::IsEmpty());
    // Without main tasks this button has nothing to open.
    EXPECT_THAT(idle, testing::ElementsAre("MainTaskFrame: CanvasMain.ButtomCanvas.GoBtn.Bkg"));
}
