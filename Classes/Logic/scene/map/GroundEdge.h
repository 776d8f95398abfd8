// The outermost cells of a map, where attackers can land however close a building is.
#pragma once

constexpr int GroundEdge = 2;  // width in cells
constexpr int HillCells = 84;  // width and height of a town's map

constexpr bool isAtEdge(int column, int row, int columns, int rows) {
    return column < GroundEdge || column >= columns - GroundEdge || row < GroundEdge ||
           row >= rows - GroundEdge;
}
