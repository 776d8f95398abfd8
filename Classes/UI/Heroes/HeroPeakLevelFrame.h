// The window of peak levels, which follow the last star. Each peak has six steps, which need resources and,
// except for the first, experience from books.
#pragma once

#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Heroes/HeroPicker.h"

class Hero;
struct TopLevelInfo;

enum E_HeroPeakLevelFrameTab { PeakRing = 1, PeakTotals = 2 };

class HeroPeakLevelFrame : public FormBase, public Refreshable {
public:
    HeroPeakLevelFrame() : FormBase("HeroPeakLevel.xml") {}
    static HeroPeakLevelFrame* Instance() { return single<HeroPeakLevelFrame>(); }

    // Opens with the first hero who can have peak levels; does nothing if there is none.
    void ShowNoHero();
    void ShowType(E_HeroPeakLevelFrameTab tab, uint32_t hero);
    void ShowFor(const ScreenTarget& target) override;
    // Called when the server has answered, or a hero has read a book.
    void RefreshAll();

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    using FormBase::Show;
    const Hero* hero() const;
    const TopLevelInfo* next() const;  // the next step; null: all are reached
    bool isFed() const;                // whether the hero has read enough for the next step
    void _initHeroListInfo();
    void Refresh() override;
    void _initTopLevelInfo();
    void showRing();
    void _SetAttrTitle();
    void _refreshHeroCanvas();
    void upgrade();

    uint32_t m_hero = 0;
    TabStrip m_tabs;
    HeroList m_heroes;
    Effects m_effects;
    RequestLock m_lock{[this] { Refresh(); }, RequestLock::Pays};
};
