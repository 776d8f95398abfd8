// Guides in the heroes' window: a hero's pages, his lessons from another hero, his next star, and awakening.

#include "Classes/Data/Heroes.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Player/FindHero.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/Heroes/HeroAwakeFrame.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/Heroes/HeroPrice.h"
#include "Classes/UI/Heroes/HeroPromotionFrame.h"

using namespace guide;

namespace {

enum : uint32_t {
    TextThisIsMarta = 37032,
    TextHerValues = 37033,
    TextHerStars = 37034,
    TextHerSkill = 37035,
    TextHeroesTeach = 37036,
    TextStrawFellow = 37037,
    TextLessonBegins = 37038,
    TextHerTalent = 37054,
    TextAnotherStar = 45334,
    TextStarBrings = 45335,
    TextStarTakes = 45336,
    TextPinItOn = 45337,
    TextSomebodyDreams = 45338,
    TextWhenAwake = 45339,
    TextHeBlinks = 45340,
    TextWhatItTakes = 45341
};

constexpr uint32_t LevelForStar = 20;  // with a hero of this level, the guide shows what another star brings
constexpr const char *Heroes = "HeroFrame", *Promotion = "HeroPromotionFrame", *Awakening = "HeroAwakeFrame";
// The icons that choose what the heroes' window shows about a hero.
constexpr const char* Selector = "HeroInfoCanvs.BaseInfoCanvs.SkillChangeCanvs.";

bool isReadyForStar(const Hero& hero) { return hero.GetLvl() == LevelForStar; }
bool canWake(const Hero& hero) { return hero.IsCanAwake(); }
bool isPupil(const Hero& hero) { return hero.GetBaseID() == MartaRye; }
bool isTeacher(const Hero& hero) { return hero.GetBaseID() == StrawFellow; }

// --- Cells of heroes. A filter may hide a hero, so the guides go on with the one whose cell they have found

// The first cell whose hero passes the test.
using HeroTest = bool (*)(const Hero&);
GuideTarget cellOf(const char* list, const char* cells, HeroTest test) {
    return row(Heroes, list, cells, [test](int id) {
        const Hero* hero = GetMainPlayer()->GetHeroById(uint32_t(id));
        return hero && test(*hero);
    });
}
GuideTarget inHeroList(HeroTest test) {
    return cellOf("HeroMainCanvs.HeroListBoxCanvs.HeroListBox", "HeroCanvs_1|HeroCanvs_2|HeroCanvs_3", test);
}
const GuideTarget pupilCell = inHeroList(isPupil), cellReadyForStar = inHeroList(isReadyForStar),
                  sleeperCell = inHeroList(canWake),
                  teacherCell = cellOf("HeroDevourCanvs.ChoiceCanvs.HeroListBox", "HeroCanvs", isTeacher);

const Hero* heroIn(const GuideTarget& cell) {
    const engine::Node* found = cell();
    return found ? GetMainPlayer()->GetHeroById(uint32_t(found->getTag())) : nullptr;
}

// --- The heroes' window

bool isListOpen() { return control(Heroes, "HeroMainCanvs")(); }
bool isHeroOpen() { return control(Heroes, "HeroInfoCanvs")(); }

void showHero(const Hero* hero) {
    if (hero && !isHeroOpen()) HeroFrame::Instance()->ShowHeroInfo(hero);
}
void openList() {
    if (!isListOpen()) HeroFrame::Instance()->ChangeTab(HeroTabList);
}
void chooseTeacher() {
    if (const Hero* teacher = heroIn(teacherCell)) HeroFrame::Instance()->choose(uint32_t(teacher->GetID()));
}
void openAwakening() {
    if (const Hero* sleeper = heroIn(sleeperCell)) HeroAwakeFrame::Instance()->Show(sleeper);
}

// A text beside a part of the heroes' window.
GuideStep explain(int text, const char* part, bool hand = false) { return say(text, Heroes, part, hand); }
// A text beside a hero's cell, with a hand that points at him.
GuideStep pointAt(int text, const GuideTarget& cell, GUIDE_NPC_TYPE npc = GuideNpcAunt) {
    return {.text = text, .target = cell, .hand = true, .panel = GuidePanel::Left, .npc = npc};
}
GuideTarget icon(const char* name) { return control(Heroes, std::string(Selector) + name); }
GuideAction tapIcon(const char* name) { return press(Heroes, std::string(Selector) + name); }

// --- Guides that need more than their steps

// Whether the player needs no guide: a hero has learned already, there is no teacher, or there are many
// heroes.
bool hasTaught() {
    constexpr size_t fewHeroes = 5;
    return GetMainPlayer()->GetHeroList().size() > fewHeroes || !findHero(isTeacher) ||
           findHero([](const Hero& hero) { return hero.GetSkillLvl() > 1; });
}

constexpr int OpensHero = 1;  // the step that shows the pupil's page

class GuideFrameHeroDevour : public IGuideFrame {
public:
    GuideFrameHeroDevour();
    static GuideFrameHeroDevour* Instance() { return single<GuideFrameHeroDevour>(); }
    void CheckStep() override;

protected:
    GuideBegin begins() override;
};

class GuideFrameHeroPromotion : public IGuideFrame {
public:
    GuideFrameHeroPromotion();
    static GuideFrameHeroPromotion* Instance() { return single<GuideFrameHeroPromotion>(); }

protected:
    GuideBegin begins() override;

private:
    const Hero* hero() const { return GetMainPlayer()->GetHeroById(m_hero); }
    uint32_t m_hero = 0;  // the hero whom the guide explains
};

}  // namespace

