// One attack, skill or effect on its way across the map, and what it will do when it arrives.
#pragma once

#include <memory>
#include <vector>

#include "Classes/Logic/Object/INode.h"

enum HitStyle { HitMissed = 0, HitNormal = 1, HitCritical = 2 };

struct HurtData {
    enum Kind { Heal = 1, Revive = 2, Hurt = 3 };

    engine::Weak<INode> node;
    int value = 0;
    Kind kind = Hurt;
    int style = HitNormal;
    int plunder = 0;
};

struct ActionData {
    engine::Weak<INode> source, target;
    engine::Point at;      // where it is aimed, on the map
    int8_t direction = 0;  // that the source faced
    int variant = 0;       // of the source's action
    bool suicide = false;  // the source dies by it
    std::vector<HurtData> hurtData;

    // A plain blow hits its target, and the others; a skill does only what stands in the list.
    bool isSkill = false;
    int damage = 0, plunder = 0, style = HitNormal;  // of a blow
    int look = 0;                                    // of a skill
    int serial = 0;                                  // of a launched one

    int level = 0;  // the status of the effect that is shown

    void aimAt(INode* node) {
        target = node;
        if (node) at = node->getPosition();
    }
    bool delivered = false;
};
using ActionDataPtr = std::shared_ptr<ActionData>;
