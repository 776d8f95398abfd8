#include "Classes/Logic/scene/act/EffectPlayer.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "Classes/Data/Row.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/render/Carriers.h"
#include "engine/render/SpriteBatch.h"
#include "engine/scene/Director.h"

using namespace engine;

namespace {

constexpr int ShakeTag = 101;  // tag of the action that shakes the map

// Values in effect.xml are found by their order, not by their names.
enum : size_t { IdAt, TypeAt, FirstValueAt };

// Indices of an effect's values in `p`, by its type; the top of effect.xml explains them.
namespace ShakeAt {
enum : size_t { Far, Left };
}
namespace EjectAt {
enum : size_t { Height, Seconds, Leaves };
}
namespace EdgeAt {
enum : size_t {
    Rows,
    Spacing,
    Jitter,
    Size,
    SizeSpread,
    Opacity,
    OpacitySpread,
    Folder,
    Blend,
    BlendTo,
    Middle,
    Fade
};
}
namespace FillAt {
enum : size_t { Node, Width, Height };
}

float either() { return 2 * random01() - 1; }  // a random number from -1 to 1
// Returns a duration at the battle's speed.
float atPace(float seconds) { return seconds / float(ActionPlayer::GetInstance()->GetSpeedUp()); }
void fadeOut(Node& node, float seconds) {
    if (dynamic_cast<ColorCarrier*>(&node)) node.run(FadeTo::create(seconds, 0));
    for (Node* child : node.children()) fadeOut(*child, seconds);
}
NormalMap* currentMap() { return SceneManager::GetInstance()->GetCurMap(); }

// Adds pictures in a line, from `at` to the other edge of the window. `p`: the values of an `EdgeLayer`.
void addLine(SpriteBatch& batch, std::span<const float> p, Point at, Point step) {
    const Size window = Director::winSize();
    const auto jitter = std::trunc(p[EdgeAt::Jitter]);
    const auto advance = [&] { at = at + step + Point{either() * jitter, either() * jitter}; };
    const auto isInWindow = [&] { return step.x > 0 ? at.x <= window.width : at.y <= window.height; };
    for (advance(); isInWindow(); advance()) {
        Sprite* sprite = Sprite::create(batch.getTexture());
        sprite->setPosition(at);
        sprite->setScale(p[EdgeAt::Size] + either() * p[EdgeAt::SizeSpread]);
        sprite->setRotation(float(randomInt() % 360));
        sprite->setOpacity(0);
        const float opacity = p[EdgeAt::Opacity] + either() * p[EdgeAt::OpacitySpread];
        sprite->run(FadeTo::create(p[EdgeAt::Fade], uint8_t(std::clamp(opacity, 0.f, 255.f))));
        batch.addChild(sprite);
    }
}

}  // namespace

EffectPlayer* EffectPlayer::GetInstance() {
    static auto* player = new EffectPlayer;
    return player;
}

EffectPlayer::EffectPlayer() {
    auto file = Tinyxml_loader::LoadDescription("xml/act/effect.xml");
    for (Row row : Row(file)) {
        EffectInfoList effect;
        const std::vector<float> values = row.values(FirstValueAt + effect.p.size());
        if (values.size() < FirstValueAt) continue;
        const int id = int(values[IdAt]);
        effect.type = Type(int(values[TypeAt]));
        std::copy(values.begin() + FirstValueAt, values.end(), effect.p.begin());
        if (isPlayable(effect))
            m_effects[id] = effect;
        else
            log("map effect %d would never end", id);
    }
}

bool EffectPlayer::isPlayable(const EffectInfoList& effect) {
    const auto& p = effect.p;
    switch (effect.type) {
        case ShakeMap: return p[ShakeAt::Left] < 1;
        case EjectNode: return p[EjectAt::Height] >= 1;
        case EdgeLayer:  // with smaller steps, a row might not reach the other edge
            return p[EdgeAt::Spacing] >= 1 && p[EdgeAt::Jitter] < p[EdgeAt::Spacing];
        case FullScene: break;
    }
    return true;
}

void EffectPlayer::Play(INode* node, int id) {
    auto effect = m_effects.find(id);
    if (effect == m_effects.end() || !currentMap()) return;
    switch (effect->second.type) {
        case ShakeMap: return Shake(effect->second);
        case EjectNode: return Eject(effect->second, node);
        case FullScene: return PlayFullSceneNode(effect->second);
        case EdgeLayer:
            if (!m_shown[id]) m_shown[id] = ShowSceneNode(effect->second);
            break;
    }
}

