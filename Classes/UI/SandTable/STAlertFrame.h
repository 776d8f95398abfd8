// What is new at the sand table, and what a field gives: one window with seven views.
#pragma once

#include "Classes/Net/NetCenter/SandTableMessages.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/PlaceBehind.h"

class SandTableField;

class STAlertFrame : public FormBase {
public:
    STAlertFrame() : FormBase("SandTableAlert.xml") {}
    static STAlertFrame* Instance() { return single<STAlertFrame>(); }

    enum E_STAlertFrameTab {
        LevelRise = 0,
        FieldInfo = 1,
        FieldUpgrade = 2,
        ShopNotice = 3,
        ChestNotice = 4,
        BossNotice = 5,
        BossReward = 6,
    };
    // What the level has uncovered; the fields appear when the window closes.
    void ShowSTLvlUp() { open(LevelRise); }
    // Nothing happens for fields that give no ink, or can't grow.
    void ShowFieldInfo(int cell);
    void ShowUpgradeInfo(int cell);
    // Flags of MSG_RESP_SANDTABLEADVANCEDEVENT_TRIGGER.
    void ShowAdvancedEventTrigger(uint8_t kinds);
    void ShowBossReward(const MSG_RESP_SAND_TABLE_BATTLE_RESULT& result);

    // The field has made more.
    void Reflash(int cell);
    // Its guest has left.
    void closeNotice(int notice);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _closeClickEvt(D_Control* control) override;
    void _doClose() override;

private:
    void open(E_STAlertFrameTab tab);
    const SandTableField* field() const;
    void showRise();
    void showField();
    void showInfo(const SandTableField& field);
    void showUpgrade(const SandTableField& field);
    void showNotice();
    void showReward();
    void accept();
    void upgrade();

    E_STAlertFrameTab m_tab = FieldInfo;
    int m_cell = 0;
    MSG_RESP_SAND_TABLE_BATTLE_RESULT m_result{};
    LayoutPosition m_slots[3], m_rewards[3];  // where the layout has them
};
