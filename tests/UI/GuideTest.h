// A player who taps where the guides point.
#pragma once

#include <cstdint>

#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Guide/PlayerGuide.h"
#include "tests/support/GameTest.h"

struct GuideTest : GameTest {
    // The mask of all guides, also of those that features add.
    static constexpr int64_t AllGuides = INT64_MAX;
    static constexpr engine::Point Anywhere{500, 380};  // a tap there continues a text

    void finishAll() { finishAllBut(Guide::None); }
    // Marks this guide as not finished, and all others as finished.
    void finishAllBut(Guide guide) { steps->SetGuide(AllGuides & ~guideBit(guide), 0); }
    bool finished(Guide guide) const { return steps->IsGuideFinish(guide); }

    void read() { frame(40); }  // until a text can be tapped away
    // Taps where the guide points. If the guide only shows a text, the tap continues it.
    void tapHand() {
        const engine::Rect bright = PlayerGuide::Instance()->focus();
        tap(bright.size.width > 0 ? engine::Point{bright.midX(), bright.midY()} : Anywhere);
    }
    void followHand() {
        read();
        tapHand();
    }
    static void closeWindows() {
        while (BaseFrame* window = FrameManager::Instance()->GetCurPopFrame()) window->Close();
    }

    StepManager* steps = StepManager::Instance();
};
