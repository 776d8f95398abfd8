// A picture or an animation with a list of steps that fade, scale, turn or move it.
#pragma once

#include "Classes/Logic/scene/node/NodeInfo.h"
#include "Classes/Logic/scene/node/OwnPaceNode.h"

namespace engine {
class FiniteAction;
}

class EffectNode : public OwnPaceNode {
public:
    EffectNode();
    engine::Size getContentSize() const override { return m_sprite->getContentSize(); }
    void setVisible(bool visible) override;  // stays hidden while the list waits

    using OwnPaceNode::Play;
    void Play(int status) override;
    void PlayAndStop(int status, int, bool) override { Play(status); }
    void stop() override;
    // Turns the node towards a point, but doesn't move it. A node with several statuses isn't turned, but
    // plays the status of its `facing`.
    float MoveTo(float speedFactor, float x, float y) override;
    void ResumeActions() override;
    // The end of the move and the end of the play are the same event.
    void SetMoveEndEvent(const NodeEvent& event) override { SetPlayStopEvent(event); }
    engine::Sprite* GetTextureBase() override { return m_sprite; }

private:
    struct Fade {
        float alpha = 0, speed = 0, low = 0, high = 0;  // speed: change of `alpha` per second
        int rounds = 0;                                 // rounds left; 0 or less: endless
    };
    void start(int status);
    void showPicture(const NodeStatus& status);

    // Plays a step of the list; in EffectNodeSteps.cpp. Each of the five functions plays some kinds of steps,
    // and returns false if it can't play this one.
    struct Step;
    void runStep(const EffectStepsEntry::Step& row);
    bool fades(const Step& step);
    bool scales(const Step& step);
    bool turns(const Step& step);
    bool moves(const Step& step);
    bool changes(const Step& step);  // steps that change the colour, opacity or anchor, and sounds and pauses
    engine::FiniteAction* scaleTo(float seconds, float x, float y) const;

    // Runs an action on the picture. The play ends when the last such action has ended.
    void runAction(engine::FiniteAction* action);
    void startFade(const Fade& fade);
    void showFade();
    void runFade(float dt);
    void runWait(float dt);
    void actionEnded();

    engine::Sprite* m_sprite;  // a child
    Fade m_fade;
    float m_wait = 0;         // seconds until the list begins anew; 0: no pause yet; -1: the pause is over
    int m_pending = 0;        // the number of actions and fades that still have to end before the play ends
    engine::Point m_scale;    // the node's scale before the first step; (0, 0): nothing was played yet
    bool m_mirrored = false;  // whether `MoveTo` has mirrored the node
};
