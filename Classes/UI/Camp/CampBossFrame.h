// The boss below the Folk Moot: which race and heroes are strong against him, the player's group for him,
// and how long he can still be fought. Between two seasons the page shows the best three players.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/PagedText.h"
#include "Classes/UI/Base/Refreshable.h"

class CampBossFrame : public FormBase, public Refreshable {
public:
    enum E_CampBossFrameTab { Info = 0, Podium = 1 };

    CampBossFrame() : FormBase("CampBoss.xml") {}
    static CampBossFrame* Instance() { return single<CampBossFrame>(); }

    void Refresh() override;
    void Update(float) { showTime(); }  // called once a second
    void ChangeTab(E_CampBossFrameTab tab);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    void showTime();  // shows how long the season's present state lasts

    // --- While the boss can be fought
    void showInfo();
    void showHeroes();  // shows the families of heroes who are stronger against the boss
    void showButtons();
    void showBossInfo();  // opens or closes the boss's story
    void openTeam();
    void challenge();  // attacks the boss, or offers another attempt for sparks
    void openBuff();   // lets the player buy a guardian's pep talk, or return it

    void showPodium();  // shows the best three players between two seasons

    E_CampBossFrameTab m_tab = Info;
    InnerPop m_about;   // a pop-up with the boss's story
    PagedText m_story;  // the text in it
};
