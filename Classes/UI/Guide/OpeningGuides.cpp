// The guides of the first minutes: a story in five pictures, a battle with lent heroes, and the return to the
// town.
#include <algorithm>
#include <string>
#include <vector>

#include "Classes/Data/Row.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Logic/Dungeons/Dungeons.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Player/LentHeroes.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/HeroFate/HeroFate.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"
#include "engine/audio/Audio.h"
#include "engine/scene/Director.h"

using namespace engine;
using namespace guide;

namespace {

enum : uint32_t {
    TextAuntSixpence = 45236,
    TextPotStolen = 45237,
    TextFetchItBack = 45238,
    TextYourHeroes = 45239,
    TextTapTheGround = 45240,
    TextPotIsHome = 45241
};

// Whether the Great Lamp still has its first level: other players don't see the story and the first battle.
bool isNewcomer() {
    const Building* centre = GetMainPlayer()->GetCityCenter();
    return centre && centre->GetLvl() < 2;
}
bool knowsTown() { return GetMainPlayer()->GetCityCenter() && !isNewcomer(); }
bool isIn(int state) { return GameLogic::Instance()->GetState() == state; }

// --- The story
constexpr const char* pages[] = {"ui/res/fate/1.jpg", "ui/res/guide/c1.png", "ui/res/guide/c2.png",
                                 "ui/res/guide/c3.png", "ui/res/guide/c4.png"};
constexpr int FirstPageText = 45231;  // id of the first page's text; the next pages have the next ids
constexpr int PageSound = 9;
constexpr float PageSeconds = 1.8f;  // seconds until the player can turn the page
constexpr float FadeSeconds = 0.8f;

// The first page is a map of the valleys. Houses on it move, and this valley drifts up and down.
constexpr const char* Drifting = "Area.3";
constexpr int DriftTag = 1001;
constexpr float DriftSeconds = 2.8f, DriftHeight = 10;

// --- The first battle
constexpr uint16_t FirstDungeon = 0;                // the stages of the Fog Road count from 1
constexpr int LandingColumn = 41, LandingRow = 41;  // the cell to which the guide sends a hero
constexpr const char* Report = "BattleReportFrame";

class GuideFrameCartoon : public IGuideFrame {
public:
    GuideFrameCartoon();
    static GuideFrameCartoon* Instance() { return single<GuideFrameCartoon>(); }
    // A story that the player breaks off counts as finished.
    void Pause() override;

protected:
    GuideBegin begins() override;
    void tidyUp() override;
    void _initUI() override;
    void start() override;
    void _doStep() override;

private:
    void fitPicture();
    void showPage();
    void showMap();
    void stopMap();

    D_Image* m_picture = nullptr;
    D_Image* m_curtain = nullptr;  // black; covers the page while it is turned
    D_Canvas* m_map = nullptr;     // the moving parts of the first page
    D_Label* m_text = nullptr;
    D_Image* m_next = nullptr;  // an arrow beside the text
    Effects m_effects;          // on the map
};

class GuideFrameFirstBattle : public IGuideFrame {
public:
    GuideFrameFirstBattle();
    static GuideFrameFirstBattle* Instance() { return single<GuideFrameFirstBattle>(); }

protected:
    GuideBegin begins() override;
};

class GuideFrameFirstBattleEnd : public IGuideFrame {
public:
    GuideFrameFirstBattleEnd();
    static GuideFrameFirstBattleEnd* Instance() { return single<GuideFrameFirstBattleEnd>(); }
    void CheckStep() override;

protected:
    GuideBegin begins() override;
    void _initUI() override;
    void start() override;
};

// Has no steps: it is finished when the player enters a dungeon after the guide to the first dungeon.
class GuideFrameBattle : public IGuideFrame {
public:
    GuideFrameBattle();
    static GuideFrameBattle* Instance() { return single<GuideFrameBattle>(); }

protected:
    GuideBegin begins() override;
};

}  // namespace

// --- The story

GuideFrameCartoon::GuideFrameCartoon() : IGuideFrame(Guide::Cartoon, {}, "GuideCartoon.xml") {}

GuideBegin GuideFrameCartoon::begins() {
    if (!isMainCity()) return GuideBegin::Later;
    return knowsTown() ? GuideBegin::Learned : nowIf(isNewcomer());
}

