#include "Classes/UI/Heroes/HeroCostCell.h"

#include "Classes/Logic/Bag/HeroCosts.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/UI/Bag/ItemInfoPopFrame.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Common/ItemCanvas.h"
#include "Classes/Widgets/D_Label.h"

void showHaveAndNeed(D_Canvas* cell, int64_t have, int64_t need) {
    cell->SetText("HaveNumLabel", std::to_string(have));
    cell->Find<D_Label>("HaveNumLabel")->SetColor(enoughColor(have >= need));
    cell->SetText("NeedNumLabel", "/" + std::to_string(need));
}

void showHeroCost(D_Canvas* cell, const Goods* cost, BaseFrame* frame) {
    cell->setVisible(cost);
    if (!cost) return;
    const bool item = cost->type == CostItem;
    auto* shown = cell->Find<D_Canvas>(item ? "ItemCanvs" : "ResCanvs");
    cell->Show("ResCanvs", !item);
    cell->Show("ItemCanvs", item);
    showHaveAndNeed(shown, heldForCost(*cost), cost->amount);
    if (!item) return shown->SetPicture("ImgRes", GetResIco(resourceOfCost(cost->type)));
    auto* picture = shown->Find<D_ItemCanvas>("CanvasItem");
    const auto id = uint16_t(cost->id);
    picture->SetItem(id, D_ItemCanvas::Icon | D_ItemCanvas::Quality);
    picture->RemoveAllEvent();  // the picture may have shown another item
    onTap(picture, frame, [id, frame] {
        frame->SetPopFrame(ItemInfoPopFrame::Instance());
        ItemInfoPopFrame::Instance()->Show(ItemInfoOwned, id);
    });
}
