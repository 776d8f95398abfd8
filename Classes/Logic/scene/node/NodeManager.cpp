#include "Classes/Logic/scene/node/NodeManager.h"

#include "Classes/Data/Row.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Logic/scene/effect/EffectPlayer2.h"
#include "Classes/Logic/scene/node/CometNode.h"
#include "Classes/Logic/scene/node/EffectNode.h"
#include "Classes/Logic/scene/node/FlyerNode.h"
#include "Classes/Logic/scene/node/MaskNode.h"
#include "Classes/Logic/scene/node/MixNode.h"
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

constexpr int MostLevels = 200;  // the most that fit into a key

// Returns the id to try if an id is missing: the first one of a hero's or pet's family.
int relativeOf(int id) {
    if ((id >= 10001 && id <= 19999) || (id > 70000 && id <= 79999)) {
        int rest = id % 10 == 0 ? 10 : id % 10;
        return id - rest + 1;
    }
    if (id >= 80000) return (id - 80001) / 30 * 30 + 80001;
    return id;
}

// Nodes that are rarely shown are read when they are needed, not while the game loads.
bool isReadLate(int id) {
    constexpr int others[] = {1849, 10671, 10681, 10691, 10701, 10721};
    return (id >= 60000 && id < 62000) || std::ranges::find(others, id) != std::end(others);
}

// Reads the effect scripts of a node.
void readScripts(const NodeInfo& info) {
    EffectPlayer2* player = EffectPlayer2::GetInstance();
    if (info.Type == NodeType::Effect2 || info.Type == NodeType::Effect3 ||
        info.Type == NodeType::EffectAction || info.Type == NodeType::Effect4)
        player->GetSettingsList(info.id, 0);
    if (info.Type != NodeType::Effect3 && info.Type != NodeType::DelayFlyer) return;
    for (const auto& [id, entry] : info.entries)
        if (const auto* effect = std::get_if<EffectEntry>(&entry)) player->GetSettingsList(effect->id, 0);
}

bool isComposite(int type) { return type == NodeType::Composite || type == NodeType::FlyingComposite; }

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
    if (info) readNodeDescription(*info, inverseScale());
    return info;
}

NodeInfo* NodeManager::prepare(int id, int level) {
    if (id >= 3001 && id <= 3999) id -= 3000;
    int wanted = std::max(level, 1) - 1, found = wanted;
    NodeInfo* info = find(id, found);
    if (!info) info = find(relativeOf(id), found = wanted);
    if (!info) return nullptr;
    readNodeDescription(*info, inverseScale());
    QZ_SAME_NAME::ActionManager::preloadPictures(*info);
    return info;
}

void NodeManager::preload(int id, int level) { prepare(id, level); }

INode* NodeManager::GetNode(int id, int level) {
    NodeInfo* info = prepare(id, level);
    if (!info) return autoreleased(new StaticNode);
    INode* node = build(*info);
    if (!node) return nullptr;
    node->SetNode(info);
    if (isComposite(info->Type)) InitMixNode(*info, node);
    if (info->scale != 0) node->setScale(node->getScaleX() * info->scale, node->getScaleY() * info->scale);
    return node;
}

