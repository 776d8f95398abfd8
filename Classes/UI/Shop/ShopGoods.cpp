// Part of `ShopFrame`: all goods except buildings, such as coins and dew for the player's storage, shields,
// builders, baskets, megaphones, sparks and skins of the town.
#include <algorithm>
#include <vector>

#include "Classes/Data/ItemFiles.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemShops.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/SceneSkins.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Languages.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/Shop/PayItemAlertFrame.h"
#include "Classes/UI/Shop/ShopFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

constexpr int Popular = 3;             // the `pc_flag` of popular products
constexpr int SparksOfReplaced = 230;  // how many sparks the product has that `StorePackage` replaces
constexpr engine::Color3 Affordable{230, 230, 230}, Plain{255, 255, 255}, InUse{146, 244, 50};

enum : uint32_t {
    TextSign = 77,
    TextShieldTime = 1624,
    TextFull = 1627,
    TextNoMoreBuilders = 34267,
    TextStorePrice = 34366,
    TextForever = 34792,
    TextDollars = 994343
};

// How prices are written for languages with a currency of their own.
struct Currency {
    uint8_t language;  // a `Language`, or the number of another one
    const char* code;
    const char* form;  // for the currency's sign and the price
    enum {
        Cents,      // a number with as many decimals as `form` has
        Whole,      // without decimals
        Thousands,  // as `Whole`, with separators: "12,000"
        Tenths,     // as `Thousands`, but a tenth of the price
        NoSign,     // `form` is only for the price; `priceText` adds the sign
    } number;
    bool signLast = false;  // whether the currency sign follows the price
};
constexpr Currency currencies[] = {
    {Language::Chinese, "TWD", "%s %s", Currency::Thousands},
    {Language::French, "EUR", "%.2f", Currency::NoSign},
    {Language::German, "EUR", "%.2f", Currency::NoSign},
    {Language::Spanish, "EUR", "%.2f", Currency::NoSign},
    {Language::Italian, "EUR", "%.2f", Currency::NoSign},
    {18, "EUR", "%.2f", Currency::NoSign},
    {Language::Russian, "RUB", "%.1f %s", Currency::Cents, true},
    {Language::Japanese, "JPY", "%s %s", Currency::Thousands, true},
    {Language::SimplifiedChinese, "RMB", "%d %s", Currency::Whole, true},
    {Language::Thai, "THB", "%d %s", Currency::Whole, true},
    {Language::Korean, "KRW", "%s%s", Currency::Thousands, true},
    {Language::Indonesian, "IDR", "%d %s", Currency::Whole, true},
    {Language::Turkish, "TRY", "%.2f %s", Currency::Cents, true},
    {Language::Portuguese, "BRL", "%s %.2f", Currency::Cents},
    {Language::Vietnamese, "VND", "%s %.0f", Currency::Cents},
    {Language::Persian, "IRR", "%s %s", Currency::Tenths, true},  // in tomans, of ten rials each
};

// Shows a price in items or sparks, red if the player has less.
void setPrice(D_Canvas* front, const std::string& picture, int price, int held) {
    front->Show("Price");
    front->Show("Price.Icon");
    front->SetPicture("Price.Icon", picture);
    front->SetText("Price.Num", std::to_string(price));
    front->Find<D_Label>("Price.Num")->SetColor(price <= held ? Affordable : Red);
}
void setPriceInSparks(D_Canvas* front, int price) {
    setPrice(front, "ui/res/PlayerRes/sparks.png", price, GetMainPlayer()->GetCredit());
}
// Shows a price in real money, which has no picture and is in the middle.
void setPriceInMoney(D_Canvas* front, const std::string& price) {
    front->Show("Price");
    front->Show("Price.Icon", false);
    front->SetText("Price.Num", price);
    auto* number = front->Find<D_Label>("Price.Num");
    number->SetColor(Affordable);
    constexpr float inTheMiddle = 31;
    placeFromStart(number, inTheMiddle);
}

