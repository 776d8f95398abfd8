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
constexpr const char* WakeButton = "CanvasMain.BottomCanvs.UpGradeCanvs";
enum { AtTheWorld = 1, AtAValley, Woken, Risen };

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
    // Level of the fate that the guide has chosen; 0: not begun.
    int level() const;

    int m_first = 0;  // name of the step to begin with, as some of the screens may be open already
    uint8_t m_valley = 0;
    uint16_t m_fate = 0;  // the family's id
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
            .target =
                [this] { return control(World, engine::formatText("MapCanvas.Area.Area%d", m_valley))(); },
            .hand = true,
            .panel = GuidePanel::Left,
            .npc = GuideNpcSame},
           {.act = [this] { HeroFateMapFrame::Instance()->SetSelectArea(m_valley); },
            .target =
                [this] { return control(World, engine::formatText("MapCanvas.Area.Area%d", m_valley))(); }},
           {.name = AtAValley,
            .act = [this] { HeroFateHomeFrame::Instance()->Show(m_valley); },
            .text = TextValleysAndFamilies,
            .target = control(Valley, "MainCanvas.LeftTopCanvas"),
            .panel = GuidePanel::Right},
           {.act = [this] { m_fate = fates().GetCanActiveHeroFate(); },
            .target =
                [this] {
                    return control(Valley, engine::formatText("MapCanvas.Map%d.Hero%d", m_valley, m_fate))();
                }},
           {.act = [this] { HeroFateUpgradeFrame::Instance()->Show(m_fate); },
            .text = TextStoryGives,
            .target = control(Fate, "CanvasMain.AtrCanvs"),
            .panel = GuidePanel::Left},
           {.target = control(Fate, WakeButton)},
           {.act =
                [this] {
                    if (level() > 0) return GuideTurn::end();
                    press(Fate, WakeButton)();
                    return GuideTurn::stay();
                }},
           {.name = Woken,
            .text = TextInkHelps,
            .target = control(Fate, "CanvasMain.BottomCanvs"),
            .panel = GuidePanel::Left},
           {.act =
                [this] {
                    if (level() != 1) return GuideTurn::end();
                    return HeroFateUpgradeFrame::Instance()->isReady() ? GuideTurn::show()
                                                                       : GuideTurn::to(Risen);
                },
            .target = control(Fate, WakeButton)},
           {.act =
                [this] {
                    if (level() != 1) return GuideTurn::end();
                    press(Fate, WakeButton)();
                    return GuideTurn::stay();
                }},
           {.name = Risen, .target = control(Fate, "CloseImg")},
           {.act = [] { Screens::close(Fate, false); },
            .text = TextWakeMore,
            .target = control(Valley, "MainCanvas.BottomCanvas"),
            .panel = GuidePanel::Left}}) {}

int GuideFrameHeroFate::level() const {
    const SingleHeroFateInfo* fate = fates().GetSingleHeroFateInfo(m_fate);
    return fate ? fate->level : 0;
}

GuideBegin GuideFrameHeroFate::begins() {
    if (!isMainCity()) return GuideBegin::Later;
    if (fates().IsGuideFinish()) return GuideBegin::Learned;
    if (!Player_Power::Instance()->IsFeatureOpen(FeatureHeroFate)) return GuideBegin::Later;
    m_valley = fates().GetNeedActiveMap();
    m_first = Screens::isShown(Valley) ? AtAValley : Screens::isShown(World) ? AtTheWorld : 0;
    return m_first || isQuietCity() ? GuideBegin::Now : GuideBegin::Later;
}

void GuideFrameHeroFate::start() { m_first ? goTo(m_first) : _doStep(); }

void GuideFrameHeroFate::CheckStep() {
    if (!IsShow()) return;
    if (!isMainCity()) {
        StepManager::Instance()->Pause();
    } else if (Screens::isShown(Fate)) {
        if (level() == 1) goTo(Woken);
        if (level() > 1) goTo(Risen);
    }
}

void InstallHeroFateGuide() {
    Screens::add("GuideFrameHeroFate", [] { return GuideFrameHeroFate::Instance(); });
}
