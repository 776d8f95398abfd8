// The reports of raids on the player's town. `InstallMail` at the end lists the requests. Parcels.cpp and
// Videos.cpp have the other parts of Mail.h.
#include "server/Mail.h"

#include <algorithm>
#include <iterator>
#include <memory>
#include <optional>
#include <utility>

#include "Classes/Data/SharedRules.h"
#include "engine/base/Time.h"
#include "server/Feature.h"
#include "server/Raid.h"
#include "server/Town.h"
#include "server/TownFight.h"

namespace sample {

namespace {

using Report = MSG_RESP_EMAILINFO_TEMP;

// --- Sending reports

// Accounts that begin at level 20 or above already have reports of raids. When the game requests the reports,
// these raids are simulated, some frames in each step. The pages with the reports are sent after that.
struct Memories {
    std::vector<MSG_REQUEST_VALUE> asked;  // requests for pages that wait
    std::shared_ptr<TownFight> fight;      // the raid that is being simulated
    auto fields() { return std::tie(); }   // isn't saved
};

// Sends a page of reports, and marks them as seen: they are sent as new only once.
void sendPage(Account& me, const MSG_REQUEST_VALUE& request) {
    auto& reports = me.get<Mail>().reports;
    MSG_RESP_EMAILINFO m{.page = uint8_t(request.value), .total = uint16_t(reports.size())};
    for (Report& report : pageOf(reports, m.page, std::size(m.mails))) {
        Report& sent = m.mails[m.count++];
        sent = report;
        sent.age = engine::Time::calendar() - report.age;
        report.seen = 1;
    }
    me.send(m);
}

void askPage(Account& me, const MSG_REQUEST_VALUE& request) {  // message 1102
    if (me.get<Mail>().toSimulate.empty()) return sendPage(me, request);
    auto& asked = me.get<Memories>().asked;
    const auto isSamePage = [&](const auto& other) { return uint8_t(other.value) == uint8_t(request.value); };
    std::erase_if(asked, isSamePage);
    asked.push_back(request);
}

// Completes the report of a raid that was simulated, and stores the raid's video.
void storeFight(Account& me, Report& report, Fight result) {
    report.result = raidResult(result.percent, result.lampFell);
    report.money = report.crystal = 0;
    for (auto [id, amount] : result.robbed) {
        const Building* house = me.get<Town>().find(id);
        const std::optional<Money> kind = house ? lootKindIn(*house) : std::nullopt;
        if (!kind || report.kind == Report::Friendly) continue;
        int32_t& loss = *kind == Coins ? report.money : report.crystal;
        loss += amount;
    }
    me.get<Mail>().fights[report.video] = {std::move(result.units), std::move(result.video)};
}

// Simulates some frames of the next raid. When none is left, sends the pages that wait.
void simulateRaids(Account& me) {
    constexpr int framesAStep = 240;
    Mail& mail = me.get<Mail>();
    Memories& memories = me.get<Memories>();
    if (memories.asked.empty()) return;
    if (mail.toSimulate.empty()) {
        for (const auto& page : std::exchange(memories.asked, {})) sendPage(me, page);
        return;
    }
    const uint32_t video = mail.toSimulate.front();
    const auto report = std::ranges::find(mail.reports, video, &Report::video);
    Account* attacker = report == mail.reports.end() ? nullptr : me.world.find(report->userId);
    if (attacker && !mail.fights.contains(video)) {
        if (!memories.fight) memories.fight = std::make_shared<TownFight>(*attacker, me, video);
        if (memories.fight->run(framesAStep)) return;
        storeFight(me, *report, memories.fight->end());
    }
    memories.fight.reset();
    mail.toSimulate.erase(mail.toSimulate.begin());
}

void readReport(Account& me, const MSG_REQUEST_VALUE& request) {  // message 1105
    MSG_RESP_READEMAIL m{.id = request.value};
    const Mail& mail = me.get<Mail>();
    const auto report = std::ranges::find(mail.reports, request.value, &Report::id);
    if (report != mail.reports.end()) {
        const auto fight = mail.fights.find(report->video);
        // These losses are shown if the fight isn't stored. FallenList.h describes the format.
        constexpr const char* madeUp = "1,9#2,6#5,1;1,4#211,20;1#3";
        setText(m.units, fight == mail.fights.end() ? madeUp : fight->second.units);
    }
    me.send(m);
}

// --- New reports

// The id of a report's video. Each real player has ids of his own, below those of `nextVideo`.
uint32_t videoOf(const Account& owner, int32_t report) {
    constexpr int64_t players = 1'000, reports = 1'000'000;
    return uint32_t(owner.userId % players * reports + report);
}

// If a real player attacks again, deletes the reports of his older attacks of the same kind that have destroyed
// and robbed nothing.
void deleteVainRaids(Mail& mail, const Report& next) {
    if (isSimulated(next.userId)) return;
    std::erase_if(mail.reports, [&](const Report& old) {
        const bool wasVain = !old.result && !old.money && !old.crystal;
        return wasVain && old.userId == next.userId && old.kind == next.kind;
    });
}

// Only the newest reports of each kind keep their videos.
void deleteOldVideos(Mail& mail) {
    constexpr auto kept = 10;
    std::erase_if(mail.fights, [&](const auto& fight) {
        const auto own = std::ranges::find(mail.reports, fight.first, &Report::video);
        if (own == mail.reports.end()) return true;
        const auto isSameKind = [&](const Report& newer) { return newer.kind == own->kind; };
        return std::count_if(mail.reports.begin(), own, isSameKind) >= kept;  // the newest reports come first
    });
}

// If there are too many reports, deletes the oldest one of a practice, or else the oldest of all.
void limitReports(std::vector<Report>& reports) {
    constexpr size_t most = 60;
    if (reports.size() <= most) return;
    const auto isPractice = [](const Report& report) { return report.kind == Report::Friendly; };
    auto oldest = std::find_if(reports.rbegin(), reports.rend(), isPractice);
    if (oldest == reports.rend()) oldest = reports.rbegin();
    reports.erase(std::next(oldest).base());
}

}  // namespace

void tellNewReports(Account& me) {
    const auto& reports = me.get<Mail>().reports;
    const auto isNew = [](const Report& report) { return !report.seen; };
    me.send(MSG_RESP_NEWEMAILNOTICE{{}, uint32_t(std::count_if(reports.begin(), reports.end(), isNew))});
}

void sendReport(Account& to, Account& from, Report report, Mail::Fight fight) {
    Mail& mail = to.get<Mail>();
    report.id = 1;
    for (const Report& other : mail.reports) report.id = std::max(report.id, other.id + 1);
    if (!report.video) report.video = videoOf(to, report.id);
    report.userId = from.userId;
    setText(report.name, from.get<Profile>().name);
    deleteVainRaids(mail, report);
    mail.fights[report.video] = std::move(fight);
    mail.reports.insert(mail.reports.begin(), report);
    deleteOldVideos(mail);
    limitReports(mail.reports);
}

Mail::Mail(Account& owner) {
    if (owner.begins.level < 20) return;
    // `age`: the seconds since the raid. When the raid is simulated, its result and losses are replaced.
    const auto add = [this, &owner](const char* name, Report report) {
        setText(report.name, name);
        report.seen = report.age > Day;
        report.age = engine::Time::calendar() - report.age;
        report.id = int32_t(reports.size()) + 1;
        report.video = videoOf(owner, report.id);
        reports.push_back(report);
        toSimulate.push_back(report.video);
    };
    add("Otto Lid", {.age = 25 * Minute, .userId = FirstSimulated + 2, .result = 34});
    add("Nan Teasel",
        {.age = 7 * Hour, .userId = FirstSimulated + 5, .money = 6'400, .crystal = 3'100, .result = 72});
    const bool isPim = owner.userId == Pim;
    add(isPim ? "Tilda" : "Cousin Pim",
        {.age = 30 * Hour, .userId = isPim ? Tilda : Pim, .kind = Report::Friendly, .result = 55});
    add("Sir Puddle",
        {.age = 4 * Day, .userId = FirstSimulated + 8, .money = 14'200, .crystal = 9'800, .result = 100});
    parcels = firstParcels();
}

void InstallMail() {
    eachStep(simulateRaids);
    on(1102, askPage);
    on(1105, readReport);
    atLogin(tellNewReports);
    atLogin([](Account& me) { me.get<Memories>().asked.clear(); });
}

}  // namespace sample
