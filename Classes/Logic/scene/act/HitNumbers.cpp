#include "Classes/Logic/scene/act/HitNumbers.h"

#include <algorithm>

#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionData.h"
#include "Classes/Logic/scene/act/HealthBar.h"
#include "Classes/Widgets/LabelManager.h"
#include "engine/base/FormatText.h"
#include "engine/base/Random.h"

using namespace engine;

namespace {

constexpr uint32_t TextMissed = 994318;
constexpr float Grows = 0.2f, Shrinks = 0.4f, Fades = 1;  // seconds
constexpr float Small = 0.7f, Large = 2 * Small;          // scales of numbers

// Returns the position of the unit's bars on the map, or where they would be if the unit had bars.
Point barOf(INode* unit) {
    const Node* group = unit->findChild(HealthBar::GroupTag);
    return unit->drawnAt() + (group ? group->getPosition() : unit->GetTipPoint()) * unit->getScale();
}

void write(D_Label& label, int value, int style) {
    constexpr Color3 white{255, 255, 255}, red{255, 92, 74}, green{176, 232, 112}, gold{255, 208, 74};
    if (style == HitMissed) {
        label.SetColor(white);
        return label.SetTextId(TextMissed);
    }
    const Color3 usual = value > 0 ? green : red;
    label.SetColor(style == HitCritical ? gold : usual);
    label.SetText(formatText(value > 0 ? "+%d" : "%d", value));
}

// Returns the scale of misses and critical hits, which first grow and shrink to draw attention.
float sizeAt(float age) {
    return age < Grows ? std::lerp(Small, Large, age / Grows)
                       : std::lerp(Large, Small, std::min((age - Grows) / Shrinks, 1.f));
}

}  // namespace

Rect HitNumbers::Number::box() const {
    constexpr float widthOfDigit = 46 * Small, height = 68 * Small;
    const float width = widthOfDigit * float(label->GetText().size());
    return {at.x + above.x - width / 2, at.y + above.y, width, height};
}

float HitNumbers::Number::fadesFrom() const { return swells ? Grows + Shrinks : 0; }

// Chooses the offset at which the number covers least: above the unit's bars, beside them, higher up, or at
// its feet.
Point HitNumbers::freest(Number number, const Areas& taken) const {
    constexpr Point offsets[] = {{0, 80},    {0, 138},    {170, 40}, {-170, 40},
                                 {170, -30}, {-170, -30}, {0, 196},  {0, -290}};
    const auto countCovered = [&](Point offset) {
        number.above = offset;
        const auto covers = [box = number.box()](const Rect& other) { return other.intersects(box); };
        return std::ranges::count_if(taken, covers) + std::ranges::count_if(m_numbers, covers, &Number::box);
    };
    return *std::ranges::min_element(offsets, {}, countCovered);
}

void HitNumbers::show(INode* unit, int value, int style, const Areas& taken) {
    const NormalMap* map = SceneManager::GetInstance()->GetCurMap();
    if (!map || !unit->getParent()) return;
    constexpr int aboveAll = 1;
    // A random number from -most to most.
    const auto either = [](float most) { return most * (2 * random01() - 1); };
    D_Label* label = LabelManager::Instance()->Create();
    write(*label, value, style);
    Number number{.unit = unit, .label = label, .swells = style != HitNormal, .at = barOf(unit)};
    number.above = freest(number, taken);
    number.drift = {either(20), either(10)};
    label->setPlacedByCorner(false);
    label->setAnchor({0.5f, 0});
    label->setScale(Small);
    label->setPosition(number.at + number.above);
    map->GetContentNode()->addChild(label, aboveAll);
    m_numbers.push_back(std::move(number));
}

void HitNumbers::step(float dt) {
    std::erase_if(m_numbers, [dt](Number& number) {
        number.age += dt;
        if (number.age < number.fadesFrom() + Fades && number.label->isEntered()) return false;
        LabelManager::Instance()->Destory(number.label);
        return true;
    });
    for (Number& number : m_numbers) {
        if (INode* unit = number.unit; unit && !unit->hidden) number.at = barOf(unit);
        const float fading = std::max(0.f, number.age - number.fadesFrom()) / Fades;
        if (number.swells) number.label->setScale(sizeAt(number.age));
        // Fades slowly at first, so that the number can be read.
        number.label->setOpacity(uint8_t(255 * (1 - fading * fading * fading)));
        number.label->setPosition(number.at + number.above + number.drift * fading);
    }
}

void HitNumbers::clear() {
    for (const Number& number : m_numbers) LabelManager::Instance()->Destory(number.label);
    m_numbers.clear();
}
