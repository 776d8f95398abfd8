#include "Classes/UI/Shop/ShopFrame.h"

#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/SceneSkins.h"
#include "Classes/Logic/Start/InfoFeeds.h"
#include "Classes/Platform/PlatformImpl.h"
#include "Classes/Platform/base/Helpers.h"
#include "Classes/UI/Base/Screens.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/Town/BuildingViews.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int MostBuilders = 5;
constexpr Color3 TooDear{255, 0, 0}, Affordable{230, 230, 230};

enum : uint32_t {
    TextAtOnce = 24,
    TextShop = 1607,
    TextNeeds = 1609,  // building, level
    TextFull = 1627,
    TextMoreLater = 1651,
    TextAllThere = 1652,
    TextNeedsFirst = 1675,  // building, level
    TextBought = 10305,
    TextNoMoreBuilders = 34267,
    TextSixthPorch = 34229,
};

// The order of the shelves.
constexpr int overview[] = {ShopStores, ShopHouses,     ShopSkins,     ShopDefence, ShopBaskets,
                            ShopGems,   ShopNiceThings, ShopOrnaments, ShopShields};

std::string nameOf(int building) {
    const T_BuildInfo* row = StaticDB::Instance()->GetBuildInfo(uint16_t(building));
    return row ? GetTextInfo(uint32_t(row->NameId)) : "";
}

bool isHouseShelf(int tab) {
    return (tab >= ShopHouses && tab <= ShopNiceThings) ||
           (tab >= ShopFirstOrnaments && tab <= ShopLastOrnaments);
}

const char* iconOf(int payKind) {
    return payKind == PayMoney     ? "ui/res/PlayerRes/coins.png"
           : payKind == PayCrystal ? "ui/res/PlayerRes/dew.png"
                                   : "ui/res/PlayerRes/sparks.png";
}

void setPrice(D_Canvas* card, int payKind, const std::string& price, bool enough) {
    card->Find<D_Image>("ProduceCanvs.ProduceImage")->SetImage(iconOf(payKind));
    card->Find<D_Label>("ProduceCanvs.ProduceLabel")->SetText(price);
    card->Find<D_Label>("ProduceCanvs.ProduceLabel")->SetColor(enough ? Affordable : TooDear);
}

void grey(D_Canvas* card, bool on) { card->Find<D_Image>("ImageBkg")->SetGray(on); }

}  // namespace

// --- What may be built

ShopFrame::Copies ShopFrame::copiesLeft(int building) const {
    const Player* player = GetMainPlayer();
    const int count = player->GetBuildingNumByID(uint16_t(building));
    if (count < player->GetBuildingMaxNumByID(uint16_t(building))) return Copies::Buildable;
    return count < player->GetBuildingLimitNumByID(uint16_t(building)) ? Copies::WithHigherCity
                                                                       : Copies::AllThere;
}

// Later copies of some buildings need others first.
bool ShopFrame::CheckBuildingNumLimit(const T_BuildInfo& row, int copy) {
    auto needs = row.Conditions.find(uint16_t(copy));
    if (needs == row.Conditions.end()) return true;
    for (const NumLimCondition& need : needs->second) {
        if (GetMainPlayer()->GetBuildingNumByIdLvl(need.BuildId, uint8_t(need.Lvl)) < need.Num) return false;
    }
    return true;
}

