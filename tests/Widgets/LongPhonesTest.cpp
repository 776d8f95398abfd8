// Windows that use the width of a long phone are the same windows: nothing lies on its neighbour, and what was square
// stays so.
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>

#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ListBox.h"
#include "WidgetTest.h"

using namespace engine;

namespace {

using Places = std::map<std::string, Rect>;  // by path

// What holds or shows something; texts have more room than words.
void look(const D_Canvas& canvas, Point at, const std::string& path, Places& places) {
    for (const auto& control : canvas.controls()) {
        if (control->GetName() == "CrestImg") continue;  // stands in the middle, above whichever tab is there
        const std::string name = path + control->GetName();
        const Point place = at + control->getPosition();
        auto* inner = dynamic_cast<const D_Canvas*>(control.get());
        auto* list = dynamic_cast<const D_ListBox*>(control.get());
        // A page is as large as its window, and its parts stand beside those of the window.
        const bool isPage = inner && inner->getContentSize() == canvas.getContentSize();
        if (!isPage && (inner || list || dynamic_cast<const D_Image*>(control.get())))
            places[name] = {place, control->getContentSize()};
        if (inner) look(*inner, place, isPage ? path : name + ".", places);
        if (list && list->GetTemplate()) look(*list->GetTemplate(), place, name + ".", places);
    }
}

struct Phone : WidgetTest {
    Phone(int width, int height) : WidgetTest(width, height) {}
    void TestBody() override {}
    Places lookAt(const std::string& layout) {
        Places places;
        look(*(*open(layout)->ControlBegin())->GetCanvas(), {}, "", places);
        return places;
    }
};

std::vector<std::string> wideWindows() {
    std::vector<std::string> names;
    for (const auto& entry : std::filesystem::recursive_directory_iterator("assets/ui")) {
        if (entry.path().extension() != ".xml") continue;
        std::ifstream in(entry.path());
        if (std::string(std::istreambuf_iterator<char>(in), {}).find(" Wide=\"1\"") != std::string::npos)
            names.push_back(entry.path().filename());
    }
    return names;
}

std::map<std::string, Places> lookAt(int width, int height) {
    Phone phone(width, height);
    std::map<std::string, Places> windows;
    for (const std::string& name : wideWindows()) windows[name] = phone.lookAt(name);
    return windows;
}

// How much of the smaller one.
float covered(const Rect& one, const Rect& other) {
    const auto area = [](const Rect& place) { return place.size.width * place.size.height; };
    return area(one.intersection(other)) / std::max(1.f, std::min(area(one), area(other)));
}

}  // namespace

TEST(LongPhones, windows_hold_together) {
    const auto usual = lookAt(1280, 720), wide = lookAt(1600, 720);
    EXPECT_GT(usual.size(), 50u);
    for (const auto& [window, places] : usual) {
        const Places& after = wide.at(window);
        for (const auto& [name, place] : places) {
            const Rect now = after.at(name);
            if (std::abs(place.size.width - place.size.height) < 1.5f) {
                EXPECT_NEAR(now.size.width, now.size.height, 1.5f)
                    << window << ": " << name << " is no longer square";
            }
            const std::string around = name.substr(0, name.rfind('.') + 1);
            for (auto other = places.upper_bound(name); other != places.end(); ++other) {
                if (!other->first.starts_with(around)) break;
                const bool isBeside = other->first.find('.', around.size()) == std::string::npos;
                if (!isBeside || covered(place, other->second) > 0.02f) continue;
                EXPECT_LT(covered(now, after.at(other->first)), 0.15f)
                    << window << ": " << name << " lies on " << other->first;
            }
        }
    }
}
