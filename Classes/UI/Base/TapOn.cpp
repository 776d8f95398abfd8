#include "Classes/UI/Base/TapOn.h"

#include <vector>

#include "Classes/UI/Base/Places.h"
#include "Classes/Widgets/D_TableView.h"
#include "Classes/Widgets/LastTap.h"

using namespace engine;

void tapOn(D_Control* tapped) {
    const Ptr<D_Control> control = tapped;
    const auto finger = Ptr<Touch>::adopt(new Touch(LastTap::NoFinger, middleOf(control)));
    // Lists have to get the touch as well, since they decide whether it is a tap or a drag.
    std::vector<Ptr<D_TableView>> lists;
    for (Node* node = control->getParent(); node; node = node->getParent())
        if (auto* list = dynamic_cast<D_TableView*>(node); list && list->touchBegan(finger))
            lists.emplace_back(list);
    const bool begun = control->touchBegan(finger);
    for (const auto& list : lists) list->touchEnded(finger);
    if (begun) control->touchEnded(finger);
}
