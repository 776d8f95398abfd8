// The window for the fate of one family: its hero, and the panel for upgrades.
#pragma once

#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/HeroFate/FateUpgradePanel.h"

class HeroFateUpgradeFrame : public FormBase, public Refreshable {
public:
    HeroFateUpgradeFrame() : FormBase("HeroFateUpgrade.xml") {}
    static HeroFateUpgradeFrame* Instance() { return single<HeroFateUpgradeFrame>(); }

    // `mark` is the family's number. Does nothing if the player has had no hero of the family yet.
    void Show(uint16_t mark);
    void DoReqUpgrade(bool withSparks) { m_panel.DoReqUpgrade(withSparks); }
    bool isReady() const { return m_panel.isReady(); }  // whether the next level can be bought
    void RespHeroFateUpgrade(const MSG_RESP_HEROFATE_UPGRADE& answer);
    void ReflashItem();  // called when the player's items have changed
    void Refresh() override { ReflashItem(); }

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    using FormBase::Show;
    // The families of the same valley of which the player has had a hero, `m_mark` among them.
    std::vector<uint16_t> familiesOfValley() const;
    void turn(int step);        // shows the next (1) or previous (-1) of these families
    void _refreshHeroCanvas();  // shows the hero who represents the family

    uint16_t m_mark = 0;       // the family
    uint16_t m_shownHero = 0;  // the kind of hero whose figure is shown; 0: none yet
    FateUpgradePanel m_panel;
    Effects m_light;  // light behind the figure
};
