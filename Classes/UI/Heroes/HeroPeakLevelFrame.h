// The window of peak levels, which follow the last star. Six steps lead to each peak. They need resources
// and, except for the first step, experience from books.
#pragma once

#include <cstdint>

#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Heroes/HeroPicker.h"

class Hero;
struct TopLevelInfo;

// The ring with the steps of the current peak, or the sums of all that the hero's peaks add.
enum E_HeroPeakLevelFrameTab { PeakRing = 1, PeakTotals = 2 };

class HeroPeakLevelFrame : public FormBase, public Refreshable {
public:
    HeroPeakLevelFrame() : FormBase("HeroPeakLevel.xml") {}
    static HeroPeakLevelFrame* Instance() { return single<HeroPeakLevelFrame>(); }

    // Opens with the first hero who can have peak levels; does nothing if there is none.
    void ShowNoHero();
    // If `hero` can't have peak levels, the first one who can is shown.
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
    const Hero* hero() const;          // null: no hero can have peak levels
    const TopLevelInfo* next() const;  // the next step; null: all are reached
    bool hasReadEnough() const;        // whether the hero has the experience for the next step
    void _initHeroListInfo();          // lists the heroes; chooses the first if `m_hero` isn't among them
    void Refresh() override;
    void _initTopLevelInfo();  // shows the steps of the peak, and what the next one costs
    void showRing();           // fills the ring as far as the hero has come
    void _SetAttrTitle();      // shows what the peaks add, and what the next step adds to that
    void _refreshHeroCanvas();
    void upgrade();

    uint32_t m_hero = 0;
    TabStrip m_tabs;
    HeroList m_heroes;
    Effects m_effects;
    RequestLock m_lock{[this] { Refresh(); }, RequestLock::Pays};
};
