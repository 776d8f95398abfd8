/*
 * Pairs tabs and pages by their order in the two name lists, so the tab with index 1 turns to the
 * page with index 1. A tap reaches select directly unless a handler is set; select then redraws
 * the tabs and switches the pages.
 */
#include "Classes/UI/Base/TabStrip.h"

#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"

namespace {
constexpr engine::Color3 Selected{255, 255, 255}, Other{205, 205, 205};
}  // namespace

TabStrip::TabStrip() = default;
TabStrip::~TabStrip() = default;

void TabStrip::attach(BaseFrame* frame, const std::vector<std::string>& tabs,
                      const std::vector<std::string>& pages) {
    for (const std::string& name : tabs) {
        // Read before the push, so the first tab gets 0. The tap handler keeps this pointer, so
        // the strip must not move or die while its tabs can be tapped.
        const int number = count();
        m_tabs.push_back(frame->get<D_Canvas>(name));
        ::onTap(m_tabs.back(), frame, [this, number] {
            // Checked at the tap, so onChoose also works after attach.
            if (m_tapped)
                m_tapped(number);
            else
                select(number);
        });
    }
    for (const std::string& name : pages) m_pages.push_back(frame->get<D_Canvas>(name));
}

void showTab(D_Canvas* tab, bool selected, TabLook look) {
    tab->Show("ImgSelected", selected);
    tab->Show("Img", !selected);
    auto* label = tab->Find<D_Label>("Label");
    label->SetColor(selected ? Selected : Other);
    const auto place = [tab](D_Control* control, float fromTop) {
        // Y grows upwards: if uiScaled leaves 75 as it is, a tab 110 high has its label at 35.
        control->setPositionY(float(tab->Height()) - uiScaled(fromTop));
    };
    D_Control* secondLabel = tab->GetControl("Label_1");
    if (secondLabel && look.lowerLabel > 0) {
        place(label, look.upperLabel);
        place(secondLabel, look.lowerLabel);
    } else {
        place(label, selected ? look.selected : look.other);
    }
}

void TabStrip::select(int tab) {
    m_selected = tab;
    for (int i = 0; i < count(); ++i) showTab(m_tabs[size_t(i)], i == tab, m_look);
    // An index without a page hides all pages.
    for (size_t i = 0; i < m_pages.size(); ++i) m_pages[i]->setVisible(int(i) == tab);
}

void TabStrip::setText(int tab, uint32_t textId) {
    if (tab < count()) m_tabs[size_t(tab)]->SetText("Label", textId);
}
void TabStrip::show(int tab, bool shown) {
    if (tab < count()) m_tabs[size_t(tab)]->setVisible(shown);
}
