// Guides in the heroes' window: a hero's pages, his lessons from another hero, his next star, and awakening.

#include "Classes/Data/Heroes.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Dungeons/Dungeons.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Player/FindHero.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/Heroes/HeroAwakeFrame.h"
#include "Classes/UI/Heroes/HeroFrame.h"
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

constexpr uint16_t Pupil = MartaRye, Teacher = StrawFellow;
constexpr uint32_t ReadyForStar = 20;  // the hero's level
constexpr const char *Heroes = "HeroFrame", *Promotion = "HeroPromotionFrame", *Awakening = "HeroAwakeFrame";
constexpr const char* Selector = "HeroInfoCanvs.BaseInfoCanvs.SkillChangeCanvs.";

// --- The first hero in the list: filters may hide others

using HeroTest = bool (*)(const Hero&);
bool isReadyForStar(const Hero& hero) { return hero.GetLvl() == ReadyForStar; }
bool canWake(const Hero& hero) { return hero.IsCanAwake(); }

GuideTarget cellOf(const char* list, const char* cells, HeroTest test) {
    return row(Heroes, list, cells, [test](int id) {
        const Hero* hero = GetMainPlayer()->GetHeroById(uint32_t(id));
        return hero && test(*hero);
    });
}
GuideTarget cellOf(HeroTest test) {
    return cellOf("HeroMainCanvs.HeroListBoxCanvs.HeroListBox", "HeroCanvs_1|HeroCanvs_2|HeroCanvs_3", test);
}
const GuideTarget pupil = cellOf([](const Hero&hero) { return hero.GetBaseID() == Pupil; }),
                  teacher = cellOf("HeroDevourCanvs.ChoiceCanvs.HeroListBox", "HeroCanvs",
                                   [](const Hero&hero) { return hero.GetBaseID() == Teacher; }),
                  starter = cellOf(isReadyForStar), sleeper = cellOf(canWake);

const Hero* heroIn(const GuideTarget& cell) {
    const engine::Node* found = cell();
    return found ? GetMainPlayer()->GetHeroById(uint32_t(found->getTag())) : nullptr;
}

void showHero(const Hero* hero) {
    if (hero && !control(Heroes, "HeroInfoCanvs")()) HeroFrame::Instance()->ShowHeroInfo(hero);
}

// A text beside a part of the heroes' window.
GuideStep say(int text, const char* about, bool hand = false) {
    return guide::say(text, Heroes, about, hand);
}
GuideAction openPage(const char* selector) { return press(Heroes, std::string(Selector) + selector); }

bool hasTaught() {
    constexpr size_t experienced = 5;
    return GetMainPlayer()->GetHeroList().size() > experienced ||
           !findHero([](const Hero& hero) { return hero.GetBaseID() == Teacher; }) ||
           findHero([](const Hero& hero) { return hero.GetSkillLvl() > 1; });
}

constexpr int OpensHero = 1;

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
          {{.act =
                [] {
                    if (!control(Heroes, "HeroMainCanvs")()) HeroFrame::Instance()->ChangeTab(HeroTabList);
                },
            .text = TextThisIsMarta,
            .target = pupil,
            .hand = true,
            .panel = GuidePanel::Left,
            .npc = GuideNpcSame},
           {.name = OpensHero,
            .act = [] { showHero(heroIn(pupil)); },
            .target = control(Heroes, std::string(Selector) + "AttrCanvs")},
           after(openPage("AttrCanvs"), say(TextHerValues, "HeroInfoCanvs.BaseInfoCanvs.AttrCanvs")),
           say(TextHerStars, "HeroInfoCanvs.LeftCanvs.StarCanvs"),
           {.target = control(Heroes, std::string(Selector) + "TalentCanvs")},
           after(openPage("TalentCanvs"), say(TextHerTalent, "HeroInfoCanvs.BaseInfoCanvs.TalentCanvs")),
           {.target = control(Heroes, std::string(Selector) + "SkillInfoCanvs")},
           after(openPage("SkillInfoCanvs"), say(TextHerSkill, "HeroInfoCanvs.BaseInfoCanvs.SkillInfoCanvs")),
           say(TextHeroesTeach, "HeroInfoCanvs.BaseInfoCanvs.SkillInfoCanvs.UpgradeCanvs", WithHand),
           {.act = [] { HeroFrame::Instance()->ShowHeroDevour(); },
            .text = TextStrawFellow,
            .target = teacher,
            .hand = true,
            .panel = GuidePanel::Left,
            .npc = GuideNpcSame},
           after(
               [] {
                   if (const Hero* hero = heroIn(teacher))
                       HeroFrame::Instance()->choose(uint32_t(hero->GetID()));
               },
               say(TextLessonBegins, "HeroDevourCanvs.InfoCanvs.UpgradeCanvs", WithHand)),
           {.act = [] {
               HeroFrame::Instance()->DevourHeros();
               return GuideTurn::stay();
           }}}) {}

