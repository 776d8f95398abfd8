// Guides of the first hour.
#pragma once

#include "Classes/UI/Guide/IGuideFrame.h"

// Builds the Calling Bell, and shows how it summons a hero.
class GuideFrameHeroAltar : public IGuideFrame {
public:
    GuideFrameHeroAltar();
    static GuideFrameHeroAltar* Instance() { return single<GuideFrameHeroAltar>(); }
    void CheckStep() override;
    // Points at a card of the recruit screen again, after that screen has rebuilt its list.
    void RefreshHeroRecruitMenu();

protected:
    GuideBegin begins() override;
    bool isLearned() override;
};

// Trains soldiers in the Drill Yard, and finishes them for sparks.
class GuideFrameBarracks : public IGuideFrame {
public:
    GuideFrameBarracks();
    static GuideFrameBarracks* Instance() { return single<GuideFrameBarracks>(); }
    void CheckStep() override;

protected:
    GuideBegin begins() override;
    void tidyUp() override;
};

// Leads to the first stage of the Fog Road, and attacks it.
class GuideFrameDungenSub : public IGuideFrame {
public:
    GuideFrameDungenSub();
    static GuideFrameDungenSub* Instance() { return single<GuideFrameDungenSub>(); }

protected:
    GuideBegin begins() override;
};
