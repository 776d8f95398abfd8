// Work on the guild's buildings. It is paid for in the same windows as work in the player's own town.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

struct PaidArgs;

namespace DomainJobs {

bool isInDomain();  // whether the player is in the guild's domain; it may still be loading
bool isDomainBuilding(int64_t baseId);
// Requests a new building. `dontAskAgain`: whether the player doesn't want to be asked again before he
// builds.
void build(int baseId, uint16_t column, uint16_t row, bool dontAskAgain);
void finishWork(int32_t building);  // finishes it at once, for the guild's wealth
void upgradeWalls(const std::vector<int32_t>& walls);
// Whether the player has chosen not to be asked again before he pays for a guild's building. Empty for other
// buildings. `args`: those of `PayBuild`.
std::optional<bool> buildsWithoutAsking(const PaidArgs& args);

}  // namespace DomainJobs
