#include "Classes/Widgets/D_LabelBMP.h"

#include "engine/text/Alignment.h"
#include "engine/text/BitmapLabel.h"

using namespace engine;

D_LabelBMP::D_LabelBMP(float width, float height, const std::string& font)
    : D_Control(CtrlLabelBMP), m_font(font) {
    setContentSize({width, height});
    m_label = BitmapLabel::create("t", font, width, TextAlignment::Centre);  // any letter, to measure a line
    if (!m_label) return;
    m_label->setAnchor({0, 0});
    constexpr float heightPart = 0.9f;  // how much of the control's height a line takes
    const float line = m_label->getContentSize().height;
    if (line > 0) m_label->setScale(heightPart * height / line);
    addChild(m_label);
}

D_LabelBMP::~D_LabelBMP() = default;

void D_LabelBMP::SetText(const std::string& text) {
    if (m_label) m_label->setText(text);
}

std::string D_LabelBMP::GetText() const { return m_label ? m_label->getText() : std::string(); }