void GuideFrameCartoon::_initUI() {
    IGuideFrame::_initUI();
    find(m_curtain, "ImageCartoonBkg");
    find(m_picture, "ImageCartoon");
    find(m_map, "MapCanvas");
    find(m_text, "LabelBottomTip");
    find(m_next, "Next");
    // The text is shown without its background.
    if (D_Control* background = optional("TipBkg")) background->setVisible(false);
}

// Scales the picture so that it covers the window. In wide windows more of the sky is cut off than of the
// ground, where the text is drawn.
void GuideFrameCartoon::fitPicture() {
    constexpr Size drawn{1280, 768};
    constexpr float cutBelow = 0.1f;  // part of the cut-off height that is cut off at the bottom
    const Size window = Director::winSize();
    const float scale = std::max(window.width / drawn.width, window.height / drawn.height);
    const Size size = drawn * scale;
    m_picture->setContentSize(size);
    m_picture->setPosition((window.width - size.width) / 2, (window.height - size.height) * cutBelow);
}

void GuideFrameCartoon::start() {
    fitPicture();
    m_curtain->stopActions();
    m_curtain->setVisible(false);
    showPage();
    showMap();
    lockTouch(PageSeconds);
    if (AudioManager::Instance()->playsMusic()) Audio::pauseMusic();
}

// Shows the page whose index is `m_step`; after the last page, nothing.
void GuideFrameCartoon::showPage() {
    const bool isPage = m_step < int(std::size(pages));
    m_picture->setVisible(isPage);
    m_text->setVisible(isPage);
    m_next->setVisible(isPage);
    if (!isPage) return;
    m_picture->SetImage(pages[m_step]);
    m_text->SetTextId(uint32_t(FirstPageText + m_step));
}

void GuideFrameCartoon::showMap() {
    m_map->setVisible(true);
    for (size_t valley = 0; valley < std::size(ValleyEffects); ++valley) {
        if (!ValleyEffects[valley]) continue;
        if (D_Control* house = m_map->GetControl("Area." + std::to_string(valley) + ".ImgB"))
            m_effects.add(ValleyEffects[valley], house);
    }
    D_Control* drifting = m_map->GetControl(Drifting);
    if (!drifting || drifting->findAction(DriftTag)) return;
    auto* up = MoveBy::create(DriftSeconds, Point{0, uiScaled(DriftHeight)});
    Action* drift = RepeatForever::create(Sequence::create({up, up->reverse()}));
    drift->setTag(DriftTag);
    drifting->run(drift);
}

void GuideFrameCartoon::stopMap() {
    m_effects.stop();
    if (!m_map) return;
    m_map->setVisible(false);
    if (D_Control* drifting = m_map->GetControl(Drifting)) drifting->stopActions(DriftTag);
}

// Turns the page.
void GuideFrameCartoon::_doStep() {
    if (m_step < 0 || m_step >= int(std::size(pages))) return Close();
    ++m_step;
    lockTouch(PageSeconds);
    stopMap();
    AudioManager::Instance()->PlayEffect(PageSound);
    m_curtain->stopActions();
    m_curtain->setVisible(true);
    m_curtain->setOpacity(0);
    auto* changePage = Call::create(bind(this, [this] { showPage(); }));
    auto* closeAfterLast = Call::create(bind(this, [this] {
        if (m_step >= int(std::size(pages))) Close();
    }));
    m_curtain->run(Sequence::create(
        {FadeIn::create(FadeSeconds), changePage, FadeOut::create(FadeSeconds), closeAfterLast}));
}

void GuideFrameCartoon::tidyUp() {
    stopMap();
    if (m_curtain) m_curtain->stopActions();
    if (AudioManager::Instance()->playsMusic()) Audio::resumeMusic();
}

void GuideFrameCartoon::Pause() {
    IGuideFrame::Pause();
    StepManager::Instance()->FinishGuide(Guide::Cartoon);
}

// --- The first battle

