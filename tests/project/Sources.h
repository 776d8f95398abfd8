// Reads the project's files, for tests that check its rules. Paths begin at the top of the project, where the
// tests run.
#pragma once

#include <filesystem>
#include <fstream>
#include <iterator>
#include <regex>
#include <set>
#include <string>
#include <vector>

// Returns the paths of all files with this extension in a folder and the folders in it.
inline std::vector<std::string> filesIn(const std::string& folder, const std::string& extension) {
    std::vector<std::string> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
        if (entry.path().extension() == extension) files.push_back(entry.path().generic_string());
    return files;
}

// Returns the content of a file, or of all files in a folder and the folders in it.
inline std::string contentOf(const std::filesystem::path& place) {
    std::string all;
    if (std::filesystem::is_directory(place)) {
        for (const auto& entry : std::filesystem::directory_iterator(place)) all += contentOf(entry);
        return all;
    }
    std::ifstream in(place);
    all.assign(std::istreambuf_iterator<char>(in), {});
    return all;
}

// Returns everything that the first group of the pattern matches in the text.
inline std::set<std::string> found(const std::string& text, const std::string& pattern) {
    const std::regex expression(pattern);
    std::set<std::string> all;
    for (std::sregex_iterator at(text.begin(), text.end(), expression), end; at != end; ++at)
        all.insert((*at)[1]);
    return all;
}
