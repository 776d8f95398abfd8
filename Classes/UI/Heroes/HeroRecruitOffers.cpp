#include "Classes/UI/Heroes/HeroRecruitOffers.h"

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Logic/Bag/ItemsHeld.h"
#include "Classes/Logic/Heroes/HeroRecruits.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/RecruitRecords.h"
#include "Classes/Platform/base/Texts.h"

namespace {

constexpr uint32_t TextTooFewCards = 34974, TextTooFewRibbons = 91004;
constexpr int LotteryHeroes = 10;
constexpr const char *Sparks = "ui/res/cash.png.pvr.ccz", *Cards = "ui/res/hero_money.png",
                     *Ribbons = "ui/res/main/main_honor.png";

RecruitOffer forSparks(int heroes, int64_t price) {
    return {.heroes = heroes, .price = price, .held = GetMainPlayer()->GetCredit(), .coin = Sparks};
}
RecruitOffer forCards(int heroes, int64_t price) {
    return {.heroes = heroes,
            .price = price,
            .held = itemsHeld(CallingCard),
            .coin = Cards,
            .tooLittle = TextTooFewCards};
}

}  // namespace

RecruitOffer recruitOffer(RecruitDraw draw) {
    const HeroRecruits& recruits = *playerRecruits;
    RecruitOffer offer{};
    switch (draw) {
        case DrawOne:
            offer = forSparks(1, HeroRecruits::creditPrice(1));
            offer.free = GetMainPlayer()->IsHeroRecruitFree();
            break;
        case DrawThree: offer = forSparks(3, HeroRecruits::creditPrice(3)); break;
        case DrawTen: {
            const int64_t price = HeroRecruits::lotteryOffer().price;
            offer = HeroRecruits::lotteryTakesCards() ? forCards(LotteryHeroes, price)
                                                      : forSparks(LotteryHeroes, price);
            if (!recruits.lottery.open) offer.ended = Texts::Over;
            break;
        }
        case DrawForCards: {
            const auto limited = HeroRecruits::limitedOffer();
            offer = forCards(limited.heroes, limited.cardsNeeded);
            if (!recruits.limited.open) offer.ended = Texts::Over;
            break;
        }
        case DrawForRibbons: {
            const int price = recruits.honorPrice();
            const bool soldOut = price < 0;
            offer = {.heroes = 1,
                     .price = soldOut ? heroCampTables().GetHeroDrawMaxHonor() : price,
                     .held = GetMainPlayer()->GetHonorPoint(),
                     .coin = Ribbons,
                     .tooLittle = TextTooFewRibbons,
                     .ended = soldOut ? Texts::NoMoreOfThis : 0};
            break;
        }
    }
    return offer;
}
