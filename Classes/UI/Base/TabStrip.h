// The row of tabs over the pages of a window.
//
//     m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2"}, {"GoodsCanvas", "HelpCanvas"});
//     m_tabs.onChoose([this](int tab) { … });     for more than turning the page
//     m_tabs.select(0);     tabs count from 0
//
// In the layout a tab is <Canvas Name="CanvasTab_1" … W="190" H="110" Touch="1" RectTouch="0,10,190,76"
// Style="base/tab.xml"/>.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

class BaseFrame;
class D_Canvas;

// The distance from a tab's upper edge to the lower edge of its label, in units of layouts. It depends on
// whether the tab is selected.
struct TabLook {
    float selected = 75, other = 75;
    // For tabs with a second label, "Label_1": the distances to the upper and the lower label, in place of
    // `selected` and `other`.
    float upperLabel = 0, lowerLabel = 0;
};
// Draws a tab as selected or not.
void showTab(D_Canvas* tab, bool selected, TabLook look = {});

class TabStrip {
public:
    TabStrip();
    ~TabStrip();

    // Finds the tabs and their pages by name in the screen's layout. Without `pages`, a tab only changes its
    // own look.
    void attach(BaseFrame* frame, const std::vector<std::string>& tabs,
                const std::vector<std::string>& pages = {});
    void setLook(TabLook look) { m_look = look; }
    // `tapped` is called instead of `select`, also for the tab that is already selected.
    void onChoose(std::function<void(int tab)> tapped) { m_tapped = std::move(tapped); }
    void select(int tab);                        // draws the tabs anew, and shows the page of this one
    int selected() const { return m_selected; }  // -1 at first

    void setText(int tab, uint32_t textId);
    void show(int tab, bool shown);
    int count() const { return int(m_tabs.size()); }
    D_Canvas* tab(int tab) const { return m_tabs[size_t(tab)]; }

private:
    std::vector<D_Canvas*> m_tabs, m_pages;
    std::function<void(int)> m_tapped;
    TabLook m_look;
    int m_selected = -1;
};