// Attacks with heroes who are lent to the player for this battle.
static void attackWithLentHeroes() {
    std::vector<Hero*> heroes;
    const auto document = Tinyxml_loader::LoadTiXmlCodument("ui/NewGuide.xml");
    for (const Row& group : Row(document)) {
        constexpr int ofHeroes = 2;
        if (group.i32("Type") != ofHeroes) continue;
        for (const Row& row : group) {
            auto* hero = static_cast<Hero*>(
                GameObjectManager::Instance()->CreateObject(ObjectHero, row.u16("HeroId")));
            if (!hero) continue;
            hero->SetID(int32_t(heroes.size() + 1));
            hero->SetLvl(row.u32("HeroLv"));
            hero->SetSkillLvl(row.i32("HeroSkillLv"));
            hero->SetTalentID(row.u16("TatentId"));
            GameLogic::Instance()->PushNodeObjectCache(hero);
            heroes.push_back(hero);
        }
    }
    LentHeroes::lend(heroes);
    if (GetMainPlayer()->CheckBattle()) AttackDungen(FirstDungeon);
}

GuideFrameFirstBattle::GuideFrameFirstBattle()
    : IGuideFrame(Guide::FirstBattle,
                  {{.text = TextAuntSixpence},
                   {.text = TextPotStolen},
                   {.text = TextFetchItBack, .npc = GuideNpcMayor},
                   {.act = attackWithLentHeroes},
                   {.when = [] { return isIn(StateDungeon); },
                    .text = TextYourHeroes,
                    .target = control("BattleFrame", "CanvasSoldier.ListBoxSoldier"),
                    .panel = GuidePanel::Left},
                   {.text = TextTapTheGround, .spot = cell(LandingColumn, LandingRow)},
                   {.act = [] {
                       Point at = SceneManager::GetInstance()->GetCurMap()->grid().GetMapPositionByCell(
                           MainArea, LandingColumn, LandingRow, CellPoint::Centre);
                       BattleFrame::Instance()->SendSoldier(at.x, at.y);
                       return GuideTurn::end();
                   }}}) {}

GuideBegin GuideFrameFirstBattle::begins() {
    if (knowsTown()) return GuideBegin::Learned;
    return nowIf(isQuietCity() && isNewcomer());
}

// --- Back in the town

static constexpr int BackHome = 1;

GuideFrameFirstBattleEnd::GuideFrameFirstBattleEnd()
    : IGuideFrame(Guide::FirstBattleEnd,
                  {{.target = control(Report, "ExitBtn"), .later = 2},
                   {.act = press(Report, "ExitBtn")},
                   {.name = BackHome,
                    .act = [] { return isMainCity() ? GuideTurn::show() : GuideTurn::stay(); },
                    .text = TextPotIsHome,
                    .npc = GuideNpcMayor}}) {}

GuideBegin GuideFrameFirstBattleEnd::begins() {
    const bool isAtReport = isIn(StateDungeon) && Screens::isShown(Report);
    if (!isMainCity() && !isIn(StateDungeon)) return GuideBegin::Later;
    if (knowsTown()) return GuideBegin::Learned;
    const bool hasFought = isAtReport || StepManager::Instance()->IsGuideFinish(Guide::FirstBattle);
    return nowIf(isNewcomer() && hasFought && (isAtReport || isQuietCity()));
}

// Draws the guide over the battle's report, but under windows that open later.
void GuideFrameFirstBattleEnd::_initUI() {
    IGuideFrame::_initUI();
    if (m_pFrame) m_pFrame->SetLayer(D_UI::Instance()->GetLayer());
}

void GuideFrameFirstBattleEnd::start() {
    if (isMainCity())
        goTo(BackHome);
    else
        _doStep();
}

void GuideFrameFirstBattleEnd::CheckStep() {
    if (isMainCity()) goTo(BackHome);
}

GuideFrameBattle::GuideFrameBattle() : IGuideFrame(Guide::Battle, {}) {}

GuideBegin GuideFrameBattle::begins() {
    return isIn(StateDungeon) && StepManager::Instance()->IsGuideFinish(Guide::DungenSub)
               ? GuideBegin::Learned
               : GuideBegin::Later;
}

void InstallOpeningGuides() {
    GameLogic::onSwitch([](const GameStateInfo&, const GameStateInfo& to) {
        if (to.state == StateDungeon) StepManager::Instance()->CheckGuideByFormShow(Guide::Battle);
    });
    Screens::add("GuideFrameCartoon", [] { return GuideFrameCartoon::Instance(); });
    Screens::add("GuideFrameFirstBattle", [] { return GuideFrameFirstBattle::Instance(); });
    Screens::add("GuideFrameFirstBattleEnd", [] { return GuideFrameFirstBattleEnd::Instance(); });
    Screens::add("GuideFrameBattle", [] { return GuideFrameBattle::Instance(); });
}
