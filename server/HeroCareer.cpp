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

void awaken(Account& me, const MSG_REQUEST_HERO_AWAKE& m) {
    Heroes& heroes = me.get<Heroes>();
    Hero* hero = heroes.find(m.hero);
    const T_HeroAwakeInfo* row = hero ? tables().GetHeroAwarkInfo(hero->kind) : nullptr;
    MSG_RESP_HERO_AWAKE reply{.result = 1, .hero = m.hero};  // refused
    const auto family = Message::entries(m.heroes, m.count);
    const bool fit = row && levelOf(*hero) >= row->LevelNeed &&
                     m.chips + m.item.count + int(family.size()) >= row->HeroNeedCount &&
                     (!m.chips || row->HeroChipInstead > 0) &&
                     (!m.item.count || familyIn(m.item.id) == row->HeroNeed) && areOwn(me, family) &&
                     std::ranges::all_of(family, [&](uint8_t id) {
                         const Hero* other = heroes.find(id);
                         return other != hero && familyOf(other->kind) == familyOf(hero->kind);
                     });
    if (!fit || !payAll(me, std::vector<Goods>{{CostRedEssence, 0, row->OtherNeed},
                                               {CostItem, row->ItemNeed.id, row->ItemNeed.count},
                                               {CostKeepsakes, 0, m.chips * row->HeroChipInstead},
                                               {CostItem, m.item.id, m.item.count}}))
        return me.send(reply, reply.materials, 0);
    const int64_t known =
        int64_t(hero->exp) - tables().GetHeroUpgradeExp(hero->kind, uint8_t(row->LevelNeed - 1));
    const int64_t each = tables().expBackBase();
    if (known > 0 && each > 0) put(me, tables().expBackItem(), int((known + each - 1) / each));
    hero->kind = row->NextId;
    hero->exp = 0;
    for (uint8_t id : family) {
        reply.materials[reply.count++] = id;
        removeHero(me, id);
    }
    reply.result = 0;
    me.send(reply, reply.materials, reply.count);
}

void swapKeepsakes(Account& me, const MSG_REQUEST_BATCHEXCHANGEHEROCHIP& request) {
    const auto kind = uint16_t(request.kind);
    const int count = std::clamp(request.count, 0, 80);
    const auto price = int32_t(tables().GetHeroClipNum(kind));
    const bool paid = price > 0 && count > 0 && (request.asItems || freePlaces(me) >= count) &&
                      payAll(me, std::vector<Goods>{{CostKeepsakes, 0, price * count}});
    if (request.asItems || !paid) {
        if (paid) put(me, keepsakeOf(kind), count);
        using Answer = MSG_RESP_EXCHANGEHEROCHIPEX;
        return me.send(Answer{.result = paid ? Answer::Came : Answer::BagFull, .kind = kind});
    }
    MSG_RESP_EXCHANGEHEROCHIPEX2 m{.count = count, .done = 1};
    for (int i = 0; i < count; ++i) {
        const Hero& hero = addHero(me, kind);
        m.heroes[i] = {.id = hero.id, .kind = hero.kind, .talent = hero.talent};
    }
    me.send(m);
}

void raisePeakLevel(Account& me, const MSG_REQUEST_VALUE& m) {  // message 6200
    using Answer = MSG_RESP_HEROTOPLV_UPGRADE;
    Hero* hero = me.get<Heroes>().find(uint32_t(m.value));
    const T_HeroInfo* kind = hero ? tables().GetHeroInfo(hero->kind) : nullptr;
    const TopLevelInfo* next = hero ? tables().GetTopLevelInfoByLvl(hero->peakLevel + 1) : nullptr;
    const bool grown = kind && !kind->NextID && levelOf(*hero) >= kind->MaxLvl;
    const uint8_t result = !grown || !next                          ? Answer::CantYet
                           : int64_t(hero->peakExp) < next->NeedExp ? Answer::ReadTooLittle
                           : !payAll(me, next->Cost)                ? Answer::TooPoor
                                                                    : Answer::Climbed;
    if (result == Answer::Climbed) {
        ++hero->peakLevel;
        hero->peakExp -= uint32_t(next->NeedExp);
    }
    me.send(Answer{.hero = uint32_t(m.value),
                   .peakExp = hero ? hero->peakExp : 0,
                   .peakLevel = hero ? hero->peakLevel : uint16_t(0),
                   .result = result});
}

}  // namespace

void InstallHeroCareer() {
    on(awaken);
    on(swapKeepsakes);
    on(6200, raisePeakLevel);
}

}  // namespace sample
