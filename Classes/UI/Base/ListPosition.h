// Keeps the scroll position of a list that is filled again, and scrolls to a row.
#pragma once

#include "Classes/Widgets/D_ListBox.h"

// How far another row at the end moves the others: scroll offsets are measured from the last row, in a
// horizontal list from the left.
engine::Point rowOffset(const D_ListBox* list);

// Limits a scroll offset, so that rows fill the view.
engine::Point withinRows(const D_ListBox* list, engine::Point offset);

// Adds a row at the end of a vertical list. If the last row is in view, the list scrolls to the new one, else
// it doesn't move.
D_Canvas* appendInPlace(D_ListBox* list);

// Builds a list again, with `rows` rows. The row at the top of the view stays there, unless too few are left
// below it.
void buildInPlace(D_ListBox* list, int rows);

// Keeps the row at the top of the view in its place while `fill` empties the list and fills it row by row.
template <class Fill>
void refillInPlace(D_ListBox* list, Fill fill) {
    const int before = list->Count();
    const engine::Point offset = list->GetViewOffset();
    fill();
    if (!before || !list->Count()) return;
    list->AdjustViewOffset(withinRows(list, offset + rowOffset(list) * float(list->Count() - before)));
}

// Scrolls a row to the beginning of the view, but not under the shadow at the list's edge.
void scrollTo(D_ListBox* list, int row, bool animated = false);
