// A page of the hero window that shows what adds to a hero's values: one card for each source, with its
// values, its level, and a button that leads there. HeroSourceCards.cpp computes the cards.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "Classes/Data/HeroGrowth.h"

class BaseFrame;
class D_Canvas;
class D_ListBox;
class Hero;

enum HeroSource {
    SourceVerseLevel = 0,
    SourceVerses = 1,
    SourceSoulArms = 2,
    SourceRefining = 3,
    SourceSkins = 4,
    SourceFate = 5,
    SourceGuardian = 6,
    SourcePeak = 7,
    HeroSources_End
};

// What a card shows.
struct HeroSourceCard {
    // `Closed`: the hero can't get anything from the source, at least not yet.
    enum Status : uint8_t { Closed = 0, Empty = 1, Gives = 2 };
    enum Format : uint8_t { OfMost, Plus, PlusWithoutZeros };  // "3/10"; "+3"; "+3", without rows for zeros

    Status status = Closed;
    std::string hint;       // why the source gives nothing
    std::string level;      // current and highest level
    bool canRaise = false;  // shows the button that leads to the source
    Format format = OfMost;
    // What the source gives now and, for `OfMost`, what it can give at most: by `HeroBonus`.
    uint32_t now[HeroBonusCount] = {}, most[HeroBonusCount] = {};
};
// All sources: first the closed, then the empty ones, then those that give something. The list is drawn
// upwards, so that these are at its top.
std::vector<std::pair<HeroSource, HeroSourceCard>> heroSources(const Hero& hero);

class HeroSourcesPanel {
public:
    void attach(BaseFrame* frame, const std::string& canvas);  // `canvas`: the path of the page
    void setText();  // sets the texts that are the same for all heroes
    // Called when the player has tapped another hero, or the button that leads to a source.
    void onHero(std::function<void(uint32_t hero)> chosen) { m_chosen = std::move(chosen); }
    void onGo(std::function<void(HeroSource)> go) { m_go = std::move(go); }

    void show(uint32_t hero);
    void hide();
    bool isShown() const;

private:
    void showHeroes();
    void showCards(const Hero& hero);
    float showCard(HeroSource source, const HeroSourceCard& card, float y);

    BaseFrame* m_frame = nullptr;
    D_Canvas* m_page = nullptr;
    D_ListBox* m_heroes = nullptr;
    // The list's only entry: the cards, and above them the sum of what they give. So all of it scrolls.
    D_ListBox* m_scroll = nullptr;
    D_Canvas* m_cards = nullptr;
    std::function<void(uint32_t)> m_chosen;
    std::function<void(HeroSource)> m_go;
    uint32_t m_hero = 0;
};
