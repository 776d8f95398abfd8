/*
 * Shows one popup in two forms that exclude each other: a description of an item (`CanvasInfo`) or
 * a list of rewards (`CanvasList`). The public `Show` functions lead to `showItem`, `showList` or
 * `showOffer`, and the last one builds on the plain description and adds a button with a price.
 * What that button does is kept in `m_buy`, which each new description clears first. `fit` reads
 * the visible parts and the height of the text, so it has to run after these are set, and again
 * when one of them changes.
 */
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
#include "Classes/UI/Common/Price.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

constexpr size_t RewardsInRow = 5;
enum : uint32_t { TextTooPoor = 34496, TextTooLittleMerit = 42077 };

// Returns null if the item isn't a gift, or players may not see its contents.
const T_Gift* visibleGift(uint16_t id) {
    const T_ItemInfo* item = itemTables().GetItemDBInfo(id);
    const T_Gift* gift = item ? giftIn(*item) : nullptr;
    return gift && gift->Openbag ? gift : nullptr;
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
    // Replaces the description by the list within the open window. `m_item` is the item that
    // `showItem` described last.
    onClick("CanvasInfo.ViewCanvs", [this] {
        if (const T_Gift* gift = visibleGift(m_item)) showContents(*gift);
    });
    onClick("CanvasInfo.ComfirmBtn", [this] {
        // The window closes before the purchase runs, so messages from `m_buy` don't appear under
        // it.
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

void ItemInfoPopFrame::Show(E_ItemInfoPopFrame kind, uint16_t item, int number, ItemInfoOffer offer) {
    if (!itemTables().GetItemDBInfo(item)) return;
    // `showOffer` calls this function again with `ItemInfoOwned`, so the second pass doesn't come
    // back here.
    if (kind == ItemInfoPropsShop) return showOffer(item, offer);
    BaseFrame::Show();
    playBounce(layout()->GetRoot());
    showItem(item, number);
    // The description is already in place at this point. A gift whose contents players may not see
    // therefore stays as a plain item.
    const T_Gift* gift = kind == ItemInfoGift ? visibleGift(item) : nullptr;
    if (gift) showContents(*gift);
}

void ItemInfoPopFrame::Show(const std::vector<Goods>& rewards, ItemInfoTip tip) {
    BaseFrame::Show();
    playBounce(layout()->GetRoot());
    showList(rewards, tip);
}

void ItemInfoPopFrame::showOffer(uint16_t id, ItemInfoOffer offer) {
    const T_Goods_Info* good = playerItemShops->GetGoodsDBInfo(offer.shop, id);
    const ShopItem* shown = playerItemShops->GetShopItemByIndex(offer.shop, offer.slot);
    if (!good || !shown) return;
    // The slot is sold as a whole: 5 pieces at a price of 20 make a total of 100. That is why the
    // purchase below is sent with a number of 1.
    const int count = good->count, total = count * good->price;
    // Must come before the button is set up, since `showItem` hides the button and empties
    // `m_buy`. If the slot is already bought or costs nothing, the window remains a description
    // without a button.
    Show(ItemInfoOwned, id, count);
    if (!IsShow() || shown->bought || total < 1) return;

    show("CanvasInfo.ComfirmBtn");
    // `showItem` has fitted the window without the button, perhaps to a lower height. Now that the
    // button is visible, the full height is needed.
    fit();
    const bool takesMerit = offer.shop == PropsShop;
    const bool isEnough = showPrice(get<D_Canvas>("CanvasInfo.ComfirmBtn.Price"),
                                    {.type = takesMerit ? RewardMerit : RewardScore, .amount = total});
    // Captures by value, because it runs long after the locals of `showOffer` are gone. Whether
    // the player has enough is decided when the window opens, while room in the bag is checked at
    // the click.
    m_buy = [=] {
        if (!isEnough) return say(takesMerit ? TextTooLittleMerit : TextTooPoor);
        if (CItemMgr::Instance()->CheckItemIsFull(id, count, nullptr)) return;
        constexpr int once = 1;
        playerItemShops->buy(offer.shop, offer.slot, once, total);
    };
}

void ItemInfoPopFrame::showItem(uint16_t id, int number) {
    m_item = id;
    // Without this, the button's handler could still hold the offer of an item shown earlier.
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
    show("CanvasInfo.ViewCanvs", visibleGift(id) != nullptr);
    fit();
}

// Makes the window lower if the text is short, and there is neither a button nor a list.
void ItemInfoPopFrame::fit() {
    constexpr float fullHeight = 380, aboveText = 164, belowText = 34,
                    mostSaved = 160;  // in units of layouts
    const bool needsAll = get("CanvasList")->isVisible() || get("CanvasInfo.ViewCanvs")->isVisible() ||
                          get("CanvasInfo.ComfirmBtn")->isVisible();
    // Divides by the scale to get from screen units back to units of layouts, in which the
    // constants are given.
    const float text = get<D_Label>("CanvasInfo.ContentLabel")->getFontContentSize().height / uiScaled(1);
    // The text leaves 380 - 164 - 34 = 182 units to share. A text 60 high saves 122, so the window
    // is 258 high; one 10 high would save 172 but is held to 160; one of 182 or more saves
    // nothing.
    const float saved = needsAll ? 0 : std::clamp(fullHeight - aboveText - text - belowText, 0.f, mostSaved);
    const float height = uiScaled(fullHeight - saved);
    D_Control* panel = get("PanelCanvas");
    panel->setContentSize({panel->getContentSize().width, height});
    // Placing the parts half the new height below the middle keeps the window centred as it
    // shrinks. The upper parts then move down by the saved amount, which is passed in units of
    // layouts, not scaled.
    const float middle = layout()->GetRoot()->getContentSize().height / 2;
    for (const char* part : {"PanelCanvas", "TextCanvas", "CanvasInfo"})
        get(part)->setPositionY(middle - height / 2);
    m_title.lower(saved);
    m_about.lower(saved);
}

void ItemInfoPopFrame::showContents(const T_Gift& gift) {
    showList(rewardsOf(gift), gift.givesOnlyOne() ? ItemInfoOneOf : ItemInfoContents);
}

void ItemInfoPopFrame::showList(const std::vector<Goods>& rewards, ItemInfoTip tip) {
    show("CanvasInfo", false);
    show("CanvasList");
    fit();
    setText("CanvasList.TipLabel", tip);
    // Rounds up to whole rows: 12 rewards give (12 + 4) / 5 = 3 rows, and the last starts at index
    // 10 and takes the remaining 2. An empty list gives 0 rows, so no element of it is addressed.
    m_list->Build(int((rewards.size() + RewardsInRow - 1) / RewardsInRow));
    for (int row = 0; row < m_list->Count(); ++row) {
        const size_t first = size_t(row) * RewardsInRow;
        showRewards(m_list->Data(row), {&rewards[first], std::min(rewards.size() - first, RewardsInRow)});
    }
}
