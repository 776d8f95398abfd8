// Windows that use the width of a long phone: controls must not overlap, square ones stay square, and a text
// stays beside its picture, above its field and on its background.
#include <filesystem>
#include <fstream>
#include <functional>
#include <iterator>
#include <map>
#include <set>
#include <string_view>

#include "Classes/Widgets/D_EditBox.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "WidgetTest.h"

using namespace engine;

namespace {

// --- What a window looks like

using Places = std::map<std::string, Rect>;  // by path

struct Window {
    Places things;  // canvases, lists and pictures
    Places texts, pictures, fields;
    std::set<std::string> centred;  // texts
};

void look(const D_Canvas& canvas, Point at, const std::string& path, Window& window) {
    for (const auto& control : canvas.controls()) {
        if (control->GetName() == "CrestImg") continue;  // is always in the middle, above any tab
        const std::string name = path + control->GetName();
        const Point place = at + control->getPosition();
        auto* inner = dynamic_cast<const D_Canvas*>(control.get());
        auto* list = dynamic_cast<const D_ListBox*>(control.get());
        // A page is as large as its window, so that its parts are compared with those of the window.
        const bool isPage = inner && inner->getContentSize() == canvas.getContentSize();
        const Rect box{place, control->getContentSize()};
        const bool isPicture = dynamic_cast<const D_Image*>(control.get());
        if (!isPage && (inner || list || isPicture)) window.things[name] = box;
        if (isPicture) window.pictures[name] = box;
        if (auto* label = dynamic_cast<const D_Label*>(control.get())) {
            window.texts[name] = box;
            if (label->GetHorizontalAlignment() == AlignCenter) window.centred.insert(name);
        }
        if (dynamic_cast<const D_EditBox*>(control.get())) window.fields[name] = box;
        if (inner) look(*inner, place, isPage ? path : name + ".", window);
        if (list && list->GetTemplate()) look(*list->GetTemplate(), place, name + ".", window);
    }
}

// --- The same windows on two phones

using Windows = std::map<std::string, Window>;  // windows by their layout file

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

constexpr int OrdinaryPhone = 1280, LongPhone = 1600;  // widths of windows that are 720 high

struct Phone : WidgetTest {
    explicit Phone(int width) : WidgetTest(width, 720) {}
    void TestBody() override {}

    Windows lookAtAll(const std::string& folder) {
        Windows windows;
        for (const std::string& layout : wideWindows()) {
            const D_Canvas* root = open(folder + layout)->GetRoot();
            Window& window = windows[layout];
            window.things[""] = {{}, root->getContentSize()};
            look(*root, {}, "", window);
        }
        return windows;
    }
};

// Opens all widened windows on a phone; only once for all tests, since that takes some time.
const Windows& windowsOn(int phone, const std::string& folder = "") {
    static std::map<std::pair<int, std::string>, Windows> seen;
    Windows& windows = seen[{phone, folder}];
    if (windows.empty()) windows = Phone(phone).lookAtAll(folder);
    return windows;
}

// --- Comparing them

constexpr float Near = 15;    // pixels between things that belong together
constexpr float Same = 2.5f;  // pixels by which equal lengths differ, as they are rounded

// Returns which part of the smaller rectangle the other one covers.
float covered(const Rect& one, const Rect& other) {
    const auto area = [](const Rect& place) { return place.size.width * place.size.height; };
    return area(one.intersection(other)) / std::max(1.f, std::min(area(one), area(other)));
}
// Returns whether two rectangles are apart. Their edges may overlap a little.
bool areApart(const Rect& one, const Rect& other) { return covered(one, other) <= 0.02f; }

std::string_view parentOf(std::string_view path) {
    const size_t dot = path.rfind('.');
    return dot == path.npos ? "" : path.substr(0, dot);
}

using Check = std::function<void(const std::string& name, const Window& before, const Window& after)>;
// Calls `check` for each text, with its window on the ordinary phone and on the long one. Leaves out texts
// whose boxes are wider there.
void eachText(const Check& check) {
    for (const auto& [layout, before] : windowsOn(OrdinaryPhone)) {
        const Window& after = windowsOn(LongPhone).at(layout);
        for (const auto& [name, text] : before.texts) {
            SCOPED_TRACE(layout + ": " + name);
            if (after.texts.at(name).size.width <= text.size.width + Same) check(name, before, after);
        }
    }
}

}  // namespace

