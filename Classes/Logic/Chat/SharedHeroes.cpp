#include "Classes/Logic/Chat/SharedHeroes.h"

#include <algorithm>

#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Object/HeroSpec.h"
#include "Classes/Logic/Player/PlayerHub.h"

PerAccount<SharedHeroes> sharedHeroes{PlayerHub::Clear::SharedHeroes};

namespace {

constexpr size_t MostOfEach = 50;

template <class T>
void keep(std::deque<T>& list, const T& hero) {
    list.push_back(hero);
    if (list.size() > MostOfEach) list.pop_front();
}

}  // namespace

void SharedHeroes::Server_RespSocialChatHeroInfo(const MSG_RESP_SOCIAL_CHAT_HEROINFO& m) {
    keep(m.scope == m.ToFriend ? m_private : m_guild, {m.owner, m.shareId, m.hero});
}

void SharedHeroes::Server_RespWorldChatHeroInfo(const MSG_RESP_GETWORLDCHAT_HEROINFO& m) {
    for (const SOCIAL_HEROINFO& hero : Message::entries(m.heroes, m.count)) keep(m_world, hero);
}

SOCIAL_HEROINFO SharedHeroes::takePrivate(int64_t owner, uint16_t shareId) {
    const auto found = std::find_if(m_private.begin(), m_private.end(), [=](const Shared& shared) {
        return shared.owner == owner && shared.shareId == shareId;
    });
    if (found == m_private.end()) return {};
    const SOCIAL_HEROINFO hero = found->hero;
    m_private.erase(found);
    return hero;
}

const SOCIAL_HEROINFO* SharedHeroes::GetSocialChatHeroInfo(int64_t owner, uint16_t shareId) const {
    const auto found = std::find_if(m_guild.rbegin(), m_guild.rend(), [=](const Shared& shared) {
        return shared.owner == owner && shared.shareId == shareId;
    });
    return found == m_guild.rend() ? nullptr : &found->hero;
}

const SOCIAL_HEROINFO* SharedHeroes::GetWorldChatHeroInfo(uint16_t shareId) const {
    const auto found = std::find_if(m_world.begin(), m_world.end(),
                                    [=](const SOCIAL_HEROINFO& hero) { return hero.shareId == shareId; });
    return found == m_world.end() ? nullptr : &*found;
}

SOCIAL_HEROINFO snapshotOf(const Hero& hero) {
    SOCIAL_HEROINFO seen{};
    seen.hero = hero.GetBaseID();
    seen.level = uint8_t(std::min(hero.GetLvl(), 255u));
    seen.skillLevel = uint8_t(hero.GetSkillLvl());
    seen.talent = hero.GetTalentID();
    seen.inscriptionLevel = hero.GetPosyLvl();
    std::copy(hero.GetPosys().begin(), hero.GetPosys().end(), seen.inscriptions);
    seen.soulArmsSkill = hero.GetSoulArmsId();
    if (const SoulArmsInfoNode* arms = hero.GetSoulArms()) {
        seen.soulArmsLevel = arms->level;
        seen.refineCount = arms->refineCount;
        std::copy(std::begin(arms->refines), std::end(arms->refines), seen.refines);
    }
    seen.fateLevel = hero.GetFateLvl();
    seen.protectorLevel = hero.GetProtectorLv();
    seen.peakLevel = hero.GetTopLevel();
    std::copy(std::begin(hero.skinBonuses()), std::end(hero.skinBonuses()), seen.skinBonuses);
    return seen;
}

Hero* makeHero(const SOCIAL_HEROINFO& seen) {
    HeroSpec spec;
    spec.kind = seen.hero;
    spec.level = seen.level;
    spec.skillLevel = seen.skillLevel;
    spec.talent = seen.talent;
    spec.posyLevel = seen.inscriptionLevel;
    std::copy(std::begin(seen.inscriptions), std::end(seen.inscriptions), spec.posys.begin());
    spec.fateLevel = seen.fateLevel;
    spec.protectorLevel = seen.protectorLevel;
    spec.peakLevel = seen.peakLevel;
    std::copy(std::begin(seen.skinBonuses), std::end(seen.skinBonuses), spec.skin.begin());
    spec.soulArms.id = seen.soulArmsLevel > 0;  // any id: the hero has an heirloom
    spec.soulArms.skill = seen.soulArmsSkill;
    spec.soulArms.hero = seen.hero;
    spec.soulArms.level = seen.soulArmsLevel;
    spec.soulArms.refineCount = std::min<uint8_t>(seen.refineCount, std::size(seen.refines));
    std::copy(std::begin(seen.refines), std::end(seen.refines), spec.soulArms.refines);
    return spec.make();
}
