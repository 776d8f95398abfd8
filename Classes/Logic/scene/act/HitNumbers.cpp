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
constexpr float Rises = 40;                                     // map units, while it leaves
constexpr Size Room{236, 84}, Area{620, 380};                   // of one number; where few are seen at once
constexpr size_t Most = 3;

bool isSoldier(const INode* unit) {
    const auto* object = static_cast<const GameObject*>(unit->GetData());
    return object && object->GetType() == ObjectSoldier;
}

Point barOf(INode* unit) {
    const Node* group = unit->findChild(HealthBar::GroupTag);
    return unit->drawnAt() + (group ? group->getPosition() : unit->GetTipPoint()) * unit->getScale();
}

// Above whatever bars are there.
Point placeFor(INode* unit, const std::vector<Point>& bars) {
    constexpr Size room{210, 74};
    constexpr float above = 38, most = 300;
    Point at = barOf(unit);
    const float highest = at.y + most;
    // They come from the lowest to the highest.
    for (const Point bar : bars)
        if (std::abs(bar.x - at.x) < room.width && bar.y > at.y - room.height / 2 &&
            bar.y < std::min(at.y + room.height, highest))
            at.y = bar.y + room.height / 2;
    return at + Point{0, above};
}

bool isWithin(Point way, Size size) { return std::abs(way.x) < size.width && std::abs(way.y) < size.height; }

}  // namespace

// Soldiers are many: theirs are only seen where nothing else is.
bool HitNumbers::findRoom(const INode* unit, Kind kind, Point& at) const {
    size_t near = 0;
    for (const Number& other : m_numbers) near += other.unit.get() != unit && isWithin(other.at - at, Area);
    if (near >= (isSoldier(unit) || kind == Missed ? 1 : Most)) return false;
    for (size_t tries = 0; tries <= m_numbers.size(); ++tries) {
        const auto under = std::ranges::find_if(
            m_numbers, [&](const Number& other) { return isWithin(other.at - at, Room); });
        if (under == m_numbers.end()) return true;
        at.y = under->at.y + Room.height;
    }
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
    number.swells = std::max(number.swells, style == HitCritical ? large : small);
    number.silent = 0;
}

void HitNumbers::show(INode* unit, int value, int style, const std::vector<Point>& bars) {
    const Kind kind = style == HitMissed ? Missed : value > 0 ? Heal : Hurt;
    for (Number& number : m_numbers) {
        if (number.unit.get() != unit || number.kind != kind) continue;
        number.sum += value;
        return write(number, style);
    }
    const NormalMap* map = SceneManager::GetInstance()->GetCurMap();
    Point at = placeFor(unit, bars);
    if (!map || !unit->getParent() || !findRoom(unit, kind, at)) return;

    constexpr int aboveAll = 1;
    Number number{Weak<INode>(unit), LabelManager::Instance()->Create(), kind, at, at - barOf(unit), value};
    number.label->setPlacedByCorner(false);
    number.label->setAnchor({0.5f, 0});
    number.label->setPosition(at);
    map->GetContentNode()->addChild(number.label, aboveAll);
    write(number, style);
    m_numbers.push_back(std::move(number));
}

void HitNumbers::step(float dt) {
    std::erase_if(m_numbers, [dt](Number& number) {
        number.silent += dt;
        const float leaving = std::max(0.f, number.silent - Gathers) / Leaves;
        if (leaving >= 1 || !number.label->isEntered()) {
            LabelManager::Instance()->Destory(number.label);
            return true;
        }
        const float settling = std::max(0.f, 1 - number.silent / Settles);
        if (settling == 0) number.swells = 0;
        if (INode* unit = number.unit; unit && !unit->hidden) number.at = barOf(unit) + number.above;
        // They are read in their full colour to the end.
        number.label->setScale((1 + number.swells * settling) * (1 - leaving));
        number.label->setPosition(number.at + Point{0, Rises * leaving});
        return false;
    });
}

void HitNumbers::clear() {
    for (const Number& number : m_numbers) LabelManager::Instance()->Destory(number.label);
    m_numbers.clear();
}
