// What heroes learn from books: one lesson raises their level, the other their skill. `HeroHandleFrame` shows
// the lessons.
#pragma once

#include <cstdint>
#include <vector>

#include "Classes/Platform/base/ScreenTabs.h"
#include "Classes/UI/Heroes/HeroBars.h"

class D_Canvas;
class Hero;
struct T_HeroInfo;
struct T_ItemInfo;
enum E_UseItem : int32_t;

// How far a hero is, and how far the chosen books take him.
struct BookProgress {
    int level, levelAfter;  // the level of the hero or his skill, now and with the chosen books
    HeroBar bar, barAfter;
    int64_t room;        // experience that he can still learn; the chosen books aren't subtracted
    uint32_t limitText;  // text for a hero who can't learn more
    bool needsStar;      // whether he needs another star before he can learn more
};

struct BookLesson {
    E_UseItem way;        // how the server is told to use the books
    int slots;            // how many kinds of books the player can choose at once
    uint32_t emptyShelf;  // text for a player without books: where he gets some

    // All books for the lesson, in the order of the shelf.
    virtual std::vector<const T_ItemInfo*> books() const = 0;
    virtual bool isPrecious(const T_ItemInfo& book) const = 0;  // whether the player is asked before its use
    // The experience that the reader gets from a book; 0: he can't use it.
    virtual int valueOf(const T_ItemInfo& book, const Hero& reader) const = 0;
    // `chosen`: experience from the chosen books.
    virtual BookProgress progress(const Hero& hero, int64_t chosen) const = 0;
    // Shows what only this lesson's view has.
    virtual void show(D_Canvas* view, const Hero& hero, const BookProgress& progress) const = 0;

protected:
    ~BookLesson() = default;
};

const BookLesson& bookLesson(E_HeroHandle mode);

// The skill experience that a hero gets from a teacher who is used up, or from that teacher's keepsake.
int knowledge(const T_HeroInfo& teacher, const Hero& pupil);

// --- For all windows in which a hero learns

// Fills "IconImg", "HeadBkImg", "LvlLabel" with the hero's name, and his stars.
void showReader(D_Canvas* portrait, const Hero& hero);
// Writes "+5" into a label, or hides it if there is no gain.
void showGain(D_Canvas* canvas, const char* label, int64_t gain);
// Fills a progress bar.
void showBar(D_Canvas* canvas, const char* name, const HeroBar& bar);
// Enables a button, or disables it and makes its background grey.
void enableButton(D_Canvas* button, bool on);
