#include <filesystem>

#include "Classes/Platform/base/Languages.h"
#include "WidgetTest.h"
#include "engine/files/Files.h"
#include "engine/scene/Director.h"
#include "engine/scene/Layer.h"
#include "tests/support/Assets.h"

using namespace engine;

namespace {
struct EmptyWindow : Application {
    void launched() override {
        auto* scene = autoreleased(new Node);
        Director::runScene(scene);
        D_UI::Instance()->Init(scene);
        g_bUiInit = false;
    }
    void background() override {}
    void foreground() override {}
};
}  // namespace

WidgetTest::WidgetTest(int width, int height) : m_height(height) {
    hostFolders(shippedAssets(), testing::TempDir());
    addSearchPath(std::filesystem::absolute("tests/Widgets/assets/"), true);
    hostInit(width, height, []() -> std::unique_ptr<Application> { return std::make_unique<EmptyWindow>(); });
}

WidgetTest::~WidgetTest() {
    g_Lang = Language::NoneYet;
    g_IsFontTTF = false;
    m_frame.reset();
    hostFrame(1);  // a second, so that the next test's first tap is no double tap
    hostEnd();
}

D_Frame* WidgetTest::show(D_Frame* frame) {
    m_frame.reset(frame);
    m_frame->SetEvtPriority(WindowPriority);
    m_frame->SetVisible(true);
    return frame;
}

D_Frame* WidgetTest::open(const std::string& layout) {
    D_Frame* frame = D_UI::Instance()->LoadFrame("ui/" + layout);
    if (!frame) {
        ADD_FAILURE() << layout;
        return empty();
    }
    show(frame);
    frames();
    return frame;
}

D_Frame* WidgetTest::empty() {
    const Size window = D_UI::Instance()->GetScreenSize();
    m_frame.reset();  // the old frame is deleted first, since both have the same name
    return show(D_UI::Instance()->CreateFrame("Test", window.width, window.height));
}

D_Canvas* WidgetTest::touchable(Rect place) {
    auto* canvas = makeControl<D_Canvas>(place.size.width, place.size.height);
    canvas->setPosition(place.origin);
    canvas->SetTouchEnable(true);
    return canvas;
}

void WidgetTest::down(Point at) {
    hostTouch(TouchDispatcher::Down, 0, at.x, m_height - at.y);
    frames();
}
void WidgetTest::move(Point to) {
    hostTouch(TouchDispatcher::Moved, 0, to.x, m_height - to.y);
    frames();
}
void WidgetTest::up(Point at) {
    hostTouch(TouchDispatcher::Up, 0, at.x, m_height - at.y);
    frames();
}

void WidgetTest::tap(Point at) {
    down(at);
    up(at);
}

void WidgetTest::drag(Point from, Point to, int steps) {
    down(from);
    for (int i = 1; i <= steps; ++i) move(from + (to - from) * (float(i) / steps));
    up(to);
}

Point WidgetTest::middle(Node* node) {
    Size size = node->getContentSize();
    return node->toWorld({size.width / 2, size.height / 2});
}
