// Shared by lists of heroes: which heroes they have, the backgrounds of portraits, and the breathing
// animation.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "Classes/Logic/Object/HeroOrder.h"

class D_Canvas;
class D_Image;
class Effects;
class Hero;
enum HeroPost : uint8_t;  // defined in HeroPosts.h
struct T_HeroInfo;
namespace engine {
class Node;
}

// The player's heroes, or only the preferred ones in the player's order.
std::vector<Hero*> HeroFilterByPreference(bool preferredOnly);
// Those of `heroes` who can get this post: heroes in towers or with the other kind of post are left out. If
// `preferredOnly`, all preferred heroes of the player who fight are returned, whatever posts they have.
std::vector<Hero*> HeroFilterByType(bool preferredOnly, HeroPost post,
                                    const std::map<uint32_t, Hero*>& heroes);

// Races 1 to 3 have backgrounds of their own; all others get the common one.
void SetHeroBkgByRace(D_Image* image, int race);
// A hero only has the colours and badge of his race if its guardian is awake.
void SetHeroBkgByHero(D_Image* image, const Hero* hero);
void SetHeroBkg(D_Image* image, const T_HeroInfo* kind);
void SetHeroCampByHero(D_Image* image, const Hero* hero);
void SetHeroCamp(D_Image* image, const T_HeroInfo* kind);

// Fills "AwakeImg", "StarNumLabel", "StarImg" and "TopLevelImg" with the hero's stars, or if he has a peak
// level, with the number of that peak.
void ShowHeroStars(D_Canvas* canvas, const Hero* hero);
// Lets a star glow, as a sign that the hero can be promoted.
void glowForPromotion(Effects& effects, engine::Node* star);
// The picture of the light behind a hero, by his quality; empty if the quality is unknown.
std::string GetHeroStageLightResourse(int quality, bool awakened);
// The picture of the ribbon in the colour of a hero's quality.
std::string GetHeroFlagResource(int quality);
// Shows a hero's large picture with the breathing animation, the light behind him, and a glow for blue and
// purple heroes.
void ShowHeroOnStage(D_Image* figure, D_Image* stage, const T_HeroInfo& kind, Effects& glow);
// Stretches the picture slowly and back, as if the hero breathed, with a random pace and height.
void PlayBreathingAnim(engine::Node* node);
