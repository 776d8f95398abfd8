// The people who walk through one town. Each goes from house to house, does something there, and finally goes
// home.
#pragma once

#include <cstdint>
#include <vector>

#include "Classes/Logic/scene/life/Paths.h"

class Building;
class PlayerBase;

class TownWalkers {
public:
    static constexpr int Figure = 6001;  // node of a person; the goblin looks the same
    // Sets the town whose houses they visit: all but walls, traps and the city centre.
    void setTown(PlayerBase* owner, BaseScene* scene);
    // Adds the first people: at most one for every fifth house, and at most eight.
    void begin();
    void step(Paths& paths, int milliseconds, int32_t movedBuilding);
    // When a battle begins: all run to the city centre and disappear.
    void hide(Paths& paths);
    void clear() { m_walkers.clear(); }
    size_t count() const { return m_walkers.size(); }

private:
    struct Walker {
        engine::Weak<INode> node;
        int32_t goal;  // id of the building, or `Nowhere`
        enum { OnHisWay, AtWork, GoesHome } state = OnHisWay;
        int counter = 0;  // milliseconds of work; `followMoved` also counts in it
    };
    static constexpr int32_t Nowhere = -1;

    Building* getRandBuilding() const;
    Walker& add(Building* at, Building* goal);
    void createFromCityCenter(Paths& paths);
    void nextBuilding(Paths& paths, Walker& walker);
    void goHome(Paths& paths, Walker& walker, float speedBonus);
    void followMoved(Paths& paths, int32_t building);
    void remove(size_t walker);

    PlayerBase* m_owner = nullptr;
    BaseScene* m_scene = nullptr;
    std::vector<int32_t> m_places;  // ids of all buildings except walls and traps
    size_t m_buildings = 0;         // number of buildings when `m_places` was filled
    std::vector<Walker> m_walkers;
};
