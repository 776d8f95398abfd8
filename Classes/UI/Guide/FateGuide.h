// To the old map, into a valley, and to the first fate that can be woken.
#pragma once

#include "Classes/UI/Guide/IGuideFrame.h"

class GuideFrameHeroFate : public IGuideFrame {
public:
    GuideFrameHeroFate();
    static GuideFrameHeroFate* Instance() { return single<GuideFrameHeroFate>(); }
    void CheckStep() override;

protected:
    GuideBegin begins() override;
    void start() override;

private:
    // Of the fate that it is about; 0 while that sleeps.
    int level() const;

    int m_first = 0;  // the step to begin with: some of the screens may be open already
    uint8_t m_valley = 0;
    uint16_t m_fate = 0;  // by family
};
