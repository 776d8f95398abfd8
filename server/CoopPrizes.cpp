// The prizes of battles of two players: among them golden chests, with cards that the player turns over.
#include <algorithm>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/StaticDB.h"
#include "engine/base/Random.h"
#include "server/CoopRooms.h"
#include "server/Feature.h"
#include "server/Rewards.h"

namespace sample {

namespace {

struct Chests {
    int64_t day = 0;
    int32_t taken = 0;  // golden chests
    auto fields() { return std::tie(day, taken); }
};
// Returns how many golden chests the player has taken today.
int32_t& chestsTaken(Account& me) {
    Chests& mine = me.get<Chests>();
    if (isNewDay(mine.day)) mine.taken = 0;
    return mine.taken;
}

void give(Account& me, const CoopReward& reward) {
    sample::give(me, {.type = reward.kind, .id = reward.id, .amount = reward.amount});
}

// Returns a member's account; null for a simulated teammate.
Account* playerOf(World& world, const CoopRoom::Member& member) {
    return isSimulated(member.user) ? nullptr : world.find(member.user);
}

// Whether a member has a golden chest, whose prizes are on cards. The only prize of a plain one was given at
// once.
bool hasCards(const CoopRoom::Member& member) { return member.rewards.size() > 1; }

}  // namespace

void payCoopPrizes(World& world, CoopRoom& room) {
    for (CoopRoom::Member& member : room.members) {
        Account* player = playerOf(world, member);
        if (!player) continue;
        int32_t& taken = chestsTaken(*player);
        const bool golden = taken < tables().multiPveGoldChest();
        const auto& offers = tables().multiPveRewards(golden);
        MSG_RESP_MPVE_REWARD_LIST m{};
        const size_t cards = golden ? std::size(m.rewards) : 1;
        for (size_t i = 0; i < cards && !offers.empty(); ++i) {
            const T_MultiPveReward& offer = offers[size_t(engine::randomInt()) % offers.size()];
            m.rewards[m.count++] = {.amount = uint16_t(std::max(offer.amount, 1)),
                                    .id = uint16_t(offer.id),
                                    .kind = uint8_t(offer.kind),
                                    .rarity = uint8_t(offer.rarity)};
        }
        member.rewards.assign(m.rewards, m.rewards + m.count);
        member.turned = 0;
        if (golden)
            ++taken;
        else
            give(*player, member.rewards[0]);
        player->send(m);
    }
}

void takeCoopPrize(World& world, CoopRoom::Member& member) {
    Account* player = playerOf(world, member);
    if (player && hasCards(member) && !member.turned) give(*player, member.rewards[0]);
    member.rewards.clear();
}

namespace {

void turnCard(Account& me) {  // message 4119
    CoopRoom* room = coopRoomOf(me);
    if (!room) return;
    CoopRoom::Member& member = room->self(me.userId);
    if (!hasCards(member) || size_t(member.turned) >= member.rewards.size()) return;
    if (!pay(me, Sparks, std::max(tables().GetMultiPveReportCardConsume(member.turned), 0))) return;
    MSG_RESP_MPVE_REWARD m{};
    m.index = int8_t(member.turned++);
    give(me, member.rewards[size_t(m.index)]);
    me.send(m);
}

void tellChestsTaken(Account& me) {
    auto m = blank<MSG_RESP_MPVE_VALUE>(4139);
    m.value = chestsTaken(me);
    me.send(m);
}

// Each ticket lets the player take one more golden chest today.
void useTickets(Account& me, int count) {
    chestsTaken(me) = std::max(chestsTaken(me) - count, 0);
    tellChestsTaken(me);
}

}  // namespace

void InstallCoopPrizes() {
    whenUsed(ChestTicket, useTickets);
    on(4119, turnCard);
    atLogin(tellChestsTaken);
}

}  // namespace sample
