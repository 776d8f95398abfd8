// Where the modes' maps meet the screens and owners of their modes. Each installs itself from its own front
// door; until then what is touched does nothing.
#pragma once

#include <functional>
#include <map>

#include "Classes/Data/GameStates.h"
#include "engine/base/Geometry.h"

class Building;
class LayoutOwner;
class NormalMap;
struct CellTypeInfo;

// The screen of team defend, to which the guard's ground and the room belong.
class TeamDefendScreen {
public:
    virtual ~TeamDefendScreen() = default;
    // --- The room: whether the player may choose one of its 16 places, and that he has.
    virtual bool CheckSetPos(int /*place*/) { return false; }
    virtual void SelectRoomPos(int /*place*/) {}
    // --- The guard's ground: which building is selected, null for none; and that one has come down
    // elsewhere.
    virtual void SetSelBuilding(Building* /*building*/) {}
    virtual void NodeOnMoveEnd() {}
};

struct SceneHub {
    static SceneHub& get();

    // Where heroes are placed on squares of the ground: the point on the map and the square. Beside all
    // squares (null) only the championship's line-up hears of it.
    std::map<E_Game_State, std::function<void(engine::Point at, const CellTypeInfo* square)>> squares;
    // On sand table and uncharted lands: the field's number.
    std::map<E_Game_State, std::function<void(int block)>> fields;
    // On an enemy's ground, while somebody attacks it.
    std::function<void(NormalMap& map, engine::Point at)> battlefield = [](NormalMap&, engine::Point) {};
    // What goes on in the houses of the home hill, which their marks and bubbles show.
    struct Houses {
        using Question = std::function<bool(const Building&)>;
        Question trains = [](const Building&) { return false; };       // a barracks
        Question wantsSpells = [](const Building&) { return false; };  // the pantry
        // The time that a pedlar needs in his tent; 0 for other houses.
        std::function<int(const Building&)> tentSeconds = [](const Building&) { return 0; };
        std::function<void(Building*)> gather = [](Building*) {};  // on a tap
    } houses;
    static inline TeamDefendScreen nobody;
    TeamDefendScreen* teamDefend = &nobody;

    // Whose bases the editors lay out. They are there before any editor is.
    LayoutOwner* homeLayouts = nullptr;
    LayoutOwner* worldBoss = nullptr;  // against him
};
