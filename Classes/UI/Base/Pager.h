// Turns the pages of a list that the server keeps, and asks for one at a time.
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
    void attach(BaseFrame* frame, D_Canvas* buttons, std::function<void(int page)> request);
    // Kept within the list, once it is known how long that is. Nothing happens while an answer is on its way.
    void ask(int page);
    // The server chooses: for rankings, the page on which the player stands. Requests page -1.
    void requestOwnPage();
    void answered(int page, int pages);
    // Whenever the screen opens again.
    void forget();
    // Nothing was asked after all: the page stays, and others can be asked for.
    void stay();
    // A list that changes all the time: its ends can be asked for again.
    void keepArrowsEnabled() { m_keepsTurning = true; }

    int page() const { return m_page; }
    int pages() const { return m_pages; }  // 0 until the first answer
    bool isPending() const { return m_lock.isTaken(); }
    // From 1 on.
    int rank(int row, int rowsAPage = 10) const { return m_page * rowsAPage + row + 1; }

private:
    void search();
    void refresh();

    D_Canvas* m_buttons = nullptr;
    D_EditBox* m_typed = nullptr;
    std::function<void(int)> m_request;
    int m_page = 0, m_pages = 0;
    bool m_keepsTurning = false;
    RequestLock m_lock;
};
