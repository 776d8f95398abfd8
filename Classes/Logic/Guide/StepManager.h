// Decides which guide runs, one at a time, and tells the server which ones are finished.
//
// Screens offer their guide when they open: StepManager::Instance()->CheckGuideByFormShow(Guide::HeroClip).
// Guides that have to wait until the player does nothing else in the town are queued:
// PushGuideDelayCheck(Guide::Pet).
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
    // The Spell Kitchen's level is now high enough for the spell with this id.
    static inline Signal<int> spellUnlocked;
    // A guide could begin; its feature decides whether it does.
    static inline Signal<Guide> due;
    // Whether the player sees his town, and not the territory map over it.
    static bool isMainCity();
    virtual ~StepManager() = default;
    void Init() {}  // does nothing, and isn't called

    // --- Which guides are finished. `guides` is a mask with the `guideBit` of one or more guides.
    static constexpr int64_t UnknownMask = -1;  // until it is known, guides don't begin by themselves
    // Sets the server's mask of finished guides. `older` is its earlier 32-bit form.
    void SetGuide(int64_t finished, int32_t older);
    // Closes the running guide, and forgets the mask and the queue, until the next login calls `SetGuide`.
    void ResetAll();
    // Marks guides as finished, tells the server, and lets the next one begin.
    void FinishGuide(int64_t guides);
    void FinishGuide(Guide guide) { FinishGuide(guideBit(guide)); }
    // Whether all of these guides are finished. False for every guide until the server's mask is known.
    bool IsGuideFinish(int64_t guides) const { return isMaskKnown() && (m_finished & guides) == guides; }
    bool IsGuideFinish(Guide guide) const { return IsGuideFinish(guideBit(guide)); }
    // Marks guides as not finished, so that they can run again. The server isn't told.
    void ResetGuideSubStep(int64_t guides);

    // --- The running guide
    // Returns the running guide's bit in the mask; 0: no guide runs.
    int64_t GetCurGuideSub() const;
    bool IsRunning() const { return m_current != nullptr; }
    bool IsRunning(Guide guide) const { return m_current && m_current == Guides::find(guide); }
    // Closes the running guide, as `GuidePlay::Pause` explains. Returns false in game states where it has to
    // continue, such as raids.
    bool Pause();
    static bool mayPause();
    // While this is true, `checkStep` and `checkDelayStep` do nothing: `Pause` closes a guide, or `ExitFrame`
    // asks the player something.
    bool IsPause() const;
    // For three minutes after a guide, less urgent guides wait.
    bool isResting() const;

    // --- Beginning guides
    // For changes in the game: the running guide checks whether its step is done. If no guide is running, the
    // next of the first guides may begin. `mayLookAtQueue`: if no guide begins, the queue is looked at soon.
    void checkStep(bool mayLookAtQueue = true);
    // Begins the first queued guide whose time has come, if the player does nothing else in the town.
    void checkDelayStep();
    // Begins the guide now if it may begin, and returns whether it has begun. Windows call it when they open.
    bool CheckGuideByFormShow(Guide guide);
    // True during `CheckGuideByFormShow`: the guide then begins over the open window.
    bool isOffered() const { return m_offered; }
    // Queues a guide, unless it is finished or already queued. `beforeOthers`: puts it first in the queue.
    void PushGuideDelayCheck(Guide guide, bool beforeOthers = false);
    // Queues the guides that a building opens with its level, and announces new spells. Unless `quiet`, a
    // guide may begin at once.
    void BuildCompleted(Building* building, bool quiet);
    void UpdatePlayPower();  // offers the guides to modes that the player's battle power has opened

    // --- Called by the guides themselves
    void began(GuidePlay* guide) { m_current = guide; }
    void ended(const GuidePlay* guide) {
        if (m_current == guide) m_current = nullptr;
    }
    // The guide has closed without being finished. It doesn't begin again before the next login.
    void gaveUp(GuidePlay* guide);
    void rest();  // begins the pause after a guide: see `isResting`

    // The back key was pressed: see `GuidePlay::tapCloseButton`.
    void tapCloseButton() {
        if (m_current) m_current->tapCloseButton();
    }

private:
    StepManager();
    bool isMaskKnown() const { return m_finished >= 0; }
    bool mayCheck() const;
    bool isPlayerBusy() const;
    bool begin(Guide guide);
    bool beginFirst(const std::vector<Guide>& guides);
    void queueTownGuides();
    void offerForBuilding(Guide guide);
    void unlockSpells(const Building& kitchen);

    int64_t m_finished = UnknownMask;    // the mask of finished guides; negative: unknown
    GuidePlay* m_current = nullptr;      // the running guide
    std::vector<Guide> m_queue;          // queued guides, also those that have run since
    std::set<Guide> m_givenUp;           // guides that don't begin again before the next login
    bool m_pausing = false;              // true while `Pause` closes a guide
    bool m_offered = false;              // see `isOffered`
    std::optional<double> m_restsSince;  // when the last guide ended, in milliseconds
    bool m_townGuidesQueued = false;     // whether guides for existing buildings were queued since the login
};
