// The two squads for races: who may run against others, and who is left on the green against them. Where they
// stand there is chosen on the green itself.
#pragma once

#include <array>

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Heroes/HeroPicker.h"

class RacingSetting : public FormBase {
public:
    enum E_RacingSettingTab { Attack = 0, Defence = 1 };
    static constexpr size_t Most = 20;

    RacingSetting() : FormBase("RacingSetting.xml") {}
    static RacingSetting* Instance() { return single<RacingSetting>(); }

    // As they are saved: without who has gone, who never fights, and the second one of a family.
    static std::vector<const Hero*> squad(E_RacingSettingTab tab);

    void UpdateData();  // saves both
    void BackFrame();   // what was changed is given up
    // The roster has changed.
    void Reset();

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control* control) override;

private:
    static std::string page(int tab);
    void choose(int tab);
    void showCount(int tab);
    void leave();
    void askFirst();

    TabStrip m_tabs;
    std::array<HeroPicker, 2> m_squads;
    bool m_turns = false;  // after the question the other page follows
};
