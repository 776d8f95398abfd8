// New heroes: up to three at once for sparks, one for ribbons or for free, and several in the season's
// offers.
#include <algorithm>
#include <iterator>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Net/NetCenter/ActivityMessages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/RecruitRecords.h"
#include "engine/base/Time.h"
#include "server/Bag.h"
#include "server/Feature.h"
#include "server/Heroes.h"

namespace sample {

namespace {

constexpr int ReceiptsEach = 10;  // for a hero who costs sparks, outside of the offers
// The season's two offers: heroes for calling cards, and the parade for sparks.
constexpr int HeroesForCards = 3, CardsForThem = SeasonCards;
constexpr int HeroesOfParade = 10, SparksForParade = 900, ReceiptsForParade = 150;
constexpr int32_t CardsSeconds = 2 * Day, ParadeSeconds = Day / 2;  // then the same offer begins again
constexpr uint16_t heroKinds[] = {TamParcel,    WispCaraway, OldBodkin,    FennRushlight, GrannyThistle,
                                  SomebodyElse, Burl,        AuntSixpence, TheMayor,      MartaRye};

// How many seconds an offer that lasts `seconds` still goes on.
int32_t leftOf(int32_t seconds) { return seconds - int32_t(engine::Time::calendar() % seconds); }

uint16_t nextKind(Account& me) { return heroKinds[me.get<Heroes>().chances++ % std::size(heroKinds)]; }

// Pays for new heroes: with sparks, with ribbons, or now and then with nothing. Only with sparks can several
// be called at once.
bool payForCall(Account& me, uint32_t way, int count) {
    Heroes& heroes = me.get<Heroes>();
    if (way > RecruitFree || (count > 1 && way != RecruitCredits)) return false;
    switch (E_HeroRecruit(way)) {
        case RecruitCredits:
            if (!pay(me, Sparks, tables().heroHeader().NeedCash * count)) return false;
            earn(me, Receipts, ReceiptsEach * count);
            return true;
        case RecruitHonor: {
            const int32_t ribbons = tables().GetHeroDrawHonor(heroes.honorRecruits + 1);
            if (ribbons < 0 || !pay(me, Ribbons, ribbons)) return false;
            ++heroes.honorRecruits;
            return true;
        }
        case RecruitFree:
            if (now() < heroes.freeRecruit) return false;
            heroes.freeRecruit = now() + ms(FreeDrawPause);
            return true;
    }
    return false;
}

E_HeroDrawn drawnFor(uint32_t way) {
    if (way == RecruitHonor) return DrawnForHonor;
    return way == RecruitFree ? DrawnFree : DrawnForCredits;
}

void recruit(Account& me, const MSG_REQUEST_CREATEHERO& request) {  // messages 1502, 1538
    constexpr int mostAtOnce = 3;
    const int count = std::clamp<int>(request.count, 1, mostAtOnce);
    constexpr uint16_t wantsItems = 1538;
    const bool asItems = request.head.id == wantsItems;
    if ((!asItems && freePlaces(me) < count) || !payForCall(me, request.kind, count))
        return asItems ? me.send(MSG_RESP_CREATEHEROEX{.result = MSG_RESP_CREATEHEROEX::Refused})
                       : me.send(MSG_RESP_CREATEHERO{.result = MSG_RESP_CREATEHERO::Refused});
    const int32_t nextFree = secondsUntil(me.get<Heroes>().freeRecruit);
    const E_HeroDrawn draw = drawnFor(request.kind);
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
    MSG_RESP_HEROLOTTERY_INFO parade{.seconds = leftOf(ParadeSeconds),
                                     .extra = ReceiptsForParade,
                                     .price = SparksForParade,
                                     .currency = MSG_RESP_HEROLOTTERY_INFO::Credits};
    setText(parade.name, "Big parade");
    setText(parade.title, "Ten in a row");
    me.send(parade);

    MSG_RESP_HEROAC_INFO forCards{.seconds = leftOf(CardsSeconds),
                                  .product = SeasonProduct,
                                  .heroes = HeroesForCards,
                                  .cardsNeeded = CardsForThem,
                                  .picture = 1,
                                  .price = 2};
    setText(forCards.name, "Autumn call");
    setText(forCards.title, "Three at once");
    // A bubble at the Calling Bell announces the open offer. So it is only open for players who have a card.
    forCards.closed = !countOf(me, CallingCard);
    for (uint16_t kind : heroKinds)
        forCards.rewards[forCards.rewardCount++] = {
            .amount = 1,
            .id = kind,
            .kind = RewardHero,
            .mark = tables().GetHeroInfo(kind)->Quality == QualityPurple ? RareInPool : uint8_t(0)};
    me.send(forCards);
}

bool payWithCards(Account& me) { return take(me, CallingCard, CardsForThem); }
bool payForParade(Account& me) {
    if (!pay(me, Sparks, SparksForParade)) return false;
    earn(me, Receipts, ReceiptsForParade);
    return true;
}

// Gives `count` heroes, or their keepsakes if `asItems`, when the player has room for them and `pays` has
// taken the price. `reply` is the record that is sent.
template <class Reply>
void giveHeroes(Account& me, Reply reply, int count, bool asItems, bool (*pays)(Account& me)) {
    if (!asItems && freePlaces(me) < count)
        reply.result = Reply::NoPlace;
    else
        reply.result = pays(me) ? Reply::Came : Reply::TooFewCards;
    for (int i = 0; reply.result == Reply::Came && i < count; ++i) {
        const uint16_t kind = nextKind(me);
        if (asItems) {
            put(me, keepsakeOf(kind));
            reply.rewards[i] = {.amount = 1, .id = keepsakeOf(kind), .kind = AC_Reward_Info::Item};
        } else {
            reply.heroes[reply.count++] = addHero(me, kind);
        }
    }
    me.send(reply);
}

void drawFromOffer(Account& me, const MSG_REQUEST_VALUE& request) {  // message 6096
    // An `E_HeroDraw`, plus 1 if the player wants keepsakes in place of heroes.
    const auto way = uint8_t(request.value);
    const bool asItems = way % 2;
    if (way < DrawLottery)
        giveHeroes(me, MSG_RESP_HEROAC_GET{.seconds = leftOf(CardsSeconds)}, HeroesForCards, asItems,
                   payWithCards);
    else
        giveHeroes(me, MSG_RESP_HEROLOTTERY_GET{.seconds = leftOf(ParadeSeconds)}, HeroesOfParade, asItems,
                   payForParade);
}

}  // namespace

void InstallHeroRecruits() {
    on(1502, recruit);
    on(1538, recruit);
    on(6094, showOffers);
    on(6096, drawFromOffer);
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) {
        m.honorRecruits = uint32_t(owner.get<Heroes>().honorRecruits);
        m.recruitFreeTime = uint32_t(secondsUntil(owner.get<Heroes>().freeRecruit));
    });
}

}  // namespace sample
