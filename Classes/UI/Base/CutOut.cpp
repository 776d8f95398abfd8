#include "Classes/UI/Base/CutOut.h"

#include "Classes/Widgets/D_Frame.h"
#include "Classes/Widgets/D_UI.h"

using namespace engine;

void avoidCutOut(D_Control* control, int left, int right) {
    // The layout gives the position without a cut-out. The control may have been moved before, so only the
    // difference to its last offset is added.
    using Geometry = D_Control::Geometry;
    const int edge = control->geometry.ipx;
    const int wanted = edge == Geometry::FromLeftEdge ? left : edge == Geometry::FromRightEdge ? -right : 0;
    if (wanted != control->geometry.offset) {
        const Point place = control->getPosition();
        control->setPosition(place.x + wanted - control->geometry.offset, place.y);
        control->geometry.offset = wanted;
    }
    auto* container = dynamic_cast<D_Canvas*>(control);
    if (container && control->geometry.relative & Geometry::RelWidth)
        for (D_Control* child : container->controls()) avoidCutOut(child, left, right);
}

void makeRoomForCutOut(D_Frame* layout) {
    if (!layout) return;
    for (D_Control* control : layout->GetRoot()->controls())
        avoidCutOut(control, D_UI::Instance()->GetScreenOffsetL(), D_UI::Instance()->GetScreenOffsetR());
}
