// An attack, skill or effect that is being shown, and the damage or healing that is shown when it hits.
#pragma once

#include <memory>
#include <vector>

#include "Classes/Logic/Object/INode.h"

enum HitStyle { HitMissed = 0, HitNormal = 1, HitCritical = 2 };

struct HurtData {
    enum Kind { Heal = 1, Revive = 2, Hurt = 3 };

    engine::Weak<INode> node;
    int value = 0;  // the damage, or the health that the unit gets
    Kind kind = Hurt;
    int style = HitNormal;  // a `HitStyle`
    int plunder = 0;        // loot that the attacker gets
};

struct ActionData {
    engine::Weak<INode> source, target;
    engine::Point at;      // where on the map it is aimed
    int8_t direction = 0;  // the source's facing
    int variant = 0;       // which variant of the source's action
    bool suicide = false;  // the source dies in this attack
    std::vector<HurtData> hurtData;

    // A plain blow hits `target` and all nodes in `hurtData`; a skill only those in `hurtData`.
    bool isSkill = false;
    int damage = 0, plunder = 0, style = HitNormal;  // of a plain blow
    int look = 0;                                    // the skill's `Mark`
    int serial = 0;                                  // the skill's serial number; 0: none

    int level = 0;           // which status of the effect's node is played
    bool delivered = false;  // the hit was reported

    // Sets the target, and aims at its present position.
    void aimAt(INode* node) {
        target = node;
        if (node) at = node->getPosition();
    }
};
using ActionDataPtr = std::shared_ptr<ActionData>;
