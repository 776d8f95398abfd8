// The Drill School, in which one kind of soldier at a time reaches its next level.
#pragma once

#include <map>

#include "Classes/UI/Barracks/SoldierPage.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

class TrainingFrame : public FormBase, public Refreshable {
public:
    TrainingFrame() : FormBase("Training.xml") {}
    static TrainingFrame* Instance() { return single<TrainingFrame>(); }

    void Show() override;
    void Refresh() override;
    void Update(float seconds);         // called once a second: updates the times of the lesson
    void ShowSoldierInfo(int soldier);  // opens the page of a kind, if the school is shown

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    void showMain();  // shows all kinds
    void showCard(int soldier, D_Canvas* card);
    void _reflashSoldierInfo();  // shows the page of the kind `m_soldier`
    void _btnUpgradeSoldierClick();
    void _speedUpgrade();  // offers to finish the lesson for sparks

    std::map<int, D_Canvas*> m_cards;  // by kind of soldier
    SoldierPage m_soldierPage;
    int m_soldier = -1;  // the kind whose page is open; -1: none
    Effects m_unlocked;  // over the kinds that have just been unlocked
};
