// Experience between two levels.
#pragma once

#include <cstdint>
#include <string>

class Hero;

struct HeroBar {
    int value = 0, maximum = 0;  // experience since the level began, and how much the level needs
    bool full() const { return value >= maximum; }
    std::string text() const;  // "120/400"
};

// `kind`: the kind of hero. `exp` is counted from the first level on. At the last level of the tables, these
// bars are full.
HeroBar HeroExpBar(uint16_t kind, int level, int64_t exp);
HeroBar HeroSkillBar(uint16_t kind, int level, int64_t exp);
int HeroSkillLevels(uint16_t kind);     // the highest level of the skill
int HeroSkillLevels(const Hero& hero);  // with the levels that his fate adds

// The bar of a skill during lessons. It runs up to what was learned, by about a twentieth of a level in each
// frame.
struct RunningBar {
    HeroBar (*barOf)(uint16_t kind, int level, int64_t exp);  // `HeroSkillBar`, or the same function for pets
    // The level and the bar that are shown now.
    int level = 0;
    HeroBar bar = {};
    bool runs = false;  // set by the screen after a lesson; `step` ends it

    void show(const Hero& pupil);            // shows the current value at once
    bool isBehind(const Hero& pupil) const;  // whether the pupil has learned more than the bar shows
    void step(const Hero& pupil);            // called in each frame while the bar runs
};
