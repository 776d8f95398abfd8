// The VIP levels that players reach by paying real money, and their benefits. Only the partner's edition
// reads the table; in other editions players have no level.
#pragma once

#include <cstdint>
#include <vector>

class Row;

struct T_VipLevelInfo {
    int8_t Vip_Level = 0, Give_worker = 0;         // `Give_worker`: further builders
    uint16_t Give_HeroID = 0;                      // a hero as a gift; 0: none
    int32_t Need_money = 0;                        // the total that the player has to pay
    float Add_HeroExp = 0, Add_ResourcesGrow = 0;  // factors that are added to 1
    int32_t Hero_Place = 0;                        // further places for heroes
    // Keepsakes, ribbons and a hero each day.
    int32_t Everyday_Give_Fragment = 0, Everyday_Give_Honor = 0, Everyday_Give_HeroID = 0;
    // Further attempts in dungeons and at raids, as the screen shows them.
    int32_t Instance_Chance = 0, Siege_Chance = 0;
};

// Levels count from 0; -1: the player has no level.
class VipLevels {
public:
    static VipLevels& get();

    bool load(const Row& root);  // replaces all levels; always returns true
    // Returns null for a level that the table lacks, such as -1.
    const T_VipLevelInfo* GetVipLevelInfo(int level) const;
    int GetMaxVipLevel() const { return int(m_levels.size()) - 1; }
    // The level of a player who has paid this much in all, as `Need_money` counts.
    int GetVipLevelByRMB(int32_t paid) const;

private:
    std::vector<T_VipLevelInfo> m_levels;
};
