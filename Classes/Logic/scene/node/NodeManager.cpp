#include "Classes/Logic/scene/node/NodeManager.h"

#include "Classes/Data/Row.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Logic/scene/effect/EffectPlayer2.h"
#include "Classes/Logic/scene/node/CometNode.h"
#include "Classes/Logic/scene/node/DataNode.h"
#include "Classes/Logic/scene/node/EffectNode.h"
#include "Classes/Logic/scene/node/FlyerNode.h"
#include "Classes/Logic/scene/node/MaskNode.h"
#include "Classes/Logic/scene/node/MixActionNode.h"
#include "Classes/Logic/scene/node/MixNode.h"
#include "Classes/Logic/scene/node/NodeDataReader.h"
#include "Classes/Logic/scene/node/NodeReader.h"
#include "Classes/Logic/scene/node/ParticleNodes.h"
#include "Classes/Logic/scene/node/PreformNode.h"
#include "Classes/Logic/scene/node/RevolveNode.h"
#include "Classes/Logic/scene/node/RoleNode.h"
#include "Classes/Logic/scene/node/ScriptNodes.h"
#include "engine/base/Log.h"

using namespace engine;

namespace {

NodeManager* shared = nullptr;

constexpr int MostLevels = 200;  // their keys fit into an int

// Returns the id to try if an id is missing: the first id of the same family. ActionPlayer::GetRealHoroId
// shows how the ids of figures are made.
int relativeOf(int id) {
    const auto firstOfFamily = [id](int first, int size) { return (id - first) / size * size + first; };
    const bool isHero = id >= 10001 && id <= 19999, isPet = id >= 70001 && id <= 79999;
    if (isHero || isPet) return firstOfFamily(1, 10);
    if (id >= 80000) return firstOfFamily(80001, 30);
    return id;
}

// Whether a node is rarely shown, so that it is read when it is needed, and not while the game loads.
bool isReadLate(int id) {
    constexpr int others[] = {1849, 10671, 10681, 10691, 10701, 10721};
    return (id >= 60000 && id < 62000) || std::ranges::find(others, id) != std::end(others);
}

// How nodes of a type move to their target: a `FlightMode`, or one of these.
constexpr int8_t OfClass = -1;     // as the class sets it
constexpr int8_t OfMoveType = -2;  // as the description says

// The effect scripts that are read while the game loads: the one with the node's id, and those in its
// description.
enum Scripts : uint8_t { OwnScript = 1, ListedScripts = 2 };

struct TypeRow {
    uint8_t type;
    INode* (*make)() = nullptr;
    void (*read)(NodeInfo&) = nullptr;  // null: nodes read their files themselves
    int8_t flight = OfClass;
    uint8_t scripts = 0;
};

template <class T>
INode* make() {
    return autoreleased(new T);
}

// A row for each `NodeType`, in the same order.
constexpr TypeRow types[] = {
    {NodeType::Frames, make<QZ_SAME_NAME::ActionNode>, readFrames},
    {NodeType::Picture, make<StaticNode>, readPictures},
    {NodeType::Composite, make<MixNode>, readParts},
    {NodeType::Role, make<RoleNode>, readRoleData},
    {NodeType::Flyer, make<FlyerNode>, readFlights},
    {NodeType::Data, make<DataNode>, readNodeData},
    {NodeType::Unknown},
    {NodeType::Chimney, make<ChimneyNode>, readChimneys},
    {NodeType::Explosion, make<ExplodeNode>, readParticles, OfMoveType},
    {NodeType::Fountain, make<FountainNode>, readParticles},
    {NodeType::Line, make<LineNode>, readLines},
    {NodeType::Stretching, make<StretchingNode>, readFrames},
    {NodeType::Comet, make<CometNode>, readParticles},
    {NodeType::Direction, make<DirectionNode>, readFrames},
    {NodeType::Effect, make<EffectNode>, readEffect, OfMoveType},
    {NodeType::Particles, make<ParticleNode>},
    {NodeType::Revolve, make<RevolveNode>, readFrames},
    {NodeType::SentParticles, make<ParticleNode>, readSentParticles, OfMoveType},
    {NodeType::FlyingComposite, make<MixNode>, readParts, FlightOwn},
    {NodeType::AnimatedEffect, make<EffectNode>, readAnimatedEffect, OfMoveType},
    {NodeType::FlyingFrames, make<QZ_SAME_NAME::ActionNode>, readFrames, FlightOwn},
    {NodeType::Movable, make<MovableNode>, readFrames},
    {NodeType::SimpleParticles, make<SimpleParticleNode>, readParticles, OfMoveType},
    {NodeType::Trajectory, make<TrajectoryNode>, readParticles},
    {NodeType::Effect2, make<EffectNode2>, readPictures, OfClass, OwnScript},
    {NodeType::Mask, make<MaskNode>, readMasks},
    {NodeType::Effect3, make<EffectNode3>, readScripts, OfClass, OwnScript | ListedScripts},
    {NodeType::EffectAction, make<EffectNode_Action>, readActionLists, OfMoveType, OwnScript},
    {NodeType::MixAction, make<MixActionNode>, readSwarms},
    {NodeType::Comet2, make<CometNode2>, readParticles},
    {NodeType::Effect4, make<EffectNode4>, readScripts, OfMoveType, OwnScript},
    {NodeType::DirectionFromWeapon, make<DirectionNode>, readFrames, FlightFromWeapon},
    {NodeType::Comet3, make<CometNode3>, readParticles},
    {NodeType::Stretching2, make<StretchingNode2>, readBeams},
    {NodeType::Trajectory2, make<TrajectoryNode2>, readParticles},
    {NodeType::Preform, make<PreformNode>, readPreformData},
    {NodeType::DelayFlyer, make<DelayFlyerNode>, readDelayedFlights, OfClass, ListedScripts},
    {NodeType::StillPreform, make<PreformNode>, readPreformData, FlightNone},
    {NodeType::Effect5, make<EffectNode5>, readPictures},
    {NodeType::Comet4, make<CometNode4>, readParticles},
};
static_assert(std::size(types) == NodeType::Count && [] {
    for (size_t i = 0; i < std::size(types); ++i)
        if (types[i].type != i) return false;
    return true;
}());

const TypeRow& typeOf(const NodeInfo& info) {
    return types[info.Type < NodeType::Count ? info.Type : uint8_t(NodeType::Unknown)];
}

void readDescription(NodeInfo& info) {
    if (std::exchange(info.loaded, true)) return;
    if (const auto read = typeOf(info).read) read(info);
}

void preloadScripts(const NodeInfo& info) {
    EffectPlayer2* player = EffectPlayer2::GetInstance();
    const uint8_t scripts = typeOf(info).scripts;
    constexpr int firstList = 0;  // asking for one list is enough, since the whole script is then read
    if (scripts & OwnScript) player->GetSettingsList(info.id, firstList);
    if (!(scripts & ListedScripts)) return;
    for (const auto& [id, entry] : info.entries)
        if (const auto* effect = std::get_if<EffectEntry>(&entry))
            player->GetSettingsList(effect->id, firstList);
}

}  // namespace

