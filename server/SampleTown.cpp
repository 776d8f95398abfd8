#include "server/SampleTown.h"

#include <algorithm>

#include "engine/base/Time.h"
#include "server/Records.h"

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

struct BuildingInfo {  // 1303
    MsgHead head;
    int16_t last, count;
    int64_t userId;
    SampleTown::Entry buildings[63];
};
struct Created {  // 1301
    MsgHead head;
    uint16_t baseId, spare;
    int32_t level, building, workTime;
    uint16_t x, y;
};
struct PedlarSettles {  // 1345
    MsgHead head;
    int32_t spare4, building;
    uint8_t spare12[8], pedlar, spare21[5], error, spare27;
};
struct About {  // most other answers: a building, and a number
    MsgHead head;
    int32_t building, value;
};
struct Moved {  // 1314
    MsgHead head;
    int32_t building;
    uint16_t x, y;
};

constexpr uint8_t Hedge = 20;
constexpr int32_t Found = 50;  // under what grew wild

std::string about(uint16_t id, int32_t building, int32_t value = 0) {
    return bytes(About{{sizeof(About), id}, building, value});
}

}  // namespace

SampleTown::SampleTown() {
    for (const Kind& kind : base())
        for (size_t i = 0; i < kind.cells.size(); ++i)
            buildings.push_back({0, i < kind.stored.size() ? kind.stored[i] : 0, kind.cells[i].x,
                                 kind.cells[i].y, uint16_t(buildings.size() + 1), kind.id,
                                 int8_t(kind.level - 1)});
}

SampleTown::Entry* SampleTown::find(int32_t id) {
    auto found = std::find_if(buildings.begin(), buildings.end(), [=](const Entry& b) { return b.id == id; });
    return found == buildings.end() ? nullptr : &*found;
}

std::vector<std::string> SampleTown::messages(int64_t user) const {
    std::vector<std::string> messages;
    for (size_t from = 0; from < buildings.size();) {
        BuildingInfo m{};
        const size_t count = std::min(buildings.size() - from, std::size(m.buildings));
        m.head = {uint16_t(offsetof(BuildingInfo, buildings) + count * sizeof(Entry)), 1303};
        m.last = from + count == buildings.size();
        m.count = int16_t(count);
        m.userId = user;
        std::copy_n(buildings.begin() + long(from), count, m.buildings);
        messages.push_back(bytes(m));
        from += count;
    }
    return messages;
}

void SampleTown::begin(Entry& building, bool removes) {
    building.workTime = WorkTime;
    m_jobs.push_back({building.id, engine::Time::now() + WorkTime * 1000, removes});
}

std::string SampleTown::complete(Entry& building) {
    std::erase_if(m_jobs, [&](const Job& job) { return job.building == building.id; });
    building.workTime = 0;
    ++building.level;
    return about(1304, building.id);
}

std::vector<std::string> SampleTown::create(uint8_t kind, uint16_t x, uint16_t y) {
    const auto last = std::max_element(buildings.begin(), buildings.end(),
                                       [](const Entry& a, const Entry& b) { return a.id < b.id; });
    buildings.push_back({0, 0, x, y, uint16_t(last->id + 1), kind, -1});
    return work(buildings.back());
}

std::vector<std::string> SampleTown::work(Entry& building) {
    const bool atOnce = building.baseId == Hedge;
    if (!atOnce) begin(building, false);
    std::vector<std::string> answers{bytes(Created{{sizeof(Created), 1301},
                                                   building.baseId,
                                                   0,
                                                   building.level,
                                                   building.id,
                                                   building.workTime,
                                                   building.x,
                                                   building.y})};
    if (atOnce) answers.push_back(complete(building));
    return answers;
}

