// The guide to fates: through the map of the valleys into one of them, to the first fate that can begin.
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/HeroFate/Player_HeroFate.h"
#include "Classes/Logic/Player/Player_Power.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/HeroFate/HeroFateHomeFrame.h"
#include "Classes/UI/HeroFate/HeroFateMapFrame.h"
#include "Classes/UI/HeroFate/HeroFateUpgradeFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "engine/base/FormatText.h"

using namespace guide;

namespace {

enum : uint32_t {
    TextValleysAndFamilies = 45255,
    TextStoryGives = 45256,
    TextInkHelps = 45257,
    TextWakeMore = 45258,
    TextStoryBehindHero = 117570,
    TextSomebodyWaits = 117571
};

constexpr const char *World = "HeroFateMapFrame", *Valley = "HeroFateHomeFrame",
                     *Fate = "HeroFateUpgradeFrame";
constexpr const char* UpgradeButton = "CanvasMain.BottomCanvs.UpGradeCanvs";  // upgrades a fate, or begins it
enum StepName { AtTheWorld = 1, AtAValley, FateBegun, FateRaised };
constexpr int NotBegun = 0, FirstLevel = 1;  // levels of a fate

Player_HeroFate& fates() { return *Player_HeroFate::Instance(); }

class GuideFrameHeroFate : public IGuideFrame {
public:
    GuideFrameHeroFate();
    static GuideFrameHeroFate* Instance() { return single<GuideFrameHeroFate>(); }
    void CheckStep() override;

protected:
    GuideBegin begins() override;
    void start() override;

private:
    int level() const;             // the level of the fate of `m_family`
    engine::Node* valley() const;  // `m_valley` on the map of all valleys
    engine::Node* family() const;  // `m_family` in its valley
    GuideTurn showUpgrade();
    GuideTurn raiseFrom(int before);

    // The name of the step to begin with, as some of the screens may be open already; 0: the first step.
    int m_first = 0;
    // The valley and the family whose fate the player shall begin.
    uint8_t m_valley = 0;
    uint16_t m_family = 0;
};

}  // namespace

GuideFrameHeroFate::GuideFrameHeroFate()
    : IGuideFrame(
          Guide::HeroFate,
          {{.act =
                [] {
                    GameFrame::Instance()->HiddienMoreBtn();  // else the next step would close the menu
                    return deselectBuilding()();
                },
            .text = TextStoryBehindHero,
            .npc = GuideNpcSame},
           {.target = control("GameFrame", "AttackCanvas.HeroBtnCanvas"), .circle = true},
           {.act = press("GameFrame", "AttackCanvas.HeroBtnCanvas"),
            .target = control("GameFrame", "ShowHeroMoreBtnCanvas.HeroFateCanvas"),
            .circle = true},
           {.name = AtTheWorld,
            .act =
                [this] {
                    Screens::show(World);
                    m_valley = fates().GetNeedActiveMap();
                },
            .text = TextSomebodyWaits,
            .target = [this] { return valley(); },
            .hand = true,
            .panel = GuidePanel::Left,
            .npc = GuideNpcSame},
           {.act = [this] { HeroFateMapFrame::Instance()->SetSelectArea(m_valley); },
            .target = [this] { return valley(); }},
           {.name = AtAValley,
            .act = [this] { HeroFateHomeFrame::Instance()->Show(m_valley); },
            .text = TextValleysAndFamilies,
            .target = control(Valley, "MainCanvas.LeftTopCanvas"),
            .panel = GuidePanel::Right},
           {.act = [this] { m_family = fates().GetCanActiveHeroFate(); },
            .target = [this] { return family(); }},
           {.act = [this] { HeroFateUpgradeFrame::Instance()->Show(m_family); },
            .text = TextStoryGives,
            .target = control(Fate, "CanvasMain.AtrCanvs"),
            .panel = GuidePanel::Left},
           {.target = control(Fate, UpgradeButton)},
           {.act = [this] { return raiseFrom(NotBegun); }},
           {.name = FateBegun,
            .text = TextInkHelps,
            .target = control(Fate, "CanvasMain.BottomCanvs"),
            .panel = GuidePanel::Left},
           {.act = [this] { return showUpgrade(); }, .target = control(Fate, UpgradeButton)},
           {.act = [this] { return raiseFrom(FirstLevel); }},
           {.name = FateRaised, .target = control(Fate, "CloseImg")},
           {.act = [] { Screens::close(Fate); },
            .text = TextWakeMore,
            .target = control(Valley, "MainCanvas.BottomCanvas"),
            .panel = GuidePanel::Left}}) {}

int GuideFrameHeroFate::level() const { return fates().GetHeroFateLv(m_family); }

engine::Node* GuideFrameHeroFate::valley() const {
    return control(World, engine::formatText("MapCanvas.Area.Area%d", m_valley))();
}

engine::Node* GuideFrameHeroFate::family() const {
    return control(Valley, engine::formatText("MapCanvas.Map%d.Hero%d", m_valley, m_family))();
}

// Requests the next level. The guide waits until `CheckStep` finds that the fate has reached it.
GuideTurn GuideFrameHeroFate::raiseFrom(int before) {
    if (level() != before) return GuideTurn::end();
    press(Fate, UpgradeButton)();
    return GuideTurn::stay();
}

// Skips the step about the upgrade if the player lacks something for it.
GuideTurn GuideFrameHeroFate::showUpgrade() {
    if (level() != FirstLevel) return GuideTurn::end();
    return HeroFateUpgradeFrame::Instance()->isReady() ? GuideTurn::show() : GuideTurn::to(FateRaised);
}

GuideBegin GuideFrameHeroFate::begins() {
    if (!isMainCity()) return GuideBegin::Later;
    if (fates().IsGuideFinish()) return GuideBegin::Learned;
    if (!Player_Power::Instance()->IsFeatureOpen(FeatureHeroFate)) return GuideBegin::Later;
    m_valley = fates().GetNeedActiveMap();
    m_first = 0;
    if (Screens::isShown(World)) m_first = AtTheWorld;
    if (Screens::isShown(Valley)) m_first = AtAValley;
    return m_first || isQuietCity() ? GuideBegin::Now : GuideBegin::Later;
}

void GuideFrameHeroFate::start() {
    if (m_first)
        goTo(m_first);
    else
        _doStep();
}

void GuideFrameHeroFate::CheckStep() {
    if (!IsShow()) return;
    if (!isMainCity()) {
        StepManager::Instance()->Pause();
    } else if (Screens::isShown(Fate)) {
        if (level() == FirstLevel) goTo(FateBegun);
        if (level() > FirstLevel) goTo(FateRaised);
    }
}

void InstallHeroFateGuide() {
    Screens::add("GuideFrameHeroFate", [] { return GuideFrameHeroFate::Instance(); });
}
