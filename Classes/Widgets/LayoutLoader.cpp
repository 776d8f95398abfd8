// Reads the layout format. Most lengths are drawn for a window of 1024 x 768, and scaled to the real one;
// values of "R_..." attributes are parts of another length, mostly the parent's.
#include "Classes/Widgets/LayoutLoader.h"

#include <set>

#include "Classes/Data/Row.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Widgets/D_Button.h"
#include "Classes/Widgets/D_CheckBox.h"
#include "Classes/Widgets/D_CustomCache.h"
#include "Classes/Widgets/D_EditBox.h"
#include "Classes/Widgets/D_Frame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_LabelBMP.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_ProgressEx.h"
#include "Classes/Widgets/D_ResImage.h"
#include "Classes/Widgets/D_ScrollView.h"
#include "Classes/Widgets/D_ScrollViewEx.h"
#include "Classes/Widgets/D_TimerImage.h"
#include "Classes/Widgets/D_UI.h"
#include "Classes/Widgets/ExtraWidth.h"
#include "engine/base/Log.h"
#include "engine/files/Files.h"

using namespace engine;
using Geometry = D_Control::Geometry;

namespace {

// --- Values of attributes

class Attributes {
public:
    explicit Attributes(const Row& element, std::string_view mood = {}) : m_element(element), m_mood(mood) {}

    bool has(const char* name) const { return m_element.has(name); }
    std::string text(const char* name) const { return m_element.text(name); }
    int integer(const char* name) const { return m_element.i32(name); }
    double real(const char* name) const { return m_element.f64(name); }
    // In pixels.
    float length(const char* name) const { return integer(name) * D_UI::Instance()->GetScale(); }

    // "{kind,name}"
    std::optional<Picture> picture(const char* name) const { return toPicture(text(name)); }
    // Also accepts a file name alone.
    Picture pictureOrFile(const char* name) const {
        return picture(name).value_or(Picture{ImgFile, text(name)});
    }
    std::vector<Picture> pictures(const char* name) const {
        std::vector<Picture> result;
        for (const std::string& piece : SplitStr(text(name), ';'))
            if (auto picture = toPicture(piece)) result.push_back(*picture);
        return result;
    }
    std::optional<Color3> color(const char* name) const {
        auto parts = SplitStr(text(name), ',');
        if (parts.size() != 3) return {};
        auto byte = [&](int i) { return uint8_t(std::atoi(parts[i].c_str())); };
        return Color3{byte(0), byte(1), byte(2)};
    }
    std::optional<Rect> rect(const char* name) const {
        auto parts = SplitStr(text(name), ',');
        if (parts.size() != 4) return {};
        auto length = [&](int i) { return uiScaled(float(std::atoi(parts[i].c_str()))); };
        return Rect{length(0), length(1), length(2), length(3)};
    }

    static std::vector<std::string> SplitStr(const std::string& text, char separator) {
        std::vector<std::string> parts;
        for (size_t begin = 0;;) {
            size_t end = text.find(separator, begin);
            parts.push_back(text.substr(begin, end - begin));
            if (end == std::string::npos) return parts;
            begin = end + 1;
        }
    }
    // The two parts inside the first braces.
    static std::optional<std::pair<std::string, std::string>> SplitWithForm(const std::string& text) {
        size_t open = text.find('{'), close = text.find('}', open);
        if (open == std::string::npos || close == std::string::npos) return {};
        auto parts = SplitStr(text.substr(open + 1, close - open - 1), ',');
        if (parts.size() != 2 || parts[0].empty() || parts[1].empty()) return {};
        return std::pair{parts[0], parts[1]};
    }

private:
    std::optional<Picture> toPicture(const std::string& text) const {
        auto parts = SplitWithForm(text);
        if (!parts) return {};
        return Picture{D_CtrlImgType(std::atoi(parts->first.c_str())), inMood(parts->second)};
    }
    // The pictures of which windows consist exist in the colours of each group of screens (`Mood`).
    // assets/art/moods.xml defines them.
    std::string inMood(const std::string& picture) const {
        static const std::set<std::string> pieces = {
            "ui/base/panel.png",    "ui/base/title.png",      "ui/base/row.png",
            "ui/base/row_dark.png", "ui/base/row_chosen.png", "ui/base/slot.png",
            "ui/base/crest.png",    "ui/base/tab.png",        "ui/base/tab_chosen.png"};
        if (m_mood.empty() || !pieces.contains(picture)) return picture;
        return picture.substr(0, picture.rfind('.')) + "_" + std::string(m_mood) + ".png";
    }

