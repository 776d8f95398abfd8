#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/Lists.h"
#include "Classes/Data/StaticDB.h"

namespace {

// Ids of tables in StaticDB.
constexpr int awakeTable = 43, skinTable = 65, skinUpTable = 66, totemTable = 46;

T_HeroAwakeInfo readAwakening(const Row& row) {
    T_HeroAwakeInfo a;
    row.read({{"Id", &a.Id},
              {"NextId", &a.NextId},
              {"LevelNeed", &a.LevelNeed},
              {"HeroChipInstead", &a.HeroChipInstead}});
    // Without a pair of numbers, the values stay as they are. Of several pairs, the last one counts.
    const auto pairs = [&](const char* name) { return groups<2>(row.text(name), Count::Exactly); };
    for (auto [item, count] : pairs("ItemNeed")) a.ItemNeed = {uint16_t(item), uint16_t(count)};
    for (auto [family, count] : pairs("HeroNeed")) {
        a.HeroNeed = uint16_t(family);
        a.HeroNeedCount = uint8_t(count);
    }
    for (auto [kind, amount] : pairs("OtherNeed")) {
        a.OtherNeedKind = uint8_t(kind);
        a.OtherNeed = amount;
    }
    return a;
}

}  // namespace

HeroSkinTables::HeroSkinTables(TableRegistry& registry) : m_registry(registry) {
    registry.registerTable(awakeTable, "qz_data/HeroAwake.xml", [this](const Row& root) {
        root.read({{"ExpBackItem", &m_expBackItem}, {"ExpBackBase", &m_expBackBase}});
        for (Row row : root) m_awakenings.add(row.u16("Id"), readAwakening(row));
        return true;
    });
    registry.registerTable(skinTable, "qz_data/HeroSkin.xml",
                           [this](const Row& root) { return loadSkins(root); });
    registry.registerTable(skinUpTable, "qz_data/SkinUp.xml",
                           [this](const Row& root) { return loadSkinUps(root); });
    registry.registerTable(totemTable, "qz_data/Herototem.xml", [this](const Row& root) {
        m_buildingTotems.clear();
        for (Row row : root) {
            m_totemSkills.add(row.u16("Id"), {.Id = row.u16("Id"),
                                              .Mark = row.u16("Mark"),
                                              .Skill_Lv = row.u8("Skill_Lv"),
                                              .NameId = row.i32("NameId"),
                                              .TextId = row.i32("TextId")});
            m_buildingTotems[row.u16("Id")] = row.u16("Mark");
        }
        return true;
    });
}

int64_t HeroSkinTables::expBackCount(int64_t beyond) const {
    return beyond > 0 && m_expBackBase > 0 ? (beyond + m_expBackBase - 1) / m_expBackBase : 0;  // rounded up
}

bool HeroSkinTables::loadSkins(const Row& root) {
    m_commonItem = root.i32("ComItem");
    for (Row group : root)
        for (Row row : group) {
            T_HeroSkinInfo s;
            row.read({{"SkinId", &s.SkinId},
                      {"Mark", &s.Mark},
                      {"Text1", &s.Text1},
                      {"Text2", &s.Text2},
                      {"ComItemNum", &s.ComItemNum},
                      {"ItemNum", &s.ItemNum},
                      {"Item", &s.Item},
                      {"BigIcon", &s.BigIcon},
                      {"SmallIcon", &s.SmallIcon}});
            // "item,seconds"; the seconds can have an attribute of their own instead.
            const std::vector<int32_t> trial = numbers(row.text("TryItem"));
            if (!trial.empty()) s.TryItem = trial[0];
            if (trial.size() > 1) s.TryItemTime = trial[1];
            row.read({{"TryItemTime", &s.TryItemTime}});
            for (const char* change : {"Change0", "Change1", "Change2"})
                for (auto [usual, withSkin] : groups<2>(row.text(change), Count::Exactly))
                    m_changes[withSkin] = usual;
            m_marksWithSkins.insert(s.Mark);
            m_skins.add(s.SkinId, std::move(s));
        }
    return true;
}