void showPicture(D_Canvas* front, const std::string& picture) {
    front->Show("ItemImage");
    front->SetPicture("ItemImage", picture);
}

// Adds a card for sparks. These cards are larger than others.
D_Canvas* addSparks(D_ListBox* list) {
    auto* card = list->Append()->Find<D_Canvas>("Card");
    for (const char* part : {"ImageHot", "BonusCanvas", "FormerCanvas"})
        card->Show(std::string("Front.") + part, false);
    return card;
}

}  // namespace

std::string storePrice(const T_CashShopInfo& product) {
    if (product.pc_id == StorePackage) return GetTextInfo(TextStorePrice);
    for (const Currency& currency : currencies) {
        if (currency.language != g_Lang) continue;
        const auto found = product.PriceByCurrency.find(currency.code);
        if (found == product.PriceByCurrency.end()) break;
        const float price = found->second;
        const std::string& sign = GetTextInfo(TextSign);
        const auto write = [&](const auto& number) {
            return currency.signLast ? formatText(currency.form, number, sign)
                                     : formatText(currency.form, sign, number);
        };
        switch (currency.number) {
            case Currency::NoSign:
                return priceText(sign, decimalText(formatText(currency.form, double(price))));
            case Currency::Cents: return decimalText(write(double(price)));
            case Currency::Whole: return write(int(price));
            case Currency::Thousands: return write(FormatThousandsSeparator(int(price)));
            case Currency::Tenths: return write(FormatThousandsSeparator(int(price / 10)));
        }
    }
    return formatText(GetTextInfo(TextDollars), decimalText(formatText("%.2f", double(product.Price))));
}

ShopFrame::Offer ShopFrame::offerOf(const T_PayData& entry, int index) const {
    const Player* player = GetMainPlayer();
    const int price = int(entry.price), amount = int(entry.amount);
    const auto fillUp = [&](StoreFill what, int held, int most) {
        // The amount 1 fills the storage up. A smaller part is sold only if all of it can be stored.
        const bool isWhole = entry.amount == 1;
        const int sold = isWhole ? most - held : int(float(most) * entry.amount);
        return Offer{.amount = sold,
                     .price = Player::ProduceExchange(sold, what == FillDew ? PayCrystal : PayMoney),
                     .full = isWhole ? held >= most : int64_t(held) + sold > most,
                     .fullOnCard = TextFull,
                     .fullWhenTapped = TextFull,
                     .action = PayFillStore,
                     .values = {what, sold}};
    };
    switch (entry.kind) {
        case T_PayData::Money: return fillUp(FillCoins, player->GetMoney(), player->GetMaxMoney());
        case T_PayData::Crystal: return fillUp(FillDew, player->GetCrystal(), player->GetMaxCrystal());
        case T_PayData::GiftBag: {
            // In `GetShopStauts`, bit 0 is for the first basket.
            const bool hasBit = entry.id >= 1 && entry.id <= MostBaskets;
            return {.amount = amount,
                    .price = price,
                    .full = hasBit && (player->GetShopStauts() >> (entry.id - 1) & 1),
                    .fullOnCard = Texts::NoMoreOfThis,
                    .fullWhenTapped = Texts::NoMoreOfThis,
                    .action = PayFillStore,
                    .values = {FillBasket, 0, entry.id}};
        }
        case T_PayData::Builder: {
            const int builders = player->GetBuildingQueueMax(), sparks = player->GetAddQueueCredit();
            return {.amount = amount,
                    .price = sparks,
                    .full = builders >= MostBuilders,
                    .fullWhenTapped = TextNoMoreBuilders,
                    .count = formatText("%d/%d", builders, MostBuilders),
                    .action = sparks > 0 ? int(PayBuilder) : 0};
        }
        case T_PayData::Shield:
            return {.amount = amount,
                    .price = price,
                    .duration = formatText(GetTextInfo(TextShieldTime), amount),
                    .action = PayProtection,
                    .values = {index, amount},
                    .closesShop = true};
        case T_PayData::Gems: break;
    }
    return {};
}

