// The guide to the ranks, which begins when the player has reached a new one.
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Guide/GuideSteps.h"

using namespace guide;

namespace {

enum : uint32_t { TextNewRank = 45275, TextPowerDecidesRank = 45276, TextRankPays = 45277 };

constexpr uint32_t Experienced = 9'999;  // battle power

class GuideFrameNobility : public IGuideFrame {
public:
    GuideFrameNobility();
    static GuideFrameNobility* Instance() { return single<GuideFrameNobility>(); }
    // If the player breaks the guide off, it counts as finished and doesn't begin again.
    void Pause() override;

protected:
    GuideBegin begins() override;
};

}  // namespace

GuideFrameNobility::GuideFrameNobility()
    : IGuideFrame(Guide::Nobility,
                  {{.text = TextNewRank, .target = control("GameFrame", "ForceCanvs.Image"), .hand = true},
                   {.act = [] { Screens::show("NobilityFrame"); },
                    .text = TextPowerDecidesRank,
                    .target = control("NobilityFrame", "CanvsMain.Own"),
                    .panel = GuidePanel::Left},
                   {.text = TextRankPays,
                    .target = control("NobilityFrame", "CanvsMain.ImgBox"),
                    .hand = true,
                    .panel = GuidePanel::Left}}) {}

GuideBegin GuideFrameNobility::begins() {
    if (!isMainCity()) return GuideBegin::Later;
    return ownBattlePower() > Experienced ? GuideBegin::Learned : GuideBegin::Now;
}

void GuideFrameNobility::Pause() {
    IGuideFrame::Pause();
    StepManager::Instance()->FinishGuide(Guide::Nobility);
}

void InstallNobilityGuide() {
    Screens::add("GuideFrameNobility", [] { return GuideFrameNobility::Instance(); });
}
