#include "Classes/UI/Barracks/BarracksAllFrame.h"

#include <algorithm>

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
    TextNoLonger = 60538,
    TextNobodyLost = 992548
};

// The kinds of soldiers, sorted by the space that they need: the largest first.
std::vector<int> byRoom(const std::map<int, int>& kinds) {
    std::vector<int> sorted;
    for (auto [soldier, count] : kinds) sorted.push_back(soldier);
    std::ranges::stable_sort(sorted, std::greater{}, [](int soldier) { return soldierKind(soldier)->Space; });
    return sorted;
}

}  // namespace

void BarracksAllFrame::_initUI() {
    FormBase::_initUI();
    find(m_chosen, "CanvasMain.CanvasTop.CanvasPro.ListBoxPro");
    find(m_cards, "CanvasMain.CanvasSoldier.ListBoxSoldier");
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
    m_cards->SetScrollEnabled(!StepManager::Instance()->IsRunning());
    Refresh();
}

void BarracksAllFrame::RefreshShow() {
    if (IsShow()) _initData();
}

void BarracksAllFrame::_initSoldiersByBuilding() {
    m_lost = initCanBuildSoldierSize();
    m_lostCounts.clear();
    for (const LostSquad& kind : m_lost)
        if (!missingFor(kind.soldier)) m_lostCounts[kind.soldier] += kind.count;
    const bool anyLost =
        std::ranges::any_of(player().lostSoldiers, [](const auto& yard) { return !yard.second.empty(); });
    const uint32_t tip = !m_lostCounts.empty() ? TextTip : anyLost ? TextNoRoom : TextNobodyLost;
    setText("CanvasMain.LabelTip", tip);
    setText("CanvasMain.CanvasSoldier.Empty.Label", tip);
    show("CanvasMain.CanvasSoldier.Empty", m_lostCounts.empty());
    for (const char* part : {"CanvasMain.LabelTip", BuyAll}) show(part, !m_lostCounts.empty());
}

int BarracksAllFrame::left(int soldier) const {
    const auto kind = m_lostCounts.find(soldier), picked = m_chosenCounts.find(soldier);
    return (kind == m_lostCounts.end() ? 0 : kind->second) -
           (picked == m_chosenCounts.end() ? 0 : picked->second);
}

void BarracksAllFrame::enable(const std::string& button, bool on) {
    get(button)->SetTouchEnable(on);
    get<D_Image>(button + ".ImgBkg")->SetGray(!on);
}

D_Canvas* BarracksAllFrame::showCard(D_ListBox* list, int place, int soldier, const std::string& number) {
    auto* card = list->Data(place)->Find<D_Canvas>("ItemCanvas");
    card->setTag(soldier);
    card->RemoveAllEvent();
    card->SetPicture("ImgSoldier", soldierKind(soldier)->Icon_s);
    card->SetText("LabelNum", number);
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
    // Some may have been trained in the meantime.
    for (auto& [soldier, count] : m_chosenCounts) count += std::min(left(soldier), 0);
    std::erase_if(m_chosenCounts, [](const auto& picked) { return picked.second < 1; });
    showChosen();
    showOffered();
    enable(AddAll, !m_lostCounts.empty());
    enable(BuyAll, !m_chosenCounts.empty());
}

void BarracksAllFrame::showChosen() {
    const std::vector<int> chosen = byRoom(m_chosenCounts);
    buildInPlace(m_chosen, int(chosen.size()));
    for (int i = 0; i < m_chosen->Count(); ++i) {
        const int soldier = chosen[size_t(i)];
        D_Canvas* card = showCard(m_chosen, i, soldier, std::to_string(m_chosenCounts.at(soldier)));
        onTap(card, this, [this, soldier] { _btnCancelSoldierClick(soldier); });
    }
    const std::string label = std::string(BuyAll) + ".NumLabel";
    setText(label, std::to_string(price()));
    get<D_Label>(label)->SetColor(GetMainPlayer()->GetCrystal() < price() ? Red : White);
}

void BarracksAllFrame::showOffered() {
    // The cards stay while only their numbers change, since a finger may be held on one of them.
    if (m_cards->Count() != int(m_lostCounts.size())) buildInPlace(m_cards, int(m_lostCounts.size()));
    int place = 0;
    for (auto [kind, count] : m_lostCounts) {
        const int soldier = kind, rest = left(soldier);
        const uint8_t level = GetMainPlayer()->GetSoldierLevel(uint16_t(soldier));
        D_Canvas* card = showCard(m_cards, place++, soldier, levelTextApart(level));
        card->SetText("LabelCrys", formatText("%d/%d", rest, count));
        for (const char* image : {"ImgSoldier", "ImgBkg"}) card->Find<D_Image>(image)->SetGray(rest < 1);
        onTap(card, this, [this, soldier] {
            if (!std::exchange(m_held, false)) _createSoldierClick(soldier, 1);
        });
        card->AppendEvent(EvtTouchDown, bind(this, [this](D_Control*) { m_held = false; }));
        card->AppendEvent(EvtHeld, bind(this, [this, soldier](D_Control*) {
                              AudioManager::Instance()->PlayEffect(Tap);
                              m_held = true;
                              _createSoldierClick(soldier, 1);
                          }));
    }
}

void BarracksAllFrame::_createSoldierClick(int soldier, int count) {
    if (count < 1 || left(soldier) < count) return;
    m_chosenCounts[soldier] += count;
    Refresh();
}

void BarracksAllFrame::_btnCancelSoldierClick(int soldier) {
    const auto picked = m_chosenCounts.find(soldier);
    if (picked == m_chosenCounts.end()) return;
    if (--picked->second <= 0) m_chosenCounts.erase(picked);
    Refresh();
}

void BarracksAllFrame::_btnAddAllClick() {
    m_chosenCounts = m_lostCounts;
    Refresh();
}

void BarracksAllFrame::_btnBuyAllClick() {
    _initSoldiersByBuilding();
    for (auto [soldier, count] : m_chosenCounts)
        if (left(soldier) < 0) return say(TextNoLonger);
    PayAlertFrame::Instance()->DoPay(PayCrystal, price(), PayTrainLost, {int64_t(batch().size())}, this);
}

std::vector<SoldierBatchCreate> BarracksAllFrame::batch() const {
    std::vector<SoldierBatchCreate> barracks;
    std::map<int, int> wanted = m_chosenCounts;
    for (const LostSquad& lost : m_lost) {
        const int count = std::min(wanted[lost.soldier], lost.count);
        if (count < 1) continue;
        wanted[lost.soldier] -= count;
        if (barracks.empty() || barracks.back().barracks != lost.barracks ||
            barracks.back().count == std::size(barracks.back().soldiers)) {
            barracks.emplace_back();
            barracks.back().barracks = uint16_t(lost.barracks);
        }
        SoldierBatchCreate& batch = barracks.back();
        batch.soldiers[batch.count++] = {lost.soldier, uint16_t(count), 0};
    }
    return barracks;
}
