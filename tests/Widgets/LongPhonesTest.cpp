// Windows that use the width of a long phone: controls must not overlap, square ones stay square, and a text
// stays beside its picture, above its field and on its background.
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <set>

#include "Classes/Widgets/D_EditBox.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "WidgetTest.h"

using namespace engine;

namespace {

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

struct Phone : WidgetTest {
    Phone(int width, int height) : WidgetTest(width, height) {}
    void TestBody() override {}
    Window lookAt(const std::string& layout) {
        Window window;
        const D_Canvas* root = (*open(layout)->ControlBegin())->GetCanvas();
        window.things[""] = {{}, root->getContentSize()};
        look(*root, {}, "", window);
        return window;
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

using Windows = std::map<std::string, Window>;  // by layout

const Windows& lookAt(int width, int height, std::string_view folder) {
    static std::map<std::pair<int, std::string>, Windows> seen;
    auto& windows = seen[{width, std::string(folder)}];
    if (!windows.empty()) return windows;
    Phone phone(width, height);
    for (const std::string& name : wideWindows()) windows[name] = phone.lookAt(std::string(folder) + name);
    return windows;
}

const Windows& onUsualPhone(std::string_view folder = "") { return lookAt(1280, 720, folder); }
const Windows& onLongPhone(std::string_view folder = "") { return lookAt(1600, 720, folder); }

std::string around(const std::string& name) { return name.substr(0, name.rfind('.') + 1); }

// Returns which part of the smaller rectangle the other one covers.
float covered(const Rect& one, const Rect& other) {
    const auto area = [](const Rect& place) { return place.size.width * place.size.height; };
    return area(one.intersection(other)) / std::max(1.f, std::min(area(one), area(other)));
}

}  // namespace

TEST(LongPhones, widened_windows_keep_controls_apart_and_squares_square) {
    const auto &usual = onUsualPhone(), &wide = onLongPhone();
    EXPECT_GT(usual.size(), 50u);
    for (const auto& [window, was] : usual) {
        const Places &places = was.things, &after = wide.at(window).things;
        for (const auto& [name, place] : places) {
            const Rect now = after.at(name);
            if (std::abs(place.size.width - place.size.height) < 1.5f) {
                EXPECT_NEAR(now.size.width, now.size.height, 1.5f)
                    << window << ": " << name << " is no longer square";
            }
            const std::string parent = around(name);
            for (auto other = places.upper_bound(name); other != places.end(); ++other) {
                if (!other->first.starts_with(parent)) break;
                const bool isBeside = other->first.find('.', parent.size()) == std::string::npos;
                if (!isBeside || covered(place, other->second) > 0.02f) continue;
                EXPECT_LT(covered(now, after.at(other->first)), 0.15f)
                    << window << ": " << name << " lies on " << other->first;
            }
        }
    }
}

TEST(LongPhones, texts_stay_beside_their_pictures_and_fields) {
    constexpr float near = 15, same = 2.5f;
    const auto &usual = onUsualPhone(), &wide = onLongPhone();
    for (const auto& [window, was] : usual) {
        const Window& is = wide.at(window);
        for (const auto& [name, text] : was.texts) {
            const Rect now = is.texts.at(name);
            if (now.size.width > text.size.width + same) continue;  // its box has been widened
            for (const auto& [picture, place] : was.pictures) {
                const float gap = text.minX() - place.maxX();
                const bool follows = around(picture) == around(name) && gap > -near / 2 && gap < near &&
                                     std::abs(text.midY() - place.midY()) < near;
                if (follows) {
                    EXPECT_NEAR(now.minX() - is.pictures.at(picture).maxX(), gap, same)
                        << window << ": " << name << " has left " << picture;
                }
            }
            for (const auto& [field, place] : was.fields) {
                const bool isItsName = around(field) == around(name) && text.minY() >= place.maxY() - same &&
                                       text.minY() < place.maxY() + near &&
                                       std::abs(text.minX() - place.minX()) < same;
                if (isItsName) {
                    EXPECT_NEAR(now.minX(), is.fields.at(field).minX(), same)
                        << window << ": " << field << " doesn't begin under " << name;
                }
            }
            for (const auto& [ground, place] : was.things) {
                if (around(ground) != around(name)) continue;
                if (covered(text, place) < 0.02f) {
                    EXPECT_LT(covered(now, is.things.at(ground)), 0.1f)
                        << window << ": " << name << " has slipped onto " << ground;
                }
                const bool liesThere = !was.pictures.contains(ground) && covered(text, place) > 0.98f &&
                                       text.size.width <= place.size.width;
                if (liesThere) {
                    EXPECT_GT(covered(now, is.things.at(ground)), 0.9f)
                        << window << ": " << name << " has slipped off " << ground;
                }
                if (liesThere && was.centred.contains(name) && std::abs(text.midX() - place.midX()) < same) {
                    EXPECT_NEAR(now.midX(), is.things.at(ground).midX(), 3 * same)
                        << window << ": " << name << " has left the middle of " << ground;
                }
            }
        }
    }
}

// With a language that is read from the right, windows are mirrored on long phones, too.
TEST(LongPhones, widened_windows_are_mirrored_for_languages_read_from_the_right) {
    const auto &usual = onUsualPhone(), &wide = onLongPhone();
    const auto &usualMirror = onUsualPhone("arab/"), &wideMirror = onLongPhone("arab/");
    const auto isMirrored = [](const Places& places, const Places& mirror, const std::string& name) {
        const std::string parent = name.substr(0, name.find('.') == name.npos ? 0 : name.rfind('.'));
        const float right = places.at(parent).maxX() - places.at(name).maxX(),
                    left = mirror.at(name).minX() - mirror.at(parent).minX();
        return std::abs(right - left) < 2.5f;
    };
    for (const auto& [window, was] : usual)
        for (const auto& [name, place] : was.things)
            if (isMirrored(was.things, usualMirror.at(window).things, name)) {
                EXPECT_TRUE(isMirrored(wide.at(window).things, wideMirror.at(window).things, name))
                    << window << ": " << name;
            }
}
