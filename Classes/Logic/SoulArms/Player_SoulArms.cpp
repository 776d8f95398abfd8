#include "Classes/Logic/SoulArms/Player_SoulArms.h"

#include "Classes/Data/StaticDB.h"
#include "Classes/Net/Message.h"

namespace {

template <class SoulArms>
void addUp(const SoulArms& arms, uint32_t (&sums)[7]) {
    StaticDB* db = StaticDB::Instance();
    std::fill(std::begin(sums), std::end(sums), 0u);
    if (const SoulArmsLVInfo* level = db->GetSoulArmsLVInfo(arms.level)) {
        sums[0] = level->Hp;
        sums[1] = level->Attack;
    }
    for (uint16_t id : Message::entries(arms.refines, arms.refineCount)) {
        const SoulArmsRefineAttrbute* refine = db->GetSoulArmsRefrineAttributeByID(id);
        if (!refine) continue;
        const uint16_t values[] = {refine->HP,    refine->Attack, refine->Tenacity, refine->Hit_DMG,
                                   refine->Dodge, refine->Roquet, refine->Crit};
        for (size_t i = 0; i < std::size(sums); ++i) sums[i] += values[i];
    }
}

}  // namespace

Player_SoulArms* Player_SoulArms::Instance() {
    static Player_SoulArms rules;
    return &rules;
}

void Player_SoulArms::GetSoulArmsAttrAdd(const SoulArmsInfoNode& arms, uint32_t (&sums)[7]) const {
    addUp(arms, sums);
}
void Player_SoulArms::TransEctypeAttrAdd(const EctypeSoulArms& arms, uint32_t (&sums)[7]) const {
    addUp(arms, sums);
}