std::string ShopFrame::whyNot(int building) const {
    Player* player = GetMainPlayer();
    const T_BuildInfo* row = StaticDB::Instance()->GetBuildInfo(uint16_t(building));
    const T_BuildLvlInfo* first = StaticDB::Instance()->GetBuildLvlInfo(uint16_t(building), 1);
    const Building* city = player->GetCityCenter();
    if (!row || !first || !city) return GetTextInfo(TextAllThere);
    const auto needs = [](int kind, int level) {
        return formatText(GetTextInfo(TextNeedsFirst), nameOf(kind), level);
    };
    if (const int level = player->GetLimitLvl(uint16_t(building)); level > city->GetLvl())
        return needs(city->GetBaseID(), level);
    const int count = player->GetBuildingNumByID(uint16_t(building));
    if (!CheckBuildingNumLimit(*row, count + 1))
        return GetTextInfo(row->Type == 0 && row->SubType == 10 && count == 5 ? TextSixthPorch
                                                                              : TextMoreLater);
    if (copiesLeft(building) != Copies::Buildable) {
        const int level = player->GetBuildingNextLevelByID(uint16_t(building), count);
        return level > city->GetLvl() ? needs(city->GetBaseID(), level) : GetTextInfo(TextAllThere);
    }
    if (const BuildingDepend* missing = player->CheckBuildingDepend(*first))
        return needs(missing->First, missing->Second);
    return {};
}

int ShopFrame::buildable(const T_ShopData& shelf) const {
    return int(std::count_if(shelf.buildings.begin(), shelf.buildings.end(),
                             [this](int building) { return whyNot(building).empty(); }));
}

void ShopFrame::RefreshBuildNum(bool) {
    int total = 0;
    for (int tab = ShopHouses; tab <= ShopNiceThings; ++tab)
        if (const T_ShopData* shelf = ShopConfig::Instance()->GetShopData(tab)) total += buildable(*shelf);
    GameFrame::Instance()->SetShopNum(total);
    if (IsShow() && m_tab == ShopOverview) showOverview(false);
}

// --- Opening

void ShopFrame::_initUI() {
    FormBase::_initUI();
    find(m_shelves, "MainCanvas.MainListBox");
    find(m_cards, "SubCanvas.SubListBox");
    onClick("BackImg", &ShopFrame::_backClick);
}

void ShopFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextShop));
}

void ShopFrame::Show(int tab, BaseFrame*) {
    m_tab = tab;
    if (IsShow())
        _initData();
    else
        FormBase::Show();
    InfoFeeds::Instance()->CheckShopInfoInfo();
}

void ShopFrame::ShowBuilding(int building) {
    for (const auto& [tab, shelf] : ShopConfig::Instance()->shelves())
        if (isHouseShelf(tab) && std::count(shelf.buildings.begin(), shelf.buildings.end(), building))
            return Show(tab);
}

void ShopFrame::ShowFor(const ScreenTarget& target) {
    target.kind ? ShowBuilding(target.kind) : Show(target.tab);
}

void ShopFrame::_initData() {
    FormBase::_initData();
    const T_ShopData* shelf = ShopConfig::Instance()->GetShopData(m_tab);
    const bool isOverview = !shelf || m_tab == ShopOrnaments;
    SetTitle(GetTextInfo(shelf ? uint32_t(shelf->NameId) : TextShop));
    show("BackImg", shelf);
    show("MainCanvas", isOverview);
    show("SubCanvas", !isOverview);
    m_cards->RemoveAll();
    showHoldings();
    if (isOverview)
        showOverview(m_tab == ShopOrnaments);
    else if (m_tab == ShopSkins)
        showSkins();
    else if (isHouseShelf(m_tab))
        showBuildings(*shelf);
    else
        showEntries(*shelf);
}

void ShopFrame::showHoldings() {
    const Player* player = GetMainPlayer();
    const auto write = [this](const char* path, int64_t value) {
        if (auto* label = optional<D_Label>(path)) label->SetText(FormatThousandsSeparator(int(value), ' '));
    };
    write("ButtomCanvas.MoneyCanvas.Label", player->GetMoney());
    write("ButtomCanvas.CrystalCanvas.Label", player->GetCrystal());
    write("ButtomCanvas.CashCanvas.Label", player->GetCredit());
}

void ShopFrame::UpdatePlayerInfoData(int) {
    if (!IsShow()) return;
    if (m_tab == ShopOverview || isHouseShelf(m_tab)) return showHoldings();
    _initData();
}

void ShopFrame::RefreshAll() {
    ShopConfig::Instance()->Forget();
    RefreshBuildNum(false);
}

