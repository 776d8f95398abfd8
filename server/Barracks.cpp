#include "server/Barracks.h"

#include <algorithm>

#include "server/Feature.h"
#include "server/Records.h"
#include "server/Town.h"

namespace sample {

namespace {

struct MSG_RESP_SOLDIERINFO {  // 1401
    MsgHead head;
    uint16_t barracks;
    uint8_t count, last;
    int64_t userId;
    int32_t kinds;
    struct {
        uint16_t soldier, count;
    } soldiers[40];
};
struct MSG_RESP_SOLDIERLEVELS {  // 1410
    MsgHead head;
    uint32_t spare4;
    int64_t userId;
    int64_t spare16;
    int32_t upgradeTime;
    int16_t upgrading;
    uint16_t count;
    struct {
        uint16_t soldier;
        uint8_t level, spare;
    } levels[40];
};
struct MSG_RESP_TRAINED {  // 1404, 1406
    MsgHead head;
    int32_t barracks, soldier, seconds;
    uint8_t count;
};

constexpr uint8_t DrillYard = 3;
constexpr double DrillTime = 4;

void sendLevels(Account& owner, Account& reader) {
    MSG_RESP_SOLDIERLEVELS m{};
    m.userId = owner.userId;
    m.upgrading = -1;
    for (auto [soldier, level] : owner.get<Barracks>().levels)
        if (m.count < std::size(m.levels)) m.levels[m.count++] = {soldier, level, 0};
    m.head = {uint16_t(offsetof(MSG_RESP_SOLDIERLEVELS, levels) + m.count * sizeof m.levels[0]), 1410};
    reader.send(m);
}

void sendSoldiers(Account& owner, Account& reader) {
    const auto& yards = owner.get<Barracks>().soldiers;
    for (const auto& [yard, soldiers] : yards) {
        MSG_RESP_SOLDIERINFO m{};
        m.barracks = uint16_t(yard);
        m.last = yard == yards.rbegin()->first;
        m.userId = owner.userId;
        for (auto [soldier, count] : soldiers)
            if (size_t(m.kinds) < std::size(m.soldiers)) m.soldiers[m.kinds++] = {soldier, count};
        m.head = {uint16_t(offsetof(MSG_RESP_SOLDIERINFO, soldiers) + size_t(m.kinds) * sizeof m.soldiers[0]),
                  1401};
        reader.send(m);
    }
}

void train(Account& me, const Message& m) {  // 1403
    const auto yard = number<int32_t>(m, 8), soldier = number<int32_t>(m, 12);
    const auto count = number<uint8_t>(m, 16);
    auto& recruits = me.get<Barracks>().recruits;
    double ends = now();
    for (const Barracks::Recruit& other : recruits)
        if (other.barracks == yard) ends = std::max(ends, other.ends);
    for (int i = 1; i <= count; ++i) recruits.push_back({yard, soldier, ends + i * seconds(DrillTime)});
    me.send(
        MSG_RESP_TRAINED{{sizeof(MSG_RESP_TRAINED), 1404}, yard, soldier, int32_t(count * DrillTime), count});
}

void dismiss(Account& me, const Message& m) {  // 1405
    const auto yard = number<int32_t>(m, 8), soldier = number<int32_t>(m, 12);
    auto& recruits = me.get<Barracks>().recruits;
    auto last = std::find_if(recruits.rbegin(), recruits.rend(), [=](const Barracks::Recruit& recruit) {
        return recruit.barracks == yard && recruit.soldier == soldier;
    });
    if (last == recruits.rend()) return;
    recruits.erase(std::next(last).base());
    me.send(MSG_RESP_TRAINED{{sizeof(MSG_RESP_TRAINED), 1406}, yard, soldier, 0, 0});
}

void hurry(Account& me, const MSG_REQUEST_VALUE& m) {  // 1414: all at once
    for (Barracks::Recruit& recruit : me.get<Barracks>().recruits)
        if (recruit.barracks == m.value) recruit.ends = 0;
}

void finishTraining(Account& me) {
    Barracks& barracks = me.get<Barracks>();
    std::erase_if(barracks.recruits, [&](const Barracks::Recruit& recruit) {
        if (now() < recruit.ends) return false;
        ++barracks.soldiers[recruit.barracks][uint16_t(recruit.soldier)];
        me.send(answer(1407, recruit.barracks, recruit.soldier));
        return true;
    });
}

}  // namespace

Barracks::Barracks(Account& owner) : levels{{1, 3}, {2, 3}, {5, 3}} {
    if (owner.userId == Newcomer) {
        levels = {{1, 0}};
        return;
    }
    for (const Building& building : owner.get<Town>().buildings)
        if (building.baseId == DrillYard) soldiers[building.id] = {{1, 12}, {2, 12}, {5, 2}};
}

void InstallBarracks() {
    on(1403, train);
    on(1405, dismiss);
    on(1414, hurry);
    ofTown(sendLevels);
    ofTown(sendSoldiers);
    eachStep(finishTraining);
}

}  // namespace sample
