#include "Classes/UI/Common/ButtonRow.h"

#include <algorithm>
#include <cmath>

#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Director.h"

using namespace engine;

namespace {

// The distance from one button to the next, in widths of a button.
constexpr float Pitch = 1.05f;

// How long the first button moves, and how much longer each further one does.
constexpr float riseSeconds = 0.12f, riseLonger = 0.02f;
constexpr float dropSeconds = 0.05f, dropLonger = 0.03f;

// Makes the panel behind the buttons as wide as they need, and centres it.
void layGround(const D_Canvas& canvas, const std::vector<D_Control*>& buttons) {
    D_Control* ground = canvas.GetControl("Ground");
    auto* title = dynamic_cast<D_Label*>(canvas.GetControl("ButtomTitleLabel"));
    if (!ground) return;
    const float width = ButtonRow::panelWidth(*buttons.front(), buttons.size(),
                                              title && title->isVisible() ? title : nullptr);
    ground->setContentSize({width, ground->getContentSize().height});
    ground->setPositionX((float(canvas.Width()) - width) / 2);
}

// A mask that shows only what is above the lower edge of a panel.
struct AbovePanel : Node {
    explicit AbovePanel(D_Control* panel) : panel(panel) {}

    using Node::draw;
    void draw(Renderer& renderer) override {
        if (!panel.get()) return;
        const Size window = Director::winSize();
        const float edge = panel->toWorldTransform().apply({{}, panel->getContentSize()}).minY();
        renderer.fill({0, edge, window.width, window.height - edge});
    }

    Weak<D_Control> panel;
};

// If `hidden`, hides the buttons where they are below their panel: there, they would cover the town's icons.
void hideBelowPanel(D_Canvas& canvas, bool hidden) {
    D_Control* ground = canvas.GetControl("Ground");
    canvas.setMask(hidden && ground ? autoreleased(new AbovePanel(ground)) : nullptr);
}

}  // namespace

void ButtonRow::show(const std::vector<D_Control*>& buttons, bool animated, const Callback<void()>& settled) {
    if (buttons.empty()) return;
    D_Canvas* canvas = buttons.front()->GetCanvas();
    if (!canvas) return;  // the layout lacks the buttons
    layGround(*canvas, buttons);
    hideBelowPanel(*canvas, animated);
    const float width = float(buttons.front()->Width()), pitch = std::floor(Pitch * width);
    const float low = std::trunc(0.05f * float(canvas->Height()));  // the Y position of the buttons
    const auto end = bind(canvas, [canvas, settled] {
        hideBelowPanel(*canvas, false);
        settled();
    });
    float x = std::trunc((float(canvas->Width()) - float(buttons.size()) * Pitch * width) * 0.5f);
    for (size_t i = 0; i < buttons.size(); ++i, x += pitch) {
        D_Control* button = buttons[i];
        const float place = xFromStart(button, x);
        button->stopActions();
        button->setVisible(true);
        if (!animated) {
            button->setPosition(place, low);
            continue;
        }
        // A button moves a little too high, then too low, and then settles.
        const float height = float(button->Height()), settleSeconds = 0.007f, above = uiScaled(10);
        button->setPosition(place, -height);
        const bool isLast = i + 1 == buttons.size();
        button->run(Sequence::create(
            {MoveBy::create(riseSeconds + riseLonger * float(i), {0, height + low + above}),
             MoveBy::create(settleSeconds, {0, -2 * above}), MoveBy::create(settleSeconds, {0, above}),
             Call::create(isLast ? end : Callback<void()>())}));
    }
    canvas->setVisible(true);
}

float ButtonRow::panelWidth(const D_Control& button, size_t count, D_Label* title) {
    constexpr float margin = 13;
    return std::max(float(count) * Pitch * float(button.Width()),
                    title ? title->getFontContentSize().width : 0) +
           uiScaled(2 * margin);
}

void ButtonRow::drop(const std::vector<D_Control*>& buttons, const Callback<void()>& gone) {
    if (D_Canvas* canvas = buttons.empty() ? nullptr : buttons.front()->GetCanvas())
        hideBelowPanel(*canvas, true);
    for (size_t i = 0; i < buttons.size(); ++i) {
        D_Control* button = buttons[i];
        button->stopActions();
        const D_Canvas* canvas = button->GetCanvas();
        const float way = 0.5f * float(canvas ? canvas->Height() : 0) + float(button->Height());
        const bool isLast = i + 1 == buttons.size();
        button->run(Sequence::create(MoveBy::create(dropSeconds + dropLonger * float(i), {0, -way}),
                                     Call::create(isLast ? gone : Callback<void()>())));
    }
}