    Row m_element;
    std::string_view m_mood;
};

// --- Files

// A layout file that is open while its controls are built. A file that is already open can't be read again:
// it would contain itself without end.
class LayoutFile {
public:
    explicit LayoutFile(std::initializer_list<std::string> names) {
        for (const std::string& name : names) {
            std::string path = fullPath(name);
            if (path.empty() || std::find(open().begin(), open().end(), path) != open().end()) continue;
            m_document = Tinyxml_loader::LoadTiXmlCodument(name, false);
            if (!root()) continue;
            open().push_back(path);
            m_opened = true;
            return;
        }
    }
    ~LayoutFile() {
        if (m_opened) open().pop_back();
    }
    LayoutFile(const LayoutFile&) = delete;

    Row root() const { return Row(m_document); }

private:
    static std::vector<std::string>& open() {
        static std::vector<std::string> paths;
        return paths;
    }

    Tinyxml_loader::Document m_document;
    bool m_opened = false;
};

}  // namespace

bool LayoutLoader::load(const std::string& path) {
    LayoutFile file{path};
    if (!file.root().has("Name")) return false;
    m_frame.m_name = file.root().text("Name");
    m_frame.m_path = path;
    size_t slash = path.rfind('/');
    m_frame.m_folder = slash == std::string::npos ? "./" : path.substr(0, slash + 1);
    header(file.root(), false);
    children(file.root(), *m_frame.m_root, float(m_frame.Width()), float(m_frame.Height()));
    return true;
}

void LayoutLoader::base(const std::string& name) {
    LayoutFile file{m_frame.m_folder + name, name};
    if (!file.root()) return;
    size_t record = m_frame.m_bases.size();
    m_frame.m_bases.push_back({name, {}});
    header(file.root(), true);
    const auto& controls = m_frame.m_root->controls();
    size_t before = controls.size();
    children(file.root(), *m_frame.m_root, float(m_frame.Width()), float(m_frame.Height()));
    for (size_t i = before; i < controls.size(); ++i)
        m_frame.m_bases[record].controls.emplace_back(controls[i].get());
}

// Reads size, sprite sheet, background and kind of the layout. If it inherits another one, that is read
// first, and sets the size, except a height that `OwnH` gives.
void LayoutLoader::header(const Row& layout, bool inherited) {
    if (m_mood.empty()) m_mood = layout.text("Mood");
    Attributes a(layout, m_mood);
    if (!m_height && a.has("OwnH")) m_height = int(a.length("OwnH"));
    if (a.integer("Wide")) m_extra = ExtraWidth::ofWindow();
    if (!a.text("Inherit").empty()) {
        base(a.text("Inherit"));
    } else {
        Size screen = D_UI::Instance()->GetScreenSize();
        int width = a.has("W") ? int(a.length("W") + m_extra) : int(a.real("R_W") * screen.width);
        int height = m_height     ? m_height
                     : a.has("H") ? int(a.length("H"))
                                  : int(a.real("R_H") * screen.height);
        m_frame.m_relative = (a.has("W") ? 0 : Geometry::RelWidth) | (a.has("H") ? 0 : Geometry::RelHeight);
        m_frame.SetSize(width, height);
    }
    if (!a.text("res").empty()) {
        m_frame.m_sheet = a.text("res");
        D_UI::Instance()->AddSpriteFramesWithFile(m_frame.m_sheet);
    }
    if (auto picture = a.picture("Background"))
        m_frame.SetBackground(picture->kind, picture->name, inherited);
    if (a.integer("IsPop") == 1) m_frame.m_pop = true;
}

