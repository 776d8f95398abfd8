// The window of the nights on which the guild's hill is attacked: how many the guild has won, the rewards,
// and the video of the best one.
#pragma once

#include "Classes/Net/NetCenter/RanksMessages.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

class CD_GuildDefendFrame : public FormBase, public Refreshable {
public:
    CD_GuildDefendFrame() : FormBase("cd_guilddefend.xml") {}
    static CD_GuildDefendFrame* Instance() { return single<CD_GuildDefendFrame>(); }

    void Show() override;
    // Also stops loading the video: the player may have closed its loading screen.
    void ShowFrame() override;
    void Refresh() override;
    void AppendItem(const MSG_RESP_RANKINFO& page);  // fills the ranking of guilds
    void ReplayBack(bool plays);                     // `plays`: the video begins; false: it can't be shown

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    void showNights();
    void showReporter();   // the video
    void showDaily();      // the reward that can be collected once a day
    void showFirstPass();  // the reward for the first victory of a night, or the button that begins one
    void showChallenge();  // the button that begins a night, and a hint beside it
    void takeDaily();
    void takeFirstPass();
    void challenge();
    void replay();

    bool m_warned = false;  // whether the player was warned of an empty porch
};
