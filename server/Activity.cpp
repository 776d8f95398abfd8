// The fair's list of notices and games (`entries`), its notices, and the heroes' errands. A fair lasts three
// days, then the next one begins. Prizes arrive by mail.
#include "server/Activity.h"

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/UnitKinds.h"
#include "engine/base/Random.h"
#include "server/Deeds.h"
#include "server/Fair.h"
#include "server/Pages.h"

namespace sample {

namespace {

constexpr int FairSparks = 2;
const char ThePostcard[] = "You won this at the fair. Well played!";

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

// --- Notices, and the list of all entries

void sendButtons(Account& me) {
    me.send(MSG_CHARGESERVER_UPDATE_ACCOINS{.coins = uint32_t(fair(me).buttons)});
}

struct Entry {
    ActivityType type;
    Mark mark;
    const char* title;
    void (*send)(Account&);  // replies to a request for its page
};
extern const Entry entries[10];

uint8_t bitOf(const Entry& entry) { return uint8_t(&entry - entries); }
static_assert(std::size(entries) <= 8 * sizeof(Fair::seen));  // a bit for each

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

// The first notice begins with one of these texts, another one each day.
constexpr const char* heard[] = {
    "Down by the Contest Green the tents are up, and the soup is free for the brave.",
    "Somebody has tied a goat to the turntable. So far the goat is winning.",
    "An apple pie has gone missing, and Aunt Sixpence has crumbs on her sleeve.",
    "The soup is a new one today. Nobody will say what is in it.",
};

std::string news(World&, Query&) {
    const std::string today = heard[size_t(now() / ms(Day)) % std::size(heard)];
    return translatedPage(
        R"(<News><Notices><Notice><MarkId>1</MarkId><Title>The fair is open</Title><List><Item><Type>1</Type><Content>)" +
        today +
        R"(

Most games here take brass buttons. You have some already; Fair Game Tickets bring more. Look under Games for what you like best!</Content></Item></List></Notice>)"
        R"(<Notice><MarkId>2</MarkId><Title>Sparks for you</Title><List><Item><Type>1</Type><Content>The Mayor found some sparks in his hat. He says they are yours, and nobody should ask.</Content></Item></List></Notice></Notices></News>)");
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
    if (request.mark != TicketNews || std::exchange(fair(me).ticketTaken, 1)) return;
    earn(me, Sparks, FairSparks);
    me.send(MSG_RESP_AC_NOTICE_GAIN{.mark = request.mark, .seen = 1});
}

// --- Errands

uint16_t progressOf(Account& me, const Errand& errand) {
    const int32_t before = fair(me).doneBefore[&errand - errands];
    return uint16_t(std::clamp(done(me, errand.deed) - before, 0, int(errand.target)));
}

void sendErrands(Account& me) {
    auto m = infoOf<MSG_RESP_AC_TAG_HERO_INFO>(
        me, HeroMark, "Heroes' errands",
        "Train soldiers for Marta Rye, win raids for Burl, and stages on the Fog Road for Granny Thistle.");
    for (const Errand& errand : errands) {
        HeroErrand& row = m.errands[m.count++];
        const uint16_t progress = progressOf(me, errand);
        row = {.progress = progress,
               .reached = progress >= errand.target,
               .taken = uint8_t(fair(me).errandsTaken >> errand.id & 1),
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
    for (const Errand& errand : errands) {
        if (errand.id != request.choice || progressOf(me, errand) < errand.target ||
            state.errandsTaken >> errand.id & 1)
            continue;
        auto m = replyTo<MSG_RESP_AC_HERO_GAIN>(request.mark);
        m.errand = errand.id;
        if (mayPlay(me, m)) {
            state.errandsTaken = uint8_t(state.errandsTaken | 1 << errand.id);
            win(me, errand.rewards);
        }
        me.send(m);
    }
}

const Entry entries[] = {{NoticeEntry, OpeningNews, "The fair is open", sendNotice<OpeningNews>},
                         {NoticeEntry, TicketNews, "Sparks for you", sendNotice<TicketNews>},
                         {ActivityEntry, TurntableMark, "The turntable", sendTurntable},
                         {ActivityEntry, BingoMark, "Garden bingo", sendBingo},
                         {ActivityEntry, EggMark, "Mind the eggs", sendEggs},
                         {ActivityEntry, ChestMark, "The attic chest", sendChest},
                         {ActivityEntry, StallMark, "The lucky stall", sendStall},
                         {ActivityEntry, CardMark, "Three cards", sendCards},
                         {ActivityEntry, BankMark, "The tin pig", sendBank},
                         {ActivityEntry, HeroMark, "Heroes' errands", sendErrands}};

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
    sendParcels(me, ThePostcard, goodsOf(rewards));
}

uint8_t isSeen(Account& me, uint8_t mark) {
    for (const Entry& entry : entries)
        if (entry.mark == mark) return fair(me).seen >> bitOf(entry) & 1;
    return 1;
}

void giveFairButtons(Account& me, int count) {
    fair(me).buttons += count;
    sendButtons(me);
}

void InstallActivities() {
    whenUsed(FairTicket, [](Account& me, int count) { giveFairButtons(me, 10 * count); });
    onPage("/fair-news", news);
    on(6050, sendFair);
    on(sendChosen);
    on(6066, takeNoticeReward);
    on(6071, takeErrand);
}

}  // namespace sample
