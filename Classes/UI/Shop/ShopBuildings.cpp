// Part of `ShopFrame`: how many buildings of a kind the player may have, what he lacks for the next one, and
// the card of the kind. Here `building` is always the id of a kind.
#include <algorithm>
#include <utility>

#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/SoulArms/Player_SoulArms.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Common/Price.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/Shop/ShopFrame.h"
#include "Classes/UI/Town/BuildingViews.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"
#include "engine/render/TintedNode.h"

using engine::formatText;

namespace {

constexpr engine::Color3 Affordable{230, 230, 230};
constexpr int FirstLevel = 1;

enum : uint32_t {
    TextFirstYouNeed = 1609,
    TextAtOnce = 994328,
    TextMoreLater = 1651,
    TextAllThere = 1652,
    TextNeedsFirst = 1675,  // with a building and its level
    TextSixthPorch = 34229,
    TextNeedsArms = 117710
};

std::string nameOf(int building) {
    const T_BuildInfo* row = buildingTables().GetBuildInfo(uint16_t(building));
    return row ? GetTextInfo(uint32_t(row->NameId)) : "";
}

std::string needs(int building, int level, ShopFrame::Wording wording) {
    const uint32_t text = wording == ShopFrame::Sentence ? TextFirstYouNeed : TextNeedsFirst;
    return formatText(GetTextInfo(text), nameOf(building), level);
}

// Returns how much the player has of what a building costs.
int heldOf(const PayInfo& price) {
    if (price.kind == PayCredits) return GetMainPlayer()->GetCredit();
    if (price.kind == PayItem) return CItemMgr::Instance()->GetItemNumByID(uint16_t(price.item));
    return price.amount + price.remainder;
}

// Returns the picture of what a building costs.
const char* currency(const PayInfo& price) {
    switch (E_PayInfoType(price.kind)) {
        case PayItem:
            if (const T_ItemInfo* item = itemTables().GetItemDBInfo(price.item))
                return item->IconPath.c_str();
            break;
        case PayMoney:
        case PayCrystal: return coinsOrDew(price.kind);
        case PayCredits:
        case PayNothing:
        case PayHeroChips:
        case PayGuildWealth:
        case PayOwnGuildWealth: break;
    }
    return "ui/res/PlayerRes/sparks.png";
}

// Makes the picture of a building fainter that can't be built yet.
void fade(engine::Node& picture) {
    constexpr uint8_t faint = 150;
    for (engine::Node* part : picture.children()) {
        if (auto* sprite = dynamic_cast<engine::TintedNode*>(part)) sprite->setOpacity(faint);
        fade(*part);
    }
}

}  // namespace

// --- Numbers of copies

ShopFrame::Copies ShopFrame::copiesLeft(int building) const {
    const Player* player = GetMainPlayer();
    const int count = player->GetBuildingNumByID(uint16_t(building));
    if (count < player->GetBuildingMaxNumByID(uint16_t(building))) return Copies::Buildable;
    return count < player->GetBuildingLimitNumByID(uint16_t(building)) ? Copies::WithHigherCity
                                                                       : Copies::AllThere;
}

bool ShopFrame::CheckBuildingNumLimit(const T_BuildInfo& row, int copy) const {
    auto conditions = row.Conditions.find(uint16_t(copy));
    return conditions == row.Conditions.end() ||
           std::ranges::all_of(conditions->second, [](const NumLimCondition& need) {
               return GetMainPlayer()->GetBuildingNumByIdLvl(need.BuildId, uint8_t(need.Lvl)) >= need.Num;
           });
}

std::string ShopFrame::whatPlayerLacks(int building) const {
    const T_BuildInfo& row = *buildingTables().GetBuildInfo(uint16_t(building));
    Player* player = GetMainPlayer();
    // The smithy needs an awakened hero.
    if (kindOf(row) == HouseKind::Smithy && !Player_SoulArms::Instance()->IsSoulArmsOpen())
        return GetTextInfo(TextNeedsArms);
    if (kindOf(row) == HouseKind::FolkMoot && !player->IsHeroCampOpen())
        return formatText(GetTextInfo(Texts::NeedsPower), heroCampTables().campPower());
    return {};
}

std::string ShopFrame::whyNot(int building, Wording wording) const {
    Player* player = GetMainPlayer();
    const T_BuildInfo* row = buildingTables().GetBuildInfo(uint16_t(building));
    const T_BuildLvlInfo* first = buildingTables().GetBuildLvlInfo(uint16_t(building), FirstLevel);
    const Building* city = player->GetCityCenter();
    if (!row || !first || !city) return GetTextInfo(TextAllThere);
    if (const int level = player->GetLimitLvl(uint16_t(building)); level > city->GetLvl())
        return needs(city->GetBaseID(), level, wording);
    const int count = player->GetBuildingNumByID(uint16_t(building)), copy = count + 1;
    if (!CheckBuildingNumLimit(*row, copy)) {
        const bool isSixthPorch = kindOf(*row) == HouseKind::HeroPorch && copy == 6;
        return GetTextInfo(isSixthPorch ? TextSixthPorch : TextMoreLater);
    }
    if (copiesLeft(building) != Copies::Buildable) {
        const int level = player->GetBuildingNextLevelByID(uint16_t(building), count);
        return level > city->GetLvl() ? needs(city->GetBaseID(), level, wording) : GetTextInfo(TextAllThere);
    }
    if (const BuildingDepend* missing = player->CheckBuildingDepend(*first))
        return needs(missing->First, missing->Second, wording);
    return whatPlayerLacks(building);
}

