// The tutorial manager as its neighbours call it. The guides themselves aren't built yet.
#pragma once

#include <cstdint>

class Building;
class IGuideFrame;

class StepManager {
public:
    static StepManager* Instance();

    // The server's mask of finished guides; the second one is the older, 32-bit form.
    void SetGuide(int64_t finished, int32_t older);
    void ResetAll();
    void FinishGuide(int64_t guides);
    // False for every guide until the server's mask is known.
    bool IsGuideFinish(int64_t guides) const;

    // Bit of the running guide, 0 when none runs.
    int64_t GetCurGuideSub() const { return 0; }
    bool IsRunning() const { return GetCurGuideSub() != 0; }
    bool Pause();
    bool IsPause() const { return false; }

    void checkStep(bool askForNotices);
    void checkDelayStep();
    bool CheckGuideByFormShow(IGuideFrame* guide);
    void PushGuideDelayCheck(IGuideFrame* guide);
    void BuildCompleted(Building* building, bool quiet);

private:
    int64_t m_finished = -1;  // -1: not known yet
};
