// The base that the player plans for team defence: buildings of the kinds that this mode has, as many as the
// tables allow, and copies of his heroes. Up to three plans are saved on the device.
#pragma once

#include <cstdint>
#include <vector>

#include "Classes/Logic/HomeLayout/LaidTown.h"
#include "Classes/Logic/Player/Owners.h"

class GuardScene;

class GuardTown final : public LaidTown {
public:
    static GuardTown* Instance();

    void begin();              // copies the player's heroes, and clears the map
    void ResetAll() override;  // called when the editor closes

    // --- Plans
    int slot() const { return m_slot; }  // number of the plan on the map, from 0
    void load(int slot);                 // after the last slot follows the first
    bool isDefault() const;              // whether it is the plan that the player takes to battles
    bool makeDefault();      // also saves the plan. False if it already is the default, or can't be saved
    bool differs();          // whether the map differs from the saved plan; false while it is empty
    bool isCleared() const;  // whether the map is empty, though the saved plan isn't
    bool SaveMap();          // returns false if the map is empty, or the plan can't be stored

    // --- On the map
    int left(uint16_t kind) const;  // how many more buildings of this kind are allowed
    // Add a building, at this cell or at any free position. The player can drag it at once. False if no more
    // of this kind are allowed, or if there is no room.
    bool lay(uint16_t kind, int column, int row);
    bool layAnywhere(uint16_t kind);
    void remove(Building& building);
    void clearMap();
    void turn();        // turns the whole plan by a quarter
    void moveHeroes();  // moves the heroes on porches to their buildings
    void lookAt(Building& building) override;
    void PickUpGameObject(GameObject*, bool) override {}

private:
    GuardTown() : LaidTown(OwnerKind::Plan) {}
    GuardScene* scene() const;  // null while it isn't loaded
    bool add(uint16_t kind, int column, int row, bool select);
    BuildingLayout layoutOnMap();

    int m_slot = 0;
    std::vector<Hero*> m_petsOfCopies;  // pets of the copied heroes, which `ResetAll` deletes
};
