// A picture, or a row of them, with a list of things that happen to it: it fades, grows, jumps, circles.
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
    void setVisible(bool visible) override;  // not while it waits to begin

    using OwnPaceNode::Play;
    void Play(int status) override;
    void PlayAndStop(int status, int, bool) override { Play(status); }
    void stop() override;
    // Turns; with more than one status it shows the one of its facing.
    float MoveTo(float speedFactor, float x, float y) override;
    void ResumeActions() override;
    // One event serves for both.
    void SetMoveEndEvent(const NodeEvent& event) override { SetPlayStopEvent(event); }
    engine::Sprite* GetTextureBase() override { return m_sprite; }

private:
    struct Fade {
        float alpha = 0, speed = 0, low = 0, high = 0;  // speed: alpha a second
        int rounds = 0;                                 // that are left; 0 or less: endless
    };
    void start(int status);
    void showPicture(const NodeStatus& status);

    // The steps of the list, in EffectNodeSteps.cpp. Each of the five knows its kinds, and is false for others.
    struct Step;
    void runStep(const EffectStepsEntry::Step& row);
    bool fades(const Step& step);
    bool scales(const Step& step);
    bool turns(const Step& step);
    bool moves(const Step& step);
    bool changes(const Step& step);
    engine::FiniteAction* scaleTo(float seconds, float x, float y) const;

    void count(engine::FiniteAction* action);  // the play ends when all of these have
    void startFade(const Fade& fade);
    void showFade();
    void runFade(float dt);
    void runWait(float dt);
    void end();

    engine::Sprite* m_sprite;
    Fade m_fade;
    float m_wait = 0;  // seconds until the list goes on; -1: that is over
    int m_pending = 0;
    engine::Point m_scale;  // before any step changed it
    bool m_mirrored = false;
};
