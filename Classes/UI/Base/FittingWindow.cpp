#include "Classes/UI/Base/FittingWindow.h"

#include <algorithm>

#include "Classes/Widgets/D_Frame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"

void FittingWindow::attach(D_Frame* layout, const std::string& main,
                           const std::vector<std::string>& atLowerEdge, const D_ListBox* list) {
    m_layout = layout;
    m_list = list;
    m_height = layout->Height();
    m_aroundMain.attach(layout->GetRoot(), {main});
    m_inMain.attach(layout->GetRoot()->Find<D_Canvas>(main), atLowerEdge);
}

void FittingWindow::fit() {
    const float rows = m_list->GetTemplate()->getContentSize().height * float(std::max(m_list->Count(), 1));
    const float unused = std::max(0.f, m_list->getContentSize().height - rows);
    for (UpperPart* part : {&m_aroundMain, &m_inMain}) part->lower(unused / uiScaled(1));
    m_layout->SetSize(m_layout->Width(), m_height - int(unused));
    m_layout->Center();
}
