#include "Classes/Logic/scene/act/ActiveSpells.h"

#include <algorithm>
#include <cmath>

#include "Classes/Logic/scene/act/ActionListController.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Logic/scene/node/NodeAnimator.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Platform/device/AudioManager.h"
#include "engine/actions/Actions.h"
#include "engine/base/Random.h"

using namespace engine;

void ActiveSpell::begin(NormalMap&) { node->Play(0); }

void ActiveSpell::addCompanion(NormalMap& map, int id, int level, Point at, int layer) {
    INode* companion = NodeManager::GetInstance()->GetNode(id, level);
    if (!companion) return;
    companion->setPosition(at);
    map.AddNode(companion, nullptr, layer);
    companion->Play(0);
    companions.emplace_back(companion);
}

namespace {

// Each class begins with an enum of its indices in `p`. Intervals (`…Every`) are in seconds. Speeds of tilted
// spells are in map units a second, for a fully tilted device.

// Walks along a path that the player draws.
class Walker : public ActiveSpell {
    enum : size_t {
        Speed,
        Steams,  // 1: the spell leaves steam behind
        Steam,   // node id of the steam
        SteamsEvery,
    };

public:
    using ActiveSpell::ActiveSpell;
    void begin(NormalMap&) override {
        node->needMoveState().baseSpeed = p[Speed];
        ActionPlayer::GetInstance()->RegisterRole(node);
        ActionPlayer::GetInstance()->PlayAction(node, ActionStand, Facing::Down);
    }
    void step(NormalMap& map, float dt) override {
        if (p[Steams] != 1) return;
        m_untilSteam -= dt;
        if (m_untilSteam > 0) return;
        m_untilSteam = p[SteamsEvery];
        map.PlayOnce(int(p[Steam]), 0, node->getPosition(), LayerAbove)->setRotation(node->getRotation());
    }
    bool walks() const override { return true; }
    void sendTo(Point to, float) override { ActionPlayer::GetInstance()->AddMovePoint(node, to.x, to.y); }

private:
    float m_untilSteam = 0;
};

// The base of the spells that can fly where the player tilts the device.
class Tilted : public ActiveSpell {
public:
    // `speedX` and `speedY`: indices of the highest speeds in `p`.
    Tilted(const SpellLook& look, size_t speedX, size_t speedY)
        : ActiveSpell(look), m_fastest{p[speedX], p[speedY]} {}
    bool isTilted() const override { return true; }
    void tilt(Point tilt) override {
        m_velocity = {m_fastest.x * tilt.x, m_fastest.y * tilt.y};
        setPace(std::max(std::abs(tilt.x), std::abs(tilt.y)));
    }
    void sendTo(Point to, float seconds) override {
        if (seconds <= 0) return;
        m_velocity = (to - node->getPosition()) * (1 / seconds);
        const auto part = [](float velocity, float most) { return most ? std::abs(velocity / most) : 0; };
        setPace(std::max(part(m_velocity.x, m_fastest.x), part(m_velocity.y, m_fastest.y)));
    }

protected:
    // Called with the spell's new speed, as a part of the highest one; 0: the spell stops.
    virtual void setPace(float /*speed*/) {}
    // Moves the spell, but not off the map. True if it has moved.
    bool fly(NormalMap& map, float dt) {
        const Point from = node->getPosition(), to = from + m_velocity * dt;
        node->setPosition(std::clamp(to.x, 0.f, float(map.GetMapWidth())),
                          std::clamp(to.y, 0.f, float(map.GetMapHeight())));
        if (node->getPosition() == from) return false;
        map.PlaceNode(node);
        return true;
    }

private:
    Point m_fastest, m_velocity;  // map units a second
};

// Flies, and may leave a trail and have a companion.
class Flyer : public Tilted {
    enum : size_t {
        SpeedX,
        SpeedY,
        // 1: the animation's speed follows the spell's; the next two values are seconds per picture.
        TiltSetsPace,
        FastPicture,
        SlowPicture,
        Trail,  // node that the spell leaves behind; 0: none
        TrailEvery,
        TrailX,
        TrailY,
        Companion,  // node that flies beside the spell; 0: none
        CompanionX,
        CompanionY,
    };

public:
    explicit Flyer(const SpellLook& look) : Tilted(look, SpeedX, SpeedY) {}
    void begin(NormalMap& map) override {
        node->Play(0);
        constexpr int firstLevel = 1;
        if (p[Companion] > 0) addCompanion(map, int(p[Companion]), firstLevel, besideIt(), LayerAbove);
    }
    void step(NormalMap& map, float dt) override {
        const bool hasMoved = fly(map, dt);
        m_untilTrail -= dt;
        if (p[Trail] > 0 && m_untilTrail <= 0) {
            m_untilTrail = p[TrailEvery];
            if (hasMoved) map.PlayOnce(int(p[Trail]), 0, node->getPosition() + Point{p[TrailX], p[TrailY]});
        }
        if (!companions.empty() && companions[0]) companions[0]->setPosition(besideIt());
    }

private:
    Point besideIt() const { return node->getPosition() + Point{p[CompanionX], p[CompanionY]}; }
    void setPace(float speed) override {
        constexpr float standStill = 9999;  // seconds that one picture is shown while the spell doesn't move
        if (p[TiltSetsPace] != 1) return;
        const float fast = p[FastPicture], slow = p[SlowPicture];
        node->needPlayState().delay =
            speed == 0 ? standStill : fast + (slow - fast) * (1 - std::min(speed, 1.f));
    }

