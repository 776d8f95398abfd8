// Keeps the scroll position of a list that is filled again, and scrolls to a row.
#pragma once

#include <algorithm>

#include "Classes/Widgets/D_ListBox.h"

// How far another row at the end moves the others: scroll offsets are measured from the last row, in a
// horizontal list from the left.
inline engine::Point rowOffset(const D_ListBox* list) {
    const engine::Size row = list->Count() ? list->Data(0)->getContentSize() : engine::Size();
    if (list->GetDirection()) return {0, -row.height};
    return {list->table()->GetHFillOrder() == FillRightLeft ? -row.width : 0, 0};
}

// Limits a scroll offset, so that rows fill the view.
inline engine::Point withinRows(const D_ListBox* list, engine::Point offset) {
    const engine::Point least = list->table()->minOffset(), most = list->table()->maxOffset();
    return {std::clamp(offset.x, least.x, most.x), std::clamp(offset.y, least.y, most.y)};
}

// Adds a row at the end. If the last rows are in view, the list scrolls to the new one, else it doesn't move.
inline D_Canvas* appendInPlace(D_ListBox* list) {
    const engine::Point offset = list->Count() ? list->GetViewOffset() : engine::Point();
    D_Canvas* row = list->Append(true);
    const float height = row ? row->getContentSize().height : 0;
    if (offset.y < -height / 2) list->AdjustViewOffset({offset.x, offset.y - height});
    return row;
}

// Builds a list again, with `rows` rows. The row at the top of the view stays there, however many are added
// or removed below.
inline void buildInPlace(D_ListBox* list, int rows) {
    const int before = list->Count();
    const engine::Point offset = list->GetViewOffset() + rowOffset(list) * float(rows - before);
    list->Build(rows, before > 0, offset);
}

// Does the same for a list that `fill` empties and fills row by row.
template <class Fill>
void refillInPlace(D_ListBox* list, Fill fill) {
    const int before = list->Count();
    const engine::Point offset = list->GetViewOffset();
    fill();
    if (!before || !list->Count()) return;
    list->AdjustViewOffset(withinRows(list, offset + rowOffset(list) * float(list->Count() - before)));
}

// Scrolls a row to the beginning of the view, but not under the shadow at the list's edge.
inline void scrollTo(D_ListBox* list, int row, bool animated = false) {
    const engine::Point before = list->GetViewOffset();
    list->AdjustViewAtIndex(row);
    const engine::Point offset = withinRows(list, list->GetViewOffset() + list->ShadeBefore());
    if (animated) list->AdjustViewOffset(before);
    list->table()->setContentOffset(offset, animated);
}
