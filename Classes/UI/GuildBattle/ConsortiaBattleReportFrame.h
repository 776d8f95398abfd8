// The result of an attack on another guild: stars, points and losses.
#pragma once

#include "Classes/Net/NetCenter/GuildBattleMessages.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Effects.h"

class D_ListBox;

class ConsortiaBattleReportFrame : public BaseFrame {
public:
    ConsortiaBattleReportFrame() : BaseFrame("ConsortiaBattleReport.xml") {}
    static ConsortiaBattleReportFrame* Instance() { return single<ConsortiaBattleReportFrame>(); }

    void ShowConsortiaBattleResult(const MSG_RESP_CONSORTIA_BATTLE_RESULT& message);
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    using BaseFrame::Show;
    void leave();  // returns to the town

    MSG_RESP_CONSORTIA_BATTLE_RESULT m_result{};
    D_ListBox* m_lost = nullptr;  // the player's losses
    Effects m_shine;
};
