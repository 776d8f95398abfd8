// Chooses the hero whom the player gives away: one whom the festival takes, and who isn't needed elsewhere.
#pragma once

#include "Classes/Net/NetCenter/FestivalsMessages.h"
#include "Classes/UI/Base/BaseFrame.h"

class D_Canvas;
class D_ListBox;
class Hero;

// Shows the chosen hero, or without one the kind of hero that is wanted.
void showFestivalHero(D_Canvas* card, const Hero* hero, const FestivalHeroInfo& wanted);

class FestivalHeroSelectFrame : public BaseFrame {
public:
    FestivalHeroSelectFrame();
    static FestivalHeroSelectFrame* Instance() { return single<FestivalHeroSelectFrame>(); }

    // `chosen`: id of the hero whom the player has chosen before; 0: none.
    void Show(const FestivalHeroInfo& wanted, uint32_t chosen);
    // Whether the player has a wanted hero whom he could give away.
    static bool hasFestivalHero(const FestivalHeroInfo& wanted);

protected:
    void _initUI() override;
    void _setText() override;

private:
    using BaseFrame::Show;
    void _setHeroId(uint32_t hero);

    D_ListBox* m_list = nullptr;
    uint32_t m_hero = 0;  // id of the chosen hero; 0: none
};
