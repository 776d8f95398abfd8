#include "Classes/Data/SkillTables.h"

#include <algorithm>
#include <cstring>
#include <iterator>
#include <limits>
#include <string_view>

#include "Classes/Data/TableRegistry.h"
#include "Classes/Platform/base/Helpers.h"

namespace {

// Id of the table in StaticDB.
constexpr int skillTable = 12;

constexpr int MostBuffs = T_SkillInfo::MostBuffs, MostSummons = T_SkillInfo::MostSummons;

// Reads up to `MostBuffs` numbers, and returns their count. An empty item ends the list.
int readBuffs(const char* list, int32_t (&values)[MostBuffs]) {
    int count = 0;
    while (count < MostBuffs && *list && *list != ',') {
        values[count++] = int32_t(parseNumber(list));
        const char* comma = std::strchr(list, ',');
        if (!comma) break;
        list = comma + 1;
    }
    return count;
}

// Returns a mask in which bit n - 1 is set for each number n of the list. Numbers for which `Mask` has no bit
// are left out.
template <class Mask>
Mask maskOf(const char* list) {
    constexpr int highest = std::numeric_limits<Mask>::digits;
    std::vector<int16_t> items;
    CPublic::GetShortValue(items, list);
    Mask mask = 0;
    for (int item : items)
        if (item >= 1 && item <= highest) mask = Mask(mask | 1u << (item - 1));
    return mask;
}

T_SkillInfo readSkill(const Row& row) {
    T_SkillInfo s;
    int32_t width = 0;
    const char *races = "", *dispelled = "", *bufferTypes = "", *bufferValues = "", *summoned = "";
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
    s.RaceMask = maskOf<uint8_t>(races);
    s.DispelMask = maskOf<uint16_t>(dispelled);

    int32_t types[MostBuffs] = {};
    s.BufferCount = uint8_t(readBuffs(bufferTypes, types));
    std::copy(std::begin(types), std::end(types), s.BufferType);
    // If there are fewer values than types, the other types get the last value.
    const int values = readBuffs(bufferValues, s.BufferValue);
    for (int i = std::max(values, 1); i < s.BufferCount; ++i) s.BufferValue[i] = s.BufferValue[i - 1];

    std::vector<int32_t> summons;
    CPublic::GetIntValue(summons, summoned);
    summons.resize(MostSummons);
    std::copy(summons.begin(), summons.end(), s.Summons);
    return s;
}

T_SummonInfo readSummon(const Row& row) {
    T_SummonInfo s;
    row.read({{"ID", &s.ID},
              {"HeroID", &s.HeroID},
              {"HeroLvl", &s.HeroLvl},
              {"SkillLvl", &s.SkillLvl},
              {"TalentSkillID", &s.TalentSkillID},
              {"BindSite", &s.BindSite},
              {"Revival", &s.Revival},
              {"LastTime", &s.LastTime}});
    return s;
}

}  // namespace

SkillTables::SkillTables(TableRegistry& registry) : m_registry(registry) {
    registry.registerTable(skillTable, "qz_data/Skill.xml", [this](const Row& root) { return load(root); });
}

bool SkillTables::load(const Row& root) {
    // The text has a digit for each type of buff, from type 0.
    const std::string_view digits = root.text("BufferAppend");
    for (size_t type = 0; type < std::size(m_bufferAppend); ++type) {
        const char digit = type < digits.size() ? digits[type] : '0';
        m_bufferAppend[type] = digit >= '0' && digit <= '9' ? uint8_t(digit - '0') : uint8_t(0);
    }
    for (Row row : root) m_skills.add(row.u16("Id"), readSkill(row));
    // If several skills have the same mark and level, the one with the lowest id is found.
    m_byLevel.clear();
    for (const auto& [id, skill] : m_skills) m_byLevel.try_emplace({skill->Mark, skill->Lvl}, skill);

    auto summons = readNewest("qz_data/Summon.xml");
    for (Row row : Row(summons)) m_summons.add(row.u16("ID"), readSummon(row));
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
