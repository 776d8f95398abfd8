#include "Classes/UI/Shop/ShopFrame.h"

#include <algorithm>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/Items.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Logic/Start/InfoFeeds.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Languages.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/FlipCard.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int InRow = 2;  // shelves or cards in a row
constexpr uint32_t TextOutside = 990736;
constexpr uint8_t ThirdPartyOnly = 19;  // the language whose players buy sparks outside of the game
constexpr auto SimplifiedWithChat = uint32_t(7305541108);  // an edition: the lower 32 bits of its id

// The order of the shelves in the overview.
constexpr int overview[] = {ShopSparks,  ShopBaskets,    ShopHouses, ShopStores,   ShopDefence,
                            ShopShields, ShopNiceThings, ShopSkins,  ShopOrnaments};
constexpr int LastStall = 8;  // the last picture of a stall; they differ in colour

// The items that pay for skins of the town. While that shelf is open, the player sees how many he has.
constexpr uint16_t paintPots[] = {PinkPaintPot, TealPaintPot};
std::string canvasOf(size_t paintPot) {
    return formatText("ButtomCanvas.Canvas_2.ItemCanvas_%d", paintPot + 1);
}

bool isHouseShelf(int tab) {
    return (tab >= ShopHouses && tab <= ShopNiceThings) ||
           (tab >= ShopFirstOrnaments && tab <= ShopLastOrnaments);
}
// Whether a shelf has sparks, or goods for sparks other than shields and buildings.
bool isMoneyShelf(int tab) { return tab == ShopSparks || tab == ShopStores || tab == ShopBaskets; }

// Ornaments have an overview of their own if they fill several shelves.
bool hasOrnamentShelves() {
    int shelves = 0;
    for (int tab = ShopFirstOrnaments; tab <= ShopLastOrnaments; ++tab)
        if (ShopConfig::Instance()->GetShopData(tab)) ++shelves;
    return shelves > 1;
}

// Opens the publisher's own shop for sparks.
void buyOutside() { PlatformImpl::getInstance()->BuyItemThird(std::to_string(GetMainPlayer()->GetUserId())); }

}  // namespace

// --- Opening

void ShopFrame::_initUI() {
    FormBase::_initUI();
    find(m_shelves, "MainCanvas.MainListBox");
    find(m_cards, "SubCanvas.SubListBox");
    m_money.attach(get<D_Label>("ButtomCanvas.Canvas_1.MoneyCanvas.Label"));
    m_crystal.attach(get<D_Label>("ButtomCanvas.Canvas_1.CrystalCanvas.Label"));
    onClick("BackImg", [this] { Show(m_tab >= ShopFirstOrnaments ? ShopOrnaments : ShopOverview); });
    for (const char* purse : {"MoneyCanvas", "CrystalCanvas", "CashCanvas"})
        onClick(std::string("ButtomCanvas.Canvas_1.") + purse + ".Image", &ShopFrame::_IconClick);

    for (size_t i = 0; i < std::size(paintPots); ++i)
        onClick(canvasOf(i) + ".Image",
                [=, this] { ShowRewardPopInfo({.type = RewardItem, .id = paintPots[i]}, this); });

    auto* platform = PlatformImpl::getInstance();
    constexpr int offerWall = 0;
    onClick("FreeGemImg", [=] { platform->TapjoyLink(GetMainPlayer()->GetUserId(), offerWall); });
    for (const char* outside : {"MvpCanvas", "ArabMvpCanvas"}) onClick(outside, buyOutside);
    onClick("HandsImg", [=] { platform->OpenGrowserSkip(clientConfig().handsShop); });
    onClick("ChatCanvas", [this] { askSupport(); });
}

void ShopFrame::askSupport() {
    const ClientConfig& config = clientConfig();
    const bool chats = g_Lang == Language::Chinese || g_Lang == Language::English ||
                       g_Lang == Language::Persian ||
                       (isSimplifiedChinese() && g_GameID == SimplifiedWithChat);
    auto* platform = PlatformImpl::getInstance();
    if (chats)
        platform->BrowserToJump(isMoneyShelf(m_tab) ? config.payLiveChat : config.liveChat);
    else
        platform->OpenGrowserSkip(config.submitBug);
}

