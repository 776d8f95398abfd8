#include "Classes/UI/GuildDomain/CD_BuildingShopFrame.h"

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
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextFirstYouNeed = 1609,
    TextAllStand = 1652,
    TextNeeds = 1675,
};
constexpr int Tabs[] = {101, 102};  // numbers of the tabs in the shop's file
constexpr engine::Color3 Plain{230, 230, 230};

ConsortiaPlayer& hill() { return *GetConsortiaPlayer(); }

std::string needs(uint32_t text, int32_t kind, int level) {
    const T_BuildInfo* row = buildingTables().GetBuildInfo(uint16_t(kind));
    return row ? formatText(GetTextInfo(text), GetTextInfo(uint32_t(row->NameId)), level) : "";
}

const BuildingDepend* missingFor(uint16_t kind) {
    const T_BuildLvlInfo* first = buildingTables().GetBuildLvlInfo(kind, 1);
    return first ? hill().CheckBuildingDepend(*first) : nullptr;
}

// Why the guild's buildings don't allow another one of this kind; empty if they do. The text that is shown
// after a tap may have other words than the one in the list.
enum Place { InList, AfterTap };
std::string whyNot(uint16_t kind, Place place = InList) {
    const bool tapped = place == AfterTap;
    const int standing = hill().GetBuildingNumByID(kind), allowed = hill().GetBuildingMaxNumByID(kind);
    if (allowed < 1) return needs(TextFirstYouNeed, ClubHouses::ClubHall, hill().GetLimitLvl(kind));
    if (standing < allowed) {
        const BuildingDepend* missing = missingFor(kind);
        return missing ? needs(tapped ? TextFirstYouNeed : TextNeeds, missing->First, missing->Second) : "";
    }
    const int next = hill().GetBuildingNextLevelByID(kind, standing);
    if (standing >= hill().GetBuildingLimitNumByID(kind) || !next) return GetTextInfo(TextAllStand);
    return needs(tapped ? TextNeeds : TextFirstYouNeed, ClubHouses::ClubHall, next);
}

}  // namespace

void CD_BuildingShopFrame::_initUI() {
    FormBase::_initUI();
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2"});
    m_tabs.onChoose([this](int tab) { choose(tab); });
}

void CD_BuildingShopFrame::_setText() {
    FormBase::_setText();
    const auto& tabs = ShopConfig::Instance()->guildTabs();
    for (int i : {0, 1})
        if (const auto tab = tabs.find(Tabs[i]); tab != tabs.end())
            m_tabs.setText(i, uint32_t(tab->second.NameId));
}

void CD_BuildingShopFrame::_initData() {
    FormBase::_initData();
    choose(std::max(m_tabs.selected(), 0));
}

void CD_BuildingShopFrame::RefreshBuildNum() {
    int count = 0;
    for (const auto& [type, tab] : ShopConfig::Instance()->guildTabs())
        for (uint16_t kind : tab.buildings) count += whyNot(kind).empty();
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
    const auto& tabs = ShopConfig::Instance()->guildTabs();
    const auto tab = tabs.find(Tabs[m_tabs.selected()]);
    if (tab == tabs.end()) return list->RemoveAll();
    const std::vector<uint16_t>& kinds = tab->second.buildings;
    list->Build(int(kinds.size()));
    int firstOpen = -1;
    for (int i = 0; i < int(kinds.size()); ++i) {
        updateListItem(list->Data(i)->Find<D_Canvas>("ItemCanvas"), kinds[size_t(i)],
                       tab->second.entries[size_t(i)].Icon);
        if (firstOpen < 0 && whyNot(kinds[size_t(i)]).empty()) firstOpen = i;
    }
    if (firstOpen > 0) scrollTo(list, firstOpen);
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
    const bool open = why.empty();
    const int allowed = hill().GetBuildingMaxNumByID(kind);
    front->Show("TipLabel", !open);
    front->SetText("TipLabel", why);
    front->Show("NumLabel", allowed > 0);
    front->SetText("NumLabel", formatText("%d/%d", hill().GetBuildingNumByID(kind), allowed));
    auto* image = front->Find<D_Image>("ItemImage");
    image->SetImage(picture);
    image->SetGray(!open);
    front->Find<D_Image>("ProduceCanvs.BuyImg")->SetGray(!open);
    const PayInfo price = GetMainPlayer()->GetPayInfoBuilding(kind, 1);
    auto* cost = front->Find<D_Label>("ProduceCanvs.ProduceLabel");
    cost->SetText(std::to_string(price.amount));
    cost->SetColor(open && price.remainder < 0 ? Red : Plain);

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
