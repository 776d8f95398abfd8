// The prizes of teams, and how many tries players have.
#include <algorithm>
#include <utility>

#include "Classes/Data/Modes.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/TeamRooms/TeamRooms.h"
#include "server/Feature.h"
#include "server/Mail.h"
#include "server/Rewards.h"
#include "server/TeamRooms.h"

namespace sample {

namespace {

struct TeamWinnings {  // what a player can claim after a victory
    TeamGame game = TeamDungeons;
    bool hasFirstReward = false;  // the reward for his first victory in this stage
    bool hasPrize = false;        // `count` pieces of `item` wait for him, drawn when the battle began
    uint16_t stage = 0, item = 0, count = 0;
};

// A player's share in the battle of his team. If his game ends during the battle, his heroes fight on, and he
// gets what the team wins.
struct TeamShare {
    int32_t interruptedRoom = 0;  // room of the battle whose end he has missed; 0: none
    TeamWinnings won;             // prizes of a victory that he hasn't seen
    std::vector<Goods> spoils;    // loot of that battle
    int32_t room = 0;             // room for whose battle he has used a try
    auto fields() { return std::tie(interruptedRoom, won, spoils, room); }
};

// Returns the reward for the first victory in a stage, and marks it as taken. If its `id` is 0, there is no
// reward.
Goods takeFirstReward(Account& me, TeamWinnings& won, const TeamStage& stage) {
    won.hasFirstReward = false;
    uint32_t& taken = me.get<TeamTries>().of[won.game].firstRewards;
    // The tables decide which bit stands for a stage, so each one is tried. With the right one, the stage's
    // reward doesn't wait any more.
    for (uint32_t bit = 1; bit; bit <<= 1)
        if (!rulesOf(won.game).firstRewardWaits(bit, won.stage)) taken |= bit;
    return firstRewardOf(stage);
}

// Gives the player the prize from his team's room. `twice`: also sells him the same prize once more, for
// sparks.
void takePrize(Account& me, TeamWinnings& won, const TeamStage& stage, bool twice) {
    won.hasPrize = false;
    if (!won.item) return;
    put(me, won.item, won.count);
    if (twice && pay(me, Sparks, stage.DoubleCash)) put(me, won.item, won.count);
}

// Sends by mail what the player hasn't claimed, and `left`.
void sendUnclaimed(Account& me, std::vector<Goods> left = {}) {
    TeamWinnings& won = me.get<TeamWinnings>();
    const TeamStage* stage = rulesOf(won.game).stage(won.stage);
    if (stage && won.hasFirstReward) left.push_back(takeFirstReward(me, won, *stage));
    if (stage && won.hasPrize) left.push_back({.type = RewardItem, .id = won.item, .amount = won.count});
    won = {};
    std::erase_if(
        left, [](const Goods& goods) { return !goods.amount || (goods.type == RewardItem && !goods.id); });
    if (!left.empty()) sendParcels(me, "You left this behind after your team's fight.", left);
}

// Stores the loot of an unfinished battle, before the player's next one replaces it.
void keepSpoils(Account& me) {
    for (TeamGame game : AllTeamGames) {
        const auto spoilsOf = rulesOf(game).spoils;
        const auto left = spoilsOf ? spoilsOf(me) : std::vector<Goods>();
        if (!left.empty()) me.get<TeamShare>().spoils = left;
    }
}

// Sends the player by mail his older prizes, and then the prize that his team has won without him.
void sendShare(Account& me) {
    if (!me.get<TeamShare>().won.hasPrize) return;
    keepSpoils(me);
    sendUnclaimed(me);
    const TeamShare share = std::exchange(me.get<TeamShare>(), {});
    me.get<TeamWinnings>() = share.won;
    sendUnclaimed(me, rulesOf(share.won.game).spoils ? share.spoils : std::vector<Goods>());
}

TeamWinnings winningsOf(Account& me, const TeamRoom& room) {
    const TeamGameRules& rules = rulesOf(room.game);
    TeamWinnings won{.game = room.game, .hasPrize = true, .stage = room.stage};
    won.hasFirstReward = rules.firstRewardWaits(me.get<TeamTries>().of[room.game].firstRewards, room.stage);
    const auto prize = std::ranges::find(room.prizes, me.userId, &TeamRoom::Prize::userId);
    if (prize != room.prizes.end()) {
        won.item = prize->item;
        won.count = prize->count;
    }
    return won;
}

// Gives the other members their share of a victory. Those who still fight get it only if their game ends
// before the battle.
void shareVictory(World& world, TeamRoom& room, const Account& winner) {
    for (const TeamRoom::Prize& prize : room.prizes) {
        Account* member = isSimulated(prize.userId) ? nullptr : world.find(prize.userId);
        if (!member || member == &winner) continue;
        TeamShare& share = member->get<TeamShare>();
        if (share.room != room.id) continue;
        const bool wasInterrupted = share.interruptedRoom == room.id;
        if (wasInterrupted || room.find(prize.userId)) {
            share.interruptedRoom = 0;
            share.won = winningsOf(*member, room);
        }
        if (wasInterrupted) sendShare(*member);
    }
}

void claim(Account& me, const MSG_REQUEST_ROOM_REWARD& m) {  // messages 2642, 2745
    TeamWinnings& won = me.get<TeamWinnings>();
    const TeamGameRules& rules = rulesOf(won.game);
    const TeamStage* stage = rules.stage(won.stage);
    // The player has to claim the reward for a first victory before the prize.
    const bool claimsFirst = !m.ordinary;
    const bool given = stage && won.hasPrize && claimsFirst == won.hasFirstReward;
    if (given && claimsFirst) {
        if (const Goods reward = takeFirstReward(me, won, *stage); reward.id) give(me, reward);
    } else if (given) {
        takePrize(me, won, *stage, m.second);
    }
    MSG_RESP_ROOM_REWARD answer{};
    answer.head.id = rules.reward;
    answer.firstRewards = me.get<TeamTries>().of[won.game].firstRewards;
    answer.result = given ? answer.Given : answer.Refused;
    answer.done = !given || !claimsFirst;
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

void beginShare(Account& me, const TeamRoom& room) { me.get<TeamShare>() = {.room = room.id}; }
bool hasShare(Account& me, const TeamRoom& room) { return me.get<TeamShare>().room == room.id; }
void giveUpShare(Account& me) { me.get<TeamShare>() = {}; }

void markInterrupted(Account& me, const TeamRoom& room) {
    TeamShare& share = me.get<TeamShare>();
    const bool hasWonAlready = share.won.hasPrize;
    if (share.room == room.id && !hasWonAlready) share.interruptedRoom = room.id;
}

void endShare(Account& me, TeamRoom& room, bool won) {
    const TeamGameRules& rules = rulesOf(room.game);
    MSG_RESP_ROOM_RESULT m{};
    m.head.id = rules.result;
    m.won = won;
    m.stage = room.stage;
    const TeamWinnings winnings =
        won ? winningsOf(me, room) : TeamWinnings{.game = room.game, .stage = room.stage};
    m.isFirst = winnings.hasFirstReward;
    sendUnclaimed(me);  // the prizes of the previous battle
    giveUpShare(me);
    if (won) shareVictory(me.world, room, me);
    me.get<TeamWinnings>() = winnings;
    if (won)
        for (const TeamRoom::Prize& prize : room.prizes) {
            Account* member = me.world.find(prize.userId);
            if (!member) continue;
            RoomPlayerReward& reward = m.rewards[m.count++];
            reward = {.userId = prize.userId, .item = prize.item, .count = prize.count};
            setText(reward.name, member->get<Profile>().name);
        }
    me.send(m);
}

// --- Tries

// The game subtracts this number from eight, and shows the difference as the tries that are left.
uint16_t triesUsed(Account& me, TeamGame game) {
    constexpr int all = 8;
    return uint16_t(all - std::min<int>(me.get<TeamTries>().of[game].left, all));
}

void tellTries(Account& me, TeamGame game) {
    const auto& tries = me.get<TeamTries>().of[game];
    const bool waits = tries.left < rulesOf(game).most && tries.next;
    MSG_RESP_ROOM_TRIES m{.left = tries.left, .seconds = waits ? uint32_t(secondsUntil(tries.next)) : 0};
    m.head.id = rulesOf(game).tries;
    me.send(m);
}

bool hasTry(Account& me, TeamGame game) { return me.get<TeamTries>().of[game].left > 0; }

void addTries(Account& me, TeamGame game, int count) {
    auto& tries = me.get<TeamTries>().of[game];
    const TeamGameRules& rules = rulesOf(game);
    const bool wasFull = tries.left >= rules.most;
    constexpr int mostWithTickets = 99;
    tries.left = uint8_t(std::clamp(tries.left + count, 0, mostWithTickets));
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
        for (TeamGame game : AllTeamGames) tellTries(me, game);
    });
    eachStep([](Account& me) {
        for (TeamGame game : AllTeamGames) regainTries(me, game);
    });
    on(2642, claim);
    on(2745, claim);
}

}  // namespace sample
