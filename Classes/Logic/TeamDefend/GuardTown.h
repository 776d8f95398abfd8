// The plan that the player lays out for team defence: houses of the kinds that are used there, as many of each
// as the tables allow, and copies of his heroes. Three plans lie on this device.
#pragma once

#include "Classes/Logic/HomeLayout/LaidTown.h"
#include "Classes/Logic/Player/Owners.h"

class GuardScene;

class GuardTown final : public LaidTown {
public:
    static GuardTown* Instance();

    void begin();  // with his heroes, and nothing laid
    void ResetAll() override;

    // --- Plans
    int slot() const { return m_slot; }
    void load(int slot);  // in a ring
    bool isDefault() const;
    bool makeDefault();
    bool differs();          // from what is saved
    bool isCleared() const;  // nothing is left of what is saved, which stays
    bool SaveMap();          // false with nothing on the map

    // --- On the map
    int left(uint16_t kind) const;  // how many more may stand there
    // Column -1: wherever there is room.
    bool lay(uint16_t kind, bool select, int column, int row);
    void remove(Building& building);
    void clearMap();
    void turn();
    void moved();  // whoever stands on a porch comes along
    void lookAt(Building& building) override;
    void PickUpGameObject(GameObject*, bool) override {}

private:
    GuardTown() : LaidTown(PlanOwner) {}
    GuardScene* scene() const;  // null while it isn't there
    BuildingLayout layoutOnMap();

    int m_slot = 0;
    std::vector<Hero*> m_petsOfCopies;
};
