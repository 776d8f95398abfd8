#include "Classes/Logic/scene/act/HitNumbers.h"

#include "Classes/Logic/Object/GameObject.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionData.h"
#include "Classes/Logic/scene/act/HealthBar.h"
#include "Classes/Widgets/LabelManager.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr uint32_t TextMissed = 994318;
constexpr float Gathers = 1.1f, Leaves = 0.15f, Settles = 0.2f;  // seconds
constexpr float Rises = 40, Drifts = 900;  // map units while it leaves, and a second where it has to give way
constexpr Size Area{620, 380};             // where few are seen at once
constexpr size_t Most = 3;

bool isSoldier(const INode* unit) {
    const auto* object = static_cast<const GameObject*>(unit->GetData());
    return object && object->GetType() == ObjectSoldier;
}

Point barOf(INode* unit) {
    const Node* group = unit->findChild(HealthBar::GroupTag);
    return unit->drawnAt() + (group ? group->getPosition() : unit->GetTipPoint()) * unit->getScale();
}

}  // namespace

Rect HitNumbers::Number::box(Point from) const {
    constexpr float ofDigit = 46, height = 68;
    const float width = size * ofDigit * float(label->GetText().size());
    return {at.x + from.x - width / 2, at.y + from.y, width, size * height};
}

// Soldiers are many: theirs are only seen where nothing else is.
bool HitNumbers::isCrowded(const INode* unit, Kind kind, Point at) const {
    const auto near = std::ranges::count_if(m_numbers, [&](const Number& other) {
        const Point way = other.at - at;
        return other.unit.get() != unit && std::abs(way.x) < Area.width && std::abs(way.y) < Area.height;
    });
    return size_t(near) >= (isSoldier(unit) || kind == Missed ? 1 : Most);
}

// Above his bar, or else beside it, higher up or at his feet; false where everything is taken.
bool HitNumbers::findRoom(Number& number, const Places& taken) const {
    constexpr Point ways[] = {{0, 54},    {0, 146},    {150, 60}, {-150, 60},
                              {200, -10}, {-200, -10}, {0, 238},  {0, -330}};
    const auto isFree = [&](Point from) {
        const Rect box = number.box(from);
        return std::ranges::none_of(taken, [&](const Rect& other) { return other.intersects(box); }) &&
               std::ranges::none_of(m_numbers, [&](const Number& other) {
                   return &other != &number && other.box(other.wants).intersects(box);
               });
    };
    if (isFree(number.wants)) return true;
    const auto way = std::ranges::find_if(ways, isFree);
    if (way == std::end(ways)) return false;
    number.wants = *way;
    return true;
}

void HitNumbers::write(Number& number, int style) {
    constexpr Color3 white{255, 255, 255}, red{255, 92, 74}, green{176, 232, 112}, gold{255, 208, 74};
    constexpr float small = 0.2f, large = 0.9f;
    D_Label* label = number.label;
    if (number.kind == Missed) {
        label->SetColor(white);
        label->SetTextId(TextMissed);
    } else {
        label->SetColor(style == HitCritical ? gold : number.kind == Heal ? green : red);
        label->SetText(
            formatText(number.kind == Heal ? "+%lld" : "%lld", static_cast<long long>(number.sum)));
    }
    constexpr float ofCritical = 1.3f;
    if (style == HitCritical) number.size = ofCritical;
    number.swells = std::max(number.swells, style == HitCritical ? large : small);
    number.silent = 0;
}

void HitNumbers::show(INode* unit, int value, int style, const Places& taken) {
    const Kind kind = style == HitMissed ? Missed : value > 0 ? Heal : Hurt;
    for (Number& number : m_numbers) {
        if (number.unit.get() != unit || number.kind != kind) continue;
        number.sum += value;
        return write(number, style);
    }
    const NormalMap* map = SceneManager::GetInstance()->GetCurMap();
    const Point at = barOf(unit);
    if (!map || !unit->getParent() || isCrowded(unit, kind, at)) return;

    constexpr int aboveAll = 1;
    constexpr Point aboveBar{0, 54};
    Number number{Weak<INode>(unit), LabelManager::Instance()->Create(), kind, at, aboveBar, aboveBar};
    number.sum = value;
    write(number, style);
    if (!findRoom(number, taken)) return LabelManager::Instance()->Destory(number.label);
    number.above = number.wants;
    number.label->setPlacedByCorner(false);
    number.label->setAnchor({0.5f, 0});
    number.label->setPosition(at + number.above);
    map->GetContentNode()->addChild(number.label, aboveAll);
    m_numbers.push_back(std::move(number));
}

void HitNumbers::step(float dt, const Places& taken) {
    std::erase_if(m_numbers, [dt](Number& number) {
        number.silent += dt;
        if (number.silent < Gathers + Leaves && number.label->isEntered()) return false;
        LabelManager::Instance()->Destory(number.label);
        return true;
    });
    for (Number& number : m_numbers) {
        const float leaving = std::max(0.f, number.silent - Gathers) / Leaves;
        const float settling = std::max(0.f, 1 - number.silent / Settles);
        if (settling == 0) number.swells = 0;
        if (INode* unit = number.unit; unit && !unit->hidden) number.at = barOf(unit);
        findRoom(number, taken);
        const Point way = number.wants - number.above;
        const float most = Drifts * dt;
        number.above = way.length() <= most ? number.wants : number.above + way * (most / way.length());
        // They are read in their full colour to the end.
        number.label->setScale(number.size * (1 + number.swells * settling) * (1 - leaving));
        number.label->setPosition(number.at + number.above + Point{0, Rises * leaving});
    }
}

void HitNumbers::clear() {
    for (const Number& number : m_numbers) LabelManager::Instance()->Destory(number.label);
    m_numbers.clear();
}
