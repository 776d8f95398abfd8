// A window with seven views about the Sand Table: a new level, the yield of a field, its upgrade, three
// notices, and rewards of the boss.
#pragma once

#include "Classes/Net/NetCenter/SandTableRecords.h"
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
        BossReward = 6,  // stays the last one: the views are counted by it
    };
    // Shows the new level, and up to three fields that it has uncovered. They appear on the map when the
    // window closes.
    void ShowSTLvlUp() { open(LevelRise); }
    // These two open the window for a field with ink, `ShowUpgradeInfo` only if the field has a next level.
    void ShowFieldInfo(int cell);
    void ShowUpgradeInfo(int cell);
    // Shows the notice about a surprise. `kinds`: flags of MSG_RESP_SANDTABLEADVANCEDEVENT_TRIGGER. If
    // several are set, one notice is shown.
    void ShowAdvancedEventTrigger(uint8_t kinds);
    void ShowBossReward(const MSG_RESP_SAND_TABLE_BATTLE_RESULT& result);

    // Updates the yield of a field, if its view is open.
    void Reflash(int cell);
    // Closes the notice about a pedlar or boss who has left: `ShopNotice` or `BossNotice`.
    void closeNotice(E_STAlertFrameTab notice);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _closeClickEvt(D_Control* control) override;
    void _doClose() override;

private:
    void open(E_STAlertFrameTab tab);
    const SandTableField* field() const;  // the field in `m_cell`
    // These functions fill the views.
    void showRise();
    void showField();
    void showInfo(const SandTableField& field);
    void showUpgrade(const SandTableField& field);
    void showNotice();
    void showReward();
    void accept();  // called when the button at the bottom was tapped
    void upgrade();

    E_STAlertFrameTab m_tab = FieldInfo;
    int m_cell = 0;                                // the field that `FieldInfo` and `FieldUpgrade` show
    MSG_RESP_SAND_TABLE_BATTLE_RESULT m_result{};  // what `BossReward` shows
    // The layout's positions for uncovered fields, and for rewards of the boss.
    static constexpr size_t Places = 3;
    LayoutPosition m_slots[Places], m_rewards[Places];
};
