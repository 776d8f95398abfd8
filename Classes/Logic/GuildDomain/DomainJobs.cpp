#include "Classes/Logic/GuildDomain/DomainJobs.h"

#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/GuildDomain/GuildDomain.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "Classes/Platform/base/PaidActions.h"

bool DomainJobs::isInDomain() { return GameLogic::Instance()->GetState() == StateGuildDomain; }
bool DomainJobs::isDomainBuilding(int64_t baseId) { return baseId > LastHomeBuilding; }

void DomainJobs::build(int baseId, uint16_t column, uint16_t row, bool dontAskAgain) {
    RequestDomainCreateBuild(domainKind(baseId), MSG_REQUEST_DOMAIN_CREATEBUILD::New, column, row);
    // If the player has chosen earlier not to be asked again, there was no question, and `dontAskAgain` is
    // false.
    if (dontAskAgain) playerDomain->buildsWithoutAsking = true;
}

void DomainJobs::finishWork(int32_t building) { RequestDomainSpeedBuilding(building); }

void DomainJobs::upgradeWalls(const std::vector<int32_t>& walls) {
    std::vector<DomainPlace> places;
    for (int32_t wall : walls) places.push_back({.building = wall});
    RequestDomainBuildBatchUpdate(DomainUpgraded, places);
}

std::optional<bool> DomainJobs::buildsWithoutAsking(const PaidArgs& args) {
    const int64_t baseId = args[0];
    return isDomainBuilding(baseId) ? std::optional(playerDomain->buildsWithoutAsking) : std::nullopt;
}
