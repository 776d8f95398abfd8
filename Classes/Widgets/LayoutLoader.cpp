// Reads the layout format. Most lengths are drawn for a window of 1024 x 768, and scaled to the real one;
// values of "R_..." attributes are parts of another length, mostly the parent's.
#include "Classes/Widgets/LayoutLoader.h"

#include <algorithm>
#include <cstdlib>
#include <string_view>
#include <vector>

#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Widgets/D_CustomCache.h"
#include "Classes/Widgets/D_Frame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_ScrollView.h"
#include "Classes/Widgets/D_ScrollViewEx.h"
#include "Classes/Widgets/D_UI.h"
#include "Classes/Widgets/ExtraWidth.h"
#include "Classes/Widgets/LayoutAttributes.h"
#include "Classes/Widgets/LayoutElements.h"
#include "engine/base/Log.h"
#include "engine/base/Time.h"
#include "engine/files/Files.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Director.h"

using namespace engine;
using Geometry = D_Control::Geometry;

namespace {

// A layout file that is open while its controls are built. A file that is already open can't be read again:
// it would contain itself without end.
class LayoutFile {
public:
    // Opens the first of these files that can be read.
    explicit LayoutFile(std::initializer_list<std::string> names) {
        for (const std::string& name : names) {
            const std::string path = fullPath(name);
            if (path.empty() || std::ranges::find(openPaths(), path) != openPaths().end()) continue;
            m_document = Tinyxml_loader::LoadTiXmlCodument(name, false);
            if (!root()) continue;
            openPaths().push_back(path);
            m_isOpen = true;
            return;
        }
    }
    ~LayoutFile() {
        if (m_isOpen) openPaths().pop_back();
    }
    LayoutFile(const LayoutFile&) = delete;

    Row root() const { return Row(m_document); }  // an empty row if no file could be read

private:
    static std::vector<std::string>& openPaths() {
        static std::vector<std::string> paths;
        return paths;
    }

    Tinyxml_loader::Document m_document;
    bool m_isOpen = false;
};

}  // namespace

struct LayoutLoader::Box {
    Row element = Row();    // the controls inside the box are its children
    Size size;              // of the control, in pixels
    float extraWidth = 0;   // how many pixels the control is wider than in its file
    bool isButton = false;  // only set if the control is wider than in its file
};

// --- The window

bool LayoutLoader::load(const std::string& path) {
    const LayoutFile file{path};
    if (!file.root().has("Name")) return false;
    m_frame.m_name = file.root().text("Name");
    m_frame.m_path = path;
    const size_t slash = path.rfind('/');
    m_frame.m_folder = slash == std::string::npos ? "./" : path.substr(0, slash + 1);
    constexpr bool inherited = false;
    readHeader(file.root(), inherited);
    addChildren(*m_frame.m_root, rootBox(file.root()));
    return true;
}

// Reads size, sprite sheet, background and kind of the layout. If it inherits another one, that is read
// first, and sets the size, except a height that `OwnH` gives.
void LayoutLoader::readHeader(const Row& layout, bool inherited) {
    if (m_mood.empty()) m_mood = layout.text("Mood");
    const LayoutAttributes a(layout, m_mood);
    if (!m_ownHeight && a.has("OwnH")) m_ownHeight = int(a.length("OwnH"));
    if (a.integer("Wide")) m_extraWidth = ExtraWidth::ofWindow();
    if (!a.text("Inherit").empty()) {
        addBase(a.text("Inherit"));
    } else {
        const Size screen = D_UI::Instance()->GetScreenSize();
        const int width = a.has("W") ? int(a.length("W") + m_extraWidth) : int(a.real("R_W") * screen.width);
        const int height = a.has("H") ? int(a.length("H")) : int(a.real("R_H") * screen.height);
        m_frame.m_relative = (a.has("W") ? 0 : Geometry::RelWidth) | (a.has("H") ? 0 : Geometry::RelHeight);
        m_frame.SetSize(width, m_ownHeight ? m_ownHeight : height);
    }
    if (!a.text("res").empty()) {
        m_frame.m_sheet = a.text("res");
        D_UI::Instance()->AddSpriteFramesWithFile(m_frame.m_sheet);
    }
    if (const auto picture = a.picture("Background"))
        m_frame.SetBackground(picture->kind, picture->name, inherited);
    if (a.integer("IsPop") == 1) m_frame.m_pop = true;
}

// Adds the controls of a layout that this one inherits.
void LayoutLoader::addBase(const std::string& name) {
    const LayoutFile file{m_frame.m_folder + name, name};
    if (!file.root()) return;
    const size_t index = m_frame.m_bases.size();
    m_frame.m_bases.push_back({name, {}});
    constexpr bool inherited = true;
    readHeader(file.root(), inherited);  // may add further entries to `m_bases`
    const auto& controls = m_frame.m_root->controls();
    const size_t before = controls.size();
    addChildren(*m_frame.m_root, rootBox(file.root()));
    for (size_t i = before; i < controls.size(); ++i)
        m_frame.m_bases[index].controls.emplace_back(controls[i].get());
}

