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
constexpr const char *Sparks = "ui/res/cash.png.pvr.ccz", *Cards = "ui/res/hero_money.png",
                     *Ribbons = "ui/res/main/main_honor.png";

}  // namespace

RecruitOffer recruitOffer(RecruitDraw draw) {
    const HeroRecruits& recruits = *playerRecruits;
    const int sparks = GetMainPlayer()->GetCredit(), cards = itemsHeld(CallingCard);
    RecruitOffer offer{};
    switch (draw) {
        case DrawOne:
            offer = {1, HeroRecruits::creditPrice(1), sparks, Sparks};
            offer.free = GetMainPlayer()->IsHeroRecruitFree();
            break;
        case DrawThree: offer = {3, HeroRecruits::creditPrice(3), sparks, Sparks}; break;
        case DrawTen: {
            const int64_t price = HeroRecruits::lotteryOffer().price;
            if (HeroRecruits::lotteryTakesCards())
                offer = {10, price, cards, Cards, TextTooFewCards};
            else
                offer = {10, price, sparks, Sparks};
            if (!recruits.lottery.open) offer.ended = Texts::Over;
            break;
        }
        case DrawForCards: {
            const auto limited = HeroRecruits::limitedOffer();
            offer = {limited.heroes, limited.cardsNeeded, cards, Cards, TextTooFewCards};
            if (!recruits.limited.open) offer.ended = Texts::Over;
            break;
        }
        case DrawForRibbons: {
            const int price = recruits.honorPrice();
            offer = {1, price, GetMainPlayer()->GetHonorPoint(), Ribbons, TextTooFewRibbons};
            if (price >= 0) break;
            offer.price = heroCampTables().GetHeroDrawMaxHonor();
            offer.ended = Texts::NoMoreOfThis;
        }
    }
    return offer;
}
