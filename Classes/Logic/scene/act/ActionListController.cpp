#include "Classes/Logic/scene/act/ActionListController.h"

#include <algorithm>
#include <cmath>

#include "Classes/Data/Row.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/act/EffectPlayer.h"
#include "Classes/Logic/scene/node/NodeAnimator.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Platform/base/Globals.h"
#include "engine/base/Random.h"

using namespace engine;

namespace {

constexpr int OfVariant = 1'000'000;               // added to a figure's id for each variant of its attack
constexpr uint8_t OnTheGround = 255, OnTop = 255;  // values of a node's `roadRows` and `fullWidth`

// Whether a facing points away from the viewer: what flies there is first drawn behind its source.
bool isAway(int direction) { return direction >= Facing::UpLeft && direction <= Facing::UpRight; }

// Whether the node flies or walks from its source.
bool leavesSource(const INode& node) {
    switch (FlightMode(node.flightMode)) {
        case FlightToTarget:
        case FlightOwn:
        case FlightFromWeapon:
        case FlightAhead: return true;
        case FlightNone:
        case FlightTurret: break;
    }
    return false;
}

// Whether the node's animation ends by itself. If so, the node reports the end.
bool playsToAnEnd(const INode* node) {
    const NodePlayState* play = node->GetPlayState();
    return play && play->status && play->ticksLeft > 0;
}

// Whether a node can be played once more where it is, and then reports the end. Beams and comets are only seen on
// their way, and a `DataNode` ignores `playOnce`.
bool canRepeat(const INode& node) {
    switch (node.nodeType()) {
        case NodeType::Data:
        case NodeType::Line:
        case NodeType::Stretching:
        case NodeType::Stretching2:
        case NodeType::Comet:
        case NodeType::Comet2:
        case NodeType::Comet3:
        case NodeType::Trajectory:
        case NodeType::Trajectory2: return false;
        default: return true;
    }
}

// Returns the drawing order for effects: the target's; without a target, that of the node that acts.
int orderOf(const ActionData& data, const INode* node) {
    return data.target ? data.target->drawOrder : node->drawOrder;
}

}  // namespace

ActionListController* ActionListController::GetInstance() {
    static auto* controller = [] {
        auto lists = Tinyxml_loader::LoadDescription("xml/act/list.xml");
        auto nodes = Tinyxml_loader::LoadDescription("xml/act/NodeAction.xml");
        auto skills = Tinyxml_loader::LoadDescription("xml/act/SkillList.xml");
        return new ActionListController(lists.get(), nodes.get(), skills.get());
    }();
    return controller;
}

ActionListController::ActionListController(const DataFile* lists, const DataFile* nodes,
                                           const DataFile* skills) {
    constexpr size_t mostSteps = 64;
    for (Row list : Row(lists)) {
        std::vector<Steps> tracks;
        for (Row track : list) {
            const std::vector<float> steps = track.values(mostSteps);
            if (!steps.empty()) tracks.emplace_back(steps.begin(), steps.end());
        }
        m_lists[list.i32("Id")] = std::move(tracks);
    }
    for (Row row : Row(nodes)) {
        Lists& own = m_nodes[row.i32("Id")];
        own[Act] = row.i16("act");
        own[Hurt] = row.i16("hurt");
        own[Dead] = row.i16("dead");
        own[Collect] = row.i16("collect");
    }
    for (Row row : Row(skills)) m_skills[row.i32("Id")] = row.i32("act");
}

void ActionListController::InitCurMapInfo(int cellWidth, int cellHeight) {
    m_halfCellWidth = float(cellWidth) / 2;
    m_halfCellHeight = float(cellHeight) / 2;
}

