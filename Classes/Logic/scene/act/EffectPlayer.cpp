#include "Classes/Logic/scene/act/EffectPlayer.h"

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

constexpr int BatchTag = 100, ShakeTag = 101;

// Indices of an effect's values in `p`, by its type; the top of effect.xml explains them.
namespace ShakeAt {
enum : size_t { Far, Left };
}
namespace EjectAt {
enum : size_t { Height, Seconds, Leaves };
}
namespace EdgeAt {
enum : size_t { Rows, Spacing, Jitter, Size, SizeSpread, Opacity, OpacitySpread, Folder, Blend, BlendTo };
enum : size_t { Middle = 10, Fade };
}  // namespace EdgeAt
namespace FillAt {
enum : size_t { Node, Width, Height };
}

float either() { return 2 * random01() - 1; }
float pace() { return 1 / float(ActionPlayer::GetInstance()->GetSpeedUp()); }
void fadeOut(Node& node, float seconds) {
    if (dynamic_cast<ColorCarrier*>(&node)) node.run(FadeTo::create(seconds, 0));
    for (Node* child : node.children()) fadeOut(*child, seconds);
}
NormalMap* currentMap() { return SceneManager::GetInstance()->GetCurMap(); }

}  // namespace

EffectPlayer* EffectPlayer::GetInstance() {
    static auto* player = new EffectPlayer;
    return player;
}

EffectPlayer::EffectPlayer() {
    auto file = Tinyxml_loader::LoadDescription("xml/act/effect.xml");
    for (Row row : Row(file)) {
        const std::vector<float> values = row.values(2 + std::tuple_size_v<decltype(EffectInfoList::p)>);
        if (values.size() < 2) continue;
        EffectInfoList effect{.type = Type(int(values[1]))};
        std::copy(values.begin() + 2, values.end(), effect.p.begin());
        if (isPlayable(effect))
            m_effects[int(values[0])] = effect;
        else
            log("map effect %d would never end", int(values[0]));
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
    }
}

// Moves the map's layers round a smaller and smaller square. The map itself isn't moved, since the camera may
// move it meanwhile. The layers are enlarged a little for that time, so that nothing shows beyond their
// edges.
void EffectPlayer::Shake(const EffectInfoList& effect) {
    const NormalMap& map = *currentMap();
    const float step = 0.03f * pace(), farthest = std::max(0.f, std::trunc(effect.p[ShakeAt::Far]));
    const auto side = float(std::max(1, std::min(map.GetMapWidth(), map.GetMapHeight())));
    for (Node* layer : map.GetContentNode()->children()) {
        layer->stopActions(ShakeTag);
        std::vector<FiniteAction*> moves = {MoveTo::create(0, {-farthest, -farthest}),
                                            ScaleTo::create(0, 1 + farthest / side)};
        for (float a = farthest; a > 1; a *= effect.p[ShakeAt::Left])
            for (Point by : {Point{0, a}, {a, 0}, {0, -a}, {-a, 0}})
                moves.push_back(MoveBy::create(step, by));
        moves.push_back(MoveTo::create(0, {}));
        moves.push_back(ScaleTo::create(0, 1));
        layer->run(Sequence::create(moves))->setTag(ShakeTag);
    }
}

// Throws a unit up and lets it fall to the map's lower edge, while it turns once.
void EffectPlayer::Eject(const EffectInfoList& effect, INode* node) {
    const int height = int(effect.p[EjectAt::Height]);
    if (!node || height < 1) return;
    const float rise = effect.p[EjectAt::Seconds] * pace();
    ActionPlayer::GetInstance()->ClearPath(node);
    ActionPlayer::GetInstance()->Stop(node);
    const Point from = node->getPosition();
    const auto aside = float(randomInt() % height * (randomInt() % 2 ? 1 : -1));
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
    const int rows = int(p[EdgeAt::Rows]), spacing = int(p[EdgeAt::Spacing]), jitter = int(p[EdgeAt::Jitter]);
    const Size window = Director::winSize();
    Node* layer = Node::create();
    auto* batch = SpriteBatch::create(formatText("animation/%d/1.png.pvr.ccz", int(p[EdgeAt::Folder])));
    if (!batch) return nullptr;  // its picture is missing
    layer->addChild(batch, 0, BatchTag);
    if (p[EdgeAt::Blend] != -1) batch->setBlend(int(p[EdgeAt::Blend]), int(p[EdgeAt::BlendTo]));

    const auto line = [&](Point at, Point step) {
        for (;;) {
            at = at + step + Point{either() * float(jitter), either() * float(jitter)};
            if (step.x > 0 ? at.x > window.width : at.y > window.height) return;
            Sprite* sprite = Sprite::create(batch->getTexture());
            sprite->setPosition(at);
            sprite->setScale(p[EdgeAt::Size] + either() * p[EdgeAt::SizeSpread]);
            sprite->setRotation(float(randomInt() % 360));
            sprite->setOpacity(0);
            const float opacity = p[EdgeAt::Opacity] + either() * p[EdgeAt::OpacitySpread];
            sprite->run(FadeTo::create(p[EdgeAt::Fade], uint8_t(std::clamp(opacity, 0.f, 255.f))));
            batch->addChild(sprite);
        }
    };
    const auto band = float(rows * spacing), gap = float(spacing);
    for (int row = 0; row < rows && spacing > 0; ++row) {
        const float offset = float(row) * gap;
        line({0, offset}, {gap, 0});
        line({0, window.height - band + offset}, {gap, 0});
        line({offset, 0}, {0, gap});
        line({window.width - band + offset, 0}, {0, gap});
    }
    if (INode* middle =
            p[EdgeAt::Middle] > 0 ? NodeManager::GetInstance()->GetNode(int(p[EdgeAt::Middle])) : nullptr) {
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
