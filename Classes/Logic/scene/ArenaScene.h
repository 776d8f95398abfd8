// The ground of two camps with a house at either end and marked squares between them, on which heroes are
// placed: the arena, and a second one for territories and the championship.
#pragma once

#include <vector>

#include "Classes/Logic/scene/IScene.h"
#include "Classes/Logic/scene/map/SceneMap.h"

// A square for one hero.
struct CellTypeInfo {
    int id = 0;
    MapSide side = MapSide::Left;
    int x = 0, y = 0, width = 0;  // its first cell, and how many it is wide
    engine::Weak<INode> marker;

    bool holds(engine::Point cell) const {
        return cell.x >= float(x) && cell.x < float(x + width) && cell.y >= float(y) &&
               cell.y < float(y + width);
    }
};

class ArenaScene : public IScene {
public:
    void SetMap(engine::Ptr<NormalMap> map) override;
    // Whoever has come is gone; houses and squares are there again.
    void ResetAll() override;
    void MapTouched(int area, int x, int y, INode* node) override;

    // --- Null where there is none.
    const CellTypeInfo* GetCellTypeInfo(int x, int y) const;  // under a point of the map, or under the thumb
    const CellTypeInfo* GetCellTypeInfoByCamp(MapSide side, int id) const;
    Building* GetMainBuilding(MapSide side) const;
    // A square's middle in the window; without such a square that of what is seen.
    engine::Point GetCellPosition(MapSide side, int id) const;

    void SetHeroBaseVisible(MapSide side, bool visible);
    // The crowd cheers.
    void PlayMapNode();
    // From the left side to the right one.
    void CameraMoveToRight(float seconds);
    // For a fight: everybody's square, and where they meet.
    void showBothSides();

private:
    engine::Point middleOf(const CellTypeInfo& square) const;  // on the map
    void layOut();
    void build(MapSide side);
    void markSquares(MapSide side);

    std::vector<CellTypeInfo> m_squares;
    std::map<MapSide, std::vector<engine::Ptr<INode>>> m_buildings;
    engine::Point m_middle;  // of what is seen while somebody places his heroes,
    float m_zoom = 0;        // and how large
};
