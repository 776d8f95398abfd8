// The window of the nights on which the guild's hill is attacked: how many the guild has won, the rewards,
// and the video of the best one.
#pragma once

#include "Classes/Net/NetCenter/RanksMessages.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

struct ConsortiaDefend;

class CD_GuildDefendFrame : public FormBase, public Refreshable {
public:
    CD_GuildDefendFrame() : FormBase("cd_guilddefend.xml") {}
    static CD_GuildDefendFrame* Instance() { return single<CD_GuildDefendFrame>(); }

    void Show() override;
    // Also stops loading the video: the player may have closed its loading screen.
    void ShowFrame() override;
    void Refresh() override;
    void AppendItem(const MSG_RESP_RANKINFO& page);
    void ReplayBack(bool plays);  // `plays`: the video begins; false: it can't be shown

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    void showNights();
    void showReporter();
    void showDaily();
    void showFirstPass();
    void takeDaily();
    void takeFirstPass();
    void challenge();
    void replay();

    bool m_warned = false;  // whether the player was warned of an empty porch
};
