#include "Classes/Logic/Camp/CampTeams.h"

#include <algorithm>

#include "Classes/Battle/GameInstanceManager.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Camp/Player_Camp.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Object/HeroOrder.h"
#include "Classes/Logic/Player/LentHeroes.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/CampMessages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Platform/base/Interlude.h"
#include "Classes/Platform/base/Screens.h"

namespace {

// Makes a group the player's army, in the order of `SortHero`.
void gather(const std::vector<int32_t>& team) {
    Player* player = GetMainPlayer();
    std::vector<const Hero*> heroes;
    for (int32_t id : team)
        if (const Hero* hero = LentHeroes::findFighter(uint32_t(id))) heroes.push_back(hero);
    std::stable_sort(heroes.begin(), heroes.end(), SortHero);
    player->ClearBattleObj();
    for (const Hero* hero : heroes) player->battleSet.heroes.push_back(uint32_t(hero->GetID()));
}

}  // namespace

std::vector<int32_t> CampTeams::chosen() {
    const auto& groups = UserLocalData::Instance()->heroGroups(LocalCampDungeon);
    const auto index = size_t(UserLocalData::Instance()->GetIndex(LocalCampDungeon));
    if (groups.empty()) return {};
    return groups[index < groups.size() ? index : 0];
}

int CampTeams::guardianRace(int group) {
    const auto& groups = UserLocalData::Instance()->heroGroups(LocalCampDungeon);
    if (group < 0 || size_t(group) >= groups.size()) return 0;
    std::vector<const Hero*> heroes;
    for (int32_t id : groups[size_t(group)])
        if (const Hero* hero = GetMainPlayer()->GetHeroById(uint32_t(id))) heroes.push_back(hero);
    return GameInstanceManager::GetProtectorData(heroes).race;
}

bool CampTeams::mayFaceBoss(const Hero& hero) {
    const T_HeroCamp* strong = playerCamp->GetBossReCamp();
    const T_HeroInfo* row = hero.GetHeroInfo();
    return strong && row && !row->UnFight && row->Race == strong->TypeId;
}

std::vector<int32_t> CampTeams::forBoss() {
    if (playerCamp->season() != Player_Camp::Open) return {};
    // Contains only heroes whom the player still has.
    std::vector<int32_t> team = UserLocalData::Instance()->_checkHeroIds(LocalCampBoss);
    std::erase_if(team, [](int32_t id) { return !mayFaceBoss(*GetMainPlayer()->GetHeroById(uint32_t(id))); });
    if (team.size() > MostForBoss) team.resize(MostForBoss);
    return team;
}

void CampTeams::setOut(int floor) {
    std::vector<int32_t> team;
    if (floor == Player_Camp::Entrance)
        for (const Hero* guest : LentHeroes::all()) team.push_back(guest->GetID());
    if (team.empty()) team = chosen();
    if (team.empty()) return;
    if (!Battles::setOut({BattleCampDungeon, DungePlayer::Instance(), Battles::NoWayBack})) return;
    Interlude::whenCovered([] { Screens::close("CampDungeonFrame", false); });
    gather(team);
    RequestProtectorLineup(StateCampDungeon, team);
    RequestCampDungeonInfo(uint16_t(floor));
}

void CampTeams::setOutToBoss() {
    const std::vector<int32_t> team = forBoss();
    if (team.empty()) return;
    if (!Battles::setOut({BattleCampBoss, DungePlayer::Instance(), Battles::NoWayBack})) return;
    Interlude::whenCovered([] { Screens::close("CampBossFrame", false); });
    RequestProtectorLineup(StateCampBoss, team);
    RequestCampBossBattle();
}

void CampTeams::gatherForBoss() { gather(forBoss()); }
