// Turns the pages of a list that the server keeps, and asks for one at a time.
//
//     <Canvas Name="PageCanvas" … W="420" H="66" Style="base/pager.xml"/>
//     m_pager.attach(this, get<D_Canvas>("PageCanvas"), [this](int page) { RequestRank(page); });
//     m_pager.ask(0);                      when the screen opens
//     m_pager.answered(m.page, m.pages);   when the page has come; then fill the list
#pragma once

#include <functional>

class BaseFrame;
class D_Canvas;

class Pager {
public:
    void attach(BaseFrame* frame, D_Canvas* buttons, std::function<void(int page)> request);
    // Also for a page that the player typed or searched: it is kept within the list. Nothing happens while an
    // answer is on its way.
    void ask(int page);
    void answered(int page, int pages);
    // After a lost link, and whenever the screen opens again.
    void forget() { m_pending = false; }

    int page() const { return m_page; }
    int pages() const { return m_pages; }
    bool isPending() const { return m_pending; }
    // From 1 on.
    int rank(int row, int rowsAPage = 10) const { return m_page * rowsAPage + row + 1; }

private:
    void refresh();

    D_Canvas* m_buttons = nullptr;
    std::function<void(int)> m_request;
    int m_page = 0, m_pages = 1;
    bool m_pending = false;
};
