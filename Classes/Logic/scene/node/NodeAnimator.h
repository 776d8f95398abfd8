// Shows the frames of all display nodes, one after the other. Whoever holds nodes calls it for each of them,
// each frame.
#pragma once

#include "Classes/Logic/Object/INode.h"
#include "Classes/Logic/scene/node/NodeInfo.h"

// The play in progress of a node.
struct NodePlayState {
    enum Kind { Plain, Composite };  // a composite's children carry the animation

    const NodeStatus* status = nullptr;  // null: nothing plays
    int frame = 0;
    int increment = 1;   // frames for each advance; -1 backwards
    int ticksLeft = -1;  // advances until the end; -1: endless
    int lastFrameIn = -1;
    int restFrame = 0;
    int mirrorCycle = 0;  // frames of a cycle whose second half is the first one mirrored; 0: none
    Kind kind = Plain;
    float elapsed = 0, delay = 0;
    float speedModifier = 0;  // the battle's, for attack speeds
    float delayFactor = 1;    // as it was when the delay was set
};

namespace QZ_SAME_NAME {

class ActionManager : public engine::Ref {
public:
    // Whoever stands on a map will soon move: his pictures are read while others are drawn.
    static void preloadPictures(const NodeInfo& info);
    static ActionManager* GetInstance();

    // A battle that runs 2 or 4 times as fast halves or quarters every delay, also of plays under way.
    void SetSpeedUp(float speed);
    float GetDelayFactor() const { return m_delayFactor; }
    float GetSpeedUp() const { return 1 / m_delayFactor; }
    void ReloadConfig() { m_delayFactor = 1; }

    // The status plays on the node's sprite from frame 0, for ever and at its own pace; callers change the
    // rest.
    NodePlayState& StartPlay(INode* node, const NodeStatus& status);
    // Seconds of a frame: the default, or as a requested length of the whole play gives.
    float GetFrameDelay(float byDefault, float duration, int count) const;
    // False only when the play has ended and nobody was told.
    bool UpdateNodeFrame(INode* node, float dt, bool notify);
    void ShowCurFrame(engine::Sprite* sprite, const NodeStatus& status, int frame, int mirrorCycle);
    // The picture of a status that has one only.
    engine::Texture* GetTexture(const NodeStatus& status);

    // --- Actions that follow the battle's speed
    // From where the node is to the target, turning and rising as the status says; the call comes on arrival.
    engine::FiniteAction* GetFlyAction(engine::Node* node, const NodeStatus& fly, int x, int y,
                                       float& seconds, engine::FiniteAction* arrival);
    // 2 a beat, 3 a pulse, 4 a spin; null for others.
    engine::Action* GetForeverEffect(int type, float p0, float p1, float p2);
    engine::FiniteAction* GetFadeOutAction(float seconds, const engine::Callback<void()>& then);

private:
    void updateParts(INode* node, float dt);  // of a composite

    float m_delayFactor = 1;
    std::vector<engine::Ptr<INode>> m_ended;  // children of composites, while these are walked
};

// The plainest node that is animated: one sprite.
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
    engine::Sprite* m_sprite;
};

}  // namespace QZ_SAME_NAME
