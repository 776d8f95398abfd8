#include "Classes/UI/Base/PagedText.h"

#include "Classes/UI/Base/BaseFrame.h"

PagedText::~PagedText() = default;

void PagedText::attach(D_Canvas* canvas, const Names& names) {
    m_model = canvas->Find<D_Label>(names.label);
    m_text = QZScrollLabel::create(m_model);
    m_model->setVisible(false);
    canvas->Append(m_text, names.text);
    m_up = canvas->Find(names.up);
    m_down = canvas->Find(names.down);
    for (const bool forward : {true, false}) {
        D_Control* arrow = forward ? m_up.get() : m_down.get();
        onTap(arrow, this, [this, forward] { m_text->ScrollStep(forward); });
        arrow->setVisible(false);
    }
}

void PagedText::SetText(const std::string& text) {
    if (!m_text) return;
    m_text->follow(*m_model);
    const bool hasPages = m_text->SetText(text);
    m_up->setVisible(hasPages);
    m_down->setVisible(hasPages);
}
