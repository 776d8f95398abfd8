#include "tools/sheet/Description.h"

#include <cmath>
#include <regex>

#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_Scale9Sprite.h"
#include "Classes/Widgets/D_UI.h"

using namespace engine;

namespace {

// Returns the text of a label. Times are replaced by #, since they are different in each run.
std::string wordsOf(const D_Label& label) {
    static const std::regex clock("[0-9]+(:[0-9][0-9])+|([0-9]+[dhms])+(\\.[0-9])?"),
        anyTime("[0-9][0-9:.dhms ]*");
    const bool tellsTime = std::regex_search(label.GetName(), std::regex("Time|Date"));
    std::string text = std::regex_replace(label.GetText(), tellsTime ? anyTime : clock, "#");
    std::ranges::replace(text, '\n', '|');
    return text;
}

// Returns position and size in the layout's units. The scale is left out, as it changes in many animations.
std::string where(Point place, const Node& node) {
    const auto units = [](float length) { return std::to_string(std::lround(length / uiScaled(1))); };
    const Size size = node.getContentSize();
    return " " + units(place.x) + "," + units(place.y) + " " + units(size.width) + "x" + units(size.height);
}

// A node that isn't a control, such as the one that scrolls a list's rows, gets a line only if it is a
// stretched background. Its position is added to those of its children.
void describe(const Node& node, Point moved, const std::string& path, std::string& lines) {
    for (const Node* child : node.children()) {
        if (!child->isVisible()) continue;
        const Point place = moved + child->getPosition();
        const auto* control = dynamic_cast<const D_Control*>(child);
        if (!control) {
            if (dynamic_cast<const D_Scale9Sprite*>(child))
                lines += path + "Ground" + where(place, *child) + "\n";
            describe(*child, place, path, lines);
            continue;
        }
        const std::string own = control->GetName(), name = path + (own.empty() ? "*" : own);
        lines += name + where(place, *control);
        if (const auto* label = dynamic_cast<const D_Label*>(child)) lines += " \"" + wordsOf(*label) + "\"";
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
