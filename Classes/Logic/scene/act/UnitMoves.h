// How units get about on a map: along queued points, over walls and into place; and what they do meanwhile.
#pragma once

#include "Classes/Logic/Object/INode.h"

// A status is an action plus a facing.
enum ActionType { ActionStand = 10, ActionWalk = 20, ActionAttack = 30, ActionCheer = 50 };

class NormalMap;
class UnitMoves : public engine::Ref {
public:
    // From now on it walks its queued points one after the other. Only walkers can.
    void RegisterRole(INode* node);

    // --- The way. A point whose x is negative is jumped to: both numbers are negated then.
    // Sets out at once, or behind the points that wait. At most 120 wait: the oldest ones are forgotten.
    void AddMovePoint(INode* node, float x, float y, float speedBonus = 0);
    void ClearPath(INode* node);
    void MoveTo(INode* node, float x, float y);
    void JumpTo(INode* node, float x, float y, int facing, float speed);
    // Stands still, and can go on later. Whoever is in the air lands first, or is put on (x, y).
    void Stop(INode* node, float x = -1, float y = -1);
    void ResumeMove(INode* node);
    // Where it will stand in the end; (-42, -42) for somebody who isn't going anywhere.
    engine::Point GetMoveTargetCellId(const INode* node) const;
    // The change is a part of the present speed: 0.5 is half as fast again, -0.5 takes that back.
    void ModifyMoveSpeed(INode* node, float change);
    void ModifyAttackSpeed(INode* node, float change);
    // 6 is to the right on the map, 4 up, 2 left, 0 down, the odd ones between them.
    static int GetDir(engine::Point from, engine::Point to);

    // --- What it does
    // Not while it is in the air. With a delay it goes on only after so many milliseconds.
    void PlayAction(INode* node, int action, int facing, int delay = 0, bool loop = true);
    void PlayStatus(INode* node, int action, int facing, bool loop = true);
    // A status with its facing, which may have to be drawn mirrored.
    void PlayRole(INode* node, int status, float duration, bool loop, float shortening);
    static int GetRoleStatus(int status);
    void SetDelay(INode* node, int milliseconds);
    // What it does now, whatever the facing; -1 for nothing.
    static int GetActionType(const INode* node);

    // --- Its place
    // (0, 0) takes it off the map until it is put elsewhere.
    void SetNodePosiont(INode* node, float x, float y, int facing);
    // The part of that which had to wait until it had finished what it did.
    void DoDelaySetPosition(INode* node);
    void SetNodeVisible(INode* node, bool visible);
    engine::Point GetNodeCenteerPosition(const INode* node) const;
    // On a map that isn't the current scene's.
    static engine::Point GetNodeCenteerPosition(const INode* node, const NormalMap& map);
    void TargetTo(INode* node);

    static constexpr int OffTheMap = -999;  // tag of those who wait to reappear

protected:
    bool OnRoleMoveEnd(INode* node);

    float m_speed = 1;  // the battle's

private:
    // False when it is there already.
    bool goTo(INode* node, float x, float y);
    bool AddDelaySetPosition(INode* node, float x, float y);
};
