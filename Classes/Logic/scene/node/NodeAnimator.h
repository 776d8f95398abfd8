// Plays the animations of nodes. `UpdateNodeFrame` has to be called for each node in each frame. Maps do this
// for the nodes above their ground. A node elsewhere can do it itself: see INode::PlayWithoutMap.
#pragma once

#include "Classes/Logic/Object/INode.h"
#include "Classes/Logic/scene/node/NodeInfo.h"

// The state of a node's running animation.
struct NodePlayState {
    enum Kind { Plain, Composite };  // a composite's parts are animated instead

    const NodeStatus* status = nullptr;  // null: no animation
    int frame = 0;
    int increment = 1;     // frames per step; -1: backwards
    int ticksLeft = -1;    // steps until the end; -1: endless
    int lastFrameIn = -1;  // steps until `LastFrameCallback` is called; -1: never
    int restFrame = 0;     // shown after the end
    int mirrorCycle = 0;   // length of a cycle whose second half mirrors the first; 0: no mirroring
    Kind kind = Plain;
    // `elapsed`: seconds since the last frame; `delay`: seconds from one frame to the next.
    float elapsed = 0, delay = 0;
    float speedModifier = 0;  // part by which attack speed shortens the delay
    float delayFactor = 1;    // the value of the animator's `GetDelayFactor` when `delay` was set
};

namespace QZ_SAME_NAME {

// Plays animations. The engine's class of the same name runs actions.
class ActionManager : public engine::Ref {
public:
    // Preloads the pictures of a node that will soon need them. Missiles load theirs when they are shown.
    static void preloadPictures(const NodeInfo& info);
    static ActionManager* GetInstance();

    // The speed of a battle: divides the delays between frames, also in running animations. An animation that
    // starts with a given duration takes that time, whatever the speed is then.
    void SetSpeedUp(float speed);
    float GetDelayFactor() const { return m_delayFactor; }  // 1 / speed
    float GetSpeedUp() const { return 1 / m_delayFactor; }
    void ReloadConfig() { m_delayFactor = 1; }  // sets the usual speed

    // Plays a status from frame 0, for ever and at its own speed. Callers change the returned state if they
    // need something else.
    NodePlayState& StartPlay(INode* node, const NodeStatus& status);
    // Returns the seconds per frame: the default at the battle's speed, or, if `duration` isn't 0, so that
    // `count` frames take that long.
    float GetFrameDelay(float byDefault, float duration, int count) const;
    // Shows the next frame if it is due. Without `notify`, it doesn't call the node's `PlayEndCallback`, but
    // returns false if the animation has ended, so that the caller can do it.
    bool UpdateNodeFrame(INode* node, float dt, bool notify = true);
    // Shows a frame of a status; `mirrorCycle`: as in `NodePlayState`.
    void ShowCurFrame(engine::Sprite* sprite, const NodeStatus& status, int frame, int mirrorCycle);
    // Returns the picture of a status that has a single picture; null if it has none.
    engine::Texture* GetTexture(const NodeStatus& status);

    // --- Actions
    // Moves a node to a point; how it turns and rises depends on the status. `seconds` is set to the
    // duration, which follows the battle's speed. `arrival` runs at the end.
    engine::FiniteAction* GetFlyAction(engine::Node* node, const NodeStatus& fly, int x, int y,
                                       float& seconds, engine::FiniteAction* arrival);
    // Returns an endless action; null for types that `ForeverEffect` doesn't have. The parameters are those
    // of the `StepKind` in EffectNodeSteps.cpp with the same name.
    enum ForeverEffect { GrowsForEver = 2, PulsesForEver = 3, TurnsForEver = 4 };
    engine::Action* GetForeverEffect(int type, float p0, float p1, float p2);
    // Returns an action that fades a node out, and then calls `then` if that is set.
    engine::FiniteAction* GetFadeOutAction(float seconds, const engine::Callback<void()>& then);

private:
    void updateParts(INode* node, float dt);  // updates the parts of a composite

    float m_delayFactor = 1;
    std::vector<engine::Ptr<INode>> m_ended;  // parts whose animations ended during `updateParts`
};

// An animated node with a single sprite.
class ActionNode : public INode {
public:
    ActionNode();
    void Play(int status) override { Play(status, 0, true); }
    void Play(int status, float) override { Play(status, 0, true); }
    void Play(int status, float duration, bool loop) override;
    void PlayAndStop(int status, int frame, bool loop) override;
    void PlayEndCallback() override { reportPlayStop(); }
    engine::Sprite* GetTextureBase() override { return m_sprite; }
    bool NodeTouched(engine::Point point) override;

private:
    engine::Sprite* m_sprite;  // a child
};

}  // namespace QZ_SAME_NAME
