// Whoever leads a hero over a map that is uncovered block by block: at the sand table, and in the uncharted
// lands. He touches a field, sees the way there, and walks it step by step, as far as his stamina goes.
#pragma once

#include <vector>

#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/Player/PlayerBase.h"
#include "Classes/Logic/SandTable/PlayerMsgCache.h"
#include "Classes/Logic/SandTable/PuzzleMapRegion.h"

class PuzzleScene;

// A block of such a map.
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
        InBackground = 4,  // he fights elsewhere, and the map waits
    };
    LoaderState GetLoaderState() const { return m_state; }
    // Nothing moves: touches count, and answers are read.
    bool CanMsgExcute() const { return m_state == Runs && !m_moving && !isBusy(); }
    bool IsOperateable() const { return CanMsgExcute(); }
    int GetHeroCellID() const { return m_heroCell; }
    // Reads what has waited until he stands still.
    void update(float seconds) override;

    // --- A field is touched: it gives what is ready there, or is selected and shows the way to it.
    void PickUpMapCell(int cell);
    void PickUpGameObject(GameObject* field, bool flag) override;

    // --- The way to a cell
    enum Way { WayFree = 0, WayHere = 1, WayNowhere = 2, WayBlocked = 3, WayNotNow = 4, WayTooFar = 5 };
    Way MeasureMovePath(int cell, std::vector<int>& way) const;
    void MoveTo(int cell);
    void ClearMovePath();

protected:
    // The figure has the look of the best hero in his active line-up of that kind.
    GridMapOwner(OwnerKind kind, SceneKind scene, EType_Team team);

    // --- What is different from map to map
    virtual bool isBusy() const { return false; }
    virtual int stepsLeft() const = 0;  // for which his stamina lasts
    virtual void spendStamina() = 0;
    virtual GridField* fieldAt(int cell) const = 0;
    virtual bool gather(GameObject* /*field*/) { return false; }  // false: nothing is ready there
    virtual void selectionChanged(GameObject* /*from*/, GameObject* /*to*/) {}
    virtual void tellMove(int cell, int steps) = 0;
    virtual void arrived(GameObject* /*field*/) {}

    // --- The map is ready for him, or goes
    void enterMap();
    void openRegion();  // all fields that there are can be walked on
    void leaveMap();

    // --- The figure
    void placeFigure();
    INode* figure() const;
    void setHeroCell(int cell, bool placeFigure);

    // --- What can be reached is looked for again: at once, or growing from step to step.
    enum AreaChange : uint8_t { AreaAtOnce = 1, AreaGrows = 2 };
    void areaChanged(AreaChange change) { m_areaChange |= change; }
    void stopArea();

    PuzzleScene* scene() const;  // null while it isn't there

    LoaderState m_state = Idle;
    bool m_figureChanged = false;
    PlayerMsgCache m_cache;

private:
    void updateArea();
    // Some more cells, or with all of them known, who isn't among them any more.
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
    std::vector<int> m_way;  // cells still to walk
    bool m_moving = false;
    engine::Point m_lastCell;  // of the map, that the figure has passed

    uint8_t m_areaChange = 0;
    std::vector<int> m_area;
    PuzzleMapRegion m_region;
    engine::Ptr<AreaDetect> m_detect;
};
