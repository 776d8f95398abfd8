#include "engine/text/BitmapFont.h"

#include <cstdlib>

#include "engine/files/Files.h"
#include "engine/files/KnownPaths.h"

namespace engine {

namespace {

// A line of a font file, such as: char id=65 x=2 file="my font.png"
class Line {
public:
    explicit Line(std::string_view line) {
        size_t at = line.find_first_of(" \t\r");
        m_subject = line.substr(0, at);
        while (at < line.size()) {
            size_t begin = line.find_first_not_of(" \t\r", at);
            size_t equals = line.find('=', begin);
            if (begin == line.npos || equals == line.npos) break;
            const bool isQuoted = equals + 1 < line.size() && line[equals + 1] == '"';
            size_t value = isQuoted ? equals + 2 : equals + 1;
            at = std::min(line.find_first_of(isQuoted ? "\"" : " \t\r", value), line.size());
            m_values[line.substr(begin, equals - begin)] = line.substr(value, at - value);
            if (isQuoted) ++at;
        }
    }

    std::string_view subject() const { return m_subject; }  // the first word
    std::string text(std::string_view key) const {
        auto found = m_values.find(key);
        return found == m_values.end() ? std::string() : std::string(found->second);
    }
    int number(std::string_view key) const { return std::atoi(text(key).c_str()); }

private:
    std::string_view m_subject;
    std::map<std::string_view, std::string_view> m_values;
};

}  // namespace

BitmapFont* BitmapFont::load(const std::string& file) {
    static auto* fonts = new std::unordered_map<std::string, Ptr<BitmapFont>>;  // never released
    const std::string path = knownPath(file);
    if (path.empty()) return nullptr;
    if (auto known = fonts->find(path); known != fonts->end()) return known->second;
    auto font = Ptr<BitmapFont>::adopt(new BitmapFont);
    if (!font->parse(path)) return nullptr;
    fonts->emplace(path, font);
    return font;
}

bool BitmapFont::parse(const std::string& file) {
    auto bytes = readFile(file);
    if (!bytes) return false;
    std::string_view rest = *bytes;
    while (!rest.empty()) {
        size_t end = std::min(rest.find('\n'), rest.size());
        Line line(rest.substr(0, end));
        rest.remove_prefix(std::min(end + 1, rest.size()));
        if (line.subject() == "common") m_lineHeight = float(line.number("lineHeight"));
        if (line.subject() == "style") m_heavy = line.number("outline") > 0;
        if (line.subject() == "page" && !m_texture) {
            std::string picture = file.substr(0, file.find_last_of('/') + 1) + line.text("file");
            for (const char* ending : {"", ".pvr.ccz"})
                if (!m_texture) m_texture = TextureCache::load(picture + ending);
        }
        if (line.subject() == "char")
            m_glyphs[char32_t(line.number("id"))] = {.x = float(line.number("x")),
                                                     .y = float(line.number("y")),
                                                     .width = float(line.number("width")),
                                                     .height = float(line.number("height")),
                                                     .offsetX = float(line.number("xoffset")),
                                                     .offsetY = float(line.number("yoffset")),
                                                     .advance = float(line.number("xadvance"))};
        if (line.subject() == "kerning")
            m_kerning[{char32_t(line.number("first")), char32_t(line.number("second"))}] =
                float(line.number("amount"));
    }
    if (!m_texture || m_lineHeight <= 0) return false;
    // A damaged file may place glyphs outside of the picture.
    std::erase_if(m_glyphs, [this](const auto& entry) {
        const Glyph& g = entry.second;
        return g.x < 0 || g.y < 0 || g.width < 0 || g.height < 0 ||
               g.x + g.width > float(m_texture->getWidth()) || g.y + g.height > float(m_texture->getHeight());
    });
    return true;
}

const BitmapFont::Glyph* BitmapFont::glyph(char32_t character) const {
    auto found = m_glyphs.find(character);
    return found == m_glyphs.end() ? nullptr : &found->second;
}

float BitmapFont::kerning(char32_t first, char32_t second) const {
    auto found = m_kerning.find({first, second});
    return found == m_kerning.end() ? 0 : found->second;
}

}  // namespace engine
