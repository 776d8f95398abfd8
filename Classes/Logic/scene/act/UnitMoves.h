// Moves units on a map: along a queue of points, over walls, or at once; and plays their actions.
#pragma once

#include <algorithm>

#include "Classes/Logic/Object/INode.h"

// What a unit does. Its status is the action plus the `Facing` that is drawn: 10 to 14 stand, 20 to 24 walk.
enum ActionType {
    ActionStand = 10,
    ActionWalk = 20,
    ActionAttack = 30,
    ActionCheer = 50,

    // Statuses without a facing. While an animation is played once, such as an attack, the unit has one of
    // the first two instead of the animation's own status.
    ActionOnce = 0,
    ActionEnds = -2,  // during the last frames of such an animation
    ActionNone = -1,  // no animation has begun, or the last one has ended or was stopped
};

class NormalMap;

// In all functions, `facing` is a `Facing`.
class UnitMoves : public engine::Ref {
public:
    // Lets a unit walk its queued points one after the other. Only for nodes that can move.
    void RegisterRole(INode* node);

    // --- Paths. If coordinates are negative, the unit jumps to the same point with positive ones
    // Adds a point to the queue; the unit starts at once if it neither moves nor waits. If the queue is full,
    // its oldest point is dropped. A `speedBonus` other than 0 replaces the unit's own: 1 makes it twice as
    // fast as usual.
    void AddMovePoint(INode* node, float x, float y, float speedBonus = 0);
    void ClearPath(INode* node);  // empties the queue; the unit still goes to its current point
    // Sends the unit to a point at once. Its queue stays as it is.
    void MoveTo(INode* node, float x, float y);
    // Lets it jump to a point. `speed` 1: at the usual speed of a jump.
    void JumpTo(INode* node, float x, float y, int facing, float speed);
    // Stops the unit; `ResumeMove` continues. A unit in the air is only stopped if (x, y) are given, and is
    // placed there.
    void Stop(INode* node, float x = -1, float y = -1);
    void ResumeMove(INode* node);
    // Returns the cell at the end of the path; (-42, -42) if the unit isn't moving.
    engine::Point GetMoveTargetCellId(const INode* node) const;
    // Change how fast a unit moves or attacks. `change` is a part of the present speed: 0.5 makes the unit
    // 1.5 times as fast, and -0.5 undoes this.
    void ModifyMoveSpeed(INode* node, float change);
    void ModifyAttackSpeed(INode* node, float change);
    // Returns the `Facing` from one point to another.
    static int GetDir(engine::Point from, engine::Point to);

    // --- Actions. With `loop`, an action is repeated for ever
    // Does nothing while the unit jumps. `delay`: milliseconds after which the unit walks on.
    void PlayAction(INode* node, int action, int facing, int delay = 0, bool loop = true);
    // As `PlayAction`, but also works while the unit jumps.
    void PlayStatus(INode* node, int action, int facing, bool loop = true);
    // Plays a status, which is an action plus a facing. `duration` and `shortening` are those of
    // `INode::Play`.
    void PlayRole(INode* node, int status, float duration, bool loop, float shortening);
    // Returns the status whose pictures show `status`: units that look to the right are drawn as mirrored
    // pictures of those that look to the left.
    static int GetRoleStatus(int status);
    void SetDelay(INode* node, int milliseconds);  // lets the unit stand for that time before it walks on
    // Returns the current action without its facing; `ActionOnce` while an animation is played once.
    static int GetActionType(const INode* node);

    // --- Positions
    // Places the unit. (0, 0) hides it until it is placed elsewhere; a unit that attacks is hidden
    // afterwards.
    void SetNodePosiont(INode* node, float x, float y, int facing);
    // Hides a unit that was placed at (0, 0), if it is still visible.
    void DoDelaySetPosition(INode* node);
    void SetNodeVisible(INode* node, bool visible);  // shows or hides the unit and its shadow
    // Returns the middle of a building's cells; for units, their position.
    engine::Point GetNodeCenteerPosition(const INode* node) const;
    // As the function above, but for a map that isn't the current one.
    static engine::Point GetNodeCenteerPosition(const INode* node, const NormalMap& map);
    void TargetTo(INode* node);  // marks a unit that is attacked

    static constexpr int OffTheMap = -999;  // tag of units that were last placed at (0, 0)

protected:
    // Returns the unit's `facing`; Down if it has none yet.
    static int facingOf(const INode* node) { return std::max<int>(node->facing, Facing::Down); }
    bool OnRoleMoveEnd(INode* node);

    float m_speed = 1;  // speed of the battle: 1, 2 or 4

private:
    // Starts to move the unit. Returns false if it is already at this point. If the coordinates are negative,
    // the unit jumps.
    bool goTo(INode* node, float x, float y);
    // Hides the unit if the point is (0, 0); at any other point it is shown again. Returns whether it is on
    // the map now.
    bool AddDelaySetPosition(INode* node, float x, float y);
};
