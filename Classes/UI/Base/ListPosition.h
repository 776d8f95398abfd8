// Where a list stands: while somebody reads it and it is filled anew, and when one row matters most.
#pragma once

#include <algorithm>

#include "Classes/Widgets/D_ListBox.h"

// What another row at the end moves those that are there: offsets are counted from the last one, and in a line of cards
// from the left.
inline engine::Point rowOffset(const D_ListBox* list) {
    const engine::Size row = list->Count() ? list->Data(0)->getContentSize() : engine::Size();
    if (list->GetDirection()) return {0, -row.height};
    return {list->table()->GetHFillOrder() == FillRightLeft ? -row.width : 0, 0};
}

// As far as enough rows follow to fill the view.
inline engine::Point withinRows(const D_ListBox* list, engine::Point offset) {
    const engine::Point least = list->table()->minOffset(), most = list->table()->maxOffset();
    return {std::clamp(offset.x, least.x, most.x), std::clamp(offset.y, least.y, most.y)};
}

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
    const engine::Point offset = list->GetViewOffset() + rowOffset(list) * float(rows - before);
    list->Build(rows, before > 0, offset);
}

// The same for a list that is emptied and gets its rows one by one.
template <class Fill>
void refillInPlace(D_ListBox* list, Fill fill) {
    const int before = list->Count();
    const engine::Point offset = list->GetViewOffset();
    fill();
    if (!before || !list->Count()) return;
    list->AdjustViewOffset(withinRows(list, offset + rowOffset(list) * float(list->Count() - before)));
}

// The row at the edge of the view, clear of the shade there.
inline void scrollTo(D_ListBox* list, int row, bool animated = false) {
    const engine::Point before = list->GetViewOffset();
    list->AdjustViewAtIndex(row);
    const engine::Point offset = withinRows(list, list->GetViewOffset() + list->ShadeBefore());
    if (animated) list->AdjustViewOffset(before);
    list->table()->setContentOffset(offset, animated);
}