void LayoutLoader::addFile(D_Canvas& canvas, const std::string& name, SearchOrder order) {
    const std::string inFolder = m_frame.m_folder + name;
    LayoutFile file = order == OwnFolderFirst ? LayoutFile{inFolder, name} : LayoutFile{name, inFolder};
    Size size = canvas.getContentSize();
    if (file.root()) children(file.root(), canvas, size.width, size.height);
}

void LayoutLoader::children(const Row& parent, D_Canvas& canvas, float width, float height) {
    // If the layout allows `More` cells, the existing ones don't grow, and the extra width is used for
    // further ones.
    const float more = m_extra > 0 ? Attributes(parent).length("More") : 0;
    const float extra = more ? std::exchange(m_extra, 0) : m_extra;
    const Row outer = std::exchange(m_parent, parent);
    Row last;
    for (Row element : parent) {
        D_Control* child = control(element, width, height);
        if (!child) continue;
        append(canvas, child, element.text("Name"));
        last = element;
    }
    if (more && last) repeat(last, canvas, more, width, height);
    m_parent = outer;
    m_extra = extra;
}

// Adds a control. If it has no name, since no code needs it, it gets a number.
void LayoutLoader::append(D_Canvas& canvas, D_Control* child, const std::string& name) {
    canvas.Append(child, name.empty() ? "#" + std::to_string(canvas.controls().size()) : name);
}

// Repeats the last cell of a row, with the next numbers in its name, as often as it fits. The rest of the
// width is divided between all cells.
void LayoutLoader::repeat(const Row& element, D_Canvas& canvas, float step, float width, float height) {
    const std::string name = element.text("Name");
    const size_t digits = name.find_last_not_of("0123456789") + 1;
    const int number = std::atoi(name.c_str() + digits);
    if (element.has("Right")) step = -step;  // the row begins at the right
    for (int i = 1; D_Control* next = control(element, width, height); ++i) {
        const float x = next->getPositionX() + step * float(i);
        if (x < 0 || x + float(next->Width()) > width) break;
        next->setPositionX(x);
        append(canvas, next, name.empty() ? name : name.substr(0, digits) + std::to_string(number + i));
    }
    std::vector<D_Control*> cells;
    for (D_Control* cell : canvas.controls())
        if (cell->GetName().starts_with(name.substr(0, digits))) cells.push_back(cell);
    const float first = cells.front()->getPositionX(), last = cells.back()->getPositionX();
    const float rest = width - float(cells.front()->Width()) - first - last;
    for (size_t i = 1; i < cells.size(); ++i)
        cells[i]->setPositionX(cells[i]->getPositionX() + rest * float(i) / float(cells.size() - 1));
}