LayoutLoader::Box LayoutLoader::rootBox(const Row& layout) const {
    return {.element = layout,
            .size = {float(m_frame.Width()), float(m_frame.Height())},
            .extraWidth = m_extraWidth};
}

// --- The controls in a canvas

void LayoutLoader::addFile(D_Canvas& canvas, const std::string& name, SearchOrder order) {
    addFile(canvas, name, order, {.size = canvas.getContentSize()});
}

void LayoutLoader::addFile(D_Canvas& canvas, const std::string& name, SearchOrder order, Box box) {
    const std::string inFolder = m_frame.m_folder + name;
    const LayoutFile file = order == OwnFolderFirst ? LayoutFile{inFolder, name} : LayoutFile{name, inFolder};
    box.element = file.root();
    if (box.element) addChildren(canvas, box);
}

void LayoutLoader::addChildren(D_Canvas& canvas, Box box) {
    // If the layout allows `More` cells, the existing ones don't grow, and the extra width is used for
    // further ones.
    const float step = box.extraWidth > 0 ? LayoutAttributes(box.element).length("More") : 0;
    if (step) box.extraWidth = 0;
    Row last;
    for (const Row element : box.element) {
        D_Control* child = build(element, box);
        if (!child) continue;
        append(canvas, child, element.text("Name"));
        last = element;
    }
    if (step && last) repeat(last, canvas, step, box);
}

// Adds a control. If it has no name, since no code needs it, it gets a number.
void LayoutLoader::append(D_Canvas& canvas, D_Control* child, const std::string& name) {
    canvas.Append(child, name.empty() ? "#" + std::to_string(canvas.controls().size()) : name);
}

// Repeats the last cell of a row every `step` pixels, with the next numbers in its name, as often as it fits.
// The rest of the width is divided between all cells.
void LayoutLoader::repeat(const Row& cell, D_Canvas& canvas, float step, const Box& box) {
    const std::string name = cell.text("Name");
    const size_t numberAt = name.find_last_not_of("0123456789") + 1;
    const std::string nameWithoutNumber = name.substr(0, numberAt);
    const int number = std::atoi(name.c_str() + numberAt);
    if (cell.has("Right")) step = -step;  // the row begins at the right
    for (int i = 1;; ++i) {
        D_Control* next = build(cell, box);  // never null, since this element has been built before
        const float x = next->getPositionX() + step * float(i);
        if (x < 0 || x + float(next->Width()) > box.size.width) break;
        next->setPositionX(x);
        append(canvas, next, name.empty() ? name : nameWithoutNumber + std::to_string(number + i));
    }
    std::vector<D_Control*> cells;
    for (D_Control* control : canvas.controls())
        if (control->GetName().starts_with(nameWithoutNumber)) cells.push_back(control);
    const float first = cells.front()->getPositionX(), last = cells.back()->getPositionX();
    const float rest = box.size.width - float(cells.front()->Width()) - first - last;
    for (size_t i = 1; i < cells.size(); ++i)
        cells[i]->setPositionX(cells[i]->getPositionX() + rest * float(i) / float(cells.size() - 1));
}

// --- Size and position of a control

