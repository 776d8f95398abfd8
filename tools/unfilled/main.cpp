// Lists what is left to build: each hub returns the rows of its table that no feature has filled.
#include <iostream>
#include <map>

#include "Classes/Logic/Guild/GuildNews.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/scene/HomeNews.h"
#include "Classes/Platform/Features.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Shortcuts.h"

namespace {

using Rows = std::vector<std::string>;
constexpr std::pair<const char*, Rows (*)()> hubs[] = {
    {"The player's life", PlayerHub::missing},
    {"The home hill", HomeNews::missing},
};

}  // namespace

int main() {
    InstallFeatures();
    std::map<std::string, Rows> byFeature;
    for (const auto& [hub, missing] : hubs)
        for (const std::string& row : missing()) byFeature[hub].push_back(row);
    // These rows contain the names of their features.
    for (auto missing : {Alerts::missing, PaidActions::missing, Shortcuts::missing, GuildNews::missing})
        for (const MissingRow& row : missing()) byFeature[row.feature].push_back(row.row);
    for (const auto& [feature, rows] : byFeature) {
        std::cout << feature << ", " << rows.size() << "\n";
        for (const std::string& row : rows) std::cout << "  " << row << "\n";
    }
    return !byFeature.empty();
}
