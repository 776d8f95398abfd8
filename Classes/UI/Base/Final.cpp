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

bool isPill(const D_Control* part) { return shows(part->GetBackgroundFile(), {"base/pill"}); }

// What does something itself speaks for itself, also while it is grey.
template <class Test>
bool holds(const D_Control* control, Test&& test) {
    return std::ranges::any_of(control->children(), [&](const Node* child) {
        const auto* part = dynamic_cast<const D_Control*>(child);
        return part && part->isVisible() && !part->doesSomething() && (test(part) || holds(part, test));
    });
}

// In a pill on what it pays. Where the pill itself can be tapped, or where there is none, it tells what somebody has.
bool holdsPrice(const D_Control* control) { return holds(control, isPill) && holds(control, isPrice); }

}  // namespace

// As the player's own stores show it.
bool isPrice(const D_Control* part) {
    const auto* image = dynamic_cast<const D_Image*>(part);
    return image &&
           shows(image->GetImage().name,
                 {"/PlayerRes/", "/cash", "/money", "/crystal", "consortia_wealth"}) &&
           !shows(image->GetImage().name, {"plus.png", "Btn.png"});
}

bool isFinal(const D_Control* control) {
    return saysSo(control) || holds(control, saysSo) || holdsPrice(control);
}

void setChosen(D_Control* control, bool chosen) {
    if (chosen && !control->IsFinal()) control->beginAnew();
    control->SetFinal(chosen);
}
