// Turns the pages of a long list, and requests one page at a time.
//
//     <Canvas Name="PageCanvas" … W="420" H="64" Style="base/pager.xml"/>
//     m_pager.attach(this, get<D_Canvas>("PageCanvas"), [this](int page) { RequestRank(page); });
//     m_pager.ask(0);                      when the screen opens
//     m_pager.answered(m.page, m.pages);   when the page has come; then fill the list
//
// With Style="base/pager.xml;base/pager_search.xml", 600 wide, the player can also type a page's number.
#pragma once

#include <functional>

#include "Classes/Net/RequestLock.h"

class BaseFrame;
class D_Canvas;
class D_EditBox;

class Pager {
public:
    static constexpr int RowsAPage = 10;  // in most lists

    void attach(BaseFrame* frame, D_Canvas* buttons, std::function<void(int page)> request);
    // Requests a page, the last one at most if the number of pages is known. While an answer is awaited, it
    // does nothing.
    void ask(int page);
    // Requests page -1. Most rankings of players then show the page with the player himself.
    void requestOwnPage();
    void answered(int page, int pages);  // `page` counts from 0
    // Forgets the page and the number of pages, for example when the screen opens again.
    void forget();
    // Called if `request` has sent nothing, or if the server has refused: the page stays, and others can be
    // requested.
    void cancelRequest();
    // Lets the arrows work on the first and last page, too, for lists that change all the time.
    void keepArrowsEnabled() { m_keepsTurning = true; }

    int page() const { return m_page; }
    int pages() const { return m_pages; }  // 0: not known yet
    bool isPending() const { return m_lock.isTaken(); }
    // The rank in a row of this page; the first is 1.
    int rank(int row, int rowsAPage = RowsAPage) const { return m_page * rowsAPage + row + 1; }
    // How many pages a list of `rows` has.
    static constexpr int pagesFor(int rows, int rowsAPage = RowsAPage) {
        return (rows + rowsAPage - 1) / rowsAPage;
    }

private:
    void search();
    void refresh();

    D_Canvas* m_buttons = nullptr;
    D_EditBox* m_typed = nullptr;  // the input for a page's number; null if the layout has none
    std::function<void(int)> m_request;
    int m_page = 0, m_pages = 0;
    bool m_keepsTurning = false;  // see `keepArrowsEnabled`
    RequestLock m_lock;           // taken while an answer is awaited
};
