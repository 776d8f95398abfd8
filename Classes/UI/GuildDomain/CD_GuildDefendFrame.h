// The nights on which the guild's hill is attacked: how far the guild has come, what that brings, and the
// video of its best one.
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
    // Also from the curtain, by a player who doesn't want to wait for the video.
    void ShowFrame() override;
    void Refresh() override;
    void AppendItem(const MSG_RESP_RANKINFO& page);
    void ReplayBack(bool plays);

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

    bool m_warned = false;  // of an empty porch
};
