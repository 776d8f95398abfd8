#include "tests/support/ScreenTest.h"

#include "Classes/Logic/GameLogic.h"
#include "Classes/Platform/Features.h"
#include "Classes/Platform/RemoteControl.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Base/Places.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/Guide/PlayerGuide.h"
#include "Classes/UI/Login/LoginFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/Time.h"
#include "engine/files/Files.h"
#include "engine/net/Http.h"
#include "engine/render/TintedNode.h"
#include "engine/scene/Director.h"
#include "engine/scene/Host.h"
#include "tests/support/Assets.h"

using namespace engine;

namespace {
struct Window : Application {
    void launched() override {
        auto* scene = autoreleased(new Node);
        Director::runScene(scene);
        D_UI::Instance()->Init(scene);
        PlayerGuide::Init(scene);
        FrameManager::Instance()->Init();
        InstallFeatures();
    }
    void background() override {}
    void foreground() override {}
};

// Returns the name of the window in front whose shade catches all touches of this screen; empty if there is
// none.
std::string inFrontOf(const BaseFrame* screen) {
    const auto height = [](const BaseFrame* window) { return window->layout()->GetRoot()->getZ(); };
    const BaseFrame* front = FrameManager::Instance()->GetFrontFrame();
    if (!front || front == screen || !front->IsShade() || height(front) <= height(screen)) return {};
    const char* name = typeid(*front).name();
    while (std::isdigit(*name)) ++name;  // skips the length that compilers write before the name
    return name;
}
}  // namespace

// Screens live as long as the program, and so does their window.
ScreenTest::ScreenTest() {
    hostFolders(shippedAssets(), testing::TempDir());
    hostInit(WindowWidth, WindowHeight,
             []() -> std::unique_ptr<Application> { return std::make_unique<Window>(); });
}

// Leaves the game to the next test as if a player had logged out.
ScreenTest::~ScreenTest() {
    GameLogic* game = GameLogic::Instance();
    if (game->GetState() == StateUpdate)
        game->SetGameState(StateLogin);  // the game can't be reloaded during an update
    if (game->GetState() != StateNone) game->ReloadGame();
    LoginFrame::Instance()->CloseEx();
    endFetches();
    FrameManager::Instance()->CloseAllFrame();
    MsgInfoFrame::Instance()->StopBulletin();
    MsgInfoFrame::Instance()->Close();
    frames(10);
}

void ScreenTest::frames(int count) {
    for (int i = 0; i < count; ++i) hostFrame(1.f / FramesASecond);
}

std::string ScreenTest::textOf(BaseFrame* screen, const std::string& path) {
    const auto* label = control<D_Label>(screen, path);
    EXPECT_TRUE(screen->IsShow() && label->IsVisibleEx()) << "nobody sees " << path;
    return label->GetText();
}

bool ScreenTest::isShown(BaseFrame* screen, const std::string& path) {
    const auto* shown = control<D_Control>(screen, path);
    EXPECT_TRUE(shown) << path;
    return shown && screen->IsShow() && shown->IsVisibleEx();
}

bool ScreenTest::isHidden(BaseFrame* screen, const std::string& path) {
    const auto* hidden = control<D_Control>(screen, path);
    EXPECT_TRUE(hidden) << path;
    return hidden && !hidden->isVisible() && screen->IsShow() && hidden->GetCanvas()->IsVisibleEx();
}

bool ScreenTest::isPale(const Node* control) {
    if (const auto* picture = dynamic_cast<const TintedNode*>(control))
        return picture->getDisplayedOpacity() < 255;
    return std::ranges::any_of(control->children(), isPale);
}

void ScreenTest::tap(BaseFrame* screen, const std::string& path) {
    ASSERT_TRUE(screen->IsShow()) << "nobody sees " << path << ": its screen is closed";
    D_Control* control = RemoteControl::find(screen->layout()->GetRoot(), path);
    ASSERT_TRUE(control) << path;
    const std::string front = inFrontOf(screen);
    ASSERT_EQ(front, "") << "lies in front of " << path;
    tap(control);
}

void ScreenTest::tap(D_Control* control) {
    frames(10);  // until windows that open have stopped moving
    Point at = middleOf(control);
    // The report of a battle slides in from below the window, but only after the player has seen the map.
    const auto slidesIn = [&] { return at.y < 0 || at != middleOf(control); };
    for (int i = 0; i < 12 && slidesIn(); ++i) {
        at = middleOf(control);
        frames(10);
    }
    // Buttons that pay or end something ignore touches right after they appear. A player would look at them
    // first.
    constexpr double look = 900;  // milliseconds
    const auto isTooNew = [&] { return control->IsFinal() && Time::now() - control->shownSince() < look; };
    for (int i = 0; i < FramesASecond && isTooNew(); ++i) frames();
    tap(at);
}

void ScreenTest::tap(Point at) {
    down(at);
    frames();
    up(at);
    frames();
}

// `hostTouch` counts points from the top of the window.
static void touch(TouchDispatcher::Phase phase, int thumb, Point at) {
    hostTouch(phase, thumb, at.x, Director::winSize().height - at.y);
}
void ScreenTest::down(Point at, int thumb) { touch(TouchDispatcher::Down, thumb, at); }
void ScreenTest::move(Point to) {
    constexpr int thumb = 0;
    touch(TouchDispatcher::Moved, thumb, to);
}
void ScreenTest::up(Point at, int thumb) { touch(TouchDispatcher::Up, thumb, at); }
