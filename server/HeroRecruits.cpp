// New heroes: up to three at once for sparks, one for ribbons or for free, and several in the season's
// offers.
#include <algorithm>
#include <array>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Net/NetCenter/ActivityMessages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/RecruitRecords.h"
#include "server/Bag.h"
#include "server/Feature.h"
#include "server/Heroes.h"

namespace sample {

namespace {

constexpr int ReceiptsEach = 10;  // for a hero who costs sparks, outside of the offers
// The season's two offers: heroes for calling cards, and the parade for sparks.
constexpr int HeroesForCards = 3, CardsEach = SeasonCards;
constexpr int HeroesOfParade = 10, SparksForParade = 900, ReceiptsForParade = 150;
constexpr int32_t CardsSeconds = 2 * Day, ParadeSeconds = Day / 2;  // shown as the time that is left
constexpr std::array<uint16_t, 10> heroKinds = {TamParcel,     WispCaraway,  OldBodkin, FennRushlight,
                                                GrannyThistle, SomebodyElse, Burl,      AuntSixpence,
                                                TheMayor,      MartaRye};

uint16_t nextKind(Account& me) { return heroKinds[me.get<Heroes>().chances++ % heroKinds.size()]; }

// Pays for new heroes: with sparks, with ribbons, or now and then with nothing. Only with sparks can several
// be called at once.
bool payForCall(Account& me, uint32_t way, int count) {
    Heroes& heroes = me.get<Heroes>();
    if (way == RecruitCredits && pay(me, Sparks, tables().heroHeader().NeedCash * count)) {
        earn(me, Receipts, ReceiptsEach * count);
        return true;
    }
    if (count > 1) return false;
    const int32_t ribbons = tables().GetHeroDrawHonor(heroes.honorRecruits + 1);
    if (way == RecruitHonor && ribbons >= 0 && pay(me, Ribbons, ribbons)) {
        ++heroes.honorRecruits;
        return true;
    }
    if (way != RecruitFree || now() < heroes.freeRecruit) return false;
    heroes.freeRecruit = now() + ms(FreeDrawPause);
    return true;
}

void recruit(Account& me, const MSG_REQUEST_CREATEHERO& request) {  // messages 1502, 1538
    const int count = std::clamp<int>(request.count, 1, 3);
    constexpr uint16_t wantsItems = 1538;
    const bool asItems = request.head.id == wantsItems;
    if ((!asItems && freePlaces(me) < count) || !payForCall(me, request.kind, count))
        return asItems ? me.send(MSG_RESP_CREATEHEROEX{.result = MSG_RESP_CREATEHEROEX::Refused})
                       : me.send(MSG_RESP_CREATEHERO{.result = MSG_RESP_CREATEHERO::Refused});
    const int32_t nextFree = secondsUntil(me.get<Heroes>().freeRecruit);
    const E_HeroDrawn draw = request.kind == RecruitHonor  ? DrawnForHonor
                             : request.kind == RecruitFree ? DrawnFree
                                                           : DrawnForCredits;
    if (asItems) {
        MSG_RESP_CREATEHEROEX m{.count = count, .result = m.Came, .draw = draw, .nextFree = nextFree};
        for (int i = 0; i < count; ++i) {
            m.heroes[i].kind = nextKind(me);
            put(me, keepsakeOf(m.heroes[i].kind));
        }
        return me.send(m);
    }
    MSG_RESP_CREATEHERO m{.count = count, .draw = draw, .nextFree = nextFree, .result = m.Came};
    for (int i = 0; i < count; ++i) m.heroes[i] = addHero(me, nextKind(me));
    me.send(m);
}

void showOffers(Account& me) {  // message 6094
    MSG_RESP_HEROLOTTERY_INFO lottery{};
    lottery.seconds = ParadeSeconds;
    lottery.price = SparksForParade;
    lottery.extra = ReceiptsForParade;
    setText(lottery.name, "Big parade");
    setText(lottery.title, "Ten in a row");
    lottery.currency = MSG_RESP_HEROLOTTERY_INFO::Credits;
    me.send(lottery);
    MSG_RESP_HEROAC_INFO limited{};
    limited.seconds = CardsSeconds;
    setText(limited.name, "Autumn call");
    setText(limited.title, "Three at once");
    limited.heroes = HeroesForCards;
    limited.product = SeasonProduct;
    limited.price = 2;
    limited.cardsNeeded = CardsEach;
    // A bubble at the Calling Bell announces the open offer. So it is only open for players who have a card.
    limited.closed = !countOf(me, CallingCard);
    limited.picture = 1;
    for (uint16_t kind : heroKinds)
        limited.rewards[limited.rewardCount++] = {
            .amount = 1,
            .id = kind,
            .kind = RewardHero,
            .mark = tables().GetHeroInfo(kind)->Quality == QualityPurple ? RareInPool : uint8_t(0)};
    me.send(limited);
}

void draw(Account& me, const MSG_REQUEST_VALUE& request) {  // message 6096
    // An `E_HeroDraw`, plus 1 if the player wants keepsakes in place of heroes.
    const auto way = uint8_t(request.value);
    const bool asItems = way % 2, isParade = way >= DrawLottery;
    const auto fill = [&](auto m, int count, auto pays) {
        m.seconds = isParade ? ParadeSeconds : CardsSeconds;
        m.result = !asItems && freePlaces(me) < count ? m.NoPlace : pays() ? m.Came : m.TooFewCards;
        for (int i = 0; m.result == m.Came && i < count; ++i) {
            const uint16_t kind = nextKind(me);
            if (!asItems) {
                m.heroes[m.count++] = addHero(me, kind);
                continue;
            }
            const uint16_t keepsake = keepsakeOf(kind);
            put(me, keepsake);
            m.rewards[i] = {.amount = 1, .id = keepsake, .kind = AC_Reward_Info::Item};
        }
        me.send(m);
    };
    if (!isParade)
        return fill(MSG_RESP_HEROAC_GET{}, HeroesForCards, [&] { return take(me, CallingCard, CardsEach); });
    fill(MSG_RESP_HEROLOTTERY_GET{}, HeroesOfParade, [&] {
        if (!pay(me, Sparks, SparksForParade)) return false;
        earn(me, Receipts, ReceiptsForParade);
        return true;
    });
}

}  // namespace

void InstallHeroRecruits() {
    on(1502, recruit);
    on(1538, recruit);
    on(6094, showOffers);
    on(6096, draw);
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) {
        m.honorRecruits = uint32_t(owner.get<Heroes>().honorRecruits);
        m.recruitFreeTime = uint32_t(secondsUntil(owner.get<Heroes>().freeRecruit));
    });
}

}  // namespace sample
