// The engine's bitmap text, with lines that read from right to left in Arabic (in names: `Arial`).
#pragma once

#include <string>

#include "engine/text/BitmapLabel.h"

class D_LabelBMFont : public engine::BitmapLabel {
public:
    // Null if the font is missing. `width`: the greatest width of a line, before the label's scale; 0: no
    // limit.
    static D_LabelBMFont* create(const std::string& text, const std::string& font, float width);

    void updateLabel() override;

    // Puts each line into drawing order: words from right to left, Latin words and numbers as they are read.
    static std::u32string createArialLineStr(const std::u32string& text);
    // Puts the lines into drawing order if the language is Arabic, and leaves them as they are otherwise.
    static std::u32string createLabelStr(const std::u32string& text);
};