void ShopFrame::showGoods(const T_ShopData& shelf) {
    const StaticDB* db = StaticDB::Instance();
    D_ListBox* sparks = m_tab == ShopSparks ? get<D_ListBox>("SubCanvas.SparksListBox") : nullptr;
    bool hasPackage = false;
    for (size_t i = 0; i < shelf.entries.size(); ++i) {
        const T_PayData& entry = shelf.entries[i];
        if (entry.kind == T_PayData::Gems) {
            if (!GameLogic::Instance()->serverConfig().shown.gems) continue;
            const T_CashShopInfo* product = db->GetCashShopInfo(entry.id);
            if (entry.id == StorePackage && (!PlatformImpl::getInstance()->IsAmazon() || !product)) continue;
            // In the shop's file, the package is before the product that it replaces.
            if (hasPackage && product && product->pc_point == SparksOfReplaced) continue;
            if (entry.id == StorePackage) hasPackage = true;
        }
        fillGood(sparks ? addSparks(sparks) : addCard(), entry, int(i));
    }
    if (m_tab == ShopBaskets) addMegaphones();
}

void ShopFrame::fillGood(D_Canvas* card, const T_PayData& entry, int index) {
    const Offer offer = offerOf(entry, index);
    auto* front = card->Find<D_Canvas>("Front");
    onTap(front, this, [=, this] { buy(entry, index); });
    front->Find("ImageBkg")->SetGray(offer.full);
    front->SetText("NameLabel", uint32_t(entry.NameId2));
    showPicture(front, entry.Icon);
    if (entry.kind == T_PayData::Gems) return fillSparks(front, entry);
    if (!offer.count.empty()) front->SetText("NumLabel", offer.count);
    if (!offer.duration.empty()) {
        front->Show("TimeImage");
        front->SetText("TimeImage.TimeLabel", offer.duration);
    }
    if (offer.full) {
        if (offer.fullOnCard) front->SetText("ReasonLabel", offer.fullOnCard);
        return;
    }
    front->SetText("TipLabel", formatText(GetTextInfo(uint32_t(entry.TextId)), offer.amount));
    setPriceInSparks(front, offer.price);
}

void ShopFrame::fillSparks(D_Canvas* front, const T_PayData& entry) {
    const T_CashShopInfo* product = StaticDB::Instance()->GetCashShopInfo(entry.id);
    if (!product) {
        front->SetText("SparksLabel", std::to_string(int(entry.amount)));
        return setPriceInMoney(front, formatText("USD %.2f", double(entry.price)));
    }
    const int bonus = std::max(product->pc_free_point, 0);
    front->SetText("SparksLabel", amountText(int(product->pc_point) + bonus));
    front->Show("ImageHot", product->pc_flag == Popular);
    const bool hasBonus = bonus > 0 && product->pc_point > 0;
    front->Show("BonusCanvas", hasBonus);
    front->Show("FormerCanvas", hasBonus);
    if (hasBonus) {
        const int percent = int(float(bonus) * 100 / float(product->pc_point) + 0.5f);
        front->SetText("BonusCanvas.Label", formatText("+%d%%", percent));
        // The line through the former amount is as long as its text.
        auto* former = front->Find<D_Label>("FormerCanvas.Label");
        former->SetText(std::to_string(product->pc_point));
        D_Control* line = front->Find("FormerCanvas.LineImage");
        line->setAnchor({IsArial() ? 1.f : 0.f, 0.5f});
        line->setScale(former->getFontContentSize().width / line->getContentSize().width, 1);
    }
    setPriceInMoney(front, storePrice(*product));
}

