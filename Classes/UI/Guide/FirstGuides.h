// Guides of the first hour: build the Calling Bell and summon a hero, train soldiers, and enter the first
// dungeon.
#pragma once

#include "Classes/UI/Guide/IGuideFrame.h"

class GuideFrameHeroAltar : public IGuideFrame {
public:
    GuideFrameHeroAltar();
    static GuideFrameHeroAltar* Instance() { return single<GuideFrameHeroAltar>(); }
    void CheckStep() override;
    // Points at the list of the recruit screen again, after that screen has rebuilt it.
    void RefreshHeroRecruitMenu();

protected:
    GuideBegin begins() override;
    bool isLearned() override;

private:
    GuideTurn skipDoneSteps() const;
};

class GuideFrameBarracks : public IGuideFrame {
public:
    GuideFrameBarracks();
    static GuideFrameBarracks* Instance() { return single<GuideFrameBarracks>(); }
    void CheckStep() override;

protected:
    GuideBegin begins() override;
    void tidyUp() override;
};

class GuideFrameDungenSub : public IGuideFrame {
public:
    GuideFrameDungenSub();
    static GuideFrameDungenSub* Instance() { return single<GuideFrameDungenSub>(); }

protected:
    GuideBegin begins() override;
};
