#include "Classes/UI/RewardTask/DraughtFrame.h"

#include <algorithm>
#include <cstdlib>
#include <sstream>

#include "Classes/Data/EventTables.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SoldierTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/RewardTask/RewardTasks.h"
#include "Classes/Logic/Town/Training.h"
#include "Classes/Net/NetCenter/RewardTaskMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/RewardTask/RewardTaskFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_Progress.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {
enum : uint32_t {
    TextTitle = 40011,
    TextBarracks = 1803,
    TextDonate = 40069,
    TextAbout = 40083,
    TextNoMore = 40076,
    TextNothing = 40077,
    TextEnough = 40079,
};

// Returns the kinds of soldiers in a list like "1,4,5", except unknown ones.
std::vector<uint16_t> kindsIn(const std::string& list) {
    std::vector<uint16_t> kinds;
    std::istringstream parts(list);
    for (std::string part; std::getline(parts, part, ',');) {
        const int id = std::atoi(part.c_str());
        if (id > 0 && soldierTables().GetSoldierInfo(uint16_t(id))) kinds.push_back(uint16_t(id));
    }
    return kinds;
}

}  // namespace

void DraughtFrame::GoShow(uint16_t task) {
    constexpr int unknownNeed = 1000, unknownProgress = 50;  // shown for a task that isn't on the board
    const T_RewardTaskInfo* row = rewardTaskTables().GetRewardTaskInfo(task);
    if (!row) return;
    m_kinds = kindsIn(row->soilderId);
    if (m_kinds.empty()) return;
    ExtBattleTask known;
    const bool isOnBoard = rewardTasks->GetNormalRewardTask(task, known);
    m_task = task;
    m_needed = isOnBoard ? rewardTasks->needed(*row) : unknownNeed;
    m_progress = isOnBoard ? int(known.progress) : unknownProgress;
    m_picked.clear();
    m_leaving.clear();
    Show();
}

void DraughtFrame::_initUI() {
    FormBase::_initUI();
    find(m_offer, "CanvasSoldier.ListBoxSoldier");
    find(m_choice, "CanvasSelect.ListBoxSoldier");
    onClick("DonateCanvs", [this] { donate(); });
    onClick("BarrackCanvs", [this] {
        if (const int32_t barracks = roomiestBarracks())
            Screens::show("BarracksFrame", {.building = barracks});
    });
}

void DraughtFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText("BarrackCanvs.Label", TextBarracks);
    setText("DonateCanvs.Label", TextDonate);
    setText("TipLabel", TextAbout);
}

void DraughtFrame::_initData() {
    FormBase::_initData();
    RequestGoSendGetTask(rewardTaskTables().rewardTaskVersion());
    buildLists();
    Refresh();
}

int DraughtFrame::trained(uint16_t soldier) const {
    int total = 0;
    for (const auto& [barracks, soldiers] : GetMainPlayer()->GetTrainedSoldiers())
        if (auto found = soldiers.find(soldier); found != soldiers.end()) total += found->second;
    const auto leaving = m_leaving.find(soldier);
    return leaving == m_leaving.end() ? total : std::max(total - leaving->second, 0);
}

void DraughtFrame::onSoldiersTaken(uint16_t soldier, int count) {
    m_leaving[soldier] = std::max(m_leaving[soldier] - count, 0);
    Refresh();
}

int DraughtFrame::worth(uint16_t soldier) const {
    const T_SoldierLvlInfo* level =
        soldierTables().GetSoldierLvlInfo(soldier, GetMainPlayer()->GetSoldierLevel(soldier));
    return level ? level->donate_Value : 0;
}

int DraughtFrame::picked() const {
    int sum = 0;
    for (const auto& [soldier, count] : m_picked) sum += count * worth(soldier);
    return sum;
}

// Returns the barracks with the most room. If several have equal room, returns the last of them.
int32_t DraughtFrame::roomiestBarracks() const {
    const Training& training = *playerTraining;
    int32_t best = 0;
    int most = 0;
    for (const auto& [id, building] : GetMainPlayer()->GetBuildingList()) {
        if (building->GetBaseID() != Houses::DrillYard) continue;
        const int room = Training::capacity(id) - training.queuedSpace(id) - training.trainedSpace(id);
        if (best && room < most) continue;
        best = id;
        most = std::max(room, 0);  // overfull barracks have less than no room
    }
    return best;
}

