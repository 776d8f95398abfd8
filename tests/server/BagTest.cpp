// Items: how they are bought, sold, used and sent, and how many of them a player can have.
#include <set>

#include "Classes/Data/GameStates.h"
#include "Classes/Net/GiftRecords.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Net/NetCenter/ChatMessages.h"
#include "Classes/Net/NetCenter/CoopMessages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/NetCenter/MailRecords.h"
#include "Classes/Net/NetCenter/SandTableMessages.h"
#include "Classes/Platform/base/Languages.h"
#include "server/Fair.h"
#include "server/Mail.h"
#include "tests/server/Valley.h"

namespace sample {
namespace {

TEST_F(Valley, a_special_offer_can_be_bought_only_once) {
    const int32_t sparks = purse[Sparks];
    const int before = countOf(me, SurpriseParcel), dewBefore = countOf(me, BagOfDew);
    for (int i = 0; i < 2; ++i) ask(MSG_REQUEST_FILLSTORAGECREDIT{.kind = FillBasket, .amount = 1});
    EXPECT_EQ(countOf(me, SurpriseParcel), before + 1);
    EXPECT_EQ(countOf(me, BagOfDew), dewBefore + 5);  // a part of the offer, but not in the parcel
    EXPECT_EQ(purse[Sparks], sparks - 100);
}

TEST_F(Valley, items_that_do_not_fit_into_the_bag_stay_in_their_parcel) {
    me.get<Mail>().parcels.clear();
    put(me, Hourglass5, mostOf(Hourglass5));
    sendParcels(me, "For the long evenings.", {{RewardItem, Hourglass5, 3}, {RewardItem, OldPhotograph, 2}});
    const auto& parcels = me.get<Mail>().parcels;
    const int32_t glasses = parcels.front().id;
    const auto take = [&] {
        ask(TakeParcel, glasses);
        return last<MSG_RESP_EMAILGOODS>(me).result;
    };
    EXPECT_EQ(take(), MSG_RESP_EMAILGOODS::BagFull);
    ask(TakeAllParcels);
    EXPECT_EQ(last<MSG_RESP_AUTO_EMAILGOODS>(me).takenCount, 1);
    EXPECT_EQ(parcels.size(), 1u);
    ask(TakeAllParcels);
    EXPECT_TRUE(last<MSG_RESP_AUTO_EMAILGOODS>(me).result);
    sample::take(me, Hourglass5, 3);
    EXPECT_EQ(take(), MSG_RESP_EMAILGOODS::Taken);
    EXPECT_EQ(countOf(me, Hourglass5), mostOf(Hourglass5));
}

TEST_F(Valley, every_offer_is_named_in_the_language_of_the_player) {
    const auto titlesIn = [this](uint32_t language) {
        me.language = language;
        ask(AskForGifts);
        std::vector<std::string> titles;
        for (const Message& m : sentTo(me)) {
            if (m.id() != numberOf<MSG_RESP_GIFTTASKSUBCOMMENT>) continue;
            const auto page = m.as<MSG_RESP_GIFTTASKSUBCOMMENT>();
            for (int i = 0; i < page.count; ++i)
                if (*page.offers[i].title) titles.emplace_back(page.offers[i].title);
        }
        return titles;
    };
    const auto english = titlesIn(Language::English), french = titlesIn(Language::French);
    ASSERT_FALSE(english.empty());
    ASSERT_EQ(french.size(), english.size());
    for (size_t i = 0; i < english.size(); ++i) EXPECT_NE(french[i], english[i]);
}

TEST_F(Valley, items_give_what_their_description_promises) {
    const int32_t coins = purse[Coins], price = tables().GetItemDBInfo(OldPhotograph)->SellValue;
    ASSERT_NE(price, 50);
    ask(MSG_REQUEST_SELLITEM{.item = {OldPhotograph, 2}});
    EXPECT_EQ(purse[Coins], coins + 2 * price);
    constexpr int32_t spell = 1;
    ask(SellSpell, spell);
    EXPECT_EQ(purse[Coins], coins + 2 * price + tables().GetMagicLvlInfo(spell, 1)->Gold);

    const int32_t buttons = fair(me).buttons;
    put(me, FairTicket, 3);
    ask(MSG_REQUEST_USEITEM{.target = -1, .count = 1, .items = {{FairTicket, 3}}});
    EXPECT_EQ(fair(me).buttons, buttons + 30);

    put(me, StrongTea, 5);
    for (int cup = 0; cup < 5; ++cup) {
        ask(MSG_REQUEST_USEITEM{.target = 1, .count = 1, .items = {{StrongTea, 1}}});
        EXPECT_GE(last<MSG_RESP_REFRESHHEROTALENT2>(me).talent % 10, 3);
    }

    // A paid draw never returns the talent that the hero has already.
    Hero& drinker = me.get<Heroes>().crew.front();
    for (uint16_t talent = 1; talent <= 8; ++talent)
        for (int cup = 0; cup < 8; ++cup) {
            drinker.talent = uint16_t(talent * 10 + 1);
            purse[Sparks] = 1'000;
            ask(MSG_REQUEST_REFRESHHEROTALENT{.kind = TalentPaid, .hero = drinker.id});
            EXPECT_NE(last<MSG_RESP_REFRESHHEROTALENT2>(me).talent / 10, talent);
        }
}

TEST_F(Valley, every_usable_item_can_be_used) {
    const auto use = [&](uint16_t item, int32_t target = -1) {
        const int before = countOf(me, item);
        put(me, item);
        ask(MSG_REQUEST_USEITEM{.target = target, .count = 1, .items = {{item, 1}}});
        return countOf(me, item) == before;
    };
    for (const auto& [id, item] : tables().items()) {
        if (item->shop_unsing_limit != UsedInBag || item->GroupType == PetGroup) continue;
        if (id == NamePlate || id == OldPolish) continue;  // the name plate has a request of its own
        EXPECT_TRUE(use(id)) << id;
    }

    constexpr uint16_t keepsake = 6731;
    const size_t heroes = me.get<Heroes>().crew.size();
    use(keepsake);
    ASSERT_EQ(me.get<Heroes>().crew.size(), heroes + 1);
    EXPECT_EQ(me.get<Heroes>().crew.back().kind, 731);

    // A stamp completes one task of a board, and no second one.
    constexpr uint16_t aRaid = 10301, another = 10302;
    EXPECT_TRUE(use(DoneStamp, aRaid));
    EXPECT_FALSE(use(DoneStamp, another));
    // A slip ends the pause between two boards. Without a pause it can't be used.
    EXPECT_FALSE(use(NewTaskSlip));
    wait(8 * Hour + Minute);
    for (int i = 0; i < 2; ++i) EXPECT_EQ(use(NewTaskSlip), i == 0);
    EXPECT_TRUE(use(DoneStamp, aRaid));
}

TEST_F(Valley, a_heros_trunk_never_holds_a_hero_whom_the_player_has) {
    Account& newcomer = *world.find(Newcomer);
    signIn(newcomer);
    const auto& crew = newcomer.get<Heroes>().crew;
    const size_t before = crew.size();
    constexpr size_t others = 5;  // heroes in such trunks, besides Marta, whom every newcomer has
    for (size_t i = 0; i < others; ++i) {
        put(newcomer, HerosTrunk);
        askAs(newcomer, MSG_REQUEST_USEITEM{.count = 1, .items = {{HerosTrunk, 1}}});
    }
    std::set<int> families;
    for (const Hero& hero : crew) families.insert(familyOf(hero.kind));
    EXPECT_EQ(crew.size(), before + others);
    EXPECT_EQ(families.size(), crew.size());
}

TEST_F(Valley, parcels_expire_after_a_week) {
    sendParcels(me, "For the road", {{RewardItem, Hourglass5, 1}});
    const int held = countOf(me, Hourglass5);
    const int32_t parcel = me.get<Mail>().parcels.back().id;
    wait(8 * Day);
    ask(TakeParcel, parcel);
    EXPECT_NE(last<MSG_RESP_EMAILGOODS>(me).result, 0u);
    EXPECT_EQ(countOf(me, Hourglass5), held);
}

TEST_F(Valley, a_player_has_no_more_of_an_item_than_its_stack_holds) {
    put(me, Hourglass5, 60'000);
    EXPECT_EQ(countOf(me, Hourglass5), tables().GetItemDBInfo(Hourglass5)->StackNum);
}

}  // namespace
}  // namespace sample
