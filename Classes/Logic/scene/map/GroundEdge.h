// The outermost cells of a map. No building can be there, and attackers can always land there, however close
// a building is.
#pragma once

constexpr int GroundEdge = 2;
constexpr int HillCells = 84;  // width and height of a town's map

constexpr bool isAtEdge(int column, int row, int columns, int rows) {
    return column < GroundEdge || column >= columns - GroundEdge || row < GroundEdge ||
           row >= rows - GroundEdge;
}
