#include "Classes/Data/MagicTables.h"

#include <cstring>

#include "Classes/Data/TableRegistry.h"

namespace {

// Id of the table in StaticDB.
constexpr int magicTable = 7;

T_MagicLvlInfo readLevel(const Row& row) {
    T_MagicLvlInfo l;
    row.read({{"UpgradeBuildLevel", &l.UpgradeBuildLevel},
              {"Gold", &l.Gold},
              {"UpgradeTime", &l.UpgradeTime},
              {"UpgradeGold", &l.UpgradeGold},
              {"Invincible", &l.Invincible},
              {"NameID", &l.NameID},
              {"TextId", &l.TextId},
              {"Assault", &l.Assault},
              {"RestorationBlood", &l.RestorationBlood},
              {"BuildAssault", &l.BuildAssault},
              {"Range", &l.Range},
              {"FixedAssault", &l.FixedAssault},
              {"FixedBuildAssault", &l.FixedBuildAssault},
              {"FixedBlood", &l.FixedBlood},
              {"AddSpeed", &l.AddSpeed},
              {"AddMove", &l.AddMove},
              {"AddAttack", &l.AddAttack},
              {"ReduceAttack", &l.ReduceAttack},
              {"ReduceBlood", &l.ReduceBlood},
              {"MagicTime", &l.MagicTime},
              {"EffectTime", &l.EffectTime},
              {"DOT", &l.DOT},
              {"ResurrectionNum", &l.ResurrectionNum},
              {"Num", &l.Num},
              {"SkillID", &l.SkillID}});
    return l;
}

// Reads numbers between commas. Unlike in other lists, an empty item is read as 0, also after the last comma.
std::vector<int32_t> readDisplay(const char* list) {
    std::vector<int32_t> values;
    const char* item = *list ? list : nullptr;
    while (item) {
        values.push_back(int32_t(parseNumber(item)));
        const char* comma = std::strchr(item, ',');
        item = comma ? comma + 1 : nullptr;
    }
    return values;
}

}  // namespace

MagicTables::MagicTables(TableRegistry& registry) : m_registry(registry) {
    registry.registerTable(magicTable, "qz_data/Magic.xml", [this](const Row& root) {
        for (Row row : root) {
            T_MagicInfo m;
            row.read({{"SkillID", &m.SkillID},
                      {"BuildLevel", &m.BuildLevel},
                      {"Coexist", &m.Coexist},
                      {"CoexistCD", &m.CoexistCD},
                      {"BroadcastID", &m.BroadcastID},
                      {"SoundID", &m.SoundID},
                      {"ImageIcon", &m.ImageIcon}});
            m.Hide = row.i32("Hide") == 1;
            m.Display = readDisplay(row.text("Display"));
            for (Row level : row) {
                T_MagicLvlInfo l = readLevel(level);
                l.spell = m.SkillID;
                l.index = uint8_t(m.Levels.size());
                m.Levels.push_back(l);
            }
            m_spells.add(m.SkillID, std::move(m));
        }
        return true;
    });
}

const Table<T_MagicInfo>& MagicTables::magics() {
    m_registry.load(magicTable);
    return m_spells;
}

const T_MagicInfo* MagicTables::GetMagicInfo(uint16_t spell) {
    m_registry.load(magicTable);
    return m_spells.find(spell);
}

const T_MagicLvlInfo* MagicTables::GetMagicLvlInfo(uint8_t spell, uint8_t level) {
    const T_MagicInfo* row = GetMagicInfo(spell);
    return row ? levelRow(row->Levels, level) : nullptr;
}
