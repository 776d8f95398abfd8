// Reports, parcels, and the videos of raids. `InstallMail` at the end lists the requests. Before reports are
// sent, `remember` simulates their raids.
#include "server/Mail.h"

#include <algorithm>
#include <random>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Net/NetCenter/MailRecords.h"
#include "engine/base/Time.h"
#include "server/Bag.h"
#include "server/Feature.h"
#include "server/GuildDomain.h"
#include "server/Pages.h"
#include "server/Raid.h"
#include "server/Rewards.h"
#include "server/Town.h"
#include "server/TownFight.h"

namespace sample {

namespace {

using Report = MSG_RESP_EMAILINFO_TEMP;
using Parcel = MSG_RESP_GOODSEMAILINFO_TEMP;

constexpr int32_t FirstParcel = 1'000'000'000;  // newer ones have lower ids: the game shows the lowest first

// Puts goods into an empty parcel. False if they are neither an item nor one of `ResourceTypes`. `goodsOf` is
// the reverse.
bool pack(Parcel& parcel, const Goods& goods) {
    if (goods.type == RewardItem) {
        parcel.kind = Parcel::Item;
        parcel.values[0] = goods.id;
        parcel.values[4] = goods.amount;
        return true;
    }
    const auto* resource = std::ranges::find(Parcel::ResourceTypes, goods.type);
    if (resource == std::end(Parcel::ResourceTypes)) return false;
    parcel.kind = Parcel::Resources;
    parcel.values[resource - std::begin(Parcel::ResourceTypes)] = goods.amount;
    return true;
}

Goods goodsOf(const Parcel& parcel) {
    if (parcel.kind == Parcel::Item) return {RewardItem, parcel.goods(), parcel.count()};
    return parcel.kind == Parcel::Resources ? parcel.resource() : Goods{};
}

// The player's parcels. Deletes those that are older than a week.
std::vector<Parcel>& parcelsOf(Account& me) {
    auto& parcels = me.get<Mail>().parcels;
    std::erase_if(parcels, [oldest = engine::Time::calendar() - ParcelsKeptFor](const Parcel& parcel) {
        return parcel.time < oldest;
    });
    return parcels;
}

MailReward rewardOf(const Parcel& parcel) {
    const Goods goods = goodsOf(parcel);
    return {goods.amount, uint16_t(goods.id), uint8_t(goods.type), 0};
}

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
        m.mails[m.count] = report;
        m.mails[m.count++].age = engine::Time::calendar() - report.age;
        report.seen = 1;
    }
    me.send(m);
}

void askPage(Account& me, const MSG_REQUEST_VALUE& request) {  // message 1102
    if (me.get<Mail>().toSimulate.empty()) return sendPage(me, request);
    auto& asked = me.get<Memories>().asked;
    std::erase_if(asked, [&](const auto& other) { return uint8_t(other.value) == uint8_t(request.value); });
    asked.push_back(request);
}

void tell(Account& me, Report& report, Fight result) {
    report.result = raidResult(result.percent, result.lampFell);
    report.money = report.crystal = 0;
    for (auto [id, amount] : result.robbed) {
        const Building* house = me.get<Town>().find(id);
        const std::optional<Money> kind = house ? lootKindIn(*house) : std::nullopt;
        if (kind && report.kind != Report::Friendly)
            (*kind == Coins ? report.money : report.crystal) += amount;
    }
    me.get<Mail>().fights[report.video] = {std::move(result.units), std::move(result.video)};
}

void remember(Account& me) {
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
        tell(me, *report, memories.fight->end());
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
        // If the fight isn't stored, some losses are made up. FallenList.h describes the format.
        setText(m.units, fight == mail.fights.end() ? "1,9#2,6#5,1;1,4#211,20;1#3" : fight->second.units);
    }
    me.send(m);
}

// Translates the text of a parcel for sending. It is stored in English, since the player can change his
// language.
Parcel asRead(Parcel parcel) {
    setText(parcel.comment, text(parcel.comment));
    return parcel;
}

void sendParcels(Account& me) {  // message 1117
    const auto& parcels = parcelsOf(me);
    for (size_t i = 0; i < parcels.size();) {
        MSG_RESP_GOODSEMAILINFO m{.total = uint16_t(parcels.size())};
        while (i < parcels.size() && m.count < std::size(m.mails)) m.mails[m.count++] = asRead(parcels[i++]);
        me.send(m);
    }
}

// Gives the player what is in a parcel. False if his bag has no space for it.
bool unpack(Account& me, const Parcel& parcel) {
    const Goods inside = goodsOf(parcel);
    const auto count = uint16_t(std::clamp<int32_t>(inside.amount, 0, UINT16_MAX));
    if (inside.type == RewardItem && !hasRoomFor(me, {{uint16_t(inside.id), count}})) return false;
    give(me, inside);
    return true;
}

