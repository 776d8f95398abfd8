#include "Classes/Widgets/ExtraWidth.h"

#include <algorithm>
#include <cmath>
#include <string_view>
#include <utility>

#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"

float ExtraWidth::ofWindow() {
    constexpr float usual = 16.f / 9, share = 0.9f;
    const engine::Size screen = D_UI::Instance()->GetScreenSize();
    return std::max(0.f, std::floor((screen.width - screen.height * usual) * share));
}

namespace {

constexpr float Large = 0.3f;  // of the parent's width

bool isTab(const Row& element) {
    return std::string_view(element.text("Style")).find("/tab") != std::string_view::npos;
}

bool isCanvas(const Row& element) {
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
    return !isTab(element) && !isSquare(element) && (isCanvas(element) || element.has("Background")) &&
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
      m_inButton(inButton) {
    if (extra <= 0) return;
    m_isText = std::string_view(element.element()) == "Label";
    m_isCanvas = isCanvas(element);
}

float ExtraWidth::of(float width) {
    constexpr float nearlyAll = 0.9f, much = 0.6f;
    if (m_extra <= 0) return 0;
    const float part = width / m_before;
    const bool grows = isPane(m_element) && part >= Large;
    if (m_element.has("Grow"))
        ofPart(m_element.f64("Grow"));
    else if ((part >= nearlyAll && !isSquare(m_element)) || (grows && !hasPaneBeside(width)))
        ofPart(1);
    else if (grows || (m_isText && part >= much))
        ofPart(part);
    return m_own;
}

// The element's left edge in its file. In layouts that are read from the right, most distances are from the
// right edge.
float ExtraWidth::leftOf(const Row& element, float width) const {
    return element.has("Right") ? m_before - uiScaled(element.f32("Right")) - width
                                : uiScaled(element.f32("X"));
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

float ExtraWidth::fromLeft(float x, float width) const {
    return m_extra > 0 ? x + (m_extra - m_own) * side(x, width - m_own) : x;
}

float ExtraWidth::fromRight(float right, float width) const {
    const float x = m_before - (width - m_own) - right;
    return m_extra > 0 ? fromLeft(x, width) : x;
}

// The side at which a control stays, given its position in the file: from 0, left, to 1, right.
float ExtraWidth::side(float x, float width) const {
    constexpr float nearTheMiddle = 0.03f;
    if (m_element.has("Side")) return float(m_element.f64("Side"));
    if (m_inButton) return 0.5f;
    if (m_isCanvas) return sideOfGroup(x, width);
    int alignment = m_isText && m_element.has("TextAlignment") ? m_element.i32("TextAlignment") : AlignCenter;
    if (const Row picture = pictureAt(alignment == AlignRight ? x + width : x, alignment)) {
        width = uiScaled(picture.f32("W"));
        x = leftOf(picture, width);
        alignment = AlignCenter;
    }
    if (!m_isText) {
        const auto [left, right] = group(x, width);
        x = left;
        width = right - left;
    }
    const float part = x / std::max(m_before - width, 1.f);
    if (std::abs(part - 0.5f) < nearTheMiddle) return 0.5f;
    const float at = alignment == AlignLeft ? x : alignment == AlignRight ? x + width : x + width / 2;
    return at > m_before / 2 ? 1.f : 0.f;
}

// Finds the picture at which a text begins or ends, such as the icon of a number. The text stays at the side
// where its picture stays, so that they aren't separated.
Row ExtraWidth::pictureAt(float edge, int alignment) const {
    const float near = uiScaled(14);
    if (!m_isText || alignment == AlignCenter || m_own > 0) return Row();
    for (const Row& other : m_parent) {
        const std::string_view kind = other.element();
        if ((kind != "Image" && kind != "ResImage") || !other.has("W")) continue;
        const float width = uiScaled(other.f32("W")), left = leftOf(other, width);
        if (sharesHeight(m_element, other) &&
            std::abs(edge - (alignment == AlignRight ? left : left + width)) < near)
            return other;
    }
    return Row();
}

bool ExtraWidth::isEqual(const Row& neighbour) const {
    const auto same = [&](const char* name) { return m_element.i32(name) == neighbour.i32(name); };
    return std::string_view(neighbour.element()) == m_element.element() &&
           (neighbour.has("X") || neighbour.has("Right")) && same("W") && same("H") && same("Y") &&
           same("Top") && same("Center") && neighbour.has("Grow") == m_element.has("Grow");
}

// Returns the left and right end of the row of equal controls that contains this one.
std::pair<float, float> ExtraWidth::group(float x, float width) const {
    constexpr float apart = 0.5f;
    float left = x, right = x + width;
    for (bool grows = m_element.has("X") || m_element.has("Right"); std::exchange(grows, false);) {
        for (const Row& neighbour : m_parent) {
            if (!isEqual(neighbour)) continue;
            const float from = leftOf(neighbour, width), to = from + width;
            if (from > right + width * apart || to < left - width * apart) continue;
            grows |= from < left - 1 || to > right + 1;
            left = std::min(left, from);
            right = std::max(right, to);
        }
    }
    return {left, right};
}

// The side at which a group of equal controls stays: from 0, left, to 1, right. Ordinary tabs, and
// groups that fill their parent in the file, stay at the side where reading begins.
float ExtraWidth::sideOfGroup(float x, float width) const {
    constexpr float nearTheEdge = 0.1f;
    const auto [left, right] = group(x, width);
    const float rest = m_before - (right - left);
    // Tabs of other styles, such as "tab_low.xml", are placed like any other group.
    const bool isOrdinaryTab = std::string_view(m_element.text("Style")).ends_with("/tab.xml");
    if (m_own > 0 && right - left > width + 1) return (x - left) / (right - left - width);
    if (isOrdinaryTab || rest < 1) return m_element.has("Right");
    const float part = left / rest;
    return part < nearTheEdge ? 0.f : part > 1 - nearTheEdge ? 1.f : part;
}

bool isButton(const Row& element) {
    const auto says = [](const Row& row, const char* name) {
        return std::string_view(row.text(name)).find("/button") != std::string_view::npos;
    };
    return says(element, "Background") || says(element, "Style") || says(element.child(), "Background");
}
