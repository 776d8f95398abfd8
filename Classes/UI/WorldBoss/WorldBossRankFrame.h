// The rankings of the world boss: one for each activity, with each player's rewards.
#pragma once

#include <map>
#include <string>

#include "Classes/Logic/WorldBoss/WorldBossMgr.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Pager.h"
#include "Classes/UI/Base/TabStrip.h"

class WorldBossRankFrame : public FormBase {
public:
    WorldBossRankFrame() : FormBase("WorldBossRank.xml") {}
    static WorldBossRankFrame* Instance() { return single<WorldBossRankFrame>(); }

    // `activity`: a `WB_ActivityType`. `caller` is shown again afterwards.
    void Show(FormBase* caller, int activity);
    void AppendItem(const MSG_RESP_WORLDBOSS_RANKINFO& page);  // called when a page has arrived

protected:
    void _initUI() override;
    void _setText() override;
    void _closeClickEvt(D_Control*) override { closeToCaller(!m_caller); }

private:
    using FormBase::Show;
    struct Row {
        int rank;
        std::string name;
        int64_t value;
        int64_t rewardRank;  // decides about the rewards, except for donations, where `value` decides
        int kills;           // how often the boss died in the player's best battle
        bool isOwn;
    };
    void choose(int activity);
    void showPage();  // shows the page; until it has arrived, shows that it is being loaded
    void showOwn(const MSG_RESP_WORLDBOSS_RANKINFO& page);
    void fill(D_Canvas* canvas, const Row& row);

    int m_activity = 0;                                  // a `WB_ActivityType`, also the index of its tab
    std::map<int, MSG_RESP_WORLDBOSS_RANKINFO> m_pages;  // the page that arrived last, by activity
    TabStrip m_tabs;
    Pager m_pager;
};
