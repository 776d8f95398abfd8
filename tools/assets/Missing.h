// Finds pictures and sounds that code or data name, but that don't exist. Returns one line for each, with a
// place that names it. `made` has the shipped paths, `texts` the data files by path.
#pragma once

#include <filesystem>
#include <set>
#include <string>
#include <vector>

std::vector<std::string> missingFiles(const std::filesystem::path& code, const std::set<std::string>& made,
                                      const std::vector<std::pair<std::string, std::string>>& texts);
