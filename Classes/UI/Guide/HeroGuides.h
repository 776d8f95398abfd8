// Inside the heroes' screen: what there is to know about a hero and how he learns from another, and his next
// star.
#pragma once

#include "Classes/UI/Guide/IGuideFrame.h"

class GuideFrameHeroDevour : public IGuideFrame {
public:
    GuideFrameHeroDevour();
    static GuideFrameHeroDevour* Instance() { return single<GuideFrameHeroDevour>(); }
    void CheckStep() override;

protected:
    GuideBegin begins() override;
};

class GuideFrameHeroPromotion : public IGuideFrame {
public:
    GuideFrameHeroPromotion();
    static GuideFrameHeroPromotion* Instance() { return single<GuideFrameHeroPromotion>(); }

protected:
    GuideBegin begins() override;
};
