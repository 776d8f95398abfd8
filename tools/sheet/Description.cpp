#include "tools/sheet/Description.h"

#include <cmath>
#include <regex>

#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"

using namespace engine;

namespace {

// Clocks run on.
std::string steady(std::string text) {
    static const std::regex times("[0-9]+(:[0-9][0-9])+|([0-9]+[dhms])+(\\.[0-9])?");
    text = std::regex_replace(text, times, "#");
    std::ranges::replace(text, '\n', '|');
    return text;
}

// In the layout's units.
std::string pair(float first, char between, float second) {
    const auto units = [](float length) { return std::to_string(std::lround(length / uiScaled(1))); };
    return " " + units(first) + between + units(second);
}

// What isn't a control, as the ground on which a list's rows are pushed, only moves what is on it.
void describe(const Node& node, Point moved, const std::string& path, std::string& lines) {
    for (const Node* child : node.children()) {
        if (!child->isVisible()) continue;
        const Point place = moved + child->getPosition();
        const auto* control = dynamic_cast<const D_Control*>(child);
        if (!control) {
            describe(*child, place, path, lines);
            continue;
        }
        const std::string own = control->GetName(), name = path + (own.empty() ? "*" : own);
        // Who breathes only changes his scale.
        const Size size = control->getContentSize();
        lines += name + pair(place.x, ',', place.y) + pair(size.width, 'x', size.height);
        if (const auto* label = dynamic_cast<const D_Label*>(child))
            lines += " \"" + steady(label->GetText()) + "\"";
        if (const auto* image = dynamic_cast<const D_Image*>(child)) lines += " " + image->GetImage().name;
        if (!control->GetBackgroundFile().empty()) lines += " on " + control->GetBackgroundFile();
        if (control->IsTouchEnable()) lines += " touch";
        lines += "\n";
        describe(*control, {}, own.empty() ? path : name + ".", lines);
    }
}

}  // namespace

std::string describe(const Node& root) {
    std::string lines;
    describe(root, {}, "", lines);
    return lines;
}