// Moves the map's layers round a smaller and smaller square, until they are where they were. The map itself
// isn't moved, since the camera may move it meanwhile. The layers are enlarged a little for that time, so that
// nothing shows beyond their edges.
void EffectPlayer::Shake(const EffectInfoList& effect) {
    const NormalMap& map = *currentMap();
    const float step = atPace(0.03f), farthest = std::max(0.f, std::trunc(effect.p[ShakeAt::Far]));
    const auto shortEdge = float(std::max(1, std::min(map.GetMapWidth(), map.GetMapHeight())));
    for (Node* layer : map.GetContentNode()->children()) {
        layer->stopActions(ShakeTag);
        std::vector<FiniteAction*> moves = {MoveTo::create(0, {-farthest, -farthest}),
                                            ScaleTo::create(0, 1 + farthest / shortEdge)};
        for (float side = farthest, next = 0; side > 1; side = next) {
            next = side * effect.p[ShakeAt::Left];
            if (next <= 1) next = 0;
            for (Point to : {Point{-side, 0}, {0, 0}, {0, -side}, {-next, -next}})
                moves.push_back(MoveTo::create(step, to));
            moves.push_back(ScaleTo::create(0, 1 + next / shortEdge));
        }
        moves.push_back(MoveTo::create(0, {}));
        moves.push_back(ScaleTo::create(0, 1));
        layer->run(Sequence::create(moves))->setTag(ShakeTag);
    }
}

// Throws a unit up and lets it fall to the map's lower edge, while it turns once.
void EffectPlayer::Eject(const EffectInfoList& effect, INode* node) {
    if (!node) return;
    const int height = int(effect.p[EjectAt::Height]);
    const float rise = atPace(effect.p[EjectAt::Seconds]);  // seconds
    ActionPlayer::GetInstance()->ClearPath(node);
    ActionPlayer::GetInstance()->Stop(node);
    const Point from = node->getPosition();
    const int distance = randomInt() % height;
    const auto aside = float(randomInt() % 2 ? distance : -distance);
    // Seconds of the fall, which is twice as fast as the rise.
    const float fall = rise * (from.y + float(height)) / float(2 * height);
    std::vector<FiniteAction*> way = {
        JumpTo::create(rise, {from.x + aside, std::trunc(from.y + float(height))}, float(height), 1),
        MoveTo::create(fall, {from.x + 2 * aside, 0})};
    if (effect.p[EjectAt::Leaves] != 0)
        way.push_back(Call::create(bind(node, [node] {
            if (NormalMap* map = currentMap()) map->RemoveNode(node);
        })));
    node->run(Together::create({Sequence::create(way), RotateBy::create(rise + fall, 360)}));
    currentMap()->ResetNodeLayer(node, LayerAbove);
}

Node* EffectPlayer::ShowSceneNode(const EffectInfoList& effect) {
    const auto& p = effect.p;
    const int rows = int(p[EdgeAt::Rows]);
    const float spacing = std::trunc(p[EdgeAt::Spacing]), band = float(rows) * spacing;
    const Size window = Director::winSize();
    Node* layer = Node::create();
    auto* batch = SpriteBatch::create(formatText("animation/%d/1.png.pvr.ccz", int(p[EdgeAt::Folder])));
    if (!batch) return nullptr;
    layer->addChild(batch);
    if (p[EdgeAt::Blend] != -1) batch->setBlend(int(p[EdgeAt::Blend]), int(p[EdgeAt::BlendTo]));

    const Point right{spacing, 0}, up{0, spacing};
    for (int row = 0; row < rows; ++row) {
        const float offset = float(row) * spacing;
        addLine(*batch, p, {0, offset}, right);
        addLine(*batch, p, {0, window.height - band + offset}, right);
        addLine(*batch, p, {offset, 0}, up);
        addLine(*batch, p, {window.width - band + offset, 0}, up);
    }
    const int middleNode = int(p[EdgeAt::Middle]);
    if (INode* middle = middleNode > 0 ? NodeManager::GetInstance()->GetNode(middleNode) : nullptr) {
        middle->setPosition(window.width / 2, window.height - band);
        middle->PlayWithoutMap();
        middle->Play(0);
        layer->addChild(middle);
    }
    currentMap()->addChild(layer);
    return layer;
}

void EffectPlayer::RemoveEffect(int id) {
    auto shown = m_shown.extract(id);
    const Ptr<Node> layer(shown ? shown.mapped().get() : nullptr);
    if (!layer) return;
    const float seconds = m_effects[id].p[EdgeAt::Fade];
    fadeOut(*layer, seconds);
    layer->run(Sequence::create(Delay::create(seconds),
                                Call::create(bind(layer.get(), [](Node* over) { over->remove(); }))));
}

void EffectPlayer::Clear() {
    for (const auto& [id, layer] : std::exchange(m_shown, {}))
        if (layer) layer->remove();
}

void EffectPlayer::PlayFullSceneNode(const EffectInfoList& effect) {
    const Size window = Director::winSize();
    INode* node = NodeManager::GetInstance()->GetNode(int(effect.p[FillAt::Node]));
    const Size drawn{effect.p[FillAt::Width], effect.p[FillAt::Height]};
    if (!node || drawn.width <= 0 || drawn.height <= 0) return;
    const float fill = std::max(window.width / drawn.width, window.height / drawn.height);
    node->setPosition(window.width / 2, window.height / 2);
    node->setScale(node->getScaleX() * fill, node->getScaleY() * fill);
    node->SetPlayStopEvent(bind(node, [](INode* over) {
        over->remove();
        return true;
    }));
    currentMap()->addChild(node);
    node->PlayWithoutMap();
    node->playOnce(0);
}
