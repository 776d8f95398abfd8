// Work on the guild's buildings. It is paid for in the same windows as work in the player's own town.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

struct PaidArgs;

namespace DomainJobs {

bool isInDomain();
bool isDomainBuilding(int64_t baseId);
void build(int baseId, uint16_t column, uint16_t row, bool ticked);
void finishWork(int32_t building);
void upgradeWalls(const std::vector<int32_t>& walls);
// For a guild's building: whether the player has chosen not to be asked before he pays. Empty for other
// buildings.
std::optional<bool> buildsWithoutAsking(const PaidArgs& args);

}  // namespace DomainJobs
