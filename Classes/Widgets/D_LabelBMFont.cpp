#include "Classes/Widgets/D_LabelBMFont.h"

#include "Classes/Platform/base/Globals.h"

using namespace engine;

D_LabelBMFont* D_LabelBMFont::create(const std::string& text, const std::string& font, float width) {
    auto* label = autoreleased(new D_LabelBMFont);
    return label->init(text, font, width, 0) ? label : nullptr;
}

namespace {
bool isArabic(char32_t c) { return c >= 0x600 && c <= 0x76D; }

// Whether a character belongs to a part that keeps its order inside a line that reads from right to left.
bool isLeftToRight(char32_t c) { return !isArabic(c) && c != U' ' && c != U'\n' && c != U'(' && c != U')'; }
}  // namespace

std::u32string D_LabelBMFont::createArialLineStr(const std::u32string& text) {
    std::u32string result = text;
    for (size_t begin = 0; begin < text.size();) {
        size_t end = std::min(text.find(U'\n', begin), text.size());
        size_t at = end;
        for (size_t i = begin; i < end;) {
            size_t next = i + 1;
            while (isLeftToRight(text[i]) && next < end && isLeftToRight(text[next])) ++next;
            at -= next - i;
            for (size_t k = i; k < next; ++k) {
                char32_t c = text[k];
                result[at + k - i] = c == U'(' ? U')' : c == U')' ? U'(' : c;
            }
            i = next;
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
