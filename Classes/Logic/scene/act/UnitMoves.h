// Moves units on a map: along a queue of points, over walls, or at once; and plays their actions.
#pragma once

#include "Classes/Logic/Object/INode.h"

// What a unit does. Its status is the action plus a drawn facing: 10 to 14 stand, 20 to 24 walk.
enum ActionType {
    ActionStand = 10,
    ActionWalk = 20,
    ActionAttack = 30,
    ActionCheer = 50,

    // These are statuses without a facing.
    ActionOnce = 0,   // an action that ends, such as an attack
    ActionEnds = -2,  // the last frames of such an action
    ActionNone = -1,
};

class NormalMap;
class UnitMoves : public engine::Ref {
public:
    // Lets a unit walk its queued points one after the other. Only for nodes that can move.
    void RegisterRole(INode* node);

    // --- Paths. A point with negative coordinates is jumped to instead of walked to
    // Adds a point to the queue; the unit starts at once if it neither moves nor waits. With 120 points in
    // the queue, the oldest one is dropped.
    void AddMovePoint(INode* node, float x, float y, float speedBonus = 0);
    void ClearPath(INode* node);
    void MoveTo(INode* node, float x, float y);
    void JumpTo(INode* node, float x, float y, int facing, float speed);
    // Stops the unit; `ResumeMove` continues. A unit in the air is only stopped if (x, y) are given, and is
    // placed there.
    void Stop(INode* node, float x = -1, float y = -1);
    void ResumeMove(INode* node);
    // Returns the cell at the end of the path; (-42, -42) if the unit isn't moving.
    engine::Point GetMoveTargetCellId(const INode* node) const;
    // `change` is a part of the present speed: 0.5 makes the unit 1.5 times as fast, and -0.5 takes that
    // back.
    void ModifyMoveSpeed(INode* node, float change);
    void ModifyAttackSpeed(INode* node, float change);
    // Returns the `Facing` from one point to another.
    static int GetDir(engine::Point from, engine::Point to);

    // --- Actions
    // Does nothing while the unit jumps. With a delay, in milliseconds, it walks on only after that time.
    void PlayAction(INode* node, int action, int facing, int delay = 0, bool loop = true);
    void PlayStatus(INode* node, int action, int facing, bool loop = true);
    // Plays a status, which is an action plus a facing. Some facings are mirrored pictures of others.
    void PlayRole(INode* node, int status, float duration, bool loop, float shortening);
    static int GetRoleStatus(int status);
    void SetDelay(INode* node, int milliseconds);
    // Returns the current action without its facing; `ActionOnce` for those that end.
    static int GetActionType(const INode* node);

    // --- Positions
    // Places the unit. (0, 0) hides it until it is placed elsewhere.
    void SetNodePosiont(INode* node, float x, float y, int facing);
    // Hides a unit that was placed at (0, 0).
    void DoDelaySetPosition(INode* node);
    void SetNodeVisible(INode* node, bool visible);
    engine::Point GetNodeCenteerPosition(const INode* node) const;
    // For a map that isn't the current one.
    static engine::Point GetNodeCenteerPosition(const INode* node, const NormalMap& map);
    void TargetTo(INode* node);

    static constexpr int OffTheMap = -999;  // tag of units that were last placed at (0, 0)

protected:
    bool OnRoleMoveEnd(INode* node);

    float m_speed = 1;  // speed of the battle: 1, 2 or 4

private:
    // Starts to move the unit. False if it is already there.
    bool goTo(INode* node, float x, float y);
    // Hides the unit at (0, 0), and shows it again elsewhere. Returns whether it is on the map now.
    bool AddDelaySetPosition(INode* node, float x, float y);
};
