#include "Classes/UI/WorldBoss/WorldBossRewardAlertFrame.h"

#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/RewardCell.h"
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
    m_items.clear();
    std::vector<Goods> rewards;
    for (const auto& [id, count] : WorldBossMgr::GetReward(m_activity, boss->rewardValue(m_activity))) {
        rewards.push_back({RewardItem, uint16_t(id), count});
        m_items.push_back({uint16_t(id), uint16_t(std::min(count, 0xffff))});
    }
    showRewards(get<D_Canvas>("RewardCanvs"), rewards, this);
}

void WorldBossRewardAlertFrame::take() {
    if (!m_items.empty() && CItemMgr::Instance()->CheckBunchItemsIsFull(m_items, this)) return;
    const bool some = !m_items.empty();
    closeToCaller();
    if (some) WorldBossMgr::Instance()->MyRequestWorldGainReward(m_activity);
}
