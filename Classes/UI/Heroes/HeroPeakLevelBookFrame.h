// The window in which a hero reads books for the next step of a peak (HeroPeakLevelFrame.h).
#pragma once

#include <cstdint>

#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Heroes/BookFeeder.h"

class Hero;

class HeroPeakLevelBookFrame : public FormBase {
public:
    HeroPeakLevelBookFrame() : FormBase("HeroPeakLevelBook.xml") {}
    static HeroPeakLevelBookFrame* Instance() { return single<HeroPeakLevelBookFrame>(); }

    // The back button leads to `caller`; if that is null, it only closes the window.
    void goShow(uint32_t hero, FormBase* caller);
    void ShowFor(const ScreenTarget& target) override;
    void RespUpgradeHeroExp();  // called when a hero has learned from books

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    using FormBase::Show;
    const Hero* hero() const;   // null if the player doesn't have him any more
    int64_t neededExp() const;  // experience that the next step needs; 0: there is none
    void ShowHeroInfo();
    void refreshExpAddNumLabel();  // shows the experience, now and after the chosen books
    void read();                   // gives the chosen books to the hero

    uint32_t m_hero = 0;
    BookFeeder m_books;
    Effects m_effect;
};
