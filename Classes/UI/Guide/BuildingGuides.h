// A larger lamp and a porch for the first hero; a tower that becomes another; and a name for the player.
#pragma once

#include "Classes/UI/Guide/IGuideFrame.h"

class GuideFrameHeroSite : public IGuideFrame {
public:
    GuideFrameHeroSite();
    static GuideFrameHeroSite* Instance() { return single<GuideFrameHeroSite>(); }
    void CheckStep() override;

protected:
    GuideBegin begins() override;
    bool isLearned() override;
};

class GuideFrameTowerEvolution : public IGuideFrame {
public:
    GuideFrameTowerEvolution();
    static GuideFrameTowerEvolution* Instance() { return single<GuideFrameTowerEvolution>(); }
    void SetBuilding(Building* tower) override;

protected:
    GuideBegin begins() override;

private:
    Building* tower() const;
    int32_t m_tower = 0;  // by object id: it may be gone when its turn comes
};

class GuideFrameName : public IGuideFrame {
public:
    GuideFrameName();
    static GuideFrameName* Instance() { return single<GuideFrameName>(); }

protected:
    GuideBegin begins() override;
};
