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

// Bars fill in the direction in which the player reads.
template <class Bar>
void turn(D_Control* control, D_Control* variant) {
    auto *bar = dynamic_cast<Bar*>(control), *model = dynamic_cast<Bar*>(variant);
    if (bar && model) bar->SetDirection(model->GetDirection());
}

void place(D_Control* control, D_Control* variant) {
    control->setPosition(variant->getPosition());
    control->geometry = variant->geometry;
    if (const Rect touch = variant->getRectTouch(); touch.size.width != 0) control->setRectTouch(touch);
    control->copyRotation(variant);
    turn<D_Progress>(control, variant);
    turn<D_ProgressEx>(control, variant);
    if (control->GetType() != CtrlLabel || variant->GetType() != CtrlLabel) return;
    auto *label = static_cast<D_Label*>(control), *model = static_cast<D_Label*>(variant);
    label->SetHorizontalAlignment(model->GetHorizontalAlignment());
    label->SetVerticalAlignment(model->GetVerticalAlignment());
    label->SetColor(model->GetColor());
    label->SetTTFColor(model->GetTTFColor());
    label->SetFontSize(float(int(model->GetFontSize())));
}

void apply(const D_Canvas& canvas, const D_Canvas& variants) {
    for (D_Control* variant : variants.controls()) {
        D_Control* control = canvas.GetControl(variant->GetName());
        if (!control) continue;
        if (variant->GetType() == CtrlListBox && control->GetType() == CtrlListBox) {
            place(control, variant);
            // `SetLowerEdge` may have made the list longer, so its upper edge is placed, not its lower one.
            control->setPositionY(variant->getPositionY() + float(variant->Height() - control->Height()));
            auto *list = static_cast<D_ListBox*>(control), *other = static_cast<D_ListBox*>(variant);
            if (list->table() && other->table())
                list->table()->SetTableViewHFillOrder(other->table()->GetHFillOrder());
            D_Canvas* model = other->GetTemplate();
            if (!model) continue;
            if (list->GetTemplate()) apply(*list->GetTemplate(), *model);
            for (D_Canvas* item : list->GetItems()) apply(*item, *model);
            for (D_Canvas* item : list->GetFreeItems()) apply(*item, *model);
            continue;
        }
        place(control, variant);
        bool container = control->GetType() == CtrlCanvas || control->GetType() == CtrlCustom;
        if ((variant->GetType() == CtrlCanvas || variant->GetType() == CtrlCustom) && container)
            apply(static_cast<D_Canvas&>(*control), static_cast<D_Canvas&>(*variant));
    }
}

}  // namespace

D_Frame* D_LayoutSwitch::CreateFrame(const std::string& file) {
    const std::string& folder = D_UI::Instance()->GetLayoutFolder();
    const bool turned = IsArial() && exists(folder + "arab/" + file);
    D_Frame* frame = D_UI::Instance()->LoadFrame(folder + (turned ? "arab/" : "") + file);
    if (frame) frame->m_rightToLeft = turned;
    return frame;
}

void D_LayoutSwitch::SwitchLayout(const std::string& file, D_Frame* frame) {
    if (!frame || frame->m_rightToLeft == IsArial()) return;
    frame->m_rightToLeft = IsArial();
    std::string path = D_UI::Instance()->GetLayoutFolder() + (IsArial() ? "arab/" : "left/") + file;
    if (!exists(path)) return;
    bool building = std::exchange(g_bUiInit, true);
    std::unique_ptr<D_Frame> variant(D_Frame::createWithFile(path));
    g_bUiInit = building;
    if (variant) apply(*frame->GetRoot(), *variant->GetRoot());
}