    float m_untilTrail = p[TrailEvery];
};

// Lets drops fall around it.
class Rain : public Tilted {
    enum : size_t {
        Least,  // fewest drops that fall at a time; `More`: how many more can fall
        More,
        Every,
        Height,  // height above the spell's middle at which drops appear; -1: the map's upper edge
        FromX,   // `FromX`, `ToX`, `ToY`: `Source` explains them
        ToX,
        ToY,
        Splash,      // node that is shown where a drop lands; 1: the drop itself plays once more; 0: none
        SplashList,  // action list that is played where a drop lands; 0: none
        SplashOrder,
        SpeedX,
        SpeedY,
        Drop,  // node of a drop
        DropLevel,
        From,        // a `Source`
        StaysThere,  // 1: the player can't steer the spell
        // Factors for a drop's size when it appears. While it falls, it changes to its usual size. 0: always
        // that size.
        ScaleX,
        ScaleY,
    };
    // Where drops appear, in relation to the spell's middle. Except with `StraightAbove`, they land up to
    // `ToX` and `ToY` from it.
    enum Source : int {
        OnePoint = 0,       // `FromX` aside
        Row = 1,            // up to `FromX` to both sides
        RowFromLeft = 2,    // in a row that begins `ToX` left of the middle and is `FromX` long
        RowFromRight = 3,   // as `RowFromLeft`, but `ToX` to the right
        StraightAbove = 4,  // as `Row`, but drops fall straight down
        Above = 5,          // as `Row`, but `Height` above the point where they land
        Aslant = 6,         // `FromX` beside the point where they land, from half of `Height` up to `Height`
    };

public:
    explicit Rain(const SpellLook& look) : Tilted(look, SpeedX, SpeedY) {}
    bool isTilted() const override { return p[StaysThere] != 1; }
    void begin(NormalMap& map) override {
        node->Play(0);
        rain(map);
    }
    void step(NormalMap& map, float dt) override {
        if (isTilted()) fly(map, dt);
        m_sinceLast += dt;
        if (m_sinceLast < p[Every]) return;
        m_sinceLast = 0;
        rain(map);
    }

private:
    void rain(NormalMap& map) const;
    // Returns where the next drop appears, and where it lands.
    std::pair<Point, Point> nextDrop(const NormalMap& map) const;
    static bool land(const SpellLook& look, NormalMap& map, INode* drop);