void ShopFrame::RefreshCashShop() {
    if (IsShow() && (m_tab == ShopStores || m_tab == ShopGems || m_tab == ShopBaskets)) _initData();
}

void ShopFrame::RespBuyShopItemEx(uint16_t) { RefreshCashShop(); }

// --- The shelves

void ShopFrame::showOverview(bool ornaments) {
    std::vector<int> tabs(std::begin(overview), std::end(overview));
    if (ornaments) {
        tabs.clear();
        for (int tab = ShopFirstOrnaments; tab <= ShopLastOrnaments; ++tab) tabs.push_back(tab);
    }
    std::erase_if(tabs, [](int tab) { return !ShopConfig::Instance()->GetShopData(tab); });
    m_shelves->RemoveAll();
    for (size_t i = 0; i < tabs.size(); ++i) {
        D_Canvas* row = i % 2 ? m_shelves->Data(m_shelves->Count() - 1) : m_shelves->Append();
        row->Find("MainCanvas_2")->setVisible(i % 2);
        const T_ShopData& shelf = *ShopConfig::Instance()->GetShopData(tabs[i]);
        auto* cell = row->Find<D_Canvas>(i % 2 ? "MainCanvas_2" : "MainCanvas_1");
        cell->setTag(tabs[i]);
        onClick(cell, &ShopFrame::_shelfClick);
        cell->Find<D_Image>("ItemImage")->SetImage(shelf.Img1);
        cell->Find<D_Label>("NameLabel")->SetText(GetTextInfo(uint32_t(shelf.NameId)));
        const int count = tabs[i] <= ShopNiceThings ? buildable(shelf) : 0;
        cell->Find("NumCanvas")->setVisible(count > 0);
        cell->Find<D_Label>("NumCanvas.Label")->SetText(std::to_string(count));
    }
}

void ShopFrame::_shelfClick(D_Control* cell) { Show(cell->getTag()); }

void ShopFrame::_backClick(D_Control*) { Show(m_tab >= ShopFirstOrnaments ? ShopOrnaments : ShopOverview); }

// --- Buildings: what can be built comes first

void ShopFrame::showBuildings(const T_ShopData& shelf) {
    std::vector<std::pair<int, int>> order;
    for (int building : shelf.buildings) {
        const Copies left = copiesLeft(building);
        order.emplace_back(left == Copies::Buildable ? !whyNot(building).empty() : 1 + int(left), building);
    }
    std::stable_sort(order.begin(), order.end(), [](auto& a, auto& b) { return a.first < b.first; });
    for (auto [rank, building] : order)
        fillBuilding(m_cards->Append()->Find<D_Canvas>("ItemCreateCanvas"), building);
}

void ShopFrame::fillBuilding(D_Canvas* card, int building) {
    const Player* player = GetMainPlayer();
    const T_BuildLvlInfo* first = StaticDB::Instance()->GetBuildLvlInfo(uint16_t(building), 1);
    const std::string reason = whyNot(building);
    card->setTag(building);
    onClick(card, &ShopFrame::_buildingClick);
    grey(card, !reason.empty());
    card->Find<D_Label>("NameLabel")->SetText(nameOf(building));
    showBuildingPicture(card->Find("CanvasImage"), building, 1, 0.6f);
    card->Find<D_Label>("TipLabel")->SetText(reason);
    const int most = player->GetBuildingMaxNumByID(uint16_t(building));
    card->Find<D_Label>("NumLabel")
        ->SetText(most > 0 ? formatText("%d/%d", player->GetBuildingNumByID(uint16_t(building)), most) : "");
    card->Find<D_Label>("TimeImage.TimeLabel")
        ->SetText(first && first->Upgrade_Time ? timeLeft(float(first->Upgrade_Time))
                                               : GetTextInfo(TextAtOnce));
    const PayInfo price = player->GetPayInfoBuilding(uint16_t(building), 1);
    const bool enough =
        price.remainder >= 0 && (price.kind != PayCredits || player->GetCredit() >= price.amount);
    setPrice(card, price.kind, std::to_string(price.amount), enough || !reason.empty());
    D_Control* info = card->Find("InfoImage");
    info->setTag(building);
    onClick(info, &ShopFrame::_infoClick, Silent);
}

