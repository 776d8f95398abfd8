// Decides which guide runs, one at a time, and tells the server which ones are finished.
//
// Screens offer their guide when they show: StepManager::Instance()->CheckGuideByFormShow(Guide::HeroClip).
// What should wait until the main city is idle is queued: PushGuideDelayCheck(Guide::Pet).
#pragma once

#include <cstdint>
#include <optional>
#include <set>
#include <vector>

#include "Classes/Logic/Guide/Guides.h"
#include "Classes/Platform/base/Signal.h"

class Building;

class StepManager {
public:
    static StepManager* Instance();
    static inline Signal<int> spellUnlocked;  // the kitchen is good enough for it
    // The player could be shown this; its feature knows whether it is time.
    static inline Signal<Guide> due;
    // The town is there to be pointed at: no map of the war for territory lies over it.
    static bool isMainCity();
    virtual ~StepManager() = default;
    void Init() {}

    // The server's mask of finished guides; the second one is the older, 32-bit form. -1: not known yet, and
    // nothing starts until it is.
    void SetGuide(int64_t finished, int32_t older);
    void ResetAll();
    void FinishGuide(int64_t guides);
    void FinishGuide(Guide guide) { FinishGuide(guideBit(guide)); }
    // False for every guide until the server's mask is known.
    bool IsGuideFinish(int64_t guides) const { return isMaskKnown() && (m_finished & guides) == guides; }
    bool IsGuideFinish(Guide guide) const { return IsGuideFinish(guideBit(guide)); }
    // They may run again.
    void ResetGuideSubStep(int64_t guides);

    // Bit of the running guide, 0 when none runs.
    int64_t GetCurGuideSub() const;
    bool IsRunning() const { return m_current != nullptr; }
    bool IsRunning(Guide guide) const { return m_current && m_current == Guides::find(guide); }
    // Takes the running guide off the screen; it begins anew later. False in battles, where it goes on.
    bool Pause();
    static bool mayPause();
    // After each guide the player has some minutes of his own; what waits for a quiet moment waits for them.
    bool isResting() const;
    void rest();
    bool IsPause() const;

    // Whenever the game has moved on: the running guide looks whether that was its next step, or one of the
    // first ones begins.
    void checkStep(bool mayLookAtQueue);
    void checkDelayStep();
    bool CheckGuideByFormShow(Guide guide);
    // A screen offers a guide right now, which therefore stays open beneath it.
    bool isOffered() const { return m_offered; }
    void PushGuideDelayCheck(Guide guide, bool beforeOthers = false);
    void BuildCompleted(Building* building, bool quiet);
    void UpdatePlayPower();

    // --- For the guides themselves
    void begins(GuidePlay* guide) { m_current = guide; }
    void ends(const GuidePlay* guide) {
        if (m_current == guide) m_current = nullptr;
    }
    // It has closed without being finished. It won't come back before the next login.
    void givesUp(GuidePlay* guide);
    void tapCloseButton() {
        if (m_current) m_current->tapCloseButton();
    }

private:
    StepManager();
    bool isMaskKnown() const { return m_finished >= 0; }
    bool mayCheck() const;
    bool isLookingElsewhere() const;
    bool begin(Guide guide);
    bool beginFirst(const std::vector<Guide>& guides);
    void meetTown();
    void offerForBuilding(Guide guide);
    void unlockSpells(const Building& kitchen);

    int64_t m_finished = -1;
    GuidePlay* m_current = nullptr;
    std::vector<Guide> m_queue;  // wait until the city is idle
    std::set<Guide> m_givenUp;
    bool m_pausing = false, m_offered = false;
    std::optional<double> m_rested;  // when the last guide ended, in milliseconds
    bool m_townKnown = false;  // its buildings have been looked at since the login
};
