#include "Classes/UI/Base/MapCovers.h"

#include "Classes/Widgets/D_Frame.h"
#include "Classes/Widgets/D_UI.h"

using engine::Rect;

static void collect(const D_Canvas& canvas, std::vector<Rect>& boards) {
    for (const auto& control : canvas.controls()) {
        if (!control->isVisible()) continue;
        const auto* group = dynamic_cast<const D_Canvas*>(control.get());
        if (control->IsTouchEnable() || !control->GetBackgroundFile().empty())
            boards.push_back(MapCovers::placeOf(*control));
        else if (group)
            collect(*group, boards);
    }
}

Rect MapCovers::placeOf(const D_Control& control) {
    return control.toWorldTransform().apply(Rect{{}, control.getContentSize()});
}

std::vector<Rect> MapCovers::of(const D_Frame& layout) {
    std::vector<Rect> boards;
    if (layout.IsVisible()) collect(*layout.GetRoot(), boards);
    return boards;
}

std::vector<Rect> MapCovers::cutOut() {
    const D_UI& ui = *D_UI::Instance();
    const engine::Size window = ui.GetScreenSize();
    const auto left = float(ui.GetScreenOffsetL()), right = float(ui.GetScreenOffsetR());
    return {{0, 0, left, window.height}, {window.width - right, 0, right, window.height}};
}
