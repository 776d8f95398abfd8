// The parcels in the player's mail. `InstallParcels` at the end lists the requests.
#include <algorithm>
#include <map>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Logic/Mail/Mail.h"
#include "engine/base/Time.h"
#include "server/Feature.h"
#include "server/Mail.h"
#include "server/Rewards.h"

namespace sample {

namespace {

using Parcel = MSG_RESP_GOODSEMAILINFO_TEMP;

constexpr int32_t FirstParcel = 1'000'000'000;  // newer ones have lower ids: the game shows the lowest first

// `time`: when it was sent, in seconds since 1970.
Parcel emptyParcel(const std::string& comment, int64_t time, int32_t id) {
    Parcel parcel{};
    ::setText(parcel.comment, comment);
    parcel.time = uint32_t(time);
    parcel.id = id;
    return parcel;
}

// Puts goods into an empty parcel. False if they are neither an item nor one of `ResourceTypes`. `goodsOf` is
// the reverse.
bool pack(Parcel& parcel, const Goods& goods) {
    if (goods.type == RewardItem) {
        parcel.kind = Parcel::Item;
        parcel.setGoods(goods.id, goods.amount);
        return true;
    }
    const auto* resource = std::ranges::find(Parcel::ResourceTypes, goods.type);
    if (resource == std::end(Parcel::ResourceTypes)) return false;
    parcel.kind = Parcel::Resources;
    parcel.values[resource - std::begin(Parcel::ResourceTypes)] = goods.amount;
    return true;
}

Goods goodsOf(const Parcel& parcel) {
    if (parcel.kind == Parcel::Item)
        return {.type = RewardItem, .id = parcel.goodsId(), .amount = parcel.count()};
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

// Translates the text of a parcel for sending, as `setText` does here; `::setText` doesn't. It is stored in
// English, since the player can change his language.
Parcel asRead(Parcel parcel) {
    setText(parcel.comment, text(parcel.comment));
    return parcel;
}

void sendAll(Account& me) {  // message 1117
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
    MSG_RESP_EMAILGOODS answer{.result = MSG_RESP_EMAILGOODS::Gone, .id = request.value};
    auto& parcels = parcelsOf(me);
    const auto found = std::ranges::find(parcels, request.value, &Parcel::id);
    if (found != parcels.end()) {
        const bool taken = unpack(me, *found);
        answer.result = taken ? answer.Taken : answer.BagFull;
        if (taken) parcels.erase(found);
    }
    me.send(answer);
}

MailReward rewardOf(const Parcel& parcel) {
    const Goods goods = goodsOf(parcel);
    return {.count = goods.amount, .id = uint16_t(goods.id), .type = uint8_t(goods.type)};
}

void takeAll(Account& me) {  // message 1132
    auto& parcels = parcelsOf(me);
    MSG_RESP_AUTO_EMAILGOODS m{};
    const bool hadParcels = !parcels.empty();
    std::erase_if(parcels, [&](const Parcel& parcel) {
        if (m.takenCount == std::size(m.taken) || !unpack(me, parcel)) return false;
        m.taken[m.takenCount++] = parcel.id;
        m.rewards[m.rewardCount++] = rewardOf(parcel);
        return true;
    });
    m.result = hadParcels && !m.takenCount ? m.NothingTaken : m.Taken;
    me.send(m);
}

// --- New parcels

// If there is a parcel with the same contents and comment, deletes it, and returns its amount for the new
// parcel. The game is told that the old one was taken, since it never updates a parcel that it has.
int32_t removeAlike(Account& to, const char* comment, const Goods& added) {
    auto& parcels = parcelsOf(to);
    const auto alike = std::ranges::find_if(parcels, [&](const Parcel& other) {
        const Goods inside = goodsOf(other);
        // A parcel with more than the player can have could never be taken.
        const bool fits =
            added.type != RewardItem || inside.amount + added.amount <= mostOf(uint16_t(added.id));
        return inside.type == added.type && inside.id == added.id && fits &&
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

}  // namespace

bool hasRoomForParcels(Account& me) { return parcelsOf(me).size() < size_t(::Mail::MostParcels); }

void sendParcels(Account& to, const std::string& comment, const std::vector<Goods>& contents) {
    std::map<std::pair<int32_t, int32_t>, int32_t> sums;  // by type and id
    for (const Goods& goods : contents) sums[{goods.type, goods.id}] += goods.amount;
    auto& parcels = to.get<Mail>().parcels;
    for (const auto& [goods, amount] : sums) {
        int32_t lowestId = FirstParcel;
        for (const Parcel& other : parcels) lowestId = std::min(lowestId, other.id - 1);
        Parcel parcel = emptyParcel(comment, engine::Time::calendar(), lowestId);
        Goods inside{.type = goods.first, .id = goods.second, .amount = amount};
        inside.amount += removeAlike(to, parcel.comment, inside);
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

std::vector<Parcel> firstParcels() {
    std::vector<Parcel> parcels;
    const auto add = [&](const char* comment, int32_t age, const Goods& contents) {
        const int32_t id = FirstParcel + int32_t(parcels.size());
        pack(parcels.emplace_back(emptyParcel(comment, engine::Time::calendar() - age, id)), contents);
    };
    add("For the new roof. Don't tell the Mayor. — Aunt Sixpence", 2 * Hour,
        {.type = RewardMoney, .amount = 12'000});
    add("We borrowed these in autumn. They still run. — Wilma Moss", Day,
        {.type = RewardItem, .id = Hourglass5, .amount = 3});
    add("Our press ran over. Please send the buckets back. — Nan Teasel", 2 * Day,
        {.type = RewardCrystal, .amount = 8'000});
    constexpr const char* ownText = "\x02";  // a text of the game: see `comment`
    add(ownText, 3 * Day, {.type = RewardItem, .id = WishingPenny, .amount = 2});
    return parcels;
}

void InstallParcels() {
    on(1107, takeOne);
    on(1117, sendAll);
    on(1132, takeAll);
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) { m.goodsMails = uint8_t(parcelsOf(owner).size()); });
}

}  // namespace sample
