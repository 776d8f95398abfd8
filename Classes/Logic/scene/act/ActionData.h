// One attack, skill or effect on its way across the map, and what it will do when it arrives.
#pragma once

#include <memory>
#include <vector>

#include "Classes/Logic/scene/INode.h"

enum HitStyle { HitMissed = 0, HitNormal = 1, HitCritical = 2 };

struct HurtData {
    enum Kind { Heal = 1, Revive = 2, Hurt = 3 };

    engine::Weak<INode> node;
    int value = 0;
    Kind kind = Hurt;
    int plunder = 0;
    int style = HitNormal;
};

struct ActionData {
    engine::Weak<INode> target, source;
    engine::Point at;      // where it is aimed, on the map
    int8_t direction = 0;  // that the source faced
    int variant = 0;       // of the source's action
    bool suicide = false;  // the source dies by it
    int style = HitNormal;
    int damage = 0;
    int plunder = 0;
    int skill = 0;                // what it looks like; 0: a plain blow
    int serial = 0;               // of a launched skill, until its result has been shown
    int level = 0;                // how strongly something is hurt or filled: the effect's status
    std::vector<HurtData> hurts;  // all that it does to others, too

    bool delivered = false;
};
using ActionRecord = std::shared_ptr<ActionData>;
