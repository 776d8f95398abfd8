#include "server/Feature.h"

#include <cmath>
#include <ranges>
#include <sstream>
#include <stdexcept>

#include "Classes/Battle/video/VideoRecords.h"
#include "Classes/Data/StaticDB.h"
#include "engine/base/Time.h"
#include "server/Raid.h"

namespace sample {

#define FEATURE(install) void install();
#include "server/Features.inc"
#undef FEATURE

namespace {

std::map<uint16_t, Handler> handlers;
std::multimap<uint16_t, bool (*)(Account&)> conditions;
std::map<std::string, Page> pages;
std::map<std::string, bool (*)(World&, std::map<std::string, std::string>&)> pagesToCome;
std::vector<void (*)(Account&)> absences, greetings, works;
std::vector<void (*)(Account&, Account&)> townParts;
std::vector<void (*)(Account&, MSG_RESP_ROLEINFO&)> roleParts;

}  // namespace

StaticDB& tables() {
    static const bool read = [] {
        // Texts, the first, stay away.
        for (int32_t step = 1; !StaticDB::Instance()->InitData(step);) {
        }
        return true;
    }();
    (void)read;
    return *StaticDB::Instance();
}

double longestWait = 5;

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
void onlyWhile(bool (*fights)(Account&), std::initializer_list<uint16_t> requests) {
    for (uint16_t id : requests) conditions.emplace(id, fights);
}
void onPage(const std::string& path, Page page) { pages[path] = std::move(page); }
void whileMaking(const std::string& path, bool (*isBeingMade)(World&, std::map<std::string, std::string>&)) {
    pagesToCome[path] = isBeingMade;
}
void whileAway(void (*happen)(Account&)) { absences.push_back(happen); }
void atLogin(void (*send)(Account&)) { greetings.push_back(send); }
void ofTown(void (*send)(Account&, Account&)) { townParts.push_back(send); }
void inRoleInfo(void (*fill)(Account&, MSG_RESP_ROLEINFO&)) { roleParts.push_back(fill); }
void eachStep(void (*work)(Account&)) { works.push_back(work); }

bool answerRequest(Account& me, const Message& message) {
    speak(me.language);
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

std::map<std::string, std::string> queryOf(const std::string& url) {
    std::map<std::string, std::string> query;
    std::istringstream values(url.substr(std::min(url.find('?'), url.size() - 1) + 1));
    for (std::string value; std::getline(values, value, '&');) {
        const size_t name = std::min(value.find('='), value.size());
        query[value.substr(0, name)] = name < value.size() ? value.substr(name + 1) : "";
    }
    return query;
}

// The parts of a form stand between lines that are all alike; a file's part also tells its "filename".
static void readForm(const std::string& form, std::map<std::string, std::string>& query) {
    const std::string line = "\r\n" + form.substr(0, form.find("\r\n"));
    const auto quoted = [](const std::string& head, const std::string& name) {
        const size_t at = head.find(' ' + name + "=\"");
        const size_t begin = at + name.size() + 3;
        return at == std::string::npos ? "" : head.substr(begin, head.find('"', begin) - begin);
    };
    for (size_t at = 0, value, end; (value = form.find("\r\n\r\n", at)) != std::string::npos; at = end + 2) {
        const std::string head = form.substr(at, value - at);
        value += 4;
        end = form.find(line, value);
        if (end == std::string::npos) return;
        query[quoted(head, "name")] = form.substr(value, end - value);
        if (const std::string file = quoted(head, "filename"); !file.empty()) query["filename"] = file;
    }
}

std::string pageAt(World& world, const std::string& url, const std::string& form) {
    const auto page = pages.find(url.substr(0, url.find('?')));
    if (page == pages.end()) return {};
    std::map<std::string, std::string> query = queryOf(url);
    if (!form.empty()) readForm(form, query);
    if (query["video"].size() > video::LargestFile) return {};  // so he hears that it wasn't taken
    return page->second(world, query);
}

bool isBeingMade(World& world, const std::string& url) {
    const auto page = pagesToCome.find(url.substr(0, url.find('?')));
    if (page == pagesToCome.end()) return false;
    std::map<std::string, std::string> query = queryOf(url);
    return page->second(world, query);
}

static MSG_RESP_ROLEINFO roleInfo(Account& owner) {
    MSG_RESP_ROLEINFO m{};
    for (auto fill : roleParts) fill(owner, m);
    return m;
}

void sendHome(Account& me, bool roleInfoFirst, bool mayResume) {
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
    if (!roleInfoFirst) sendRole();  // some of them bring parcels, which it counts
}

void sendTown(Account& owner, Account& reader) {
    for (auto send : townParts) send(owner, reader);
    MSG_RESP_ROLEINFO role = roleInfo(owner);
    role.honor = ribbonsIn(owner);
    reader.send(role);
}

void step(Account& me) {
    speak(me.language);
    for (auto work : works) work(me);
}

// The calendar counts whole seconds.
double now() {
    static const double ahead = double(engine::Time::calendar()) * 1000 - engine::Time::now();
    return engine::Time::now() + ahead;
}
double seconds(double byTheTables) { return std::min(byTheTables, longestWait) * 1000; }
double midnight() {
    constexpr double day = 86'400'000;
    return (std::floor(now() / day) + 1) * day;
}
int64_t today() { return engine::Time::calendar() / 86'400; }
bool isNewDay(int64_t& last) {
    const int64_t before = std::exchange(last, today());
    return before != last;
}
int regained(double& next, double byTheTables, int missing) {
    int count = 0;
    for (; count < missing && now() >= next; ++count) next += seconds(byTheTables);
    return count;
}
bool Breath::isEnoughFor(double each, int atOnce) {
    const double after = std::max(spent, now()) + each;
    if (after > now() + each * atOnce) return false;
    spent = after;
    return true;
}
int32_t secondsUntil(double end) { return int32_t(std::max(std::ceil((end - now()) / 1000), 0.0)); }

}  // namespace sample
