// Gives books to a hero or pet: a shelf with the player's books that he can use, and a table for the few
// kinds that the player has chosen. A tap moves one book; a held finger moves several at a time. No more
// books are added once the hero can't learn from them.
//
//     m_books.attach(this, shelf, {.value = …, .room = …, .enough = text}, [this] { showPreview(); });
//     m_books.open(table, 3, books);
//     m_books.showShelf();
//     if (m_books.give(hero, TeachLevel)) playSound();
#pragma once

#include <functional>
#include <vector>

#include "Classes/Data/Goods.h"

class BaseFrame;
class D_Canvas;
class D_Control;
class D_ListBox;
struct T_ItemInfo;
enum E_UseItem : int32_t;

class BookFeeder {
public:
    struct Rules {
        std::function<int(uint16_t item)> value;  // experience from one book; 0: the hero can't use it
        std::function<int64_t()> room;            // experience that the hero can still learn
        int (*shown)(int value) = nullptr;        // converts the value if its label has another unit
        uint32_t enough = 0;                      // text if the player adds more than the hero can learn from
        std::function<void()> sayEnough = {};     // called in place of `enough`, if a text isn't sufficient
        // How many books each step moves while a finger holds one. `chosen`: how many of this kind are on the
        // table; `left`: how many can still be moved. By default a third of `left`, or 10 if fewer than 30
        // are left.
        int (*hurry)(int chosen, int left) = nullptr;
    };
    // The shelf's rows have an "ItemCanvs" with "IconImg", "AddNumLabel" and "NumLabel". `changed` is called
    // when the player has moved or given books.
    void attach(BaseFrame* frame, D_ListBox* shelf, Rules rules, std::function<void()> changed);
    // Shows an empty table with room for `kinds` kinds of books, and chooses the books for the shelf: those
    // that the player has and that have a `value`. `showShelf` shows them.
    void open(D_ListBox* table, int kinds, const std::vector<const T_ItemInfo*>& books);
    void showShelf();
    bool isShelfEmpty() const { return m_books.empty(); }

    int64_t pending() const;  // experience from the chosen books
    std::vector<ItemInfo> chosen() const;
    // Sends the chosen books, and clears the table. Returns false, and keeps them, if none is chosen or the
    // server hasn't answered the same request yet. `way` decides what `reader` is: see `E_UseItem`.
    bool give(int reader, E_UseItem way);

private:
    enum Way { ToTable, ToShelf };
    void onTapAndHold(D_Control* cell, Way way);
    // Moves one book, or several if `isHeld`.
    void move(uint16_t book, Way way, bool isHeld);
    void showTable();
    void show(D_Canvas* cell, uint16_t book, int count) const;

    BaseFrame* m_frame = nullptr;
    D_ListBox *m_shelf = nullptr, *m_table = nullptr;
    Rules m_rules;
    std::function<void()> m_changed;
    std::vector<ItemInfo> m_books;  // books on the shelf, with the number that is chosen
};
