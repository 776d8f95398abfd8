// The window of a floor's boss: his reward, and the player's three groups of heroes, one of which attacks
// him. On a second page the player chooses the heroes of a group.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/PagedText.h"
#include "Classes/UI/Heroes/HeroPicker.h"

class UNC_BossFrame : public FormBase {
public:
    UNC_BossFrame() : FormBase("UNC_Boss.xml") {}
    static UNC_BossFrame* Instance() { return single<UNC_BossFrame>(); }

    // `target.id` is the cell. Does nothing if no boss is there.
    void ShowFor(const ScreenTarget& target) override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    enum class Page : uint8_t { Boss, Heroes };
    void openPage(Page page);
    void showBoss();
    void attack();
    void showHeroes();
    void showTeam();              // shows how many heroes the group has, and its guardian
    void showTabs();              // highlights the chosen group
    void chooseGroup(int group);  // `group` counts from 0; saves the group chosen before
    void saveGroup();             // saves the chosen group if the player has changed it

    int m_cell = 0;
    Page m_page = Page::Boss;
    PagedText m_text;
    HeroPicker m_picker;  // for the heroes of the chosen group
};
