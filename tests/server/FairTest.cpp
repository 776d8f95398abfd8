// The games of the fair, and its news.
#include <set>

#include "Classes/Data/GameStates.h"
#include "Classes/Logic/Activity/ActivityNotices.h"
#include "Classes/Net/NetCenter/ActivityMessages.h"
#include "Classes/Net/NetCenter/SlotMachineMessages.h"
#include "Classes/Platform/base/Languages.h"
#include "server/Activity.h"
#include "server/Fair.h"
#include "server/Mail.h"
#include "server/Pages.h"
#include "tests/server/Valley.h"

namespace sample {
namespace {

TEST_F(Valley, a_turned_card_pays_after_two_raids_and_new_cards_follow) {
    // Returns whether the request was answered, and not ignored. The answer's number is that of the request
    // plus one.
    const auto request = [this](uint16_t id, uint8_t choice) {
        ask(id, MSG_REQUEST_AC_GAME{.mark = CardMark, .choice = choice});
        return heard(id + 1) == 1;
    };
    const auto turnsCard = [&] { return request(TurnCard, 2); };
    const auto takesWholePrize = [&] { return request(TakeCard, 1); };
    for (int card = 0; card < 3; ++card) {
        EXPECT_TRUE(turnsCard());
        EXPECT_FALSE(takesWholePrize());
        did(me, Deed::Raid, 2);
        EXPECT_TRUE(takesWholePrize());
    }
    EXPECT_FALSE(turnsCard()) << "only three at once";
    wait(AFewHours + Hour);
    ask(MSG_REQUEST_AC_TAG{.type = ActivityEntry, .mark = CardMark});
    EXPECT_TRUE(turnsCard());
}

TEST_F(Valley, the_fair_has_its_news_in_every_language) {
    const auto titleIn = [&](uint32_t language) {
        useLanguage(language);
        const auto notices = readActivityNotices(pageAt(world, "/fair-news"));
        return notices && notices->contains(OpeningNews) ? notices->at(OpeningNews).title : "";
    };
    using namespace Language;
    // English is the last language, since later tests need it.
    constexpr uint32_t languages[] = {Chinese, French, German, Arabic, English};
    std::set<std::string> titles;
    for (uint32_t language : languages) titles.insert(titleIn(language));
    EXPECT_EQ(titles.size(), std::size(languages));
    EXPECT_FALSE(titles.contains(""));
}

TEST_F(Valley, the_slot_machine_closes_for_a_night_and_keeps_the_coins) {
    const auto state = [&] {
        ask(AskForReels);
        return last<MSG_RESP_SLOTMACHINE_INFO>(me);
    };
    const uint16_t coins = state().coins;
    wait(2 * Day + 2 * Hour);
    EXPECT_FALSE(state().isOpen);
    ask(MSG_REQUEST_SLOTMACHINE_PULL{.paid = 1});
    EXPECT_EQ(last<MSG_RESP_SLOTMACHINE_PULL>(me).result, MSG_RESP_SLOTMACHINE_PULL::Closed);
    wait(10 * Hour);
    EXPECT_TRUE(state().isOpen);
    EXPECT_EQ(state().coins, coins);
}

TEST_F(Valley, a_full_bingo_card_gives_all_prizes_and_they_fit_into_the_mailbox) {
    constexpr uint8_t inRow = 4, squares = 16, prizes = 20;
    giveFairButtons(me, 100);  // more buttons than a card costs
    const auto play = [&](uint16_t id, uint8_t choice) {
        ask(id, MSG_REQUEST_AC_GAME{.mark = BingoMark, .choice = choice});
    };
    // The first row opens the parcels at its ends, and no other.
    for (uint8_t square = 1; square <= inRow; ++square) play(SignSquare, square);
    const auto row = last<MSG_RESP_AC_BINGO_SIGN>(me);
    ASSERT_EQ(row.prizeCount, 2);
    EXPECT_EQ(row.prizes[0].number, 7);
    EXPECT_EQ(row.prizes[1].number, 20);

    for (uint8_t square = inRow + 1; square <= squares; ++square) play(SignSquare, square);
    for (uint8_t prize = 1; prize <= prizes; ++prize) {
        play(TakeBingoPrize, prize);
        const auto won = last<MSG_RESP_AC_BINGO_GAIN>(me);
        EXPECT_TRUE(!won.result && won.reward.amount > 0) << int(prize);
    }
    EXPECT_TRUE(hasRoomForParcels(me));
}

}  // namespace
}  // namespace sample
