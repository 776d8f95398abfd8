#include "Classes/Logic/Owner/Opponent.h"

#include "Classes/Battle/BattleNodes.h"
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Object/Soldier.h"

void Opponent::countStores() {
    int money = 0, crystal = 0;
    for (auto [id, building] : GetBuildingList()) {
        if (!building->GetBuildInfo()) break;
        const float share = float(GetBuildingStorage(id));
        if (building->is(0, 4) || building->is(0, 6)) money = int(float(money) + share);
        if (building->is(0, 5) || building->is(0, 7)) crystal = int(float(crystal) + share);
    }
    ModifyStorageMoney(money);
    ModifyStorageCrystal(crystal);
}

void Opponent::defend(int32_t barracks, uint16_t kind, int count, bool battle) {
    const auto& soldiers = GetSoldiersList(barracks);
    const size_t first = soldiers.size();
    _addSoldierNode(GetBuilding(barracks), kind, count);
    for (size_t i = first; battle && i < soldiers.size(); ++i) {
        const CBaseSoldier* unit = SceneBattleProcessor::Instance()->PushSoldier(
            uint16_t(barracks), kind, GetSoldierLevel(kind), soldiers[i]);
        if (unit) BattleNodes::place(*unit);
    }
}

void Opponent::defendPost(const Building& post, const Hero& hero) {
    const T_SkillInfo* skill = StaticDB::Instance()->GetSkillInfo(hero.GetSkillId());
    const uint8_t most =
        StaticDB::Instance()->GetHeroTotemSkillLv(post.GetLvl(), uint8_t(skill ? hero.GetSkillLvlAll() : 1));
    SceneBattleInterface::Instance()->PushHeroBindTotemBuild(hero, uint16_t(post.GetID()), most);
}
