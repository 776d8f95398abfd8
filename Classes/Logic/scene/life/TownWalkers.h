// The townsfolk of one base. Each goes from house to house, does something there, and goes home in the end.
#pragma once

#include <cstdint>
#include <vector>

#include "Classes/Logic/scene/life/Paths.h"

class Building;
class PlayerBase;

class TownWalkers {
public:
    // Their places: all houses but walls and traps.
    void setTown(PlayerBase* owner, BaseScene* scene);
    // The first ones, one for every fifth house.
    void begin();
    void step(Paths& paths, int milliseconds, int32_t movedBuilding);
    // A battle begins: everybody runs for the city centre.
    void hide(Paths& paths);
    void clear() { m_walkers.clear(); }
    size_t count() const { return m_walkers.size(); }

private:
    struct Walker {
        engine::Weak<INode> node;
        int32_t goal;  // the building; or nowhere
        enum { OnHisWay, AtWork, GoesHome } state = OnHisWay;
        int counter = 0;  // milliseconds at work, or new ways after a building was moved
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
    std::vector<int32_t> m_places;  // object ids
    size_t m_buildings = 0;         // when these were listed
    std::vector<Walker> m_walkers;
};
