#include "Classes/Logic/scene/WallEffects.h"

#include <algorithm>
#include <map>
#include <tuple>

#include "Classes/Data/Row.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/scene/node/NodeManager.h"

using engine::Weak;

namespace {

struct EffectTable {
    EffectTable() {
        auto file = Tinyxml_loader::LoadTiXmlCodumentFromData("xml/act/WallAction.xml");
        const Row root(file);
        interval = root.f32("Interval");
        for (Row row : root) effects[{row.i32("NodeId"), row.i32("lv"), row.i32("status")}] = row.i32("act");
    }
    float interval = 0;                                // seconds between two lines
    std::map<std::tuple<int, int, int>, int> effects;  // by the wall's node, level and status
};
const EffectTable& table() {
    static const EffectTable all;
    return all;
}

// Returns the node that is played on a wall; 0: none.
int effectOf(const INode* piece) {
    const NodeInfo* look = piece->GetNodeInfo();
    const Building* building = Building::of(piece);
    if (!look || !building) return 0;
    // Each skin adds a hundred to a node's level. The file lists skins as nodes of their own, without levels.
    const int skin = look->level / 100;
    auto effect = table().effects.find({look->id + skin, skin ? 0 : building->GetLvl(), piece->GetStatus()});
    return effect == table().effects.end() ? 0 : effect->second;
}

// Plays a node once on a wall, and removes it.
void play(int id, INode* wall) {
    INode* effect = NodeManager::GetInstance()->GetNode(id);
    effect->setScale(1);  // the wall's scale applies to its children
    effect->SetPlayStopEvent(engine::bind(effect, [](INode* over) {
        over->remove();
        return true;
    }));
    constexpr int overWall = 1, noTag = -1;
    wall->CustomAddNode(effect, overWall, noTag);
    effect->PlayWithoutMap();
    effect->playOnce(0);
}

}  // namespace

void WallEffects::add(INode* piece) {
    if (!effectOf(piece)) return;
    const auto isBehind = [piece](const Weak<INode>& other) {
        return other && other->getPositionY() >= piece->getPositionY();
    };
    const auto place = std::ranges::find_if_not(m_walls, isBehind);
    if (size_t(place - m_walls.begin()) < m_next) ++m_next;
    m_walls.insert(place, Weak<INode>(piece));
}

void WallEffects::remove(const INode* piece) {
    const auto found = std::ranges::find_if(m_walls, [=](const auto& wall) { return wall.get() == piece; });
    if (found == m_walls.end()) return;
    if (size_t(found - m_walls.begin()) < m_next) --m_next;
    m_walls.erase(found);
}

void WallEffects::update(float seconds) {
    if (m_walls.empty()) return;
    m_wait -= seconds;
    if (m_wait > 0) return;
    m_wait = table().interval;
    std::erase_if(m_walls, [](const Weak<INode>& wall) { return !wall; });
    if (m_walls.empty()) return;
    if (m_next >= m_walls.size()) m_next = 0;
    const float line = m_walls[m_next]->getPositionY();
    for (; m_next < m_walls.size() && m_walls[m_next]->getPositionY() == line; ++m_next)
        if (const int effect = effectOf(m_walls[m_next])) play(effect, m_walls[m_next]);
}
