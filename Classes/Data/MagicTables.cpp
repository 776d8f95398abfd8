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
            // Unlike in other lists, an empty item is read as 0.
            for (const char* at = row.text("Display"); at && (*at || !m.Display.empty());) {
                m.Display.push_back(int32_t(parseNumber(at)));
                at = std::strchr(at, ',');
                if (at) ++at;
            }
            for (Row level : row) {
                m.Levels.push_back(readLevel(level));
                m.Levels.back().spell = m.SkillID;
                m.Levels.back().index = uint8_t(m.Levels.size() - 1);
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
