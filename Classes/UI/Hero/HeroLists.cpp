#include "Classes/UI/Hero/HeroLists.h"

#include <tuple>

#include "Classes/Data/Heroes.h"
#include "Classes/Widgets/D_Image.h"
#include "engine/actions/Actions.h"
#include "engine/base/Random.h"

bool SortHeroInfo(const T_HeroInfo* a, const T_HeroInfo* b) {
    auto rank = [](const T_HeroInfo& h) { return std::tuple(-h.Awake, -int(h.Quality), !h.UnFight, h.Id); };
    return rank(*a) < rank(*b);
}

void SetHeroBkgByRace(D_Image* image, int race) {
    const bool known = race >= 1 && race <= 3;
    image->SetImage(known ? "ui/res/head_bk_" + std::to_string(race) + ".png" : "ui/res/head_bk.png");
}

std::string GetHeroAwakeResources(int stage) {
    return stage >= 1 && stage <= 5 ? "ui/res/hero/awake" + std::to_string(stage) + ".png" : "";
}

void PlayBreathingAnim(engine::Node* node) {
    const float seconds = 1 + float(5 + engine::randomInt() % 20) / 100;
    const float height = 1 + float(5 + engine::randomInt() % 20) / 1000;
    node->stopActions();
    node->setScale(1);
    node->setAnchor({0.5f, 0});
    node->run(engine::RepeatForever::create(engine::Sequence::create(
        {engine::ScaleTo::create(seconds, 1, height), engine::ScaleTo::create(seconds, 1, 1)})));
}
