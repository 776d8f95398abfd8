#include "Classes/UI/Interlude/InterludeFrame.h"

#include "Classes/Platform/base/NotBuilt.h"

InterludeFrame* InterludeFrame::Instance() {
    static InterludeFrame frame;
    return &frame;
}

void InterludeFrame::PlayStart() { NOT_BUILT("InterludeFrame::PlayStart"); }
void InterludeFrame::PlayEnd() {}
