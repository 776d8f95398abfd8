#include "tools/sheet/ScreenCheck.h"

#include <map>
#include <set>

#include "Classes/Data/Row.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/Languages.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"
#include "Classes/Widgets/ScrollCanvas.h"
#include "engine/base/FormatText.h"
#include "engine/files/Files.h"
#include "engine/render/Image.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "tools/sheet/Thumbs.h"

using namespace engine;

namespace {

constexpr float Fingertip = 60;     // design units: 5 mm on a phone
constexpr float SmallestText = 18;  // 1.6 mm on a small phone: what is smaller can't be read at arm's length
constexpr float Slack = 3;          // design units: smaller differences aren't visible
constexpr float StripHeight = 20;   // pictures up to this height are bars, which may be stretched
constexpr float Distorted = 1.25f;  // a picture may be stretched by this factor

// The name of a button shows what it does. Buttons that start a fight are orange, and only those that end or
// delete something are red.
bool tells(const std::string& name, std::initializer_list<const char*> words) {
    return std::any_of(words.begin(), words.end(),
                       [&](const char* word) { return name.find(word) != name.npos; });
}
bool beginsFight(const std::string& name) {
    return tells(name, {"Attack", "Atk", "Fight", "Challenge"}) && !tells(name, {"End", "Info", "Tab"});
}
bool endsSomething(const std::string& name) {
    return tells(name,
                 {"End", "Exit", "Leave", "Out", "Cancel", "Refuse", "Remove", "Dismiss", "Delete", "Wrong"});
}

// Whether a control is the picture of a currency.
bool isPrice(const D_Control* part) {
    const auto* image = dynamic_cast<const D_Image*>(part);
    return image &&
           tells(image->GetImage().name,
                 {"/PlayerRes/", "/cash", "/money", "/crystal", "consortia_wealth"}) &&
           !tells(image->GetImage().name, {"plus.png", "Btn.png"});
}

// Whether a visible control in `node` passes the test.
template <class Test>
bool holds(const Node* node, Test&& test) {
    return std::any_of(node->children().begin(), node->children().end(), [&](const Node* child) {
        auto* part = dynamic_cast<const D_Control*>(child);
        return child->isVisible() && ((part && test(part)) || holds(child, test));
    });
}

Rect placeOf(const Node& node, Rect inside) {
    const Point corners[] = {{inside.origin.x, inside.origin.y},
                             {inside.origin.x + inside.size.width, inside.origin.y},
                             {inside.origin.x, inside.origin.y + inside.size.height},
                             {inside.origin.x + inside.size.width, inside.origin.y + inside.size.height}};
    Point low = node.toWorld(corners[0]), high = low;
    for (Point corner : corners) {
        corner = node.toWorld(corner);
        low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
        high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

Rect common(Rect a, Rect b) {
    const float left = std::max(a.origin.x, b.origin.x), low = std::max(a.origin.y, b.origin.y);
    const float right = std::min(a.origin.x + a.size.width, b.origin.x + b.size.width);
    const float high = std::min(a.origin.y + a.size.height, b.origin.y + b.size.height);
    return {left, low, std::max(0.f, right - left), std::max(0.f, high - low)};
}

float areaOf(Rect rect) { return rect.size.width * rect.size.height; }

std::set<std::string> textsOf(uint8_t language) {
    std::set<std::string> texts;
    const T_LangInfo* info = textTables().GetLangInfo(language);
    auto document = info ? Tinyxml_loader::LoadTiXmlCodument(info->file) : nullptr;
    if (document)
        for (Row group : Row(document))
            for (Row text : group) texts.insert(text.text("Txt"));
    return texts;
}

uint8_t formerLanguage = Language::English;
std::string heard;

// All texts of the former language, without those that are the same in both languages.
const std::set<std::string>& formerTexts() {
    static std::set<std::string> texts;
    if (formerLanguage && formerLanguage != g_Lang) {
        texts = textsOf(formerLanguage);
        for (const std::string& text : textsOf(g_Lang)) texts.erase(text);
        formerLanguage = 0;
    }
    return texts;
}

// Whether a picture is an arrow to the left or right. Such a picture is alike above and below its middle, but
// not at the left and right of it.
bool pointsSideways(const std::string& file) {
    static std::map<std::string, bool> known;
    if (const auto found = known.find(file); found != known.end()) return found->second;
    bool& points = known[file] = false;
    const auto bytes = readFile(file);
    const Image* image = bytes ? Image::create(*bytes) : nullptr;
    if (!image || !image->hasAlpha() || image->getWidth() > 2 * image->getHeight())
        return false;  // a wide picture has words on it
    constexpr int grid = 24;
    constexpr float ink = 20, turned = 0.2f, alike = 0.2f;
    const auto at = [&](int x, int y) {
        return image->pixels() + size_t((2 * y + 1) * image->getHeight() / (2 * grid)) * image->rowBytes() +
               size_t((2 * x + 1) * image->getWidth() / (2 * grid)) * 4;
    };
    const auto unlike = [](const uint8_t* a, const uint8_t* b) {
        int sum = std::abs(a[3] - b[3]);
        for (int i = 0; i < 3; ++i) sum += std::abs(a[i] * a[3] - b[i] * b[3]) / 255;
        return float(sum) / (4 * 255);
    };
    float drawn = 0, sides = 0, ends = 0;
    for (int y = 0; y < grid; ++y)
        for (int x = 0; x < grid; ++x) {
            drawn += float(at(x, y)[3]) / 255;
            sides += unlike(at(x, y), at(grid - 1 - x, y));
            ends += unlike(at(x, y), at(x, grid - 1 - y));
        }
    return points = drawn > ink && sides > turned * drawn && ends < alike * sides;
}

class Inspection {
public:
    explicit Inspection(D_Canvas* root) : m_root(root), m_takers(root) {
        const Size screen = D_UI::Instance()->GetScreenSize();
        m_screen = {0, 0, screen.width, screen.height};
        walk(root, m_screen);
        compareTouches();
        lookForCovered();
        lookForCoveredPictures();
        lookForJoinedNumbers();
        lookUnderCamera();
    }
    std::vector<std::string> faults;

private:
    struct Target {
        const D_Control* control;
        Rect place;
        size_t drawn = 0;  // controls with a higher number are drawn above those with a lower one
    };

    void say(const D_Control* control, const std::string& fault) {
        faults.push_back(pathOf(control) + ": " + fault);
    }

    // Checks all visible controls, except those of which a list cuts off a large part.
    void walk(Node* node, Rect window) {
        if (!node->isVisible()) return;
        if (auto* control = dynamic_cast<D_Control*>(node)) {
            const Rect place = placeOf(*control, {0, 0, float(control->Width()), float(control->Height())});
            if (dynamic_cast<D_ListBox*>(control) || dynamic_cast<ScrollCanvas*>(control))
                window = common(window, place);
            if (areaOf(common(place, window)) > areaOf(place) * 0.6f || place.size.width < 1)
                look(control, window);
        }
        for (Node* child : std::vector(node->children())) walk(child, window);
    }

    void look(D_Control* control, Rect window) {
        ++m_drawn;
        const std::string& ground = control->GetBackgroundFile();
        if (tells(ground, {"base/button", "base/pill"}))
            m_buttons.push_back({control,
                                 placeOf(*control, {0, 0, float(control->Width()), float(control->Height())}),
                                 m_drawn});
        if (tells(ground, {"base/row_chosen"}) && control->GetName() == "RuneBkg" && isUnfilled(control))
            say(control->GetCanvas(), "is a reward that nobody has filled in");
        if (auto* label = dynamic_cast<D_Label*>(control)) lookAtText(label);
        if (auto* image = dynamic_cast<D_Image*>(control)) lookAtPicture(image);
        if (auto* list = dynamic_cast<D_ListBox*>(control)) lookAtList(list);
        if (control->IsTouchEnable() && control->IsEnabled() && !dynamic_cast<D_ListBox*>(control)) {
            lookAtTouch(control, window);
            lookAtColour(control);
        }
    }

    // Returns the background of a button, or that of a child of about the same width.
    static std::string groundOf(const D_Control* control) {
        if (!control->GetBackgroundFile().empty()) return control->GetBackgroundFile();
        for (Node* child : control->children())
            if (auto* ground = dynamic_cast<D_Control*>(child); ground && ground->isVisible() &&
                                                                ground->Width() > control->Width() * 0.9f &&
                                                                !ground->GetBackgroundFile().empty())
                return ground->GetBackgroundFile();
        return {};
    }

    void lookAtColour(const D_Control* control) {
        const std::string ground = groundOf(control), &name = control->GetName();
        const auto is = [&](const char* file) { return ground.find(file) != ground.npos; };
        if (is("base/button_danger") && !endsSomething(name))
            say(control, "is red, and neither ends nor throws away anything");
        else if (is("base/button_fight") && endsSomething(name))
            say(control, "looks like the beginning of a fight");
        else if (is("base/button.png") && beginsFight(name))
            say(control, "begins a fight, and doesn't look like it");
        const auto isPill = [](const D_Control* part) {
            return part->GetBackgroundFile().find("base/pill") != std::string::npos;
        };
        if (is("base/button") && holds(control, isPrice) && !holds(control, isPill))
            say(control, "costs something, and its price has no dark ground");
        if (is("base/button_quiet") && holds(control, isPrice))
            say(control, "costs something, and looks as if it didn't");
        const bool costs = is("base/button") && holds(control, isPrice);
        if ((costs || is("base/button_danger") || is("base/button_fight")) && !control->IsFinal())
            say(control, "pays, fights or ends something, and its layout doesn't say Final");
    }

    // A large empty list needs the picture for empty lists, beside which a text says why it is empty, or "…"
    // while it waits for an answer.
    void lookAtList(D_ListBox* list) {
        constexpr float hall = 300;
        const float side = std::min(float(list->Width()), float(list->Height()));
        if (list->Count() > 0 || side < uiScaled(hall) || !list->GetCanvas()) return;
        const bool told = holds(list->GetCanvas(), [](const D_Control* part) {
            auto* image = dynamic_cast<const D_Image*>(part);
            auto* label = dynamic_cast<const D_Label*>(part);
            return (image && image->GetImage().name.find("ui/res/empty.png") != std::string::npos) ||
                   (label && label->GetText() == "…");
        });
        if (!told) say(list, "is empty, and nobody says why");
    }

    // In a language with other letters, a Latin word that no player has written is a missing translation.
    static bool hasForeignWord(const D_Label* label) {
        if (g_Lang != Language::Chinese && g_Lang != Language::Arabic) return false;
        constexpr size_t aWord = 3;
        const std::string &text = label->GetText(), &name = label->GetName();
        if (name == "FirstName" || name == "LastName" || name == "SecondName")
            return false;  // friends from other networks
        if (pathOf(label).find("ListBoxChat") != std::string::npos) return false;
        const auto isLatin = [](char c) { return uint8_t(c) < 0x80; };
        for (auto at = text.begin(); at != text.end();) {
            const auto begin = std::find_if(at, text.end(), [](char c) { return std::isalpha(uint8_t(c)); });
            at = std::find_if_not(begin, text.end(), isLatin);
            std::string said(begin, at);
            while (!said.empty() && !std::isalpha(uint8_t(said.back()))) said.pop_back();
            // For example "VII-2".
            const bool isNumber = said.find_first_not_of("IVX-0123456789") == said.npos;
            if (said.size() >= aWord && !isNumber && heard.find(said) == heard.npos) return true;
        }
        return false;
    }

    void lookAtText(D_Label* label) {
        if (label->GetText().empty() || label->Width() < 1) return;
        const Size size = label->getFontContentSize(), room = label->getContentSize();
        const std::string text = " \"" + label->GetText().substr(0, 40) + "\"";
        if (formerTexts().contains(label->GetText()))
            say(label, "is said in another language" + text);
        else if (hasForeignWord(label))
            say(label, "isn't translated" + text);
        if (size.height > room.height + uiScaled(Slack) && label->IsMultline())
            say(label, formatText("text is %d high in %d", int(size.height), int(room.height)) + text);
        else if (label->dividesWord() && label->GetCanvas()->IsTouchEnable())
            say(label, "caption divides a word" + text);
        else if (size.width > room.width + uiScaled(Slack))
            say(label, formatText("text is %d wide in %d", int(size.width), int(room.width)) + text);
        else if (!label->IsMultline() && size.height < uiScaled(SmallestText) - 1)
            say(label, "text is only " + std::to_string(int(size.height / uiScaled(1))) + " high" + text);
        const float left[] = {0, (room.width - size.width) / 2, room.width - size.width};
        m_texts.push_back({label,
                           placeOf(*label, {left[label->GetHorizontalAlignment()],
                                            (room.height - size.height) / 2, size.width, size.height}),
                           m_drawn});
    }

    // Whether a button is on a panel that doesn't contain the text. Such a panel and its buttons may cover
    // the text.
    static bool standsOnPanel(const D_Control* button, const D_Control* text) {
        for (const D_Canvas* canvas = button->GetCanvas(); canvas && !contains(canvas, text);
             canvas = canvas->GetCanvas())
            if (tells(canvas->GetBackgroundFile(), {"base/panel", "base/row"})) return true;
        return false;
    }

    // Finds texts and buttons under the camera's cut-out, which can't be read or tapped.
    void lookUnderCamera() {
        const int left = D_UI::Instance()->GetScreenOffsetL(), right = D_UI::Instance()->GetScreenOffsetR();
        const auto isHidden = [&](const Rect& place) {
            const float ends = place.origin.x + place.size.width + float(right);
            return (left && place.origin.x < float(left) - uiScaled(Slack)) ||
                   (right && ends > m_screen.size.width + uiScaled(Slack));
        };
        for (const auto* kind : {&m_targets, &m_texts})
            for (const Target& target : *kind)
                if (const bool isGround = target.place.size.width > m_screen.size.width * 0.5f;
                    !isGround && isHidden(target.place))
                    say(target.control, "lies under the camera");
    }

    // Finds texts under a button or a price that is drawn later.
    void lookForCovered() {
        for (const Target& text : m_texts)
            for (const Target& button : m_buttons)
                if (button.drawn > text.drawn && !standsOnPanel(button.control, text.control) &&
                    areaOf(common(text.place, button.place)) > 0.3f * areaOf(text.place)) {
                    say(text.control, "lies under " + pathOf(button.control));
                    break;
                }
    }

    // Finds two numbers without a gap between them, which would be read as one: "20000+1200".
    void lookForJoinedNumbers() {
        const auto isDigit = [](char c) { return std::isdigit(uint8_t(c)); };
        for (const Target& left : m_texts)
            for (const Target& right : m_texts) {
                const std::string &first = static_cast<const D_Label*>(left.control)->GetText(),
                                  &second = static_cast<const D_Label*>(right.control)->GetText();
                const float gap = right.place.origin.x - left.place.origin.x - left.place.size.width;
                const Rect &a = left.place, &b = right.place;
                const float shared = std::min(a.origin.y + a.size.height, b.origin.y + b.size.height) -
                                     std::max(a.origin.y, b.origin.y);
                if (&left != &right && b.origin.x > a.origin.x && gap < uiScaled(Slack) &&
                    shared > 0.5f * std::min(a.size.height, b.size.height) && isDigit(first.back()) &&
                    (isDigit(second.front()) || second.front() == '+'))
                    say(left.control, "\"" + first + "\" runs into \"" + second + "\"");
            }
    }

    // Finds pictures of the screen itself, such as a compass, that are under a button.
    void lookForCoveredPictures() {
        for (const Target& picture : m_pictures)
            for (const Target& button : m_targets)
                if (button.drawn > picture.drawn && !tells(button.control->GetName(), {"Shade"}) &&
                    !standsOnPanel(button.control, picture.control) &&
                    areaOf(common(picture.place, button.place)) > 0.1f * areaOf(picture.place)) {
                    say(picture.control, "lies under " + pathOf(button.control));
                    break;
                }
    }

    static bool isUnfilled(const D_Control* partOfReward) {
        auto* icon = dynamic_cast<D_Image*>(partOfReward->GetCanvas()->GetControl("Icon"));
        return icon && icon->GetImage().empty();
    }

    void lookAtPicture(D_Image* image) {
        if (image->GetImage().empty() || image->Width() < 1) return;
        Sprite* sprite = image->sprite();
        Texture* texture = sprite ? sprite->getTexture() : nullptr;
        if (!texture) return say(image, "no picture " + image->GetImage().name);
        const Rect place = placeOf(*image, {0, 0, float(image->Width()), float(image->Height())});
        if (image->GetCanvas() == m_root && !image->IsTouchEnable() &&
            areaOf(place) < 0.05f * areaOf(m_screen))
            m_pictures.push_back({image, place, m_drawn});
        const Point from = image->toWorld({0, 0}), to = image->toWorld({1, 0});
        if (IsArial() && to.x > from.x && pointsSideways(image->GetImage().name))
            say(image, "points to where one has come from: " + image->GetImage().name);
        const Rect part = pictureRect(image->GetImage(), texture);
        if (image->GetSizeMode() != SizeStretch || std::min(part.size.width, part.size.height) < StripHeight)
            return;
        const float shape = image->getContentSize().width / image->getContentSize().height *
                            part.size.height / part.size.width;
        if (shape > Distorted || shape < 1 / Distorted)
            say(image,
                formatText("picture is stretched by %d %%: ", int(100 * std::max(shape, 1 / shape) - 99.5f)) +
                    image->GetImage().name);
    }

    static Rect touchOf(const D_Control* control) {
        Rect touch = control->getRectTouch();
        if (areaOf(touch) == 0) touch = {0, 0, float(control->Width()), float(control->Height())};
        return placeOf(*control, touch);
    }

    // Whether a control may be small, since it only opens an explanation: it does no harm if a player misses
    // it.
    static bool mayBeSmall(const D_Control* control) {
        static constexpr std::initializer_list<const char*> small = {
            "HonorImg",
            "MoneyImg",
            "StarImg",               // prices, on the button that charges them
            "SelfMoneyCanvs.Image",  // coins, above the dew
            "RewardCanvas.GoldImg",  // one of several lines
            "NobilityListBox.",      // one of several lines
            "StarCanvas.ImgStar",    // close to a card
            "SkillHelpImg",          // at the edge of its card
            "FarmerCanvs.BtnImg",
            "ProtectCanvas.BtnImg",  // a goblin who walks through the town covers a part of both buttons
        };
        return tells(pathOf(control), small);
    }
    // Checks the size of a control for fingers, including free space around it.
    void lookAtSize(const D_Control* control) {
        if (!control->doesSomething() || mayBeSmall(control)) return;
        const Size felt = m_takers.felt(control);
        if (felt.width > 0 && std::min(felt.width, felt.height) < Fingertip - 1)
            say(control, formatText("is too small to be hit: %d x %d", int(felt.width), int(felt.height)));
    }

    // Checks that a control isn't too close to one that pays or can't be undone.
    void lookAtNeighbours(const D_Control* control) {
        if (!control->doesSomething()) return;
        const D_Control* costly = m_takers.costlyNeighbour(control);
        if (costly && m_takers.felt(control).width > 0)
            say(control, "is closer than 1 mm to what pays or can't be undone: " + pathOf(costly));
    }

    void lookAtTouch(D_Control* control, Rect window) {
        const Rect whole = touchOf(control);
        Rect place = common(whole, window);
        const bool isCut = areaOf(place) < areaOf(whole) * 0.95f;  // by the list's edge, until it is scrolled
        // Outside of its canvas a control takes no touches.
        if (control->IsClipToAncestors())
            for (const D_Canvas* canvas = control->GetCanvas(); canvas; canvas = canvas->GetCanvas())
                place = common(place, touchOf(canvas));
        if (areaOf(common(whole, m_screen)) < areaOf(whole) * 0.8f && areaOf(whole) < areaOf(m_screen) * 0.5f)
            say(control, "is outside of the screen");
        else if (!isCut && std::min(place.size.width, place.size.height) < uiScaled(Fingertip))
            lookAtSize(control);
        if (!isCut) lookAtNeighbours(control);
        m_targets.push_back({control, place, m_drawn});
    }

    static bool contains(const D_Control* outer, const D_Control* inner) {
        for (const Node* node = inner; node; node = node->getParent())
            if (node == outer) return true;
        return false;
    }

    // Finds touch areas that overlap. A button may be on a larger control that takes touches, too.
    void compareTouches() {
        for (size_t i = 0; i < m_targets.size(); ++i)
            for (size_t j = i + 1; j < m_targets.size(); ++j) {
                const Target &a = m_targets[i], &b = m_targets[j];
                if (contains(a.control, b.control) || contains(b.control, a.control)) continue;
                if (areaOf(a.place) > 0.95f * areaOf(m_screen))
                    continue;  // The shade behind a window closes it.
                const float shared = areaOf(common(a.place, b.place));
                // What lies above a shade gets no touches that are meant for what the shade covers.
                if (shared > 0.95f * areaOf(a.place) && areaOf(b.place) > 2 * areaOf(a.place)) break;
                const float smaller = std::min(areaOf(a.place), areaOf(b.place));
                const float larger = std::max(areaOf(a.place), areaOf(b.place));
                const bool lies = (shared > 0.95f * smaller && smaller < 0.5f * larger) ||
                                  (shared > 0.6f * smaller && smaller < 0.05f * larger);
                if (shared > 0.15f * smaller && !lies) say(a.control, "covers " + pathOf(b.control));
            }
    }

    Rect m_screen;
    const D_Canvas* m_root;
    const TouchTargets m_takers;
    std::vector<Target> m_targets, m_texts, m_buttons, m_pictures;
    size_t m_drawn = 0;
};

}  // namespace

void hearPeople() {
    Messages::g_beforeHandler = [](const Message& message) {
        heard.append(reinterpret_cast<const char*>(message.bytes()), message.length());
    };
}

void rememberTexts() { formerLanguage = g_Lang; }

std::string pathOf(const D_Control* control) {
    std::string path = control->GetName();
    for (const D_Canvas* canvas = control->GetCanvas(); canvas && canvas->GetCanvas();
         canvas = canvas->GetCanvas())
        if (!canvas->GetName().empty()) path = canvas->GetName() + "." + path;
    return path;
}

std::vector<std::string> faultsOf(D_Canvas* root) { return std::move(Inspection(root).faults); }
