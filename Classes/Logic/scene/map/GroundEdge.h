// The outermost cells of a map, where attackers can land even beside a building, and the size of a town's
// map.
#pragma once

constexpr int GroundEdge = 2;  // width in cells
constexpr int HillCells = 84;  // width and height of a town's map

// Whether a cell belongs to the edge of a map with `columns` × `rows` cells.
constexpr bool isAtEdge(int column, int row, int columns, int rows) {
    return column < GroundEdge || column >= columns - GroundEdge || row < GroundEdge ||
           row >= rows - GroundEdge;
}
