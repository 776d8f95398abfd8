// Work on the guild's hill that is paid for in the same windows as work at home.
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
// For houses of the hill the player may say that he needn't be asked again.
std::optional<bool> buildsWithoutAsking(const PaidArgs& args);

}  // namespace DomainJobs
