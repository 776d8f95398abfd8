// Begin reading at `Append`. The `D_TableView` inside scrolls the items; the list copies the template for
// each, or resets a reused one.
#include "Classes/Widgets/D_ListBox.h"

#include <algorithm>

#include "Classes/Widgets/D_Custom.h"
#include "Classes/Widgets/D_CustomCache.h"
#include "Classes/Widgets/D_ProgressEx.h"
#include "Classes/Widgets/D_ResImage.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {
constexpr float shadeLength = 50;     // in units of layouts
constexpr float shadeOverlap = 0.5f;  // how many pixels a shade reaches over the edge
constexpr int behindTheTable = -4;    // priority of items: the table gets touches before them
constexpr int Across = ScrollView::Across, Down = ScrollView::Down;
constexpr bool ToEnd = true, ToStart = false;  // where functions of `D_TableView` scroll to

// Finds the cards in a row: controls with a card's background that aren't inside another card.
void findGrounds(const D_Canvas& canvas, Point at, std::vector<Rect>& grounds) {
    for (D_Control* control : canvas.controls()) {
        const Rect place(at + control->getPosition(), control->getContentSize());
        if (std::ranges::any_of(grounds, [&](const Rect& ground) {
                return ground.contains({place.midX(), place.midY()});
            }))
            continue;
        const auto* image = dynamic_cast<D_Image*>(control);
        const std::string picture = image ? image->GetImage().name : "";
        if (control->GetBackgroundFile().starts_with("ui/base/row") || picture.starts_with("ui/base/slot") ||
            picture.starts_with("ui/res/head_bk"))
            grounds.push_back(place);
        else if (auto* inner = dynamic_cast<D_Canvas*>(control))
            findGrounds(*inner, place.origin, grounds);
    }
}
}  // namespace

D_ListBox::D_ListBox(float width, float height, int direction)
    : D_Control(CtrlListBox), m_direction(direction) {
    setContentSize({width, height});
    m_inner = makeControl<D_Canvas>(width, height);
    m_table = autoreleased(new D_TableView);
    m_table->InitWithViewSize({width, height});
    m_table->setDirection(direction);
    m_inner->addChild(m_table);
    m_table->SetCanvas(m_inner);
    m_table->reloadData();
    addChild(m_inner);

    if (direction != Across && direction != Down) return;
    const auto length = float(int(uiScaled(shadeLength)));  // whole pixels
    const Size size = direction == Across ? Size{length, height} : Size{width, length};
    for (int edge = 0; edge < 2; ++edge) {
        D_Image* shade = m_shades.emplace_back(makeControl<D_Image>(size.width, size.height));
        shade->SetImage(ImgFile, direction == Across ? "ui/res/control/listbox_right.png"
                                                     : "ui/res/control/listbox_up.png");
        addChild(shade);
    }
    // The pictures are for the right and for the upper edge: the opposite shade is mirrored.
    if (direction == Across)
        m_shades[0]->setRotationY(180);
    else
        m_shades[1]->setRotationX(180);
    placeShades();
}

void D_ListBox::placeShades() {
    const Size shade = m_shades[0]->getContentSize();
    if (m_direction == Across) {
        m_shades[0]->setPosition(-shadeOverlap, 0);
        m_shades[1]->setPosition(getContentSize().width - shade.width + shadeOverlap, 0);
    } else {
        m_shades[0]->setPosition(0, getContentSize().height - shade.height + shadeOverlap);
        m_shades[1]->setPosition(0, -shadeOverlap);
    }
}

Point D_ListBox::ShadeBefore() const {
    if (!m_showShades || m_shades.empty()) return {};
    const Size shade = m_shades[0]->getContentSize();
    if (m_direction == Down) return {0, -shade.height};
    return {m_table->GetHFillOrder() == FillRightLeft ? -shade.width : shade.width, 0};
}

D_ListBox::~D_ListBox() = default;

bool D_ListBox::SetTemplate(D_Canvas* canvas) {
    if (m_template || !canvas) return false;
    m_template = canvas;
    canvas->SetShowTextured(false);
    findGrounds(*canvas, {}, m_grounds);
    m_table->SetItemSize(std::max(canvas->Width(), 1), std::max(canvas->Height(), 1));
    return true;
}

size_t D_ListBox::CellsInRow(const char* name) const {
    int count = 1;
    while (m_template && m_template->GetControl(formatText(name, count + 1))) ++count;
    return size_t(count);
}

// --- Items

void prepareStandIn(D_ListBox* list) {
    auto* item = makeControl<D_Canvas>(1.f, 1.f);
    list->SetTemplate(item);
}

void D_ListBox::needTemplate() {
    if (!m_template) prepareStandIn(this);
}

D_Canvas* D_ListBox::Append(bool toEnd) {
    needTemplate();
    D_Canvas* item = addItem(toEnd);
    if (!item) return nullptr;
    updateTextures(item);
    arrangeRows();
    return item;
}

