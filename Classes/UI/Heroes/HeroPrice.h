// The price of another star for a hero in coins, ribbons and stars from dungeons, and what the star changes.
#pragma once

#include <cstdint>
#include <string>

namespace engine {
class Node;
}
class BaseFrame;
class D_Canvas;
class Effects;
class Hero;
struct T_HeroInfo;

constexpr uint32_t TextCostOfStar = 34122;  // the title of the price

// Whether the player has the ribbons and stars for the hero's next star. Coins aren't checked, since sparks
// can replace them.
bool hasRibbonsAndStars(const T_HeroInfo& kind);
// Fills "MoneyLabel", "HonorLabel" and "StarLabel", red where the player has too little. Returns
// `hasRibbonsAndStars`.
bool ShowHeroPrice(D_Canvas* canvas, const T_HeroInfo& kind);
// Fills "CurNum" and "NewNum". If the star changes the value, the new one is green; else it is white, and the
// arrow is grey.
void ShowStarGain(D_Canvas* row, const std::string& before, const std::string& after);
// Requests the star. If coins are missing, asks first whether to replace them; if anything else is, tells the
// player.
void PayHeroStar(const Hero& hero, BaseFrame* screen);
// Shows a wreath around the hero after he has got a star: around his whole figure, or his portrait. The
// values are ids of effects.
enum StarWreath { WreathForFigure = 52, WreathForPortrait = 24240 };
void CheerNewStar(Effects& effects, engine::Node* hero, StarWreath wreath = WreathForFigure);