    float m_sinceLast = 0;
};

std::pair<Point, Point> Rain::nextDrop(const NormalMap& map) const {
    // Random factors for distances: `aside…` from -1 to 1, `forwards` from 0 to 1.
    const auto either = [] { return 2 * random01() - 1; };
    const float asideFrom = either(), asideX = either(), asideY = either(), forwards = random01();
    const Point at = node->getPosition();
    const float height = p[Height], fromX = p[FromX], toX = p[ToX], toY = p[ToY];
    Point from{at.x, height == -1 ? float(map.GetMapHeight()) : at.y + height};
    Point to{at.x + asideX * toX, at.y + asideY * toY};
    switch (Source(int(p[From]))) {
        case OnePoint: from.x += fromX; break;
        case Row: from.x += asideFrom * fromX; break;
        case RowFromLeft: from.x += forwards * fromX - toX; break;
        case RowFromRight: from.x += forwards * fromX + toX; break;
        case StraightAbove:
            from.x += asideFrom * fromX;
            to.x = from.x;
            break;
        case Above: from = {at.x + asideX * fromX, to.y + height}; break;
        case Aslant:
            from = {at.x + fromX + asideX * toX, at.y + height / 2 + forwards * height / 2};
            to.y = at.y + (2 * forwards - 1) * toY;
            break;
    }
    return {from, to};
}

void Rain::rain(NormalMap& map) const {
    const int count = int(p[Least] + random01() * p[More]);
    for (int i = 0; i < count; ++i) {
        const auto [from, to] = nextDrop(map);
        INode* drop = NodeManager::GetInstance()->GetNode(int(p[Drop]), int(p[DropLevel]));
        if (!drop) return;
        drop->setPosition(from);
        // Uses `look` and not `this`, since drops may land when the spell has already been deleted.
        drop->SetMoveEndEvent(
            bind(&map, [&map, &look = look](INode* landed) { return land(look, map, landed); }));
        map.AddNode(drop, nullptr, LayerAbove);
        drop->Play(0);
        const float seconds = drop->MoveTo(float(ActionPlayer::GetInstance()->GetSpeedUp()), to.x, to.y);
        if (p[ScaleX] <= 0) continue;
        const float x = drop->getScaleX(), y = drop->getScaleY();
        drop->setScale(x * p[ScaleX], y * p[ScaleY]);
        drop->run(ScaleTo::create(seconds, x, y));
    }
}

// Called when a drop has landed. Shows the drop's splash, and removes the drop, at once or after its last
// animation.
bool Rain::land(const SpellLook& look, NormalMap& map, INode* drop) {
    const SpellLook::Values& p = look.p;
    if (p[SplashList] > 0)
        ActionListController::GetInstance()->PlayFreeAction(int(p[SplashList]), drop->getPosition(),
                                                            int(p[SplashOrder]));
    if (look.soundMode == SpellLook::SoundOfDrops && look.sound > 0)
        AudioManager::Instance()->PlayEffect(uint16_t(look.sound));
    if (p[Splash] == 1) {  // the drop's own animation is played once more
        drop->SetPlayStopEvent(bind(&map, [&map](INode* over) { return map.RemoveNode(over); }));
        drop->stop();
        drop->playOnce(0);
        return true;
    }
    if (p[Splash] > 1)
        map.PlayOnce(int(p[Splash]), 0, drop->getPosition(), LayerAbove)->setRotation(drop->getRotation());
    return map.RemoveNode(drop);
}

// A spell of several figures, which fly together.
class Troop : public Tilted {
    enum : size_t {
        SpeedX,
        SpeedY,
        Count,       // number of companions
        Companion,   // node of the companions
        FirstLevel,  // node level of the first companion; the next ones have the levels after it
    };

public:
    explicit Troop(const SpellLook& look) : Tilted(look, SpeedX, SpeedY) {}
    void begin(NormalMap& map) override {
        node->Play(0);
        const size_t end = FirstLevel + size_t(std::max(p[Count], 0.f));
        for (size_t level = FirstLevel; level < std::min(end, p.size()); ++level)
            addCompanion(map, int(p[Companion]), int(p[level]), node->getPosition(), LayerByPosition);
    }
    void step(NormalMap& map, float dt) override {
        fly(map, dt);
        for (const auto& companion : companions) {
            if (!companion) continue;
            // `PlaceNode` sets the drawing order by the node's position: for this call, it is that of its
            // picture.
            const Sprite* picture = companion->GetTextureBase();
            const Point offset =
                picture ? picture->getPosition() * NodeManager::GetInstance()->scaleBase() : Point();
            companion->setPosition(node->getPosition() + offset);
            map.PlaceNode(companion);
            companion->setPosition(node->getPosition());
        }
    }
};

// The kinds of spells, as MagicList.xml numbers them.
enum Kind : int { Flies = 1, Walks = 2, Rains = 3, Stays = 4, FliesWithOthers = 5 };

}  // namespace

std::shared_ptr<ActiveSpell> ActiveSpell::make(const SpellLook& look) {
    switch (Kind(look.kind)) {
        case Flies: return std::make_shared<Flyer>(look);
        case Walks: return std::make_shared<Walker>(look);
        case Rains: return std::make_shared<Rain>(look);
        case FliesWithOthers: return std::make_shared<Troop>(look);
        case Stays: break;
    }
    return std::make_shared<ActiveSpell>(look);
}
