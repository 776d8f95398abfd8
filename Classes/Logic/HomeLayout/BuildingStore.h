// Buildings that are not on a layout editor's map, in groups of equal ones. If a group is selected, taps on
// the map place its buildings.
#pragma once

#include <map>
#include <vector>

#include "Classes/Logic/Object/Building.h"

// A group of buildings of the same kind and level.
struct BuildingNode {
    uint16_t kind;
    uint8_t level;
    std::map<int32_t, Building*> buildings;  // by object id; never empty

    // The key of the group that a building belongs to: other groups have other keys.
    static int keyOf(const Building& building);
    int key() const { return keyOf(*buildings.begin()->second); }
    // The order in which `sort` puts groups: tents, town, towers, walls, traps, ornaments, then obstacles.
    int sortId() const;
};

class BuildingStore {
public:
    const std::vector<BuildingNode>& groups() const { return m_groups; }
    int count() const;  // number of buildings
    bool contains(const Building& building) const;

    void put(Building* building);
    // Removes a building. If it was the last of the selected group, the next group is selected, after the
    // last group the first one.
    void take(const Building& building);
    void sort();
    void clear();

    // Selects a group by its key; 0: none.
    void choose(int key) { m_chosen = key; }
    const BuildingNode* chosen() const;
    // All walls, those of this kind and level first.
    std::vector<Building*> walls(int kind, int level) const;

private:
    std::vector<BuildingNode> m_groups;  // in the order of the screen
    int m_chosen = 0;
};

// Copies a building for another map, without the work on it and what it has stored. The caller owns the copy.
// Null for unknown kinds.
Building* copyOf(const Building& original);
