// Layouts are written for languages that are read from left to right. The folder "arab" contains them
// mirrored, and "left" mirrored back, for frames that were made in Arabic.
#include "Classes/Widgets/D_LayoutSwitch.h"

#include "Classes/Platform/base/Globals.h"
#include "Classes/Widgets/D_Frame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_ProgressEx.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/files/Files.h"

using namespace engine;

namespace {

// Bars fill in the direction in which the player reads. Does nothing if the control isn't a `Bar`.
template <class Bar>
void turn(D_Control* control, D_Control* variant) {
    auto *bar = dynamic_cast<Bar*>(control), *model = dynamic_cast<Bar*>(variant);
    if (bar && model) bar->SetDirection(model->GetDirection());
}

// Gives a control the position and the alignment that it has in the variant.
void place(D_Control* control, D_Control* variant) {
    control->setPosition(variant->getPosition());
    control->geometry = variant->geometry;
    if (const Rect touch = variant->getRectTouch(); touch.size.width != 0) control->setRectTouch(touch);
    control->copyRotation(variant);
    turn<D_Progress>(control, variant);
    turn<D_ProgressEx>(control, variant);
    auto *label = dynamic_cast<D_Label*>(control), *model = dynamic_cast<D_Label*>(variant);
    if (!label || !model) return;
    label->SetHorizontalAlignment(model->GetHorizontalAlignment());
    label->SetVerticalAlignment(model->GetVerticalAlignment());
    label->SetColor(model->GetColor());
    label->SetTTFColor(model->GetTTFColor());
    label->SetFontSize(float(int(model->GetFontSize())));
}

void placeChildren(const D_Canvas& canvas, const D_Canvas& variant);

void placeItems(D_ListBox* list, const D_ListBox* variant) {
    // `SetLowerEdge` may have made the list longer, so its upper edge is placed, not its lower one.
    list->setPositionY(variant->getPositionY() + float(variant->Height() - list->Height()));
    list->table()->SetTableViewHFillOrder(variant->table()->GetHFillOrder());
    const D_Canvas* model = variant->GetTemplate();
    if (!model) return;
    if (list->GetTemplate()) placeChildren(*list->GetTemplate(), *model);
    for (const auto* items : {&list->GetItems(), &list->GetFreeItems()})
        for (const D_Canvas* item : *items) placeChildren(*item, *model);
}

void placeChildren(const D_Canvas& canvas, const D_Canvas& variant) {
    for (D_Control* model : variant.controls()) {
        D_Control* control = canvas.GetControl(model->GetName());
        if (!control) continue;
        place(control, model);
        auto* list = dynamic_cast<D_ListBox*>(control);
        const auto* listModel = dynamic_cast<const D_ListBox*>(model);
        if (list && listModel)
            placeItems(list, listModel);
        else if (isContainer(control) && isContainer(model))
            placeChildren(static_cast<D_Canvas&>(*control), static_cast<D_Canvas&>(*model));
    }
}

}  // namespace

D_Frame* D_LayoutSwitch::CreateFrame(const std::string& file) {
    const std::string& folder = D_UI::Instance()->GetLayoutFolder();
    const bool isMirrored = IsArial() && exists(folder + "arab/" + file);
    D_Frame* frame = D_UI::Instance()->LoadFrame(folder + (isMirrored ? "arab/" : "") + file);
    if (frame) frame->m_rightToLeft = isMirrored;
    return frame;
}

void D_LayoutSwitch::SwitchLayout(const std::string& file, D_Frame* frame) {
    if (!frame || frame->m_rightToLeft == IsArial()) return;
    frame->m_rightToLeft = IsArial();
    const std::string path = D_UI::Instance()->GetLayoutFolder() + (IsArial() ? "arab/" : "left/") + file;
    if (!exists(path)) return;
    const bool before = std::exchange(g_bUiInit, true);  // the variant needs no pictures
    const std::unique_ptr<D_Frame> variant(D_Frame::createWithFile(path));
    g_bUiInit = before;
    if (variant) placeChildren(*frame->GetRoot(), *variant->GetRoot());
}