void ShopFrame::_infoClick(D_Control* button) {
    if (const T_BuildInfo* row = StaticDB::Instance()->GetBuildInfo(uint16_t(button->getTag())))
        MsgInfoFrame::Instance()->ShowMsg(GetTextInfo(uint32_t(row->TextId)));
}

void ShopFrame::_buildingClick(D_Control* card) {
    const int building = card->getTag();
    if (const std::string reason = whyNot(building); !reason.empty())
        return MsgInfoFrame::Instance()->ShowMsg(reason);
    const T_BuildInfo& row = *StaticDB::Instance()->GetBuildInfo(uint16_t(building));
    const bool needsName = row.Type == 0 && (row.SubType == 8 || row.SubType == 13);
    Close(true);
    if (!needsName || GetMainPlayer()->CheckName()) GetMainPlayer()->CreateBuilding(building);
}

// --- Stores, shields, builders, baskets and gems

ShopFrame::Offer ShopFrame::offerOf(const T_PayData& entry) const {
    const Player* player = GetMainPlayer();
    Offer offer;
    offer.amount = int(entry.amount);
    offer.price = int(entry.value);
    if (entry.kind == T_PayData::Builder) {
        offer.price = player->GetAddQueueCredit();
        offer.full = player->GetBuildingQueueMax() >= MostBuilders;
    } else if (entry.kind == T_PayData::GiftBag) {
        offer.full = entry.id >= 1 && entry.id <= 8 && (player->GetShopStauts() >> (entry.id - 1) & 1);
    } else if (entry.kind == T_PayData::Money || entry.kind == T_PayData::Crystal) {
        const bool money = entry.kind == T_PayData::Money;
        const int held = money ? player->GetMoney() : player->GetCrystal();
        const int most = money ? player->GetMaxMoney() : player->GetMaxCrystal();
        offer.amount = entry.amount == 1 ? most - held : int(float(most) * entry.amount);
        offer.full = entry.amount == 1 ? held >= most : int64_t(held) + offer.amount > most;
        offer.price = Player::ProduceExchange(offer.amount, money ? PayMoney : PayCrystal);
    }
    return offer;
}

void ShopFrame::showEntries(const T_ShopData& shelf) {
    for (size_t i = 0; i < shelf.entries.size(); ++i) {
        if (shelf.entries[i].kind == T_PayData::Gems && !GameLogic::Instance()->serverConfig().shown.gems)
            continue;
        fillEntry(m_cards->Append()->Find<D_Canvas>("ItemCreateCanvas"), shelf.entries[i], int(i));
    }
}

void ShopFrame::fillEntry(D_Canvas* card, const T_PayData& entry, int index) {
    const Offer offer = offerOf(entry);
    card->setTag(index);
    onClick(card, &ShopFrame::_entryClick);
    grey(card, offer.full);
    for (const char* unused : {"CanvasImage", "InfoImage", "TimeImage"})
        card->Find(unused)->setVisible(false);
    card->Find<D_Image>("ItemImage")->SetImage(entry.Icon);
    card->Find<D_Label>("NameLabel")->SetText(GetTextInfo(uint32_t(entry.NameId2)));
    int amount = offer.amount;
    std::string price = std::to_string(offer.price);
    if (entry.kind == T_PayData::Gems) {
        const T_CashShopInfo* product = StaticDB::Instance()->GetCashShopInfo(entry.id);
        if (product) amount = int(product->pc_point) + product->pc_free_point;
        price = formatText("USD %.2f", double(product ? product->Price : entry.value));
    }
    card->Find<D_Label>("TipLabel")
        ->SetText(offer.full && entry.kind != T_PayData::Builder
                      ? GetTextInfo(entry.kind == T_PayData::GiftBag ? TextBought : TextFull)
                      : formatText(GetTextInfo(uint32_t(entry.TextId)), amount));
    card->Find<D_Label>("NumLabel")
        ->SetText(entry.kind == T_PayData::Builder
                      ? formatText("%d/%d", GetMainPlayer()->GetBuildingQueueMax(), MostBuilders)
                      : "");
    const bool real = entry.kind == T_PayData::Gems;
    setPrice(card, PayCredits, price, real || offer.price <= GetMainPlayer()->GetCredit());
    card->Find("ProduceCanvs.ProduceImage")->setVisible(!real);
}