// Uses a removed item again, or makes a new one. Null if the table can't make items.
D_Canvas* D_ListBox::addItem(bool toEnd) {
    if (D_Canvas* used = m_table->GetFreeItem()) {
        used->SetShowTextured(false);
        _resetSub(used, m_template);
        if (toEnd) m_table->ReflashOffset(ToEnd);
        return used;
    }
    D_Canvas* fresh = m_table->AppendItem(toEnd);
    if (fresh) initItem(fresh);
    return fresh;
}

// A new item becomes a copy of the template.
void D_ListBox::initItem(D_Canvas* item) {
    item->m_name = GetName();  // for the log, if a control is missing in it
    item->SetShowTextured(false);
    item->SetBackground(m_template->GetBackgoundImgType(), m_template->GetBackgroundFile());
    item->SetTouchEnable(m_template->IsTouchEnable());
    item->SetZoomEnable(m_template->IsZoomEnable());
    if (item->IsTouchEnable()) item->SetEvtPriority(behindTheTable);
    for (D_Control* control : m_template->controls()) _appendSub(item, control);
}

void D_ListBox::updateTextures(D_Canvas* item) {
    if (m_table->isInSight(m_table->GetItemIndex(item)))
        item->SetShowTextured(true);
    else if (g_TextureAutoRelease)
        item->releaseTexture();
}

bool D_ListBox::Build(int count, bool restore, Point offset) {
    if (count < 0) return false;
    needTemplate();
    m_table->RemoveAllItem();
    for (int i = 0; i < count; ++i) addItem(ToStart);
    m_table->ReflashOffset(ToStart);
    if (restore) m_table->setContentOffset(m_table->inRange(offset));
    arrangeRows();
    return true;
}

void D_ListBox::arrangeRows() {
    gather();
    showPlaces();
}

// If the list isn't full, shows faint rows for the items that would still fit. They are behind all rows, so
// that the items cover the others.
void D_ListBox::showPlaces() {
    const Size view = m_table->getViewSize();
    const bool isDown = m_direction == Down;
    const int room = isDown ? int(view.height) / std::max(m_template->Height(), 1)
                            : int(view.width) / std::max(m_template->Width(), 1);
    const bool isShort = Count() > 0 && Count() <= room;
    const bool shown = m_showsPlaces && isShort && m_table->GetVFillOrder() == FillTopDown;
    if (shown && m_places.empty())
        for (int row = 0; row < room; ++row)
            for (const Rect& ground : m_grounds) addPlace(row, ground);
    for (D_Control* place : m_places) place->setVisible(shown);
}

void D_ListBox::addPlace(int row, const Rect& ground) {
    const Size view = m_table->getViewSize();
    const auto width = float(m_template->Width()), height = float(m_template->Height());
    Point corner;  // the lower left corner of the row
    if (m_direction == Down)
        corner.y = view.height - height * float(row + 1);
    else if (m_table->GetHFillOrder() == FillRightLeft)
        corner.x = view.width - width * float(row + 1);
    else
        corner.x = width * float(row);
    auto* place = makeControl<D_Control>();
    place->setContentSize(ground.size);
    place->setPosition(corner + ground.origin);
    place->SetBackground(ImgFile, "ui/base/row_place.png");
    place->setZ(BackgroundZ);
    m_inner->Append(place, formatText("Place_%d", int(m_places.size())));
    m_places.emplace_back(place);
}

// Centres the items by moving the whole table.
void D_ListBox::gather() {
    if (!m_gathersFew) return;
    const float room = std::max(0.f, m_table->getViewSize().width - m_table->getContentSize().width) / 2;
    m_table->setPositionX(m_table->GetHFillOrder() == FillRightLeft ? -room : room);
}

void D_ListBox::Remove(int index) {
    m_table->RemoveItem(index);
    arrangeRows();
}

void D_ListBox::RemoveAll() {
    m_table->RemoveAllItem();
    for (D_Control* place : m_places) place->setVisible(false);
}

// Returns a copy of a control; null for kinds that can't be copied. The copy of a canvas or custom control is
// still empty.
static D_Control* copyOf(D_Control* original) {
    const Size size = original->getContentSize();
    if (original->GetType() == CtrlCanvas) return makeControl<D_Canvas>(size.width, size.height);
    if (original->GetType() != CtrlCustom) return original->Clone();
    const std::string& file = static_cast<D_Custom*>(original)->GetFile();
    return D_CustomCache::Instance()->GetCustomForList(file, original->Width(), original->Height());
}

void D_ListBox::_appendSub(D_Canvas* parent, D_Control* original) {
    D_Control* copy = copyOf(original);
    if (!copy) return;
    copy->SetShowTextured(false);
    if (isContainer(original)) {
        copy->AttributeClone(original);
        for (D_Control* control : static_cast<D_Canvas*>(original)->controls())
            _appendSub(static_cast<D_Canvas*>(copy), control);
    } else if (const auto* bar = dynamic_cast<D_ProgressEx*>(original)) {
        // `Clone` leaves out the background of a bar.
        copy->SetBackground(ImgFile, bar->GetProBackground());
    }
    // A resource's icon has a handler of its own; that of the original would explain the original's resource.
    if (copy->GetType() != CtrlResImage) copy->copyEvents(original, {EvtTouchDown, EvtClick});
    parent->Append(copy, original->GetName());
}

