#include "server/Purse.h"

#include <algorithm>

#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "server/Feature.h"

namespace sample {

template Purse& Account::get();

namespace {

void set(Account& me, Money kind, int64_t amount) {
    int32_t& value = me.get<Purse>()[kind];
    value = int32_t(std::clamp<int64_t>(amount, 0, INT32_MAX));
    tellAmount(me, kind, value);
}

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
    (*this)[Coins] = owner.begins.money;
    (*this)[Dew] = owner.begins.crystal;
    (*this)[Sparks] = owner.begins.credit;
    (*this)[Ribbons] = owner.begins.honor;
    if (owner.userId == Learner) (*this)[Keepsakes] = 40;  // for the next level of a hero's fate
    if (owner.begins.level < RichLevel) return;
    (*this)[Keepsakes] = 340;
    (*this)[Thanks] = 4'000;
    (*this)[Receipts] = 6'500;
    (*this)[BlueInk] = (*this)[RedInk] = 30'000;
}

bool pay(Account& me, Money kind, int64_t amount) {
    const int64_t left = me.get<Purse>()[kind] - amount;
    const bool enough = amount >= 0 && left >= 0;
    if (amount != 0) set(me, kind, enough ? left : me.get<Purse>()[kind]);
    return enough;
}

bool payWithSparks(Account& me, Money kind, int64_t amount, bool sparksHelp) {
    const int64_t missing = amount - me.get<Purse>()[kind];
    if (missing <= 0 || missing > INT32_MAX || !sparksHelp || (kind != Coins && kind != Dew))
        return pay(me, kind, amount);
    return pay(me, Sparks,
               Player::ProduceExchange(int32_t(missing), kind == Coins ? Resource::Coins : Resource::Dew)) &&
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
