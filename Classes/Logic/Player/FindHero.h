#pragma once

#include <functional>

class Hero;

// The first of the player's heroes for whom `test` is true; null: none. (Player.cpp)
Hero* findHero(const std::function<bool(const Hero& hero)>& test);
