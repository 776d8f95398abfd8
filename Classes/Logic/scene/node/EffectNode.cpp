#include "Classes/Logic/scene/node/EffectNode.h"

#include "Classes/Logic/scene/node/NodeActions.h"
#include "Classes/Logic/scene/node/NodeAnimator.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Platform/device/AudioManager.h"
#include "engine/base/Log.h"

using namespace engine;
using Animator = QZ_SAME_NAME::ActionManager;

namespace {

constexpr int animated = 19;  // node type: its picture is a row of frames
constexpr float smallestBounce = 1;
constexpr size_t mostBounces = 200;

uint8_t byteOf(float value) { return uint8_t(std::clamp(int(value), 0, 255)); }

FiniteAction* after(float seconds, FiniteAction* action) {
    return seconds > 0 ? Sequence::create(Delay::create(seconds), action) : action;
}

}  // namespace

EffectNode::EffectNode() : m_sprite(Sprite::create()) { addChild(m_sprite); }

void EffectNode::setVisible(bool visible) {
    if (m_wait <= 0) INode::setVisible(visible);
}

// --- Playing

void EffectNode::Play(int status) {
    StopFlashing();
    if (m_wait <= 0) start(status);
}

void EffectNode::start(int id) {
    // What the steps of an earlier play have changed.
    if (m_scale == Point())
        m_scale = {getScaleX(), getScaleY()};
    else
        setScale(m_scale.x, m_scale.y);
    m_sprite->setScale(m_mirrored ? -1 : 1, 1);
    const NodeStatus* status = m_info ? m_info->status(id) : nullptr;
    m_status = status ? id : -1;
    if (!status) return;

    float unit = NodeManager::GetInstance()->inverseScale();
    m_sprite->setPosition(unit * float(m_info->base.offsetX), unit * float(m_info->base.offsetY));
    showPicture(*status);
    m_sprite->stopActions();
    unschedule(bind(this, &EffectNode::runFade));
    m_pending = 0;
    const auto* list = m_info->entry<EffectStepsEntry>(id);
    if (!list) return;
    for (const EffectStepsEntry::Step& step : list->steps) {
        runStep(step);
        if (m_wait > 0) return;  // the others come when it is over
    }
    if (m_info->blendSource > 0) m_sprite->setBlend(m_info->blendSource, m_info->blendDestination);
}

void EffectNode::showPicture(const NodeStatus& status) {
    if (m_info->Type == animated) {
        if (const NodeStatus* frames = m_info->status(0)) Animator::GetInstance()->StartPlay(this, *frames);
        return;
    }
    Texture* texture = Animator::GetInstance()->GetTexture(status);
    m_sprite->setVisible(texture);
    if (texture) m_sprite->init(texture);
}

void EffectNode::stop() {
    stopActions();
    m_sprite->stopActions();
    m_sprite->setVisible(false);
    unschedule(bind(this, &EffectNode::runFade));
    unschedule(bind(this, &EffectNode::runWait));
    m_wait = std::min(m_wait, 0.f);
}

void EffectNode::ResumeActions() {
    stopActions();
    m_sprite->stopActions();
    if (m_wait > 0) schedule(bind(this, &EffectNode::runWait));
    Play(m_status);
}

float EffectNode::MoveTo(float, float x, float y) {
    if (!m_info || m_info->statuses.size() < 2) return turnOrFace(x, y), 0;
    m_mirrored = Facing::mirrored(facing);
    facing = int8_t(Facing::drawn(facing));
    Play(facing);
    return 0;
}

void EffectNode::count(FiniteAction* action) {
    ++m_pending;
    m_sprite->run(Sequence::create(action, Call::create(bind(this, &EffectNode::end))));
}

void EffectNode::end() {
    if (--m_pending <= 0) reportPlayStop();
}

// --- The list

