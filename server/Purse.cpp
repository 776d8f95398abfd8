#include "server/Purse.h"

#include <algorithm>

#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "server/EggLoft.h"
#include "server/Feature.h"

namespace sample {

template Purse& Account::get();

namespace {

void set(Account& me, Money kind, int64_t amount) {
    int32_t& value = me.get<Purse>()[kind];
    value = int32_t(std::clamp<int64_t>(amount, 0, INT32_MAX));
    tellAmount(me, kind, value);
}

// Writes an amount to its field of the record that is sent at login.
void write(MSG_RESP_ROLEINFO& m, Money kind, int32_t amount) {
    switch (kind) {
        case Coins: m.money = amount; break;
        case Dew: m.crystal = amount; break;
        case Sparks: m.credit = amount; break;
        case Ribbons: m.honor = amount; break;
        case Keepsakes: m.heroClip = amount; break;
        case Thanks: m.merit = amount; break;
        case BlueInk: m.blueEssence = uint32_t(amount); break;
        case RedInk: m.redEssence = uint32_t(amount); break;
        case Receipts: m.score = uint32_t(amount); break;
        case GuildWealth: m.guildWealth = amount; break;
        case GuildPoints: m.guildPoints = uint32_t(amount); break;
    }
}

}  // namespace

Purse::Purse(Account& owner) {
    Purse& purse = *this;
    purse[Coins] = owner.begins.money;
    purse[Dew] = owner.begins.crystal;
    purse[Sparks] = owner.begins.credit;
    purse[Ribbons] = owner.begins.honor;
    if (owner.userId == Learner) purse[Keepsakes] = 40;  // for the next level of a hero's fate
    if (owner.begins.level < RichLevel) return;
    purse[Keepsakes] = 340;
    purse[Thanks] = 4'000;
    purse[Receipts] = 6'500;
    purse[BlueInk] = purse[RedInk] = 30'000;
}

bool pay(Account& me, Money kind, int64_t amount) {
    const int32_t held = me.get<Purse>()[kind];
    const bool isPaid = amount >= 0 && held >= amount;
    if (amount != 0) set(me, kind, isPaid ? held - amount : held);
    if (isPaid && kind == Sparks) countSparksForDraws(me, amount);
    return isPaid;
}

bool payWithSparks(Account& me, Money kind, int64_t amount, bool sparksHelp) {
    const int64_t missing = amount - me.get<Purse>()[kind];
    const bool canBeReplaced = (kind == Coins || kind == Dew) && missing <= INT32_MAX;
    if (missing <= 0 || !sparksHelp || !canBeReplaced) return pay(me, kind, amount);
    const auto resource = kind == Coins ? Resource::Coins : Resource::Dew;
    return pay(me, Sparks, Player::ProduceExchange(int32_t(missing), resource)) &&
           pay(me, kind, amount - missing);
}

void earn(Account& me, Money kind, int64_t amount) { set(me, kind, me.get<Purse>()[kind] + amount); }

void tellAmount(Account& me, uint8_t kind, int32_t amount) {
    me.send(MSG_RESP_UPDATEMONEY{.kind = kind, .value = amount});
}

void InstallPurse() {
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) {
        const auto& amounts = owner.get<Purse>().amounts;
        for (size_t kind = 0; kind < std::size(amounts); ++kind) write(m, Money(kind), amounts[kind]);
    });
}

}  // namespace sample
