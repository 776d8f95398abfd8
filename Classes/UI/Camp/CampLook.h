// What several screens of the Folk paths (camp dungeon) show in the same way.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Classes/Data/Goods.h"

class BaseFrame;
class D_Canvas;

// --- Pictures by race, from 1. An unknown race has those of race 1

const char* floorPicture(int race);
const char* floorSilhouette(int race);  // of a floor's guardian, or of the boss

// --- Rewards of a floor

// Shows the rewards in the cells "<name>1" to "<name>3" of the canvas. Their types are `E_CostType`, as in
// `T_CampDungeonInfo`.
void showFloorRewards(D_Canvas* cells, const std::string& name, const std::vector<RewardResInfo>& listed,
                      BaseFrame* frame);

// --- The buttons of the player's groups of heroes (`CampTeams`)

std::string groupButton(int group);  // path of the button; `group` counts from 0
// `label`: the name of the button's label.
void markGroupButton(D_Canvas* button, const char* label, bool selected);

// --- The pep talk of a guardian, which helps the player's heroes against the boss: a spell

class CampBuff {
public:
    explicit CampBuff(uint32_t spell) : m_spell(spell) {}
    explicit operator bool() const { return m_spell; }

    std::string picture() const;
    std::string level() const;  // "Lv2"
    std::string about() const;  // what it does

private:
    uint32_t m_spell;  // 0: none
};
