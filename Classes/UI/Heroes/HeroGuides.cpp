// Inside the heroes' screen: what there is to know about a hero and how he learns from another, and his next
// star.
#include <algorithm>

#include "Classes/Data/Heroes.h"
#include "Classes/Logic/Dungeons/Dungeons.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/Heroes/HeroPromotionFrame.h"

using namespace guide;

namespace {

constexpr uint16_t Pupil = 211, Teacher = 503;
constexpr uint32_t ReadyForStar = 20;
constexpr const char *Heroes = "HeroFrame", *Promotion = "HeroPromotionFrame";
constexpr const char *Cells = "HeroCanvs_1|HeroCanvs_2|HeroCanvs_3",
                     *Selector = "HeroInfoCanvs.BaseInfoCanvs.SkillChangeCanvs.";

template <class Test>
Hero* findHero(Test test) {
    for (const auto& [id, hero] : GetMainPlayer()->GetHeroList())
        if (test(*hero)) return hero;
    return nullptr;
}
Hero* heroOf(uint16_t kind) {
    return findHero([kind](const Hero& hero) { return hero.GetBaseID() == kind; });
}
Hero* readyForStar() {
    return findHero([](const Hero& hero) { return hero.GetLvl() == ReadyForStar; });
}

GuideTarget cellOf(Hero* (*find)()) {
    return [find]() -> engine::Node* {
        const Hero* hero = find();
        return hero ? row(Heroes, "HeroMainCanvs.HeroListBoxCanvs.HeroListBox", Cells, hero->GetID())()
                    : nullptr;
    };
}
Hero* pupil() { return heroOf(Pupil); }

void showHero(const Hero* hero) {
    if (hero && !control(Heroes, "HeroInfoCanvs")()) HeroFrame::Instance()->ShowHeroInfo(hero);
}

// Words beside a part of the heroes' screen.
GuideStep say(int text, const char* about, bool hand = false) {
    return guide::say(text, Heroes, about, hand);
}
GuideAction openPage(const char* selector) { return press(Heroes, std::string(Selector) + selector); }

bool hasTaught() {
    constexpr size_t experienced = 5;
    return GetMainPlayer()->GetHeroList().size() > experienced || !heroOf(Teacher) ||
           findHero([](const Hero& hero) { return hero.GetSkillLvl() > 1; });
}

constexpr int OpensHero = 1, Over = 12;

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
};

}  // namespace

// --- One learns from another

GuideFrameHeroDevour::GuideFrameHeroDevour()
    : IGuideFrame(
          Guide::HeroDevour,
          {{.act =
                [] {
                    if (!control(Heroes, "HeroMainCanvs")()) HeroFrame::Instance()->ChangeTab(HeroTabList);
                },
            .text = 37032,
            .target = cellOf(pupil),
            .hand = true,
            .panel = GuidePanel::Left,
            .npc = GuideNpcSame},
           {.act = [] { showHero(pupil()); }, .target = control(Heroes, std::string(Selector) + "AttrCanvs")},
           after(openPage("AttrCanvs"), say(37033, "HeroInfoCanvs.BaseInfoCanvs.AttrCanvs")),
           say(37034, "HeroInfoCanvs.LeftCanvs.StarCanvs"),
           {.target = control(Heroes, std::string(Selector) + "TalentCanvs")},
           after(openPage("TalentCanvs"), say(37054, "HeroInfoCanvs.BaseInfoCanvs.TalentCanvs")),
           {.target = control(Heroes, std::string(Selector) + "SkillInfoCanvs")},
           after(openPage("SkillInfoCanvs"), say(37035, "HeroInfoCanvs.BaseInfoCanvs.SkillInfoCanvs")),
           say(37036, "HeroInfoCanvs.BaseInfoCanvs.SkillInfoCanvs.UpgradeCanvs", true),
           {.act = [] { HeroFrame::Instance()->ShowHeroDevour(); },
            .text = 37037,
            .target =
                [] {
                    const Hero* teacher = heroOf(Teacher);
                    return row(Heroes, "HeroDevourCanvs.ChoiceCanvs.HeroListBox", "HeroCanvs",
                               teacher ? teacher->GetID() : 0)();
                },
            .hand = true,
            .panel = GuidePanel::Left,
            .npc = GuideNpcSame},
           after(
               [] {
                   if (const Hero* teacher = heroOf(Teacher))
                       HeroFrame::Instance()->choose(uint32_t(teacher->GetID()));
               },
               say(37038, "HeroDevourCanvs.InfoCanvs.UpgradeCanvs", true)),
           {.act = [] {
               HeroFrame::Instance()->DevourHeros();
               return GuideTurn::stay();
           }}}) {}

GuideBegin GuideFrameHeroDevour::begins() {
    if (!isMainCity()) return GuideBegin::Later;
    return hasTaught() ? GuideBegin::Learned : GuideBegin::Now;
}

void GuideFrameHeroDevour::CheckStep() {
    if (m_step != OpensHero) {
        if (hasTaught()) goTo(Over);
    } else if (control(Heroes, "HeroInfoCanvs")()) {
        _doStep();
    } else if (!control(Heroes, "HeroMainCanvs")()) {
        StepManager::Instance()->Pause();
    }
}

// --- Another star

GuideFrameHeroPromotion::GuideFrameHeroPromotion()
    : IGuideFrame(Guide::HeroPromotion,
                  {{.text = 45334, .target = cellOf(readyForStar), .hand = true, .panel = GuidePanel::Left},
                   {.act = [] { showHero(readyForStar()); },
                    .target = control(Heroes, "HeroInfoCanvs.LeftCanvs.UpgradeCanvs")},
                   {.act =
                        [] {
                            if (const Hero* hero = readyForStar()) HeroPromotionFrame::Instance()->Show(hero);
                        },
                    .text = 45335,
                    .target = control(Promotion, "HeroPromotionCanvs.InfoCanvs.AtrCanvs"),
                    .panel = GuidePanel::Left},
                   {.text = 45336,
                    .target = control(Promotion, "HeroPromotionCanvs.InfoCanvs.TermCanvs.GuideCanvs"),
                    .panel = GuidePanel::Left},
                   {.text = 45337,
                    .target = control(Promotion, "HeroPromotionCanvs.InfoCanvs.TermCanvs.UpgradeCanvs"),
                    .hand = true,
                    .panel = GuidePanel::Left},
                   {.act = [] {
                       const Hero* hero = readyForStar();
                       const T_HeroInfo* row = hero ? hero->GetHeroInfo() : nullptr;
                       const Player& player = *GetMainPlayer();
                       if (row && player.GetMoney() >= row->NeedGold &&
                           int64_t(player.GetHonorPoint()) >= row->NeedHonor &&
                           playerDungeons->GetDungensStarSum() >= row->DungeonStar)
                           RequestUpgradeHeroStar(uint32_t(hero->GetID()));
                       return GuideTurn::end();
                   }}}) {}

GuideBegin GuideFrameHeroPromotion::begins() {
    if (!isMainCity()) return GuideBegin::Later;
    if (findHero([](const Hero& hero) { return hero.GetLvl() > ReadyForStar; })) return GuideBegin::Learned;
    return control(Heroes, "HeroMainCanvs")() && readyForStar() ? GuideBegin::Now : GuideBegin::Later;
}

void InstallHeroGuides() {
    Screens::add("GuideFrameHeroDevour", [] { return GuideFrameHeroDevour::Instance(); });
    Screens::add("GuideFrameHeroPromotion", [] { return GuideFrameHeroPromotion::Instance(); });
}
