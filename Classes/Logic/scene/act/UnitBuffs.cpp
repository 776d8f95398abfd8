/*
 * Looks up each buff in a table read once from XML, and shows it as a figure node under the unit,
 * a script run on the unit's picture, or both. `add` runs the script, then counts up a figure that
 * is already there or creates one; `remove` goes the same way back. Figures hang in at most two
 * holder nodes for each unit, which are made on demand and removed when empty. The lists refer to
 * units and figures weakly, so either may be deleted first; `OnFrame` animates the figures and
 * then drops the entries in `m_shown` that have lost one of them.
 */
#include "Classes/Logic/scene/act/UnitBuffs.h"

#include <algorithm>

#include "Classes/Data/Row.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Logic/scene/effect/EffectPlayer2.h"
#include "Classes/Logic/scene/node/NodeAnimator.h"
#include "Classes/Logic/scene/node/NodeManager.h"

using namespace engine;

namespace {
// Ids in the file should stay below this: Id 100007 with bid 0 would get the same key as Id 7 with
// bid 1.
constexpr int OfLevel = 100'000;  // added to an id for each level; the file calls the level `bid`
// Tags and drawing orders of the two nodes that hold a unit's figures.
constexpr int BeforeTag = 1000, BehindTag = 2000;
constexpr int BeforeOrder = 1000, BehindOrder = -1;
// A role effect has one list of settings for its beginning, and one for its end.
enum Settings { RoleEffectBegins = 0, RoleEffectEnds = 1 };
}  // namespace

UnitBuffs::UnitBuffs() {
    auto file = Tinyxml_loader::LoadDescription("xml/act/BufferList.xml");
    // If two rows have the same key, the later one replaces the earlier.
    for (Row row : Row(file))
        m_looks[row.i32("Id") + row.i32("bid") * OfLevel] = {.node = row.i32("act"),
                                                             .type = row.u8("Type"),
                                                             .position = row.u8("PosType"),
                                                             .roleEffect = row.i32("RoleEffectId"),
                                                             .scaleX = row.f32("ScaleX"),
                                                             .scaleY = row.f32("ScaleY")};
}

// The plain id goes first, so a row with bid 0 serves all levels. Id 7 at level 3 is looked up as
// 7, then as 300007.
const UnitBuffs::BufferData* UnitBuffs::lookOf(int id, int level) const {
    auto look = m_looks.find(id);
    if (look == m_looks.end()) look = m_looks.find(id + level * OfLevel);
    return look == m_looks.end() ? nullptr : &look->second;
}

// Compares the figure and its side, not the buff's id, so different buffs with the same figure
// share one entry and one count. The pointer is valid only until `m_shown` changes.
UnitBuffs::Shown* UnitBuffs::findShown(const INode* unit, const BufferData& look) {
    const bool isBehind = look.position == Behind;
    const auto found = std::ranges::find_if(m_shown, [&](const Shown& shown) {
        return shown.unit.get() == unit && shown.id == look.node && shown.isBehind == isBehind;
    });
    return found == m_shown.end() ? nullptr : &*found;
}

// Returns the node that holds a unit's figures, and adds it if there is none. The node undoes the unit's
// scale.
Node* UnitBuffs::holderOf(INode* unit, bool behind) {
    const int tag = behind ? BehindTag : BeforeTag;
    if (Node* holder = unit->findChild(tag)) return holder;
    Node* holder = Node::create();
    holder->setScale(1 / unit->getScale());
    unit->CustomAddNode(holder, behind ? BehindOrder : BeforeOrder, tag);
    return holder;
}

void UnitBuffs::add(INode* unit, int id, int level) {
    const BufferData* look = unit ? lookOf(id, level) : nullptr;
    if (!look) return;
    if (look->roleEffect) {
        EffectPlayer2::GetInstance()->Play(unit->GetTextureBase(), look->roleEffect, RoleEffectBegins);
        m_roleEffects.push_back({unit, look->roleEffect});
    }
    if (!look->node) return;
    if (Shown* shown = findShown(unit, *look)) {
        ++shown->count;
        return;
    }
    INode* node = NodeManager::GetInstance()->GetNode(look->node);
    if (!node) return;
    play(unit, node, *look);
    const bool isBehind = look->position == Behind;
    holderOf(unit, isBehind)->addChild(node);
    // The holder undoes the unit's scale, so the offset must contain it: with height 100 and scale
    // 0.8 it is 40, which is half of the drawn height of 80.
    if (look->position == BeforeMiddle)
        node->setPosition(0, unit->getContentSize().height * unit->getScale() * 0.5f);
    m_shown.push_back(
        {.unit = unit, .node = node, .id = look->node, .isBehind = isBehind, .type = look->type});
}

