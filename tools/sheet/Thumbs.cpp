#include "tools/sheet/Thumbs.h"

#include <algorithm>
#include <cstdio>

#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/Thumb.h"
#include "tools/sheet/ScreenCheck.h"

using namespace engine;

namespace {

constexpr float Rounded = 0.1f;  // millimetres that rounding to pixels may cost

void collect(const Node* node, std::vector<D_Control*>& takers) {
    for (Node* child : node->children()) {
        if (!child->isVisible()) continue;
        if (auto* control = dynamic_cast<D_Control*>(child);
            control && control->IsTouchEnable() && control->IsEnabled() && !dynamic_cast<D_ListBox*>(child))
            takers.push_back(control);
        collect(child, takers);
    }
}

bool isPage(const Rect& place) {
    const Size screen = D_UI::Instance()->GetScreenSize();
    return place.size.width * place.size.height > screen.width * screen.height / 4;
}

float gap(const Rect& a, const Rect& b) {
    return std::hypot(std::max({a.minX() - b.maxX(), b.minX() - a.maxX(), 0.f}),
                      std::max({a.minY() - b.maxY(), b.minY() - a.maxY(), 0.f}));
}

float area(const Rect& rect) { return rect.size.width * rect.size.height; }

// Whether one of two touch areas is mostly inside the other, like a button on a card.
bool isNested(const Rect& a, const Rect& b) {
    return area(a.intersection(b)) > 0.8f * std::min(area(a), area(b));
}

// Returns the touch area of a control, without the parts that a list or map cuts off until it is scrolled.
Rect inSight(const D_Control* control) {
    Rect place = control->placeToTouch();
    for (const Node* node = control->getParent(); node; node = node->getParent())
        if (const auto* view = dynamic_cast<const ScrollView*>(node))
            place = place.intersection(view->viewInWorld());
    return place;
}

bool isCut(const D_Control* control) {
    return area(inSight(control)) < 0.95f * area(control->placeToTouch());
}

}  // namespace

TouchTargets::TouchTargets(const D_Canvas* root) { collect(root, m_takers); }

const D_Control* TouchTargets::at(Point point) const {
    const Ptr<Touch> finger = TouchDispatcher::wouldTouch(0, point);
    const auto hit = [&](D_Control* taker) { return taker->IsTouchInRectEx(finger); };
    for (D_Control* taker : m_takers)
        if (finger->means(taker) && hit(taker)) return taker;
    const auto front = std::find_if(m_takers.rbegin(), m_takers.rend(), hit);
    return front == m_takers.rend() ? nullptr : *front;
}

// Returns how far from `from`, in the direction of `way`, a touch still reaches the control.
float TouchTargets::reach(const D_Control* control, Point from, Point way) const {
    const Size drawn = control->placeToTouch().size;
    float felt = 0, beyond = uiScaled(thumb::Width) + std::max(drawn.width, drawn.height);
    while (beyond - felt > 0.2f) {
        const float middle = (felt + beyond) / 2;
        (at(from + way * middle) == control ? felt : beyond) = middle;
    }
    return felt;
}

Size TouchTargets::felt(const D_Control* control) const {
    const Rect place = control->placeToTouch();
    // The middle of a card may be covered by a button on it.
    for (const Point part : {Point{0.5f, 0.5f}, {0.25f, 0.5f}, {0.75f, 0.5f}, {0.5f, 0.2f}, {0.5f, 0.8f}}) {
        const Point from{place.minX() + part.x * place.size.width, place.minY() + part.y * place.size.height};
        if (at(from) != control) continue;
        const float unit = uiScaled(1);
        return {(reach(control, from, {-1, 0}) + reach(control, from, {1, 0})) / unit,
                (reach(control, from, {0, -1}) + reach(control, from, {0, 1})) / unit};
    }
    return {};
}

const D_Control* TouchTargets::costlyNeighbour(const D_Control* control) const {
    const Rect place = control->placeToTouch();
    const float tooClose = uiScaled(thumb::Millimetre * (1 - Rounded));
    const auto found = std::ranges::find_if(m_takers, [&](const D_Control* other) {
        const Rect theirs = inSight(other);
        return other != control && other->doesSomething() && area(theirs) > 0 && !isPage(theirs) &&
               !isNested(place, theirs) && gap(place, theirs) < tooClose && other->IsFinal();
    });
    return found == m_takers.end() ? nullptr : *found;
}

void Thumbs::measure(const std::string& screen, const D_Canvas* root) {
    const TouchTargets takers(root);
    for (const D_Control* control : takers.all()) {
        const Size felt = control->doesSomething() && !isCut(control) ? takers.felt(control) : Size();
        if (felt.width <= 0) continue;
        const Thing now{{felt.width / thumb::Millimetre, felt.height / thumb::Millimetre}, {}};
        Thing& thing = m_things.try_emplace(screen + " " + pathOf(control), now).first->second;
        if (now.side() > thing.side()) thing.size = now.size;  // a list's edge may have cut it off before
        if (const D_Control* costly = takers.costlyNeighbour(control)) thing.neighbour = pathOf(costly);
    }
}

void Thumbs::report() const {
    constexpr float sizes[] = {7, 6, 5};
    int below[std::size(sizes)] = {}, close = 0;
    for (const auto& [path, thing] : m_things) {
        for (size_t i = 0; i < std::size(sizes); ++i) below[i] += thing.side() < sizes[i] - Rounded;
        if (thing.side() < sizes[0] - Rounded)
            std::printf("%s: %.1f x %.1f mm\n", path.c_str(), thing.size.width, thing.size.height);
        if (thing.neighbour.empty()) continue;
        ++close;
        std::printf("%s: less than 1 mm from %s\n", path.c_str(), thing.neighbour.c_str());
    }
    std::printf(
        "%d things to tap: %d below 7 mm, %d below 6, %d below 5; %d closer than 1 mm to what pays or "
        "can't be undone\n",
        int(m_things.size()), below[0], below[1], below[2], close);
}
