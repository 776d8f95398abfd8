#include "Classes/UI/Heroes/HeroLists.h"

#include <algorithm>

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Logic/Player/HeroPosts.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/Faces.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/actions/Actions.h"
#include "engine/base/Random.h"

namespace {

constexpr const char* qualityColours[] = {"green", "blue", "purple"};
static_assert(std::size(qualityColours) == QualityPurple + 1);

// Returns the race whose colours a hero has. 0: the race's guardian sleeps, or the hero never fights.
int shownRace(const Hero* hero) {
    const T_HeroInfo* kind = hero ? hero->GetHeroInfo() : nullptr;
    return kind && !kind->UnFight && hero->GetProtectorLv() && isRace(kind->Race) ? kind->Race : 0;
}
// For a kind of hero, the player's guardians count. Their level is 0 for a kind without a race.
int shownRace(const T_HeroInfo* kind) {
    return kind && !kind->UnFight && GetMainPlayer()->GetProtectorLvl(kind->Race) ? kind->Race : 0;
}

void showCamp(D_Image* image, int race) {
    if (race) image->SetImage("ui/res/Protector/icon_" + std::to_string(race) + ".png");
    image->setVisible(race != 0);
}

bool canHavePost(const Hero* hero) { return !hero->pet && hero->fights(); }

void sort(std::vector<Hero*>& heroes) { std::stable_sort(heroes.begin(), heroes.end(), SortHero); }

}  // namespace

std::vector<Hero*> HeroFilterByPreference(bool preferredOnly) {
    if (preferredOnly) return GetMainPlayer()->GetPreferenceHeroes();
    std::vector<Hero*> all;
    for (auto [id, hero] : GetMainPlayer()->GetHeroList()) all.push_back(hero);
    sort(all);
    return all;
}

std::vector<Hero*> HeroFilterByType(bool preferredOnly, HeroPost post,
                                    const std::map<uint32_t, Hero*>& heroes) {
    std::vector<Hero*> list;
    if (preferredOnly) {
        list = GetMainPlayer()->GetPreferenceHeroes();
        std::erase_if(list, [](const Hero* hero) { return !canHavePost(hero); });
        return list;
    }
    for (auto [id, hero] : heroes)
        if (canHavePost(hero) && !hero->tower && !(post == PorchPost ? hero->totem : hero->site))
            list.push_back(hero);
    sort(list);
    return list;
}

void SetHeroBkgByHero(D_Image* image, const Hero* hero) { SetHeroBkgByRace(image, shownRace(hero)); }
void SetHeroBkg(D_Image* image, const T_HeroInfo* kind) { SetHeroBkgByRace(image, shownRace(kind)); }
void SetHeroCampByHero(D_Image* image, const Hero* hero) { showCamp(image, shownRace(hero)); }
void SetHeroCamp(D_Image* image, const T_HeroInfo* kind) { showCamp(image, shownRace(kind)); }

void SetHeroBkgByRace(D_Image* image, int race) {
    image->SetImage(isRace(race) ? "ui/res/head_bk_" + std::to_string(race) + ".png" : "ui/res/head_bk.png");
}

void ShowHeroStars(D_Canvas* canvas, const Hero* hero) {
    const T_HeroInfo* kind = hero->GetHeroInfo();
    const TopLevelInfo* peak = hero->IsCanPeakLevel() && hero->GetTopLevel()
                                   ? heroBonusTables().GetTopLevelInfoByLvl(hero->GetTopLevel())
                                   : nullptr;
    const int stars = kind ? kind->Star : 0;
    canvas->Find<D_Label>("StarNumLabel")->SetText(std::to_string(peak ? peak->Lv : stars));
    canvas->Find("TopLevelImg")->setVisible(peak);
    canvas->Find("StarImg")->setVisible(!peak);
    auto* awakening = canvas->Find<D_Image>("AwakeImg");
    awakening->SetImage(GetHeroAwakeResources(kind ? kind->Awake : 0));
    awakening->setVisible(!peak);
}

void glowForPromotion(Effects& effects, engine::Node* star) {
    constexpr int glow[] = {17, 18};
    for (int effect : glow) effects.add(effect, star);
}

std::string GetHeroStageLightResourse(int quality, bool awakened) {
    if (quality < 0 || quality > QualityPurple) return "";
    const char* colour = quality == QualityPurple && awakened ? "org" : qualityColours[quality];
    return std::string("ui/res/hero/hero_bk_") + colour + ".png";
}

std::string GetHeroFlagResource(int quality) {
    const int known = std::clamp<int>(quality, QualityGreen, QualityPurple);
    return std::string("ui/res/hero/hero_flag_") + qualityColours[known] + ".png";
}

void ShowHeroOnStage(D_Image* figure, D_Image* stage, const T_HeroInfo& kind, Effects& glow) {
    constexpr int blueLight = 32, purpleLight = 33, awakenedLight = 85, purpleGlitter = 38;  // effects
    glow.stop();
    figure->SetImage(kind.Icon_a);
    PlayBreathingAnim(figure);
    stage->SetImage(GetHeroStageLightResourse(kind.Quality, kind.Awake));
    if (kind.Quality == QualityBlue) glow.add(blueLight, stage);
    if (kind.Quality == QualityPurple) glow.add(kind.Awake ? awakenedLight : purpleLight, stage);
    if (kind.Quality == QualityPurple && !kind.Awake) glow.add(purpleGlitter, figure);
}

void PlayBreathingAnim(engine::Node* node) {
    const float seconds = 1 + float(5 + engine::randomInt() % 20) / 100;  // 1.05 to 1.24
    const float height = 1 + float(5 + engine::randomInt() % 20) / 1000;  // 1.005 to 1.024 of the usual one
    node->stopActions();
    node->setScale(1);
    node->setAnchor({0.5f, 0});
    node->run(engine::RepeatForever::create(engine::Sequence::create(
        {engine::ScaleTo::create(seconds, 1, height), engine::ScaleTo::create(seconds, 1, 1)})));
}
