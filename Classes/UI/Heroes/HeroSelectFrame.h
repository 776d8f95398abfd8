// Asks which hero shall learn from a book: lists the player's heroes, and how many books he has.
#pragma once

#include "Classes/Platform/base/ScreenTabs.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"

class D_ListBox;

class HeroSelectFrame : public FormBase {
public:
    HeroSelectFrame() : FormBase("HeroSelect.xml") {}
    static HeroSelectFrame* Instance() { return single<HeroSelectFrame>(); }

    // Opens the list for lessons of this kind. A tap on a hero opens his lesson, whose back button leads
    // here.
    void goShow(E_HeroHandle mode);
    void ShowFrame() override;                          // called when the player returns from a lesson
    void ShowFor(const ScreenTarget& target) override;  // `target.tab` is an `E_HeroHandle`
    void RefreshBookNum();                              // shows the books, and how many the player has

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    using FormBase::Show;
    void RefreshAllHero();

    E_HeroHandle m_mode = HandleExp;
    D_ListBox *m_heroes = nullptr, *m_books = nullptr;
    Effects m_stars;  // the glow of heroes who can have another star
};
