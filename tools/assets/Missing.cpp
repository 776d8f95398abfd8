#include "tools/assets/Missing.h"

#include <algorithm>
#include <fstream>
#include <map>
#include <regex>
#include <sstream>

namespace fs = std::filesystem;

namespace {

// Files that the code names, but that are needed only with other tables than ours.
constexpr std::string_view elsewhere[] = {"animation/%d/1.png", "animation2/%s/%d%%d.png",
                                          "map/MengBan%d.png", "ui/res/vip/hero_%d.png"};

std::string plain(std::string path) {
    constexpr std::string_view packed = ".pvr.ccz";
    if (path.ends_with(packed)) path.resize(path.size() - packed.size());
    return path;
}

// "icon/%04d.png" as a pattern of all names that it can become.
std::regex patternOf(const std::string& name) {
    std::string pattern;
    for (size_t i = 0; i < name.size(); ++i) {
        if (name[i] == '%') {
            while (i < name.size() && !std::isalpha(uint8_t(name[i]))) ++i;
            pattern += i < name.size() && name[i] == 's' ? "[^/]*" : "-?[0-9]+";
        } else if (std::isalnum(uint8_t(name[i]))) {
            pattern += name[i];
        } else {
            pattern += std::string("\\") + name[i];
        }
    }
    return std::regex(pattern);
}

bool belongsToName(char c) {
    return std::isalnum(uint8_t(c)) || std::string_view("_%./-").find(c) != std::string::npos;
}

// Returns the position after the file ending that begins at `dot`, or 0 if it is no ending of a picture or
// sound.
size_t endOfName(const std::string& text, size_t dot) {
    for (std::string_view ending : {".png", ".jpg", ".wav", ".ogg"}) {
        const size_t end = dot + ending.size();
        if (text.compare(dot, ending.size(), ending) == 0 &&
            (end == text.size() || !std::isalnum(uint8_t(text[end]))))
            return end;
    }
    return 0;
}

}  // namespace

std::vector<std::string> missingFiles(const fs::path& code, const std::set<std::string>& made,
                                      const std::vector<std::pair<std::string, std::string>>& texts) {
    std::set<std::string> there;
    for (const std::string& path : made) there.insert(plain(path));

    std::map<std::string, std::string> asked;  // by name, with the first place that names it
    auto search = [&](const std::string& place, const std::string& text) {
        for (size_t dot = 0; (dot = text.find('.', dot + 1)) != std::string::npos;) {
            const size_t end = endOfName(text, dot);
            size_t start = dot;
            while (end && start > 0 && belongsToName(text[start - 1])) --start;
            const std::string name = text.substr(start, end ? end - start : 0);
            if (name.find('/') != std::string::npos) asked.emplace(name, place);
        }
    };
    for (const auto& entry : fs::recursive_directory_iterator(code)) {
        if (entry.path().extension() != ".cpp" && entry.path().extension() != ".h") continue;
        std::stringstream text;
        text << std::ifstream(entry.path()).rdbuf();
        search(entry.path().lexically_relative(code.parent_path()).string(), text.str());
    }
    for (const auto& [place, text] : texts) search(place, text);

    std::vector<std::string> missing;
    for (const auto& [file, place] : asked) {
        bool found = there.contains(file) || std::ranges::find(elsewhere, file) != std::end(elsewhere);
        if (!found && file.find('%') != std::string::npos) {
            const std::regex pattern = patternOf(file);
            found = std::any_of(there.begin(), there.end(),
                                [&](const std::string& path) { return std::regex_match(path, pattern); });
        }
        if (!found) missing.push_back(file + "  (" + place + ")");
    }
    return missing;
}
