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
    int cell() const { return GetBaseID(); }
    bool IsReachable() const { return m_reachable; }
    virtual void SetCanReach(bool reachable) = 0;

protected:
    GridField(E_GameObjectType type, int cell) : GameObject(type) { SetBaseID(uint16_t(cell)); }

    bool m_reachable = false;
};

class GridMapOwner : public PlayerBase {
public:
    enum LoaderState : uint8_t {
        Idle = 0,  // the map is closed
        Starts = 1,
        Loads = 2,
        Runs = 3,
        InBackground = 4,  // the map waits, for example during a battle
    };
    LoaderState GetLoaderState() const { return m_state; }
    // True while the map is open, the hero stands still, and the map has nothing else to show: then it
    // accepts taps, and handles messages that have waited.
    bool CanMsgExcute() const { return m_state == Runs && !m_moving && !isBusy(); }
    bool IsOperateable() const { return CanMsgExcute(); }
    int GetHeroCellID() const { return m_heroCell; }
    // Looks for the cells within reach if they have changed. If the hero stands still, handles the messages
    // that have waited.
    void update(float seconds) override;

    // --- Taps. `PickUpMapCell` collects what is ready on a field, or selects the field. `PickUpGameObject`
    // selects a field, and shows the path there.
    void PickUpMapCell(int cell);
    void PickUpGameObject(GameObject* field, bool wholeRow = false) override;

    // --- The path to a cell
    // `WayHere`: the hero is there. `WayNowhere`: he is outside the grid. `WayBlocked`: no path leads there.
    // `WayNotNow`: the map isn't open, or has no such field. `WayTooFar`: he lacks the stamina.
    enum Way { WayFree = 0, WayHere = 1, WayNowhere = 2, WayBlocked = 3, WayNotNow = 4, WayTooFar = 5 };
    Way MeasureMovePath(int cell, std::vector<int>& way) const;
    void MoveTo(int cell);
    void ClearMovePath();

protected:
    // `team`: the kind of line-up whose best hero is shown as the figure.
    GridMapOwner(OwnerKind kind, SceneKind scene, EType_Team team);

    // --- Different for each map
    virtual bool isBusy() const { return false; }
    virtual int stepsLeft() const = 0;  // steps for which the stamina lasts
    virtual void spendStamina() = 0;
    virtual GridField* fieldAt(int cell) const = 0;
    virtual bool gather(GameObject* /*field*/) { return false; }  // false: collects nothing
    virtual void selectionChanged(GameObject* /*from*/, GameObject* /*to*/) {}
    virtual void tellMove(int cell, int steps) = 0;
    virtual void arrived(GameObject* /*field*/) {}

    // --- Opening and leaving the map
    void enterMap();
    void openRegion();  // opens all fields that exist, so that the hero can walk on them
    void leaveMap();

    // --- The figure
    void placeFigure();
    INode* figure() const;
    void setHeroCell(int cell, bool placeFigure);

    // --- Lets the next `update` find the cells within reach again: all at once, or one step farther at a
    // time.
    enum AreaChange : uint8_t { AreaAtOnce = 1, AreaGrows = 2 };
    void areaChanged(AreaChange change) { m_areaChange |= change; }
    void stopArea();

    PuzzleScene* scene() const;  // null while it isn't loaded

    LoaderState m_state = Idle;
    bool m_figureChanged = false;
    PlayerMsgCache m_cache;

private:
    void updateArea();
    // Marks cells as reachable. If they are `complete`, it marks all others as unreachable.
    void areaFound(const std::vector<int>& cells, bool complete);
    void removeFigure();
    void showWay(int cell);
    void face(engine::Point from, engine::Point to);
    bool step();
    bool stepEnds(INode* node);
    void arrive();
    void stopWalking();
    void onFrame(float dt);

    SceneKind m_sceneKind;
    EType_Team m_team;
    int m_heroCell = 0;
    GameObject* m_figure = nullptr;
    std::vector<int> m_way;  // the path to the chosen field: its cells that the hero still has to walk
    bool m_moving = false;
    engine::Point m_lastCell;  // the figure's last position, in cells of the map

    uint8_t m_areaChange = 0;
    std::vector<int> m_area;
    PuzzleMapRegion m_region;
    engine::Ptr<AreaDetect> m_detect;
};
