// Connects the maps with the screens and owners of their modes, which install themselves here.
#pragma once

#include <functional>
#include <map>

#include "Classes/Data/GameStates.h"
#include "engine/base/Geometry.h"

class Building;
class LayoutOwner;
class NormalMap;
struct CellTypeInfo;

// The screen of team defence. It handles the player's layout and the room.
class TeamDefendScreen {
public:
    virtual ~TeamDefendScreen() = default;
    // --- The room
    // Whether the player may choose this place, one of 16.
    virtual bool CheckSetPos(int /*place*/) { return false; }
    // Called when the player has chosen a place.
    virtual void SelectRoomPos(int /*place*/) {}
    // --- The layout
    // Called when the player has selected a building; null: he has deselected it.
    virtual void SetSelBuilding(Building* /*building*/) {}
    // Called when a building was put down, perhaps on its old cells.
    virtual void NodeOnMoveEnd() {}
};

struct SceneHub {
    static SceneHub& get();  // defined in SceneManager.cpp

    // Called for taps on maps with squares for heroes, with the point on the map and the square. Taps beside
    // all squares (null) are only reported in the championship's line-up.
    std::map<E_Game_State, std::function<void(engine::Point at, const CellTypeInfo* square)>> squares;
    // Called for taps on the sand table and in the uncharted lands, with the number of the block; -1 outside
    // of the map.
    std::map<E_Game_State, std::function<void(int block)>> fields;
    // Called for taps on the map of a `BattleScene`, except in visits.
    std::function<void(NormalMap& map, engine::Point at)> battlefield = [](NormalMap&, engine::Point) {};
    // The state of buildings in the town, which their marks and bubbles show.
    struct Houses {
        using Question = std::function<bool(const Building&)>;
        Question trains = [](const Building&) { return false; };       // whether a barracks is training
        Question wantsSpells = [](const Building&) { return false; };  // whether the Spell Kitchen has room
        // Seconds that the goblin in this building needs for his work; 0 if none is there.
        std::function<int(const Building&)> tentSeconds = [](const Building&) { return 0; };
        // Called when the bubble of a Penny Mill or Dew Press is tapped.
        std::function<void(Building*)> gather = [](Building*) {};
    } houses;
    static inline TeamDefendScreen nobody;  // used until a screen is set; does nothing
    TeamDefendScreen* teamDefend = &nobody;

    // The owners of the layouts that the editors change. They have to be set before an editor opens.
    LayoutOwner* homeLayouts = nullptr;
    LayoutOwner* worldBoss = nullptr;  // the layout against the world boss's legion
};
