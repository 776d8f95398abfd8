// The units of one battle, and the map that they walk on. Creates units from the static tables, and from what
// their owners send along. RegionHeroes.cpp has the values of heroes, and the heroes bound to towers.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "Classes/Battle/kernel/AStarWalk.h"
#include "Classes/Battle/kernel/HeroData.h"
#include "Classes/Battle/kernel/SceneStage.h"
#include "Classes/Battle/kernel/Tables.h"
#include "Classes/Battle/kernel/Units.h"

// A building, as the server sends it.
struct EctypeBuilding {
    int32_t value = 0;  // what it stores, or the id of its hero
    uint16_t id = 0;
    int16_t x = 0, y = 0;  // its first cell
    uint8_t level = 0;     // counts from 0
    uint8_t staticId = 0;
};

// What a tower gains from its bound heroes of one quality.
struct BoundHeroes {
    uint8_t kind = 0;                                  // the tower's kind
    uint8_t slot = 0;                                  // the heroes' quality
    int32_t exp = 0;                                   // the experience that all of them give the tower
    const T_BuildingBindHeroLevelInfo* row = nullptr;  // null below the first level
};

class Region {
public:
    Region(const BattleTables& tables, AStarWalk& walk);

    void InitRegionInfo(const CBaseAreaInfo& area) { stage.SetAreaInfo(area); }
    void ClearRegionInfo();

    SceneStage stage;
    // Units on the field, in the order in which they came. Dead units leave their list, except pets and
    // attackers who may be revived, but all records stay to the end of the battle: spells and shots may still
    // point to them.
    std::vector<CBaseBuilding*> buildings;
    std::vector<CBaseSoldier*> soldiers, heroes, pets, protectors;
    // Sums over all heroes whom the attacker could send, even those who don't enter.
    int32_t attackerHeroPower = 0, attackerHeroLevel = 0;

    // --- Finding units. Null for ids that are unknown or forgotten.
    CBaseObject* GetBaseObject(uint16_t primaryId) const;
    CBaseBuilding* GetBaseBuilding(uint16_t id) const;  // by the id in its base
    CBaseSoldier* GetBaseHero(uint16_t heroId, E_Game_Camp_State camp) const;
    CBaseSoldier* GetBaseProtector(int64_t owner) const;
    // Returns the building where a defending hero has his post; null if he has none.
    CBaseBuilding* siteOf(const CBaseSoldier& hero) const;

    // --- Creating units. Null if the battle has had too many, or if a building's id is taken. `shown`: see
    // `CBaseObject::gameObject`; may be null.
    CBaseBuilding* PushDefenderBuilding(const EctypeBuilding& entry, GameObject* shown);
    CBaseSoldier* PushSoldier(uint16_t barracks, uint16_t staticId, uint8_t level, GameObject* shown);
    // Null for a hero whose building is something else than a hero site.
    CBaseSoldier* PushAttackerHero(const QZ_Hero_Data& data, GameObject* shown);
    // If the hero's building isn't a hero site, he is added without a building.
    CBaseSoldier* PushDefenderHero(const QZ_Hero_Data& data, GameObject* shown);
    // For summoned heroes, who may have no building.
    CBaseSoldier* CreateHero(const QZ_Hero_Data& data, GameObject* shown, E_Game_Camp_State camp);
    CBaseSoldier* CreatePet(const QZ_Hero_Data& data, GameObject* shown, E_Game_Camp_State camp);
    CBaseSoldier* PushProtector(const QZ_Hero_Data& data, GameObject* shown, E_Game_Camp_State camp);
    // Adds a hero who stays inside his building.
    CBaseSoldier* PushHeroBindBuild(const QZ_Hero_Data& data, GameObject* shown);

    // Returns the data with which a hero was created, for his set-up; from the second call on nothing.
    std::optional<QZ_Hero_Data> takeHeroData(const CBaseSoldier& hero);

    // --- Removing units
    void leaveField(CBaseObject& unit);            // removes the unit from its list
    void forget(const CBaseObject& unit);          // from now on it can't be found by id
    void RemoveBuilding(CBaseBuilding& building);  // frees its cells, so that units can walk there

    // --- Heroes bound to a tower, as the server sends them: by id, or as one level for each quality.
    void Server_RespBuildingBindHero(uint16_t building, std::span<const uint8_t> ids);
    void AddBuildingBindHeroLevel(uint16_t building, std::span<const uint8_t, 3> levels);
    const std::vector<BoundHeroes>& GetBuildingBindHeroLevelInfo(uint16_t building) const;

    // --- The ground
    const battle::Grid& GetObstacle() const { return m_grid; }
    // Returns the grid's byte for a position on the map; -1 outside of the grid.
    int GetObstacleInfo(battle::Point at) const;
    void Walk();  // moves all units by a frame
    // Returns a random cell near the edge of the map, where a wave arrives.
    battle::Point GetRandPos();
    battle::Point GetRandPos2(battle::Point cell);  // `cell`, moved by up to two cells along the edge

private:
    // The ids after `BeforeFirstId`, up to `LastId`, are each given at most once in a battle.
    static constexpr uint16_t BeforeFirstId = 50, LastId = 65'534;
    bool full() const { return m_lastId == LastId; }
    template <class Unit>
    Unit* add(std::unique_ptr<Unit> unit);
    CBaseSoldier* CreateBaseSoldier(UnitType type);
    CBaseSoldier* CreateBaseHero(const QZ_Hero_Data& data, E_Game_Camp_State camp);
    void SetObstacleInfo(CBaseBuilding& building, bool add);  // marks or frees the cells under the building

    // Completes a hero or pet, and puts him on this list of units on the field.
    void enter(std::vector<CBaseSoldier*>& list, CBaseSoldier& hero, const QZ_Hero_Data& data);
    // Sets who the hero is, his skill, and how he moves.
    void describe(CBaseSoldier& hero, const QZ_Hero_Data& data, GameObject* shown);
    // Reads his family, race, talents, and the values that decide whether blows hit.
    void ObjectInfo(CBaseSoldier& hero);
    void Posy(CBaseSoldier& hero, const QZ_Hero_Data& data);  // adds what equipment and talents give
    // Adds a talent. If the hero has one of the same family, the one with the higher level stays.
    void AddTalentSkill(uint16_t skill, CBaseSoldier& hero);

    int towerKindOf(uint16_t building) const;  // -1 for buildings that no hero can strengthen

    const BattleTables& m_tables;
    AStarWalk& m_walk;
    battle::Grid m_grid{};
    uint16_t m_lastId;  // the id that was given last

    std::vector<std::unique_ptr<CBaseObject>> m_records;
    std::map<uint16_t, CBaseObject*> m_byPrimaryId;
    std::map<uint16_t, CBaseBuilding*> m_buildings;  // by the id in their base
    std::map<uint32_t, uint16_t> m_heroes;           // hero id and camp -> primary id
    std::map<int64_t, CBaseSoldier*> m_protectors;   // by owner
    std::map<uint16_t, QZ_Hero_Data> m_heroData;     // by primary id
    // The heroes bound to a tower, by its id in its base.
    std::map<uint16_t, std::vector<BoundHeroes>> m_bound;
};
