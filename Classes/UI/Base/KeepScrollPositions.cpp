#include "Classes/UI/Base/KeepScrollPositions.h"

#include <algorithm>

#include "Classes/UI/Base/ListPosition.h"

using namespace engine;

KeepScrollPositions::KeepScrollPositions(const D_Canvas* screen) { note(screen); }

void KeepScrollPositions::note(const D_Canvas* canvas) {
    for (D_Control* control : canvas->controls())
        if (auto* list = dynamic_cast<D_ListBox*>(control)) {
            if (list->Count()) m_places.push_back({list, list->Count(), list->GetViewOffset()});
        } else if (auto* inner = dynamic_cast<D_Canvas*>(control)) {
            note(inner);
        }
}

KeepScrollPositions::~KeepScrollPositions() {
    for (auto& [kept, rows, offset] : m_places) {
        D_ListBox* list = kept.get();
        if (!list || !list->Count()) continue;
        offset = offset + rowOffset(list) * float(list->Count() - rows);
        const Point least = list->table()->minOffset(), most = list->table()->maxOffset();
        const Point place = {std::max(least.x, std::min(most.x, offset.x)),
                             std::max(least.y, std::min(most.y, offset.y))};
        if (place != list->GetViewOffset()) list->AdjustViewOffset(place);
    }
}