std::vector<std::string> SampleTown::drill(uint16_t request, const std::string& m) {
    struct Trained {  // 1404, 1406 and 1407
        MsgHead head;
        int32_t barracks, soldier, seconds;
        uint8_t count;
    };
    const auto barracks = number<int32_t>(m, 8), soldier = number<int32_t>(m, 12);
    const auto of = [=](const Recruit& r) { return r.barracks == barracks; };
    if (request == 1403) {
        const auto count = number<uint8_t>(m, 16);
        double ends = engine::Time::now();
        for (const Recruit& other : m_recruits)
            if (of(other)) ends = std::max(ends, other.ends);
        for (int i = 1; i <= count; ++i)
            m_recruits.push_back({barracks, soldier, ends + i * DrillTime * 1000});
        return {bytes(Trained{{sizeof(Trained), 1404}, barracks, soldier, count * DrillTime, count})};
    }
    if (request == 1405) {
        auto last = std::find_if(m_recruits.rbegin(), m_recruits.rend(),
                                 [&](const Recruit& r) { return of(r) && r.soldier == soldier; });
        if (last == m_recruits.rend()) return {};
        m_recruits.erase(std::next(last).base());
        return {bytes(Trained{{sizeof(Trained), 1406}, barracks, soldier, 0, 0})};
    }
    for (Recruit& recruit : m_recruits)  // 1414: all at once
        if (of(recruit)) recruit.ends = 0;
    return {};
}

std::vector<std::string> SampleTown::answer(uint16_t request, const std::string& m) {
    if (request == 1403 || request == 1405 || request == 1414) return drill(request, m);
    const auto id = number<int32_t>(m, 8);
    Entry* building = find(id);
    if (request == 1300) {  // a new one, or a level more
        building = find(number<int32_t>(m, 12));
        return building ? work(*building)
                        : create(uint8_t(id), number<uint16_t>(m, 16), number<uint16_t>(m, 18));
    }
    if (request == 1344) {  // a pedlar's tent; offers of one kind are three apart
        const auto tent = uint8_t(CoinTent + (id - 1) % 3);
        auto answers = create(tent, number<uint16_t>(m, 16), number<uint16_t>(m, 18));
        answers.push_back(bytes(PedlarSettles{
            {sizeof(PedlarSettles), 1345}, 0, buildings.back().id, {}, number<uint8_t>(m, 14), {}, 0, 0}));
        return answers;
    }
    if (request == 1333) {  // walls in a row
        std::string walls = m.substr(8);
        for (int32_t i = 0; i < id; ++i)
            if (Entry* wall = find(number<uint16_t>(m, 12 + 2 * size_t(i)))) ++wall->level;
        const MsgHead head{uint16_t(4 + walls.size()), 1334};
        return {std::string(reinterpret_cast<const char*>(&head), sizeof head) + walls};
    }
    if (request == 1338) {  // an arrangement, the last part of which isn't full
        constexpr int full = 250;
        const int count = number<int16_t>(m, 18);
        for (int i = 0; i < count; ++i)
            if (Entry* placed = find(number<uint16_t>(m, 20 + 4 * size_t(i)))) {
                placed->x = uint8_t(m[22 + 4 * size_t(i)]);
                placed->y = uint8_t(m[23 + 4 * size_t(i)]);
            }
        if (count == full) return {};
        return {about(1339, 0)};
    }
    if (!building) return {};
    switch (request) {
        case 1305:  // stops the work
            std::erase_if(m_jobs, [=](const Job& job) { return job.building == id; });
            building->workTime = 0;
            if (building->level < 0) buildings.erase(buildings.begin() + (building - buildings.data()));
            return {about(1306, id)};
        case 1311: return {complete(*building)};
        case 1313:
            building->x = number<uint16_t>(m, 12);
            building->y = number<uint16_t>(m, 14);
            return {bytes(Moved{{sizeof(Moved), 1314}, id, building->x, building->y})};
        case 1325: begin(*building, true); return {about(1326, id, WorkTime)};
        default: return {};
    }
}

std::vector<std::string> SampleTown::finished() {
    std::vector<std::string> reports;
    std::erase_if(m_recruits, [&](const Recruit& recruit) {
        if (engine::Time::now() < recruit.ends) return false;
        reports.push_back(about(1407, recruit.barracks, recruit.soldier));
        return true;
    });
    for (const Job& job : std::vector<Job>(m_jobs)) {
        Entry* building = find(job.building);
        if (!building || engine::Time::now() < job.ends) continue;
        if (!job.removes) {
            reports.push_back(complete(*building));
            continue;
        }
        const bool isTent = building->baseId >= CoinTent && building->baseId <= ThingsTent;
        std::erase_if(m_jobs, [&](const Job& other) { return other.building == job.building; });
        buildings.erase(buildings.begin() + (building - buildings.data()));
        reports.push_back(about(1327, job.building, isTent ? 0 : Found));
    }
    return reports;
}
