// What all lists of heroes share: the filter for preferred ones, the backgrounds of portraits,
// and how a hero breathes.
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
struct T_HeroInfo;
namespace engine {
class Node;
}

// Without a button all heroes. The filter button counts its taps in its tag: 0 shows all of the player's
// heroes, 1 those that he prefers, in his own order, and the next tap starts again.
std::vector<Hero*> HeroFilterByPreference(D_Canvas* filter);
// The same for those who can stand at a building. Who is needed at another one isn't offered, unless he is
// preferred.
enum HeroPlace { AtSite = 1, AtTotem = 3 };
std::vector<Hero*> HeroFilterByType(D_Canvas* filter, HeroPlace place,
                                    const std::map<uint32_t, Hero*>& heroes);

// 1 to 3; the common one for all others.
void SetHeroBkgByRace(D_Image* image, int race);
// Only a race whose guardian has been woken shows its colours: on portraits, and as a badge of its own.
void SetHeroBkgByHero(D_Image* image, const Hero* hero);
void SetHeroBkg(D_Image* image, const T_HeroInfo* kind);
void SetHeroCampByHero(D_Image* image, const Hero* hero);
void SetHeroCamp(D_Image* image, const T_HeroInfo* kind);

// Fills "AwakeImg", "StarNumLabel", "StarImg" and "TopLevelImg": his stars, or how far he is on his way to
// the peak.
void ShowHeroStars(D_Canvas* canvas, const Hero* hero);
// The light in which he stands, by his quality.
std::string GetHeroStageLightResourse(int quality, bool awakened);
// The ribbon in the colour of his quality.
std::string GetHeroFlagResource(int quality);
// The large picture of a hero, breathing, in that light and with the glow of precious ones.
void ShowHeroOnStage(D_Image* figure, D_Image* stage, const T_HeroInfo& kind, Effects& glow);
// A slow stretch and back, each hero in his own time.
void PlayBreathingAnim(engine::Node* node);