void ShopFrame::_setText() {
    FormBase::_setText();
    setText("ChatCanvas.Label", Texts::Support);
    setText("MvpCanvas.Label", TextOutside);
    setText("ArabMvpCanvas.Label", Texts::Support);
}

void ShopFrame::Show(int tab) {
    m_tab = tab;
    openOrUpdate();
    InfoFeeds::Instance()->CheckShopInfoInfo();
}

void ShopFrame::ShowFor(const ScreenTarget& target) {
    if (target.id)
        ShowBuilding(target.id);
    else
        Show(target.tab);
}

void ShopFrame::ShowBuilding(int building) {
    for (const auto& [tab, shelf] : ShopConfig::Instance()->shelves()) {
        if (!isHouseShelf(tab) || !std::ranges::count(shelf.buildings, building)) continue;
        m_wanted = building;
        return Show(tab);
    }
}

void ShopFrame::_initData() {
    FormBase::_initData();
    const T_ShopData* shelf = ShopConfig::Instance()->GetShopData(m_tab);
    const bool isOverview = !shelf || m_tab == ShopOrnaments;
    SetTitle(GetTextInfo(shelf ? uint32_t(shelf->NameId) : Texts::Shop));
    show("BackImg", shelf);
    show("MainCanvas", isOverview);
    show("SubCanvas", !isOverview);
    show("ButtomCanvas.Canvas_1", m_tab != ShopSkins);
    show("ButtomCanvas.Canvas_2", m_tab == ShopSkins);
    showBalance();
    showOffers();
    if (isOverview)
        showOverview();
    else
        showShelf(*shelf);
}

void ShopFrame::showShelf(const T_ShopData& shelf) {
    m_cards->RemoveAll();
    get<D_ListBox>("SubCanvas.SparksListBox")->RemoveAll();
    show("SubCanvas.SparksListBox", m_tab == ShopSparks);
    m_cards->setVisible(m_tab != ShopSparks);
    m_count = 0;
    m_buildings.clear();
    if (m_tab == ShopSkins) return showSkins();
    if (isHouseShelf(m_tab))
        startBuildings(shelf);
    else
        showGoods(shelf);
}

// Fills a shelf of goods again, and keeps its scroll position, as the player may want to buy the same again.
void ShopFrame::refillShelf() {
    if (!isMoneyShelf(m_tab) && m_tab != ShopShields) return;
    refillInPlace(m_cards, [this] { showShelf(*ShopConfig::Instance()->GetShopData(m_tab)); });
}

void ShopFrame::RefreshAll() {
    ShopConfig::Instance()->Forget();
    RefreshBuildNum();
}

void ShopFrame::Refresh() {
    if (!IsShow()) return;
    showBalance();
    showOffers();
    refillShelf();
}

void ShopFrame::RefreshCashShop() {
    if (IsShow()) refillShelf();
}

// --- The player's money, and offers outside of the game

void ShopFrame::showBalance() {
    const Player* player = GetMainPlayer();
    m_money.set(player->GetMoney());
    m_crystal.set(player->GetCrystal());
    showCredits();
    for (size_t i = 0; i < std::size(paintPots); ++i) {
        const int held = CItemMgr::Instance()->GetItemNumByID(paintPots[i]);
        const T_ItemInfo* item = itemTables().GetItemDBInfo(paintPots[i]);
        const bool isAlwaysShown = i == 0;
        show(canvasOf(i), item && (isAlwaysShown || held > 0));
        if (item) setPicture(canvasOf(i) + ".Image", item->IconPath);
        setText(canvasOf(i) + ".Label", std::to_string(held));
    }
}

void ShopFrame::showCredits() {
    setText("ButtomCanvas.Canvas_1.CashCanvas.Label", amountText(GetMainPlayer()->GetCredit()));
}

void ShopFrame::showOffers() {
    constexpr uint32_t powerForOutside = 5000;
    const bool outside = g_Lang != Language::Chinese && g_Lang != Language::English &&
                         !isSimplifiedChinese() && GameLogic::Instance()->serverConfig().shown.cashShop &&
                         GetMainPlayer()->GetBattlePower() >= powerForOutside;
    show("FreeGemImg", m_tab == ShopOverview && clientConfig().offerWall);
    show("HandsImg", g_Lang == Language::Chinese && !clientConfig().handsShop.empty());
    show("ChatCanvas", !IsArial());
    show("MvpCanvas", outside && !IsArial());
    show("ArabMvpCanvas", outside && IsArial());
}