void EffectNode::runStep(const EffectStepsEntry::Step& step) {
    float p[13] = {};  // counted from 1, as the descriptions do; what isn't there is 0
    std::copy_n(step.parameters.begin(), std::min<size_t>(step.parameters.size(), 12), p + 1);
    const float unit = NodeManager::GetInstance()->inverseScale();
    const float pace = Animator::GetInstance()->GetDelayFactor(), seconds = p[1] * pace;
    const Point at = m_sprite->getPosition(), way = Point{p[2], p[3]} * unit;
    const Point home = Point{float(m_info->base.offsetX), float(m_info->base.offsetY)} * unit;
    auto scaled = [this](float length, float x, float y) {
        return ScaleTo::create(length, m_scale.x * x, m_scale.y * y);
    };
    auto fade = [&](float from, float low, float way, int rounds) {
        float speed = way / std::max(p[1], 0.001f);
        return Fade{from, speed == 0 ? -1 : speed, low, p[3], rounds};  // without a way it is over at once
    };
    auto down = [&](int rounds) { return fade(p[3], p[2], p[2] - p[3], rounds); };
    auto upAndDown = [&](int rounds) {
        float up = std::trunc(p[3] - p[2]), way = std::abs(up) + std::abs(p[4] - p[3]);
        return fade(p[2], p[4], up < 0 ? -way : way, rounds);
    };

    switch (step.kind) {
        case 1: return startFade(p[5] == 1 ? upAndDown(-1) : down(-1));
        case 2:
        case 3:
        case 4: m_sprite->run(Animator::GetInstance()->GetForeverEffect(step.kind, p[1], p[2], p[3])); return;
        case 50: return count(scaled(seconds, p[2], p[3]));
        case 51:
            m_sprite->setPosition(home + way);
            return count(after(p[4] * pace, MoveTo::create(seconds, home)));
        case 52: m_sprite->setScale(p[2], p[3]); return count(ScaleTo::create(seconds, 1));
        case 53: return startFade(down(int(p[4])));
        case 54: return m_sprite->setPosition(Point{p[1], p[2]} * unit + (p[3] == 0 ? Point() : at));
        case 55:
            m_sprite->run(
                RepeatForever::create(CircularAction::create(seconds, p[2] / getScaleX(), p[3], p[4] == 1)));
            return;
        case 56: return m_sprite->setColor({byteOf(p[1]), byteOf(p[2]), byteOf(p[3])});
        case 57:
        case 63: return count(after(step.kind == 63 ? p[4] * pace : 0, MoveTo::create(seconds, at + way)));
        case 58: {
            auto* grow = ScaleBy::create(seconds, p[2], p[3]);
            if (p[2] == 0 || p[3] == 0) break;  // nothing grows back from there
            return count(Repeat::create(Sequence::create(grow, grow->reverse()), int(p[4])));
        }
        case 59: return count(RotateBy::create(p[1], p[2]));
        case 60:
            if (m_wait != 0 || p[1] <= 0) return;
            m_wait = p[1];
            m_sprite->setVisible(false);
            return schedule(bind(this, &EffectNode::runWait));
        case 61:
            (p[5] == 1 ? m_sprite : static_cast<Node*>(this))
                ->run(after(p[4] * pace, scaled(seconds, p[2], p[3])));
            return;
        case 62: return ++m_pending, startFade(upAndDown(1));
        case 64: return count(after(p[2] * pace, FadeOut::create(p[1])));
        case 65: return m_sprite->setOpacity(0), count(FadeIn::create(p[1]));
        case 66: return m_sprite->setRotation(p[1]);
        case 67: {
            auto *first = scaled(seconds, p[2], p[3]), *second = scaled(p[4] * pace, p[5], p[6]);
            if (p[7] == 0) {
                run(Sequence::create(first, second));
                return;
            }
            m_sprite->setOpacityModifyRGB(true);
            m_sprite->run(RepeatForever::create(
                Sequence::create(Together::create({first, FadeOut::create(p[1])}), second)));
            return;
        }
        case 68: return count(after(p[4] * pace, RotateTo::create(seconds, p[2], p[3])));
        case 69: {
            std::vector<FiniteAction*> moves{Delay::create(p[4] * pace)};
            for (float h = p[2]; h > smallestBounce && moves.size() < mostBounces; h *= p[3]) {
                auto by = [&](float x, float y) { moves.push_back(MoveBy::create(seconds, {x, y})); };
                by(0, h);
                if (p[5] != 1) by(h, 0);
                by(0, -h);
                if (p[5] != 1) by(-h, 0);
            }
            return count(Sequence::create(moves));
        }
        case 70: {
            std::vector<FiniteAction*> moves;
            for (int i = 0; i < std::clamp(int(p[1]), 0, 3); ++i)
                moves.push_back(
                    MoveTo::create(p[2 + 3 * i] * pace, Point{p[3 + 3 * i], p[4 + 3 * i]} * unit));
            if (!moves.empty()) m_sprite->run(RepeatForever::create(Sequence::create(moves)));
            return;
        }
        case 71: m_sprite->run(after(p[2] * pace, TintTo::create(p[1], m_sprite->getColor()))); return;
        case 72: return m_sprite->setAnchor({p[1], p[2]});
        case 73: AudioManager::Instance()->PlayEffect(uint16_t(p[1])); return;
        case 74: return setRotationY(p[1]);
        case 75: return m_sprite->setOpacity(byteOf(p[1]));
        case 100: return ++m_pending, startFade(down(1));
        case 101:
            (p[3] != 0 ? m_sprite : static_cast<Node*>(this))->setScale(m_scale.x * p[1], m_scale.y * p[2]);
            return;
        default: break;
    }
    log("node %d: step of kind %d can't be played", GetNodeId(), int(step.kind));
}

// --- What changes from frame to frame

void EffectNode::startFade(const Fade& fade) {
    m_fade = fade;
    showFade();
    schedule(bind(this, &EffectNode::runFade));
}

void EffectNode::showFade() {
    if (m_info->blendSource > 0) {
        m_sprite->setBlend(m_info->blendSource, m_info->blendDestination);
        m_sprite->setOpacityModifyRGB(true);
    }
    m_sprite->setOpacity(byteOf(m_fade.alpha));
}

void EffectNode::runFade(float dt) {
    Fade& f = m_fade;
    f.alpha += f.speed * dt;
    bool over = false;
    if (f.speed < 0 && f.alpha <= f.low) {
        over = f.rounds > 0 && --f.rounds == 0;
        f.speed = -f.speed;
        f.alpha = f.low;
    } else if (f.speed > 0 && f.alpha >= f.high) {
        f.speed = -f.speed;
        f.alpha = f.high;
    }
    showFade();
    if (!over) return;
    unschedule(bind(this, &EffectNode::runFade));
    end();
}

void EffectNode::runWait(float dt) {
    m_wait -= dt;
    if (m_wait > 0) return;
    m_wait = -1;
    unschedule(bind(this, &EffectNode::runWait));
    m_sprite->setVisible(true);
    Play(m_status);
}
