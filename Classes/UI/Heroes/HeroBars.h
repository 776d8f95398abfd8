// Experience between two levels.
#pragma once

#include <cstdint>
#include <string>

class Hero;

struct HeroBar {
    int value = 0, maximum = 0;
    bool full() const { return value >= maximum; }
    std::string text() const;
};

// `exp` is counted from the first level on. At the last level of the tables, these bars are full.
HeroBar HeroExpBar(uint16_t kind, int level, int64_t exp);
HeroBar HeroSkillBar(uint16_t kind, int level, int64_t exp);
int HeroSkillLevels(uint16_t kind);     // the highest level of the skill
int HeroSkillLevels(const Hero& hero);  // with the levels that his fate adds

// The bar of a skill during lessons. It runs up to what was learned, by about a twentieth of a level in each
// frame.
struct RunningBar {
    HeroBar (*barOf)(uint16_t kind, int level, int64_t exp);
    int level = 0;
    HeroBar bar = {};
    bool runs = false;  // set by the screen after a lesson; `step` ends it

    void show(const Hero& pupil);  // shows the current value at once
    bool isBehind(const Hero& pupil) const;
    void step(const Hero& pupil);  // called in each frame while the bar runs
};
