#include "Classes/UI/Bag/ItemInfoPopFrame.h"

#include <algorithm>

#include "Classes/Data/ItemFiles.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/Items.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemShops.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Bag/Reward.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Layers.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/Price.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

constexpr size_t InRow = 5;
enum : uint32_t { TextTooPoor = 34496, TextTooLittleMerit = 42077 };

const T_Gift* openGift(uint16_t id) {
    const T_ItemInfo* item = itemTables().GetItemDBInfo(id);
    const T_Gift* gift = item ? giftIn(*item) : nullptr;
    return gift && gift->Openbag ? gift : nullptr;
}

void tooPoorFor(const Goods& price) {
    if (price.type == RewardCredits) return AlertFrame::Instance()->Show(AlertNoSparks);
    say(price.type == RewardMerit ? TextTooLittleMerit : TextTooPoor);
}

}  // namespace

ItemInfoPopFrame::ItemInfoPopFrame() : BaseFrame("ItemInfoPop.xml") { m_bCenter = true; }

ItemInfoPopFrame* ItemInfoPopFrame::Instance() { return single<ItemInfoPopFrame>(); }

void ItemInfoPopFrame::_initUI() {
    BaseFrame::_initUI();
    layout()->SetEvtPriority(AboveScreens);
    find(m_list, "CanvasList.ListBox");
    m_title.attach(get<D_Canvas>("TextCanvas"), {"TipLabel"});
    m_about.attach(get<D_Canvas>("CanvasInfo"), {"ViewCanvs", "ComfirmBtn"});
    onClick(
        "ImgBkg", [this] { Close(); }, Silent);
    onClick("CanvasInfo.ViewCanvs", [this] {
        if (const T_Gift* gift = openGift(m_item)) showContents(*gift);
    });
    onClick("CanvasInfo.ComfirmBtn", [this] {
        Close();
        if (m_buy) m_buy();
    });
}

void ItemInfoPopFrame::_setText() {
    BaseFrame::_setText();
    setText("TextCanvas.TitleLabel", Texts::Item);
    setText("TextCanvas.TipLabel", Texts::TapOutside);
    setText("CanvasInfo.SumLabel", Texts::YouHave);
}

void ItemInfoPopFrame::Show(int kind, uint16_t item, int number, const std::vector<int32_t>& values) {
    if (!itemTables().GetItemDBInfo(item)) return;
    if (kind == ItemInfoPropsShop && values.size() > 1) return sellGood(item, values[0], values[1]);
    BaseFrame::Show();
    playBounce(layout()->GetRoot());
    showItem(item, number);
    const T_Gift* gift = kind == ItemInfoGift ? openGift(item) : nullptr;
    if (gift) showContents(*gift);
}

void ItemInfoPopFrame::Show(const std::vector<Goods>& rewards, ItemInfoTip tip) {
    BaseFrame::Show();
    playBounce(layout()->GetRoot());
    showList(rewards, tip);
}

void ItemInfoPopFrame::ShowForSale(uint16_t item, int number, const Goods& price, std::function<void()> buy) {
    Show(ItemInfoOwned, item, number);
    if (!IsShow() || price.amount < 1 || !buy) return;
    show("CanvasInfo.ComfirmBtn");
    fit();
    const bool enough = showPrice(get<D_Canvas>("CanvasInfo.ComfirmBtn.Price"), price);
    m_buy = enough ? std::move(buy) : [price] { tooPoorFor(price); };
}

void ItemInfoPopFrame::sellGood(uint16_t id, int shop, int slot) {
    CItemMgr* items = CItemMgr::Instance();
    const T_Goods_Info* good = playerItemShops->GetGoodsDBInfo(shop, id);
    const ShopItem* offer = playerItemShops->GetShopItemByIndex(shop, slot);
    if (!good || !offer) return;
    const bool merit = shop == PropsShop;
    const int count = good->count, total = good->count * good->price;
    ShowForSale(id, count, {merit ? RewardMerit : RewardScore, 0, offer->bought ? 0 : total}, [=] {
        if (items->CheckItemIsFull(id, count, nullptr)) return;
        playerItemShops->buy(shop, slot, 1, total);
    });
}

void ItemInfoPopFrame::showItem(uint16_t id, int number) {
    m_item = id;
    m_buy = nullptr;
    show("CanvasInfo");
    show("CanvasList", false);
    show("CanvasInfo.ComfirmBtn", false);
    const T_ItemInfo* item = itemTables().GetItemDBInfo(id);
    showReward(get<D_Canvas>("CanvasInfo.Reward"), {RewardItem, id, std::max(number, 0)});
    setText("CanvasInfo.NameLabel", uint32_t(item->NameId));
    setText("CanvasInfo.NumLabel_2",
            formatText("%d/%d", CItemMgr::Instance()->GetItemNumByID(id), item->StackNum));
    setText("CanvasInfo.ContentLabel", GetItemDesc(id, 1));
    show("CanvasInfo.ViewCanvs", openGift(id));
    fit();
}

// Makes the window lower if the text is short, and there is neither a button nor a list.
void ItemInfoPopFrame::fit() {
    constexpr float whole = 380, aboveText = 164, belowText = 34, most = 160;
    const bool full = get("CanvasList")->isVisible() || get("CanvasInfo.ViewCanvs")->isVisible() ||
                      get("CanvasInfo.ComfirmBtn")->isVisible();
    const float text = get<D_Label>("CanvasInfo.ContentLabel")->getFontContentSize().height / uiScaled(1);
    const float less = full ? 0 : std::clamp(whole - aboveText - text - belowText, 0.f, most);
    D_Control* panel = get("PanelCanvas");
    panel->setContentSize({panel->getContentSize().width, uiScaled(whole - less)});
    const float middle = layout()->GetRoot()->getContentSize().height / 2;
    for (const char* part : {"PanelCanvas", "TextCanvas", "CanvasInfo"})
        get(part)->setPositionY(middle - uiScaled(whole - less) / 2);
    m_title.lower(less);
    m_about.lower(less);
}

void ItemInfoPopFrame::showContents(const T_Gift& gift) {
    showList(rewardsOf(gift), gift.Tiptype == 1 ? ItemInfoOneOf : ItemInfoContents);
}

void ItemInfoPopFrame::showList(const std::vector<Goods>& rewards, ItemInfoTip tip) {
    show("CanvasInfo", false);
    show("CanvasList");
    fit();
    setText("CanvasList.TipLabel", tip);
    m_list->Build(int((rewards.size() + InRow - 1) / InRow));
    for (int row = 0; row < m_list->Count(); ++row) {
        const size_t first = size_t(row) * InRow;
        showRewards(m_list->Data(row), {&rewards[first], std::min(rewards.size() - first, InRow)});
    }
}
