/*
 * Shows the reward that is ready for an activity and requests it when the player confirms.
 * `Refresh` closes the window unless the status is `RewardReady`, and collects the items with
 * which `take` checks the bag.
 */
#include "Classes/UI/WorldBoss/WorldBossRewardAlertFrame.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/WorldBoss/WorldBossActivityFrame.h"
#include "Classes/Widgets/D_Canvas.h"

void WorldBossRewardAlertFrame::Show(FormBase* caller, int activity) {
    m_activity = activity;
    Show();
    m_caller = caller;
    Refresh();
}

void WorldBossRewardAlertFrame::_initUI() {
    FormBase::_initUI();
    onClick("SubMitCanvas", [this] { take(); });
}

void WorldBossRewardAlertFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::Reward));
    setText("NameLabel", Texts::NowYours);
    setText("SubMitCanvas.Label", Texts::Ok);
}

void WorldBossRewardAlertFrame::Refresh() {
    if (!IsShow()) return;
    WorldBossMgr* boss = WorldBossMgr::Instance();
    if (boss->GetRewardStatus(m_activity) != WorldBossMgr::RewardReady) return Close(true);
    const auto rewards = WorldBossMgr::GetReward(m_activity, boss->rewardValue(m_activity));
    showWorldBossRewards(get<D_Canvas>("RewardCanvs"), rewards, this);
    m_items.clear();
    // Limits the count to what 16 bits hold: 70000 becomes 65535 instead of wrapping to 4464. The
    // request names only the activity, so this affects just the check of the bag.
    for (const auto& [id, count] : rewards)
        m_items.push_back({.id = uint16_t(id), .count = uint16_t(std::min(count, 0xffff))});
}

void WorldBossRewardAlertFrame::take() {
    if (m_items.empty()) return closeToCaller();
    // With a full bag the window stays open and nothing is requested.
    if (CItemMgr::Instance()->CheckBunchItemsIsFull(m_items, this)) return;
    closeToCaller();
    WorldBossMgr::Instance()->MyRequestWorldGainReward(m_activity);
}
