#include "Classes/Logic/Guide/StepManager.h"

#include "Classes/Platform/base/NotBuilt.h"

StepManager* StepManager::Instance() {
    static StepManager manager;
    return &manager;
}

void StepManager::SetGuide(int64_t finished, int32_t older) {
    m_finished = finished == 0 && older > 0 ? older : finished;
}

void StepManager::ResetAll() { SetGuide(-1, -1); }

void StepManager::FinishGuide(int64_t guides) {
    NOT_BUILT("StepManager::FinishGuide");
    if (m_finished >= 0) m_finished |= guides;
}

bool StepManager::IsGuideFinish(int64_t guides) const {
    return m_finished >= 0 && (m_finished & guides) == guides;
}

bool StepManager::Pause() { return true; }
void StepManager::checkStep(bool) { NOT_BUILT("StepManager::checkStep"); }
void StepManager::checkDelayStep() { NOT_BUILT("StepManager::checkDelayStep"); }
bool StepManager::CheckGuideByFormShow(IGuideFrame*) {
    return NOT_BUILT("StepManager::CheckGuideByFormShow"), false;
}
void StepManager::PushGuideDelayCheck(IGuideFrame*) { NOT_BUILT("StepManager::PushGuideDelayCheck"); }
void StepManager::BuildCompleted(Building*, bool) { NOT_BUILT("StepManager::BuildCompleted"); }
