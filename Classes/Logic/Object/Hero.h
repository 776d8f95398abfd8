// The record of one owned hero or pet. So far only what the player model needs; the values, bonuses and
// line-ups come with the hero record proper.
#pragma once

#include "Classes/Logic/Object/Creature.h"

struct T_HeroInfo;

class Hero : public Creature {
public:
    Hero() : Creature(ObjectHero) {}

    void SetBaseID(uint16_t id) override;
    const T_HeroInfo* GetHeroInfo() const { return m_row; }

private:
    const T_HeroInfo* m_row = nullptr;
};
