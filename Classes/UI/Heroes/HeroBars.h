// How far a hero has come on his way to the next level.
#pragma once

#include <cstdint>
#include <string>

class Hero;

struct HeroBar {
    int value = 0, maximum = 0;
    bool full() const { return value >= maximum; }
    std::string text() const;
};

// At the last level both are full.
HeroBar HeroExpBar(uint16_t kind, int level, int64_t exp);
HeroBar HeroSkillBar(uint16_t kind, int level, int64_t exp);
int HeroSkillLevels(uint16_t kind);
int HeroSkillLevels(const Hero& hero);  // with what his fate adds

// The bar of a skill during lessons. It runs to what was learned; each level fills in twenty frames.
struct RunningBar {
    HeroBar (*barOf)(uint16_t kind, int level, int64_t exp);
    int level = 0;
    HeroBar bar = {};
    bool runs = false;

    void show(const Hero& pupil);  // at once
    bool isBehind(const Hero& pupil) const;
    void step(const Hero& pupil);  // in each frame while it runs
};