void ShopFrame::addMegaphones() {
    const T_Cash_Good_Info* good = GetCashGoodInfo(Megaphone);
    if (!good) return;
    const int bought = playerItemShops->GetCashGoodBought(Megaphone);
    const bool full = bought >= good->DayMax;
    auto* front = addCard()->Find<D_Canvas>("Front");
    front->Find("ImageBkg")->SetGray(full);
    front->SetText("NameLabel", uint32_t(good->NameId));
    front->SetText("TipLabel", uint32_t(good->TextId));
    front->SetText("NumLabel", formatText("%d/%d", bought, good->DayMax));
    showPicture(front, good->Icon);
    setPriceInSparks(front, good->price);
    onTap(front, this, [this, full] {
        if (full)
            say(Texts::NoMoreOfThis);
        else
            PayItemAlertFrame::Instance()->DoPay(PayItemFromShop, this);
    });
}

void ShopFrame::buy(const T_PayData& entry, int index) {
    if (entry.kind == T_PayData::Gems) {
        if (entry.id && GetMainPlayer()->GetUserId())
            PlatformImpl::getInstance()->BuyItem(entry.id, GetMainPlayer()->GetUserId());
        return;
    }
    const Offer offer = offerOf(entry, index);
    if (offer.full) return say(offer.fullWhenTapped);
    if (!offer.action) return;
    if (offer.closesShop) Close(true);
    PayAlertFrame::Instance()->DoPay(PayCredits, offer.price, offer.action, offer.values,
                                     offer.closesShop ? nullptr : this);
}

// --- Skins of the town

void ShopFrame::showSkins() {
    std::vector<const T_SceneSkinData*> skins;
    for (const auto& [id, skin] : ShopConfig::Instance()->sceneSkins()) skins.push_back(&skin);
    std::stable_partition(skins.begin(), skins.end(), [](const T_SceneSkinData* skin) {
        return skin->SkinId == GetMainPlayer()->GetSceneSkinId();
    });
    for (const T_SceneSkinData* skin : skins) {
        D_Canvas* card = addCard();
        auto* front = card->Find<D_Canvas>("Front");
        const int id = skin->SkinId;
        card->setTag(id);
        onTap(front, this, [this, id] {
            Close(true);
            Screens::show("SceneSkinAlertFrame", {.id = id});
        });
        front->SetText("NameLabel", uint32_t(skin->SkinNameText));
        showPicture(front, skin->Icon);
        const SceneSkin* owned = sceneSkins->GetSceneSkinInfo(id);
        if (skin->SkinHaved || (owned && owned->owned)) {
            const bool used = id == GetMainPlayer()->GetSceneSkinId();
            front->SetText("TipLabel", used ? Texts::Worn : Texts::Yours);
            front->Find<D_Label>("TipLabel")->SetColor(used ? InUse : Plain);
            front->Show("TimeImage");
            showSkinTime(card, id);
            continue;
        }
        if (const T_ItemInfo* item = itemTables().GetItemDBInfo(uint16_t(skin->SkinPrice.item)))
            setPrice(front, item->IconPath, skin->SkinPrice.amount,
                     CItemMgr::Instance()->GetItemNumByID(item->Id));
    }
}

void ShopFrame::showSkinTime(D_Canvas* card, int skin) {
    const SceneSkin* owned = sceneSkins->GetSceneSkinInfo(skin);
    const bool forever = !owned || owned->permanent;
    const std::string left =
        forever ? GetTextInfo(TextForever) : FormateTime(owned->secondsLeft, FormateSeconds);
    card->SetText("Front.TimeImage.TimeLabel", left.empty() ? secondsText(0) : left);
}

void ShopFrame::Update() {
    if (!IsShow() || m_tab != ShopSkins) return;
    for (int i = 0; i < m_count; ++i)
        if (cardOf(i)->Find("Front.TimeImage")->isVisible()) showSkinTime(cardOf(i), cardOf(i)->getTag());
}