GuideBegin GuideFrameHeroDevour::begins() {
    if (!isMainCity()) return GuideBegin::Later;
    return hasTaught() ? GuideBegin::Learned : GuideBegin::Now;
}

void GuideFrameHeroDevour::CheckStep() {
    if (!isNext(OpensHero)) {
        if (hasTaught()) Close(true);
    } else if (control(Heroes, "HeroInfoCanvs")()) {
        _doStep();
    } else if (!control(Heroes, "HeroMainCanvs")()) {
        StepManager::Instance()->Pause();
    }
}

// --- Giving a hero another star

GuideFrameHeroPromotion::GuideFrameHeroPromotion()
    : IGuideFrame(Guide::HeroPromotion,
                  {{.text = TextAnotherStar, .target = starter, .hand = true, .panel = GuidePanel::Left},
                   {.act =
                        [this] {
                            const Hero* chosen = heroIn(starter);
                            m_hero = chosen ? uint32_t(chosen->GetID()) : 0;
                            showHero(chosen);
                        },
                    .target = control(Heroes, "HeroInfoCanvs.LeftCanvs.UpgradeCanvs")},
                   {.act =
                        [this] {
                            if (hero()) HeroPromotionFrame::Instance()->Show(hero());
                        },
                    .text = TextStarBrings,
                    .target = control(Promotion, "HeroPromotionCanvs.InfoCanvs.AtrCanvs"),
                    .panel = GuidePanel::Left},
                   {.text = TextStarTakes,
                    .target = control(Promotion, "HeroPromotionCanvs.InfoCanvs.TermCanvs.GuideCanvs"),
                    .panel = GuidePanel::Left},
                   {.text = TextPinItOn,
                    .target = control(Promotion, "HeroPromotionCanvs.InfoCanvs.TermCanvs.UpgradeCanvs"),
                    .hand = true,
                    .panel = GuidePanel::Left},
                   {.act = [this] {
                       const T_HeroInfo* row = hero() ? hero()->GetHeroInfo() : nullptr;
                       const Player& player = *GetMainPlayer();
                       if (row && player.GetMoney() >= row->NeedGold &&
                           int64_t(player.GetHonorPoint()) >= row->NeedHonor &&
                           playerDungeons->GetDungensStarSum() >= row->DungeonStar)
                           RequestUpgradeHeroStar(m_hero);
                       return GuideTurn::end();
                   }}}) {}

GuideBegin GuideFrameHeroPromotion::begins() {
    if (!isMainCity()) return GuideBegin::Later;
    if (findHero([](const Hero& hero) { return hero.GetLvl() > ReadyForStar; })) return GuideBegin::Learned;
    return control(Heroes, "HeroMainCanvs")() && findHero(isReadyForStar) ? GuideBegin::Now
                                                                          : GuideBegin::Later;
}

// --- Awakening

static void addAwakeningGuide() {
    add({.guide = Guide::HeroAwake,
         .steps = {{.text = TextSomebodyDreams, .target = sleeper, .hand = true, .panel = GuidePanel::Left},
                   {.act = [] { showHero(heroIn(sleeper)); },
                    .target = control(Heroes, "HeroInfoCanvs.LeftCanvs.UpgradeCanvs")},
                   after(
                       [] {
                           if (const Hero* hero = heroIn(sleeper)) HeroAwakeFrame::Instance()->Show(hero);
                       },
                       guide::say(TextWhenAwake, Awakening, "HeroAwakeCanvs.AtrCanvs")),
                   guide::say(TextHeBlinks, Awakening, "HeroAwakeCanvs.HeroCanvs"),
                   guide::say(TextWhatItTakes, Awakening, "HeroAwakeCanvs.TermCanvs")},
         .begins = [] {
             if (!isMainCity()) return GuideBegin::Later;
             if (GetMainPlayer()->IsHeroAwake()) return GuideBegin::Learned;
             return nowIf(control(Heroes, "HeroMainCanvs")() && findHero(canWake));
         }});
}

void InstallHeroGuides() {
    addAwakeningGuide();
    Screens::add("GuideFrameHeroDevour", [] { return GuideFrameHeroDevour::Instance(); });
    Screens::add("GuideFrameHeroPromotion", [] { return GuideFrameHeroPromotion::Instance(); });
}
