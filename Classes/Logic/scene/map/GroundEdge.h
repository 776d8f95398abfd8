// The outermost cells of a ground. No house stands there, and they are always free to land on, however close one is:
// whoever comes, comes from there.
#pragma once

constexpr int GroundEdge = 2;
constexpr int HillCells = 84;  // of a town's ground, each way

constexpr bool isAtEdge(int column, int row, int columns, int rows) {
    return column < GroundEdge || column >= columns - GroundEdge || row < GroundEdge ||
           row >= rows - GroundEdge;
}
