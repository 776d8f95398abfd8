// The window of a tower's crew: up to three heroes, and the levels that the tower has got from them.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Heroes/HeroPicker.h"
#include "Classes/UI/Heroes/TowerBalls.h"

class Building;

class HeroTowerFrame : public FormBase, public Refreshable {
public:
    HeroTowerFrame() : FormBase("heroTower.xml") {}
    static HeroTowerFrame* Instance() { return single<HeroTowerFrame>(); }

    void Show(const Building* tower);  // null: does nothing
    void ShowFor(const ScreenTarget& target) override;
    void Refresh() override;
    void Refresh(const Building* tower);  // updates the window if it shows this tower

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    using FormBase::Show;
    const Building* tower() const;        // null if it was removed
    std::vector<uint8_t> crew() const;    // ids of the heroes
    void _initHeroBindData();             // shows the crew
    void addToCrew(uint32_t hero);        // does nothing if the crew is complete
    void removeFromCrew(uint32_t hero);   // does nothing for 0
    void showHeroOfQuality(int quality);  // scrolls to a hero of this quality

    int32_t m_tower = 0;  // id of the building
    HeroList m_heroes;    // heroes without a post
    TowerBalls m_balls;
};