INode* NodeManager::build(const NodeInfo& info) {
    INode* node = nullptr;
    switch (info.Type) {
        case NodeType::Frames:
        case NodeType::FlyingFrames: node = new QZ_SAME_NAME::ActionNode; break;
        case NodeType::Picture: node = new StaticNode; break;
        case NodeType::Composite:
        case NodeType::FlyingComposite: node = new MixNode; break;
        case NodeType::Role: node = new RoleNode; break;
        case NodeType::Flyer: node = new FlyerNode; break;
        case NodeType::Data: node = new DataNode; break;
        case NodeType::Chimney: node = new ChimneyNode; break;
        case NodeType::Explosion: node = new ExplodeNode; break;
        case NodeType::Fountain: node = new FountainNode; break;
        case NodeType::Line: node = new LineNode; break;
        case NodeType::Stretching: node = new StretchingNode; break;
        case NodeType::Comet: node = new CometNode; break;
        case NodeType::Direction:
        case NodeType::DirectionFromWeapon: node = new DirectionNode; break;
        case NodeType::Effect:
        case NodeType::AnimatedEffect: node = new EffectNode; break;
        case NodeType::Particles:
        case NodeType::SentParticles: node = new ParticleNode; break;
        case NodeType::Revolve: node = new RevolveNode; break;
        case NodeType::Movable: node = new MovableNode; break;
        case NodeType::SimpleParticles: node = new SimpleParticleNode; break;
        case NodeType::Trajectory: node = new TrajectoryNode; break;
        case NodeType::Effect2: node = new EffectNode2; break;
        case NodeType::Mask: node = new MaskNode; break;
        case NodeType::Effect3: node = new EffectNode3; break;
        case NodeType::EffectAction: node = new EffectNode_Action; break;
        case NodeType::MixAction: node = new MixActionNode; break;
        case NodeType::Comet2: node = new CometNode2; break;
        case NodeType::Effect4: node = new EffectNode4; break;
        case NodeType::Comet3: node = new CometNode3; break;
        case NodeType::Stretching2: node = new StretchingNode2; break;
        case NodeType::Trajectory2: node = new TrajectoryNode2; break;
        case NodeType::Preform:
        case NodeType::StillPreform: node = new PreformNode; break;
        case NodeType::DelayFlyer: node = new DelayFlyerNode; break;
        case NodeType::Effect5: node = new EffectNode5; break;
        case NodeType::Comet4: node = new CometNode4; break;
        default: return nullptr;
    }
    switch (info.Type) {
        case NodeType::FlyingComposite:
        case NodeType::FlyingFrames: node->flightMode = FlightOwn; break;
        case NodeType::DirectionFromWeapon: node->flightMode = FlightFromWeapon; break;
        case NodeType::StillPreform: node->flightMode = FlightNone; break;
        case NodeType::Explosion:
        case NodeType::Effect:
        case NodeType::SentParticles:
        case NodeType::AnimatedEffect:
        case NodeType::SimpleParticles:
        case NodeType::EffectAction:
        case NodeType::Effect4: node->flightMode = int8_t(info.moveType); break;
        default: break;
    }
    return autoreleased(node);
}

void NodeManager::InitMixNode(const NodeInfo& info, INode* node) {
    // Composites that contain each other would never end.
    constexpr int deepest = 4;
    if (m_depth == deepest) return log("node %d: composites within composites", info.id);
    ++m_depth;
    for (const NodeInfo::Part& part : info.parts) {
        INode* child = GetNode(part.node, 1);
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
    Ptr<INode> model = GetNode(id, level);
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
    Ptr<INode> model = GetNode(id, level);
    if (!model) return false;
    const int status = node->GetStatus();
    const float size = node->getScale() / usualScale(*node);  // stays the same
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
    std::sort(all.begin(), all.end());
    return all;
}

bool NodeManager::CheckNodeTest2(int count) {
    if (m_checked) return false;
    auto next = m_infos.upper_bound(m_nextCheck);
    for (; count > 0 && next != m_infos.end(); ++next, --count) {
        m_nextCheck = next->first;
        if (isReadLate(next->second.id)) continue;
        readNodeDescription(next->second, inverseScale());
        readScripts(next->second);
    }
    m_checked = next == m_infos.end();
    return !m_checked;
}

void NodeManager::ReleaseUnusedTexture() {
    for (auto& [key, info] : m_infos)
        for (auto& [id, status] : info.statuses) {
            status.expected = false;
            // An unused texture has two references: the cache's, and the frame's or status's.
            for (auto& frame : status.frames) {
                if (!frame || frame->getTexture()->retainCount() > 2 || frame->retainCount() > 1) continue;
                Ptr<Texture> texture = frame->getTexture();
                frame = nullptr;
                TextureCache::remove(texture);
            }
            if (!status.texture || status.texture->retainCount() > 2) continue;
            Ptr<Texture> texture = std::move(status.texture);
            TextureCache::remove(texture);
        }
}
