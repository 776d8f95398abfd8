// The fair's notices, the heroes' errands, and the list of all notices and games (`entries`). A fair lasts
// three days, then the next one begins. Prizes arrive by mail.
#include "server/Activity.h"

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/UnitKinds.h"
#include "engine/base/Random.h"
#include "server/Deeds.h"
#include "server/Fair.h"
#include "server/Pages.h"

namespace sample {

namespace {

constexpr int FairSparks = 2, ButtonsPerTicket = 10;
constexpr char PrizeText[] = "You won this at the fair. Well played!";
constexpr char OpeningTitle[] = "The fair is open", TicketTitle[] = "Sparks for you";

// --- Notices

// Returns a notice for the document that the game downloads.
std::string notice(Mark mark, const std::string& title, const std::string& text) {
    return "<Notice><MarkId>" + std::to_string(mark) + "</MarkId><Title>" + title +
           "</Title><List><Item><Type>1</Type><Content>" + text + "</Content></Item></List></Notice>";
}

std::string news(World&, Query&) {
    // Each day, the first notice begins with another one of these texts.
    static constexpr const char* heard[] = {
        "Down by the Contest Green the tents are up, and the soup is free for the brave.",
        "Somebody has tied a goat to the turntable. So far the goat is winning.",
        "An apple pie has gone missing, and Aunt Sixpence has crumbs on her sleeve.",
        "The soup is a new one today. Nobody will say what is in it.",
    };
    const std::string opening = heard[size_t(today()) % std::size(heard)];
    return translatedPage(
        "<News><Notices>" +
        notice(OpeningNews, OpeningTitle,
               opening + "\n\n" +
                   "Most games here take brass buttons. You have some already; Fair Game Tickets bring more. "
                   "Look under Games for what you like best!") +
        notice(TicketNews, TicketTitle,
               "The Mayor found some sparks in his hat. He says they are yours, and nobody should ask.") +
        "</Notices></News>");
}

template <Mark mark>
void sendNotice(Account& me) {
    MSG_RESP_AC_TAG_NOTICE m{};
    m.detail.mark = mark;
    m.detail.amount = FairSparks;
    m.detail.action = mark == TicketNews ? AC_Notice_Detail_Info::TakeReward : AC_Notice_Detail_Info::Nothing;
    m.detail.taken = fair(me).ticketTaken;
    m.detail.seen = 1;
    me.send(m);
}

void takeNoticeReward(Account& me, const MSG_REQUEST_AC_GAME& request) {  // message 6066
    Fair& state = fair(me);
    if (request.mark != TicketNews || state.ticketTaken) return;
    state.ticketTaken = 1;
    earn(me, Sparks, FairSparks);
    me.send(MSG_RESP_AC_NOTICE_GAIN{.mark = request.mark, .seen = 1});
}

// --- Errands

struct Errand {
    uint8_t id;
    uint16_t hero;  // kind of the hero who is shown with it
    Deed deed;      // counted while the fair lasts
    uint16_t target;
    AC_Reward_Info rewards[2];
};
constexpr Errand errands[Fair::Errands] = {
    {1, MartaRye, Deed::TrainSoldier, 20, {item(Hourglass5, 3), item(BagOfCoins, 5)}},
    {2, Burl, Deed::Raid, 5, {item(TalentTea, 2), item(BagOfDew, 5)}},
    {3, GrannyThistle, Deed::Stage, 5, {item(MorningBell, 1), item(Hourglass15, 2)}}};

uint16_t progressOf(Account& me, const Errand& errand) {
    const int32_t before = fair(me).doneBefore[&errand - errands];
    return uint16_t(std::clamp(done(me, errand.deed) - before, 0, int(errand.target)));
}
bool isPaid(const Fair& state, const Errand& errand) { return state.errandsTaken >> errand.id & 1; }

void sendErrands(Account& me) {
    auto m = infoOf<MSG_RESP_AC_TAG_HERO_INFO>(
        me, HeroMark, "Heroes' errands",
        "Train soldiers for Marta Rye, win raids for Burl, and stages on the Fog Road for Granny Thistle.");
    for (const Errand& errand : errands) {
        HeroErrand& row = m.errands[m.count++];
        const uint16_t progress = progressOf(me, errand);
        row = {.progress = progress,
               .reached = progress >= errand.target,
               .taken = isPaid(fair(me), errand),
               .hero = errand.hero,
               .target = errand.target,
               .id = errand.id,
               .rewardCount = uint8_t(std::size(errand.rewards))};
        copy(errand.rewards, row.rewards);
    }
    me.send(m);
    sendText(me, 6061, HeroMark,
             "Three heroes need a hand while the fair lasts. Each of them pays as soon as you have helped.");
}

void takeErrand(Account& me, const MSG_REQUEST_AC_GAME& request) {  // message 6071
    Fair& state = fair(me);
    const auto* errand = std::ranges::find(errands, request.choice, &Errand::id);
    if (errand == std::end(errands) || progressOf(me, *errand) < errand->target || isPaid(state, *errand))
        return;
    auto m = replyTo<MSG_RESP_AC_HERO_GAIN>(request.mark);
    m.errand = errand->id;
    if (mayPlay(me, m)) {
        state.errandsTaken = uint8_t(state.errandsTaken | 1 << errand->id);
        win(me, errand->rewards);
    }
    me.send(m);
}

// --- The list of all notices and games

struct Entry {
    ActivityType type;
    Mark mark;
    const char* title;
    void (*send)(Account&);  // replies to a request for its page
};
// `Fair::seen` stores positions in this list, so new entries belong at its end.
constexpr Entry entries[] = {{NoticeEntry, OpeningNews, OpeningTitle, sendNotice<OpeningNews>},
                             {NoticeEntry, TicketNews, TicketTitle, sendNotice<TicketNews>},
                             {ActivityEntry, TurntableMark, "The turntable", sendTurntable},
                             {ActivityEntry, BingoMark, "Garden bingo", sendBingo},
                             {ActivityEntry, EggMark, "Mind the eggs", sendEggs},
                             {ActivityEntry, ChestMark, "The attic chest", sendChest},
                             {ActivityEntry, StallMark, "The lucky stall", sendStall},
                             {ActivityEntry, CardMark, "Three cards", sendCards},
                             {ActivityEntry, BankMark, "The tin pig", sendBank},
                             {ActivityEntry, HeroMark, "Heroes' errands", sendErrands}};
static_assert(std::size(entries) <= 8 * sizeof(Fair::seen));  // a bit for each
int bitOf(const Entry& entry) { return int(&entry - entries); }

void sendFair(Account& me) {  // message 6050
    MSG_RESP_AC_INFO info{.coins = uint32_t(fair(me).buttons), .user = me.userId, .theme = 1};
    setText(info.address, me.world.address + "/fair-news");
    me.send(info);
    MSG_RESP_AC_OUTLINE list{};
    list.isLast = 1;
    for (const Entry& entry : entries) {
        AC_Outline_Info& row = list.entries[list.count++];
        setText(row.title, entry.title);
        row.type = entry.type;
        row.mark = entry.mark;
        row.seen = isSeen(me, entry.mark);
    }
    me.send(list);
}

void sendChosen(Account& me, const MSG_REQUEST_AC_TAG& request) {  // message 6053
    for (const Entry& entry : entries) {
        if (entry.type != request.type || entry.mark != request.mark) continue;
        fair(me).seen = uint16_t(fair(me).seen | 1 << bitOf(entry));
        entry.send(me);
    }
}

}  // namespace

Fair& fair(Account& me) {
    Fair& state = me.get<Fair>();
    if (now() < state.ends) return state;
    const int32_t buttons = state.buttons;
    state = {};
    state.buttons = buttons;
    state.ends = now() + ms(3 * Day);
    for (size_t i = 0; i < std::size(errands); ++i) state.doneBefore[i] = done(me, errands[i].deed);
    return state;
}

bool payButtons(Account& me, int count) {
    if (fair(me).buttons < count) return false;
    fair(me).buttons -= count;
    return true;
}

int chance(int below) { return int(engine::randomInt() % below); }

void win(Account& me, std::span<const AC_Reward_Info> rewards) {
    sendParcels(me, PrizeText, goodsOf(rewards));
}

uint8_t isSeen(Account& me, uint8_t mark) {
    for (const Entry& entry : entries)
        if (entry.mark == mark) return fair(me).seen >> bitOf(entry) & 1;
    return 1;  // marks that aren't in the list count as seen
}

void giveFairButtons(Account& me, int count) {
    fair(me).buttons += count;
    me.send(MSG_CHARGESERVER_UPDATE_ACCOINS{.coins = uint32_t(fair(me).buttons)});
}

void InstallActivities() {
    whenUsed(FairTicket, [](Account& me, int count) { giveFairButtons(me, ButtonsPerTicket * count); });
    onPage("/fair-news", news);
    on(6050, sendFair);
    on(sendChosen);
    on(6066, takeNoticeReward);
    on(6071, takeErrand);
}

}  // namespace sample
