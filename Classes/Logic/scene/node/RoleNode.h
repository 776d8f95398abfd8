// Nodes of one sprite: pictures, and units that stand, walk, jump and act.
#pragma once

#include "Classes/Logic/scene/node/NodeAnimator.h"

// A building or a piece of scenery; without a description it shows nothing.
class StaticNode : public INode {
public:
    StaticNode();
    void Play(int status) override;
    void Play(int status, float) override { Play(status); }
    void Play(int status, float, bool) override { Play(status); }
    engine::Size getContentSize() const override { return m_sprite->getContentSize(); }
    engine::Sprite* GetTextureBase() override { return m_sprite; }

private:
    engine::Sprite* m_sprite;
};

// Statuses are action x 10 + drawn direction; 10 stands, 20 walks.
class RoleNode : public INode {
public:
    RoleNode();

    // The sprite's, so that mirroring leaves what hangs on the node alone.
    void setScaleX(float scale) override { m_sprite->setScaleX(scale); }
    void setScaleY(float scale) override { m_sprite->setScaleY(scale); }
    engine::Size getContentSize() const override { return m_size; }

    void Play(int status) override { Play(status, 0, true, 0); }
    void Play(int status, float) override { Play(status, 0, true, 0); }
    void Play(int status, float duration, bool loop) override { Play(status, duration, loop, 0); }
    void Play(int status, float duration, bool loop, float shortening) override;
    void stop() override;

    float MoveTo(float speedFactor, float x, float y) override;
    float JumpTo(float speedFactor, float x, float y, float height, int status) override;
    bool IsMoving() const override { return m_moving; }
    void MoveEndCallback() override;
    void LastFrameCallback() override { m_status = -2; }
    void PlayEndCallback() override;

    engine::Point GetTipPoint() override { return {0, m_size.height}; }
    engine::Sprite* GetTextureBase() override { return m_sprite; }
    bool GetAttackPoint(int& x, int& y) override;
    // The standing status of the present facing.
    int standing() const { return 10 + Facing::drawn(facing); }

protected:
    engine::Sprite* m_sprite;

private:
    void start(int status, float duration, bool loop, float shortening);

    engine::Size m_size;
    bool m_moving = false;
    int m_requested = -1;
};

// Turns its whole picture towards where it goes.
class MovableNode : public RoleNode {
public:
    using RoleNode::Play;
    void setScaleX(float) override {}
    void Play(int, float duration, bool loop, float shortening) override {
        RoleNode::Play(0, duration, loop, shortening);
    }
    float MoveTo(float speedFactor, float x, float y) override;
};

// Turns towards a target and stays.
class DirectionNode : public QZ_SAME_NAME::ActionNode {
public:
    DirectionNode() { flightMode = FlightToTarget; }
    using QZ_SAME_NAME::ActionNode::Play;
    void Play(int status) override { Play(status, 0, false); }
    float MoveTo(float, float x, float y) override;
    // One event serves for both.
    void SetMoveEndEvent(const NodeEvent& event) override { SetPlayStopEvent(event); }
};