namespace {

// Returns the control's size; `pw` and `ph` are the parent's. A length that is a part of the parent's is
// marked in the geometry.
Size sizeOf(const Attributes& a, float pw, float ph, ExtraWidth& growth, Geometry& g) {
    int height = 0, width = 0;
    if (a.has("H")) {
        height = int(a.length("H"));
    } else {
        height = int((g.fixed == Geometry::HeightByWidth ? pw : ph) * a.real("R_H") + 0.5);
        g.relative |= Geometry::RelHeight;
    }
    if (a.has("W")) {
        width = int(a.length("W") + growth.of(a.length("W")));
        if (a.real("Grow") > 0 && a.integer("W") == a.integer("H")) height = width;
    } else {
        if (g.fixed != Geometry::WidthByHeight) growth.ofPart(a.real("R_W"));
        width = int((g.fixed == Geometry::WidthByHeight ? ph : pw) * a.real("R_W") + 0.5);
        g.relative |= Geometry::RelWidth;
    }
    return {float(width), float(height)};
}

float xOf(const Attributes& a, float pw, float width, const ExtraWidth& growth, Geometry& g) {
    if (a.has("Right")) {
        g.anchor |= Geometry::FromRight;
        return growth.fromRight(a.length("Right"), width);
    }
    if (a.has("R_Right")) {
        g.anchor |= Geometry::FromRight;
        g.relative |= Geometry::RelRight;
        return float(pw * (1 - a.real("R_Right")) - width);
    }
    if (a.has("R_X")) {
        g.relative |= Geometry::RelX;
        return float(pw * a.real("R_X"));
    }
    if (g.center & Geometry::Across) return (pw - width) * 0.5f;
    return growth.fromLeft(a.length("X"), width);
}

float yOf(const Attributes& a, float ph, float height, Geometry& g) {
    if (a.has("Top")) {
        g.anchor |= Geometry::FromTop;
        return ph - height - a.length("Top");
    }
    if (a.has("R_Top")) {
        g.anchor |= Geometry::FromTop;
        g.relative |= Geometry::RelTop;
        return float(ph * (1 - a.real("R_Top")) - height);
    }
    if (a.has("R_Y")) {
        g.relative |= Geometry::RelY;
        return float(ph * a.real("R_Y"));
    }
    return g.center & Geometry::Up ? (ph - height) * 0.5f : a.length("Y");
}

void setTouch(D_Control& control, const Attributes& a) {
    if (const int touch = a.integer("Touch")) {
        control.SetTouchEnable(true);
        control.SetClipToAncestors(touch != TouchableEverywhere);
    }
    control.SetFinal(a.integer("Final") == 1);
    control.SetToggle(a.integer("Toggle") == 1);
    if (a.has("Zoom")) control.SetZoomEnable(a.integer("Zoom") != 0);
    if (a.has("Priority")) control.SetEvtPriority(a.integer("Priority"));
    if (auto rect = a.rect("RectTouch")) control.setRectTouch(*rect);
}

void turn(D_Control& control, const Attributes& a) {
    if (a.has("RotationX")) control.setRotationX(float(a.real("RotationX")));
    if (a.has("Rotation")) control.setRotation(float(a.real("Rotation")));
    if (a.has("RotationY")) control.setRotationY(float(a.real("RotationY")));
}

}  // namespace

D_Control* LayoutLoader::control(const Row& element, float pw, float ph) {
    Attributes a(element, m_mood);
    Geometry g;
    g.fixed = a.integer("Fixed");
    g.center = uint8_t(a.integer("Center"));
    g.ipx = uint8_t(a.integer("Ipx"));
    const float extra = m_extra;
    ExtraWidth growth(element, m_parent, pw, extra, m_inButton);
    const Size size = sizeOf(a, pw, ph, growth, g);
    const Point place{xOf(a, pw, size.width, growth, g), yOf(a, ph, size.height, g)};

    m_extra = growth.own();
    const bool inButton = std::exchange(m_inButton, m_extra > 0 && isButton(element));
    D_Control* control = make(element, size.width, size.height);
    m_extra = extra;
    m_inButton = inButton;
    if (!control) return nullptr;
    if (auto picture = a.picture("Background")) control->SetBackground(picture->kind, picture->name);
    if (a.has("Tag")) control->setTag(a.integer("Tag"));
    setTouch(*control, a);
    control->setPosition(place.x, place.y);
    turn(*control, a);
    if (a.has("zOrder")) control->setZ(a.integer("zOrder"));
    control->geometry = g;
    if (a.has("SC")) control->SetScaleFixed(a.real("SC"));
    return control;
}

// --- One function for each element

