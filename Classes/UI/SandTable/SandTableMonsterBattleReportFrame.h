// The report of a battle on the Sand Table. If the player hasn't beaten the guards of a field, he can still do
// so for sparks.
#pragma once

#include "Classes/Net/NetCenter/SandTableMessages.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Battle/BattleFinale.h"

class SandTableMonsterBattleReportFrame : public FormBase {
public:
    SandTableMonsterBattleReportFrame() : FormBase("SandTableMonsterBattleReport.xml") {}
    static SandTableMonsterBattleReportFrame* Instance() {
        return single<SandTableMonsterBattleReportFrame>();
    }

    void Show(const MSG_RESP_SAND_TABLE_BATTLE_RESULT& result);
    void ShowFrame() override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;
    void _closeClickEvt(D_Control*) override { leave(); }

private:
    using FormBase::Show;  // private, since it would open an empty report
    bool won() const { return m_result.won == 1; }
    void showBossResult();
    void showPrize();
    int price() const;  // the price in sparks for beating the guards after a defeat
    void showPrice();
    void payForVictory();
    void leave();

    MSG_RESP_SAND_TABLE_BATTLE_RESULT m_result{};
    Effects m_shine;
    BattleFinale::Ending m_ending;
};
