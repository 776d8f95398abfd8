#include "Classes/UI/Base/PagedText.h"

#include "Classes/UI/Base/BaseFrame.h"

namespace {
enum { Back, Forward };
}

void PagedText::attach(D_Canvas* canvas, const std::string& label, const std::string& name,
                       const std::string& up, const std::string& down) {
    m_model = canvas->Find<D_Label>(label);
    m_text = QZScrollLabel::create(m_model);
    m_model->setVisible(false);
    canvas->Append(m_text, name);
    m_up = canvas->Find(up);
    m_down = canvas->Find(down);
    m_up->setTag(Forward);
    m_down->setTag(Back);
    for (D_Control* arrow : {m_up.get(), m_down.get()}) {
        onTap(arrow, this, [this, arrow] { m_text->ScrollStep(arrow->getTag() == Forward); });
        arrow->setVisible(false);
    }
}

void PagedText::SetText(const std::string& text) {
    if (!m_text) return;
    m_text->follow(*m_model);
    bool longer = m_text->SetText(text);
    m_up->setVisible(longer);
    m_down->setVisible(longer);
}
