// The rules of soul arms. So far what a hero gains from the ones he wears.
#pragma once

#include "Classes/Net/SoulArmsRecords.h"

class Player_SoulArms {
public:
    static Player_SoulArms* Instance();

    // Hit points, attack, tenacity, hit damage, dodge, roquet, critical strike: of the level and of up to six
    // refinings.
    void GetSoulArmsAttrAdd(const SoulArmsInfoNode& arms, uint32_t (&sums)[7]) const;
    void TransEctypeAttrAdd(const EctypeSoulArms& arms, uint32_t (&sums)[7]) const;
};
