// For tests of the heroes' screens, with the sample account and its server.
#pragma once

#include "Classes/UI/Base/Places.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/Heroes/HeroFrame_Recruit.h"
#include "Classes/Widgets/D_ListBox.h"
#include "tests/support/GameTest.h"

struct HeroScreenTest : GameTest {
    // Ids of the player's heroes. Straw and Gilded Fellow never fight.
    static constexpr uint32_t MartasId = 1, FennsId = 2, BurlsId = 3, TamsId = 6, StrawsId = 7, GildedsId = 8,
                              MayorsId = 9, SixpencesId = 10;

    HeroScreenTest() {
        enterMainCity();
        // Removes the two heroes with the highest levels, whom HeroCareerTest.cpp uses.
        for (uint32_t veteran : {MayorsId, SixpencesId}) player->RemoveHeroByID(int(veteran));
    }
    ~HeroScreenTest() override {
        heroes->Close();
        bell->Close();
    }

    void tapOn(D_Control* control) {
        frames(10);  // until windows that open have stopped moving
        tap(middleOf(control));
    }

    HeroFrame* heroes = HeroFrame::Instance();
    HeroFrame_Recruit* bell = HeroFrame_Recruit::Instance();
};
