// Smaller tables of the player's town: building skins, help pages, the list of features, cash rewards.
#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/Data/Table.h"

class Row;
class TableRegistry;
struct T_BuildInfo;

// A set of building skins.
struct T_BuildSkinTypeInfo {
    uint8_t TypeMark = 0;    // its number; `PlainLook` for the skins that all players have
    uint8_t Maxlv = 0;       // not used
    int32_t TypeText = 0;    // its name
    int32_t TypeLvText = 0;  // not used
    int32_t rows = 0;        // levels of all its skins together
};

struct T_BuildSkinInfo;
struct T_BuildSkinLvlInfo {
    uint8_t Lv = 0;        // from 1
    int32_t LvId = 0;      // unique among the levels of all skins
    int32_t NextLvId = 0;  // 0 after the last level
    int32_t Hp = 0;        // percent more HP for the building
    int32_t GS = 0;        // battle power
    Goods Resources;       // price of the next level
    const T_BuildSkinInfo* skin = nullptr;
};

struct T_BuildSkinInfo {
    uint16_t SkinId = 0;
    const T_BuildSkinTypeInfo* type = nullptr;                  // never null in the table
    const T_BuildInfo* building = nullptr;                      // null if the table of buildings lacks it
    Goods ChangeRes;                                            // price of the skin
    std::map<int32_t, T_BuildSkinLvlInfo> levels;               // by LvId
    const T_BuildSkinLvlInfo* GetLvlInfo(int32_t level) const;  // by `Lv`; null: no such level
};

// Two talents from which the player chooses one when the levels of a set's skins add up to `SumLv`.
struct T_BuildSkinTalenInfo {
    uint8_t TypeMark = 0, SkillLv = 0;  // the set, and the talents' level
    int32_t SumLv = 0, Talen1 = 0, Talen2 = 0;
    std::string Talan1_Icon, Talan2_Icon;
};

// A page of the help in the settings.
struct T_HelpInfo {
    int32_t NameID = 0, TextID = 0;
};

// An entry in the list of features, which is divided into groups.
struct T_GuideHelpInfo {
    // `Level`: position in the group, from 1. `State`: 1 if it has a button that leads there.
    uint8_t Level = 0, group = 0, State = 0;
    // `CommentID`: the name, by which the code knows what to open. `CommentID1`: an explanation.
    // `CommentID3`: what is shown while the feature is ready. `Ability`: the battle power that it needs; in
    // the group for beginners, up to which it is shown; 0: any.
    int32_t CommentID = 0, CommentID1 = 0, CommentID3 = 0, Ability = 0;
    std::string ImageIcon;
    std::vector<std::string> Awards;  // pictures of rewards
    std::vector<int32_t> Award;       // the resources that these pictures show
};

struct T_GuideHelpTypeInfo {
    uint8_t ID = 0;
    int32_t Name = 0;
    std::vector<T_GuideHelpInfo> entries;
};

// A small task, such as a rating. `Cash`: credits that it brings once; 0: none. `ID`: see CashRewardList.cpp.
struct T_CashRewardInfo {
    uint8_t ID = 0;
    int32_t Cash = 0, NameID = 0;
    std::string ImageIcon;
};

class HomeTables {
public:
    explicit HomeTables(TableRegistry& registry);

    // The getters read their table if necessary, except `IsTalenBuildingId`. They return null for an unknown
    // id.

    // --- Building skins
    const T_BuildSkinTypeInfo* GetBuildSkinTypeInfo(int32_t mark);
    const T_BuildSkinInfo* GetBuildSkinInfo(int32_t skin);
    const Table<T_BuildSkinInfo, int32_t>& buildSkins();
    // Sets `skins` to the skins for a kind of building.
    void GetBuildSkinInfoByBuildId(int32_t building, std::vector<const T_BuildSkinInfo*>& skins);
    // Returns the first level of the building's plain look, or null.
    const T_BuildSkinLvlInfo* GetBuildSkinLvlInfoByBuildId(int32_t building);
    const T_BuildSkinLvlInfo* GetBuildSkinLvlInfoBySkinLvId(int32_t levelId);
    // `GetBuildSkinTalenInfo` returns the best talents that the set `mark` unlocks when its skins' levels add
    // up to `level`, or null.
    // `GetBuildSkinTalenInfoByLvl` ignores `mark` and returns row `position` of the whole list, from 1.
    const T_BuildSkinTalenInfo* GetBuildSkinTalenInfo(int32_t mark, int32_t level);
    const T_BuildSkinTalenInfo* GetBuildSkinTalenInfoByLvl(int32_t mark, int32_t position);
    // Whether talents of skins work for this kind of building. The table has to be read before.
    bool IsTalenBuildingId(int32_t building) const { return m_talentBuildings.contains(building); }

    // --- The other tables
    const std::vector<T_HelpInfo>& GetHelpInfos();
    const std::vector<T_GuideHelpTypeInfo>& GetGuideHelpTypes();
    // `level`: position in the group, from 1; `comment`: the entry's `CommentID`.
    const T_GuideHelpInfo* GetGuideHelpInfo(int32_t group, int32_t level);
    const T_GuideHelpInfo* GetGuideHelpInfoByCommentID(int32_t group, int32_t comment);
    const T_CashRewardInfo* GetCashRewardInfo(uint8_t id);

private:
    bool loadSkins(const Row& root);
    bool loadGuide(const Row& root);

    TableRegistry& m_registry;
    std::set<int32_t> m_talentBuildings;
    Table<T_BuildSkinTypeInfo, int32_t> m_skinTypes;
    Table<T_BuildSkinInfo, int32_t> m_skins;
    std::vector<T_BuildSkinTalenInfo> m_talents;
    std::vector<T_HelpInfo> m_help;
    std::vector<T_GuideHelpTypeInfo> m_guide;
    std::vector<T_CashRewardInfo> m_cashRewards;
};

HomeTables& homeTables();  // a part of `StaticDB`
