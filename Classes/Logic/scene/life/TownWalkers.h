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
    // Sets the town whose houses the people visit: all except walls, traps and the city centre. Has to be
    // called before the functions below.
    void setTown(PlayerBase* owner, BaseScene* scene);
    // Adds the first people: at most one for every fifth house, and at most eight.
    void begin();
    // Called about twice a second, with the time since the last call. `movedBuilding`: id of a building that
    // the player has moved; -1: none.
    void step(Paths& paths, int milliseconds, int32_t movedBuilding);
    // Called again and again during a battle: all people run to the city centre and disappear.
    void hide(Paths& paths);
    void clear() { m_walkers.clear(); }  // forgets the people; their figures stay on the map

private:
    struct Walker {
        engine::Weak<INode> node;
        int32_t goal;  // id of the building, or `Nowhere`
        enum { OnHisWay, AtWork, GoesHome } state = OnHisWay;
        // At work: milliseconds of work. On the way: how often the goal was moved.
        int counter = 0;
    };
    static constexpr int32_t Nowhere = -1;

    // Returns a random building to visit; null if another person is going there, or it can't be visited.
    Building* getRandBuilding() const;
    Walker& add(const Building& at, const Building& goal);  // `at`: where the person appears
    // Sends the person to a building's entrance. False if no path leads there.
    bool send(Paths& paths, const Walker& walker, const Building& goal, float speedBonus = 0);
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
