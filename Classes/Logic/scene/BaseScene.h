// The base of all scenes whose map has a town on it.
#pragma once

#include "Classes/Logic/scene/IScene.h"
#include "Classes/Logic/scene/WallEffects.h"
#include "Classes/Logic/scene/map/DefenseInfo.h"

class BaseScene : public IScene {
public:
    void SetMap(engine::Ptr<NormalMap> map) override;
    NormalMap* map() const { return GetMapLayer(); }

    // Removes all nodes, and moves the camera back to the middle.
    void ResetAll() override;
    void SetNodePosiont(INode* node, float x, float y, int facing) override;
    void RemoveBase(INode* node) override;
    bool AddBuilding(Building* building, bool withEffect = false) override;
    void UpdateCapacity(Building* building) override { UdataBuildingCapacity(building); }
    void SetAdvancedStatus(Building* building, const std::array<uint8_t, 3>& levels) override;

    // Returns the cells of all buildings, counted from `origin`.
    std::map<Building*, engine::Point> buildingCells(engine::Point origin = {}) const;

    // --- What covers the cells of the town
    void InitDefenseInfo();     // marks all cells as free
    void MeasureDefenseInfo();  // adapts it to a new map under the same buildings
    const DefenseInfo& GetDefenseInfo() const { return m_defence; }
    // Returns a value that says what covers a cell. `DefenseInfo` explains the values.
    uint8_t GetCellValue(int column, int row) const { return m_defence.GetCellValue(column, row); }
    // Add and remove what a building's node covers at its present position. Walls are joined with those
    // beside them, or separated.
    void AddDefenseInfo(INode* node, const Building* building);
    void RemoveDefenseInfo(INode* node, const Building* building);
    static constexpr float DefenceFade = 2;  // seconds
    // Show where no troops may land: `ShowDefenseView` in red, `ShowOwnDefenseView` in white. The marks fade
    // in and out, each in `seconds`; red marks that are already shown only fade out. With 0 seconds, red
    // marks stay until `HideDefenseView` lets them fade out.
    void ShowDefenseView(float seconds = DefenceFade) { showDefence(seconds, Marks::Red); }
    void HideDefenseView(float seconds = DefenceFade);
    void ShowOwnDefenseView() { showDefence(DefenceFade, Marks::White); }

    // --- People in the town
    virtual INode* CreateNPC(int kind, engine::Point at);  // `kind`: the node id of the figure
    void DeleteNPC(INode* npc) { map()->RemoveNode(npc); }
    // Returns the point at which people enter a building.
    engine::Point GetNodeEnterPoint(const INode* node) const;
    engine::Point GetNodeEnterPointByData(const GameObject* object) const;

    // --- Marks
    // Selects a node, which hops once, and flashes until it is deselected. Only one node can be selected at a
    // time.
    void SetSelectedStatus(INode* node);
    void deselect();
    INode* selected() const { return m_selected; }
    void PlaySelectedAction(INode* node);  // plays the flash above a selected node, and nothing else
    // Shows a node on a cell, such as a hand that points at it; column -1: in the middle of the map. If such
    // a node is already shown, it only moves there.
    void AddPointAction(int node, int column, int row, float scale);
    void RemovePoint();
    void TargetTo(INode* node) override;

    void UdataBuildingCapacity(Building* building);  // does the same as `UpdateCapacity`

protected:
    void OnFrame(float dt) override;
    // Shows a building on these cells. Returns false if the cells aren't free.
    bool showAt(Building* building, int column, int row);
    // Whether the node is a piece of a wall; false for null.
    static bool isWallPiece(const INode* node);
    // Return points on the ground of a building: its front corner, and its middle. The building's road
    // doesn't count.
    engine::Point frontCornerOf(const INode* node) const;
    engine::Point groundMiddleOf(const INode* node, const AreaInfo& area) const;
    // Ends the hop of the selected node, which gets back its position and size.
    void endHop();
    // Call this after the selected node was moved, so that it doesn't return to where it hopped.
    void forgetSelectedPosition() { m_hopsFrom = Nowhere; }
    // Shows a wall piece with this `wallStatus`, which depends on the pieces beside it.
    void PlayWallStatus(INode* piece, int status);
    bool m_wallsPlay = true;  // whether walls show their effects

private:
    enum class Marks { Red, White };
    static constexpr engine::Point Nowhere{-1, -1};
    DefenseInfo::Cover coverOf(const INode* node, const Building& building) const;
    void showDefence(float seconds, Marks marks);
    void joinWalls(INode* piece);

    DefenseInfo m_defence;
    engine::Weak<INode> m_point, m_selected;  // `m_point`: the node that `AddPointAction` shows
    // Where the selected node lands after its hop; `Nowhere`: it doesn't hop.
    engine::Point m_hopsFrom = Nowhere;
    WallEffects m_wallEffects;
    std::vector<engine::Weak<INode>> m_targets;  // nodes with a mark of `TargetTo`
};
