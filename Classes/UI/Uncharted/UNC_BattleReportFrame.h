// The report of a battle in the uncharted lands, with its rewards. If the player hasn't beaten the monsters, he
// can still do so for sparks, a few times on each floor.
#pragma once

#include "Classes/Net/NetCenter/UnchartedMessages.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"

class UNC_BattleReportFrame : public FormBase {
public:
    UNC_BattleReportFrame() : FormBase("UNC_BattleReport.xml") {}
    static UNC_BattleReportFrame* Instance() { return single<UNC_BattleReportFrame>(); }

    void Show(const MSG_RESP_UNCHARTED_BATTLE_RESULT& result);
    void ShowFrame() override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;
    void _closeClickEvt(D_Control*) override { leave(); }

private:
    using FormBase::Show;  // it would open an empty report
    bool won() const { return m_result.won == 1; }
    bool foughtBoss() const { return m_result.kind == m_result.Boss; }
    void shine();
    void showPrize();
    void showOffer();  // shows what a victory costs in sparks, and how often the player can still buy one
    void payForVictory();
    void leave();

    MSG_RESP_UNCHARTED_BATTLE_RESULT m_result{};
    Effects m_shine;
};
