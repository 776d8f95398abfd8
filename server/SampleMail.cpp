#include "server/SampleMail.h"

#include <algorithm>
#include <cstring>

#include "engine/base/Time.h"
#include "server/SampleAccount.h"

namespace {

using Report = MSG_RESP_EMAILINFO_TEMP;
using Parcel = MSG_RESP_GOODSEMAILINFO_TEMP;

constexpr int32_t Minute = 60, Hour = 3'600, Day = 86'400;

template <class Record>
std::string bytes(const Record& record) {
    return {reinterpret_cast<const char*>(&record), record.head.length};
}

// What the account says about its new riches.
std::string give(const Parcel& parcel, SampleAccount& account) {
    if (parcel.kind == Parcel::Item) return account.put(parcel.goods(), parcel.count());
    return parcel.values[0] ? account.giveMoney(parcel.values[0]) : account.giveCrystal(parcel.values[1]);
}

MailReward rewardOf(const Parcel& parcel) {
    constexpr uint8_t coins = 1, dew = 2;
    if (parcel.kind == Parcel::Item) return {parcel.count(), parcel.goods(), MailReward::Item, 0};
    return parcel.values[0] ? MailReward{parcel.values[0], 0, coins, 0}
                            : MailReward{parcel.values[1], 0, dew, 0};
}

}  // namespace

SampleMail::SampleMail() {
    const auto report = [this](const char* name, int64_t user, int32_t age, uint8_t kind, uint8_t percent,
                               int32_t money, int32_t crystal) {
        Report r{};
        setText(r.name, name);
        r.userId = user;
        r.age = age;
        r.id = int32_t(reports.size()) + 1;
        r.video = uint32_t(r.id);
        r.kind = kind;
        r.result = percent;
        r.money = money;
        r.crystal = crystal;
        r.seen = age > Day;
        reports.push_back(r);
    };
    report("Otto Lid", 2001, 25 * Minute, 0, 34, 0, 0);
    report("Nan Teasel", 2002, 7 * Hour, 0, 72, 6'400, 3'100);
    report("Cousin Pim", 2003, 30 * Hour, Report::Friendly, 55, 0, 0);
    report("Sir Puddle", 2004, 4 * Day, 0, 100, 14'200, 9'800);

    const auto parcel = [this](const char* comment, int32_t age, uint8_t kind, int32_t first, int32_t second,
                               int32_t last) {
        Parcel p{};
        setText(p.comment, comment);
        p.time = int32_t(engine::Time::calendar()) - age;
        p.id = 101 + int32_t(parcels.size());
        p.kind = kind;
        p.values[0] = first;
        p.values[1] = second;
        p.values[4] = last;
        parcels.push_back(p);
    };
    parcel("For the new roof. Don't tell the Mayor. Aunt Sixpence", 2 * Hour, Parcel::Resources, 12'000, 0,
           0);
    parcel("We borrowed these in autumn. They still run. The Mossfolk next door", Day, Parcel::Item, 16, 0,
           3);
    parcel("Our press ran over. Please send the buckets back. Nan Teasel", 2 * Day, Parcel::Resources, 0,
           8'000, 0);
    parcel("\x02", 3 * Day, Parcel::Item, 42, 0, 2);
}

std::string SampleMail::news() const {
    const auto isNew = [](const Report& report) { return !report.seen; };
    return bytes(MSG_RESP_NEWEMAILNOTICE{{sizeof(MSG_RESP_NEWEMAILNOTICE), 1112},
                                         uint32_t(std::count_if(reports.begin(), reports.end(), isNew))});
}

// Who has read a page has seen its reports; as new they are sent this once.
std::string SampleMail::page(size_t number) {
    MSG_RESP_EMAILINFO m{{sizeof m, 1103}, uint8_t(number), 0, uint16_t(reports.size()), {}};
    for (size_t i = number * std::size(m.mails); i < reports.size() && m.count < std::size(m.mails); ++i) {
        m.mails[m.count++] = reports[i];
        reports[i].seen = 1;
    }
    return bytes(m);
}

std::vector<std::string> SampleMail::listParcels() const {
    std::vector<std::string> messages;
    for (size_t i = 0; i < parcels.size();) {
        MSG_RESP_GOODSEMAILINFO m{{sizeof m, 1118}, 0, 0, uint16_t(parcels.size()), {}};
        while (i < parcels.size() && m.count < std::size(m.mails)) m.mails[m.count++] = parcels[i++];
        messages.push_back(bytes(m));
    }
    return messages;
}

std::vector<std::string> SampleMail::takeOne(int32_t id, SampleAccount& account) {
    enum : uint32_t { taken = 0, gone = 2 };
    const auto found =
        std::find_if(parcels.begin(), parcels.end(), [=](const Parcel& parcel) { return parcel.id == id; });
    MSG_RESP_EMAILGOODS m{{sizeof m, 1108}, found == parcels.end() ? gone : taken, id};
    if (m.result == gone) return {bytes(m)};
    std::vector<std::string> messages{give(*found, account), bytes(m)};
    parcels.erase(found);
    return messages;
}

std::vector<std::string> SampleMail::takeAll(SampleAccount& account) {
    MSG_RESP_AUTO_EMAILGOODS m{};
    m.head = {sizeof m, 1133};
    std::vector<std::string> messages;
    for (const Parcel& parcel : parcels) {
        messages.push_back(give(parcel, account));
        m.taken[m.takenCount++] = parcel.id;
        m.rewards[m.rewardCount++] = rewardOf(parcel);
    }
    parcels.clear();
    messages.push_back(bytes(m));
    return messages;
}

std::vector<std::string> SampleMail::answer(uint16_t request, const std::string& message,
                                            SampleAccount& account) {
    int32_t value = 0;
    if (message.size() >= 12) std::memcpy(&value, message.data() + 8, sizeof value);
    switch (request) {
        case 1102: return {page(size_t(uint32_t(value)))};
        case 1105: {
            MSG_RESP_READEMAIL m{{sizeof m, 1106}, value, {}};
            setText(m.units, "1,9#2,6#5,1;1,4#211,20;1#3");
            return {bytes(m)};
        }
        case 1107: return takeOne(value, account);
        case 1117: return listParcels();
        case 1132: return takeAll(account);
        default: return {};
    }
}
