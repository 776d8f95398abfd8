// The steps that change an effect's picture, as listed in the descriptions of nodes.
#include "Classes/Logic/scene/node/EffectNode.h"
#include "Classes/Logic/scene/node/NodeActions.h"
#include "Classes/Logic/scene/node/NodeAnimator.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Platform/device/AudioManager.h"
#include "engine/base/Log.h"

using namespace engine;
using Animator = QZ_SAME_NAME::ActionManager;

namespace {

// The parameters of each kind are listed beside it, beginning with p[1]. Times are in seconds, width and
// height are factors of the picture's size, distances are in the picture's pixels, opacity is up to 255.
enum StepKind {
    FadesForEver = 1,        // time, low, high: starts high. If p[5] is 1: time, from, high, low
    GrowsForEver = 2,        // time, width, height; then again from the start
    PulsesForEver = 3,       // time, width, height; and back
    TurnsForEver = 4,        // time, degrees
    Scales = 50,             // time, width, height
    ComesHome = 51,          // time, x, y of the start from its usual position, delay
    ScalesToOne = 52,        // time, width and height at the start
    FadesOften = 53,         // time, low, high, rounds
    IsPlaced = 54,           // x, y; p[3] not 0: from its position
    Circles = 55,            // time, radius, start angle, 1: counter-clockwise
    HasColour = 56,          // red, green, blue
    Moves = 57,              // time, x, y
    Pulses = 58,             // time, width, height, rounds
    Turns = 59,              // time, degrees
    Waits = 60,              // time; the rest of the list is played after it
    ScalesAside = 61,        // time, width, height, delay, 1: only the picture. The play may end before it
    FadesThereAndBack = 62,  // time, from, high, low
    MovesLater = 63,         // time, x, y, delay
    FadesOut = 64,           // time, delay
    FadesIn = 65,            // time
    HasAngle = 66,           // degrees
    ScalesTwice = 67,        // both times: time, width, height; 1: for ever, fading out the first time
    TurnsTo = 68,            // time, degrees for the x axis, for the y axis, delay
    Hops = 69,               // time of each move, height, factor for the next hop, delay, 1: on one spot
    Wanders = 70,            // number of points, up to 3; for each: time, x, y
    Tints = 71,              // time, delay; to its present colour
    HasAnchor = 72,          // x, y
    Sounds = 73,             // id of the sound
    IsTurnedAway = 74,       // degrees around its vertical axis
    HasOpacity = 75,         // opacity
    FadesOnce = 100,         // time, low, high: starts high
    HasScale = 101,          // width, height, not 0: only the picture
};

FiniteAction* after(float seconds, FiniteAction* action) {
    return seconds > 0 ? Sequence::create(Delay::create(seconds), action) : action;
}

uint8_t byteOf(float value) { return uint8_t(std::clamp(int(value), 0, 255)); }

// Returns moves up and down, each hop lower than the last, until they are too small to see. Unless `stays` is
// set, they also go to the side and back.
std::vector<FiniteAction*> hops(float height, float weaker, float seconds, bool stays) {
    constexpr float smallest = 1;
    constexpr size_t most = 200;
    std::vector<FiniteAction*> moves;
    const auto by = [&](float x, float y) { moves.push_back(MoveBy::create(seconds, {x, y})); };
    for (float h = height; h > smallest && moves.size() + 1 < most; h *= weaker) {
        by(0, h);
        if (!stays) by(h, 0);
        by(0, -h);
        if (!stays) by(-h, 0);
    }
    return moves;
}

}  // namespace

// A step with its parameters, counted from 1 as in the descriptions; missing ones are 0.
struct EffectNode::Step {
    explicit Step(const EffectStepsEntry::Step& row) : kind(row.kind) {
        std::copy_n(row.parameters.begin(), std::min<size_t>(row.parameters.size(), 12), p + 1);
    }
    float seconds(int at) const { return p[at] * Animator::GetInstance()->GetDelayFactor(); }
    Point way(int at) const { return Point{p[at], p[at + 1]} * NodeManager::GetInstance()->inverseScale(); }

    int kind;
    float p[13] = {};
};

void EffectNode::runStep(const EffectStepsEntry::Step& row) {
    const Step step(row);
    if (fades(step) || scales(step) || turns(step) || moves(step) || changes(step)) return;
    log("node %d: step of kind %d can't be played", GetNodeId(), step.kind);
}

bool EffectNode::fades(const Step& step) {
    const float* p = step.p;
    const auto fade = [&](float from, float low, float way, int rounds) {
        const float speed = way / std::max(p[1], 0.001f);
        startFade({from, speed == 0 ? -1 : speed, low, p[3], rounds});  // without a change it ends at once
        return true;
    };
    const auto down = [&](int rounds) { return fade(p[3], p[2], p[2] - p[3], rounds); };
    const auto thereAndBack = [&](int rounds) {
        const float up = std::trunc(p[3] - p[2]), way = std::abs(up) + std::abs(p[4] - p[3]);
        return fade(p[2], p[4], up < 0 ? -way : way, rounds);
    };
    switch (step.kind) {
        case FadesForEver: return p[5] == 1 ? thereAndBack(-1) : down(-1);
        case FadesOften: return down(int(p[4]));
        case FadesThereAndBack: return ++m_pending, thereAndBack(1);
        case FadesOnce: return ++m_pending, down(1);
        case FadesOut: return runAction(after(step.seconds(2), FadeOut::create(p[1]))), true;
        case FadesIn: return m_sprite->setOpacity(0), runAction(FadeIn::create(p[1])), true;
        default: return false;
    }
}

