#include "Classes/UI/GuildDomain/CD_BuildingShopFrame.h"

#include <algorithm>

#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/ShopConfig.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/GuildDomain/ConsortiaPlayer.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/FlipCard.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/GuildDomain/CD_MainFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextFirstYouNeed = 1609,
    TextHasAll = 1652,
    TextNeeds = 1675,
};
constexpr int Tabs[] = {GuildHouses, GuildNiceThings};
constexpr engine::Color3 Plain{230, 230, 230};

ConsortiaPlayer& hill() { return *GetConsortiaPlayer(); }

// Returns the shelf of a tab, which counts from 0. Null if the shop's file lacks this tab.
const T_ShopData* shelfOf(int tab) {
    const auto& shelves = ShopConfig::Instance()->guildTabs();
    const auto shelf = shelves.find(Tabs[tab]);
    return shelf == shelves.end() ? nullptr : &shelf->second;
}

// Returns the text with the building's name and the level filled in; empty for an unknown kind.
std::string needs(uint32_t text, int32_t kind, int level) {
    const T_BuildInfo* row = buildingTables().GetBuildInfo(uint16_t(kind));
    return row ? formatText(GetTextInfo(text), GetTextInfo(uint32_t(row->NameId)), level) : "";
}

// Returns what the guild lacks for level 1 of this building; null: nothing.
const BuildingDepend* missingFor(uint16_t kind) {
    const T_BuildLvlInfo* first = buildingTables().GetBuildLvlInfo(kind, 1);
    return first ? hill().CheckBuildingDepend(*first) : nullptr;
}

// Why the guild can't have another building of this kind now; empty if it can. If a building is missing or too
// low, the list mostly says so with another text than the message after a tap. It has to stay so, as all
// devices do the same.
enum Place { InList, AfterTap };
std::string whyNot(uint16_t kind, Place place = InList) {
    const bool tapped = place == AfterTap;
    const int count = hill().GetBuildingNumByID(kind), allowed = hill().GetBuildingMaxNumByID(kind);
    if (allowed < 1) return needs(TextFirstYouNeed, ClubHouses::ClubHall, hill().GetLimitLvl(kind));
    if (count < allowed) {
        const BuildingDepend* missing = missingFor(kind);
        return missing ? needs(tapped ? TextFirstYouNeed : TextNeeds, missing->First, missing->Second) : "";
    }
    const int hallLevel = hill().GetBuildingNextLevelByID(kind, count);
    if (count >= hill().GetBuildingLimitNumByID(kind) || !hallLevel) return GetTextInfo(TextHasAll);
    return needs(tapped ? TextNeeds : TextFirstYouNeed, ClubHouses::ClubHall, hallLevel);
}
bool isPossible(uint16_t kind) { return whyNot(kind).empty(); }

}  // namespace

void CD_BuildingShopFrame::_initUI() {
    FormBase::_initUI();
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2"});
    m_tabs.onChoose([this](int tab) { choose(tab); });
}

void CD_BuildingShopFrame::_setText() {
    FormBase::_setText();
    for (int tab = 0; tab < m_tabs.count(); ++tab)
        if (const T_ShopData* shelf = shelfOf(tab)) m_tabs.setText(tab, uint32_t(shelf->NameId));
}

void CD_BuildingShopFrame::_initData() {
    FormBase::_initData();
    choose(std::max(m_tabs.selected(), 0));
}

void CD_BuildingShopFrame::RefreshBuildNum() {
    int count = 0;
    for (const auto& [tab, shelf] : ShopConfig::Instance()->guildTabs())
        count += int(std::ranges::count_if(shelf.buildings, isPossible));
    CD_MainFrame::Instance()->SetShopNum(count);
}

void CD_BuildingShopFrame::Refresh() {
    RefreshBuildNum();
    if (IsShow()) choose(m_tabs.selected());
}

void CD_BuildingShopFrame::choose(int tab) {
    m_tabs.select(tab);
    updateList();
    setText("ButtomCanvas.CMoneyCanvas.Label", std::to_string(Guild::record().wealth));
}

void CD_BuildingShopFrame::updateList() {
    auto* list = get<D_ListBox>("SubListBox");
    const T_ShopData* shelf = shelfOf(m_tabs.selected());
    if (!shelf) return list->RemoveAll();
    const std::vector<uint16_t>& kinds = shelf->buildings;
    list->Build(int(kinds.size()));
    for (size_t i = 0; i < kinds.size(); ++i)
        updateListItem(list->Data(int(i))->Find<D_Canvas>("ItemCanvas"), kinds[i], shelf->entries[i].Icon);
    const auto firstPossible = std::ranges::find_if(kinds, isPossible);
    const int row = int(firstPossible - kinds.begin());
    if (row > 0 && firstPossible != kinds.end()) scrollTo(list, row);
}

void CD_BuildingShopFrame::updateListItem(D_Canvas* item, uint16_t kind, const std::string& picture) {
    const T_BuildInfo* row = buildingTables().GetBuildInfo(kind);
    if (!row) return;
    auto* front = item->Find<D_Canvas>("ItemCreateCanvas");
    auto* back = item->Find<D_Canvas>("ItemInfoCanvas");
    for (D_Canvas* side : {front, back}) {
        side->stopActions();
        side->setScaleX(1);
        side->setVisible(side == front);
        side->RemoveAllEvent();
        side->SetText("NameLabel", uint32_t(row->NameId));
    }
    back->SetText("ContentLabel", uint32_t(row->TextId));

    const std::string why = whyNot(kind);
    const bool possible = why.empty();
    const int allowed = hill().GetBuildingMaxNumByID(kind);
    front->Show("TipLabel", !possible);
    front->SetText("TipLabel", why);
    front->Show("NumLabel", allowed > 0);
    front->SetText("NumLabel", formatText("%d/%d", hill().GetBuildingNumByID(kind), allowed));
    auto* image = front->Find<D_Image>("ItemImage");
    image->SetImage(picture);
    image->SetGray(!possible);
    front->Find<D_Image>("ProduceCanvs.BuyImg")->SetGray(!possible);
    constexpr int firstLevel = 1;
    const PayInfo price = GetMainPlayer()->GetPayInfoBuilding(kind, firstLevel);
    auto* cost = front->Find<D_Label>("ProduceCanvs.ProduceLabel");
    cost->SetText(std::to_string(price.amount));
    cost->SetColor(possible && price.remainder < 0 ? Red : Plain);

    onTap(front, this, [this, kind] { _subListClick(kind); });
    auto* info = front->Find<D_Image>("InfoImage");
    info->RemoveAllEvent();
    onTap(info, this, [this, item] { flip(item); });
    onTap(back, this, [this, item] { flip(item); });
}

void CD_BuildingShopFrame::flip(D_Canvas* item) {
    auto *front = item->Find<D_Canvas>("ItemCreateCanvas"), *back = item->Find<D_Canvas>("ItemInfoCanvas");
    if (front->runningActions() || back->runningActions()) return;
    if (front->isVisible())
        flipCard(front, back);
    else
        flipCard(back, front);
}

void CD_BuildingShopFrame::_subListClick(uint16_t kind) {
    if (const std::string why = whyNot(kind, AfterTap); !why.empty()) return say(why);
    Close();
    hill().CreateBuilding(kind);
}
