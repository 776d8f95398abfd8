#include "Classes/Data/VipLevels.h"

#include "Classes/Data/Row.h"

VipLevels& VipLevels::get() {
    static VipLevels levels;
    return levels;
}

bool VipLevels::load(const Row& root) {
    m_levels.clear();
    for (Row row : root)
        m_levels.push_back({.Vip_Level = row.i8("Vip_Level"),
                            .Give_worker = row.i8("Give_worker"),
                            .Give_HeroID = row.u16("Give_HeroID"),
                            .Need_money = row.i32("Need_money"),
                            .Add_HeroExp = row.f32("Add_HeroExp"),
                            .Add_ResourcesGrow = row.f32("Add_ResourcesGrow"),
                            .Hero_Place = row.i32("Hero_Place"),
                            .Everyday_Give_Fragment = row.i32("Everyday_Give_Fragment"),
                            .Everyday_Give_Honor = row.i32("Everyday_Give_Honor"),
                            .Everyday_Give_HeroID = row.i32("Everyday_Give_HeroID"),
                            .Instance_Chance = row.i32("Instance_Chance"),
                            .Siege_Chance = row.i32("Siege_Chance")});
    return true;
}

const T_VipLevelInfo* VipLevels::GetVipLevelInfo(int level) const {
    return level >= 0 && size_t(level) < m_levels.size() ? &m_levels[size_t(level)] : nullptr;
}

int VipLevels::GetVipLevelByRMB(int32_t paid) const {
    int level = -1;
    if (paid < 1) return level;
    for (const T_VipLevelInfo& row : m_levels) {
        if (row.Need_money > paid) break;
        level = row.Vip_Level;
    }
    return level;
}
