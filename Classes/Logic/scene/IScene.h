// A scene is one map with its rules: how it is shown, who stands where, and what a touch means. Each mode has
// one of its own.
#pragma once

#include <array>

#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/scene/map/NormalMap.h"

class IScene : public engine::Ref {
public:
    ~IScene() override;

    // Takes its map for good, and looks at it as the mode begins.
    virtual void SetMap(engine::Ptr<NormalMap> map);
    // What is put on the stage; null while there is none.
    NormalMap* GetMapLayer() const { return m_map; }
    int GetMapId() const { return m_map ? m_map->GetMapId() : 0; }  // 0 until a map has been read
    // What goes on there besides, each frame: a battle.
    void SetEnterFrameCallback(const engine::Callback<void(float)>& step) { m_step = step; }

    // Everybody off the map.
    virtual void ResetAll();
    // The area or -1, a point on the map, and who stands there or null.
    virtual void MapTouched(int /*area*/, int /*x*/, int /*y*/, INode* /*node*/) {}
    virtual void SetNodePosiont(INode* node, float x, float y, int facing);
    // A building has fallen: its ground can be walked on.
    virtual void RemoveBase(INode* /*node*/) {}
    // A mark on somebody's target.
    virtual void TargetTo(INode* /*node*/) {}

    // False, and nothing is shown, where its cells aren't free.
    virtual bool AddBuilding(Building*, bool /*withEffect*/ = false) { return false; }
    // Stores, mills and presses look as full as they are.
    virtual void UpdateCapacity(Building*) {}
    // Marks on a tower for the heroes bound to it: a level for each of three, 0 for none.
    virtual void SetAdvancedStatus(Building*, const std::array<uint8_t, 3>&) {}
    virtual void Reshow() {}
    // How much larger all is now than in the first view, once fingers have pinched the map.
    float relativeZoom() const;

protected:
    virtual void OnFrame(float dt) { m_step(dt); }
    // The map's middle, so near that the map is as wide as so many windows.
    void showMiddle(float windows);
    // The whole map, as far as it reaches.
    void showWhole();

private:
    engine::Ptr<NormalMap> m_map;
    float m_firstZoom = 0;
    engine::Callback<void(float)> m_step;
};