NodeManager* NodeManager::GetInstance() {
    if (!shared) shared = new NodeManager;
    return shared;
}

std::unique_ptr<NodeManager> NodeManager::Exchange(std::unique_ptr<NodeManager> other) {
    return std::unique_ptr<NodeManager>(std::exchange(shared, other.release()));
}

NodeManager::NodeManager() {
    auto document = Tinyxml_loader::LoadDescription("xml/node/NodeList.xml");
    Row root(document);
    if (float scale = root.f32("NodeScaleBase"); scale > 0) m_scaleBase = scale;
    for (Row node : root)
        for (Row level : node) {
            if (level.i32("Id") > MostLevels) continue;
            NodeInfo& info = m_infos[keyOf(node.i32("Id"), level.i32("Id") - 1)];
            info = {};
            info.id = node.i32("Id");
            level.read({{"Id", &info.level},
                        {"Type", &info.Type},
                        {"Ruins", &info.ruins},
                        {"scale", &info.scale},
                        {"FileName", &info.file}});
        }
}

NodeInfo* NodeManager::find(int id, int& level) {
    for (int l = std::min(level, MostLevels - 1); l >= 0; --l)
        if (auto info = m_infos.find(keyOf(id, l)); info != m_infos.end()) {
            level = l;
            return &info->second;
        }
    level = -1;
    return nullptr;
}

const NodeInfo* NodeManager::GetNodeInfo(int id, int& level) {
    NodeInfo* info = find(id, level);
    if (info) readDescription(*info);
    return info;
}

NodeInfo* NodeManager::prepare(int id, int level) {
    if (id >= 3001 && id <= 3999) id -= 3000;   // these ids mean the nodes 1 to 999
    const int wanted = std::max(level, 1) - 1;  // `find` counts levels from 0, and changes its parameter
    int found = wanted;
    NodeInfo* info = find(id, found);
    if (!info) {
        found = wanted;
        info = find(relativeOf(id), found);
    }
    if (!info) return nullptr;
    readDescription(*info);
    QZ_SAME_NAME::ActionManager::preloadPictures(*info);
    return info;
}

