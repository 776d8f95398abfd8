// Who has raided the town while the player was away. It waits until he is at home, and he reads it once.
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
    // What has become of the town: the reports come a moment later. He hasn't read them yet.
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
