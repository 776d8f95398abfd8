#include "Classes/Data/SkillTables.h"

#include <cstring>

#include "Classes/Data/TableRegistry.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Platform/base/Helpers.h"

namespace {

// Id of the table in StaticDB.
constexpr int skillTable = 12;

// Reads up to four numbers, and returns their count. An empty item ends the list.
int firstFour(const char* list, int32_t (&values)[4]) {
    int count = 0;
    while (count < 4 && *list && *list != ',') {
        values[count++] = int32_t(parseNumber(list));
        const char* comma = std::strchr(list, ',');
        if (!comma) break;
        list = comma + 1;
    }
    return count;
}

uint16_t bits(const char* list, int highest) {
    std::vector<int16_t> items;
    CPublic::GetShortValue(items, list);
    uint16_t mask = 0;
    for (int item : items)
        if (item >= 1 && item <= highest) mask = uint16_t(mask | 1u << (item - 1));
    return mask;
}

T_SkillInfo readSkill(const Row& row) {
    T_SkillInfo s;
    int32_t width = 0;
    const char *races = "", *dispelled = "", *bufferTypes = "", *bufferValues = nullptr, *summoned = "";
    row.read({{"Id", &s.Id},
              {"Mark", &s.Mark},
              {"Lvl", &s.Lvl},
              {"NameId", &s.NameId},
              {"TextId", &s.TextId},
              {"Icon", &s.Icon},
              {"Condition", &s.Condition},
              {"Target_Type", &s.Target_Type},
              {"Action", &s.Action},
              {"Limit1", &s.Limit1},
              {"Limit2", &s.Limit2},
              {"MagicChance", &s.MagicChance},
              {"GameObjectType", &s.GameObjectType},
              {"Chance", &s.Chance},
              {"Attack_Favorite", &s.Attack_Favorite},
              {"Attack_Target", &s.Attack_Target},
              {"HeroMark", &s.HeroMark},
              {"Enhance", &s.Enhance},
              {"Trigger", &s.Trigger},
              {"Effecttype", &s.Effecttype},
              {"Cast_cooldownTime", &s.Cast_cooldownTime},
              {"Speed", &s.Speed},
              {"Cast_Times", &s.Cast_Times},
              {"cast_distance", &s.cast_distance},
              {"Cast_Type", &s.Cast_Type},
              {"Cast_Range", &s.Cast_Range},
              {"Cast_MaxEffectNum", &s.Cast_MaxEffectNum},
              {"Cast_MaxNumber", &s.Cast_MaxNumber},
              {"Azimuth", &s.Azimuth},
              {"FormulaID", &s.FormulaID},
              {"DamageValue", &s.DamageValue},
              {"Transfer", &s.Transfer},
              {"Suck", &s.Suck},
              {"Apportionment", &s.Apportionment},
              {"LastTime", &s.LastTime},
              {"MagicLastTime", &s.MagicLastTime},
              {"HeartbeatTime", &s.HeartbeatTime},
              {"MagicHeartbeatTime", &s.MagicHeartbeatTime},
              {"BufferAppend", &s.BufferAppend},
              {"BufferRepeat", &s.BufferRepeat},
              {"BufferEffect", &s.BufferEffect},
              {"Width", &width},
              {"Race", &races},
              {"DispelEffect", &dispelled},
              {"BufferType", &bufferTypes},
              {"BufferValue", &bufferValues},
              {"Summons", &summoned}});
    s.HalfWidth = uint8_t((width + 1) / 2);
    s.RaceMask = uint8_t(bits(races, 8));
    s.DispelMask = bits(dispelled, 16);

    int32_t types[4] = {};
    s.BufferCount = uint8_t(firstFour(bufferTypes, types));
    std::copy(types, types + 4, s.BufferType);
    // Types of buffs that have no value in the table get the last value.
    int values = bufferValues ? firstFour(bufferValues, s.BufferValue) : 0;
    for (int i = std::max(values, 1); bufferValues && i < s.BufferCount; ++i)
        s.BufferValue[i] = s.BufferValue[i - 1];

    std::vector<int32_t> summons;
    CPublic::GetIntValue(summons, summoned);
    for (size_t i = 0; i < std::min<size_t>(2, summons.size()); ++i) s.Summons[i] = uint16_t(summons[i]);
    return s;
}

}  // namespace

SkillTables::SkillTables(TableRegistry& registry) : m_registry(registry) {
    registry.registerTable(skillTable, "qz_data/Skill.xml", [this](const Row& root) { return load(root); });
}

bool SkillTables::load(const Row& root) {
    const char* digits = root.text("BufferAppend");
    for (uint8_t& slot : m_bufferAppend) {
        slot = *digits >= '0' && *digits <= '9' ? uint8_t(*digits - '0') : uint8_t(0);
        if (*digits) ++digits;
    }
    for (Row row : root) m_skills.add(row.u16("Id"), readSkill(row));
    m_byLevel.clear();
    for (const auto& [id, skill] : m_skills) m_byLevel.try_emplace({skill->Mark, skill->Lvl}, skill);

    auto summons = Tinyxml_loader::LoadTiXmlCodument("qz_data/Summon.xml");
    for (Row row : Row(summons)) {
        T_SummonInfo s;
        row.read({{"ID", &s.ID},
                  {"HeroID", &s.HeroID},
                  {"HeroLvl", &s.HeroLvl},
                  {"SkillLvl", &s.SkillLvl},
                  {"TalentSkillID", &s.TalentSkillID},
                  {"BindSite", &s.BindSite},
                  {"Revival", &s.Revival},
                  {"LastTime", &s.LastTime}});
        m_summons.add(s.ID, s);
    }
    return true;
}

const T_SkillInfo* SkillTables::GetSkillInfo(uint16_t id) {
    m_registry.load(skillTable);
    return m_skills.find(id);
}

const T_SkillInfo* SkillTables::GetSkillInfo(uint16_t mark, uint8_t level) {
    m_registry.load(skillTable);
    auto found = m_byLevel.find({mark, level});
    return found == m_byLevel.end() ? nullptr : found->second;
}