// --- Lessons from another hero

GuideFrameHeroDevour::GuideFrameHeroDevour()
    : IGuideFrame(
          Guide::HeroDevour,
          {after(openList, pointAt(TextThisIsMarta, pupilCell, GuideNpcSame)),
           {.name = OpensHero, .act = [] { showHero(heroIn(pupilCell)); }, .target = icon("AttrCanvs")},
           after(tapIcon("AttrCanvs"), explain(TextHerValues, "HeroInfoCanvs.BaseInfoCanvs.AttrCanvs")),
           explain(TextHerStars, "HeroInfoCanvs.LeftCanvs.StarCanvs"),
           {.target = icon("TalentCanvs")},
           after(tapIcon("TalentCanvs"), explain(TextHerTalent, "HeroInfoCanvs.BaseInfoCanvs.TalentCanvs")),
           {.target = icon("SkillInfoCanvs")},
           after(tapIcon("SkillInfoCanvs"),
                 explain(TextHerSkill, "HeroInfoCanvs.BaseInfoCanvs.SkillInfoCanvs")),
           explain(TextHeroesTeach, "HeroInfoCanvs.BaseInfoCanvs.SkillInfoCanvs.UpgradeCanvs", WithHand),
           after([] { HeroFrame::Instance()->ShowHeroDevour(); },
                 pointAt(TextStrawFellow, teacherCell, GuideNpcSame)),
           after(chooseTeacher,
                 explain(TextLessonBegins, "HeroDevourCanvs.InfoCanvs.UpgradeCanvs", WithHand)),
           {.act = [] {
               HeroFrame::Instance()->DevourHeros();
               return GuideTurn::stay();  // waits until a hero has learned; then `CheckStep` closes the guide
           }}}) {}

GuideBegin GuideFrameHeroDevour::begins() {
    if (!isMainCity()) return GuideBegin::Later;
    return hasTaught() ? GuideBegin::Learned : GuideBegin::Now;
}

void GuideFrameHeroDevour::CheckStep() {
    if (!isNext(OpensHero)) {
        if (hasTaught()) Close(true);
    } else if (isHeroOpen()) {
        _doStep();  // goes on, since the player has opened the hero himself
    } else if (!isListOpen()) {
        StepManager::Instance()->Pause();
    }
}

// --- Giving a hero another star

GuideFrameHeroPromotion::GuideFrameHeroPromotion()
    : IGuideFrame(
          Guide::HeroPromotion,
          {pointAt(TextAnotherStar, cellReadyForStar),
           {.act =
                [this] {
                    const Hero* chosen = heroIn(cellReadyForStar);
                    m_hero = chosen ? uint32_t(chosen->GetID()) : 0;
                    showHero(chosen);
                },
            .target = control(Heroes, "HeroInfoCanvs.LeftCanvs.UpgradeCanvs")},
           after(
               [this] {
                   if (hero()) HeroPromotionFrame::Instance()->Show(hero());
               },
               beside(TextStarBrings, Promotion, "HeroPromotionCanvs.InfoCanvs.AtrCanvs")),
           beside(TextStarTakes, Promotion, "HeroPromotionCanvs.InfoCanvs.TermCanvs.GuideCanvs"),
           beside(TextPinItOn, Promotion, "HeroPromotionCanvs.InfoCanvs.TermCanvs.UpgradeCanvs", WithHand),
           {.act = [this] {
               // If anything is missing, the guide ends without a question or a message.
               const T_HeroInfo* kind = hero() ? hero()->GetHeroInfo() : nullptr;
               if (kind && GetMainPlayer()->GetMoney() >= kind->NeedGold && hasRibbonsAndStars(*kind))
                   RequestUpgradeHeroStar(m_hero);
               return GuideTurn::end();
           }}}) {}

GuideBegin GuideFrameHeroPromotion::begins() {
    if (!isMainCity()) return GuideBegin::Later;
    if (findHero([](const Hero& hero) { return hero.GetLvl() > LevelForStar; })) return GuideBegin::Learned;
    return nowIf(isListOpen() && findHero(isReadyForStar));
}

// --- Awakening

static void addAwakeningGuide() {
    add({.guide = Guide::HeroAwake,
         .steps = {pointAt(TextSomebodyDreams, sleeperCell),
                   {.act = [] { showHero(heroIn(sleeperCell)); },
                    .target = control(Heroes, "HeroInfoCanvs.LeftCanvs.UpgradeCanvs")},
                   after(openAwakening, say(TextWhenAwake, Awakening, "HeroAwakeCanvs.AtrCanvs")),
                   say(TextHeBlinks, Awakening, "HeroAwakeCanvs.HeroCanvs"),
                   say(TextWhatItTakes, Awakening, "HeroAwakeCanvs.TermCanvs")},
         .begins = [] {
             if (!isMainCity()) return GuideBegin::Later;
             if (GetMainPlayer()->IsHeroAwake()) return GuideBegin::Learned;
             return nowIf(isListOpen() && findHero(canWake));
         }});
}

void InstallHeroGuides() {
    addAwakeningGuide();
    Screens::add("GuideFrameHeroDevour", [] { return GuideFrameHeroDevour::Instance(); });
    Screens::add("GuideFrameHeroPromotion", [] { return GuideFrameHeroPromotion::Instance(); });
}