namespace {

// The second parameter of these functions is the parent's size. They note in the geometry which values are
// parts of the parent's size, and from which edge distances are counted.
Size sizeOf(const LayoutAttributes& a, Size parent, ExtraWidth& extra, Geometry& g) {
    int height = 0, width = 0;
    if (a.has("H")) {
        height = int(a.length("H"));
    } else {
        const float whole = g.fixed == Geometry::HeightByWidth ? parent.width : parent.height;
        height = int(whole * a.real("R_H") + 0.5);
        g.relative |= Geometry::RelHeight;
    }
    if (a.has("W")) {
        width = int(a.length("W") + extra.grow(a.length("W")));
        const bool isSquare = a.integer("W") == a.integer("H");
        if (a.real("Grow") > 0 && isSquare) height = width;
    } else {
        const bool isByHeight = g.fixed == Geometry::WidthByHeight;
        if (!isByHeight) extra.growByPart(a.real("R_W"));
        width = int((isByHeight ? parent.height : parent.width) * a.real("R_W") + 0.5);
        g.relative |= Geometry::RelWidth;
    }
    return {float(width), float(height)};
}

float xOf(const LayoutAttributes& a, Size parent, float width, const ExtraWidth& extra, Geometry& g) {
    if (a.has("Right")) {
        g.anchor |= Geometry::FromRight;
        return extra.fromRight(a.length("Right"), width);
    }
    if (a.has("R_Right")) {
        g.anchor |= Geometry::FromRight;
        g.relative |= Geometry::RelRight;
        return float(parent.width * (1 - a.real("R_Right")) - width);
    }
    if (a.has("R_X")) {
        g.relative |= Geometry::RelX;
        return float(parent.width * a.real("R_X"));
    }
    if (g.center & Geometry::Across) return (parent.width - width) * 0.5f;
    return extra.fromLeft(a.length("X"), width);
}

float yOf(const LayoutAttributes& a, Size parent, float height, Geometry& g) {
    if (a.has("Top")) {
        g.anchor |= Geometry::FromTop;
        return parent.height - height - a.length("Top");
    }
    if (a.has("R_Top")) {
        g.anchor |= Geometry::FromTop;
        g.relative |= Geometry::RelTop;
        return float(parent.height * (1 - a.real("R_Top")) - height);
    }
    if (a.has("R_Y")) {
        g.relative |= Geometry::RelY;
        return float(parent.height * a.real("R_Y"));
    }
    if (g.center & Geometry::Up) return (parent.height - height) * 0.5f;
    return a.length("Y");
}

void setTouch(D_Control& control, const LayoutAttributes& a) {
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

// A mask that shows its control only once it has been visible for half a second. Otherwise the pictures for
// slow answers would flash up before each fast one.
struct LateMask : Node {
    using Node::draw;
    void draw(Renderer& renderer) override {
        constexpr double wait = 500, hidden = 250;  // milliseconds
        const double now = Time::now();
        if (now - m_drawn > hidden) m_since = now;
        m_drawn = now;
        if (now - m_since >= wait) renderer.fill({{}, Director::winSize()});
    }

private:
    double m_since = 0, m_drawn = -1e9;  // -1e9: never
};

void turn(D_Control& control, const LayoutAttributes& a) {
    if (a.has("RotationX")) control.setRotationX(float(a.real("RotationX")));
    if (a.has("Rotation")) control.setRotation(float(a.real("Rotation")));
    if (a.has("RotationY")) control.setRotationY(float(a.real("RotationY")));
}

}  // namespace

// --- The control of an element

D_Control* LayoutLoader::build(const Row& element, const Box& parent) {
    const LayoutAttributes a(element, m_mood);
    Geometry g;
    g.fixed = a.integer("Fixed");
    g.center = uint8_t(a.integer("Center"));
    g.ipx = uint8_t(a.integer("Ipx"));
    ExtraWidth extra(element, parent.element, parent.size.width, parent.extraWidth, parent.isButton);
    const Size size = sizeOf(a, parent.size, extra, g);
    const Point place{xOf(a, parent.size, size.width, extra, g), yOf(a, parent.size, size.height, g)};

    D_Control* control = make({.element = element,
                               .size = size,
                               .extraWidth = extra.growth(),
                               .isButton = extra.growth() > 0 && isButton(element)});
    if (!control) return nullptr;
    if (const auto picture = a.picture("Background")) control->SetBackground(picture->kind, picture->name);
    if (a.has("Tag")) control->setTag(a.integer("Tag"));
    setTouch(*control, a);
    control->setPosition(place.x, place.y);
    turn(*control, a);
    if (a.integer("Late")) control->setMask(autoreleased(new LateMask));
    if (a.has("zOrder")) control->setZ(a.integer("zOrder"));
    control->geometry = g;
    if (a.has("SC")) control->SetScaleFixed(a.real("SC"));
    return control;
}

D_Control* LayoutLoader::make(const Box& box) {
    const std::string_view kind = box.element.element();
    const LayoutAttributes a(box.element, m_mood);
    const auto [width, height] = box.size;

    if (D_Control* control = createElement(kind, a, width, height)) return control;
    if (kind == "Canvas" || kind == "Template") {
        auto* canvas = makeControl<D_Canvas>(width, height);
        for (const std::string& style : LayoutAttributes::SplitStr(a.text("Style"), ';'))
            if (!style.empty()) addFile(*canvas, style, OwnFolderLast, box);
        addChildren(*canvas, box);
        return canvas;
    }
    if (kind == "ListBox") return makeListBox(box);
    if (kind == "ScrollView") {
        auto* view = makeControl<D_ScrollView>(width, height);
        if (a.has("VC_W") && a.has("VC_H"))
            view->setViewContentSize({float(int(a.length("VC_W"))), float(int(a.length("VC_H")))});
        addChildren(*view->content(), box);
        return view;
    }
    if (kind == "ScrollViewEx") {
        auto* view = makeControl<D_ScrollViewEx>(width, height);
        if (a.has("VC_W") && a.has("VC_H")) view->setViewSize({a.length("VC_W"), a.length("VC_H")});
        addChildren(*view, box);
        return view;
    }
    if (kind == "Custom")
        return D_CustomCache::Instance()->GetCustom(a.text("File"), &m_frame, int(width), int(height));
    return nullptr;
}

D_Control* LayoutLoader::makeListBox(const Box& box) {
    const LayoutAttributes a(box.element, m_mood);
    const auto [width, height] = box.size;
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
    const Row item = box.element.child();
    if (std::string_view(item.element()) == "Template") {
        Box surroundings = box;
        if (!isDown) surroundings.extraWidth = 0;  // a wider row of cards has more cells, not larger ones
        list->SetTemplate(static_cast<D_Canvas*>(build(item, surroundings)));
    }
    if (!list->GetTemplate()) {
        log("list %s has no template", box.element.text("Name"));
        prepareStandIn(list);  // screens use the template's size
    }
    return list;
}
