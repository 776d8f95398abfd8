// The window of the two squads for races: heroes who may attack rivals, and heroes who may defend the
// player's place. Their positions are chosen on the map (`ArenaFrame`).
#pragma once

#include <array>

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Heroes/HeroPicker.h"

class RacingSetting : public FormBase {
public:
    enum E_RacingSettingTab { Attack = 0, Defence = 1 };
    static constexpr size_t Most = 20;  // heroes in a squad

    RacingSetting() : FormBase("RacingSetting.xml") {}
    static RacingSetting* Instance() { return single<RacingSetting>(); }

    // Returns the saved squad without heroes whom the player no longer has or who can't fight, and with only
    // one hero of each family.
    static std::vector<const Hero*> squad(E_RacingSettingTab tab);

    void UpdateData();  // saves both squads
    // Called after the question whether to save: discards what wasn't saved, then opens the other page or
    // closes the window.
    void BackFrame();
    // Called when skins have changed the look of the player's heroes.
    void Reset();

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control* control) override;

private:
    static std::string page(int tab);  // how the paths of the page's controls begin
    void choose(int tab);              // opens the other page
    void showCount(int tab);           // shows how many heroes the squad has
    void askFirst();                   // asks whether to save
    void leave();                      // returns to the window of races

    TabStrip m_tabs;
    std::array<HeroPicker, 2> m_squads;
    bool m_opensOtherTab = false;  // the other page opens after the question whether to save
};
