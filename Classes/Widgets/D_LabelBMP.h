// A text in a bitmap font, whose lines are nearly as high as the control.
#pragma once

#include "Classes/Widgets/D_Control.h"

namespace engine {
class BitmapLabel;
}

class D_LabelBMP : public D_Control {
public:
    D_LabelBMP(float width, float height, const std::string& font = "font_1.fnt");
    ~D_LabelBMP() override;

    void SetText(const std::string& text);
    std::string GetText() const;
    const std::string& getFntFile() const { return m_font; }

private:
    engine::Ptr<engine::BitmapLabel> m_label;  // null if the font is missing
    std::string m_font;
};
