// What all lists of heroes share: their order, the backgrounds of portraits, and how a hero breathes. What
// depends on an owned hero's values comes with the hero record.
#pragma once

#include <string>

class D_Image;
struct T_HeroInfo;
namespace engine {
class Node;
}

// Awakened and precious kinds first, fighters after those who never fight.
bool SortHeroInfo(const T_HeroInfo* a, const T_HeroInfo* b);

// 1 to 3; the common one for all others.
void SetHeroBkgByRace(D_Image* image, int race);
// Empty for a hero who isn't awakened.
std::string GetHeroAwakeResources(int stage);
// A slow stretch and back, each hero in his own time.
void PlayBreathingAnim(engine::Node* node);
