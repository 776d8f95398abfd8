// Part of `CityBar`: where the bar is, and the size of its captions.
#include <algorithm>

#include "Classes/Platform/base/Globals.h"
#include "Classes/UI/Common/ButtonRow.h"
#include "Classes/UI/Town/CityBar.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"

// Whether the button shows a price, which is below its caption.
static bool hasPrice(const D_Control* button) {
    return std::ranges::any_of(static_cast<const D_Canvas*>(button)->controls(), [](const D_Control* part) {
        return part->isVisible() && part->getPositionY() < 0;
    });
}

CityBar::Gap CityBar::freeSpace() const {
    constexpr float apart = 3;  // the least distance from the buttons
    // The controls in the corners, and how much empty space their canvases have around the picture.
    struct Corner {
        const D_Control* control;
        float air;
    };
    D_Canvas* root = m_frame.layout()->GetRoot();
    Corner left{.control = root->Find("CanvasShop"), .air = 14},
        right{.control = root->Find("AttackCanvas"), .air = 10};
    if (IsArial()) std::swap(left, right);
    return {left.control->getPositionX() + float(left.control->Width()) + uiScaled(apart - left.air),
            right.control->getPositionX() + uiScaled(right.air - apart)};
}

// Places the bar at the lower edge, between the buttons in the corners, a little smaller if there is little
// space. If there is too little, places it above them.
void CityBar::makeRoom() {
    constexpr float aboveEdge = 20, aboveCorners = 114, smallestScale = 0.85f;
    auto* title = m_frame.layout()->GetRoot()->Find<D_Label>("ButtomTitleLabel");
    const float canvasWidth = float(m_canvas->Width());
    const float width = ButtonRow::panelWidth(*m_buttons[BtnInfo], m_shown.size(), title);
    const auto [from, to] = freeSpace();
    const bool fits = to - from >= width * smallestScale;
    const bool fitsInTheMiddle = (canvasWidth - width) / 2 >= from && (canvasWidth + width) / 2 <= to;
    const float scale = fits ? std::min(1.f, (to - from) / width) : 1;
    const float aside = fits && !fitsInTheMiddle ? (from + to - canvasWidth) / 2 : 0;

    // The lower edge of the ground behind the buttons. It is highest if only the building's name is shown.
    constexpr float underPrices = -8, underCaptions = 18, underTitle = 122;
    const bool pays = std::ranges::any_of(controls(m_shown), hasPrice);
    const float bottom = uiScaled(m_shown.empty() ? underTitle : pays ? underPrices : underCaptions);
    D_Control* ground = m_canvas->Find("Ground");
    const float top = ground->getPositionY() + ground->getContentSize().height;
    ground->setContentSize({width, top - bottom});
    ground->setPosition((canvasWidth - width) / 2, bottom);

    constexpr float titleAbove = 130;  // over the buttons' lower edge
    const float y = uiScaled(fits ? aboveEdge : aboveCorners) - (bottom - uiScaled(underPrices)) * scale;
    m_canvas->setScale(scale);
    m_canvas->setPosition(aside, y - float(m_canvas->Height()) * (1 - scale) / 2);
    m_canvas->setVisible(title->isVisible());
    title->setPosition((canvasWidth - float(title->Width())) / 2 + aside, y + uiScaled(titleAbove) * scale);
}

// Gives all captions one font size: the smallest that any of them needs.
void CityBar::alignCaptions() {
    std::vector<D_Label*> captions;
    for (D_Control* button : controls(m_shown))
        captions.push_back(dynamic_cast<D_Canvas*>(button)->Find<D_Label>("NameLabel"));
    if (m_captionSize == 0 && !captions.empty()) m_captionSize = captions.front()->GetFontSize();
    float fitting = m_captionSize;
    for (D_Label* caption : captions) {
        caption->SetFontSize(m_captionSize);
        // With a bitmap font, the height of the text is the font size that fits.
        if (caption->IsBmpFont()) fitting = std::min(fitting, caption->getFontContentSize().height);
    }
    for (D_Label* caption : captions) caption->SetFontSize(fitting);
}