// Returns the lists of a figure. If the figure has none, returns those of the nearest smaller id that has
// some, at most ten ids before.
const ActionListController::Lists* ActionListController::listsOf(int node, int variant) {
    constexpr int family = 10;
    const int key = node + variant * OfVariant;
    auto known = m_found.find(key);
    if (known != m_found.end()) return known->second;
    const Lists*& lists = m_found[key];
    for (int k = key; k >= key - family && !lists; --k)
        if (auto found = m_nodes.find(k); found != m_nodes.end()) lists = &found->second;
    return lists;
}

const std::vector<ActionListController::Steps>* ActionListController::tracksOf(int list) const {
    auto found = m_lists.find(list);
    return found == m_lists.end() || found->second.empty() ? nullptr : &found->second;
}

void ActionListController::preload(int list) const {
    const std::vector<Steps>* tracks = g_bLowConfig ? nullptr : tracksOf(list);
    if (!tracks) return;
    for (const Steps& steps : *tracks)
        for (int step : steps)
            if (step > 0) NodeManager::GetInstance()->preload(step);
}

void ActionListController::preload(const INode* node, int skill) {
    if (const Lists* own = listsOf(node->GetNodeId(), 0))
        for (int list : *own) preload(list);
    if (const auto cast = m_skills.find(skill); cast != m_skills.end()) preload(cast->second);
}

void ActionListController::deliver(const ActionDataPtr& data) {
    if (data && !std::exchange(data->delivered, true)) m_playEnd(data);
}

// --- Playing lists

void ActionListController::PlayNodeAction(INode* node, const ActionDataPtr& data, int list) {
    const std::vector<Steps>* tracks = nullptr;
    if (node && !g_bLowConfig) {
        const Lists* own = list ? nullptr : listsOf(node->GetNodeId(), data->variant);
        tracks = tracksOf(own ? (*own)[Act] : list);
    }
    if (!tracks) return deliver(data);
    ActionData copy = *data;  // `data` changes when the first track reports the result
    copy.hurtData.clear();
    bool isReported = false;  // by an earlier track
    for (const Steps& steps : *tracks) {
        // Only the first track that hits reports the real result. The others report a hit without damage.
        ActionDataPtr result = data;
        const bool hits = std::find(steps.begin(), steps.end(), ResultStep) != steps.end();
        if (hits && std::exchange(isReported, true)) {
            result = std::make_shared<ActionData>(copy);
            result->damage = result->plunder = result->serial = 0;
        }
        start({.steps = &steps, .owner = node, .data = copy, .result = result, .order = orderOf(copy, node)});
    }
}

void ActionListController::PlaySkillAction(INode* node, int skill, const ActionDataPtr& data) {
    auto list = m_skills.find(skill);
    const auto* tracks = list == m_skills.end() || !node || g_bLowConfig ? nullptr : tracksOf(list->second);
    if (!tracks) return deliver(data);
    ActionData copy;
    if (data) {
        copy = *data;
        copy.hurtData.clear();
    } else {
        copy.target = node;
        copy.at = node->drawnAt();
    }
    // All tracks share one result, which is reported only once.
    for (const Steps& steps : *tracks)
        start({.steps = &steps, .owner = node, .data = copy, .result = data, .order = orderOf(copy, node)});
}

void ActionListController::PlayFreeAction(int list, Point at, int order, const Callback<void()>& result) {
    const auto* tracks = g_bLowConfig ? nullptr : tracksOf(list);
    if (!tracks) return;
    for (const Steps& steps : *tracks)
        start({.steps = &steps, .data = {.at = at}, .call = result, .order = order});
}

void ActionListController::playOwn(INode* node, Occasion occasion, int level) {
    const Lists* own = node && !g_bLowConfig ? listsOf(node->GetNodeId(), 0) : nullptr;
    const auto* tracks = own ? tracksOf((*own)[occasion]) : nullptr;
    if (!tracks) return;
    for (const Steps& steps : *tracks)
        start({.steps = &steps,
               .owner = node,
               .data = {.target = node, .at = node->drawnAt(), .level = level},
               .order = node->drawOrder});
}

