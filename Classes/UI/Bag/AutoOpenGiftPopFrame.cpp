#include "Classes/UI/Bag/AutoOpenGiftPopFrame.h"

#include <algorithm>

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/ItemGifts.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Bag/Reward.h"
#include "Classes/UI/Base/Layers.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"
#include "engine/scene/Scheduler.h"

using namespace engine;

namespace {

constexpr int MostRows = 40;   // in the list
constexpr int RowsAtOnce = 2;  // the rows that a batch adds; its other rewards follow later
constexpr int RowsInSight = 3;
constexpr size_t RewardsInRow = 5;
constexpr float BatchSeconds = 1, TickSeconds = 0.6f, ButtonSeconds = 2;

enum : uint32_t { TextTitle = 36522, TextStop = 36523, TextLeft = 36141 };

}  // namespace

AutoOpenGiftPopFrame::AutoOpenGiftPopFrame() : BaseFrame("AutoOpenGiftPop.xml") { m_bCenter = true; }

void AutoOpenGiftPopFrame::_initUI() {
    BaseFrame::_initUI();
    layout()->SetEvtPriority(AboveScreens);
    find(m_list, "PopFrame.ListBoxItem");
    m_upper.attach(get<D_Canvas>("PopFrame"), {"StopBtn", "TipLabel"});
    onClick("PopFrame.StopBtn", [this] { _stopClick(); });
}

void AutoOpenGiftPopFrame::_initData() {
    m_list->RemoveAll();
    show("PopFrame.LabelLoading");
    fitRows();
    m_wait = BatchSeconds;
    Scheduler::schedule(bind(this, &AutoOpenGiftPopFrame::_updateTimer), TickSeconds);
    enable("PopFrame.StopBtn");
    updateInfo();
}

void AutoOpenGiftPopFrame::GoShowItem(const MSG_RESP_GETITEMGIFT& m) {
    if (!IsShow()) Show();
    const std::vector<Goods> won = rewardsOf(m);
    m_rewards.insert(m_rewards.end(), won.begin(), won.end());
    m_gift = m.gift;
    m_left = m.left;
    enable("PopFrame.StopBtn");
    // If the opening has ended meanwhile, this is the last answer: all of its rewards are listed at once.
    addRows(playerItemGifts->autoOpening ? RowsAtOnce : MostRows);
    updateInfo();
}

void AutoOpenGiftPopFrame::addRows(int most) {
    show("PopFrame.LabelLoading", m_rewards.empty() && !m_list->Count());
    for (int row = 0; row < most && !m_rewards.empty(); ++row) {
        if (m_list->Count() >= MostRows) m_list->Remove(0);
        const bool scrolls = m_list->Count() >= RowsInSight;
        D_Canvas* cells = m_list->Append(scrolls);
        const size_t count = std::min(m_rewards.size(), RewardsInRow);
        for (size_t i = 0; i < RewardsInRow; ++i) {
            auto* cell = cells->Find<D_Canvas>("Reward_" + std::to_string(i + 1));
            cell->setVisible(i < count);
            if (i < count) showPrize(cell, m_rewards[i], this);
        }
        centerRewards(cells);
        m_rewards.erase(m_rewards.begin(), m_rewards.begin() + long(count));
    }
    fitRows();
}

// Makes the window as high as the rows in the list need.
void AutoOpenGiftPopFrame::fitRows() {
    const D_Canvas* row = m_list->GetTemplate();
    if (!row) return;
    const int missingRows = RowsInSight - std::clamp(m_list->Count(), 1, RowsInSight);
    const float saved = row->getContentSize().height * float(missingRows);
    const engine::Size full = layout()->GetRoot()->getContentSize();
    D_Control* window = get("PopFrame");
    window->setContentSize({full.width, full.height - saved});
    window->setPositionY(saved / 2);
    m_upper.lower(saved / uiScaled(1));
}

void AutoOpenGiftPopFrame::_updateTimer(float seconds) {
    if (!IsShow() || !playerItemGifts->autoOpening) return stop();
    m_wait -= seconds;
    if (m_wait >= 0 || playerItemGifts->IsGiftAwaited()) return;
    const auto count = uint16_t(std::min<int>(m_left, ItemGifts::MostAtOnce));
    if (count && playerItemGifts->IsBatchOpenGift(m_gift) && playerItemGifts->AutoOpenGift(m_gift, count))
        m_wait = BatchSeconds;
    else
        stop();
}

void AutoOpenGiftPopFrame::stop() {
    playerItemGifts->autoOpening = false;
    Scheduler::unschedule(bind(this, &AutoOpenGiftPopFrame::_updateTimer));
    if (IsShow()) addRows(MostRows);
    updateInfo();
}

void AutoOpenGiftPopFrame::updateInfo() {
    if (!IsShow()) return;
    setText("PopFrame.TitleLabel", formatText(GetTextInfo(TextTitle), int(playerItemGifts->openedAtOnce)));
    setText("PopFrame.StopBtn.Label", playerItemGifts->autoOpening ? TextStop : Texts::GotIt);
    setText("PopFrame.TipLabel", formatText(GetTextInfo(TextLeft), m_left));
}

void AutoOpenGiftPopFrame::_stopClick() {
    if (!playerItemGifts->autoOpening) return Close();
    // The rewards of the last request are still on their way, so the button waits for them.
    if (playerItemGifts->IsGiftAwaited()) {
        enable("PopFrame.StopBtn", false);
        Scheduler::schedule(bind(this, &AutoOpenGiftPopFrame::_mayStopAgain), ButtonSeconds);
    }
    stop();
}

void AutoOpenGiftPopFrame::_mayStopAgain(float) {
    Scheduler::unschedule(bind(this, &AutoOpenGiftPopFrame::_mayStopAgain));
    enable("PopFrame.StopBtn");
}

void AutoOpenGiftPopFrame::Close(bool animated) {
    if (IsShow()) stop();
    m_rewards.clear();
    BaseFrame::Close(animated);
}
