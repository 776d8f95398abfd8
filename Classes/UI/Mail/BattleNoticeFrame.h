// Lists the players who have raided the town while the player was away. It opens once he is at home, and is
// shown until he closes it.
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
    // Adds each battle's result and the losses, which arrive a moment later with the reports. The reports
    // still count as unread.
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
