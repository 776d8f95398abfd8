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

    // Does nothing if the player has had no hero of the family yet.
    void Show(uint16_t mark);
    void DoReqUpgrade(bool credits) { m_panel.DoReqUpgrade(credits); }
    bool isReady() const { return m_panel.isReady(); }
    void RespHeroFateUpgrade(const MSG_RESP_HEROFATE_UPGRADE& answer);
    void ReflashItem();
    void Refresh() override { ReflashItem(); }

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    using FormBase::Show;
    std::vector<uint16_t> family() const;  // families of the same valley of which the player has had a hero
    void turn(int step);
    void _refreshHeroCanvas();

    uint16_t m_mark = 0;
    uint16_t m_shownHero = 0;
    FateUpgradePanel m_panel;
    Effects m_light;
};
