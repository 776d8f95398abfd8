#include "Classes/Logic/Player/BuildingSkins.h"

#include <algorithm>

#include "Classes/Data/Buildings.h"
#include "Classes/Data/HomeTables.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/Skills.h"
#include "Classes/Data/TalentSkill.h"
#include "Classes/Data/TalentTables.h"
#include "Classes/Net/Message.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"

namespace {

uint8_t markOf(const T_BuildSkinLvlInfo& level) {
    return level.skin && level.skin->type ? level.skin->type->TypeMark : 0;
}
bool isFor(const T_BuildSkinLvlInfo& level, uint16_t building) {
    return level.skin && level.skin->building && level.skin->building->Id == building;
}

}  // namespace

const T_BuildSkinLvlInfo* BuildingSkins::find(const Skins& skins, uint16_t id) {
    auto skin = skins.find(id);
    return skin == skins.end() ? nullptr : skin->second;
}

void BuildingSkins::Server_RespBuildSkinInfo(const MSG_RESP_BUILD_SKIN_INFO& m) {
    for (uint16_t id : Message::entries(m.owned, m.ownedCount))
        if (const T_BuildSkinLvlInfo* level = homeTables().GetBuildSkinLvlInfoBySkinLvId(id))
            m_owned[level->skin->SkinId] = level;
    if (m.full != 1) return;
    for (auto pair : Message::entries(m.bound, m.boundCount))
        if (const T_BuildSkinLvlInfo* level = homeTables().GetBuildSkinLvlInfoBySkinLvId(pair.level))
            m_bound[pair.building] = level;
    _resetBuildSkinTalenInfo();
    chooseTalent(m.selectedMark, m.variant);
}

void BuildingSkins::_resetBuildSkinTalenInfo() {
    m_talents.clear();
    m_markLevels.clear();
    for (auto [id, level] : m_owned)
        if (markOf(*level) > PlainLook) m_markLevels[markOf(*level)] += level->Lv;
    for (auto [mark, sum] : m_markLevels) {
        const T_BuildSkinTalenInfo* talent = homeTables().GetBuildSkinTalenInfo(mark, sum);
        if (!talent) continue;
        m_talents.push_back(talent);
        if (m_chosenTalent && m_chosenTalent->TypeMark == mark) m_chosenTalent = talent;
    }
}

void BuildingSkins::own(const T_BuildSkinLvlInfo& level) {
    m_owned[level.skin->SkinId] = &level;
    _resetBuildSkinTalenInfo();
}

void BuildingSkins::wear(uint16_t building, const T_BuildSkinLvlInfo& level) {
    m_bound[building] = &level;
    _resetBuildSkinTalenInfo();
}

void BuildingSkins::chooseTalent(uint16_t mark, uint16_t side) {
    const auto talent = std::ranges::find(m_talents, mark, &T_BuildSkinTalenInfo::TypeMark);
    m_chosenTalent = talent == m_talents.end() ? nullptr : *talent;
    m_chosenSide = side;
}

void BuildingSkins::GetBuildSkinInfo(uint16_t building, std::vector<const T_BuildSkinLvlInfo*>& skins) const {
    skins.clear();
    for (auto [id, level] : m_owned)
        if (isFor(*level, building)) skins.push_back(level);
}

int32_t BuildingSkins::GetPlayerBuildSkinAdd(uint16_t building, E_BuildSkinAddType type) const {
    int32_t sum = 0;
    for (auto [id, level] : m_owned) {
        if (!isFor(*level, building)) continue;
        if (type == SkinAddsHp) sum += level->Hp;
        if (type == SkinAddsPower) sum += level->GS;
    }
    return sum;
}

int BuildingSkins::GetBuildSkinSumLvl(uint8_t mark) const {
    auto sum = m_markLevels.find(mark);
    return sum == m_markLevels.end() ? 0 : sum->second;
}

const T_TalentInfo* BuildingSkins::GetBuildSkinTalentInfo() const {
    if (!m_chosenTalent) return nullptr;
    return talentTables().GetTalentInfo(
        uint16_t(m_chosenSide == SecondTalent ? m_chosenTalent->Talen2 : m_chosenTalent->Talen1));
}

const T_SkillInfo* BuildingSkins::GetBuildSkinSkillInfo(uint16_t building) const {
    const T_TalentInfo* talent =
        homeTables().IsTalenBuildingId(building) ? GetBuildSkinTalentInfo() : nullptr;
    return talent ? skillOfTalent(talent->Id) : nullptr;
}