void ShopFrame::_entryClick(D_Control* card) {
    const T_ShopData* shelf = ShopConfig::Instance()->GetShopData(m_tab);
    if (!shelf || size_t(card->getTag()) >= shelf->entries.size()) return;
    const T_PayData& entry = shelf->entries[size_t(card->getTag())];
    const Offer offer = offerOf(entry);
    MsgInfoFrame* toast = MsgInfoFrame::Instance();
    PayAlertFrame* pay = PayAlertFrame::Instance();
    switch (entry.kind) {
        case T_PayData::Money:
        case T_PayData::Crystal:
            if (offer.full) return toast->ShowMsgWithTextID(TextFull);
            return pay->DoPay(PayCredits, offer.price, PayFillStore,
                              {entry.kind == T_PayData::Crystal, offer.amount}, this);
        case T_PayData::GiftBag:
            if (offer.full) return toast->ShowMsgWithTextID(TextBought);
            return pay->DoPay(PayCredits, offer.price, PayFillStore, {2, 0, entry.id}, this);
        case T_PayData::Builder:
            if (offer.full) return toast->ShowMsgWithTextID(TextNoMoreBuilders);
            if (offer.price > 0) pay->DoPay(PayCredits, offer.price, PayBuilder, {}, this);
            return;
        case T_PayData::Shield:
            Close(true);
            return pay->DoPay(PayCredits, offer.price, PayProtection, {card->getTag(), offer.amount});
        case T_PayData::Gems:
            if (entry.id && GetMainPlayer()->GetUserId())
                PlatformImpl::getInstance()->BuyItem(entry.id, GetMainPlayer()->GetUserId());
            return;
    }
}

// --- Paint for the hill

void ShopFrame::showSkins() {
    const Player* player = GetMainPlayer();
    std::vector<const T_SceneSkinData*> skins;
    for (const auto& [id, skin] : ShopConfig::Instance()->sceneSkins()) skins.push_back(&skin);
    std::stable_partition(skins.begin(), skins.end(), [&](const T_SceneSkinData* skin) {
        return skin->SkinId == player->GetSceneSkinId();
    });
    for (const T_SceneSkinData* skin : skins) {
        auto* card = m_cards->Append()->Find<D_Canvas>("ItemCreateCanvas");
        card->setTag(skin->SkinId);
        onClick(card, &ShopFrame::_skinClick, Silent);
        for (const char* unused : {"CanvasImage", "InfoImage", "TimeImage"})
            card->Find(unused)->setVisible(false);
        card->Find<D_Image>("ItemImage")->SetImage(skin->Icon);
        card->Find<D_Label>("NameLabel")->SetText(GetTextInfo(uint32_t(skin->SkinNameText)));
        card->Find<D_Label>("TipLabel")->SetText(GetTextInfo(uint32_t(skin->TipText)));
        const bool owned = skin->SkinHaved || sceneSkins->GetSceneSkinInfo(skin->SkinId);
        card->Find("ProduceCanvs")->setVisible(!owned);
        if (!owned) setPrice(card, PayItem, std::to_string(skin->SkinPrice[2]), true);
    }
}

void ShopFrame::_skinClick(D_Control*) {
    Close(true);
    Screens::show("SceneSkinAlertFrame");
}
