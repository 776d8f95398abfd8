// Awakens heroes, and lets them climb peaks. Also swaps keepsakes for new heroes.
#include <algorithm>

#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Bag/HeroCosts.h"
#include "Classes/Net/HeroGrowthRecords.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/RecruitRecords.h"
#include "server/Costs.h"
#include "server/Feature.h"
#include "server/Heroes.h"

namespace sample {

namespace {

// Whether a hero has the level to awaken, and the player offers what an awakening uses up: heroes of the same
// family, or keepsakes and hero cards in place of some of them.
bool canAwaken(Account& me, const Hero& hero, const T_HeroAwakeInfo& needs, const MSG_REQUEST_HERO_AWAKE& m) {
    const auto usedUp = Message::entries(m.heroes, m.count);
    const int replaced = m.chips + m.item.count;
    if (levelOf(hero) < needs.LevelNeed) return false;
    if (replaced + int(usedUp.size()) < needs.HeroNeedCount) return false;
    if (m.chips && needs.HeroChipInstead <= 0) return false;  // keepsakes can't replace these heroes
    if (m.item.count && familyIn(m.item.id) != needs.HeroNeed) return false;
    const auto isRelative = [&](uint8_t id) {
        return id != hero.id && familyOf(me.get<Heroes>().find(id)->kind) == familyOf(hero.kind);
    };
    return areOwn(me, usedUp) && std::ranges::all_of(usedUp, isRelative);
}

// Takes what an awakening costs besides heroes. Returns false if the player can't pay.
bool payForAwakening(Account& me, const T_HeroAwakeInfo& needs, const MSG_REQUEST_HERO_AWAKE& m) {
    const Goods costs[] = {{.type = CostRedEssence, .amount = needs.OtherNeed},
                           {.type = CostItem, .id = needs.ItemNeed.id, .amount = needs.ItemNeed.count},
                           {.type = CostKeepsakes, .amount = m.chips * needs.HeroChipInstead},
                           {.type = CostItem, .id = m.item.id, .amount = m.item.count}};
    return payAll(me, costs);
}

// An awakened hero begins without experience. What he had learned beyond the needed level is paid back in
// items.
void payBack(Account& me, const Hero& hero, int neededLevel) {
    const int64_t beyond =
        int64_t(hero.exp) - tables().GetHeroUpgradeExp(hero.kind, uint8_t(neededLevel - 1));
    if (const int64_t count = tables().expBackCount(beyond)) put(me, tables().expBackItem(), int(count));
}

void awaken(Account& me, const MSG_REQUEST_HERO_AWAKE& m) {
    constexpr uint8_t awakened = 0, refused = 1;
    MSG_RESP_HERO_AWAKE reply{.result = refused, .hero = m.hero};
    Hero* hero = me.get<Heroes>().find(m.hero);
    const T_HeroAwakeInfo* needs = hero ? tables().GetHeroAwarkInfo(hero->kind) : nullptr;
    if (!needs || !canAwaken(me, *hero, *needs, m) || !payForAwakening(me, *needs, m))
        return me.send(reply, reply.materials, 0);
    payBack(me, *hero, needs->LevelNeed);
    hero->kind = needs->NextId;
    hero->exp = 0;
    for (uint8_t id : Message::entries(m.heroes, m.count)) {
        reply.materials[reply.count++] = id;
        removeHero(me, id);
    }
    reply.result = awakened;
    me.send(reply, reply.materials, reply.count);
}

void swapKeepsakes(Account& me, const MSG_REQUEST_BATCHEXCHANGEHEROCHIP& request) {
    using AsItems = MSG_RESP_EXCHANGEHEROCHIPEX;  // also sent if the swap was refused
    using AsHeroes = MSG_RESP_EXCHANGEHEROCHIPEX2;
    const auto kind = uint16_t(request.kind);
    const int count = std::clamp(request.count, 0, int(std::size(AsHeroes{}.heroes)));
    const auto price = int32_t(tables().GetHeroClipNum(kind));  // 0: the hero isn't sold
    const bool hasRoom = request.asItems || freePlaces(me) >= count;
    const Goods costs[] = {{.type = CostKeepsakes, .amount = price * count}};
    const bool paid = price > 0 && count > 0 && hasRoom && payAll(me, costs);
    if (!paid) return me.send(AsItems{.result = AsItems::BagFull, .kind = kind});
    if (request.asItems) {
        put(me, keepsakeOf(kind), count);
        return me.send(AsItems{.result = AsItems::Came, .kind = kind});
    }
    AsHeroes m{.count = count, .done = 1};
    for (int i = 0; i < count; ++i) {
        const Hero& hero = addHero(me, kind);
        m.heroes[i] = {.id = hero.id, .kind = hero.kind, .talent = hero.talent};
    }
    me.send(m);
}

// Raises the hero's peak level if he can climb peaks, has read enough, and the player can pay.
MSG_RESP_HEROTOPLV_UPGRADE::Result climb(Account& me, Hero& hero) {
    using Answer = MSG_RESP_HEROTOPLV_UPGRADE;
    const T_HeroInfo* kind = tables().GetHeroInfo(hero.kind);
    const TopLevelInfo* next = tables().GetTopLevelInfoByLvl(hero.peakLevel + 1);
    if (!kind || !kind->canClimbPeaks(levelOf(hero)) || !next) return Answer::CantYet;
    if (int64_t(hero.peakExp) < next->NeedExp) return Answer::ReadTooLittle;
    if (!payAll(me, next->Cost)) return Answer::TooPoor;
    ++hero.peakLevel;
    hero.peakExp -= uint32_t(next->NeedExp);
    return Answer::Climbed;
}

void raisePeakLevel(Account& me, const MSG_REQUEST_VALUE& m) {  // message 6200
    MSG_RESP_HEROTOPLV_UPGRADE reply{.hero = uint32_t(m.value), .result = reply.CantYet};
    if (Hero* hero = me.get<Heroes>().find(reply.hero)) {
        reply.result = climb(me, *hero);
        reply.peakExp = hero->peakExp;
        reply.peakLevel = hero->peakLevel;
    }
    me.send(reply);
}

}  // namespace

void InstallHeroCareer() {
    on(awaken);
    on(swapKeepsakes);
    on(6200, raisePeakLevel);
}

}  // namespace sample
