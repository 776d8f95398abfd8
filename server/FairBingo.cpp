// The fair's bingo: the player signs the squares of a card. There is a parcel at both ends of each row, each
// column and each diagonal, which a full line opens.
#include "server/Activity.h"
#include "server/Fair.h"

namespace sample {

namespace {

constexpr int Price = 3;  // price of a square, in brass buttons; the text in `sendBingo` names it, too
constexpr AC_Reward_Info perSquare[] = {item(BagOfCoins, 1), item(BagOfDew, 1)};
constexpr AC_Reward_Info perCard[] = {item(WelcomeBasket, 1), money(RewardCredits, 20)};

constexpr int Squares = 16, Parcels = 20;
constexpr uint16_t FullCard = (1 << Squares) - 1;
constexpr uint32_t AllParcels = (1 << Parcels) - 1;

// A line of the card: its squares, a bit for each, and the numbers of its two parcels. Parcels are counted
// around the card from its upper left corner.
struct Line {
    uint16_t squares;
    uint8_t ends[2];
};
constexpr Line lines[] = {{0x000F, {7, 20}}, {0x00F0, {8, 19}}, {0x0F00, {9, 18}}, {0xF000, {10, 17}},
                          {0x1111, {2, 15}}, {0x2222, {3, 14}}, {0x4444, {4, 13}}, {0x8888, {5, 12}},
                          {0x8421, {1, 11}}, {0x1248, {6, 16}}};

// The parcels that are open, also those that the player has taken.
std::vector<BingoPrize> openParcels(const Fair& state) {
    std::vector<BingoPrize> parcels;
    for (const Line& line : lines) {
        if ((state.squares & line.squares) != line.squares) continue;
        for (uint8_t end : line.ends)
            parcels.push_back({.number = end, .reached = 1, .taken = hasBit(state.prizesTaken, end - 1)});
    }
    return parcels;
}

void listParcels(const Fair& state, auto& message) {
    for (const BingoPrize& parcel : openParcels(state)) message.prizes[message.prizeCount++] = parcel;
}

void sendCard(Account& me, uint8_t status = ActivityDone) {
    const Fair& state = fair(me);
    auto m = infoOf<MSG_RESP_AC_TAG_BINGO_INFO>(
        me, BingoMark, "Garden bingo",
        "Sixteen flower beds, sixteen faces. Cheer them up one by one; every full line brings a parcel.");
    m.status = status;
    m.price = Price;
    for (int i = 0; i < Squares; ++i)
        if (hasBit(state.squares, i)) m.cells[m.signedCount++] = uint8_t(i + 1);
    listParcels(state, m);
    me.send(m);
}

// Sends the whole card, since the client shows an old one.
void sendCardAgain(Account& me) {
    giveFairButtons(me, 0);
    sendCard(me, MSG_RESP_AC_TAG_BINGO_INFO::Renewed);
}

void signSquare(Account& me, const MSG_REQUEST_AC_GAME& request) {
    Fair& state = fair(me);
    const int bit = request.choice - 1;
    if (request.mark != BingoMark || bit < 0 || bit >= Squares) return;
    if (hasBit(state.squares, bit)) return sendCardAgain(me);
    auto m = replyTo<MSG_RESP_AC_BINGO_SIGN>(request.mark);
    m.cell = request.choice;
    if (mayPlay(me, m, Price)) {
        setBit(state.squares, bit);
        win(me, perSquare);
        if (state.squares == FullCard) win(me, perCard);
        listParcels(state, m);
    }
    m.coins = uint32_t(state.buttons);
    me.send(m);
}

void takeParcel(Account& me, const MSG_REQUEST_AC_GAME& request) {
    Fair& state = fair(me);
    if (request.mark != BingoMark) return;
    const uint8_t number = request.choice;
    const std::vector<BingoPrize> parcels = openParcels(state);
    const auto parcel = std::ranges::find(parcels, number, &BingoPrize::number);
    if (parcel == parcels.end() || parcel->taken) return sendCardAgain(me);
    auto m = replyTo<MSG_RESP_AC_BINGO_GAIN>(request.mark);
    m.prize = number;
    if (mayPlay(me, m)) {
        setBit(state.prizesTaken, number - 1);
        m.reward = anyPrize();
        win(me, {&m.reward, 1});
    }
    me.send(m);
    // Once all parcels of a full card are taken, a new card begins.
    if (state.squares != FullCard || state.prizesTaken != AllParcels) return;
    state.squares = 0;
    state.prizesTaken = 0;
    sendCard(me, MSG_RESP_AC_TAG_BINGO_INFO::Renewed);
}

}  // namespace

void sendBingo(Account& me) {
    sendCard(me);
    MSG_RESP_AC_TAG_BINGO_GRIDREWARD rewards{};
    rewards.poolCount = uint8_t(prizePool().size());
    rewards.signCount = std::size(perSquare);
    rewards.cardCount = std::size(perCard);
    copy(prizePool(), rewards.pool);
    copy(perSquare, rewards.sign);
    copy(perCard, rewards.card);
    me.send(rewards);
    sendText(
        me, 6063, BingoMark,
        "A square costs three brass buttons and brings something at once. A full row, column or diagonal "
        "opens the parcels at both its ends. A full card brings the most.");
}

void InstallFairBingo() {
    on(6073, signSquare);
    on(6075, takeParcel);
}

}  // namespace sample
