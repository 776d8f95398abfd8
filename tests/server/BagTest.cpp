// Items: how they are bought, sold, used and sent, and how many of them a player can have.
#include <set>

#include "Classes/Data/UnitKinds.h"
#include "Classes/Net/GiftRecords.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/NetCenter/MailRecords.h"
#include "Classes/Platform/base/Languages.h"
#include "server/Fair.h"
#include "server/Mail.h"
#include "tests/server/Valley.h"

namespace sample {
namespace {

struct BagTest : Valley {
    void use(ItemInfo item, int32_t target = -1) {
        ask(MSG_REQUEST_USEITEM{.target = target, .count = 1, .items = {item}});
    }
    // Puts an item into the bag, and uses it. Returns whether it is used up.
    bool putAndUse(uint16_t item, int32_t target = -1) {
        const int before = countOf(me, item);
        put(me, item);
        use({item, 1}, target);
        return countOf(me, item) == before;
    }
};

TEST_F(BagTest, a_special_offer_can_be_bought_only_once) {
    const int32_t sparks = purse[Sparks];
    const int before = countOf(me, SurpriseParcel), dewBefore = countOf(me, BagOfDew);
    constexpr int32_t basket = 1;  // the offer's id, which the request has as its amount
    for (int i = 0; i < 2; ++i) ask(MSG_REQUEST_FILLSTORAGECREDIT{.kind = FillBasket, .amount = basket});
    EXPECT_EQ(countOf(me, SurpriseParcel), before + 1);
    EXPECT_EQ(countOf(me, BagOfDew), dewBefore + 5);  // a part of the offer, but not in the parcel
    EXPECT_EQ(purse[Sparks], sparks - 100);
}

TEST_F(BagTest, items_that_do_not_fit_into_the_bag_stay_in_their_parcel) {
    auto& parcels = me.get<Mail>().parcels;
    parcels.clear();
    put(me, Hourglass5, mostOf(Hourglass5));
    sendParcels(me, "For the long evenings.", {{RewardItem, Hourglass5, 3}, {RewardItem, OldPhotograph, 2}});
    const int32_t glasses = parcels.front().id;
    const auto takeGlasses = [&] {
        ask(TakeParcel, glasses);
        return last<MSG_RESP_EMAILGOODS>(me).result;
    };
    EXPECT_EQ(takeGlasses(), MSG_RESP_EMAILGOODS::BagFull);
    ask(TakeAllParcels);  // only the photographs fit into the bag
    EXPECT_EQ(last<MSG_RESP_AUTO_EMAILGOODS>(me).takenCount, 1);
    EXPECT_EQ(parcels.size(), 1u);
    ask(TakeAllParcels);
    EXPECT_EQ(last<MSG_RESP_AUTO_EMAILGOODS>(me).result, MSG_RESP_AUTO_EMAILGOODS::NothingTaken);
    take(me, Hourglass5, 3);
    EXPECT_EQ(takeGlasses(), MSG_RESP_EMAILGOODS::Taken);
    EXPECT_EQ(countOf(me, Hourglass5), mostOf(Hourglass5));
}

TEST_F(BagTest, every_offer_is_named_in_the_language_of_the_player) {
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

TEST_F(BagTest, the_game_requests_the_offers_again_when_a_countdown_has_ended) {
    wait(Day);
    EXPECT_EQ(last<MSG_RESP_GIFTTASKSTATUS>(me).code, MSG_RESP_GIFTTASKSTATUS::Changed);
}

TEST_F(BagTest, gifts_for_battle_power_follow_it) {
    ask(AskForGifts);
    const uint32_t before = me.get<Profile>().battlePower();
    ++me.get<Town>().find(idOf(Houses::GreatLamp))->level;
    wait(2);
    const auto gifts = last<MSG_RESP_UPDATEGIFTTASKINFO>(me);
    const uint32_t power = me.get<Profile>().battlePower();
    ASSERT_GT(power, before);
    EXPECT_EQ(std::ranges::count(gifts.tasks, power, &GiftTask::progress), 1);
}

TEST_F(BagTest, sold_items_and_spells_pay_what_the_tables_say) {
    const int32_t coins = purse[Coins], price = tables().GetItemDBInfo(OldPhotograph)->SellValue;
    constexpr int32_t usualPrice = 50;  // price of items that aren't rare
    ASSERT_NE(price, usualPrice);
    ask(MSG_REQUEST_SELLITEM{.item = {OldPhotograph, 2}});
    EXPECT_EQ(purse[Coins], coins + 2 * price);
    constexpr int32_t spell = 1;
    ask(SellSpell, spell);
    EXPECT_EQ(purse[Coins], coins + 2 * price + tables().GetMagicLvlInfo(spell, 1)->Gold);
}

TEST_F(BagTest, a_fair_ticket_gives_ten_buttons) {
    const int32_t buttons = fair(me).buttons;
    put(me, FairTicket, 3);
    use({FairTicket, 3});
    EXPECT_EQ(fair(me).buttons, buttons + 3 * 10);
}

TEST_F(BagTest, strong_tea_gives_a_talent_of_level_3_or_more) {
    constexpr int cups = 5, hero = 1;
    const auto talentLevel = [](uint16_t talent) { return talent % 10; };
    put(me, StrongTea, cups);
    for (int cup = 0; cup < cups; ++cup) {
        use({StrongTea, 1}, hero);
        EXPECT_GE(talentLevel(last<MSG_RESP_REFRESHHEROTALENT2>(me).talent), 3);
    }
}

TEST_F(BagTest, a_paid_draw_never_returns_the_talent_that_the_hero_already_has) {
    Hero& hero = me.get<Heroes>().crew.front();
    for (int kind = 1; kind <= TalentKinds; ++kind)
        for (int draw = 0; draw < 8; ++draw) {
            hero.talent = talentOf(kind);
            purse[Sparks] = 1'000;
            ask(MSG_REQUEST_REFRESHHEROTALENT{.kind = TalentPaid, .hero = hero.id});
            const uint16_t drawn = last<MSG_RESP_REFRESHHEROTALENT2>(me).talent;
            ASSERT_TRUE(drawn);  // 0: the server has refused the draw
            EXPECT_NE(talentKind(drawn), kind);
        }
}

TEST_F(BagTest, every_usable_item_can_be_used) {
    for (const auto& [id, item] : tables().items()) {
        if (item->shop_unsing_limit != UsedInBag || item->GroupType == PetGroup) continue;
        // To use these, the player also needs a name or an heirloom.
        if (id == NamePlate || id == OldPolish) continue;
        EXPECT_TRUE(putAndUse(id)) << id;
    }
}

TEST_F(BagTest, a_keepsake_turns_into_its_hero) {
    const auto& crew = me.get<Heroes>().crew;
    const size_t before = crew.size();
    putAndUse(keepsakeOf(TamParcel));
    ASSERT_EQ(crew.size(), before + 1);
    EXPECT_EQ(crew.back().kind, TamParcel);
}

TEST_F(BagTest, a_stamp_completes_one_task_and_a_slip_ends_the_pause_between_boards) {
    constexpr uint16_t aRaid = 10301, another = 10302;
    EXPECT_TRUE(putAndUse(DoneStamp, aRaid));
    EXPECT_FALSE(putAndUse(DoneStamp, another));  // each board allows only one stamp
    EXPECT_FALSE(putAndUse(NewTaskSlip));         // a slip ends the pause, which hasn't begun yet
    wait(8 * Hour + Minute);
    EXPECT_TRUE(putAndUse(NewTaskSlip));
    EXPECT_FALSE(putAndUse(NewTaskSlip));
    EXPECT_TRUE(putAndUse(DoneStamp, aRaid));
}

TEST_F(BagTest, a_heros_trunk_never_holds_a_hero_whom_the_player_has) {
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

TEST_F(BagTest, parcels_expire_after_a_week) {
    sendParcels(me, "For the road", {{RewardItem, Hourglass5, 1}});
    const int held = countOf(me, Hourglass5);
    const int32_t parcel = me.get<Mail>().parcels.back().id;
    wait(8 * Day);
    ask(TakeParcel, parcel);
    EXPECT_EQ(last<MSG_RESP_EMAILGOODS>(me).result, MSG_RESP_EMAILGOODS::Gone);
    EXPECT_EQ(countOf(me, Hourglass5), held);
}

TEST_F(BagTest, a_player_has_no_more_of_an_item_than_its_stack_holds) {
    put(me, Hourglass5, 60'000);
    EXPECT_EQ(countOf(me, Hourglass5), tables().GetItemDBInfo(Hourglass5)->StackNum);
}

}  // namespace
}  // namespace sample