void NodeManager::preload(int id, int level) { prepare(id, level); }

INode* NodeManager::GetNode(int id, int level) {
    NodeInfo* info = prepare(id, level);
    if (!info) return autoreleased(new StaticNode);
    const TypeRow& type = typeOf(*info);
    if (!type.make) return nullptr;
    INode* node = type.make();
    if (type.flight != OfClass)
        node->flightMode = type.flight == OfMoveType ? int8_t(info->moveType) : type.flight;
    node->SetNode(info);
    if (!info->parts.empty()) InitMixNode(*info, node);
    if (info->scale != 0) node->setScale(node->getScaleX() * info->scale, node->getScaleY() * info->scale);
    return node;
}

void NodeManager::InitMixNode(const NodeInfo& info, INode* node) {
    // Composites that contain each other would never end.
    constexpr int deepest = 4;
    if (m_depth == deepest) return log("node %d: composites within composites", info.id);
    ++m_depth;
    for (const NodeInfo::Part& part : info.parts) {
        INode* child = GetNode(part.node);
        if (!child) continue;
        child->setScale(child->getScaleX() * inverseScale(), child->getScaleY() * inverseScale());
        child->setPosition(float(part.x) * inverseScale(), float(part.y) * inverseScale());
        node->addChild(child);
    }
    --m_depth;
}

bool NodeManager::UpdateNodeLevel(INode* node, int id, int level, const NodeInfo* old) {
    int found = level - 1;
    const NodeInfo* info = GetNodeInfo(id, found);
    if (!info || info == (old ? old : node->GetNodeInfo())) return false;
    const Ptr<INode> model = GetNode(id, level);  // made only to read its scale
    if (!model) return false;
    node->SetNode(info);
    node->setScale(model->getScaleX(), model->getScaleY());
    return true;
}

float NodeManager::usualScale(const INode& node) const {
    const NodeInfo* info = node.GetNodeInfo();
    return m_scaleBase * (info && info->scale != 0 ? info->scale : 1);
}

bool NodeManager::UpdateNodeId(INode* node, int id, int level) {
    const Ptr<INode> model = GetNode(id, level);
    if (!model) return false;
    const int status = node->GetStatus();
    const float size = node->getScale() / usualScale(*node);  // the new figure keeps this size
    node->SetNode(model->GetNodeInfo());
    node->setScale(size * usualScale(*node));
    if (status >= 0) node->Replay(status);
    return true;
}

void NodeManager::FitStatus(const INode* node, int id, float seconds) {
    const NodeInfo* info = node->GetNodeInfo();
    auto known = info ? m_infos.find(keyOf(info->id, info->level - 1)) : m_infos.end();
    if (known == m_infos.end()) return;
    auto status = known->second.statuses.find(id);
    if (status == known->second.statuses.end()) return;
    const auto frames = float(status->second.frameCount + 1);  // the first frame is shown again at the end
    if (seconds > 0) status->second.delay = std::min(status->second.delay, seconds / frames);
}

std::vector<std::pair<int, int>> NodeManager::allNodes() const {
    std::vector<std::pair<int, int>> all;
    for (const auto& [key, info] : m_infos) all.emplace_back(info.id, info.level);
    std::ranges::sort(all);
    return all;
}

bool NodeManager::CheckNodeTest2(int count) {
    if (m_allChecked) return false;
    auto next = m_infos.upper_bound(m_lastChecked);
    for (; count > 0 && next != m_infos.end(); ++next, --count) {
        m_lastChecked = next->first;
        if (isReadLate(next->second.id)) continue;
        readDescription(next->second);
        preloadScripts(next->second);
    }
    m_allChecked = next == m_infos.end();
    return !m_allChecked;
}

void NodeManager::ReleaseUnusedTexture() {
    // How many references a picture has if no node shows it.
    constexpr int byCacheAndStatus = 2, byStatus = 1;
    for (auto& [key, info] : m_infos)
        for (auto& [id, status] : info.statuses) {
            status.expected = false;
            for (auto& frame : status.frames) {
                if (!frame || frame->getTexture()->retainCount() > byCacheAndStatus ||
                    frame->retainCount() > byStatus)
                    continue;
                const Ptr<Texture> texture = frame->getTexture();
                frame = nullptr;
                TextureCache::remove(texture);
            }
            if (!status.texture || status.texture->retainCount() > byCacheAndStatus) continue;
            const Ptr<Texture> texture = std::move(status.texture);
            TextureCache::remove(texture);
        }
}
