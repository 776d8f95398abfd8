// Shows the reward of an activity against the world boss, and lets the player take it.
#pragma once

#include "Classes/Logic/WorldBoss/WorldBossMgr.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

class WorldBossRewardAlertFrame : public FormBase, public Refreshable {
public:
    WorldBossRewardAlertFrame() : FormBase("WorldBossRewardAlert.xml") {}
    static WorldBossRewardAlertFrame* Instance() { return single<WorldBossRewardAlertFrame>(); }

    // `activity`: a `WB_ActivityType`. `caller` is shown again afterwards.
    void Show(FormBase* caller, int activity);
    void Refresh() override;

protected:
    void _initUI() override;
    void _setText() override;
    void _closeClickEvt(D_Control*) override { closeToCaller(); }

private:
    using FormBase::Show;
    void take();

    int m_activity = 0;
    std::vector<ItemInfo> m_items;  // the items that need space in the bag
};
