// How the world boss is fought: the rules of an activity, what each place brings, or the whole thing in
// short.
#pragma once

#include "Classes/Logic/WorldBoss/WorldBossMgr.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/PagedText.h"
#include "Classes/UI/Base/TabStrip.h"

class WorldBossHelpFrame : public FormBase {
public:
    WorldBossHelpFrame() : FormBase("WorldBossHelp.xml") {}
    static WorldBossHelpFrame* Instance() { return single<WorldBossHelpFrame>(); }

    // The caller comes back afterwards.
    void Show(FormBase* caller, int activity);
    void ShowIntro();

protected:
    void _initUI() override;
    void _setText() override;
    void _closeClickEvt(D_Control*) override { closeToCaller(!m_caller); }

private:
    using FormBase::Show;
    enum Page { Rules = 0, Rewards = 1, Intro = 2 };
    void open(Page page);
    void listRewards();

    int m_activity = 0;
    int m_listed = -1;  // whose rewards stand there already
    TabStrip m_tabs;
    PagedText m_rules, m_reward, m_intro;
};
