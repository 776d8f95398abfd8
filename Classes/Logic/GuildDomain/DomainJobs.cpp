#include "Classes/Logic/GuildDomain/DomainJobs.h"

#include "Classes/Data/BuildingTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/GuildDomain/GuildDomain.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "Classes/Platform/base/PaidActions.h"

// In messages, the kinds of a domain's buildings count from 1: their base ids minus `Before`.
static_assert(MSG_RESP_DOMAIN_BUILDINFO_TEMP::Before == LastHomeBuilding);

bool DomainJobs::isInDomain() { return GameLogic::Instance()->GetState() == StateGuildDomain; }
bool DomainJobs::isDomainBuilding(int64_t baseId) { return baseId > LastHomeBuilding; }

void DomainJobs::build(int baseId, uint16_t column, uint16_t row, bool ticked) {
    RequestDomainCreateBuild(int32_t(baseId - LastHomeBuilding), MSG_REQUEST_DOMAIN_CREATEBUILD::New, column,
                             row);
    // Uses |=, since `ticked` is false when no question with its box was shown.
    playerDomain->buildsWithoutAsking |= ticked;
}

void DomainJobs::finishWork(int32_t building) { RequestDomainSpeedBuilding(building); }

void DomainJobs::upgradeWalls(const std::vector<int32_t>& walls) {
    std::vector<DomainPlace> places;
    for (int32_t wall : walls) places.push_back({wall, 0, 0, {}});
    RequestDomainBuildBatchUpdate(DomainUpgraded, places);
}

std::optional<bool> DomainJobs::buildsWithoutAsking(const PaidArgs& args) {
    return isDomainBuilding(args[0]) ? std::optional(playerDomain->buildsWithoutAsking) : std::nullopt;
}
