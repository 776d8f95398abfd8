#include "Classes/UI/Heroes/BookFeeder.h"

#include <algorithm>

#include "Classes/Data/Items.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Common/ItemCanvas.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

constexpr uint32_t TextNoMore = 40082;

int owned(uint16_t book) { return CItemMgr::Instance()->GetItemNumByID(book); }

// How many books each step usually moves while a finger holds one: a third of those that are left, or ten if
// there are fewer than 30.
int usualHurry(int left) { return left < 30 ? 10 : left / 3; }

}  // namespace

void BookFeeder::attach(BaseFrame* frame, D_ListBox* shelf, Rules rules, std::function<void()> changed) {
    m_frame = frame;
    m_shelf = shelf;
    m_rules = std::move(rules);
    m_changed = std::move(changed);
}

void BookFeeder::open(D_ListBox* table, int kinds, const std::vector<const T_ItemInfo*>& books) {
    m_table = table;
    m_books.clear();
    for (const T_ItemInfo* book : books)
        if (owned(book->Id) > 0 && m_rules.value(book->Id)) m_books.push_back({book->Id, 0});
    m_table->Build(kinds);
    for (int i = 0; i < m_table->Count(); ++i) onTapAndHold(m_table->Data(i)->Find("ItemCanvs"), ToShelf);
    showTable();
}

void BookFeeder::onTapAndHold(D_Control* cell, Way way) {
    const auto moveBook = [this, cell, way](bool isHeld) { move(uint16_t(cell->getTag()), way, isHeld); };
    cell->RemoveAllEvent();
    onTap(cell, m_frame, [=] { moveBook(false); });
    cell->AppendEvent(EvtHeld, engine::bind(m_frame, [=](D_Control*) { moveBook(true); }));
}

// Fills a cell of the shelf or the table, or empties it if `book` is 0. The cell's tag is the id of its book.
void BookFeeder::show(D_Canvas* cell, uint16_t book, int count) const {
    for (const char* part : {"IconImg", "AddNumLabel", "NumLabel"}) cell->Show(part, book);
    cell->setTag(book);
    if (!book) return;
    cell->Find<D_ItemCanvas>("IconImg")->SetItem(book, D_ItemCanvas::Icon | D_ItemCanvas::Quality);
    const int value = m_rules.value(book);
    cell->SetText("AddNumLabel", formatText("+%d", m_rules.shown ? m_rules.shown(value) : value));
    cell->SetText("NumLabel", timesText(count));
}

void BookFeeder::showShelf() {
    std::erase_if(m_books, [](const ItemInfo& book) { return owned(book.id) < 1; });
    m_shelf->Build(int(m_books.size()));
    for (int i = 0; i < m_shelf->Count(); ++i) {
        const ItemInfo& book = m_books[size_t(i)];
        auto* cell = m_shelf->Data(i)->Find<D_Canvas>("ItemCanvs");
        show(cell, book.id, owned(book.id) - book.count);
        onTapAndHold(cell, ToTable);
    }
}

void BookFeeder::showTable() {
    const std::vector<ItemInfo> books = chosen();
    for (int i = 0; i < m_table->Count(); ++i) {
        const ItemInfo book = size_t(i) < books.size() ? books[size_t(i)] : ItemInfo();
        show(m_table->Data(i)->Find<D_Canvas>("ItemCanvs"), book.id, book.count);
    }
}

std::vector<ItemInfo> BookFeeder::chosen() const {
    std::vector<ItemInfo> books = m_books;
    std::erase_if(books, [](const ItemInfo& book) { return !book.count; });
    return books;
}

int64_t BookFeeder::pending() const {
    int64_t sum = 0;
    for (const ItemInfo& book : m_books) sum += int64_t(book.count) * m_rules.value(book.id);
    return sum;
}

bool BookFeeder::give(int reader, E_UseItem way) {
    if (!RequestUseItem(reader, way, chosen())) return false;
    for (ItemInfo& book : m_books) book.count = 0;
    showTable();
    m_changed();
    return true;
}

void BookFeeder::move(uint16_t id, Way way, bool isHeld) {
    const bool adds = way == ToTable;
    const auto book = std::ranges::find(m_books, id, &ItemInfo::id);
    if (!id || book == m_books.end()) return;
    book->count = uint16_t(std::min<int>(book->count, owned(id)));  // the player may have fewer by now
    const int64_t room = m_rules.room() - pending();
    // If the table has no free cell for another kind of book, none is moved.
    if (adds && !book->count && int(chosen().size()) >= m_table->Count()) return;
    if (adds && room <= 0) return m_rules.sayEnough ? m_rules.sayEnough() : say(m_rules.enough);
    const int left = adds ? owned(id) - book->count : book->count;
    if (left <= 0) {
        if (adds) say(TextNoMore);
        return;
    }
    const int value = m_rules.value(id);
    const int hurry = m_rules.hurry ? m_rules.hurry(book->count, left) : usualHurry(left);
    int step = std::min(isHeld ? hurry : 1, left);
    // The last book may have more experience than the hero can still learn.
    if (adds) step = int(std::min<int64_t>(step, (room + value - 1) / value));
    book->count = uint16_t(book->count + (adds ? step : -step));
    for (int i = 0; i < m_shelf->Count(); ++i)
        if (auto* cell = m_shelf->Data(i)->Find<D_Canvas>("ItemCanvs"); cell->getTag() == id)
            cell->SetText("NumLabel", timesText(owned(id) - book->count));
    showTable();
    m_changed();
}
