// Chooses targets, and lists the units of both sides that are in play. A search for the nearest unit goes
// through a list in order, and stops at the first one in range.
#pragma once

#include <array>
#include <map>
#include <optional>
#include <vector>

#include "Classes/Battle/kernel/Units.h"
#include "Classes/Data/HeroGrowth.h"

class AStarWalk;
class Region;

// How a unit chooses its target. The data files use these numbers.
enum TargetPolicy : uint8_t {
    NearestOfAll = 0,
    NearestSoldier = 1,
    NearestHero = 2,
    NearestResource = 3,
    NearestDefence = 4,
    AnyWall = 5,
    NearestBuilding = 6,
    NearestFlyer = 7,
    CastersTarget = 10,  // for skills: the caster's own target
    LowestHealth = 11,   // by percent
    AnyoneInRange = 12,
    LowestHP = 13,
    WallOnTheWay = 255,
};

// Classes of units in filters; 0 stands for all.
enum UnitClass : uint8_t { ClassSoldiers = 0x1, ClassBuildings = 0x2, ClassHeroes = 0x4, ClassWalls = 0x8 };
constexpr bool allows(uint8_t filter, UnitClass one) { return filter == 0 || (filter & one); }

struct T_PolicyParameter {
    const CBaseObject* attacker = nullptr;
    uint8_t targets = 0;                 // `battle::Movement` bits; `OnGround` also allows buildings
    uint8_t policy = 0;                  // a `TargetPolicy`
    uint8_t minRange = 0, maxRange = 0;  // cells
    uint16_t heroMark = 0;               // only heroes of this family; 0: all
    uint8_t classes = 0;                 // `UnitClass` bits
    uint8_t races = 0;                   // bits, as CBaseObject::GetRace
};

class SceneBattlePolicy {
public:
    SceneBattlePolicy(Region& region, AStarWalk& random);

    void BattleBegin();      // empties all lists, but keeps the battle power of both sides
    void BattleCompleted();  // empties all lists, and forgets the battle power

    // The units of one side. Dead ones stay until `DealDeletedObject` removes them.
    struct Side {
        std::vector<CBaseSoldier*> soldiers, heroes;
        std::vector<CBaseBuilding*> buildings, walls, traps;
        std::map<uint16_t, std::vector<CBaseSoldier*>> byBarracks;
        int countedHeroes = 0;  // heroes who count as buildings: the mode has set their HP
        int32_t power = 0;      // the side's battle power
    };
    std::array<Side, 2> sides;
    Side& side(E_Game_Camp_State camp) { return sides[camp]; }

    // Add a unit to the lists of its side.
    void AddBattleSoldier(CBaseSoldier& soldier);
    void AddBattleHero(CBaseSoldier& hero);

    // --- Searching
    // Finds a target on this side; null if there is none. `wallCell` is for policies that look for walls: the
    // cell of the wall to attack.
    CBaseObject* GetAttackNode(E_Game_Camp_State camp, const T_PolicyParameter& request,
                               std::optional<battle::Point> wallCell = {});
    // Finds the nearest unit of `list` that the request allows; null if there is none.
    CBaseObject* getBaseSoldier(const T_PolicyParameter& request, const std::vector<CBaseSoldier*>& list);

    // --- Counting
    // Whether a soldier or hero is alive, or a hero will revive.
    bool GetObjectNum(E_Game_Camp_State camp) const;
    int GetBuildingNum(
        E_Game_Camp_State camp) const;  // buildings except walls and traps, plus `countedHeroes`
    CBaseSoldier* GetBattleHero(E_Game_Camp_State camp, uint16_t heroId) const;  // null once he has fallen
    CBaseSoldier* GetBattleBossHero(uint16_t heroId) const;  // a defender; null once he has left the lists

    // --- Barracks and hero sites see enemies from afar
    struct Alert {
        int x = 0, y = 0;                // the building's first cell
        int reach = 0;                   // how far the building sees, in cells from its middle
        int half = 0, halfWithRing = 0;  // half the building's width in cells, without and with its free ring
        const T_BuildInfo* row = nullptr;
        std::vector<CBaseSoldier*> foes;  // seen in this step
    };
    std::map<uint16_t, Alert> alerts;  // by the building's id in its base
    void AddAlertBarrack(const CBaseBuilding& building, uint8_t radius);
    // Adds the attackers that the building sees to its `foes`, and returns these. Call it once in each step.
    const std::vector<CBaseSoldier*>& BarrackAlert(uint16_t building, E_Game_Camp_State attackers);
    void ClearAlertFoeman();  // forgets the enemies that were seen in this step

    // --- Dead units. They leave the lists at the end of the AI step, but attackers only if their loss was
    // counted before. All records stay.
    // Frames until a dead unit can't be found by id. A mode can change it for its battle.
    static constexpr int UsualRecycleFrames = 500;
    int recycleFrames = UsualRecycleFrames;
    void ClearDeletedNode() { m_deleted.clear(); }
    void deleteINode(CBaseObject& unit);  // called when a unit has died
    bool DealDeletedObject(int frame);    // true if one of the removed units was a wall
    // The side's units forget `unit` as their target; null: they forget all targets.
    void ClearTargetObject(E_Game_Camp_State camp, const CBaseObject* unit);
    void ClearBattleVar(E_Game_Camp_State camp);  // removes the side's units; its traps stay

    // --- Heroes bound to a tower
    const T_BuildingBindHeroLevelInfo* BuildingBindHero(const CBaseBuilding& tower);  // sums up their bonuses
    const T_BuildingBindHeroLevelInfo* GetBuildingBindHero(const CBaseObject& tower) const;
    // If the tower's heroes give it this bonus, its target takes more damage, and its previous target no
    // longer does. `ends`: the tower has fallen.
    void BuildingCastBuffer(const CBaseBuilding& tower, bool ends);

    // Whether the trap reaches the cell.
    bool GetTrapDetonate(const CBaseBuilding& trap, battle::Point cell) const;

private:
    struct Search;
    void release(CBaseObject& unit);        // the unit leaves the lists at the end of the AI step
    bool delBattleSort(CBaseObject& unit);  // removes a unit from the lists; true for a wall

    Region& m_region;
    AStarWalk& m_random;
    std::vector<const CBaseObject*> m_deleted;  // units that have died in this frame
    std::vector<CBaseObject*> m_released;       // units that leave the lists at the end of this AI step
    struct Fallen {
        CBaseObject* unit;
        int frame;
    };
    std::vector<Fallen> m_recycling;  // dead units that can still be found by id
    struct Bonus {
        T_BuildingBindHeroLevelInfo sum;
        CBaseObject* marked = nullptr;  // the tower's target, which takes more damage
    };
    std::map<uint16_t, Bonus> m_bonuses;  // by the tower's primary id
};