namespace {

D_Control* makeButton(const Attributes& a, float width, float height) {
    auto* button = makeControl<D_Button>(width, height, a.text("Text"));
    if (!a.text("NormalImg").empty()) button->SetNormalImg(a.text("NormalImg"));
    if (!a.text("DisableImg").empty()) button->SetDisabledImg(a.text("DisableImg"));
    return button;
}

D_Control* makeLabel(const Attributes& a, float width, float height) {
    auto* label = makeControl<D_Label>(width, height);
    bool bitmap = a.has("BmpFont");
    if (bitmap) label->SetBmpFont(a.text("BmpFont"));
    float adjustment = bitmap ? float(g_FontFixed) : 0;
    float size = a.has("R_FSize") ? float(height * a.real("R_FSize")) + uiScaled(adjustment)
                                  : uiScaled(float(a.real("FSize")) + adjustment);
    label->SetFontSize(size);
    if (a.has("TextAlignment")) label->SetHorizontalAlignment(D_TextAlignmentH(a.integer("TextAlignment")));
    if (a.has("VTextAlignment")) label->SetVerticalAlignment(D_TextAlignmentV(a.integer("VTextAlignment")));
    label->SetMultline(a.integer("Multline") > 0);
    label->SetVerbatim(a.integer("Verbatim") > 0);
    if (auto color = a.color("Color")) label->SetColor(*color);
    label->SetText(a.text("Text"));
    return label;
}

D_Control* makeLabelBMP(const Attributes& a, float width, float height) {
    auto* label = makeControl<D_LabelBMP>(width, height, a.text("File"));
    label->SetText(a.text("Text"));
    return label;
}

D_Control* makeEditBox(const Attributes& a, float width, float height) {
    float marginX = 0, marginY = 0;
    if (auto padding = Attributes::SplitWithForm(a.text("Padding"))) {
        marginX = float(int(uiScaled(float(std::atoi(padding->first.c_str())))));
        marginY = float(int(uiScaled(float(std::atoi(padding->second.c_str())))));
    }
    auto* box = makeControl<D_EditBox>(width, height, marginX, marginY, a.length("FSize"),
                                       a.integer("Password") == 1);
    box->SetNumberOnly(a.integer("IsNum") == 1);
    if (auto color = a.color("Color")) box->SetColor(*color);
    box->setEnterButton(a.text("Enter"));
    return box;
}

D_Control* makeImage(const Attributes& a, float width, float height) {
    auto* image = makeControl<D_Image>(width, height);
    if (a.has("SizeMode")) image->SetSizeMode(D_ImgSizeMode(a.integer("SizeMode")));
    if (a.has("Image")) {
        Picture picture = a.pictureOrFile("Image");
        image->SetImage(picture.kind, picture.name);
    }
    for (const Picture& frame : a.pictures("Anim")) image->AppendAnimFrame(frame.kind, frame.name);
    image->SetAnimDelay(float(a.real("AnimDaly")));
    return image;
}

D_Control* makeTimerImage(const Attributes& a, float width, float height) {
    auto* timer = makeControl<D_TimerImage>(width, height, a.integer("TimerType"));
    Picture picture = a.pictureOrFile("Image");
    timer->SetImage(picture.kind, picture.name);
    return timer;
}

D_Control* makeProgress(const Attributes& a, float width, float height) {
    auto* bar = makeControl<D_Progress>(width, height);
    if (a.has("Direction")) bar->SetDirection(D_ProgressDir(a.integer("Direction")));
    bar->SetInsideDist(float(a.real("InsideDist")));
    for (const Picture& layer : a.pictures("ProgressImage")) bar->AppendContent(layer.kind, layer.name);
    bar->SetMaximum(a.integer("MaxValue"));
    bar->SetContentValue(a.integer("CurValue"));
    return bar;
}

D_Control* makeProgressEx(const Attributes& a, float width, float height) {
    auto* bar = makeControl<D_ProgressEx>(width, height);
    if (a.has("Direction")) bar->SetDirection(D_ProgressDir(a.integer("Direction")));
    Picture fill = a.pictureOrFile("ProgressImage"), back = a.pictureOrFile("ProgressBackground");
    bar->SetContentImage(fill.kind, fill.name);
    bar->SetProBackground(back.kind, back.name);
    if (a.has("MaxValue")) bar->SetMaximum(a.integer("MaxValue"));
    bar->SetContentValue(a.integer("CurValue"));
    return bar;
}

D_Control* makeCheckBox(const Attributes& a, float width, float height) {
    auto* box = makeControl<D_CheckBox>(width, height);
    auto side = [&](const char* pixels, const char* part, float whole) {
        return a.has(pixels) ? a.integer(pixels) : int(whole * a.real(part) + 0.5);
    };
    if (auto filler = a.picture("Filler"))
        box->SetFiller(filler->kind, filler->name, side("Filler_W", "FillerR_W", width),
                       side("Filler_H", "FillerR_H", height));
    return box;
}

D_Control* makeResImage(const Attributes& a, float width, float height) {
    auto* image = makeControl<D_ResImage>(width, height);
    image->SetResID(a.integer("ResID"));
    return image;
}

}  // namespace

