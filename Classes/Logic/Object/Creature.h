// The base of `Hero` and `Soldier`.
#pragma once

#include "Classes/Logic/Object/GameObject.h"

class Creature : public GameObject {
protected:
    explicit Creature(E_GameObjectType type = ObjectCreature) : GameObject(type) {}
};
