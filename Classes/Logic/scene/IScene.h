// A scene is a map with its rules: how it is shown, which nodes are on it, and what touches do. Several modes
// may share one.
#pragma once

#include <array>

#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/scene/map/NormalMap.h"

// How large a celebration is. The values are the statuses of the node that shows it.
enum class Celebration : int { Small, Medium, Large };

class IScene : public engine::Ref {
public:
    ~IScene() override;

    // Sets the map. Most scenes also choose the first view here.
    virtual void SetMap(engine::Ptr<NormalMap> map);
    // The map, or null if there is none yet.
    NormalMap* GetMapLayer() const { return m_map; }
    int GetMapId() const { return m_map ? m_map->GetMapId() : 0; }  // 0: no map yet
    // For battles: `step` is called each frame, with the seconds since the last frame.
    void SetEnterFrameCallback(const engine::Callback<void(float)>& step) { m_step = step; }

    // Removes all nodes from the map. Some scenes then show the map's own ones again.
    virtual void ResetAll();
    // Called for a tap, with the area or -1, a point of the map, and the node there or null.
    virtual void MapTouched(int /*area*/, int /*x*/, int /*y*/, INode* /*node*/) {}
    // Moves a node to a point of the map at once, and turns it to a `Facing`.
    virtual void SetNodePosiont(INode* node, float x, float y, int facing);
    // Called when a unit dies or a building is destroyed.
    virtual void RemoveBase(INode* /*node*/) {}
    // Shows a mark on a target.
    virtual void TargetTo(INode* /*node*/) {}

    // Shows a building. False if it can't be shown, as on most maps when its cells aren't free. `withEffect`
    // celebrates a building that needs no time to be built.
    virtual bool AddBuilding(Building*, bool /*withEffect*/ = false) { return false; }
    // Updates the picture of a building that shows how full it is.
    virtual void UpdateCapacity(Building*) {}
    // Shows the levels of the bonuses that a tower gets from its heroes of each quality; 0: none.
    virtual void SetAdvancedStatus(Building*, const std::array<uint8_t, 3>&) {}
    virtual void Reshow() {}  // updates signs and marks on the ground
    // Returns the present zoom in relation to that of `showMiddle`.
    float relativeZoom() const;

protected:
    virtual void OnFrame(float dt);
    // Shows the middle of the map, zoomed so that the map is as wide as `windows` windows. For the exceptions
    // see `NormalMap::zoomToWindows`.
    void showMiddle(float windows);
    // Shows the whole map, or as much of it as possible while it still fills the window.
    void showWhole();
    // Shows or hides a node. It isn't enough to call `setVisible`: the map shows all nodes again that aren't
    // `hidden`.
    static void setShown(INode* node, bool shown);
    // Celebrates a finished building at a point of the map. Returns the node that is played.
    INode* celebrate(Celebration size, engine::Point at, int layer = LayerByPosition);

private:
    engine::Ptr<NormalMap> m_map;
    float m_firstZoom = 0;  // the zoom that `showMiddle` has set; 0: none yet
    engine::Callback<void(float)> m_step;
};