void ShopFrame::RefreshOnPlacementContentStatus() {
    if (IsShow()) showOffers();
}

void ShopFrame::UpdatePlayerInfoData(int type) {
    if (!IsShow()) return;
    if (type == MoneyChanged) m_money.runTo(GetMainPlayer()->GetMoney());
    if (type == CrystalChanged) m_crystal.runTo(GetMainPlayer()->GetCrystal());
    if (type == CreditChanged) showCredits();
    refillShelf();
}

// --- The shelves

void ShopFrame::showOverview() {
    m_buildings.clear();
    std::vector<int> tabs(std::begin(overview), std::end(overview));
    if (m_tab == ShopOrnaments) {
        tabs.clear();
        for (int tab = ShopFirstOrnaments; tab <= ShopLastOrnaments; ++tab) tabs.push_back(tab);
    }
    std::erase_if(tabs, [](int tab) {
        return !ShopConfig::Instance()->GetShopData(tab) || (tab == ShopOrnaments && !hasOrnamentShelves());
    });
    const int count = int(tabs.size());
    m_shelves->Build((count + InRow - 1) / InRow);
    for (int i = 0; i < m_shelves->Count() * InRow; ++i) {
        auto* cell = m_shelves->Data(i / InRow)->Find<D_Canvas>(i % InRow ? "MainCanvas_2" : "MainCanvas_1");
        cell->setVisible(i < count);
        if (i >= count) continue;
        const int tab = tabs[size_t(i)];
        fillShelf(cell, tab);
        cell->SetPicture("Stall", formatText("ui/res/shop/stall_%d.png", std::min(i, LastStall)));
        // Shelves that only have ornaments show no number.
        const bool isCounted = isHouseShelf(tab) && tab <= ShopNiceThings;
        const int number = isCounted ? buildable(*ShopConfig::Instance()->GetShopData(tab)) : 0;
        cell->Show("NumCanvas", number > 0);
        cell->SetText("NumCanvas.Label", std::to_string(number));
    }
}

void ShopFrame::fillShelf(D_Canvas* cell, int tab) {
    const T_ShopData& shelf = *ShopConfig::Instance()->GetShopData(tab);
    cell->setTag(tab);
    cell->SetPicture("ItemImage", shelf.Img1);
    cell->SetText("NameLabel", uint32_t(shelf.NameId));
    onTap(cell, this, [this, tab] {
        if (tab == ShopSparks && g_Lang == ThirdPartyOnly)
            buyOutside();
        else
            Show(tab);
    });
}

D_Canvas* ShopFrame::cardOf(int index) const {
    return m_cards->Data(index / InRow)->Find<D_Canvas>(index % InRow ? "Card_2" : "Card_1");
}

// Returns the next card of the shelf, cleared, as it may have been used for another shelf.
D_Canvas* ShopFrame::addCard() {
    if (m_count % InRow == 0) m_cards->Append()->Find("Card_2")->setVisible(false);
    D_Canvas* card = cardOf(m_count++);
    card->setVisible(true);
    card->Show("Front");
    card->Show("Back", false);
    card->Enable("Front", true);
    for (const char* part : {"CanvasImage", "ItemImage", "InfoImage", "TimeImage", "ImageHot", "BonusCanvas",
                             "DoneImage", "FormerCanvas", "Price"})
        card->Show(std::string("Front.") + part, false);
    for (const char* label : {"NameLabel", "NumLabel", "TipLabel", "ReasonLabel", "SparksLabel"})
        card->SetText(std::string("Front.") + label, "");
    constexpr float behindPicture = 48;
    placeFromStart(card->Find("Front.Price.Num"), behindPicture);
    card->Find<D_Label>("Front.TipLabel")->SetColor(White);
    card->Find("Front.ImageBkg")->SetGray(false);
    return card;
}

void ShopFrame::turn(D_Canvas* card, Side shown) {
    D_Control *front = card->Find("Front"), *back = card->Find("Back");
    if (shown == Back)
        flipCard(front, back);
    else
        flipCard(back, front);
}
