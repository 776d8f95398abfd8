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
constexpr float shadeLength = 50;
constexpr float shadeOverlap = 0.5f;
constexpr int behindTheTable = -4;  // priority of items: the table gets touches before them
constexpr int Across = ScrollView::Across, Down = ScrollView::Down;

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
    const auto length = float(int(uiScaled(shadeLength)));
    for (auto& shade : m_shades) {
        shade =
            direction == Across ? makeControl<D_Image>(length, height) : makeControl<D_Image>(width, length);
        shade->SetImage(ImgFile, direction == Across ? "ui/res/control/listbox_right.png"
                                                     : "ui/res/control/listbox_up.png");
        addChild(shade);
    }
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
    if (!m_showShades || !m_shades[0]) return {};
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
    D_Canvas* item = m_table->GetFreeItem();
    if (item) {
        item->SetShowTextured(false);
        _resetSub(item, m_template);
        if (toEnd) m_table->ReflashOffset(true);
    } else {
        item = m_table->AppendItem(toEnd);
        if (!item) return nullptr;
        initItem(item);
    }
    updateTextures(item);
    arrangeRows();
    return item;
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
    for (int i = 0; i < count; ++i) {
        if (D_Canvas* item = m_table->GetFreeItem()) {
            item->SetShowTextured(false);
            _resetSub(item, m_template);
        } else if (D_Canvas* fresh = m_table->AppendItem(false)) {
            initItem(fresh);
        }
    }
    m_table->ReflashOffset(false);
    if (restore) {
        Point low = m_table->minOffset(), high = m_table->maxOffset();
        m_table->setContentOffset(
            {std::max(low.x, std::min(high.x, offset.x)), std::max(low.y, std::min(high.y, offset.y))});
    }
    arrangeRows();
    return true;
}

void D_ListBox::arrangeRows() {
    gather();
    showPlaces();
}

// If the list isn't full, shows faint rows for the items that would still fit.
void D_ListBox::showPlaces() {
    const Size view = m_table->getViewSize();
    const bool isDown = m_direction == Down;
    const int room = isDown ? int(view.height) / std::max(m_template->Height(), 1)
                            : int(view.width) / std::max(m_template->Width(), 1);
    const bool hasRest =
        m_showsPlaces && Count() > 0 && Count() <= room && m_table->GetVFillOrder() == FillTopDown;
    if (hasRest && m_places.empty())
        for (int row = 0; row < room; ++row)
            for (const Rect& ground : m_grounds) addPlace(row, ground);
    for (D_Control* place : m_places) place->setVisible(hasRest);
}

void D_ListBox::addPlace(int row, const Rect& ground) {
    const Size view = m_table->getViewSize();
    const auto width = float(m_template->Width()), height = float(m_template->Height());
    Point corner{0, view.height - height * float(row + 1)};
    if (m_direction == Across)
        corner = {m_table->GetHFillOrder() == FillRightLeft ? view.width - width * float(row + 1)
                                                            : width * float(row),
                  0};
    auto* place = makeControl<D_Control>();
    place->setContentSize(ground.size);
    place->setPosition(corner + ground.origin);
    place->SetBackground(ImgFile, "ui/base/row_place.png");
    place->setZ(-1);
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

void D_ListBox::_appendSub(D_Canvas* parent, D_Control* original) {
    Size size = original->getContentSize();
    D_Control* copy = nullptr;
    switch (original->GetType()) {
        case CtrlCanvas: copy = makeControl<D_Canvas>(size.width, size.height); break;
        case CtrlCustom: {
            const std::string& file = static_cast<D_Custom*>(original)->GetFile();
            copy = D_CustomCache::Instance()->GetCustomForList(file, original->Width(), original->Height());
            break;
        }
        default: copy = original->Clone();
    }
    if (!copy) return;
    copy->SetShowTextured(false);
    if (original->GetType() == CtrlCanvas || original->GetType() == CtrlCustom) {
        copy->AttributeClone(original);
        for (D_Control* control : static_cast<D_Canvas*>(original)->controls())
            _appendSub(static_cast<D_Canvas*>(copy), control);
    } else if (original->GetType() == CtrlProgressEx) {
        copy->SetBackground(ImgFile, static_cast<D_ProgressEx*>(original)->GetProBackground());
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
        if (model && model->GetType() == control->GetType() &&
            (model->GetType() == CtrlCanvas || model->GetType() == CtrlCustom)) {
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
    for (auto& shade : m_shades)
        if (shade) shade->setVisible(show);
}

// Draws the shades. Each is fully visible once the list is scrolled a shade's length away from that edge.
void D_ListBox::drawTree(Renderer& renderer) {
    if (m_showShades && m_shades[0]) {
        const Point least = m_table->minOffset(), most = m_table->maxOffset(),
                    now = m_table->getContentOffset();
        const bool across = m_direction == Across;
        const float hidden[] = {across ? most.x - now.x : now.y - least.y,
                                across ? now.x - least.x : most.y - now.y};
        // A short chat is at the lower edge, and has nothing beyond it.
        const float beyond = across ? most.x - least.x : most.y - least.y;
        float fades[2];
        for (size_t edge = 0; edge < 2; ++edge) {
            const float part = std::clamp(std::min(hidden[edge], beyond) / uiScaled(shadeLength), 0.f, 1.f);
            m_shades[edge]->setOpacity(uint8_t(255 * part));
            fades[edge] = part * uiScaled(shadeLength);
        }
        m_table->setFades(across ? EdgeFades{.left = fades[0], .right = fades[1]}
                                 : EdgeFades{.bottom = fades[1], .top = fades[0]});
    }
    D_Control::drawTree(renderer);
}

void D_ListBox::SetLowerEdge(float y) {
    const Size size{getContentSize().width, getContentSize().height + getPositionY() - y};
    if (size.height == getContentSize().height || m_direction != Down) return;
    setPositionY(y);
    setContentSize(size);
    m_inner->setContentSize(size);
    m_table->setViewSize(size);
    m_table->ReflashOffset(false);
    placeShades();
    for (D_Control* place : m_places) m_inner->RemoveControl(place);
    m_places.clear();
    showPlaces();
}

void D_ListBox::SetViewSize(Size itemSize) {
    m_table->SetItemSize(itemSize);
    m_table->_updateContentSize(true);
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
    for (auto& shade : m_shades)
        if (shade) shade->SetCanvas(canvas);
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
    for (auto& shade : m_shades)
        if (shade) shade->releaseTexture();
}

void D_ListBox::reloadTexture() {
    if (!mayHaveTextures()) return;
    D_Control::reloadTexture();
    m_table->reloadTexture();
    for (auto& shade : m_shades)
        if (shade) shade->reloadTexture();
}

void D_ListBox::setVisible(bool visible) {
    m_inner->setVisible(visible);
    m_table->setVisible(visible);
    for (auto& shade : m_shades)
        if (shade) shade->setVisible(m_showShades && visible);
    D_Control::setVisible(visible);
}