// Adds a row for each kind of soldier. The rows stay when their numbers change, as the player may be holding
// one.
void DraughtFrame::buildLists() {
    for (D_ListBox* list : {m_offer, m_choice}) {
        list->Build(int(m_kinds.size()));
        for (int i = 0; i < list->Count(); ++i) {
            auto* cell = list->Data(i)->Find<D_Canvas>("ItemCanvas");
            cell->RemoveAllEvent();
            const auto move = [this, list, cell] {
                const auto soldier = uint16_t(cell->getTag());
                if (list == m_offer)
                    confirmDraughSoldier(soldier);
                else
                    confirmCancelSoldier(soldier);
            };
            onTap(cell, this, move);
            cell->AppendEvent(EvtHeld, engine::bind(this, [=](D_Control*) { move(); }));
        }
    }
}

void DraughtFrame::showSoldiers(D_ListBox* list, int row, uint16_t soldier, int count) {
    auto* cell = list->Data(row)->Find<D_Canvas>("ItemCanvas");
    cell->setVisible(true);
    cell->setTag(soldier);
    cell->SetPicture("ImgSoldier", soldierTables().GetSoldierInfo(soldier)->Icon);
    cell->SetText("LabelNum", timesText(std::max(count, 0)));
    cell->SetText("LabelAdd", formatText("+%d", worth(soldier)));
}

void DraughtFrame::Refresh() {
    if (!IsShow()) return;
    for (int i = 0; i < m_offer->Count(); ++i) {
        const uint16_t soldier = m_kinds[size_t(i)];
        showSoldiers(m_offer, i, soldier, trained(soldier) - m_picked[soldier]);
    }
    int row = 0;
    for (auto [soldier, count] : m_picked)
        if (count > 0) showSoldiers(m_choice, row++, soldier, count);
    for (; row < m_choice->Count(); ++row) {
        D_Control* cell = m_choice->Data(row)->Find("ItemCanvas");
        cell->setVisible(false);
        cell->setTag(0);  // the player may still be holding the cell: see `confirmCancelSoldier`
    }
    const int adds = picked();
    setText("ExpAddNumLabel", formatText("+%d", adds));
    setText("ExpNumLabel", formatText("%d/%d", m_progress + adds, m_needed));
    for (auto [path, value] : {std::pair("ProNow", m_progress + adds), std::pair("ProAll", m_progress)}) {
        auto* bar = get<D_Progress>(path);
        bar->SetMaximum(std::max(m_needed, 1));
        bar->SetContentValue(std::min(value, m_needed));
    }
    get("DonateCanvs.Bkg")->SetGray(adds == 0);
}

void DraughtFrame::confirmDraughSoldier(uint16_t soldier) {
    if (m_progress + picked() >= m_needed) return say(TextEnough);
    if (m_picked[soldier] >= trained(soldier)) return say(TextNoMore);
    ++m_picked[soldier];
    Refresh();
}

void DraughtFrame::confirmCancelSoldier(uint16_t soldier) {
    if (!soldier) return;  // 0: the last soldier of this kind has just left the cell
    m_picked[soldier] = std::max(m_picked[soldier] - 1, 0);
    Refresh();
}

void DraughtFrame::donate() {
    std::vector<DonateSoldier> soldiers;
    for (auto [soldier, count] : m_picked)
        if (count > 0) soldiers.push_back({.soldier = soldier, .count = uint16_t(count)});
    if (soldiers.empty()) return say(TextNothing);
    RequestDonatesoldiertask(m_task, soldiers);
    m_progress += picked();
    for (auto [soldier, count] : m_picked) m_leaving[soldier] += count;
    m_picked.clear();
    Refresh();
}

void DraughtFrame::_closeClickEvt(D_Control* control) {
    FormBase::_closeClickEvt(control);
    RewardTaskFrame::Instance()->ShowFrame();
}
