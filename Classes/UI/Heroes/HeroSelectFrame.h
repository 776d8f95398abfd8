// Asks which hero shall learn from a book: lists the player's heroes, and how many books he has.
#pragma once

#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Heroes/HeroHandleFrame.h"

class HeroSelectFrame : public FormBase {
public:
    HeroSelectFrame() : FormBase("HeroSelect.xml") {}
    static HeroSelectFrame* Instance() { return single<HeroSelectFrame>(); }

    // The window with lessons leads back here.
    void goShow(E_HeroHandle mode);
    void ShowFrame() override;  // called when the player returns from the lessons
    void ShowFor(const ScreenTarget& target) override;
    void RefreshBookNum();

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
    Effects m_stars;
};
