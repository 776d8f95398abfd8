#include "Classes/UI/Base/Final.h"

#include <algorithm>

#include "Classes/Widgets/D_Image.h"

using namespace engine;

namespace {

bool shows(const std::string& picture, std::initializer_list<const char*> parts) {
    return std::ranges::any_of(parts, [&](const char* part) { return picture.find(part) != picture.npos; });
}

bool saysSo(const D_Control* part) {
    return part->IsFinal() || shows(part->GetBackgroundFile(), {"base/button_danger", "base/button_fight"});
}

// What takes fingers itself speaks for itself.
bool holdsFinal(const D_Control* control) {
    return std::ranges::any_of(control->children(), [](const Node* child) {
        const auto* part = dynamic_cast<const D_Control*>(child);
        if (!part || !part->isVisible() || (part->IsTouchEnable() && part->doesSomething())) return false;
        return saysSo(part) || isPrice(part) || holdsFinal(part);
    });
}

}  // namespace

// As the player's own stores show it.
bool isPrice(const D_Control* part) {
    const auto* image = dynamic_cast<const D_Image*>(part);
    return image &&
           shows(image->GetImage().name,
                 {"/PlayerRes/", "/cash", "/money", "/crystal", "consortia_wealth"}) &&
           !shows(image->GetImage().name, {"plus.png", "Btn.png"});
}

bool isFinal(const D_Control* control) { return saysSo(control) || holdsFinal(control); }

void setChosen(D_Control* control, bool chosen) {
    if (chosen && !control->IsFinal()) control->beginAnew();
    control->SetFinal(chosen);
}
