// The base that the player plans for team defence: buildings of the kinds that this mode has, as many as the
// tables allow, and copies of his heroes. Up to three plans are saved on the device.
#pragma once

#include "Classes/Logic/HomeLayout/LaidTown.h"
#include "Classes/Logic/Player/Owners.h"

class GuardScene;

class GuardTown final : public LaidTown {
public:
    static GuardTown* Instance();

    void begin();  // copies the player's heroes, and clears the map
    void ResetAll() override;

    // --- Plans
    int slot() const { return m_slot; }
    void load(int slot);  // after the last slot follows the first
    bool isDefault() const;
    bool makeDefault();
    bool differs();          // whether the map differs from the saved plan; false while it is empty
    bool isCleared() const;  // whether the map is empty, though the saved plan isn't
    bool SaveMap();          // returns false if the map is empty, or the plan can't be stored

    // --- On the map
    int left(uint16_t kind) const;  // how many more buildings of this kind are allowed
    // `column` -1: places the building at any free position.
    bool lay(uint16_t kind, bool select, int column, int row);
    void remove(Building& building);
    void clearMap();
    void turn();
    void moveHeroes();  // moves the heroes on porches to their buildings
    void lookAt(Building& building) override;
    void PickUpGameObject(GameObject*, bool) override {}

private:
    GuardTown() : LaidTown(OwnerKind::Plan) {}
    GuardScene* scene() const;  // null while it isn't loaded
    BuildingLayout layoutOnMap();

    int m_slot = 0;
    std::vector<Hero*> m_petsOfCopies;
};
