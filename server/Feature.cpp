// Stores what features install, and calls it: `answerRequest` for each request, `sendLoginData` at login, and
// `step` many times a second.
#include "server/Feature.h"

#include <algorithm>
#include <map>
#include <ranges>
#include <stdexcept>

#include "Classes/Data/StaticDB.h"
#include "server/Raid.h"

namespace sample {

#define FEATURE(install) void install();
#include "server/Features.inc"
#undef FEATURE

namespace {

std::map<uint16_t, Handler> handlers;
std::multimap<uint16_t, bool (*)(Account&)> conditions;      // of `onlyWhile`, by request
std::vector<void (*)(Account&)> absences, greetings, works;  // of `whileAway`, `atLogin`, `eachStep`
std::vector<void (*)(Account&, Account&)> townParts;
std::vector<void (*)(Account&, MSG_RESP_ROLEINFO&)> roleParts;

}  // namespace

StaticDB& tables() {
    static int loaded = -1;  // the `dataEdition` whose tables are loaded; -1: none
    StaticDB& all = *StaticDB::Instance();
    if (loaded == dataEdition) return all;
    // Step 0, which loads the texts, is left out.
    for (int32_t step = 1; !all.InitData(step);) {
    }
    loaded = dataEdition;
    return all;
}

void installFeatures() {
    if (!handlers.empty()) return;
#define FEATURE(install) install();
#include "server/Features.inc"
#undef FEATURE
}

void on(uint16_t id, Handler handler) {
    if (!handlers.emplace(id, std::move(handler)).second)
        throw std::logic_error("two features answer request " + std::to_string(id));
}
void on(uint16_t id, void (*handler)(Account&)) {
    on(id, Handler([=](Account& me, const Message&) { handler(me); }));
}
void onlyWhile(bool (*isSo)(Account&), std::initializer_list<uint16_t> requests) {
    for (uint16_t id : requests) conditions.emplace(id, isSo);
}
void whileAway(void (*happen)(Account&)) { absences.push_back(happen); }
void atLogin(void (*send)(Account&)) { greetings.push_back(send); }
void ofTown(void (*send)(Account&, Account&)) { townParts.push_back(send); }
void inRoleInfo(void (*fill)(Account&, MSG_RESP_ROLEINFO&)) { roleParts.push_back(fill); }
void eachStep(void (*work)(Account&)) { works.push_back(work); }

bool answerRequest(Account& me, const Message& message) {
    useLanguage(me.language);
    const auto handler = handlers.find(message.id());
    if (handler == handlers.end()) return false;
    const auto [first, last] = conditions.equal_range(message.id());
    if (std::all_of(first, last, [&](const auto& condition) { return condition.second(me); }))
        handler->second(me, message);
    return true;
}

std::vector<uint16_t> requests() {
    const auto ids = std::views::keys(handlers);
    return {ids.begin(), ids.end()};
}

static MSG_RESP_ROLEINFO roleInfo(Account& owner) {
    MSG_RESP_ROLEINFO m{};
    for (auto fill : roleParts) fill(owner, m);
    return m;
}

void sendLoginData(Account& me, bool roleInfoFirst, bool mayResume) {
    useLanguage(me.language);  // reports of what has happened contain names
    for (auto happen : absences) happen(me);
    step(me);
    const auto sendRole = [&] {
        MSG_RESP_ROLEINFO role = roleInfo(me);
        role.mayResume = mayResume;
        me.send(role);
    };
    if (roleInfoFirst) sendRole();
    for (auto send : townParts) send(me, me);
    for (auto send : greetings) send(me);
    if (!roleInfoFirst) sendRole();  // it counts parcels, which `greetings` may have brought
}

void sendTown(Account& owner, Account& reader) {
    for (auto send : townParts) send(owner, reader);
    MSG_RESP_ROLEINFO role = roleInfo(owner);
    role.honor = ribbonsIn(owner);  // not how many he has, but how many a raider can win
    reader.send(role);
}

void step(Account& me) {
    useLanguage(me.language);
    for (auto work : works) work(me);
}

}  // namespace sample
