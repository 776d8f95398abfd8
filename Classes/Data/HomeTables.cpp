#include "Classes/Data/HomeTables.h"

#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/Lists.h"
#include "Classes/Data/StaticDB.h"

namespace {
// Ids of tables in StaticDB.
constexpr int skinTable = 77, helpTable = 23, guideTable = 25, cashTable = 14;
constexpr int talentGroup = 99;  // the group with the talents of building skins

T_BuildSkinTalenInfo readTalents(const Row& row) {
    return {.TypeMark = row.u8("TypeMark"),
            .SkillLv = row.u8("SkillLv"),
            .SumLv = row.i32("SumLv"),
            .Talen1 = row.i32("Talen1"),
            .Talen2 = row.i32("Talen2"),
            .Talan1_Icon = row.text("Talan1_Icon"),
            .Talan2_Icon = row.text("Talan2_Icon")};
}

T_BuildSkinLvlInfo readSkinLevel(const Row& row, const T_BuildSkinInfo& skin) {
    return {.Lv = row.u8("Lv"),
            .LvId = row.i32("LvId"),
            .NextLvId = row.i32("NextLvId"),
            .Hp = row.i32("Hp"),
            .GS = row.i32("GS"),
            .Resources = Goods::of(exactly<3>(row.text("Resources"))),
            .skin = &skin};
}

T_GuideHelpInfo readFeature(const Row& row, uint8_t group) {
    T_GuideHelpInfo entry;
    entry.group = group;
    row.read({{"Level", &entry.Level},
              {"State", &entry.State},
              {"CommentID", &entry.CommentID},
              {"CommentID1", &entry.CommentID1},
              {"CommentID3", &entry.CommentID3},
              {"Ability", &entry.Ability},
              {"ImageIcon", &entry.ImageIcon}});
    for (const char* award : {"Award1", "Award2", "Award3"})
        if (row.has(award)) entry.Awards.push_back(row.text(award));
    entry.Award = numbers(row.text("Award"));
    return entry;
}

}  // namespace

HomeTables::HomeTables(TableRegistry& registry) : m_registry(registry) {
    registry.registerTable(skinTable, "qz_data/BuildSkinUp.xml",
                           [this](const Row& root) { return loadSkins(root); });
    registry.registerTable(guideTable, "qz_data/GuideHelp.xml",
                           [this](const Row& root) { return loadGuide(root); });
    registry.registerTable(helpTable, "qz_data/Help.xml", [this](const Row& root) {
        for (Row row : root) m_help.push_back({.NameID = row.i32("NameID"), .TextID = row.i32("TextID")});
        return true;
    });
    registry.registerTable(cashTable, "qz_data/CashReward.xml", [this](const Row& root) {
        for (Row row : root)
            m_cashRewards.push_back({.ID = row.u8("ID"),
                                     .Cash = row.i32("Cash"),
                                     .NameID = row.i32("NameID"),
                                     .ImageIcon = row.text("ImageIcon")});
        return true;
    });
}

bool HomeTables::loadSkins(const Row& root) {
    for (int32_t building : numbers(root.text("TalenBuildingId"))) m_talentBuildings.insert(building);
    uint8_t type = 0;  // a group without this attribute has that of the group before
    for (Row group : root) {
        group.read({{"Type", &type}});
        if (type == talentGroup) {
            for (Row row : group)
                if (row.u8("TypeMark") > PlainLook) m_talents.push_back(readTalents(row));
            continue;
        }
        T_BuildSkinTypeInfo& skinType =
            m_skinTypes.add(group.u8("TypeMark"), {.TypeMark = group.u8("TypeMark"),
                                                   .Maxlv = group.u8("Maxlv"),
                                                   .TypeText = group.i32("TypeText"),
                                                   .TypeLvText = group.i32("TypeLvText")});
        T_BuildSkinInfo* skin = nullptr;
        for (Row row : group) {  // a row for each level; those of a skin follow each other
            if (!skin || skin->SkinId != row.u16("SkinId"))
                skin = &m_skins.add(row.i32("SkinId"),
                                    {.SkinId = row.u16("SkinId"),
                                     .type = &skinType,
                                     .building = StaticDB::Instance()->GetBuildInfo(row.u16("ID")),
                                     .ChangeRes = Goods::of(exactly<3>(row.text("ChangeRes")))});
            skin->levels[row.i32("LvId")] = readSkinLevel(row, *skin);
            ++skinType.rows;
        }
    }
    return true;
}

