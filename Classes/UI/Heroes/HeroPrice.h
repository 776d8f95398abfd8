// What another star costs, coins, ribbons, and stars from the dungeons, and what it brings.
#pragma once

#include <string>

namespace engine {
class Node;
}
class BaseFrame;
class D_Canvas;
class Effects;
class Hero;
struct T_HeroInfo;

// Fills "MoneyLabel", "HonorLabel" and "StarLabel", red for what is missing. Returns false if
// ribbons or stars are; sparks can cover coins.
bool ShowHeroPrice(D_Canvas* canvas, const T_HeroInfo& kind);
// "CurNum" and "NewNum", green with its arrow only where the star changes something.
void ShowStarGain(D_Canvas* row, const std::string& before, const std::string& after);
// Asks for the star, and before that for what is missing.
void PayHeroStar(const Hero& hero, BaseFrame* screen);
// He has it: a wreath round his whole figure, or round his portrait.
enum StarWreath { WreathForFigure = 52, WreathForPortrait = 24240 };
void CheerNewStar(Effects& effects, engine::Node* hero, StarWreath wreath = WreathForFigure);
