#include "Classes/UI/Barracks/BarracksAllFrame.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/Soldiers.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Town/SoldierKinds.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Common/InfoHelpFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr const char *BuyAll = "CanvasMain.CanvasTop.CanvasTotal.CanvasBuyAll",
                     *AddAll = "CanvasMain.CanvasTop.CanvasTotal.CanvasAddAll";
enum : uint32_t {
    TextTitle = 60531,
    TextLost = 60532,
    TextAddAll = 60533,
    TextTip = 60534,
    TextNoRoom = 60541,
    TextNobodyLost = 992548
};

int countOf(const std::map<int, int>& counts, int soldier) {
    const auto found = counts.find(soldier);
    return found == counts.end() ? 0 : found->second;
}

// The kinds of soldiers, sorted by the space that they need: the largest first.
std::vector<int> bySpace(const std::map<int, int>& counts) {
    std::vector<int> sorted;
    for (auto [soldier, count] : counts) sorted.push_back(soldier);
    std::ranges::stable_sort(sorted, std::greater{}, [](int soldier) { return soldierKind(soldier)->Space; });
    return sorted;
}

}  // namespace

void BarracksAllFrame::_initUI() {
    FormBase::_initUI();
    find(m_chosenCards, "CanvasMain.CanvasTop.CanvasPro.ListBoxPro");
    find(m_offeredCards, "CanvasMain.CanvasSoldier.ListBoxSoldier");
    onClick("HelpImg", [this] { NormalHelpFrame::Instance()->Show(this, HelpBarracks); });
    onClick(AddAll, [this] { _btnAddAllClick(); });
    onClick(BuyAll, [this] { _btnBuyAllClick(); });
}

void BarracksAllFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText("CanvasMain.LabelTitle", TextLost);
    setText(std::string(AddAll) + ".NumLabel", TextAddAll);
}

void BarracksAllFrame::_initData() {
    FormBase::_initData();
    m_chosenCounts.clear();
    m_offeredCards->SetScrollEnabled(!StepManager::Instance()->IsRunning());
    Refresh();
}

void BarracksAllFrame::RefreshShow() {
    if (IsShow()) _initData();
}

void BarracksAllFrame::_initSoldiersByBuilding() {
    m_lost = initCanBuildSoldierSize();
    m_offeredCounts.clear();
    for (const LostSquad& squad : m_lost)
        if (!missingFor(squad.soldier)) m_offeredCounts[squad.soldier] += squad.count;
    const bool offers = !m_offeredCounts.empty();
    uint32_t tip = TextTip;
    if (!offers) {
        const bool anyLost =
            std::ranges::any_of(player().lostSoldiers, [](const auto& yard) { return !yard.second.empty(); });
        tip = anyLost ? TextNoRoom : TextNobodyLost;
    }
    setText("CanvasMain.LabelTip", tip);
    setText("CanvasMain.CanvasSoldier.Empty.Label", tip);
    show("CanvasMain.CanvasSoldier.Empty", !offers);
    for (const char* part : {"CanvasMain.LabelTip", BuyAll}) show(part, offers);
}

int BarracksAllFrame::notChosen(int soldier) const {
    return countOf(m_offeredCounts, soldier) - countOf(m_chosenCounts, soldier);
}

// Unlike `enable`, this greys only the button's background.
void BarracksAllFrame::enableButton(const std::string& button, bool on) {
    get(button)->SetTouchEnable(on);
    get<D_Image>(button + ".ImgBkg")->SetGray(!on);
}

D_Canvas* BarracksAllFrame::showCard(D_ListBox* list, int row, int soldier, const std::string& label) {
    auto* card = list->Data(row)->Find<D_Canvas>("ItemCanvas");
    card->setTag(soldier);
    card->RemoveAllEvent();
    card->SetPicture("ImgSoldier", soldierKind(soldier)->Icon_s);
    card->SetText("LabelNum", label);
    return card;
}

int BarracksAllFrame::price() const {
    int price = 0;
    for (auto [soldier, count] : m_chosenCounts)
        if (const T_SoldierLvlInfo* level = soldierLevel(soldier)) price += count * int(level->BuildCrystal);
    return price;
}

