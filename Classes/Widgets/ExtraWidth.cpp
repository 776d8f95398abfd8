#include "Classes/Widgets/ExtraWidth.h"

#include <algorithm>
#include <cmath>
#include <string_view>
#include <utility>

#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"

float ExtraWidth::ofWindow() {
    constexpr float usual = 16.f / 9;
    constexpr float share = 0.9f;  // of the free width
    const engine::Size screen = D_UI::Instance()->GetScreenSize();
    return std::max(0.f, std::floor((screen.width - screen.height * usual) * share));
}

namespace {

constexpr float Large = 0.3f;  // of the parent's width

// Whether an element is one of the tabs, in the title bar or below it.
bool isAnyTab(const Row& element) {
    return std::string_view(element.text("Style")).find("/tab") != std::string_view::npos;
}

bool isText(const Row& element) { return std::string_view(element.element()) == "Label"; }

// Whether an element can contain others.
bool isContainer(const Row& element) {
    const std::string_view kind = element.element();
    return kind == "Canvas" || kind == "Custom" || kind == "ListBox" || kind == "ScrollView";
}

// Square elements are mostly pictures, which keep their shape.
bool isSquare(const Row& element) {
    return element.has("W") && element.has("H") && element.i32("W") == element.i32("H");
}

// Whether an element is a part of the window, such as a list, and not just a button or a line.
bool isPane(const Row& element) {
    constexpr int higherThanButtons = 90;
    return !isAnyTab(element) && !isSquare(element) && (isContainer(element) || element.has("Background")) &&
           (!element.has("H") || element.i32("H") >= higherThanButtons);
}

bool overlap(float from, float length, float otherFrom, float otherLength) {
    return from < otherFrom + otherLength && otherFrom < from + length;
}

// Whether two elements overlap in height. True if they are measured from different edges, so that it isn't
// known.
bool sharesHeight(const Row& one, const Row& other) {
    for (const char* edge : {"Y", "Top"})
        if (one.has(edge) && other.has(edge) && one.has("H") && other.has("H"))
            return overlap(one.f32(edge), one.f32("H"), other.f32(edge), other.f32("H"));
    return true;
}

}  // namespace

ExtraWidth::ExtraWidth(const Row& element, const Row& parent, float parentWidth, float extra, bool inButton)
    : m_element(element),
      m_parent(parent),
      m_before(parentWidth - extra),
      m_extra(extra),
      m_inButton(inButton) {}

// --- Size

float ExtraWidth::grow(float width) {
    constexpr float nearlyAll = 0.9f, much = 0.6f;
    if (m_extra <= 0) return 0;
    const float part = width / m_before;
    const bool isLargePane = isPane(m_element) && part >= Large;
    if (m_element.has("Grow"))
        growByPart(m_element.f64("Grow"));
    else if ((part >= nearlyAll && !isSquare(m_element)) || (isLargePane && !hasPaneBeside(width)))
        growByPart(1);
    else if (isLargePane || (isText(m_element) && part >= much))
        growByPart(part);
    return m_growth;
}

// Whether there is another pane beside this one that can grow, too. If not, this one takes all of the extra
// width, so that no gap remains.
bool ExtraWidth::hasPaneBeside(float width) const {
    for (const Row& other : m_parent) {
        const float otherWidth = uiScaled(other.f32("W"));
        const bool grows = !other.has("Grow") || other.f64("Grow") > 0;
        if (grows && otherWidth >= Large * m_before && isPane(other) && sharesHeight(m_element, other) &&
            !overlap(leftOf(m_element, width), width, leftOf(other, otherWidth), otherWidth))
            return true;
    }
    return false;
}

// --- Position

// The element's left edge in its file. In layouts that are read from the right, most distances are from the
// right edge.
float ExtraWidth::leftOf(const Row& element, float width) const {
    return element.has("Right") ? m_before - uiScaled(element.f32("Right")) - width
                                : uiScaled(element.f32("X"));
}

// The extra width that the control doesn't take is divided between its left and its right.
float ExtraWidth::fromLeft(float x, float width) const {
    return m_extra > 0 ? x + (m_extra - m_growth) * side(x, width - m_growth) : x;
}

float ExtraWidth::fromRight(float right, float width) const {
    const float x = m_before - (width - m_growth) - right;
    return fromLeft(x, width);
}