D_Control* LayoutLoader::makeListBox(const Row& element, float width, float height) {
    const Attributes a(element, m_mood);
    const bool isDown = !a.has("ScrollViewDir") || a.integer("ScrollViewDir") != ScrollView::Across;
    auto* list = makeControl<D_ListBox>(width, height, isDown ? ScrollView::Down : ScrollView::Across);
    list->table()->SetTableViewHFillOrder(a.integer("HFillOrder") ? FillRightLeft : FillLeftRight);
    list->table()->SetTableViewVFillOrder(a.integer("VFillOrder") ? FillBottomUp : FillTopDown);
    list->SetShowEdgeShade(a.integer("EdgeShade") == 1);
    list->GatherFew(a.integer("GatherFew") == 1);
    // Unless the layout decides it, vertical lists fill their free space with empty rows. Narrow ones, such
    // as menus, don't.
    constexpr float menu = 320;
    list->ShowPlaces(a.has("Places") ? a.integer("Places") == 1 : isDown && width > uiScaled(menu));
    // A wider row of cards has more cells, not larger ones.
    const float extra = isDown ? m_extra : std::exchange(m_extra, 0);
    const Row item = element.child();
    if (std::string_view(item.element()) == "Template")
        list->SetTemplate(static_cast<D_Canvas*>(control(item, width, height)));
    if (!list->GetTemplate()) {
        log("list %s has no template", element.text("Name"));
        prepareStandIn(list);  // screens use the template's size
    }
    m_extra = extra;
    return list;
}

D_Control* LayoutLoader::make(const Row& element, float width, float height) {
    std::string_view kind = element.element();
    Attributes a(element, m_mood);

    using Maker = D_Control* (*)(const Attributes&, float, float);
    static const std::map<std::string_view, Maker> simple = {
        {"Button", makeButton},     {"Label", makeLabel},           {"LabelBMP", makeLabelBMP},
        {"EditBox", makeEditBox},   {"Image", makeImage},           {"TimerImage", makeTimerImage},
        {"Progress", makeProgress}, {"ProgressEx", makeProgressEx}, {"CheckBox", makeCheckBox},
        {"ResImage", makeResImage},
    };
    if (auto maker = simple.find(kind); maker != simple.end()) return maker->second(a, width, height);

    if (kind == "Canvas" || kind == "Template") {
        auto* canvas = makeControl<D_Canvas>(width, height);
        for (const std::string& style : Attributes::SplitStr(a.text("Style"), ';'))
            if (!style.empty()) addFile(*canvas, style, OwnFolderLast);
        children(element, *canvas, width, height);
        return canvas;
    }
    if (kind == "ListBox") return makeListBox(element, width, height);
    if (kind == "ScrollView") {
        auto* view = makeControl<D_ScrollView>(width, height);
        if (a.has("VC_W") && a.has("VC_H"))
            view->setViewContentSize({float(int(a.length("VC_W"))), float(int(a.length("VC_H")))});
        children(element, *view->content(), width, height);
        return view;
    }
    if (kind == "ScrollViewEx") {
        auto* view = makeControl<D_ScrollViewEx>(width, height);
        if (a.has("VC_W") && a.has("VC_H")) view->setViewSize({a.length("VC_W"), a.length("VC_H")});
        children(element, *view, width, height);
        return view;
    }
    if (kind == "Custom")
        return D_CustomCache::Instance()->GetCustom(a.text("File"), &m_frame, int(width), int(height));
    return nullptr;
}
