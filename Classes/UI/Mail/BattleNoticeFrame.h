// Lists the players who have raided the player's town lately. It opens when the player is in his town.
#pragma once

#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FittingWindow.h"
#include "Classes/UI/Base/FormBase.h"

class D_ListBox;

class BattleNoticeFrame : public FormBase {
public:
    BattleNoticeFrame() : FormBase("BattleNotice.xml") {}
    static BattleNoticeFrame* Instance() { return single<BattleNoticeFrame>(); }

    void Show() override;
    void Close(bool animated = false) override;
    // Adds the result and the losses of each battle whose report has arrived. The reports are requested when
    // the window opens, and arrive a moment later.
    void showReports();

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    void okClick();

    D_ListBox* m_attacks = nullptr;
    Effects m_effects;
    FittingWindow m_window;
};
