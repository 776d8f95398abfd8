#include "Classes/UI/Common/ButtonRow.h"

#include <cmath>

#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"

using namespace engine;

// The distance from one button to the next, in widths of a button.
static constexpr float Pitch = 1.05f;

static void layGround(const D_Canvas& canvas, const std::vector<D_Control*>& buttons) {
    D_Control* ground = canvas.GetControl("Ground");
    auto* title = dynamic_cast<D_Label*>(canvas.GetControl("ButtomTitleLabel"));
    if (!ground) return;
    const float width = ButtonRow::panelWidth(*buttons.front(), buttons.size(),
                                              title && title->isVisible() ? title : nullptr);
    ground->setContentSize({width, ground->getContentSize().height});
    ground->setPositionX((float(canvas.Width()) - width) / 2);
}

void ButtonRow::show(const std::vector<D_Control*>& buttons, bool animated, const Callback<void()>& settled) {
    if (buttons.empty()) return;
    D_Canvas* canvas = buttons.front()->GetCanvas();
    if (!canvas) return;  // the layout lacks the buttons
    layGround(*canvas, buttons);
    const float width = float(buttons.front()->Width()), pitch = std::floor(Pitch * width);
    const float low = std::trunc(0.05f * float(canvas->Height()));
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
        // Each button follows a moment after the previous one. It moves a little too high, and then back.
        const float height = float(button->Height()), settle = 0.007f, above = uiScaled(10);
        button->setPosition(place, -height);
        const bool last = i + 1 == buttons.size();
        button->run(
            Sequence::create({MoveBy::create(0.12f + 0.02f * float(i), {0, height + low + above}),
                              MoveBy::create(settle, {0, -2 * above}), MoveBy::create(settle, {0, above}),
                              Call::create(last ? settled : Callback<void()>())}));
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
    for (size_t i = 0; i < buttons.size(); ++i) {
        D_Control* button = buttons[i];
        button->stopActions();
        const D_Canvas* canvas = button->GetCanvas();
        const float way = 0.5f * float(canvas ? canvas->Height() : 0) + float(button->Height());
        const bool last = i + 1 == buttons.size();
        button->run(Sequence::create(MoveBy::create(0.05f + 0.03f * float(i), {0, -way}),
                                     Call::create(last ? gone : Callback<void()>())));
    }
}
