#include "Classes/UI/Base/KeepScrollPositions.h"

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
    for (const auto& [kept, rows, offset] : m_places) {
        D_ListBox* list = kept.get();
        if (!list || !list->Count()) continue;
        const Point place = withinRows(list, offset + rowOffset(list) * float(list->Count() - rows));
        if (place != list->GetViewOffset()) list->AdjustViewOffset(place);
    }
}
