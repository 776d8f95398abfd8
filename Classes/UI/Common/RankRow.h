// A row of a ranking: place, name and points.
//
//     <Canvas Name="RankCanvas" … W="880" H="66" Style="base/rank_row.xml"/>
//     showRank(row->Find<D_Canvas>("RankCanvas"),
//              {.rank = m_pager.rank(i), .name = text(m.name), .points = m.points, .isOwn = isMe});
#pragma once

#include <cstdint>
#include <string>

class D_Canvas;
class D_Control;
class D_ListBox;

struct RankRow {
    int rank = 0;      // the place, from 1
    std::string name;  // empty for unknown players
    int64_t points = 0;
    bool isOwn = false;  // the player's own row, which is marked
};
void showRank(D_Canvas* row, const RankRow& rank);

// Makes room for `own`, which shows the player's own rank below the list. If `row` isn't -1, the list itself
// contains this rank in that row: hides `own`, gives its space to the list, and scrolls to the row.
void makeRoomForOwn(D_Control* own, D_ListBox* list, int row);
