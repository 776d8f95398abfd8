#include "server/Feature.h"

#include <stdexcept>

#include "engine/base/Time.h"

namespace sample {

#define FEATURE(install) void install();
#include "server/Features.inc"
#undef FEATURE

namespace {

std::map<uint16_t, Handler> handlers;
std::map<std::string, Page> pages;
std::vector<void (*)(Account&)> greetings, works;
std::vector<void (*)(Account&, Account&)> townParts;
std::vector<void (*)(Account&, MSG_RESP_ROLEINFO&)> roleParts;

}  // namespace

double speed = 1;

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
void onPage(const std::string& path, Page page) { pages[path] = std::move(page); }
void atLogin(void (*send)(Account&)) { greetings.push_back(send); }
void ofTown(void (*send)(Account&, Account&)) { townParts.push_back(send); }
void inRoleInfo(void (*fill)(Account&, MSG_RESP_ROLEINFO&)) { roleParts.push_back(fill); }
void eachStep(void (*work)(Account&)) { works.push_back(work); }

bool answerRequest(Account& me, const Message& message) {
    const auto handler = handlers.find(message.id());
    if (handler == handlers.end()) return false;
    handler->second(me, message);
    return true;
}

std::string pageAt(World& world, const std::string& url) {
    const size_t end = std::min(url.find('?'), url.size());
    const auto page = pages.find(url.substr(0, end));
    if (page == pages.end()) return {};
    std::map<std::string, std::string> query;
    for (size_t at = end + 1; at < url.size();) {
        const size_t next = std::min(url.find('&', at), url.size()),
                     equals = std::min(url.find('=', at), next);
        query[url.substr(at, equals - at)] =
            url.substr(std::min(equals + 1, next), next - std::min(equals + 1, next));
        at = next + 1;
    }
    return page->second(world, query);
}

static MSG_RESP_ROLEINFO roleInfo(Account& owner) {
    MSG_RESP_ROLEINFO m{};
    m.head = {sizeof m, 507};
    for (auto fill : roleParts) fill(owner, m);
    return m;
}

void sendHome(Account& me, bool roleInfoFirst, bool mayResume) {
    step(me);
    MSG_RESP_ROLEINFO role = roleInfo(me);
    role.mayResume = mayResume;
    if (roleInfoFirst) me.send(role);
    for (auto send : townParts) send(me, me);
    for (auto send : greetings) send(me);
    if (!roleInfoFirst) me.send(role);
}

void sendTown(Account& owner, Account& reader) {
    for (auto send : townParts) send(owner, reader);
    reader.send(roleInfo(owner));
}

void step(Account& me) {
    for (auto work : works) work(me);
}

// The calendar counts whole seconds.
double now() {
    static const double ahead = double(engine::Time::calendar()) * 1000 - engine::Time::now();
    return engine::Time::now() + ahead;
}
double seconds(double byTheTables) { return byTheTables * 1000 / speed; }
int32_t secondsUntil(double end) { return int32_t(std::max(std::ceil((end - now()) / 1000), 0.0)); }

}  // namespace sample
