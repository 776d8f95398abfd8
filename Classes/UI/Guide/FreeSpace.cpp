#include "Classes/UI/Guide/FreeSpace.h"

#include <algorithm>
#include <climits>
#include <cmath>
#include <string>

#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"
#include "Classes/Widgets/ScrollCanvas.h"
#include "engine/scene/Director.h"

using namespace engine;

static float areaOf(Rect place) { return place.size.width * place.size.height; }

FreeSpace::FreeSpace(Rect target) : m_target(target), m_window({}, Director::winSize()) {
    // Text behind an open window needn't stay readable.
    const BaseFrame* front = FrameManager::Instance()->GetFrontFrame();
    const int lowest = front ? front->layout()->GetRoot()->getZ() : INT_MIN;
    for (Node* screen : D_UI::Instance()->GetLayer()->children())
        if (screen->getZ() >= lowest) read(screen, m_window);
}

// Notes what the node and its children show. `visible`: the part of the window in which they can be seen.
void FreeSpace::read(Node* node, Rect visible) {
    constexpr float pictureWeight = 0.02f, emptyListWeight = 0.3f;
    // Pictures that cover at least this part of the window are background, and a text may cover them.
    constexpr float scenery = 0.25f;
    // Part of the names of backgrounds behind prices, times and the like.
    constexpr const char* pill = "base/pill";
    if (!node->isVisible()) return;
    const Transform inWindow = node->toWorldTransform();
    const Rect place = inWindow.apply(Rect({}, node->getContentSize())).intersection(visible);
    if (dynamic_cast<D_ListBox*>(node) || dynamic_cast<ScrollCanvas*>(node)) visible = place;
    // An empty list may still be filled.
    if (auto* list = dynamic_cast<D_ListBox*>(node); list && !list->Count())
        m_contents.push_back({place, emptyListWeight});
    if (auto* label = dynamic_cast<D_Label*>(node); label && !label->GetText().empty()) {
        label->getFontContentSize();  // computes the size of a label that was never drawn
        m_contents.push_back({inWindow.apply(label->textRect()).intersection(visible)});
    } else if (auto* image = dynamic_cast<D_Image*>(node)) {
        if (!image->GetImage().empty() && areaOf(place) < scenery * areaOf(m_window))
            m_contents.push_back({place, pictureWeight});
    } else if (auto* control = dynamic_cast<D_Control*>(node);
               control && control->GetBackgroundFile().find(pill) != std::string::npos) {
        m_contents.push_back({place});
    }
    for (Node* child : node->children()) read(child, visible);
}

// Parts of the place that are outside of the window cost as much as covered texts.
float FreeSpace::costOfCovering(Rect place) const {
    float sum = areaOf(place) - areaOf(place.intersection(m_window));
    for (const Content& content : m_contents)
        sum += content.weight * areaOf(place.intersection(content.place));
    return sum;
}

Point FreeSpace::take(Size size, Point wanted) {
    constexpr int steps = 24;  // of the grid of positions that are tried
    // What a position costs for each unit of distance from `wanted`, and for each unit of the target's area
    // that it covers.
    constexpr float perDistance = 3, perTargetArea = 5;
    const float margin = uiScaled(12);  // distance to the window's edge
    // The panel's lower left corner can be anywhere in an area of this size, which begins at `margin`.
    const Size room{std::max(m_window.size.width - size.width - 2 * margin, 0.f),
                    std::max(m_window.size.height - size.height - 2 * margin, 0.f)};
    const auto cost = [&](Point at) {
        const Rect place{at, size};
        return costOfCovering(place) + perTargetArea * areaOf(place.intersection(m_target)) +
               perDistance * uiScaled(std::hypot(at.x - wanted.x, at.y - wanted.y));
    };
    Point best = wanted;
    float least = cost(best);
    for (int x = 0; x <= steps; ++x)
        for (int y = 0; y <= steps; ++y) {
            const Point at{std::round(margin + room.width * float(x) / steps),
                           std::round(margin + room.height * float(y) / steps)};
            const float costHere = cost(at);
            if (costHere >= least) continue;
            best = at;
            least = costHere;
        }
    m_contents.push_back({{best, size}});
    return best;
}
