// A list that is filled anew while somebody reads it.
#pragma once

#include "Classes/Widgets/D_ListBox.h"

// What stands at the top of the view stays there, however many rows have come or gone below.
inline void buildInPlace(D_ListBox* list, int rows) {
    const int before = list->Count();
    engine::Point offset = list->GetViewOffset();
    // Offsets are counted from the last row.
    if (before) offset.y -= float(rows - before) * list->Data(0)->getContentSize().height;
    list->Build(rows, before > 0, offset);
}
