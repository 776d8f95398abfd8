// What the games of the fair share: the player's state, prizes, and the first fields of their pages. The
// games are in FairTurntable.cpp, FairBingo.cpp, FairGames.cpp and FairStalls.cpp, and the list of all,
// notices and errands in Activity.cpp.
#pragma once

#include <algorithm>
#include <span>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Net/NetCenter/ActivityMessages.h"
#include "server/Feature.h"
#include "server/Mail.h"

namespace sample {

// Numbers of the fair's entries, by which records and requests name them.
enum Mark : uint8_t {
    OpeningNews = 1,
    TicketNews = 2,  // a notice with some sparks as a present
    BingoMark = 5,
    TurntableMark = 11,
    HeroMark = 21,
    EggMark = 31,
    BankMark = 41,  // the tin pig
    ChestMark = 51,
    StallMark = 61,
    CardMark = 71
};
constexpr int AFewHours = 4 * Hour;  // the pause until the player can play for nothing again

constexpr AC_Reward_Info item(E_Item id, uint16_t count) {
    return {.amount = count, .id = id, .extra = 0, .kind = RewardItem, .mark = 0};
}
constexpr AC_Reward_Info money(E_RewardType kind, uint16_t count) {
    return {.amount = count, .id = 0, .extra = 0, .kind = uint8_t(kind), .mark = 0};
}

// The player's state of the fair. It is saved as it is: add new fields at the end (server/Memory.h).
struct Fair {
    static constexpr size_t Errands = 3;
    double ends = 0;           // when the fair ends; all times here are as now() returns them
    int32_t buttons = 60;      // brass buttons, the coins of the fair
    uint16_t seen = 0;         // a bit for each entry, in the order of `entries` in Activity.cpp
    uint8_t ticketTaken = 0;   // 1: the sparks of `TicketNews` were taken
    uint16_t spins = 0,        // spins of the turntable so far
        boxesTaken = 0;        // a bit for each box of the turntable that the player has earned and taken
    uint16_t squares = 0;      // a bit for each marked square of the bingo card
    uint32_t prizesTaken = 0;  // a bit for each parcel of the bingo card that was taken
    uint16_t eggs = 0;         // eggs smashed so far
    double nextDraw = 0,       // when a draw from the chest is free again
        nextLuck = 0,          // when a new discount at the stall is free again
        nextCards = 0;         // when the player can turn over three more cards
    uint8_t discount = 15,     // discount at the stall, in percent
        wares = 0;             // position of the stall's first ware in the list of all wares
    uint8_t waresBought = 0,   // a bit for each ware that was bought
        errandsTaken = 0,      // a bit for each errand that was paid
        banksTaken = 0,        // how many tin pigs were broken
        bankBought = 0;        // 1: the next tin pig was bought
    uint8_t cardsTurned = 0,   // cards turned over; 0 again at `nextCards`
        card = 0,              // the card that is open, from 1; 0: none
        prize = 0;             // index of its prize in the pool
    int32_t raidsBefore = 0;   // raids that the player had won when he turned the card over
    int32_t doneBefore[Errands] = {};  // count of each errand's deed when the fair opened
};

// Some fields of `Fair` contain several yes-or-no values, each in one bit.
constexpr bool hasBit(uint32_t bits, int bit) { return bits >> bit & 1; }
template <class Bits>
void setBit(Bits& bits, int bit) {
    bits = Bits(bits | 1u << bit);
}

// --- Activity.cpp

// Returns the player's state of the fair. When three days are over, it starts anew; only the buttons are
// kept.
Fair& fair(Account& me);
bool payButtons(Account& me, int count);  // false if he hasn't enough: then it takes none
int chance(int below);                    // a random number from 0 to `below` - 1
// Sends prizes by mail.
void win(Account& me, std::span<const AC_Reward_Info> rewards);
uint8_t isSeen(Account& me, uint8_t mark);  // 1: the player has opened this entry's page during this fair

// --- FairGames.cpp: the prizes of most games of luck

std::span<const AC_Reward_Info> prizePool();
const AC_Reward_Info& anyPrize();  // a random prize

// --- The pages of the games: replies to a request for them

void sendTurntable(Account& me);
void sendBingo(Account& me);
void sendEggs(Account& me);
void sendChest(Account& me);
void sendCards(Account& me);
void sendStall(Account& me);
void sendBank(Account& me);

// --- Helpers for answers

inline uint32_t secondsTo(double time) { return uint32_t(secondsUntil(time)); }

// Returns an answer to a request that the player has sent from the page of this game.
template <class Reply>
Reply replyTo(uint8_t mark) {
    Reply m{};
    m.mark = mark;
    m.seen = 1;
    return m;
}
// Whether the player can play: there is room in his mail box for the prize, and he can pay the `buttons`,
// which are taken. If not, the reply contains the reason.
template <class Reply>
bool mayPlay(Account& me, Reply& m, int buttons = 0) {
    if (!hasRoomForParcels(me)) {
        m.result = Reply::MailFull;
    } else if constexpr (requires { Reply::TooPoor; }) {
        if (!payButtons(me, buttons)) m.result = Reply::TooPoor;
    }
    return !m.result;
}

template <size_t N>
void copy(std::span<const AC_Reward_Info> from, AC_Reward_Info (&to)[N]) {
    std::copy_n(from.begin(), std::min(from.size(), N), to);
}

// Sends a long text in two parts: the text, and an empty part that ends it.
template <class Content = MSG_RESP_AC_CONTENT>
void sendText(Account& me, std::type_identity_t<Number<Content>> id, uint8_t mark, const char* text) {
    auto m = blank<Content>(id);
    m.mark = mark;
    setText(m.text, text);
    me.send(m);
    m.part = LastPart;
    setText(m.text, "");
    me.send(m);
}

// Returns a record about a game with its first fields: until when it is open, and whether the player has seen
// it.
template <class Info>
Info infoOf(Account& me, uint8_t mark) {
    Info m{};
    m.seconds = secondsTo(fair(me).ends);
    m.mark = mark;
    m.seen = isSeen(me, mark);
    return m;
}
template <class Info>
Info infoOf(Account& me, uint8_t mark, const char* title, const char* about) {
    Info m = infoOf<Info>(me, mark);
    setText(m.title, title);
    setText(m.about, about);
    return m;
}
// Sends a list of prizes or goods for a page.
template <class Pool>
void sendPool(Account& me, uint8_t mark, std::span<const AC_Reward_Info> rewards) {
    Pool m{};
    m.mark = mark;
    m.count = uint8_t(rewards.size());
    copy(rewards, m.rewards);
    me.send(m);
}

}  // namespace sample
