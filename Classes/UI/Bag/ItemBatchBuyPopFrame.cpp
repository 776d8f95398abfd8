/*
 * Lets the player pick a number of purchases of one good and then sends the order to the shop that
 * sells it. `BuyItem` is the way in: it checks the good, stores shop, item and first number in
 * members, and shows the window. From then on both shops look alike, because `currentOffer` turns
 * either one's table entry into an `Offer` that the labels, the total and the purchase read. The
 * offer is worked out anew at each step rather than stored, so the price and the player's funds
 * are those of the moment. The shops part again at the end of `buy`.
 */
#include "Classes/UI/Bag/ItemBatchBuyPopFrame.h"

#include <algorithm>

#include "Classes/Data/ItemFiles.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/Items.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemShops.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Base/Layers.h"
#include "Classes/UI/Common/ItemCanvas.h"
#include "Classes/UI/Common/Price.h"
#include "engine/base/FormatText.h"

namespace {

constexpr int MostFromGuild = 9999;
enum : uint32_t { TextTooPoor = 34496 };

// Buys from the guild's shop. Empty until `onGuildShop` is called.
std::function<void(uint16_t item, int count)> buyFromGuild;

}  // namespace

ItemBatchBuyPopFrame::ItemBatchBuyPopFrame() : BaseFrame("ItemBatchBugPop.xml") { m_bCenter = true; }

void ItemBatchBuyPopFrame::onGuildShop(std::function<void(uint16_t, int)> buy) {
    buyFromGuild = std::move(buy);
}

// `count` matters for the guild's shop alone. For `Best3Shop` it is replaced by the pieces that
// one purchase brings, so the test there asks whether a single purchase fits; `currentOffer` works
// out how many purchases the bag can hold.
bool ItemBatchBuyPopFrame::_checkBuyItemValid(int shop, uint16_t item, int count) const {
    if (!itemTables().GetItemDBInfo(item)) return false;
    int pieces = count;
    if (shop == Best3Shop) {
        const T_Goods_Info* good = playerItemShops->GetGoodsDBInfo(shop, item);
        if (!good) return false;
        pieces = good->count;  // how many pieces one purchase brings
    } else if (shop != GuildShop || !GetConsortiaGoodInfo(item)) {
        return false;
    }
    // The cast gives null when the current frame isn't a `FormBase`, and the check then runs
    // without a screen.
    auto* screen = dynamic_cast<FormBase*>(FrameManager::Instance()->GetCurFrame());
    return !CItemMgr::Instance()->CheckItemIsFull(item, pieces, screen);
}

void ItemBatchBuyPopFrame::BuyItem(int shop, uint16_t item, uint16_t count) {
    // A call while the window is open is ignored, so the shop and item can't change under a number
    // that the player is choosing.
    if (IsShow() || !_checkBuyItemValid(shop, item, count)) return;
    m_shop = shop;
    m_item = item;
    m_first = count;
    Show();
}

void ItemBatchBuyPopFrame::_initUI() {
    BaseFrame::_initUI();
    layout()->SetEvtPriority(AboveScreens);
    m_count.init(this, get<D_Canvas>("CanvasInfo.CanvasCount"), [this] { showTotal(); });
    onClick("ImgBkg", [this] { Close(); });
    onClick("CanvasInfo.ComfirmBtn", [this] { buy(); });
}

void ItemBatchBuyPopFrame::_setText() {
    BaseFrame::_setText();
    setText("TextCanvas.TitleLabel", Texts::HowMany);
    setText("TextCanvas.TipLabel", Texts::TapOutside);
    setText("CanvasInfo.SumLabel", Texts::YouHave);
}

// Needs an `m_item` that the tables have, as `BuyItem` ensures. If the shop no longer lists the
// good, the price is 0, which `buy` treats as nothing to buy.
ItemBatchBuyPopFrame::Offer ItemBatchBuyPopFrame::currentOffer() const {
    if (m_shop == GuildShop) {
        const T_Consortia_Good_Info* good = GetConsortiaGoodInfo(m_item);
        return {.price = good ? good->pledges : 0,
                .currency = RewardPledges,
                .held = GetMainPlayer()->GetConsortiaWealth(),
                .allowed = std::min(MostFromGuild, good ? good->limit : 0),
                .mostItems = MostFromGuild};
    }
    const T_Goods_Info* good = playerItemShops->GetGoodsDBInfo(m_shop, m_item);
    const int stack = itemTables().GetItemDBInfo(m_item)->StackNum;
    // Room is counted in pieces but `allowed` in purchases. With a stack of 99, 40 pieces held and
    // 10 per purchase, the room is 59 and 59 / 10 allows 5 purchases. The divisor is at least 1,
    // so a missing good or a count of 0 can't divide by zero.
    const int room = stack - CItemMgr::Instance()->GetItemNumByID(m_item);
    return {.price = good ? good->price : 0,
            .currency = RewardScore,
            .held = GetMainPlayer()->GetConsumptiveScore(),
            .allowed = room / std::max<int>(good ? good->count : 1, 1),
            .mostItems = stack};
}

void ItemBatchBuyPopFrame::_initData() {
    if (!m_item) return;
    const T_ItemInfo& item = *itemTables().GetItemDBInfo(m_item);
    const Offer offer = currentOffer();
    get<D_ItemCanvas>("CanvasInfo.CanvasItem")->SetItem(m_item, D_ItemCanvas::Icon | D_ItemCanvas::Quality);
    setText("CanvasInfo.NameLabel", uint32_t(item.NameId));
    setText("CanvasInfo.NumLabel",
            engine::formatText("%d/%d", CItemMgr::Instance()->GetItemNumByID(m_item), offer.mostItems));
    setText("CanvasInfo.ContentLabel", GetItemDesc(m_item, 1));
    // With 1000 held and a price of 300, 3 are affordable; if 2 are allowed, the stepper gets 2.
    // The lower bound of 1 also holds for a player who can't afford any, who is then told so in
    // `buy`. The inner `max` keeps the upper bound from falling below the lower one, which
    // `std::clamp` requires.
    const int64_t affordable = offer.price > 0 ? offer.held / offer.price : 1;
    m_count.start(int(std::clamp<int64_t>(affordable, 1, std::max(offer.allowed, 1))));
    m_count.set(m_first);
}

void ItemBatchBuyPopFrame::showTotal() {
    const Offer offer = currentOffer();
    showPrice(get<D_Canvas>("CanvasInfo.ComfirmBtn.Price"),
              {.type = offer.currency, .amount = offer.price * m_count.count()});
}

// Closes the window whatever the outcome, then tests the order again with current data.
void ItemBatchBuyPopFrame::buy() {
    Close();
    const int count = m_count.count();
    const Offer offer = currentOffer();
    // The cast comes before the multiplication, so the comparison with `held` uses the true
    // product: 1,000,000 times 9999 is far beyond 32 bits.
    const int64_t total = int64_t(offer.price) * count;
    if (total < 1) return;
    if (offer.held < total) return say(TextTooPoor);
    if (m_shop == GuildShop) {
        if (!buyFromGuild) return Screens::reportMissing("ConsortiaShop");
        return buyFromGuild(m_item, count);
    }
    // The shop takes a position in its list rather than an item id. A negative index means that
    // the good isn't there, and nothing is sent.
    const int index = playerItemShops->GetShopItemIndexByID(m_shop, m_item);
    if (index < 0) return;
    playerItemShops->buy(m_shop, index, count, int(total));
}