void takeOne(Account& me, const MSG_REQUEST_VALUE& request) {  // message 1107
    using Answer = MSG_RESP_EMAILGOODS;
    auto& parcels = parcelsOf(me);
    const auto found = std::ranges::find(parcels, request.value, &Parcel::id);
    const auto result = found == parcels.end() ? Answer::Gone
                        : unpack(me, *found)   ? Answer::Taken
                                               : Answer::BagFull;
    if (result == Answer::Taken) parcels.erase(found);
    me.send(Answer{{}, result, request.value});
}

void takeAll(Account& me) {  // message 1132
    auto& parcels = parcelsOf(me);
    MSG_RESP_AUTO_EMAILGOODS m{};
    m.result = !parcels.empty();
    std::erase_if(parcels, [&](const Parcel& parcel) {
        if (m.takenCount == std::size(m.taken) || !unpack(me, parcel)) return false;
        m.taken[m.takenCount++] = parcel.id;
        m.rewards[m.rewardCount++] = rewardOf(parcel);
        m.result = 0;
        return true;
    });
    me.send(m);
}

}  // namespace

void tellNewReports(Account& me) {
    const auto& reports = me.get<Mail>().reports;
    const auto isNew = [](const Report& report) { return !report.seen; };
    me.send(MSG_RESP_NEWEMAILNOTICE{{}, uint32_t(std::count_if(reports.begin(), reports.end(), isNew))});
}

bool hasRoomForParcels(Account& me) {
    constexpr size_t most = 40;
    return parcelsOf(me).size() < most;
}

// If there is a parcel with the same contents and comment, deletes it, and returns its amount for the new
// parcel. The game is told that the old one was taken, since it never updates a parcel that it has.
static int32_t unpackAlike(Account& to, const char* comment, Goods kind) {
    auto& parcels = parcelsOf(to);
    const auto alike = std::ranges::find_if(parcels, [&](const Parcel& other) {
        const Goods inside = goodsOf(other);
        // A parcel with more than the player can have could never be taken.
        const bool fits = kind.type != RewardItem || inside.amount + kind.amount <= mostOf(uint16_t(kind.id));
        return inside.type == kind.type && inside.id == kind.id && fits &&
               !std::strcmp(other.comment, comment);
    });
    if (alike == parcels.end()) return 0;
    MSG_RESP_AUTO_EMAILGOODS gone{};
    gone.taken[gone.takenCount++] = alike->id;
    to.send(gone);
    const int32_t amount = goodsOf(*alike).amount;
    parcels.erase(alike);
    return amount;
}

void sendParcels(Account& to, const std::string& comment, const std::vector<Goods>& contents) {
    std::map<std::pair<int32_t, int32_t>, int32_t> sums;
    for (const Goods& goods : contents) sums[{goods.type, goods.id}] += goods.amount;
    auto& parcels = to.get<Mail>().parcels;
    for (auto [goods, amount] : sums) {
        Parcel parcel{};
        ::setText(parcel.comment, comment);
        parcel.time = uint32_t(engine::Time::calendar());
        parcel.id = FirstParcel;
        for (const Parcel& other : parcels) parcel.id = std::min(parcel.id, other.id - 1);
        amount += unpackAlike(to, parcel.comment, {goods.first, goods.second, amount});
        const Goods inside{goods.first, goods.second, amount};
        if (!pack(parcel, inside)) {
            give(to, inside);
            continue;
        }
        parcels.push_back(parcel);
        const LanguageScope him(to.language);
        to.send(MSG_RESP_GOODSEMAILINFO{
            .count = 1, .total = uint16_t(parcels.size()), .mails = {asRead(parcel)}});
    }
}