float ExtraWidth::side(float x, float width) const {
    if (m_element.has("Side")) return float(m_element.f64("Side"));
    if (m_inButton) return 0.5f;
    if (isContainer(m_element)) return sideOfRow(x, width);
    if (isText(m_element)) return sideOfText(x, width);
    const auto [left, right] = rowAround(x, width);
    return nearerSide(left, right - left, left + (right - left) / 2);
}

// Ordinary tabs, and rows that fill their parent in the file, stay at the side where reading begins.
float ExtraWidth::sideOfRow(float x, float width) const {
    constexpr float nearTheEdge = 0.1f;
    const auto [left, right] = rowAround(x, width);
    // The controls of a row that grows stay side by side: the first at the left, the last at the right.
    const bool isRow = right - left > width + 1;
    if (m_growth > 0 && isRow) return (x - left) / (right - left - width);
    const float rest = m_before - (right - left);
    // Tabs of other styles, such as "tab_low.xml", are placed like any other row.
    const bool isOrdinaryTab = std::string_view(m_element.text("Style")).ends_with("/tab.xml");
    if (isOrdinaryTab || rest < 1) return m_element.has("Right") ? 1.f : 0.f;
    const float part = left / rest;
    if (part < nearTheEdge) return 0;
    if (part > 1 - nearTheEdge) return 1;
    return part;
}

// A text stays at the side where the picture beside it stays, such as a number's icon, so that text and
// picture aren't separated.
float ExtraWidth::sideOfText(float x, float width) const {
    const int alignment = m_element.has("TextAlignment") ? m_element.i32("TextAlignment") : AlignCenter;
    const float end = x + width;
    if (const Row picture = pictureAt(alignment == AlignRight ? end : x, alignment)) {
        const float pictureWidth = uiScaled(picture.f32("W")), left = leftOf(picture, pictureWidth);
        return nearerSide(left, pictureWidth, left + pictureWidth / 2);
    }
    if (alignment == AlignLeft) return nearerSide(x, width, x);
    if (alignment == AlignRight) return nearerSide(x, width, end);
    return nearerSide(x, width, x + width / 2);
}

// Returns the side of the parent that is closer to `point`, or 0.5 for what is in the middle.
float ExtraWidth::nearerSide(float x, float width, float point) const {
    constexpr float nearTheMiddle = 0.03f;
    const float part = x / std::max(m_before - width, 1.f);
    if (std::abs(part - 0.5f) < nearTheMiddle) return 0.5f;
    return point > m_before / 2 ? 1.f : 0.f;
}

// Texts that are centred or have grown have no picture.
Row ExtraWidth::pictureAt(float edge, int alignment) const {
    const float widestGap = uiScaled(14);
    if (alignment == AlignCenter || m_growth > 0) return Row();
    for (const Row& other : m_parent) {
        const std::string_view kind = other.element();
        if ((kind != "Image" && kind != "ResImage") || !other.has("W")) continue;
        const float width = uiScaled(other.f32("W")), left = leftOf(other, width);
        const float facingEdge = alignment == AlignRight ? left : left + width;
        if (sharesHeight(m_element, other) && std::abs(edge - facingEdge) < widestGap) return other;
    }
    return Row();
}

// --- Rows of equal controls

bool ExtraWidth::isEqual(const Row& neighbour) const {
    const auto same = [&](const char* name) { return m_element.i32(name) == neighbour.i32(name); };
    return std::string_view(neighbour.element()) == m_element.element() &&
           (neighbour.has("X") || neighbour.has("Right")) && same("W") && same("H") && same("Y") &&
           same("Top") && same("Center") && neighbour.has("Grow") == m_element.has("Grow");
}

std::pair<float, float> ExtraWidth::rowAround(float x, float width) const {
    constexpr float widestGap = 0.5f;  // between neighbours, as a part of their width
    float left = x, right = x + width;
    // Each round adds the neighbours of the part of the row that has been found so far.
    bool grows = m_element.has("X") || m_element.has("Right");
    while (grows) {
        grows = false;
        for (const Row& neighbour : m_parent) {
            if (!isEqual(neighbour)) continue;
            const float from = leftOf(neighbour, width), to = from + width;
            if (from > right + width * widestGap || to < left - width * widestGap) continue;
            grows |= from < left - 1 || to > right + 1;
            left = std::min(left, from);
            right = std::max(right, to);
        }
    }
    return {left, right};
}

bool isButton(const Row& element) {
    const auto says = [](const Row& row, const char* name) {
        return std::string_view(row.text(name)).find("/button") != std::string_view::npos;
    };
    return says(element, "Background") || says(element, "Style") || says(element.child(), "Background");
}
