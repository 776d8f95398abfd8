#include "Classes/UI/Base/ListPosition.h"

#include <algorithm>

engine::Point rowOffset(const D_ListBox* list) {
    const engine::Size row = list->Count() ? list->Data(0)->getContentSize() : engine::Size();
    if (list->GetDirection() != engine::ScrollView::Across) return {0, -row.height};
    return {list->table()->GetHFillOrder() == FillRightLeft ? -row.width : 0, 0};
}

engine::Point withinRows(const D_ListBox* list, engine::Point offset) {
    const engine::Point least = list->table()->minOffset(), most = list->table()->maxOffset();
    return {std::clamp(offset.x, least.x, most.x), std::clamp(offset.y, least.y, most.y)};
}

D_Canvas* appendInPlace(D_ListBox* list) {
    const engine::Point offset = list->Count() ? list->GetViewOffset() : engine::Point();
    constexpr bool toEnd = true;
    D_Canvas* row = list->Append(toEnd);
    const float height = row ? row->getContentSize().height : 0;
    // At offset 0 the last row is in view; further up, offsets are negative.
    const bool lastWasInView = offset.y >= -height / 2;
    if (!lastWasInView) list->AdjustViewOffset({offset.x, offset.y - height});
    return row;
}

void buildInPlace(D_ListBox* list, int rows) {
    const int before = list->Count();
    const engine::Point offset = list->GetViewOffset() + rowOffset(list) * float(rows - before);
    list->Build(rows, before > 0, offset);
}

void scrollTo(D_ListBox* list, int row, bool animated) {
    const engine::Point before = list->GetViewOffset();
    list->AdjustViewAtIndex(row);
    const engine::Point offset = withinRows(list, list->GetViewOffset() + list->ShadeBefore());
    if (animated) list->AdjustViewOffset(before);  // where the animation begins
    list->table()->setContentOffset(offset, animated);
}
