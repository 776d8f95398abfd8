// A map with a building at each end and marked squares between them, on which heroes are placed: for the
// arena, territories and the championship.
#pragma once

#include <map>
#include <vector>

#include "Classes/Logic/scene/IScene.h"
#include "Classes/Logic/scene/map/SceneMap.h"

// A square for one hero.
struct CellTypeInfo {
    int id = 0;  // the square's number among those of its side
    MapSide side = MapSide::Left;
    int x = 0, y = 0, width = 0;  // the first cell, and the width in cells
    engine::Weak<INode> marker;   // the square's picture on the ground

    bool holds(engine::Point cell) const {
        return cell.x >= float(x) && cell.x < float(x + width) && cell.y >= float(y) &&
               cell.y < float(y + width);
    }
};

class ArenaScene : public IScene {
public:
    void SetMap(engine::Ptr<NormalMap> map) override;
    // Removes all nodes, then adds the buildings and squares again.
    void ResetAll() override;
    void MapTouched(int area, int x, int y, INode* node) override;

    // --- Squares and buildings; null if there is none
    // Returns the square at a point of the map, or else the nearest square whose middle is within half a
    // thumb's width of the point.
    const CellTypeInfo* GetCellTypeInfo(int x, int y) const;
    const CellTypeInfo* GetCellTypeInfoByCamp(MapSide side, int id) const;
    Building* GetMainBuilding(MapSide side) const;  // the first building of this side in the map's file
    // Returns the middle of a square in the window; for unknown squares, the middle of the first view.
    engine::Point GetCellPosition(MapSide side, int id) const;

    // Shows or hides the markers of a side's squares.
    void SetHeroBaseVisible(MapSide side, bool visible);
    // Lets the spectators cheer.
    void PlayMapNode();
    // Moves the camera to the right side.
    void CameraMoveToRight(float seconds);
    // For a fight: moves the camera so that the squares of both sides are in view.
    void showBothSides();

private:
    engine::Point middleOf(const CellTypeInfo& square) const;  // on the map
    void layOut();
    void build(MapSide side);
    void markSquares(MapSide side);

    std::vector<CellTypeInfo> m_squares;
    std::map<MapSide, std::vector<engine::Ptr<INode>>> m_buildings;
    engine::Point m_middle;  // middle of the first view
    float m_zoom = 0;        // zoom of that view
};
