// The steps that change an effect's picture, as listed in the descriptions of nodes.
#include <array>

#include "Classes/Logic/scene/node/ByteOf.h"
#include "Classes/Logic/scene/node/EffectNode.h"
#include "Classes/Logic/scene/node/NodeActions.h"
#include "Classes/Logic/scene/node/NodeAnimator.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Platform/device/AudioManager.h"
#include "engine/base/Log.h"

using namespace engine;
using Animator = QZ_SAME_NAME::ActionManager;

namespace {

// The parameters of each kind are listed beside it. Times are in seconds, width and height are factors of the
// picture's size, distances are in map units (except the height of hops, which is in the picture's pixels),
// opacity is up to 255. The functions below play some kinds each; `runStep` logs steps that none of them can
// play.
enum StepKind {
    FadesForEver = 1,  // time, low, high: starts high. If the fifth value is 1: time, from, high, low
    GrowsForEver = Animator::GrowsForEver,    // time, width, height; then again from the start
    PulsesForEver = Animator::PulsesForEver,  // time, width, height; and back
    TurnsForEver = Animator::TurnsForEver,    // time, degrees
    Scales = 50,                              // time, width, height
    ComesHome = 51,                           // time, x, y of the start from its usual position, delay
    ScalesToOne = 52,                         // time, width and height at the start
    FadesOften = 53,                          // time, low, high, rounds
    IsPlaced = 54,                            // x, y; not 0: counted from its position
    Circles = 55,                             // time, radius, start angle, 1: counter-clockwise
    HasColour = 56,                           // red, green, blue
    Moves = 57,                               // time, x, y
    Pulses = 58,                              // time, width, height, rounds
    Turns = 59,                               // time, degrees
    Waits = 60,                               // time; then the whole list begins anew, without waits
    ScalesAside = 61,        // time, width, height, delay, 1: only the picture. The play may end before it
    FadesThereAndBack = 62,  // time, from, high, low
    MovesLater = 63,         // time, x, y, delay
    FadesOut = 64,           // time, delay
    FadesIn = 65,            // time
    HasAngle = 66,           // degrees
    ScalesTwice = 67,   // time, width, height; the same again; not 0: for ever, and the first half also fades
    TurnsTo = 68,       // time, degrees for the x axis, for the y axis, delay
    Hops = 69,          // time of each move, height, factor for the next hop, delay, 1: on one spot
    Wanders = 70,       // number of points, up to 3; for each: time, x, y
    Tints = 71,         // time, delay; to its present colour
    HasAnchor = 72,     // x, y
    Sounds = 73,        // id of the sound
    IsTurnedAway = 74,  // degrees around its vertical axis
    HasOpacity = 75,    // opacity
    FadesOnce = 100,    // time, low, high: starts high
    HasScale = 101,     // width, height, not 0: only the picture
};

// Returns an action that begins after a delay.
FiniteAction* after(float seconds, FiniteAction* action) {
    return seconds > 0 ? Sequence::create(Delay::create(seconds), action) : action;
}

// Most times follow the battle's speed.
float paced(float seconds) { return seconds * Animator::GetInstance()->GetDelayFactor(); }

// Converts a distance on the map to one in the picture.
Point distance(float x, float y) { return Point{x, y} * NodeManager::GetInstance()->inverseScale(); }

// Returns moves up and down, each hop lower than the last, until they are too small to see. Unless `stays` is
// set, they also go to the side and back.
std::vector<FiniteAction*> hops(float height, float weaker, float seconds, bool stays) {
    constexpr float smallest = 1;
    constexpr size_t most = 200;  // most moves, since some descriptions have hops that don't become lower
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

// A step with its parameters; missing ones are 0.
struct EffectNode::Step {
    explicit Step(const EffectStepsEntry::Step& row) : kind(row.kind) {
        std::copy_n(row.parameters.begin(), std::min(row.parameters.size(), all.size()), all.begin());
    }
    // Returns the first `Count` parameters, which the caller names: auto [time, width, height] = first<3>().
    template <size_t Count>
    std::array<float, Count> first() const {
        std::array<float, Count> some;
        std::copy_n(all.begin(), Count, some.begin());
        return some;
    }

    int kind;
    std::array<float, EffectStepsEntry::MostParameters> all{};
};

void EffectNode::runStep(const EffectStepsEntry::Step& row) {
    const Step step(row);
    if (fades(step) || scales(step) || turns(step) || moves(step) || changes(step)) return;
    log("node %d: step of kind %d can't be played", GetNodeId(), step.kind);
}

bool EffectNode::fades(const Step& step) {
    constexpr int forEver = -1;
    const auto speedOf = [](float way, float time) {
        const float speed = way / std::max(time, 0.001f);
        return speed == 0 ? -1 : speed;  // without a change it ends at once
    };
    const auto down = [&](int rounds) {
        const auto [time, low, high] = step.first<3>();
        startFade(
            {.alpha = high, .speed = speedOf(low - high, time), .low = low, .high = high, .rounds = rounds});
    };
    const auto thereAndBack = [&](int rounds) {
        const auto [time, from, high, low] = step.first<4>();
        // The opacity goes to `high` and then to `low`, both with the same speed. If `high` is below `from`,
        // it first falls.
        const float up = std::trunc(high - from), way = std::abs(up) + std::abs(low - high);
        startFade({.alpha = from,
                   .speed = speedOf(up < 0 ? -way : way, time),
                   .low = low,
                   .high = high,
                   .rounds = rounds});
    };
    switch (step.kind) {
        case FadesForEver: {
            const auto [time, from, high, low, comesBack] = step.first<5>();
            if (comesBack == 1)
                thereAndBack(forEver);
            else
                down(forEver);
            return true;
        }
        case FadesOften: {
            const auto [time, low, high, rounds] = step.first<4>();
            down(int(rounds));
            return true;
        }
        case FadesThereAndBack:
            ++m_pending;
            thereAndBack(1);
            return true;
        case FadesOnce:
            ++m_pending;
            down(1);
            return true;
        case FadesOut: {
            const auto [time, delay] = step.first<2>();
            runAction(after(paced(delay), FadeOut::create(time)));
            return true;
        }
        case FadesIn: {
            const auto [time] = step.first<1>();
            m_sprite->setOpacity(0);
            runAction(FadeIn::create(time));
            return true;
        }
        default: return false;
    }
}

FiniteAction* EffectNode::scaleTo(float seconds, float x, float y) const {
    return ScaleTo::create(seconds, m_scale.x * x, m_scale.y * y);
}

bool EffectNode::scales(const Step& step) {
    switch (step.kind) {
        case GrowsForEver:
        case PulsesForEver: {
            const auto [time, width, height] = step.first<3>();
            m_sprite->run(Animator::GetInstance()->GetForeverEffect(step.kind, time, width, height));
            return true;
        }
        case Scales: {
            const auto [time, width, height] = step.first<3>();
            runAction(scaleTo(paced(time), width, height));
            return true;
        }
        case ScalesToOne: {
            const auto [time, width, height] = step.first<3>();
            m_sprite->setScale(width, height);
            runAction(ScaleTo::create(paced(time), 1));
            return true;
        }
        case Pulses: {
            const auto [time, width, height, rounds] = step.first<4>();
            if (width == 0 || height == 0) return false;  // a size of 0 can't be scaled back
            auto* grow = ScaleBy::create(paced(time), width, height);
            runAction(Repeat::create(Sequence::create(grow, grow->reverse()), int(rounds)));
            return true;
        }
        case ScalesAside: {
            const auto [time, width, height, delay, onlyPicture] = step.first<5>();
            Node* scaled = onlyPicture == 1 ? m_sprite : static_cast<Node*>(this);
            scaled->run(after(paced(delay), scaleTo(paced(time), width, height)));
            return true;
        }
        case ScalesTwice: {
            const auto [time, width, height, time2, width2, height2, forEver] = step.first<7>();
            auto *first = scaleTo(paced(time), width, height),
                 *second = scaleTo(paced(time2), width2, height2);
            if (forEver == 0) {  // once: scales the node. For ever: scales only its picture
                run(Sequence::create(first, second));
                return true;
            }
            m_sprite->setOpacityModifyRGB(true);
            m_sprite->run(RepeatForever::create(
                Sequence::create(Together::create({first, FadeOut::create(time)}), second)));
            return true;
        }
        case HasScale: {
            const auto [width, height, onlyPicture] = step.first<3>();
            Node* scaled = onlyPicture != 0 ? m_sprite : static_cast<Node*>(this);
            scaled->setScale(m_scale.x * width, m_scale.y * height);
            return true;
        }
        default: return false;
    }
}

bool EffectNode::turns(const Step& step) {
    switch (step.kind) {
        case TurnsForEver: {
            const auto [time, degrees] = step.first<2>();
            m_sprite->run(Animator::GetInstance()->GetForeverEffect(step.kind, time, degrees, 0));
            return true;
        }
        case Turns: {
            const auto [time, degrees] = step.first<2>();
            runAction(RotateBy::create(time, degrees));
            return true;
        }
        case TurnsTo: {
            const auto [time, degreesX, degreesY, delay] = step.first<4>();
            runAction(after(paced(delay), RotateTo::create(paced(time), degreesX, degreesY)));
            return true;
        }
        case HasAngle: {
            const auto [degrees] = step.first<1>();
            m_sprite->setRotation(degrees);
            return true;
        }
        case IsTurnedAway: {
            const auto [degrees] = step.first<1>();
            setRotationY(degrees);
            return true;
        }
        default: return false;
    }
}

bool EffectNode::moves(const Step& step) {
    const Point at = m_sprite->getPosition();
    switch (step.kind) {
        case ComesHome: {
            const auto [time, x, y, delay] = step.first<4>();
            const Point home = distance(m_info->base.offsetX, m_info->base.offsetY);
            m_sprite->setPosition(home + distance(x, y));
            runAction(after(paced(delay), MoveTo::create(paced(time), home)));
            return true;
        }
        case IsPlaced: {
            const auto [x, y, fromHere] = step.first<3>();
            m_sprite->setPosition(distance(x, y) + (fromHere == 0 ? Point() : at));
            return true;
        }
        case Circles: {
            const auto [time, radius, startAngle, counterClockwise] = step.first<4>();
            m_sprite->run(RepeatForever::create(CircularAction::create(paced(time), radius / getScaleX(),
                                                                       startAngle, counterClockwise == 1)));
            return true;
        }
        case Moves: {
            const auto [time, x, y] = step.first<3>();
            runAction(MoveTo::create(paced(time), at + distance(x, y)));
            return true;
        }
        case MovesLater: {
            const auto [time, x, y, delay] = step.first<4>();
            runAction(after(paced(delay), MoveTo::create(paced(time), at + distance(x, y))));
            return true;
        }
        case Hops: {
            const auto [time, height, weaker, delay, onOneSpot] = step.first<5>();
            std::vector<FiniteAction*> all = hops(height, weaker, paced(time), onOneSpot == 1);
            all.insert(all.begin(), Delay::create(paced(delay)));
            runAction(Sequence::create(all));
            return true;
        }
        case Wanders: {
            const auto [count, time, x, y, time2, x2, y2, time3, x3, y3] = step.first<10>();
            std::vector<FiniteAction*> ways = {MoveTo::create(paced(time), distance(x, y)),
                                               MoveTo::create(paced(time2), distance(x2, y2)),
                                               MoveTo::create(paced(time3), distance(x3, y3))};
            ways.resize(size_t(std::clamp(int(count), 0, 3)));
            if (!ways.empty()) m_sprite->run(RepeatForever::create(Sequence::create(ways)));
            return true;
        }
        default: return false;
    }
}

bool EffectNode::changes(const Step& step) {
    switch (step.kind) {
        case HasColour: {
            const auto [red, green, blue] = step.first<3>();
            m_sprite->setColor({byteOf(red), byteOf(green), byteOf(blue)});
            return true;
        }
        case Tints: {
            const auto [time, delay] = step.first<2>();
            m_sprite->run(after(paced(delay), TintTo::create(time, m_sprite->getColor())));
            return true;
        }
        case HasOpacity: {
            const auto [opacity] = step.first<1>();
            m_sprite->setOpacity(byteOf(opacity));
            return true;
        }
        case HasAnchor: {
            const auto [x, y] = step.first<2>();
            m_sprite->setAnchor({x, y});
            return true;
        }
        case Sounds: {
            const auto [sound] = step.first<1>();
            AudioManager::Instance()->PlayEffect(uint16_t(sound));
            return true;
        }
        case Waits: {
            const auto [time] = step.first<1>();
            if (m_wait != 0 || time <= 0) return true;
            m_wait = time;
            m_sprite->setVisible(false);
            schedule(bind(this, &EffectNode::runWait));
            return true;
        }
        default: return false;
    }
}