TEST(LongPhones, widened_windows_keep_controls_apart_and_squares_square) {
    EXPECT_GT(windowsOn(OrdinaryPhone).size(), 50u);
    for (const auto& [layout, window] : windowsOn(OrdinaryPhone)) {
        const Places &before = window.things, &after = windowsOn(LongPhone).at(layout).things;
        for (auto at = before.begin(); at != before.end(); ++at) {
            const auto& [name, place] = *at;
            const Rect now = after.at(name);
            constexpr float rounding = 1.5f;
            if (std::abs(place.size.width - place.size.height) < rounding) {
                EXPECT_NEAR(now.size.width, now.size.height, rounding)
                    << layout << ": " << name << " is no longer square";
            }
            for (auto other = std::next(at); other != before.end(); ++other) {
                if (parentOf(other->first) != parentOf(name) || !areApart(place, other->second)) continue;
                EXPECT_LT(covered(now, after.at(other->first)), 0.15f)
                    << layout << ": " << name << " lies on " << other->first;
            }
        }
    }
}

TEST(LongPhones, texts_stay_beside_their_pictures) {
    eachText([](const std::string& name, const Window& before, const Window& after) {
        const Rect text = before.texts.at(name);
        for (const auto& [picture, place] : before.pictures) {
            const float gap = text.minX() - place.maxX();
            const bool isBeside = parentOf(picture) == parentOf(name) && gap > -Near / 2 && gap < Near &&
                                  std::abs(text.midY() - place.midY()) < Near;
            if (!isBeside) continue;
            EXPECT_NEAR(after.texts.at(name).minX() - after.pictures.at(picture).maxX(), gap, Same)
                << "has left " << picture;
        }
    });
}

TEST(LongPhones, fields_begin_under_their_names) {
    eachText([](const std::string& name, const Window& before, const Window& after) {
        const Rect text = before.texts.at(name);
        for (const auto& [field, place] : before.fields) {
            const bool isItsName = parentOf(field) == parentOf(name) && text.minY() >= place.maxY() - Same &&
                                   text.minY() < place.maxY() + Near &&
                                   std::abs(text.minX() - place.minX()) < Same;
            if (!isItsName) continue;
            EXPECT_NEAR(after.texts.at(name).minX(), after.fields.at(field).minX(), Same)
                << field << " doesn't begin under it";
        }
    });
}

TEST(LongPhones, texts_stay_on_their_background) {
    eachText([](const std::string& name, const Window& before, const Window& after) {
        const Rect text = before.texts.at(name), now = after.texts.at(name);
        for (const auto& [ground, place] : before.things) {
            if (parentOf(ground) != parentOf(name)) continue;
            const Rect groundNow = after.things.at(ground);
            if (areApart(text, place)) {
                EXPECT_LT(covered(now, groundNow), 0.1f) << "has slipped onto " << ground;
            }
            const bool liesThere = !before.pictures.contains(ground) && covered(text, place) > 0.98f &&
                                   text.size.width <= place.size.width;
            if (!liesThere) continue;
            EXPECT_GT(covered(now, groundNow), 0.9f) << "has slipped off " << ground;
            if (before.centred.contains(name) && std::abs(text.midX() - place.midX()) < Same) {
                EXPECT_NEAR(now.midX(), groundNow.midX(), 3 * Same) << "has left the middle of " << ground;
            }
        }
    });
}

// With a language that is read from the right, windows are mirrored on long phones, too.
TEST(LongPhones, widened_windows_are_mirrored_for_languages_read_from_the_right) {
    const std::string mirrored = "arab/";
    // Whether a control is as far from the right edge of its canvas as its mirror image is from the left one.
    const auto isMirrored = [](const Places& places, const Places& mirror, const std::string& name) {
        const std::string parent(parentOf(name));
        const float right = places.at(parent).maxX() - places.at(name).maxX(),
                    left = mirror.at(name).minX() - mirror.at(parent).minX();
        return std::abs(right - left) < Same;
    };
    for (const auto& [layout, window] : windowsOn(OrdinaryPhone))
        for (const auto& [name, place] : window.things)
            if (isMirrored(window.things, windowsOn(OrdinaryPhone, mirrored).at(layout).things, name)) {
                EXPECT_TRUE(isMirrored(windowsOn(LongPhone).at(layout).things,
                                       windowsOn(LongPhone, mirrored).at(layout).things, name))
                    << layout << ": " << name;
            }
}
