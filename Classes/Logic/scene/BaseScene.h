// A map with a base of buildings on it: what all of these share.
#pragma once

#include "Classes/Logic/scene/IScene.h"
#include "Classes/Logic/scene/map/DefenseInfo.h"

class BaseScene : public IScene {
public:
    void SetMap(engine::Ptr<NormalMap> map) override;
    NormalMap* map() const { return GetMapLayer(); }

    // Also puts the camera back to the middle.
    void ResetAll() override;
    void SetNodePosiont(INode* node, float x, float y, int facing) override;
    void RemoveBase(INode* node) override;
    bool AddBuilding(Building* building, bool withEffect = false) override;
    void UpdateCapacity(Building* building) override { UdataBuildingCapacity(building); }
    void SetAdvancedStatus(Building* building, const std::array<uint8_t, 3>& levels) override;

    // The cells of all that stand there, seen from another origin.
    std::map<Building*, engine::Point> buildingCells(engine::Point origin = {}) const;

    // --- What covers the cells of the base
    void InitDefenseInfo();     // nothing stands there
    void MeasureDefenseInfo();  // another map lies under the same houses
    const DefenseInfo& GetDefenseInfo() const { return m_defence; }
    uint8_t GetCellValue(int column, int row) const { return m_defence.GetCellValue(column, row); }
    // For a building's node as it stands now. Walls join, and part again.
    void AddDefenseInfo(INode* node, const Building* building);
    void RemoveDefenseInfo(INode* node, const Building* building);
    // The ground on which no troops may land, for some seconds or, with 0, until it is hidden. The own base's
    // is white, an enemy's red.
    void ShowDefenseView(float seconds, bool own);
    void HideDefenseView(float seconds, bool own);

    // --- Who is there besides
    virtual INode* CreateNPC(int kind, engine::Point at);
    void DeleteNPC(INode* npc) { map()->RemoveNode(npc); }
    // Where those who walk into a building go.
    engine::Point GetNodeEnterPoint(const INode* node) const;
    engine::Point GetNodeEnterPointByData(const GameObject* object) const;

    // --- Marks
    // One node at a time hops and flashes.
    void SetSelectedStatus(INode* node, bool on);
    INode* selected() const { return m_selected; }
    void PlaySelectedAction(INode* node);
    // Shows where a finger has tapped. Column -1: the middle of the map.
    void AddPointAction(int node, int column, int row, float scale);
    void RemovePoint();
    void TargetTo(INode* node) override;

    void UdataBuildingCapacity(Building* building);

protected:
    void OnFrame(float dt) override;
    bool showAt(Building* building, int column, int row);
    // Where the front corner of a building's body stands.
    engine::Point frontCornerOf(const INode* node) const;
    // The selected node stands still again, as large as it is.
    void endHop();
    // It has been moved: it doesn't return to where it hopped.
    void forgetSelectedPosition() { m_hopsFrom = Nowhere; }
    // The picture of a wall piece, by its neighbours.
    void PlayWallStatus(INode* piece, int status);
    bool m_wallsPlay = true;

private:
    static constexpr engine::Point Nowhere{-1, -1};
    DefenseInfo::Cover coverOf(const INode* node, const Building& building) const;
    void joinWalls(INode* piece);
    int wallEffectOf(INode* piece) const;
    void stopWallEffect(INode* piece);

    DefenseInfo m_defence;
    engine::Weak<INode> m_point, m_selected;
    engine::Point m_hopsFrom = Nowhere;
    // Walls with an effect of their own take turns, the farthest first.
    std::vector<engine::Weak<INode>> m_playingWalls;
    size_t m_nextWall = 0;
    float m_untilWalls = 0;
    std::vector<engine::Weak<INode>> m_targets;
};
