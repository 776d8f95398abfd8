#include "server/Town.h"

#include <algorithm>

#include "server/Feature.h"
#include "server/Records.h"

namespace sample {

namespace {

struct Cell {
    uint16_t x, y;
};

struct Kind {
    uint8_t id;
    uint8_t level;
    std::vector<Cell> cells;
    std::vector<int32_t> stored = {};  // for hero places: who stands there
};

const std::vector<Kind>& base() {
    static const std::vector<Kind> kinds = {
        {1, 6, {{39, 39}}},
        {2, 4, {{35, 19}}},
        {3, 4, {{27, 19}, {51, 19}, {51, 61}}},
        {4, 4, {{21, 27}, {21, 33}, {61, 47}, {61, 53}}, {9'000, 4'000, 500, 1'000}},
        {5, 4, {{21, 47}, {21, 53}, {61, 27}, {61, 33}}, {9'000, 4'000, 500, 1'000}},
        {6, 4, {{41, 29}, {29, 35}}, {135'000, 45'000}},
        {7, 4, {{41, 53}, {29, 47}}, {135'000, 15'000}},
        {8, 4, {{29, 29}, {53, 29}, {53, 35}}},
        {9, 4, {{29, 53}}},
        {10, 4, {{53, 41}, {53, 53}}},
        {11, 3, {{19, 39}}},
        {12, 4, {{43, 19}}},
        {15, 4, {{35, 29}, {47, 29}, {35, 53}, {47, 53}, {53, 47}}, {1, 2, 3, 4, 5}},
        {16, 4, {{27, 61}}},
        {18, 4, {{29, 41}}},
        {21, 4, {{35, 61}}},
        {25, 3, {{21, 21}}},
        {51, 4, {{50, 34}, {34, 50}}},
        {76, 4, {{35, 35}}},
        {77, 3, {{59, 21}}},
        {78, 4, {{43, 61}}},
        {80, 3, {{61, 39}}},
        {101, 1, {{13, 25}, {71, 57}, {37, 13}, {49, 71}}},
        {102, 1, {{13, 53}, {55, 13}}},
        {103, 1, {{71, 27}, {25, 71}}},
        {20, 4,
         [] {
             std::vector<Cell> ring;
             for (uint16_t i = 26; i < 58; i += 2)
                 for (Cell wall :
                      {Cell{i, 26}, Cell{58, i}, Cell{uint16_t(84 - i), 58}, Cell{26, uint16_t(84 - i)}})
                     ring.push_back(wall);
             return ring;
         }()},
    };
    return kinds;
}

// A lamp, a yard, something to live on, and a good deal of bramble.
const std::vector<Kind>& emptyHill() {
    static const std::vector<Kind> kinds = {
        {1, 1, {{39, 39}}},
        {3, 1, {{27, 39}}},
        {4, 1, {{53, 35}}, {150}},
        {5, 1, {{53, 43}}, {150}},
        {6, 1, {{39, 27}}, {3'000}},
        {7, 1, {{39, 53}}, {3'000}},
        {101, 1, {{13, 25}, {71, 57}, {37, 13}, {49, 71}, {21, 55}, {65, 27}}},
        {102, 1, {{13, 53}, {55, 13}, {25, 25}}},
        {103, 1, {{71, 27}, {25, 71}}},
    };
    return kinds;
}

struct MSG_RESP_BUILDINGINFO {  // 1303
    MsgHead head;
    int16_t last, count;
    int64_t userId;
    Building buildings[63];
};
struct MSG_RESP_CREATEBUILDING {  // 1301
    MsgHead head;
    uint16_t baseId, spare;
    int32_t level, building, workTime;
    uint16_t x, y;
};
struct MSG_RESP_BUILDMOVE {  // 1314
    MsgHead head;
    int32_t building;
    uint16_t x, y;
};

constexpr uint8_t Hedge = 20, FirstTent = 41, LastTent = 43;
constexpr double WorkTime = 5;  // hedges grow at once
constexpr int32_t Found = 50;   // under what grew wild

void begin(Account& me, Building& building, bool removes) {
    const double ends = now() + seconds(WorkTime);
    building.workTime = secondsUntil(ends);
    me.get<Town>().jobs.push_back({building.id, ends, removes});
}

void endJobs(Account& me, int32_t id) {
    std::erase_if(me.get<Town>().jobs, [=](const Town::Job& job) { return job.building == id; });
}

void complete(Account& me, Building& building) {
    endJobs(me, building.id);
    building.workTime = 0;
    ++building.level;
    me.send(answer(1304, building.id));
}

void sendBuildings(Account& owner, Account& reader) {
    const auto& buildings = owner.get<Town>().buildings;
    for (size_t from = 0; from < buildings.size();) {
        MSG_RESP_BUILDINGINFO m{};
        const size_t count = std::min(buildings.size() - from, std::size(m.buildings));
        m.head = {uint16_t(offsetof(MSG_RESP_BUILDINGINFO, buildings) + count * sizeof(Building)), 1303};
        m.last = from + count == buildings.size();
        m.count = int16_t(count);
        m.userId = owner.userId;
        std::copy_n(buildings.begin() + long(from), count, m.buildings);
        reader.send(m);
        from += count;
    }
}

// --- Requests

void buildOrUpgrade(Account& me, const Message& m) {  // 1300
    Town& town = me.get<Town>();
    Building* known = town.find(number<int32_t>(m, 12));
    build(me,
          known ? *known
                : town.add(uint8_t(number<int32_t>(m, 8)), number<uint16_t>(m, 16), number<uint16_t>(m, 18)));
}

void cancel(Account& me, const MSG_REQUEST_VALUE& m) {  // 1305
    Building* building = me.get<Town>().find(m.value);
    if (!building) return;
    endJobs(me, m.value);
    building->workTime = 0;
    if (building->level < 0) me.get<Town>().remove(m.value);
    me.send(answer(1306, m.value, 0));
}

void hurry(Account& me, const MSG_REQUEST_VALUE& m) {  // 1311
    if (Building* building = me.get<Town>().find(m.value)) complete(me, *building);
}

void move(Account& me, const Message& m) {  // 1313
    Building* building = me.get<Town>().find(number<int32_t>(m, 8));
    if (!building) return;
    building->x = number<uint16_t>(m, 12);
    building->y = number<uint16_t>(m, 14);
    me.send(MSG_RESP_BUILDMOVE{{sizeof(MSG_RESP_BUILDMOVE), 1314}, building->id, building->x, building->y});
}

void upgradeHedges(Account& me, const Message& m) {  // 1333
    for (int32_t i = 0; i < number<int32_t>(m, 8); ++i)
        if (Building* hedge = me.get<Town>().find(number<uint16_t>(m, 12 + 2 * size_t(i)))) ++hedge->level;
    const MsgHead head{uint16_t(m.length() - 4), 1334};
    std::string reply(reinterpret_cast<const char*>(&head), sizeof head);
    me.send(reply.append(reinterpret_cast<const char*>(m.bytes()) + 8, m.length() - 8));
}

void arrange(Account& me, const Message& m) {  // 1338; the last part isn't full
    constexpr int full = 250;
    const int count = number<int16_t>(m, 18);
    for (int i = 0; i < count; ++i)
        if (Building* placed = me.get<Town>().find(number<uint16_t>(m, 20 + 4 * size_t(i)))) {
            placed->x = number<uint8_t>(m, 22 + 4 * size_t(i));
            placed->y = number<uint8_t>(m, 23 + 4 * size_t(i));
        }
    if (count != full) me.send(answer(1339, 0, 0));
}

// What the builders have finished.
void finishWork(Account& me) {
    Town& town = me.get<Town>();
    for (const Town::Job& job : std::vector<Town::Job>(town.jobs)) {
        Building* building = town.find(job.building);
        if (!building || now() < job.ends) continue;
        if (!job.removes) {
            complete(me, *building);
            continue;
        }
        const bool isTent = building->baseId >= FirstTent && building->baseId <= LastTent;
        endJobs(me, job.building);
        town.remove(job.building);
        me.send(answer(1327, job.building, isTent ? 0 : Found));
    }
}

}  // namespace

Town::Town(Account& owner) {
    for (const Kind& kind : owner.userId == Newcomer ? emptyHill() : base())
        for (size_t i = 0; i < kind.cells.size(); ++i) {
            Building& building = add(kind.id, kind.cells[i].x, kind.cells[i].y);
            building.stored = i < kind.stored.size() ? kind.stored[i] : 0;
            building.level = int8_t(kind.level - 1);
        }
}

Building* Town::find(int32_t id) {
    auto found =
        std::find_if(buildings.begin(), buildings.end(), [=](const Building& b) { return b.id == id; });
    return found == buildings.end() ? nullptr : &*found;
}

Building& Town::add(uint8_t kind, uint16_t x, uint16_t y) {
    uint16_t id = 0;
    for (const Building& other : buildings) id = std::max(id, other.id);
    return buildings.emplace_back(Building{0, 0, x, y, uint16_t(id + 1), kind, -1});
}

void Town::remove(int32_t id) {
    std::erase_if(buildings, [=](const Building& building) { return building.id == id; });
}

void build(Account& me, Building& building) {
    const bool atOnce = building.baseId == Hedge;
    if (!atOnce) begin(me, building, false);
    me.send(MSG_RESP_CREATEBUILDING{{sizeof(MSG_RESP_CREATEBUILDING), 1301},
                                    building.baseId,
                                    0,
                                    building.level,
                                    building.id,
                                    building.workTime,
                                    building.x,
                                    building.y});
    if (atOnce) complete(me, building);
}

void takeAway(Account& me, Building& building) {
    begin(me, building, true);
    me.send(answer(1326, building.id, building.workTime));
}

void InstallTown() {
    on(1300, buildOrUpgrade);
    on(1305, cancel);
    on(1311, hurry);
    on(1313, move);
    on(
        1325, +[](Account& me, const MSG_REQUEST_VALUE& m) {
            if (Building* building = me.get<Town>().find(m.value)) takeAway(me, *building);
        });
    on(1333, upgradeHedges);
    on(1338, arrange);
    ofTown(sendBuildings);
    eachStep(finishWork);
}

}  // namespace sample