// --- Tracks

void ActionListController::start(Track track) {
    run(m_tracks.emplace_back(std::make_shared<Track>(std::move(track))));
}

void ActionListController::run(const TrackRef& running) {
    const TrackRef track = running;  // `m_tracks` may change while the steps run
    for (; track->at < track->steps->size(); ++track->at) {
        const int step = (*track->steps)[track->at];
        if (step > 0) {
            if (show(track, step)) return;
        } else if (step == ResultStep) {
            track->call();
            deliver(std::exchange(track->result, nullptr));
        } else if (step >= -LongestWait) {
            track->wait = float(-step) * 0.001f;
            return;
        } else {
            EffectPlayer::GetInstance()->Play(track->data.target, -step);
        }
    }
    std::erase(m_tracks, track);
}

void ActionListController::next(const TrackRef& track) {
    ++track->at;
    run(track);
}

void ActionListController::OnFrame(float dt) {
    const std::vector<TrackRef> tracks = m_tracks;  // a copy, since `next` changes `m_tracks`
    for (const TrackRef& track : tracks) {
        if (track->wait > 0) {
            track->wait -= dt;
            if (track->wait <= 0) next(track);
        } else if (!track->shown) {
            // The track's node was deleted together with its map.
            std::erase(m_tracks, track);
            deliver(std::exchange(track->result, nullptr));
        }
    }
}

void ActionListController::Clear() {
    // If a track's steps are running now, they stop, since the track is then at its end.
    for (const TrackRef& track : m_tracks) track->at = track->steps->size();
    m_tracks.clear();
}

// --- Nodes

bool ActionListController::show(const TrackRef& track, int id) {
    NormalMap* map = SceneManager::GetInstance()->GetCurMap();
    const Ptr<INode> node(NodeManager::GetInstance()->GetNode(id));
    if (!map || !node || !node->GetNodeInfo()) return false;
    const NodeBaseInfo& base = node->GetNodeInfo()->base;
    track->shown = node.get();
    const int layer = base.roadRows != OnTheGround && base.fullWidth == OnTop ? LayerTop : LayerAsIs;
    if (leavesSource(*node) || track->data.suicide)
        launch(track, *map, node, layer);
    else
        place(track, *map, node, layer);
    return true;
}

// Shows a node that stays where it is.
void ActionListController::place(const TrackRef& track, NormalMap& map, INode* node, int layer) {
    constexpr int belowAll = -101;
    const NodeInfo& info = *node->GetNodeInfo();
    const bool hasLevel = info.statuses.empty() || info.status(track->data.level);
    node->setPosition(track->data.at);
    node->drawOrder = info.base.roadRows == OnTheGround ? belowAll : track->order;
    node->SetPlayStopEvent(endOf(track));
    map.AddNode(node, nullptr, layer);
    node->playOnce(hasLevel ? track->data.level : 0);
}

// Shows a node that flies or walks. In a suicide attack, this can also be a node that only plays.
void ActionListController::launch(const TrackRef& track, NormalMap& map, INode* node, int layer) {
    const bool isFirst = !std::exchange(track->hasPath, true);
    if (isFirst) findWay(*track);
    track->data.at = track->to;
    // In a suicide attack, further nodes start where the first one has arrived.
    const Point from = track->data.suicide && !isFirst ? track->to : track->from;
    node->setPosition(from);

    const INode *source = track->owner, *target = track->data.target;
    const int sourceOrder = source ? source->drawOrder : track->order;
    const bool isSent = node->flightMode == FlightToTarget || node->flightMode == FlightFromWeapon ||
                        node->flightMode == FlightAhead;
    if (!isSent) {
        node->drawOrder = sourceOrder;
        node->SetPlayStopEvent(endOf(track));
        map.AddNode(node, nullptr, layer);
        node->playOnce(0);
        return;
    }
    const int targetOrder = target ? target->drawOrder : sourceOrder;
    node->drawOrder =
        isAway(track->data.direction) ? sourceOrder - 1 : std::max(sourceOrder, targetOrder) + 1;
    node->SetMoveEndEvent(endOf(track));
    map.AddNode(node, nullptr, layer);
    send(*track, node, from);
    // A node that is already at its target would never report its arrival.
    if (track->shown == node && node->GetMoveState() && !node->IsMoving() && !playsToAnEnd(node))
        OnActionEnd(track, node);
}

