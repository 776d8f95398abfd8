// What lies in the box beside a layout editor's map: equal buildings together, one group of them chosen for
// the next taps on the map.
#pragma once

#include <map>
#include <vector>

#include "Classes/Logic/Object/Building.h"

// Equal buildings in the store.
struct BuildingNode {
    uint16_t building;
    uint8_t level;
    std::map<int32_t, Building*> buildings;  // by object id; one at least

    static int keyOf(const Building& building);
    int key() const { return keyOf(*buildings.begin()->second); }
    // Town, towers, walls, traps, the rest, and what grows wild.
    int sortId() const;
};

class BuildingStore {
public:
    const std::vector<BuildingNode>& groups() const { return m_groups; }
    int count() const;  // of buildings
    bool contains(const Building& building) const;

    void put(Building* building);
    // The last of the chosen group: the next group is chosen in its place.
    void take(const Building& building);
    void sort();
    void clear();

    // By the group's key, 0 for none.
    void choose(int key) { m_chosen = key; }
    const BuildingNode* chosen() const;
    // Those of this kind and level first.
    std::vector<Building*> walls(int kind, int level) const;

private:
    std::vector<BuildingNode> m_groups;  // as they are shown
    int m_chosen = 0;
};

// For another map, as it stands at home; the caller's. Null for a kind that the tables don't know.
Building* copyOf(const Building& original);
