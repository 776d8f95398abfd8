// What happens in the town one day: a new rank, and a pedlar who would like to stay.
#pragma once

#include "Classes/UI/Guide/IGuideFrame.h"

class GuideFrameNobility : public IGuideFrame {
public:
    GuideFrameNobility();
    static GuideFrameNobility* Instance() { return single<GuideFrameNobility>(); }
    // Who turns away knows it.
    void Pause() override;

protected:
    GuideBegin begins() override;
};

class GuideFrameGoblin : public IGuideFrame {
public:
    GuideFrameGoblin();
    static GuideFrameGoblin* Instance() { return single<GuideFrameGoblin>(); }
    void CheckStep() override;

protected:
    GuideBegin begins() override;
    void tidyUp() override;
};
