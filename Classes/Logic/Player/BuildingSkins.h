// A player's skins for buildings. Each one improves all buildings of its kind. Skins with the same mark are a
// set. When the skins of a set have enough levels, two talents open. Of all open talents, the player chooses
// one.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

struct T_BuildSkinLvlInfo;
struct T_BuildSkinTalenInfo;
struct T_SkillInfo;
struct T_TalentInfo;
struct MSG_RESP_BUILD_SKIN_INFO;

enum E_BuildSkinAddType { SkinAddsHp = 0, SkinAddsPower = 1 };
// Which talent of a `T_BuildSkinTalenInfo` the player has chosen.
enum BuildSkinSide : uint16_t { FirstTalent = 0, SecondTalent = 1 };

class BuildingSkins {
public:
    void Server_RespBuildSkinInfo(const MSG_RESP_BUILD_SKIN_INFO& message);

    // The level of a skin; null if the player doesn't own it.
    const T_BuildSkinLvlInfo* GetBuildSkinInfoBySkinID(uint16_t skin) const { return find(m_owned, skin); }
    // The skin that buildings of this kind have; null: none.
    const T_BuildSkinLvlInfo* GetBuildSkinBindInfo(uint16_t building) const {
        return find(m_bound, building);
    }
    // Replaces `skins` by the player's skins for buildings of this kind.
    void GetBuildSkinInfo(uint16_t building, std::vector<const T_BuildSkinLvlInfo*>& skins) const;
    // What the player's skins for buildings of this kind add: percent more HP, or battle power.
    int32_t GetPlayerBuildSkinAdd(uint16_t building, E_BuildSkinAddType type) const;
    // The sum of the levels of all skins with this mark, from which the level of their talents follows.
    int GetBuildSkinSumLvl(uint8_t mark) const;
    // Null without a chosen talent.
    const T_TalentInfo* GetBuildSkinTalentInfo() const;
    // Null without a chosen talent, and for buildings on which talents don't work.
    const T_SkillInfo* GetBuildSkinSkillInfo(uint16_t building) const;
    // The talents that the skins have opened, one row for each mark.
    const std::vector<const T_BuildSkinTalenInfo*>& talents() const { return m_talents; }
    // The row of talents from which the player has chosen one; null: none. `chosenSide`: a `BuildSkinSide`.
    const T_BuildSkinTalenInfo* chosenTalent() const { return m_chosenTalent; }
    uint16_t chosenSide() const { return m_chosenSide; }

    void own(const T_BuildSkinLvlInfo& level);  // adds a skin, or changes its level
    // Sets the skin that buildings of this kind have.
    void wear(uint16_t building, const T_BuildSkinLvlInfo& level);
    // Chooses a talent of this mark. If none of them is open, the player then has no chosen talent.
    void chooseTalent(uint16_t mark, uint16_t side);

private:
    using Skins = std::map<uint16_t, const T_BuildSkinLvlInfo*>;
    static const T_BuildSkinLvlInfo* find(const Skins& skins, uint16_t id);
    void _resetBuildSkinTalenInfo();  // updates `m_markLevels` and `m_talents`

    Skins m_owned;                        // the levels of the owned skins, by skin id
    Skins m_bound;                        // the skin that buildings have, by kind of building
    std::map<uint8_t, int> m_markLevels;  // sum of the levels of all skins with this mark
    std::vector<const T_BuildSkinTalenInfo*> m_talents;
    const T_BuildSkinTalenInfo* m_chosenTalent = nullptr;
    uint16_t m_chosenSide = FirstTalent;
};