bool HomeTables::loadGuide(const Row& root) {
    for (Row group : root) {
        T_GuideHelpTypeInfo type{.ID = group.u8("ID"), .Name = group.i32("Name"), .entries = {}};
        for (Row row : group) type.entries.push_back(readFeature(row, type.ID));
        m_guide.push_back(std::move(type));
    }
    return true;
}

const T_BuildSkinLvlInfo* T_BuildSkinInfo::GetLvlInfo(int32_t level) const {
    for (const auto& [id, row] : levels)
        if (row.Lv == level) return &row;
    return nullptr;
}

const T_BuildSkinTypeInfo* HomeTables::GetBuildSkinTypeInfo(int32_t mark) {
    m_registry.load(skinTable);
    return m_skinTypes.find(mark);
}

const Table<T_BuildSkinInfo, int32_t>& HomeTables::buildSkins() {
    m_registry.load(skinTable);
    return m_skins;
}

const T_BuildSkinInfo* HomeTables::GetBuildSkinInfo(int32_t skin) {
    m_registry.load(skinTable);
    return m_skins.find(skin);
}

void HomeTables::GetBuildSkinInfoByBuildId(int32_t building, std::vector<const T_BuildSkinInfo*>& skins) {
    m_registry.load(skinTable);
    skins.clear();
    for (const auto& [id, skin] : m_skins)
        if (skin->building && skin->building->Id == building) skins.push_back(skin);
}

const T_BuildSkinLvlInfo* HomeTables::GetBuildSkinLvlInfoByBuildId(int32_t building) {
    std::vector<const T_BuildSkinInfo*> skins;
    GetBuildSkinInfoByBuildId(building, skins);
    for (const T_BuildSkinInfo* skin : skins)
        if (skin->type->TypeMark == PlainLook) return skin->GetLvlInfo(1);
    return nullptr;
}

const T_BuildSkinLvlInfo* HomeTables::GetBuildSkinLvlInfoBySkinLvId(int32_t levelId) {
    m_registry.load(skinTable);
    for (const auto& [id, skin] : m_skins)
        if (auto level = skin->levels.find(levelId); level != skin->levels.end()) return &level->second;
    return nullptr;
}

const T_BuildSkinTalenInfo* HomeTables::GetBuildSkinTalenInfo(int32_t mark, int32_t level) {
    m_registry.load(skinTable);
    const T_BuildSkinTalenInfo* best = nullptr;
    for (const T_BuildSkinTalenInfo& row : m_talents)
        if (row.TypeMark == mark && row.SumLv <= level && (!best || row.SumLv > best->SumLv)) best = &row;
    return best;
}

const T_BuildSkinTalenInfo* HomeTables::GetBuildSkinTalenInfoByLvl(int32_t /*mark*/, int32_t position) {
    m_registry.load(skinTable);
    return levelRow(m_talents, position);
}

const std::vector<T_HelpInfo>& HomeTables::GetHelpInfos() {
    m_registry.load(helpTable);
    return m_help;
}

const std::vector<T_GuideHelpTypeInfo>& HomeTables::GetGuideHelpTypes() {
    m_registry.load(guideTable);
    return m_guide;
}

const T_GuideHelpInfo* HomeTables::GetGuideHelpInfo(int32_t group, int32_t level) {
    for (const T_GuideHelpTypeInfo& type : GetGuideHelpTypes())
        for (const T_GuideHelpInfo& entry : type.entries)
            if (type.ID == group && entry.Level == level) return &entry;
    return nullptr;
}

const T_GuideHelpInfo* HomeTables::GetGuideHelpInfoByCommentID(int32_t group, int32_t comment) {
    for (const T_GuideHelpTypeInfo& type : GetGuideHelpTypes())
        for (const T_GuideHelpInfo& entry : type.entries)
            if (type.ID == group && entry.CommentID == comment) return &entry;
    return nullptr;
}

const T_CashRewardInfo* HomeTables::GetCashRewardInfo(uint8_t id) {
    m_registry.load(cashTable);
    for (const T_CashRewardInfo& reward : m_cashRewards)
        if (reward.ID == id) return &reward;
    return nullptr;
}
