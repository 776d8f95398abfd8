// How a feature plugs into the sample servers. Its files here bear its name, and the first one needs a record,
// a handler and what it knows of an account:
//
//     // server/Guild.cpp
//     #include "server/Feature.h"
//
//     namespace sample {
//
//     struct Flags {  // begins so for everybody, and is remembered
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
// and the line FEATURE(InstallGuild) in Features.inc. Purse.h and Bag.h hold what all features spend and
// give; me.world.find(userId) is another player, who may be sent something too; `seconds(n)` of Clock.h is how
// long something takes. Nothing here waits: what ends later keeps its end in the feature's struct, and
// `eachStep` looks whether it has come. Pages over HTTP have a header of their own, Pages.h.
#pragma once

#include <algorithm>
#include <functional>
#include <span>
#include <stdexcept>

#include "Classes/Net/RoleInfo.h"
#include "server/Account.h"
#include "server/Bag.h"
#include "server/Clock.h"
#include "server/Purse.h"
#include "server/Translations.h"

class StaticDB;

namespace sample {

// What the game's own tables say, all of them: the game reads some only when it comes to them.
StaticDB& tables();
// Those that only one mode reads. One of them that can't be read ends this with an error; the log names it.
template <class Tables>
Tables& readAll() {
    Tables& all = *Tables::Instance();
    for (int32_t before = 0, step = 0; !all.InitData(step); before = step)
        if (step == before) throw std::runtime_error("a table can't be read");
    return all;
}

// --- A feature's front door installs:

// Who answers a request: a function that takes its record, or none where the number says it all.
using Handler = std::function<void(Account& me, const Message& message)>;
void on(uint16_t id, Handler handler);
void on(uint16_t id, void (*handler)(Account& me));
template <MessageRecord Record>
void on(std::type_identity_t<Number<Record>> id, void (*handler)(Account& me, const Record& record)) {
    on(uint16_t(id), Handler([=](Account& me, const Message& m) {
           auto record = m.as<Record>();
           record.head.length = sizeof record;  // whatever its sender says: another player may be sent it
           handler(me, record);
       }));
}
// A record that knows its number says it.
template <KnowsNumber Record>
void on(void (*handler)(Account& me, const Record& record)) {
    on({}, handler);
}
// These are heard only while that is so, and nobody need ask again. What a game tells of a fight counts while its player
// fights there (`isFighting` of Raid.h for any fight, or what the mode remembers of its own); a mode that opens with
// battle power is closed until then (`hasOpened` of BattlePower.h).
void onlyWhile(bool (*isSo)(Account& me), std::initializer_list<uint16_t> requests);

// What has happened to the player meanwhile; asked before his game hears anything.
void whileAway(void (*happen)(Account& me));
// What the player's game hears when it comes home.
void atLogin(void (*send)(Account& me));
// What it hears of the own town, and whoever looks at it from outside, too.
void ofTown(void (*send)(Account& owner, Account& reader));
// The feature's fields of the snapshot that ends both.
void inRoleInfo(void (*fill)(Account& owner, MSG_RESP_ROLEINFO& m));
// Whatever ends by itself; asked many times a second, and once at login for all that ended meanwhile.
void eachStep(void (*work)(Account& me));

// --- Shapes of many answers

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

// A record full of zeros, but for its head and whom it is for.
template <class Record>
Record reply(Account& me, Number<Record> id = {}) {
    auto m = blank<Record>(id);
    if constexpr (requires { m.userId; }) m.userId = me.userId;
    return m;
}

// Of a list that the game reads page by page. Pages count from 0.
constexpr size_t RowsPerPage = 10;
template <class List>
auto pageOf(List& all, size_t page, size_t rows = RowsPerPage) {
    const size_t first = std::min(page * rows, all.size());
    return std::span(all).subspan(first, std::min(rows, all.size() - first));
}

// --- What is called out

extern std::string calledOut;  // runs across every player's screen now and then; ./run has something to say
// The same for one of them. Each thing that is called out has a number.
void callOut(Account& me, uint32_t number, std::string_view english);

// --- For the server
void installFeatures();
bool answerRequest(Account& me, const Message& message);  // false: nobody does
std::vector<uint16_t> requests();                         // all that somebody answers
void sendLoginData(Account& me, bool roleInfoFirst, bool mayResume);
void sendTown(Account& owner, Account& reader);
void step(Account& me);

}  // namespace sample
