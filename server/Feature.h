// How a feature is added to the sample servers. Its files are named after it, and the first one needs a
// record, a handler, and a struct with what it stores for each account:
//
//     // server/Guild.cpp
//     #include "server/Feature.h"
//
//     namespace sample {
//
//     struct Flags {  // starts like this for every account, and is saved
//         int32_t count = 0;
//     };
//
//     void raiseFlags(Account& me, const MSG_REQUEST_VALUE& m) {
//         if (m.value < 1 || !pay(me, Coins, 500 * m.value)) return;
//         me.get<Flags>().count += m.value;
//         me.send(answer(3102, me.get<Flags>().count));
//     }
//
//     void InstallGuild() {
//         on(3101, raiseFlags);
//         atLogin([](Account& me) { me.send(answer(3102, me.get<Flags>().count)); });
//     }
//
//     }  // namespace sample
//
// and the line FEATURE(InstallGuild) in Features.inc. Purse.h and Bag.h have the money and items that all
// features use; me.world.find(userId) is another player, who can be sent records, too; `seconds(n)` of
// Clock.h is how long something takes. Results in answers have the numbers that the game expects; it shows a
// message for most of them. No function may wait: a feature stores the time when something ends, and checks
// it in `eachStep`. Pages over HTTP have a header of their own, Pages.h.
#pragma once

#include <algorithm>
#include <functional>
#include <span>
#include <stdexcept>

#include "Classes/Data/Newest.h"
#include "Classes/Net/RoleInfo.h"
#include "server/Account.h"
#include "server/Bag.h"
#include "server/Clock.h"
#include "server/Purse.h"
#include "server/Translations.h"

class StaticDB;

namespace sample {

// Returns the game's tables, all loaded except its texts.
StaticDB& tables();
// Returns tables that aren't in `tables()`, all loaded. If one can't be read, this throws; the log has its
// name.
template <class Tables>
Tables& readAll() {
    static int loaded = -1;  // the `dataEdition` whose tables are loaded; -1: none
    Tables& all = *Tables::Instance();
    if (loaded == dataEdition) return all;
    for (int32_t before = 0, step = 0; !all.InitData(step); before = step)
        if (step == before) throw std::runtime_error("a table can't be read");
    loaded = dataEdition;
    return all;
}

// --- What a feature installs

// Installs the handler of a request: a function that takes the request's record, or no record if the number
// is enough.
using Handler = std::function<void(Account& me, const Message& message)>;
void on(uint16_t id, Handler handler);
void on(uint16_t id, void (*handler)(Account& me));
template <MessageRecord Record>
void on(std::type_identity_t<Number<Record>> id, void (*handler)(Account& me, const Record& record)) {
    on(uint16_t(id), Handler([=](Account& me, const Message& m) {
           auto record = m.as<Record>();
           record.head.length = sizeof record;  // not the sender's value: other players may be sent it
           handler(me, record);
       }));
}
// For records that have a number of their own.
template <KnowsNumber Record>
void on(void (*handler)(Account& me, const Record& record)) {
    on({}, handler);
}
// Ignores these requests unless `isSo` returns true, so that the handlers needn't check it. What a client
// reports about a battle only counts while its player fights there (`isFighting` of Raid.h for any battle, or
// what the mode stores itself); a mode that opens with battle power is closed until then (`hasOpened` of
// BattlePower.h).
void onlyWhile(bool (*isSo)(Account& me), std::initializer_list<uint16_t> requests);

// Called first at login, before anything is sent: for what has happened while the player was away.
void whileAway(void (*happen)(Account& me));
// Called at login: sends the client what it needs of the feature.
void atLogin(void (*send)(Account& me));
// Sends a part of a town: to its owner at login, and to each player who visits or attacks it.
void ofTown(void (*send)(Account& owner, Account& reader));
// Fills in the feature's fields of the record that is sent with each login and each town.
void inRoleInfo(void (*fill)(Account& owner, MSG_RESP_ROLEINFO& m));
// Called many times a second while the player is online, and once at login: for whatever ends by itself.
void eachStep(void (*work)(Account& me));

// --- Records that fit many answers

struct Answer {
    MsgHead head;
    int32_t value;
};
struct Answer2 {
    MsgHead head;
    int32_t first, second;
};
inline Answer answer(uint16_t id, int32_t value) { return {{sizeof(Answer), id}, value}; }
inline Answer2 answer(uint16_t id, int32_t first, int32_t second) {
    return {{sizeof(Answer2), id}, first, second};
}

// Returns an empty record with its head, and with the player's id if it has a field for it.
template <class Record>
Record reply(Account& me, Number<Record> id = {}) {
    auto m = blank<Record>(id);
    if constexpr (requires { m.userId; }) m.userId = me.userId;
    return m;
}

// Returns a page of a list that the client requests page by page. Pages count from 0.
constexpr size_t RowsPerPage = 10;
template <class List>
auto pageOf(List& all, size_t page, size_t rows = RowsPerPage) {
    const size_t first = std::min(page * rows, all.size());
    return std::span(all).subspan(first, std::min(rows, all.size() - first));
}

// --- Texts that run across the screen (Announcements.cpp)

extern std::string fairBulletin;  // shown at login while the Apple Fair is open; empty: none
// Lets a text run across a player's screen. Each text has a number.
void sendBulletin(Account& me, uint32_t number, std::string_view english);

// --- For the server
void installFeatures();
bool answerRequest(Account& me, const Message& message);  // false: it has no handler
std::vector<uint16_t> requests();                         // all that have a handler
// Sends all that a game needs after its login. `roleInfoFirst`: MSG_RESP_ROLEINFO is sent before the town,
// not at the end. `mayResume`: the game may resume a lost connection.
void sendLoginData(Account& me, bool roleInfoFirst = false, bool mayResume = false);
void sendTown(Account& owner, Account& reader);
void step(Account& me);  // calls the functions of `eachStep`

}  // namespace sample
