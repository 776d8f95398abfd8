// A turret, which stays where it is. `MoveTo` turns it to a point: there it poses, which means that it grows
// for a moment, and rests. After that it looks around, in random directions, until it gets the next point.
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
    Circle circle() const;  // without pictures if the node has no status 0
    NodePlayState& startTurning(int frame);
    void turn(float x, float y, bool ordered);
    void pose();
    void endPlayedPose(int picture);
    void rest(float seconds);  // rests for this time, and then looks around
    void step(float dt);       // called each frame
    bool isMirrored();
    void resize(float scale);  // a mirrored picture stays mirrored

    bool m_ordered = false;  // whether `MoveTo` has caused this turn: then the turret poses at its end
    bool m_posing = false, m_resting = true;  // both false: the turret turns
    // `m_poseLeft`: seconds until the pose ends; `m_untilLook`: until the rest ends.
    float m_poseLeft = 0, m_untilLook = 0;
};