FiniteAction* EffectNode::scaleTo(float seconds, float x, float y) const {
    return ScaleTo::create(seconds, m_scale.x * x, m_scale.y * y);
}

bool EffectNode::scales(const Step& step) {
    const float *p = step.p, seconds = step.seconds(1);
    switch (step.kind) {
        case GrowsForEver:
        case PulsesForEver:
            return m_sprite->run(Animator::GetInstance()->GetForeverEffect(step.kind, p[1], p[2], p[3])),
                   true;
        case Scales: return runAction(scaleTo(seconds, p[2], p[3])), true;
        case ScalesToOne: return m_sprite->setScale(p[2], p[3]), runAction(ScaleTo::create(seconds, 1)), true;
        case Pulses: {
            if (p[2] == 0 || p[3] == 0) return false;  // a size of 0 can't be scaled back
            auto* grow = ScaleBy::create(seconds, p[2], p[3]);
            return runAction(Repeat::create(Sequence::create(grow, grow->reverse()), int(p[4]))), true;
        }
        case ScalesAside:
            (p[5] == 1 ? m_sprite : static_cast<Node*>(this))
                ->run(after(step.seconds(4), scaleTo(seconds, p[2], p[3])));
            return true;
        case ScalesTwice: {
            auto *first = scaleTo(seconds, p[2], p[3]), *second = scaleTo(step.seconds(4), p[5], p[6]);
            if (p[7] == 0) return run(Sequence::create(first, second)), true;
            m_sprite->setOpacityModifyRGB(true);
            m_sprite->run(RepeatForever::create(
                Sequence::create(Together::create({first, FadeOut::create(p[1])}), second)));
            return true;
        }
        case HasScale:
            (p[3] != 0 ? m_sprite : static_cast<Node*>(this))->setScale(m_scale.x * p[1], m_scale.y * p[2]);
            return true;
        default: return false;
    }
}

bool EffectNode::turns(const Step& step) {
    const float* p = step.p;
    switch (step.kind) {
        case TurnsForEver:
            return m_sprite->run(Animator::GetInstance()->GetForeverEffect(step.kind, p[1], p[2], p[3])),
                   true;
        case Turns: return runAction(RotateBy::create(p[1], p[2])), true;
        case TurnsTo:
            return runAction(after(step.seconds(4), RotateTo::create(step.seconds(1), p[2], p[3]))), true;
        case HasAngle: return m_sprite->setRotation(p[1]), true;
        case IsTurnedAway: return setRotationY(p[1]), true;
        default: return false;
    }
}

bool EffectNode::moves(const Step& step) {
    const float *p = step.p, seconds = step.seconds(1);
    const Point at = m_sprite->getPosition();
    switch (step.kind) {
        case ComesHome: {
            const Point home = Point{float(m_info->base.offsetX), float(m_info->base.offsetY)} *
                               NodeManager::GetInstance()->inverseScale();
            m_sprite->setPosition(home + step.way(2));
            return runAction(after(step.seconds(4), MoveTo::create(seconds, home))), true;
        }
        case IsPlaced: return m_sprite->setPosition(step.way(1) + (p[3] == 0 ? Point() : at)), true;
        case Circles:
            m_sprite->run(
                RepeatForever::create(CircularAction::create(seconds, p[2] / getScaleX(), p[3], p[4] == 1)));
            return true;
        case Moves: return runAction(MoveTo::create(seconds, at + step.way(2))), true;
        case MovesLater:
            return runAction(after(step.seconds(4), MoveTo::create(seconds, at + step.way(2)))), true;
        case Hops: {
            std::vector<FiniteAction*> all = hops(p[2], p[3], seconds, p[5] == 1);
            all.insert(all.begin(), Delay::create(step.seconds(4)));
            return runAction(Sequence::create(all)), true;
        }
        case Wanders: {
            std::vector<FiniteAction*> ways;
            for (int i = 0; i < std::clamp(int(p[1]), 0, 3); ++i)
                ways.push_back(MoveTo::create(step.seconds(2 + 3 * i), step.way(3 + 3 * i)));
            if (!ways.empty()) m_sprite->run(RepeatForever::create(Sequence::create(ways)));
            return true;
        }
        default: return false;
    }
}

bool EffectNode::changes(const Step& step) {
    const float* p = step.p;
    switch (step.kind) {
        case HasColour: return m_sprite->setColor({byteOf(p[1]), byteOf(p[2]), byteOf(p[3])}), true;
        case Tints:
            return m_sprite->run(after(step.seconds(2), TintTo::create(p[1], m_sprite->getColor()))), true;
        case HasOpacity: return m_sprite->setOpacity(byteOf(p[1])), true;
        case HasAnchor: return m_sprite->setAnchor({p[1], p[2]}), true;
        case Sounds: return AudioManager::Instance()->PlayEffect(uint16_t(p[1])), true;
        case Waits:
            if (m_wait != 0 || p[1] <= 0) return true;
            m_wait = p[1];
            m_sprite->setVisible(false);
            return schedule(bind(this, &EffectNode::runWait)), true;
        default: return false;
    }
}
