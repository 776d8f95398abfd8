// The base of the sand table and the uncharted lands: the player moves a hero over a map that opens field by
// field. He taps a field, sees the path there, and the hero walks it step by step, as far as his stamina
// lasts.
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
        InBackground = 4,  // the map waits while the player fights
    };
    LoaderState GetLoaderState() const { return m_state; }
    // True while nothing moves: then taps are accepted, and messages handled.
    bool CanMsgExcute() const { return m_state == Runs && !m_moving && !isBusy(); }
    bool IsOperateable() const { return CanMsgExcute(); }
    int GetHeroCellID() const { return m_heroCell; }
    // Handles messages that have waited until the hero stands still.
    void update(float seconds) override;

    // --- Called when a field is tapped: collects what is ready there, or selects it and shows the path.
    void PickUpMapCell(int cell);
    void PickUpGameObject(GameObject* field, bool wholeRow) override;

    // --- The path to a cell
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
    virtual bool gather(GameObject* /*field*/) { return false; }  // false: nothing is ready there
    virtual void selectionChanged(GameObject* /*from*/, GameObject* /*to*/) {}
    virtual void tellMove(int cell, int steps) = 0;
    virtual void arrived(GameObject* /*field*/) {}

    // --- Called when the map has been loaded, and when it closes
    void enterMap();
    void openRegion();  // opens all fields that exist, so that the hero can walk on them
    void leaveMap();

    // --- The figure
    void placeFigure();
    INode* figure() const;
    void setHeroCell(int cell, bool placeFigure);

    // --- Finds the cells within reach again: all at once, or one step farther at a time.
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
    std::vector<int> m_way;  // cells that the hero still has to walk
    bool m_moving = false;
    engine::Point m_lastCell;  // the last cell of the path that the figure has passed

    uint8_t m_areaChange = 0;
    std::vector<int> m_area;
    PuzzleMapRegion m_region;
    engine::Ptr<AreaDetect> m_detect;
};
