#include "Classes/Widgets/D_LabelBMFont.h"

#include <algorithm>

#include "Classes/Platform/base/Globals.h"
#include "engine/text/Alignment.h"

using namespace engine;

namespace {

bool isArabic(char32_t c) { return c >= 0x600 && c <= 0x76D; }

// Whether a character belongs to a part that keeps its order inside a line that reads from right to left.
bool isLeftToRight(char32_t c) { return !isArabic(c) && c != U' ' && c != U'\n' && c != U'(' && c != U')'; }

char32_t mirrored(char32_t c) {
    if (c == U'(') return U')';
    if (c == U')') return U'(';
    return c;
}

}  // namespace

D_LabelBMFont* D_LabelBMFont::create(const std::string& text, const std::string& font, float width) {
    auto* label = autoreleased(new D_LabelBMFont);
    return label->init(text, font, width, TextAlignment::Left) ? label : nullptr;
}

std::u32string D_LabelBMFont::createArialLineStr(const std::u32string& text) {
    std::u32string result = text;
    for (size_t begin = 0; begin < text.size();) {
        const size_t end = std::min(text.find(U'\n', begin), text.size());
        size_t place = end;  // the parts of a line are placed from its end to its beginning
        for (size_t part = begin; part < end;) {
            size_t next = part + 1;
            while (isLeftToRight(text[part]) && next < end && isLeftToRight(text[next])) ++next;
            place -= next - part;
            for (size_t i = part; i < next; ++i) result[place + i - part] = mirrored(text[i]);
            part = next;
        }
        begin = end + 1;
    }
    return result;
}

void D_LabelBMFont::updateLabel() {
    makeGlyphs(createLabelStr(wrappedText()));
    alignLines();
}

std::u32string D_LabelBMFont::createLabelStr(const std::u32string& text) {
    return IsArial() ? createArialLineStr(text) : text;
}
