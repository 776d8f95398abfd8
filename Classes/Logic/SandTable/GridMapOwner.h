// The base of the sand table and the uncharted lands: the player moves a hero over a map of fields. He taps a
// field, sees the path there, and can let the hero walk it.
#pragma once

#include <vector>

#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/Player/PlayerBase.h"
#include "Classes/Logic/SandTable/PlayerMsgCache.h"
#include "Classes/Logic/SandTable/PuzzleMapRegion.h"

class PuzzleScene;

// A field of such a map.
class GridField : public GameObject {
public:
    // The number of the field's cell in `PuzzleMapRegion`, and of its block in `PuzzleScene`.
    int cell() const { return GetBaseID(); }
    // Whether the hero's stamina lasts for the path to the field. Other fields are drawn in another colour.
    bool IsReachable() const { return m_reachable; }
    virtual void SetCanReach(bool reachable) = 0;

protected:
    GridField(E_GameObjectType type, int cell) : GameObject(type) { SetBaseID(uint16_t(cell)); }

    bool m_reachable = false;
};

class GridMapOwner : public PlayerBase {
public:
    enum LoaderState : uint8_t {
        Idle,  // the map is closed
        Loads,
        Runs,
        InBackground,  // the map waits, for example during a battle
    };
    LoaderState GetLoaderState() const { return m_state; }
    // Both return true while the map is open, the hero stands still, and the map has nothing else to show:
    // then it accepts taps, and handles messages that have waited.
    bool CanMsgExcute() const { return m_state == Runs && !m_moving && !isBusy(); }
    bool IsOperateable() const { return CanMsgExcute(); }
    int GetHeroCellID() const { return m_heroCell; }
    // Looks for the cells within reach if they have changed. If the hero stands still, handles the messages
    // that have waited.
    void update(float seconds) override;

    // --- Taps
    // Collects what is ready on a field; if nothing is, selects the field.
    void PickUpMapCell(int cell);
    // Selects a field and shows the path there; null: selects nothing. `wholeRow` only matters for walls.
    void PickUpGameObject(GameObject* field, bool wholeRow = false) override;

    // --- The path to a cell
    enum Way {
        WayFree,
        WayHere,     // the hero is already on this cell
        WayNowhere,  // the hero or the cell is outside the grid
        WayBlocked,  // no path leads there
        WayNotNow,   // the map isn't open, or has no such field
        WayTooFar,   // the hero lacks the stamina
    };
    // Sets `way` to the cells of the path, without the hero's own. Without a path it is empty.
    Way MeasureMovePath(int cell, std::vector<int>& way) const;
    void MoveTo(int cell);  // lets the hero walk to the selected field
    void ClearMovePath();   // removes the path from the map; a walking hero takes no further step

protected:
    // `team`: the kind of line-up whose best hero is shown as the figure.
    GridMapOwner(OwnerKind kind, SceneKind scene, EType_Team team);

    // --- Different for each map
    // Whether the map shows something that the player has to see first.
    virtual bool isBusy() const { return false; }
    virtual int stepsLeft() const = 0;               // steps for which the stamina lasts
    virtual void spendStamina() = 0;                 // subtracts the stamina for one step
    virtual GridField* fieldAt(int cell) const = 0;  // null: the cell has no field
    // Collects what is ready on a field. Returns false if nothing is ready.
    virtual bool gather(GameObject* /*field*/) { return false; }
    // Called when the selection changes from one field to another; null: no field.
    virtual void selectionChanged(GameObject* /*from*/, GameObject* /*to*/) {}
    // Tells the server that the hero begins to walk.
    virtual void tellMove(int cell, int steps) = 0;
    // Called when the hero has reached the end of his path.
    virtual void arrived(GameObject* /*field*/) {}

    // --- Opening and leaving the map
    void enterMap();
    void openRegion();  // opens all fields that exist, so that the hero can walk on them
    void leaveMap();

    // --- The figure: the hero on the map
    void placeFigure();  // shows the line-up's best hero as the figure, in place of the last figure
    INode* figure() const;
    void setHeroCell(int cell);  // sets the hero's cell, but doesn't move the figure
    void moveFigure();           // places the figure on the hero's cell at once

    // --- The cells within reach
    // Lets the next `update` find these cells again: all at once, or one step farther at a time.
    enum AreaChange : uint8_t { AreaAtOnce = 1, AreaGrows = 2 };
    void areaChanged(AreaChange change) { m_areaChange |= change; }
    void stopArea();

    PuzzleScene* scene() const;  // null while it isn't loaded

    LoaderState m_state = Idle;
    // The line-up has changed: `update` calls `placeFigure` as soon as the hero stands still.
    bool m_figureChanged = false;
    PlayerMsgCache m_cache;  // messages that wait until `CanMsgExcute` returns true

private:
    void updateArea();
    // Marks the fields of `m_area` as reachable. If the search has ended, marks all others as unreachable.
    enum Search : bool { GoesOn, HasEnded };
    void markArea(Search search);
    void removeFigure();
    void showWay(int cell);      // draws the path to a cell as dots
    bool step();                 // begins the next step of `m_way`; false: the hero can't take it
    bool stepEnds(INode* node);  // called when the figure has finished a step; the result isn't used
    void arrive();
    void stopWalking();
    void clearPassed(float dt);  // removes the dots behind the walking hero

    SceneKind m_sceneKind;
    EType_Team m_team;
    int m_heroCell = 0;
    GameObject* m_figure = nullptr;
    std::vector<int> m_way;  // the path to the selected field: its cells that the hero still has to walk
    bool m_moving = false;   // whether the hero walks; if so, `m_way` has cells
    // The figure's last position, in the small cells of `MapGrid`, of which each field covers several.
    engine::Point m_lastMapCell;

    uint8_t m_areaChange = 0;  // flags of `AreaChange`
    std::vector<int> m_area;   // the cells within reach that were found so far
    PuzzleMapRegion m_region;
    engine::Ptr<AreaDetect> m_detect;
};
