// The help about the world boss: the rules and rewards of an activity, or a short introduction.
#pragma once

#include "Classes/Logic/WorldBoss/WorldBossMgr.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/PagedText.h"
#include "Classes/UI/Base/TabStrip.h"

class WorldBossHelpFrame : public FormBase {
public:
    WorldBossHelpFrame() : FormBase("WorldBossHelp.xml") {}
    static WorldBossHelpFrame* Instance() { return single<WorldBossHelpFrame>(); }

    // Opens the help about an activity (`WB_ActivityType`). `caller` is shown again afterwards.
    void Show(FormBase* caller, int activity);
    void ShowIntro();  // opens the introduction

protected:
    void _initUI() override;
    void _setText() override;
    void _closeClickEvt(D_Control*) override { closeToCaller(!m_caller); }

private:
    using FormBase::Show;
    enum Page { Rules = 0, Rewards = 1, Intro = 2 };  // the first two have tabs
    void open(Page page);
    void listRewards();

    int m_activity = 0;
    int m_listed = -1;  // the activity whose rewards are listed; -1: none
    TabStrip m_tabs;
    PagedText m_rules, m_reward, m_intro;
};
