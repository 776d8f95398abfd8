// Part of `ShopFrame`: how many copies of a building the player may have, what he lacks for the next one, and
// its card.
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

std::string needs(int building, int level, bool aloud) {
    return formatText(GetTextInfo(aloud ? TextFirstYouNeed : TextNeedsFirst), nameOf(building), level);
}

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

// Whether the player has the other buildings that this copy needs.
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

std::string ShopFrame::whyNot(int building, bool aloud) const {
    Player* player = GetMainPlayer();
    const T_BuildInfo* row = buildingTables().GetBuildInfo(uint16_t(building));
    const T_BuildLvlInfo* first = buildingTables().GetBuildLvlInfo(uint16_t(building), 1);
    const Building* city = player->GetCityCenter();
    if (!row || !first || !city) return GetTextInfo(TextAllThere);
    if (const int level = player->GetLimitLvl(uint16_t(building)); level > city->GetLvl())
        return needs(city->GetBaseID(), level, aloud);
    const int count = player->GetBuildingNumByID(uint16_t(building));
    if (!CheckBuildingNumLimit(*row, count + 1)) {
        const bool isSixthPorch = kindOf(*row) == HouseKind::HeroPorch && count + 1 == 6;
        return GetTextInfo(isSixthPorch ? TextSixthPorch : TextMoreLater);
    }
    if (copiesLeft(building) != Copies::Buildable) {
        const int level = player->GetBuildingNextLevelByID(uint16_t(building), count);
        return level > city->GetLvl() ? needs(city->GetBaseID(), level, aloud) : GetTextInfo(TextAllThere);
    }
    if (const BuildingDepend* missing = player->CheckBuildingDepend(*first))
        return needs(missing->First, missing->Second, aloud);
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
    if (IsShow() && m_tab == ShopOverview) showOverview(false);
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
    constexpr int atOnce = 5;
    const int wanted = std::exchange(m_wanted, 0);
    const bool all = wanted || m_tab <= ShopNiceThings;
    for (int added = 0; m_count < int(m_buildings.size()) && (all || added < atOnce); ++added) {
        const int building = m_buildings[size_t(m_count)];
        fillBuilding(addCard(), building);
    }
    const auto place = std::find(m_buildings.begin(), m_buildings.end(), wanted);
    if (wanted && place != m_buildings.end()) scrollTo(m_cards, int(place - m_buildings.begin()) / 2);
}

void ShopFrame::fillBuilding(D_Canvas* card, int building) {
    const Player* player = GetMainPlayer();
    const T_BuildInfo* row = buildingTables().GetBuildInfo(uint16_t(building));
    const T_BuildLvlInfo* first = buildingTables().GetBuildLvlInfo(uint16_t(building), 1);
    const std::string reason = whyNot(building);
    const bool can = reason.empty(), complete = copiesLeft(building) == Copies::AllThere &&
                                                player->GetBuildingNumByID(uint16_t(building));
    auto* front = card->Find<D_Canvas>("Front");
    front->setTag(building);
    for (const char* part : {"CanvasImage", "InfoImage", "TimeImage", "Price"}) front->Show(part);
    front->Find("ImageBkg")->SetGray(!can && !complete);
    front->SetText("NameLabel", nameOf(building));
    constexpr int firstLevel = 1;
    constexpr float scale = 0.6f;
    showBuildingPicture(front->Find("CanvasImage"), building, firstLevel, scale);
    if (!can && !complete) fade(*front->Find("CanvasImage"));
    // A complete building has only a tick; if the player taps it, a message explains that.
    front->SetText("ReasonLabel", complete ? "" : reason);
    front->Show("DoneImage", complete);
    front->Show("TimeImage", can);
    front->Show("Price", can);
    const int most = player->GetBuildingMaxNumByID(uint16_t(building));
    if (most > 0)
        front->SetText("NumLabel", formatText("%d/%d", player->GetBuildingNumByID(uint16_t(building)), most));
    front->SetText("TimeImage.TimeLabel", first && first->Upgrade_Time ? timeLeft(float(first->Upgrade_Time))
                                                                       : GetTextInfo(TextAtOnce));
    const PayInfo price = player->GetPayInfoBuilding(uint16_t(building), 1);
    const int held = price.kind == PayCredits ? player->GetCredit()
                     : price.kind == PayItem  ? CItemMgr::Instance()->GetItemNumByID(price.item)
                                              : price.amount + price.remainder;
    const bool enough = held >= price.amount;
    front->SetPicture("Price.Icon", currency(price));
    front->SetText("Price.Num", std::to_string(price.amount));
    front->Find<D_Label>("Price.Num")->SetColor(enough ? Affordable : Red);
    card->SetText("Back.NameLabel", nameOf(building));
    card->SetText("Back.ContentLabel", row ? uint32_t(row->TextId) : 0);
    onTap(front, this, [=, this] { build(building); });
    onTap(front->Find("InfoImage"), this, [=, this] { flip(card, true); });
    onTap(card->Find("Back"), this, [=, this] { flip(card, false); });
}

void ShopFrame::build(int building) {
    if (const std::string reason = whyNot(building, true); !reason.empty()) return say(reason);
    const T_BuildInfo& row = *buildingTables().GetBuildInfo(uint16_t(building));
    const bool needsName = kindOf(row) == HouseKind::ContestGreen || kindOf(row) == HouseKind::ClubHouse;
    Close(true);
    if (!needsName || GetMainPlayer()->CheckName()) GetMainPlayer()->CreateBuilding(building);
}