int ShopFrame::buildable(const T_ShopData& shelf) const {
    return int(std::count_if(shelf.buildings.begin(), shelf.buildings.end(),
                             [this](int building) { return whyNot(building).empty(); }));
}

void ShopFrame::RefreshBuildNum() {
    int total = 0;
    for (int tab = ShopHouses; tab <= ShopNiceThings; ++tab)
        if (const T_ShopData* shelf = ShopConfig::Instance()->GetShopData(tab)) total += buildable(*shelf);
    GameFrame::Instance()->SetShopNum(total);
    if (IsShow() && m_tab == ShopOverview) showOverview();
}

// --- The cards: buildings that can be built are first

void ShopFrame::startBuildings(const T_ShopData& shelf) {
    enum Rank { CanBuild, LacksSomething, NeedsHigherCity, HasAll };
    const auto rankOf = [this](int building) {
        switch (copiesLeft(building)) {
            case Copies::Buildable: return whyNot(building).empty() ? CanBuild : LacksSomething;
            case Copies::WithHigherCity: return NeedsHigherCity;
            case Copies::AllThere: break;
        }
        return HasAll;
    };
    std::vector<std::pair<Rank, int>> order;
    for (int building : shelf.buildings) order.emplace_back(rankOf(building), building);
    std::stable_sort(order.begin(), order.end(), [](auto& a, auto& b) { return a.first < b.first; });
    for (auto [rank, building] : order) m_buildings.push_back(building);
    LoadFrame();
}

// Adds the cards of buildings. Ornaments are many, so each frame adds only a few of them, unless the player
// looks for one.
void ShopFrame::LoadFrame() {
    constexpr int fewCards = 5;
    const int wanted = std::exchange(m_wanted, 0);
    const bool addsAll = wanted || m_tab <= ShopNiceThings;
    for (int added = 0; m_count < int(m_buildings.size()) && (addsAll || added < fewCards); ++added) {
        const int building = m_buildings[size_t(m_count)];  // before `addCard`, which changes `m_count`
        fillBuilding(addCard(), building);
    }
    constexpr int cardsInRow = 2;
    const auto place = std::ranges::find(m_buildings, wanted);
    if (wanted && place != m_buildings.end())
        scrollTo(m_cards, int(place - m_buildings.begin()) / cardsInRow);
}

void ShopFrame::fillBuilding(D_Canvas* card, int building) {
    const Player* player = GetMainPlayer();
    const T_BuildInfo* row = buildingTables().GetBuildInfo(uint16_t(building));
    const T_BuildLvlInfo* first = buildingTables().GetBuildLvlInfo(uint16_t(building), FirstLevel);
    const int count = player->GetBuildingNumByID(uint16_t(building));
    const std::string reason = whyNot(building);
    const bool canBuild = reason.empty(), isComplete = copiesLeft(building) == Copies::AllThere && count > 0;
    auto* front = card->Find<D_Canvas>("Front");
    front->setTag(building);
    for (const char* part : {"CanvasImage", "InfoImage", "TimeImage", "Price"}) front->Show(part);
    front->Find("ImageBkg")->SetGray(!canBuild && !isComplete);
    front->SetText("NameLabel", nameOf(building));
    constexpr float scale = 0.6f;
    showBuildingPicture(front->Find("CanvasImage"), building, FirstLevel, scale);
    if (!canBuild && !isComplete) fade(*front->Find("CanvasImage"));
    // If the player has all buildings of the kind, the card only has a tick. A tap shows a message about it.
    front->SetText("ReasonLabel", isComplete ? "" : reason);
    front->Show("DoneImage", isComplete);
    front->Show("TimeImage", canBuild);
    front->Show("Price", canBuild);
    const int most = player->GetBuildingMaxNumByID(uint16_t(building));
    if (most > 0) front->SetText("NumLabel", formatText("%d/%d", count, most));
    front->SetText("TimeImage.TimeLabel", first && first->Upgrade_Time ? timeLeft(float(first->Upgrade_Time))
                                                                       : GetTextInfo(TextAtOnce));
    const PayInfo price = player->GetPayInfoBuilding(uint16_t(building), FirstLevel);
    front->SetPicture("Price.Icon", currency(price));
    front->SetText("Price.Num", std::to_string(price.amount));
    front->Find<D_Label>("Price.Num")->SetColor(heldOf(price) >= price.amount ? Affordable : Red);
    card->SetText("Back.NameLabel", nameOf(building));
    card->SetText("Back.ContentLabel", row ? uint32_t(row->TextId) : 0);
    onTap(front, this, [=, this] { build(building); });
    onTap(front->Find("InfoImage"), this, [=, this] { turn(card, Back); });
    onTap(card->Find("Back"), this, [=, this] { turn(card, Front); });
}

void ShopFrame::build(int building) {
    if (const std::string reason = whyNot(building, Sentence); !reason.empty()) return say(reason);
    const T_BuildInfo& row = *buildingTables().GetBuildInfo(uint16_t(building));
    const bool needsName = kindOf(row) == HouseKind::ContestGreen || kindOf(row) == HouseKind::ClubHouse;
    Close(true);
    if (!needsName || GetMainPlayer()->CheckName()) GetMainPlayer()->CreateBuilding(building);
}