// Sends a node to the end of the track's path; `FlightFromWeapon` and `FlightAhead` only need a direction.
void ActionListController::send(const Track& track, INode* node, Point from) {
    const Point to = track.to;
    if (node->nodeType() == NodeType::Role) return ActionPlayer::GetInstance()->MoveTo(node, to.x, to.y);
    node->Play(0);
    int facing = track.data.direction;
    INode* source = track.owner;
    int x = 0, y = 0;  // not used: it only matters whether the source has an attack point
    if (node->flightMode == FlightFromWeapon && source && source->GetAttackPoint(x, y))
        facing = source->skillFacing >= 0 ? source->skillFacing : source->facing;
    node->facing = int8_t(facing);
    const Point aim = node->flightMode == FlightToTarget ? to : from + Facing::step(facing);
    node->MoveTo(m_speed, aim.x, aim.y);
}

// Sets the track's path, from the source's weapon or middle to the target. If the target is wide, the path
// ends at a random point up to half the target's width before or behind its middle.
void ActionListController::findWay(Track& track) {
    INode* source = track.owner;
    INode* target = track.data.target;
    if (!source) {
        track.from = track.to = track.data.at;
        return;
    }
    Point from = source->drawnAt();
    if (int x = 0, y = 0; source->GetAttackPoint(x, y))
        from = from + Point{float(x), float(y)};
    else if (!source->hidden)
        from.y += source->getContentSize().height / 2 * NodeManager::GetInstance()->scaleBase();
    Point to = track.data.at;
    if (target) to = target == source ? from : target->drawnAt();
    const Point way = to - from;
    const int width = target ? target->footprint().baseWidth : 0;
    if (width > 0 && way != Point()) {
        const float cells = (2 * random01() - 1) * float(width) / 2;
        const bool isFlat = std::abs(way.x) >= std::abs(way.y);
        const float part = isFlat ? cells * m_halfCellWidth / way.x : cells * m_halfCellHeight / way.y;
        to = to + way * part;
    }
    track.from = {std::trunc(from.x), std::trunc(from.y)};
    track.to = {std::trunc(to.x), std::trunc(to.y)};
}

// Returns the function that a node of this track calls when it has arrived, or has played to its end.
NodeEvent ActionListController::endOf(const TrackRef& track) {
    return bind(this, [this, weak = std::weak_ptr(track)](INode* node) {
        const TrackRef running = weak.lock();
        if (running && running->shown == node) return OnActionEnd(running, node);
        // The track has been cleared, so only its node is removed.
        NormalMap* map = SceneManager::GetInstance()->GetCurMap();
        return map && map->RemoveNode(node);
    });
}

bool ActionListController::OnActionEnd(const TrackRef& track, INode* node) {
    const size_t following = track->at + 1;
    const bool isRepeated =
        following < track->steps->size() && (*track->steps)[following] == (*track->steps)[track->at];
    if (isRepeated) {  // the next step has the same node: plays it once more at its present place
        track->at = following;
        if (canRepeat(*node)) {
            node->SetMoveEndEvent({});  // scripts report both events, and the second would end the next play
            node->SetPlayStopEvent(endOf(track));
            node->stop();
            node->playOnce(0);
            return true;
        }
    }
    track->shown = nullptr;
    if (NormalMap* map = SceneManager::GetInstance()->GetCurMap()) map->RemoveNode(node);
    next(track);
    return true;
}
