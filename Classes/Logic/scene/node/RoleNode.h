// Nodes with one sprite: pictures, and units that stand, walk, jump and act.
#pragma once

#include "Classes/Logic/scene/node/NodeAnimator.h"

// A still picture, such as a building or scenery. Without a description it shows nothing.
class StaticNode : public INode {
public:
    StaticNode();
    void Play(int status) override;
    void Play(int status, float) override { Play(status); }
    void Play(int status, float, bool) override { Play(status); }
    engine::Size getContentSize() const override { return m_sprite->getContentSize(); }
    engine::Sprite* GetTextureBase() override { return m_sprite; }

private:
    engine::Sprite* m_sprite;  // a child
};

// A unit. `ActionType` in UnitMoves.h explains its statuses.
class RoleNode : public INode {
public:
    RoleNode();

    // Scales only the sprite, so that mirroring doesn't change the node's children.
    void setScaleX(float scale) override { m_sprite->setScaleX(scale); }
    void setScaleY(float scale) override { m_sprite->setScaleY(scale); }
    engine::Size getContentSize() const override { return m_size; }

    void Play(int status) override { Play(status, OwnDuration, Looping, NoShortening); }
    void Play(int status, float) override { Play(status); }
    void Play(int status, float duration, bool loop) override { Play(status, duration, loop, NoShortening); }
    void Play(int status, float duration, bool loop, float shortening) override;
    void stop() override;

    float MoveTo(float speedFactor, float x, float y) override;
    float JumpTo(float speedFactor, float x, float y, float height, int status) override;
    bool IsMoving() const override { return m_moving; }
    void MoveEndCallback() override;
    void LastFrameCallback() override;
    void PlayEndCallback() override;

    engine::Point GetTipPoint() override { return {0, m_size.height}; }
    engine::Sprite* GetTextureBase() override { return m_sprite; }
    bool GetAttackPoint(int& x, int& y) override;

private:
    static constexpr float OwnDuration = 0, NoShortening = 0;
    static constexpr bool Looping = true;

    // Plays a status from its beginning. If the status is missing, the unit stops and stands.
    void start(int status, float duration, bool loop, float shortening);
    int standing() const;  // the status for standing in the present direction

    engine::Sprite* m_sprite;  // a child
    engine::Size m_size;       // size of the current status's pictures
    bool m_moving = false;
    int m_requested = -1;  // the last status passed to `Play`; meanwhile `m_status` can be `ActionOnce`
};

// A unit whose whole picture is turned in the direction in which it goes. It has only status 0.
class MovableNode : public RoleNode {
public:
    using RoleNode::Play;
    void setScaleX(float) override {}  // does nothing, since this unit is never mirrored
    void Play(int, float duration, bool loop, float shortening) override {
        RoleNode::Play(0, duration, loop, shortening);
    }
    float MoveTo(float speedFactor, float x, float y) override;
};

// A node that turns towards a target but doesn't move.
class DirectionNode : public QZ_SAME_NAME::ActionNode {
public:
    DirectionNode() { flightMode = FlightToTarget; }
    using QZ_SAME_NAME::ActionNode::Play;
    void Play(int status) override { playOnce(status); }
    float MoveTo(float speedFactor, float x, float y) override;
    // The end of the move and the end of the play are the same event.
    void SetMoveEndEvent(const NodeEvent& event) override { SetPlayStopEvent(event); }
};
