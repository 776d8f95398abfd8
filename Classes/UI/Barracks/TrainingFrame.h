// The drill yard, where a kind of soldiers learns to be better.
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
    void Refresh() override;  // a kind has begun to learn, or knows it now
    void Update(float seconds);
    void ShowSoldierInfo(int soldier);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    void showMain();
    void showCard(int soldier, D_Canvas* card);
    void _reflashSoldierInfo();
    void _btnUpgradeSoldierClick();
    void _speedUpgrade();

    std::map<int, D_Canvas*> m_cards;
    SoldierPage m_page;
    int m_soldier = -1;  // who is looked at
    Effects m_news;
};
