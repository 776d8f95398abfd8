#include "Classes/UI/Bag/AmountPop.h"

#include <algorithm>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/Items.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemGifts.h"
#include "Classes/Logic/Bag/ItemSale.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Common/ItemCanvas.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

namespace {

enum : uint32_t { TextSellNow = 42083, TextOpenOne = 34612, TextOpenMany = 36522 };

}  // namespace

void AmountPop::init(BaseFrame* bag, D_ListBox* list) {
    m_pop = bag->get<D_Canvas>("CanvasPop");
    m_shade = bag->get("ShadeBg");
    m_list = list;
    m_stepper.init(bag, m_pop->Find<D_Canvas>("CanvasCount"), [this] { showCount(); });
    onTap(m_pop->Find("CloseImg"), bag, [this] { hide(); });
    onTap(m_pop->Find("CanvasCount.ComfirmBtn"), bag, [this] { confirm(); });
    onTap(m_pop->Find("CanvasOpenGift.OpenOneBtn"), bag, [this] { openOne(); });
    onTap(m_pop->Find("CanvasOpenGift.OpenMoreBtn"), bag, [this] { openMany(); });
}

void AmountPop::setShown(bool shown) {
    m_pop->setVisible(shown);
    m_shade->setVisible(shown);
    m_list->SetEnabled(!shown);
    if (shown) playBounce(m_pop);
}

void AmountPop::show(Mode mode, uint16_t id) {
    m_mode = mode;
    m_item = id;
    const bool sells = mode == Sell;
    const T_ItemInfo* item = itemTables().GetItemDBInfo(id);
    m_pop->Find<D_Label>("TitleLabel")->SetTextId(sells ? Texts::Sell : Texts::Use);
    m_pop->Find<D_Label>("NameLabel")->SetTextId(uint32_t(item->NameId));
    m_pop->Find<D_ItemCanvas>("CanvasItem")->SetItem(id);
    m_pop->Find("CanvasCount")->setVisible(mode != Open);
    m_pop->Find("CanvasOpenGift")->setVisible(mode == Open);
    m_pop->Find<D_Label>("CanvasCount.ComfirmBtn.Label")->SetTextId(sells ? TextSellNow : Texts::Ok);

    const int resource = sells ? resourceOfSale(*item) : ItemUse::ResourceOfUse(*item),
              gain = sells ? item->SellValue : item->Data;
    m_perPiece = resource ? gain : 0;
    auto* coin = m_pop->Find<D_Image>("CanvasCount.CoinImg");
    if (m_perPiece) coin->SetImage(GetResIco(resource));
    coin->setVisible(m_perPiece != 0);
    setShown(true);
}

void AmountPop::sell(uint16_t item) {
    const int most = mostToSell(item);
    if (most < 1) return;
    show(Sell, item);
    m_stepper.start(most);
}

void AmountPop::use(uint16_t item) {
    show(Use, item);
    m_stepper.start(playerItemUse->CheckBatchUseItem(item));
}

void AmountPop::openGifts(uint16_t item) {
    show(Open, item);
    m_pop->Find<D_Label>("CanvasOpenGift.OpenOneBtn.Label")->SetTextId(TextOpenOne);
    m_pop->Find<D_Label>("CanvasOpenGift.OpenMoreBtn.Label")
        ->SetText(engine::formatText(GetTextInfo(TextOpenMany), mostToOpen()));
}

void AmountPop::showCount() {
    const int count = m_stepper.count();
    m_pop->Find<D_Label>("CanvasCount.CountLabel")->SetText(std::to_string(count));
    m_pop->Find<D_Label>("CanvasCount.GainLabel")
        ->SetText(m_perPiece ? std::to_string(int64_t(m_perPiece) * count) : GetItemDesc(m_item, count));
}

void AmountPop::confirm() {
    hide();
    const auto count = uint16_t(m_stepper.count());
    if (m_mode == Sell)
        RequestSellItem(m_item, count);
    else
        playerItemUse->BatchUseItem(m_item, count);
}

int AmountPop::mostToOpen() const {
    return std::min(CItemMgr::Instance()->GetItemNumByID(m_item), ItemGifts::MostAtOnce);
}

void AmountPop::openOne() {
    hide();
    playerItemGifts->BatchOpenGift(m_item, 1);
}

void AmountPop::openMany() {
    hide();
    playerItemGifts->AutoOpenGift(m_item, uint16_t(mostToOpen()));
}