void BarracksAllFrame::Refresh() {
    _initSoldiersByBuilding();
    // Some of the chosen soldiers may have been trained in the meantime.
    for (auto& [soldier, count] : m_chosenCounts) count = std::min(count, countOf(m_offeredCounts, soldier));
    std::erase_if(m_chosenCounts, [](const auto& chosen) { return chosen.second < 1; });
    showChosen();
    showOffered();
    enableButton(AddAll, !m_offeredCounts.empty());
    enableButton(BuyAll, !m_chosenCounts.empty());
}

void BarracksAllFrame::showChosen() {
    const std::vector<int> chosen = bySpace(m_chosenCounts);
    buildInPlace(m_chosenCards, int(chosen.size()));
    for (int i = 0; i < m_chosenCards->Count(); ++i) {
        const int soldier = chosen[size_t(i)];
        D_Canvas* card = showCard(m_chosenCards, i, soldier, std::to_string(m_chosenCounts.at(soldier)));
        onTap(card, this, [this, soldier] { _btnCancelSoldierClick(soldier); });
    }
    const std::string label = std::string(BuyAll) + ".NumLabel";
    setText(label, std::to_string(price()));
    get<D_Label>(label)->SetColor(enoughColor(player().GetCrystal() >= price()));
}

void BarracksAllFrame::showOffered() {
    // The cards stay while only their numbers change, since a finger may be held on one of them.
    const int kinds = int(m_offeredCounts.size());
    if (m_offeredCards->Count() != kinds) buildInPlace(m_offeredCards, kinds);
    int row = 0;
    for (auto [soldier, count] : m_offeredCounts) {
        const int rest = notChosen(soldier);
        const uint8_t level = player().GetSoldierLevel(uint16_t(soldier));
        D_Canvas* card = showCard(m_offeredCards, row++, soldier, levelTextApart(level));
        card->SetText("LabelCrys", formatText("%d/%d", rest, count));
        for (const char* image : {"ImgSoldier", "ImgBkg"}) card->Find<D_Image>(image)->SetGray(rest < 1);
        const auto choose = [this, soldier = soldier] { _createSoldierClick(soldier); };
        onTap(card, this, [this, choose] {
            if (!std::exchange(m_held, false)) choose();
        });
        card->AppendEvent(EvtTouchDown, bind(this, [this](D_Control*) { m_held = false; }));
        card->AppendEvent(EvtHeld, bind(this, [this, choose](D_Control*) {
                              AudioManager::Instance()->PlayEffect(Tap);
                              m_held = true;
                              choose();
                          }));
    }
}

void BarracksAllFrame::_createSoldierClick(int soldier) {
    if (notChosen(soldier) < 1) return;
    ++m_chosenCounts[soldier];
    Refresh();
}

void BarracksAllFrame::_btnCancelSoldierClick(int soldier) {
    const auto chosen = m_chosenCounts.find(soldier);
    if (chosen == m_chosenCounts.end()) return;
    if (--chosen->second <= 0) m_chosenCounts.erase(chosen);
    Refresh();
}

void BarracksAllFrame::_btnAddAllClick() {
    m_chosenCounts = m_offeredCounts;
    Refresh();
}

void BarracksAllFrame::_btnBuyAllClick() {
    _initSoldiersByBuilding();
    for (auto [soldier, count] : m_chosenCounts)
        if (notChosen(soldier) < 0) return say(TextNoLonger);
    const auto batches = int64_t(batch().size());
    PayAlertFrame::Instance()->DoPay(PayCrystal, price(), PayTrainLost, {batches}, this);
}

std::vector<SoldierBatchCreate> BarracksAllFrame::batch() const {
    std::vector<SoldierBatchCreate> batches;
    std::map<int, int> wanted = m_chosenCounts;
    for (const LostSquad& lost : m_lost) {
        const int count = std::min(wanted[lost.soldier], lost.count);
        if (count < 1) continue;
        wanted[lost.soldier] -= count;
        // Barracks with more kinds than fit into a batch get another batch.
        if (batches.empty() || batches.back().barracks != lost.barracks ||
            batches.back().count == std::size(batches.back().soldiers))
            batches.emplace_back().barracks = uint16_t(lost.barracks);
        SoldierBatchCreate& batch = batches.back();
        batch.soldiers[batch.count++] = {.soldier = lost.soldier, .count = uint16_t(count)};
    }
    return batches;
}
