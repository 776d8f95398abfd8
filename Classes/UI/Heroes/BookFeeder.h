// Books for a hero: the shelf with all that he could use, and the few kinds that lie on his table. A tap
// moves one, a held finger hurries, and he never gets more than he can learn from.
//
//     m_books.attach(this, shelf, {.value = …, .room = …, .enough = text}, [this] { showPreview(); });
//     m_books.open(table, 3, books);
//     if (m_books.give(hero, way)) playSound();
#pragma once

#include <functional>
#include <vector>

#include "Classes/Data/Goods.h"

class BaseFrame;
class D_Canvas;
class D_Control;
class D_ListBox;
struct T_ItemInfo;

class BookFeeder {
public:
    struct Rules {
        std::function<int(uint16_t item)> value;  // what one gives; 0 for what he can't use
        std::function<int64_t()> room;            // what he can still learn
        int (*shown)(int value) = nullptr;        // where the value is written in another measure
        uint32_t enough = 0;                      // said when the table holds that much
        std::function<void()> sayEnough = {};     // where that takes more than a text
        // How many a held finger moves, of those that are chosen and of those that are left.
        int (*hurry)(int chosen, int left) = nullptr;
    };
    // Rows hold "ItemCanvs" with "IconImg", "AddNumLabel" and "NumLabel".
    void attach(BaseFrame* frame, D_ListBox* shelf, Rules rules, std::function<void()> changed);
    // The table is empty at first.
    void open(D_ListBox* table, int kinds, const std::vector<const T_ItemInfo*>& books);
    void showShelf();
    bool isShelfEmpty() const { return m_books.empty(); }

    int64_t pending() const;  // what the chosen ones give
    std::vector<ItemInfo> chosen() const;
    // Then the table is empty. False when there were none, or the servers haven't answered the same gift yet: then
    // they stay there.
    bool give(int reader, int way);

private:
    void onTapAndHold(D_Control* cell, bool adds);
    void move(uint16_t book, bool adds, bool fast);
    void showTable();
    void show(D_Canvas* cell, uint16_t book, int count) const;

    BaseFrame* m_frame = nullptr;
    D_ListBox *m_shelf = nullptr, *m_table = nullptr;
    Rules m_rules;
    std::function<void()> m_changed;
    std::vector<ItemInfo> m_books;  // with the count that is chosen
};