// The id of a report's video. Each real player has ids of his own.
static uint32_t videoOf(const Account& owner, int32_t report) {
    return uint32_t(owner.userId % 1'000 * 1'000'000 + report);
}

void sendReport(Account& to, Account& from, Report report, Mail::Fight fight) {
    Mail& mail = to.get<Mail>();
    report.id = 1;
    for (const Report& other : mail.reports) report.id = std::max(report.id, other.id + 1);
    if (!report.video) report.video = videoOf(to, report.id);
    report.userId = from.userId;
    setText(report.name, from.get<Profile>().name);
    // If the same real player has destroyed and robbed nothing in an older raid of this kind, deletes its
    // report.
    std::erase_if(mail.reports, [&](const Report& old) {
        return !isSimulated(from.userId) && old.userId == from.userId && old.kind == report.kind &&
               !old.result && !old.money && !old.crystal;
    });
    mail.fights[report.video] = std::move(fight);
    mail.reports.insert(mail.reports.begin(), report);
    std::erase_if(mail.fights, [&](const auto& old) {
        constexpr auto kept = 10;  // the newest reports of each kind keep their videos
        const auto own = std::ranges::find(mail.reports, old.first, &Report::video);
        return own == mail.reports.end() ||
               std::count_if(mail.reports.begin(), own,
                             [&](const Report& newer) { return newer.kind == own->kind; }) >= kept;
    });
    // If there are too many reports, deletes the oldest one of a practice, or else the oldest of all.
    constexpr size_t most = 60;
    if (mail.reports.size() <= most) return;
    const auto last = std::find_if(mail.reports.rbegin(), mail.reports.rend(),
                                   [](const Report& old) { return old.kind == Report::Friendly; });
    mail.reports.erase(last == mail.reports.rend() ? std::prev(mail.reports.end()) : std::prev(last.base()));
}

Mail::Mail(Account& owner) {
    if (owner.begins.level < 20) return;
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

    const auto parcel = [this](const char* comment, int32_t age, const Goods& contents) {
        Parcel p{};
        ::setText(p.comment, comment);
        p.time = uint32_t(engine::Time::calendar() - age);
        p.id = FirstParcel + int32_t(parcels.size());
        pack(p, contents);
        parcels.push_back(p);
    };
    parcel("For the new roof. Don't tell the Mayor. — Aunt Sixpence", 2 * Hour, {RewardMoney, 0, 12'000});
    parcel("We borrowed these in autumn. They still run. — Wilma Moss", Day, {RewardItem, Hourglass5, 3});
    parcel("Our press ran over. Please send the buckets back. — Nan Teasel", 2 * Day,
           {RewardCrystal, 0, 8'000});
    parcel("\x02", 3 * Day, {RewardItem, WishingPenny, 2});  // the game has the text: see `comment`
}

// Videos that games have uploaded, or that `keepVideo` has stored. In World::sharedData().
struct Films {
    static constexpr size_t Most = 30;
    std::map<uint32_t, std::string> videos;  // by id; empty until the video is stored
    uint32_t last = 0;                       // unused: the last id when ids were still counted
    auto fields() { return std::tie(videos, last); }
};
// Ids of a player's videos, the oldest first. If he has `Most`, a new one replaces his oldest.
struct OwnFilms {
    static constexpr size_t Most = 6;
    std::vector<uint32_t> numbers;
    auto fields() { return std::tie(numbers); }
};

uint32_t nextVideo(Account& me) {
    // Lower ids are for videos that the servers record: of raids in the mail, and of defences of guild
    // domains.
    static std::uniform_int_distribution<uint32_t> numbers(1'000'000'000, INT32_MAX);
    static std::random_device chance;
    auto& videos = me.world.sharedData().get<Films>().videos;
    std::vector<uint32_t>& own = me.get<OwnFilms>().numbers;
    if (own.size() >= OwnFilms::Most) videos.erase(own.front()), own.erase(own.begin());
    if (videos.size() >= Films::Most) videos.erase(videos.begin());
    own.push_back(numbers(chance));
    videos[own.back()] = {};
    return own.back();
}

void keepVideo(World& world, uint32_t number, std::string video) {
    auto& videos = world.sharedData().get<Films>().videos;
    if (const auto place = videos.find(number); place != videos.end()) place->second = std::move(video);
}

// Stores an uploaded video, if its id was given for a battle and has none yet. False if the id is unknown:
// the game then sends it again later.
static bool acceptUpload(World& world, uint32_t number, const std::string& video) {
    auto& videos = world.sharedData().get<Films>().videos;
    const auto place = videos.find(number);
    if (place == videos.end()) return !videoOfNight(world, number).empty();  // the servers have recorded it
    if (place->second.empty()) place->second = video;
    return true;
}

void InstallMail() {
    // Stores a video if the query has a `filename`, else returns the one with the id `video`.
    onPage("/video", [](World& world, Query& query) -> std::string {
        auto& videos = world.sharedData().get<Films>().videos;
        if (const std::string& name = query["filename"]; !name.empty())
            return acceptUpload(world, uint32_t(std::atoll(name.c_str())), query["video"]) ? "Thank you."
                                                                                           : "";
        const auto video = uint32_t(std::atoll(query["video"].c_str()));
        if (const auto uploaded = videos.find(video); uploaded != videos.end()) return uploaded->second;
        if (std::string night = videoOfNight(world, video); !night.empty()) return night;
        for (const auto& [id, account] : world.accounts()) {
            const auto& fights = account->get<Mail>().fights;
            const auto fight = fights.find(video);
            if (fight != fights.end()) return fight->second.video;
        }
        return {};
    });
    eachStep(remember);
    on(1102, askPage);
    on(1105, readReport);
    on(1107, takeOne);
    on(1117, sendParcels);
    on(1132, takeAll);
    atLogin(tellNewReports);
    atLogin([](Account& me) { me.get<Memories>().asked.clear(); });
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) { m.goodsMails = uint8_t(parcelsOf(owner).size()); });
}

}  // namespace sample
