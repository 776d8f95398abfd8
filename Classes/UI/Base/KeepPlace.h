// Where a list stands: while somebody reads it and it is filled anew, and when one row matters most.
#pragma once

#include <algorithm>

#include "Classes/Widgets/D_ListBox.h"

// A new last row. Whoever reads the last ones goes along, and nobody else is pulled away from his.
inline D_Canvas* appendInPlace(D_ListBox* list) {
    const engine::Point offset = list->Count() ? list->GetViewOffset() : engine::Point();
    D_Canvas* row = list->Append(true);
    const float height = row ? row->getContentSize().height : 0;
    if (offset.y < -height / 2) list->AdjustViewOffset({offset.x, offset.y - height});
    return row;
}

// What stands at the top of the view stays there, however many rows have come or gone below.
inline void buildInPlace(D_ListBox* list, int rows) {
    const int before = list->Count();
    engine::Point offset = list->GetViewOffset();
    // Offsets are counted from the last row.
    if (before) offset.y -= float(rows - before) * list->Data(0)->getContentSize().height;
    list->Build(rows, before > 0, offset);
}

// The same for a list that is emptied and gets its rows one by one.
template <class Fill>
void refillInPlace(D_ListBox* list, Fill fill) {
    const int before = list->Count();
    const engine::Point offset = list->GetViewOffset();
    fill();
    if (!before || !list->Count()) return;
    const float more = float(list->Count() - before) * list->Data(0)->getContentSize().height;
    list->AdjustViewOffset({offset.x, offset.y - more});
}

// The row at the edge of the view, clear of the shade there, as far as enough others follow to fill the view.
inline void scrollTo(D_ListBox* list, int row, bool animated = false) {
    const engine::Point before = list->GetViewOffset();
    list->AdjustViewAtIndex(row);
    const engine::Point least = list->table()->minOffset(), most = list->table()->maxOffset();
    engine::Point offset = list->GetViewOffset() - engine::Point{0, list->ShadeAbove()};
    offset = {std::clamp(offset.x, least.x, most.x), std::clamp(offset.y, least.y, most.y)};
    if (animated) list->AdjustViewOffset(before);
    list->table()->setContentOffset(offset, animated);
}
