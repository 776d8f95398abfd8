#pragma once

#include <functional>

class Hero;

// The first of the player's heroes who passes; null when nobody does.
Hero* findHero(const std::function<bool(const Hero& hero)>& test);