// A used item still shows what its last user has set, but all its controls are visible, take touches like
// those of the template, and have lost their handlers for taps.
void D_ListBox::_resetSub(D_Canvas* canvas, D_Canvas* original) {
    canvas->setVisible(true);
    canvas->setScale(float(canvas->geometry.scale));
    canvas->SetTouchEnable(original->IsTouchEnable());
    canvas->RemoveAllEvent();
    for (D_Control* control : D_Canvas::Controls(canvas->controls())) {
        D_Control* model = original->GetControl(control->GetName());
        if (model && model->GetType() == control->GetType() && isContainer(model)) {
            _resetSub(static_cast<D_Canvas*>(control), static_cast<D_Canvas*>(model));
            continue;
        }
        control->setVisible(true);
        if (model) control->SetTouchEnable(model->IsTouchEnable());
        control->RemoveAllEvent();
        if (auto* resource = dynamic_cast<D_ResImage*>(control)) resource->explainWhenTapped();
    }
}

// --- The list itself

Point D_ListBox::GetViewOffset() const { return m_table->getContentOffset(); }

void D_ListBox::AdjustViewOffset(Point offset, bool) { m_table->setContentOffset(offset); }

void D_ListBox::SetShowEdgeShade(bool show) {
    m_showShades = show;
    for (auto& shade : m_shades) shade->setVisible(show);
}

void D_ListBox::drawTree(Renderer& renderer) {
    if (m_showShades && !m_shades.empty()) updateShades();
    D_Control::drawTree(renderer);
}

// Shows each shade the more strongly, the further the list is scrolled away from its edge: fully from a
// shade's length on. The items fade below the shades.
void D_ListBox::updateShades() {
    const Point least = m_table->minOffset(), most = m_table->maxOffset(), now = m_table->getContentOffset();
    const bool isAcross = m_direction == Across;
    // How much of the content is hidden behind each edge.
    const float hidden[] = {isAcross ? most.x - now.x : now.y - least.y,
                            isAcross ? now.x - least.x : most.y - now.y};
    // How far the list can scroll: not at all for a short chat, which is at the lower edge.
    const float range = isAcross ? most.x - least.x : most.y - least.y;
    const float length = uiScaled(shadeLength);
    float fades[2];
    for (size_t edge = 0; edge < 2; ++edge) {
        const float strength = std::clamp(std::min(hidden[edge], range) / length, 0.f, 1.f);
        m_shades[edge]->setOpacity(uint8_t(255 * strength));
        fades[edge] = strength * length;
    }
    m_table->setFades(isAcross ? EdgeFades{.left = fades[0], .right = fades[1]}
                               : EdgeFades{.bottom = fades[1], .top = fades[0]});
}

void D_ListBox::SetLowerEdge(float y) {
    const Size size{getContentSize().width, getContentSize().height + getPositionY() - y};
    if (size.height == getContentSize().height || m_direction != Down) return;
    setPositionY(y);
    setContentSize(size);
    m_inner->setContentSize(size);
    m_table->setViewSize(size);
    m_table->ReflashOffset(ToStart);
    placeShades();
    for (D_Control* place : m_places) m_inner->RemoveControl(place);
    m_places.clear();
    showPlaces();
}

void D_ListBox::SetViewSize(Size itemSize) {
    m_table->SetItemSize(itemSize);
    m_table->_updateContentSize();
}

void D_ListBox::ReflashFont() {
    m_inner->ReflashFont();
    m_table->ReflashFont();
    if (m_template) m_template->ReflashFont();
}

void D_ListBox::AppendEvent(int kind, const EventHandler& handler) {
    D_Control::AppendEvent(kind, handler);
    m_table->AppendEvent(kind, handler);
}

void D_ListBox::SetEnabled(bool enabled) {
    D_Control::SetEnabled(enabled);
    m_inner->SetEnabled(enabled);
    m_table->SetEnabled(enabled);
}

bool D_ListBox::SetCanvas(D_Canvas* canvas) {
    if (!D_Control::SetCanvas(canvas)) return false;
    for (auto& shade : m_shades) shade->SetCanvas(canvas);
    return m_inner->SetCanvas(canvas);
}

void D_ListBox::setRectTouch(const Rect& rect) {
    D_Control::setRectTouch(rect);
    m_inner->setRectTouch(rect);
}

void D_ListBox::releaseTexture() {
    if (!g_TextureAutoRelease) return;
    m_table->releaseTexture();
    if (m_template) m_template->releaseTexture();
    for (auto& shade : m_shades) shade->releaseTexture();
}

void D_ListBox::reloadTexture() {
    if (!mayHaveTextures()) return;
    D_Control::reloadTexture();
    m_table->reloadTexture();
    for (auto& shade : m_shades) shade->reloadTexture();
}

void D_ListBox::setVisible(bool visible) {
    m_inner->setVisible(visible);
    m_table->setVisible(visible);
    for (auto& shade : m_shades) shade->setVisible(m_showShades && visible);
    D_Control::setVisible(visible);
}