void UnitBuffs::play(INode* unit, INode* node, const BufferData& look) {
    if (look.type > Turns) return;  // unknown: the node shows nothing
    const bool isRepeated = look.type != Once;
    if (!isRepeated)
        node->SetPlayStopEvent(bind(node, [](INode* over) {
            over->setVisible(false);  // `OnFrame` removes invisible figures
            return true;
        }));
    constexpr float ownDuration = 0;
    node->Play(0, ownDuration, isRepeated);
    const bool fits = look.type == FitsBoth || look.type == FitsWidth || look.type == FitsHeight;
    const Size own = node->getContentSize(), bearer = unit->getContentSize();
    if (!fits || own.width <= 0 || own.height <= 0) return;
    // For a figure of 50 x 100 on a unit of 100 x 150, `wide` is 2 and `high` 1.5. `FitsBoth`
    // stretches by 2 and 1.5; `FitsWidth` uses 2 for both axes and `FitsHeight` 1.5, which keeps
    // the proportions.
    const float wide = bearer.width / own.width, high = bearer.height / own.height;
    node->setScale(node->getScaleX() * look.scaleX * (look.type == FitsHeight ? high : wide),
                   node->getScaleY() * look.scaleY * (look.type == FitsWidth ? wide : high));
}

void UnitBuffs::takeOff(const Shown& shown) {
    // The holder is fetched first, since the figure has no parent once it is removed.
    Node* holder = shown.node ? shown.node->getParent() : nullptr;
    if (!holder) return;
    shown.node->remove();
    if (holder->children().empty()) holder->remove();
}

void UnitBuffs::remove(INode* unit, int id, int level) {
    const BufferData* look = unit ? lookOf(id, level) : nullptr;
    if (!look) return;
    if (look->roleEffect) {
        stopRoleEffect(unit, look->roleEffect);
        auto played = std::find_if(m_roleEffects.begin(), m_roleEffects.end(), [&](const RoleEffect& e) {
            return e.unit.get() == unit && e.effect == look->roleEffect;
        });
        if (played != m_roleEffects.end()) m_roleEffects.erase(played);
    }
    Shown* shown = look->node ? findShown(unit, *look) : nullptr;
    // After three calls of `add`, the first two removals only lower the count to 1; the third
    // takes the figure off.
    if (!shown || --shown->count > 0) return;
    takeOff(*shown);
    m_shown.erase(m_shown.begin() + (shown - m_shown.data()));
}

void UnitBuffs::stopRoleEffect(INode* unit, int effect) {
    EffectPlayer2::GetInstance()->Stop(unit->GetTextureBase());
    EffectPlayer2::GetInstance()->Play(unit->GetTextureBase(), effect, RoleEffectEnds);
}

// With null, this drops the entries whose unit was deleted, as their weak pointers are null, too.
void UnitBuffs::removeAll(INode* unit) {
    std::erase_if(m_shown, [unit](const Shown& shown) {
        if (shown.unit.get() != unit) return false;
        takeOff(shown);
        return true;
    });
    std::erase_if(m_roleEffects, [&](const RoleEffect& played) {
        if (played.unit.get() != unit) return false;
        if (unit) stopRoleEffect(unit, played.effect);  // else the unit was deleted together with its effect
        return true;
    });
}

void UnitBuffs::clear() {
    // `m_shown` is already empty while the figures are taken off. Role effects are only forgotten
    // here; their ending isn't played.
    for (const Shown& shown : std::exchange(m_shown, {})) takeOff(shown);
    m_roleEffects.clear();
}

// Updates the figures of buffs, since they are no nodes of the map, which updates only its own.
void UnitBuffs::OnFrame(float dt) {
    constexpr int degreesOfFacing = 45;
    auto* animator = QZ_SAME_NAME::ActionManager::GetInstance();
    for (const Shown& shown : m_shown) {
        if (!shown.node || !shown.unit) continue;
        animator->UpdateNodeFrame(shown.node, dt);
        if (shown.type == Turns)  // the figure's picture is for a unit that looks up
            shown.node->setRotation(float((shown.unit->facing - Facing::Up) * degreesOfFacing));
    }
    // Erasing waits until the loop above is done, as it would invalidate the loop's iterators. An
    // invisible figure goes whatever its count is; a later `remove` then finds no entry and leaves
    // the figures alone.
    std::erase_if(m_shown, [](const Shown& shown) {
        const bool over = !shown.node || !shown.unit || !shown.node->isVisible();
        if (over) takeOff(shown);
        return over;
    });
}
