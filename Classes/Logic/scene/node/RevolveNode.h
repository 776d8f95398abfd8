// A turret: turns to the point to which it is sent, grows for a moment, and looks around while it has no
// target.
#pragma once

#include "Classes/Logic/scene/node/NodeAnimator.h"

class RevolveNode : public QZ_SAME_NAME::ActionNode {
public:
    RevolveNode() { flightMode = FlightTurret; }
    void onEnter() override;
    float MoveTo(float speedFactor, float x, float y) override;
    void PlayEndCallback() override;

private:
    // Status 0 has the pictures of half a turn; the other half shows them mirrored. Each other status is the
    // pose for one picture.
    struct Circle {
        int pictures = 0;
        int frames = 0;  // frames of a whole turn
    };
    Circle circle() const;
    NodePlayState& startTurning(int frame);
    void turn(float x, float y, bool ordered);
    void pose();
    void lower(int image);
    void rest(float seconds);
    void look(float dt);
    bool isMirrored();
    void resize(float scale);  // a mirrored picture stays mirrored

    bool m_ordered = false;  // whether it turns to where `MoveTo` has sent it, and poses there
    bool m_turning = false;  // false: it rests, and will look around
    bool m_posing = false;
    float m_poseLeft = 0, m_untilLook = 0;
};
