// The prizes of teams, and how many tries players have.
#include <algorithm>

#include "Classes/Data/Modes.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/TeamRooms/TeamRooms.h"
#include "server/Feature.h"
#include "server/Mail.h"
#include "server/TeamRooms.h"

namespace sample {

namespace {

struct TeamWinnings {  // a player's prizes until he claims them
    // `first` and `open`: 1 while the reward for a first victory, and the prize from the room, can be taken.
    uint8_t game = 0, first = 0, open = 0;
    uint16_t stage = 0, item = 0, count = 0;
};

// A player's share in the battle of his team. If his game ends during the battle, his heroes fight on, and he
// gets what the team wins.
struct TeamShare {
    int32_t interruptedRoom = 0;  // room of the battle whose end he has missed; 0: none
    TeamWinnings won;             // prizes of a victory whose end he hasn't seen
    std::vector<Goods> spoils;
    int32_t fights = 0;  // room for whose battle he has used a try
    auto fields() { return std::tie(interruptedRoom, won, spoils, fights); }
};

// Returns the prize for the first victory in a stage, and marks it as taken.
Goods firstRewardOf(Account& me, TeamWinnings& won, const TeamStage& stage) {
    won.first = 0;
    uint32_t& taken = me.get<TeamTries>().of[won.game].firstRewards;
    // The tables decide which bit stands for a stage, so each one is tried. With the right one, the stage's
    // reward doesn't wait any more.
    for (uint32_t bit = 1; bit; bit <<= 1)
        if (!rulesOf(won.game).firstRewardWaits(bit, won.stage)) taken |= bit;
    const Goods reward = ::firstRewardOf(stage);
    return reward.type == RewardItem ? reward : Goods{};
}

// Sends by mail what the player hasn't claimed, and `left`.
void sendUnclaimed(Account& me, std::vector<Goods> left = {}) {
    TeamWinnings& won = me.get<TeamWinnings>();
    const TeamStage* stage = rulesOf(won.game).stage(won.stage);
    if (stage && won.first) left.push_back(firstRewardOf(me, won, *stage));
    if (stage && won.open) left.push_back({RewardItem, won.item, won.count});
    won = {};
    std::erase_if(
        left, [](const Goods& goods) { return !goods.amount || (goods.type == RewardItem && !goods.id); });
    if (!left.empty()) sendParcels(me, "You left this behind after your team's fight.", left);
}

// Stores the loot of an unfinished battle, before the player's next one replaces it.
void keepSpoils(Account& me) {
    for (uint8_t game = 0; game < TeamGames; ++game) {
        const auto spoilsOf = rulesOf(game).spoils;
        const auto left = spoilsOf ? spoilsOf(me) : std::vector<Goods>();
        if (!left.empty()) me.get<TeamShare>().spoils = left;
    }
}

void sendShare(Account& me) {
    if (!me.get<TeamShare>().won.open) return;
    keepSpoils(me);
    sendUnclaimed(me);
    const TeamShare share = std::exchange(me.get<TeamShare>(), {});
    me.get<TeamWinnings>() = share.won;
    sendUnclaimed(me, rulesOf(share.won.game).spoils ? share.spoils : std::vector<Goods>());
}

TeamWinnings winningsOf(Account& me, const TeamRoom& room) {
    const TeamGameRules& rules = rulesOf(room.game);
    TeamWinnings won{.game = room.game, .open = 1, .stage = room.stage};
    won.first = rules.firstRewardWaits(me.get<TeamTries>().of[room.game].firstRewards, room.stage);
    const auto prize = std::ranges::find(room.prizes, me.userId, &TeamRoom::Prize::userId);
    if (prize != room.prizes.end()) won.item = prize->item, won.count = prize->count;
    return won;
}

// Gives the other members their share of a victory. Those who still fight get it only if their game ends
// before the battle.
void shareVictory(World& world, TeamRoom& room, const Account& winner) {
    for (const TeamRoom::Prize& prize : room.prizes) {
        Account* member = isSimulated(prize.userId) ? nullptr : world.find(prize.userId);
        if (!member || member == &winner) continue;
        TeamShare& share = member->get<TeamShare>();
        if (share.fights != room.id) continue;
        const bool isBack = share.interruptedRoom == room.id;
        if (isBack || room.find(prize.userId))
            share.interruptedRoom = 0, share.won = winningsOf(*member, room);
        if (isBack) sendShare(*member);
    }
}

void claim(Account& me, const MSG_REQUEST_ROOM_REWARD& m) {  // messages 2642, 2745
    TeamWinnings& won = me.get<TeamWinnings>();
    const TeamGameRules& rules = rulesOf(won.game);
    const TeamStage* stage = rules.stage(won.stage);
    auto& tries = me.get<TeamTries>().of[won.game];
    const bool first = !m.ordinary;
    MSG_RESP_ROOM_REWARD answer{};
    answer.head.id = rules.reward;
    answer.firstRewards = tries.firstRewards;
    answer.result = answer.Refused;
    answer.done = 1;
    if (!stage || !won.open || first != bool(won.first)) return me.send(answer);
    answer.result = answer.Given;
    if (first) {
        answer.done = 0;
        if (const Goods prize = firstRewardOf(me, won, *stage); prize.id)
            put(me, uint16_t(prize.id), prize.amount);
        answer.firstRewards = tries.firstRewards;
        return me.send(answer);
    }
    won.open = 0;
    if (won.item) put(me, won.item, won.count);
    if (m.second && won.item && pay(me, Sparks, stage->DoubleCash)) put(me, won.item, won.count);
    me.send(answer);
}

void regainTries(Account& me, TeamGame game) {
    auto& tries = me.get<TeamTries>().of[game];
    const TeamGameRules& rules = rulesOf(game);
    if (!tries.next || !regain(tries.left, rules.most, tries.next, rules.secondsEach)) return;
    if (tries.left >= rules.most) tries.next = 0;
    tellTries(me, game);
}

}  // namespace

void beginShare(Account& me, const TeamRoom& room) { me.get<TeamShare>() = {.fights = room.id}; }
bool hasShare(Account& me, const TeamRoom& room) { return me.get<TeamShare>().fights == room.id; }
void giveUpShare(Account& me) { me.get<TeamShare>() = {}; }

void markInterrupted(Account& me, const TeamRoom& room) {
    TeamShare& share = me.get<TeamShare>();
    if (share.fights == room.id && !share.won.open) share.interruptedRoom = room.id;
}

void endShare(Account& me, TeamRoom& room, bool won) {
    const TeamGameRules& rules = rulesOf(room.game);
    MSG_RESP_ROOM_RESULT m{};
    m.head.id = rules.result;
    m.won = won;
    m.stage = room.stage;
    const TeamWinnings winnings =
        won ? winningsOf(me, room) : TeamWinnings{.game = room.game, .stage = room.stage};
    m.isFirst = winnings.first;
    sendUnclaimed(me);
    giveUpShare(me);
    if (won) shareVictory(me.world, room, me);
    me.get<TeamWinnings>() = winnings;
    for (const TeamRoom::Prize& prize : room.prizes) {
        Account* member = won ? me.world.find(prize.userId) : nullptr;
        if (!member) continue;
        RoomPlayerReward& reward = m.rewards[m.count++];
        reward = {.userId = prize.userId, .item = prize.item, .count = prize.count};
        setText(reward.name, member->get<Profile>().name);
    }
    me.send(m);
}

// --- Tries

// The game subtracts this number from eight, and shows how many tries are left.
uint16_t triesUsed(Account& me, TeamGame game) {
    constexpr int all = 8;
    return uint16_t(all - std::min<int>(me.get<TeamTries>().of[game].left, all));
}

void tellTries(Account& me, TeamGame game) {
    const auto& tries = me.get<TeamTries>().of[game];
    const bool waits = tries.left < rulesOf(game).most && tries.next;
    MSG_RESP_ROOM_ENTRIES m{.left = tries.left, .seconds = waits ? uint32_t(secondsUntil(tries.next)) : 0};
    m.head.id = rulesOf(game).entries;
    me.send(m);
}

bool hasTry(Account& me, TeamGame game) { return me.get<TeamTries>().of[game].left > 0; }

void addTries(Account& me, TeamGame game, int count) {
    auto& tries = me.get<TeamTries>().of[game];
    const TeamGameRules& rules = rulesOf(game);
    const bool wasFull = tries.left >= rules.most;
    tries.left = uint8_t(std::clamp(tries.left + count, 0, 99));
    if (tries.left >= rules.most)
        tries.next = 0;
    else if (wasFull || !tries.next)
        tries.next = now() + seconds(rules.secondsEach);
    tellTries(me, game);
}

void InstallTeamPrizes() {
    whileAway(keepSpoils);
    atLogin([](Account& me) {
        sendShare(me);
        sendUnclaimed(me);
        for (int game = 0; game < TeamGames; ++game) tellTries(me, TeamGame(game));
    });
    eachStep([](Account& me) {
        for (int game = 0; game < TeamGames; ++game) regainTries(me, TeamGame(game));
    });
    on(2642, claim);
    on(2745, claim);
}

}  // namespace sample