bool HeroSkinTables::loadSkinUps(const Row& root) {
    constexpr std::pair<const char*, HeroBonus> bonuses[] = {
        {"Attack", BonusAttack},     {"Hp", BonusHP},       {"Tenacity", BonusTenacity},
        {"Hit_DMG", BonusHitDamage}, {"Dodge", BonusDodge}, {"Roquet", BonusRoquet},
        {"Crit", BonusCritical}};
    for (Row row : root) {
        T_HeroSkinUp up{.Id = row.u8("Id"),
                        .Mark = row.i32("Mark"),
                        .SkinId = row.i32("SkinId"),
                        .Item = numbers(row.text("Item")),
                        .Levels = {}};
        for (Row level : row) {
            T_HeroSkinUpLvl l{.Lv = level.i32("Lv"), .GS = level.i32("GS"), .attributes = {}, .costs = {}};
            for (auto [name, bonus] : bonuses)
                if (level.has(name)) l.attributes.push_back({.kind = bonus + 1, .value = level.i32(name)});
            l.costs = groups<2>(level.text("Resources"), Count::Exactly,
                                [](const auto& n) { return T_ResourcesItem{.type = n[0], .amount = n[1]}; });
            up.Levels.push_back(std::move(l));
        }
        m_skinUps.push_back(std::move(up));
    }
    return true;
}

const Table<T_HeroSkinInfo, int32_t>& HeroSkinTables::GetHeroSkins() {
    m_registry.load(skinTable);
    return m_skins;
}

const T_HeroSkinInfo* HeroSkinTables::GetHeroSkinInfo(int32_t skin) {
    m_registry.load(skinTable);
    return m_skins.find(skin);
}

int HeroSkinTables::HasHeroSkin(int32_t mark) {
    m_registry.load(skinTable);
    return m_marksWithSkins.contains(mark);
}

int32_t HeroSkinTables::GetHeroSkinChangeId(int32_t id) {
    m_registry.load(skinTable);
    auto usual = m_changes.find(id);
    return usual == m_changes.end() ? id : usual->second;
}

int32_t HeroSkinTables::GetHeroSkinComItemId() {
    m_registry.load(skinTable);
    return m_commonItem;
}

bool HeroSkinTables::GetHeroSkin(int32_t hero, std::vector<T_HeroSkinInfo>& skins) {
    skins.clear();
    const T_HeroInfo* info = StaticDB::Instance()->GetHeroInfo(uint16_t(hero));
    if (!info) return false;
    m_registry.load(skinTable);
    for (const auto& [id, skin] : m_skins)
        if (skin->Mark == info->Mark) skins.push_back(*skin);
    return true;
}

const T_HeroSkinUp* HeroSkinTables::GetHeroSkinUpInfo(int32_t skin) {
    m_registry.load(skinUpTable);
    for (const T_HeroSkinUp& up : m_skinUps)
        if (up.SkinId == skin) return &up;
    return nullptr;
}

const T_HeroSkinUpLvl* HeroSkinTables::GetHeroSkinUp(int32_t skin, int32_t level) {
    const T_HeroSkinUp* up = GetHeroSkinUpInfo(skin);
    return up ? levelRow(up->Levels, level) : nullptr;
}

bool HeroSkinTables::GetHeroSkinUpgradeAttrValue(uint32_t (&sums)[HeroBonusCount],
                                                 const std::vector<HeroSkinLvlInfo>& owned) {
    std::fill(std::begin(sums), std::end(sums), 0u);
    for (const HeroSkinLvlInfo& skin : owned) {
        const T_HeroSkinUp* up = GetHeroSkinUpInfo(skin.skin);
        if (!up) continue;
        for (const T_HeroSkinUpLvl& level : up->Levels)
            if (level.Lv <= skin.level)
                for (const T_HeroSkinAttribute& a : level.attributes) sums[a.kind - 1] += uint32_t(a.value);
    }
    return !owned.empty();
}

const HeroTotemSkill* HeroSkinTables::GetHeroTotemSkillInfo(uint16_t id) {
    m_registry.load(totemTable);
    return m_totemSkills.find(id);
}

const HeroTotemSkill* HeroSkinTables::GetHeroTotemSkillInfo(uint16_t mark, uint8_t level) {
    m_registry.load(totemTable);
    for (const auto& [id, skill] : m_totemSkills)
        if (skill->Mark == mark && skill->Skill_Lv == level) return skill;
    return nullptr;
}

// Doesn't load the table: the game has read all tables before a battle can begin.
uint16_t HeroSkinTables::GetBuildingTotem(int32_t hero) const {
    auto totem = m_buildingTotems.find(hero);
    return totem == m_buildingTotems.end() ? uint16_t(0) : uint16_t(totem->second);
}
