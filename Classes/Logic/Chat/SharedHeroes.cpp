#include "Classes/Logic/Chat/SharedHeroes.h"

#include <algorithm>
#include <iterator>

#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Object/HeroSpec.h"
#include "Classes/Logic/Player/PlayerHub.h"

PerAccount<SharedHeroes> sharedHeroes{PlayerHub::Clear::SharedHeroes};

namespace {

constexpr size_t MostInAList = 50;

template <class T>
void keep(std::deque<T>& list, const T& hero) {
    list.push_back(hero);
    if (list.size() > MostInAList) list.pop_front();
}

// Returns a function that finds the hero of a line in `m_private` or `m_guild`.
auto isSharedBy(int64_t userId, uint16_t shareId) {
    return [=](const auto& shared) { return shared.userId == userId && shared.shareId == shareId; };
}

}  // namespace

void SharedHeroes::Server_RespSocialChatHeroInfo(const MSG_RESP_SOCIAL_CHAT_HEROINFO& m) {
    keep(m.scope == m.ToFriend ? m_private : m_guild, {m.userId, m.shareId, m.hero});
}

void SharedHeroes::Server_RespWorldChatHeroInfo(const MSG_RESP_GETWORLDCHAT_HEROINFO& m) {
    for (const SOCIAL_HEROINFO& hero : Message::entries(m.heroes, m.count)) keep(m_world, hero);
}

SOCIAL_HEROINFO SharedHeroes::takePrivate(int64_t receiver, uint16_t shareId) {
    const auto found = std::ranges::find_if(m_private, isSharedBy(receiver, shareId));
    if (found == m_private.end()) return {};
    const SOCIAL_HEROINFO hero = found->hero;
    m_private.erase(found);
    return hero;
}

const SOCIAL_HEROINFO* SharedHeroes::GetSocialChatHeroInfo(int64_t sender, uint16_t shareId) const {
    // If a member has shown the same hero several times, the last one has his present values.
    const auto found = std::find_if(m_guild.rbegin(), m_guild.rend(), isSharedBy(sender, shareId));
    return found == m_guild.rend() ? nullptr : &found->hero;
}

const SOCIAL_HEROINFO* SharedHeroes::GetWorldChatHeroInfo(uint16_t shareId) const {
    const auto found = std::ranges::find(m_world, shareId, &SOCIAL_HEROINFO::shareId);
    return found == m_world.end() ? nullptr : &*found;
}

SOCIAL_HEROINFO snapshotOf(const Hero& hero) {
    SOCIAL_HEROINFO seen{};
    seen.kind = hero.GetBaseID();
    seen.level = uint8_t(std::min(hero.GetLvl(), 255u));
    seen.skillLevel = uint8_t(hero.GetSkillLvl());
    seen.talent = hero.GetTalentID();
    seen.posyLevel = hero.GetPosyLvl();
    seen.posys = hero.GetPosys();
    seen.soulArmsSkill = hero.GetSoulArmsId();
    if (const SoulArmsInfoNode* arms = hero.GetSoulArms()) {
        seen.soulArmsLevel = arms->level;
        seen.refineCount = arms->refineCount;
        std::ranges::copy(arms->refines, seen.refines);
    }
    seen.fateLevel = hero.GetFateLvl();
    seen.protectorLevel = hero.GetProtectorLv();
    seen.peakLevel = hero.GetTopLevel();
    std::ranges::copy(hero.skinBonuses(), seen.skin.begin());
    return seen;
}

Hero* makeHero(const SOCIAL_HEROINFO& seen) {
    constexpr int32_t noId = 0;  // he is none of the player's heroes
    HeroSpec spec = HeroSpec::of(seen, noId);
    spec.skillLevel = seen.skillLevel;
    if (seen.soulArmsLevel > 0) {
        constexpr uint16_t anyId = 1;  // the record doesn't have the id, which only has to differ from 0
        spec.soulArms = {.id = anyId,
                         .skill = seen.soulArmsSkill,
                         .hero = seen.kind,
                         .level = seen.soulArmsLevel,
                         .refineCount = std::min<uint8_t>(seen.refineCount, std::size(seen.refines))};
        std::ranges::copy(seen.refines, spec.soulArms.refines);
    }
    return spec.make();
}
