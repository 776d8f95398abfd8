#include "Classes/Widgets/LayoutAttributes.h"

#include <cstdlib>
#include <set>

#include "Classes/Widgets/D_UI.h"

using namespace engine;

float LayoutAttributes::length(const char* name) const { return uiScaled(float(integer(name))); }

std::optional<Picture> LayoutAttributes::picture(const char* name) const { return toPicture(text(name)); }

Picture LayoutAttributes::pictureOrFile(const char* name) const {
    return picture(name).value_or(Picture{ImgFile, text(name)});
}

std::vector<Picture> LayoutAttributes::pictures(const char* name) const {
    std::vector<Picture> result;
    for (const std::string& piece : SplitStr(text(name), ';'))
        if (auto picture = toPicture(piece)) result.push_back(*picture);
    return result;
}

std::optional<Color3> LayoutAttributes::color(const char* name) const {
    const auto parts = SplitStr(text(name), ',');
    if (parts.size() != 3) return {};
    const auto byte = [&](int i) { return uint8_t(std::atoi(parts[i].c_str())); };
    return Color3{byte(0), byte(1), byte(2)};
}

std::optional<Rect> LayoutAttributes::rect(const char* name) const {
    const auto parts = SplitStr(text(name), ',');
    if (parts.size() != 4) return {};
    const auto pixels = [&](int i) { return uiScaled(float(std::atoi(parts[i].c_str()))); };
    return Rect{pixels(0), pixels(1), pixels(2), pixels(3)};
}

std::optional<Picture> LayoutAttributes::toPicture(const std::string& text) const {
    const auto parts = SplitWithForm(text);
    if (!parts) return {};
    const auto& [kind, file] = *parts;
    return Picture{D_CtrlImgType(std::atoi(kind.c_str())), inMood(file)};
}

// The pictures of which windows consist exist in the colours of each mood: "panel.png" as "panel_club.png".
// assets/art/moods.xml draws them; a new picture has to be added here, too.
std::string LayoutAttributes::inMood(const std::string& file) const {
    static const std::set<std::string> pieces = {
        "ui/base/panel.png",    "ui/base/title.png",      "ui/base/row.png",
        "ui/base/row_dark.png", "ui/base/row_chosen.png", "ui/base/slot.png",
        "ui/base/crest.png",    "ui/base/tab.png",        "ui/base/tab_chosen.png"};
    if (m_mood.empty() || !pieces.contains(file)) return file;
    return file.substr(0, file.rfind('.')) + "_" + std::string(m_mood) + ".png";
}

std::vector<std::string> LayoutAttributes::SplitStr(const std::string& text, char separator) {
    std::vector<std::string> parts;
    for (size_t begin = 0;;) {
        const size_t end = text.find(separator, begin);
        parts.push_back(text.substr(begin, end - begin));
        if (end == std::string::npos) return parts;
        begin = end + 1;
    }
}

std::optional<std::pair<std::string, std::string>> LayoutAttributes::SplitWithForm(const std::string& text) {
    const size_t open = text.find('{'), close = text.find('}', open);
    if (open == std::string::npos || close == std::string::npos) return {};
    const auto parts = SplitStr(text.substr(open + 1, close - open - 1), ',');
    if (parts.size() != 2 || parts[0].empty() || parts[1].empty()) return {};
    return std::pair{parts[0], parts[1]};
}
