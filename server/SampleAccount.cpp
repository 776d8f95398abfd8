#include "server/SampleAccount.h"

#include <algorithm>
#include <ctime>
#include <iterator>

#include "Classes/Data/Goods.h"
#include "Classes/Net/HeroRecords.h"
#include "Classes/Net/RoleInfo.h"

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

#pragma pack(push, 1)
struct BuildingEntry {
    int32_t workTime, stored;
    uint16_t x, y, id;
    uint8_t baseId;
    int8_t level;
};
struct BuildingInfo {  // 1303
    MsgHead head;
    int16_t last, count;
    int64_t userId;
    BuildingEntry buildings[63];
};
struct Gathered {  // 1320
    MsgHead head;
    int32_t building, left;
};
struct Purse {  // 1006
    MsgHead head;
    uint8_t kind, spare[3];
    int32_t value;
};
struct SoldierInfo {  // 1401
    MsgHead head;
    uint16_t barracks;
    uint8_t kind, last;
    int64_t userId;
    int32_t count;
    struct {
        uint16_t soldier, count;
    } soldiers[3];
};
struct SoldierLevels {  // 1410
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
    } levels[3];
};
struct HeroInfo {  // 1559
    MsgHead head;
    int16_t count, spare6;
    int64_t userId, spare16;
    MSG_RESP_HEROINFO_TEMPEX heroes[8];
};
struct PetInfo {  // 3405
    MsgHead head;
    int16_t count, spare6;
    int64_t userId;
    MSG_RESP_PETINFO_TEMP pets[1];
};
struct Pedlars {  // 1342
    MsgHead head;
    struct {
        int32_t building;
        uint8_t id, spare;
        uint16_t offer;
    } pedlars[5];
    uint32_t refresh;
    uint8_t count;
};
struct ItemList {  // 2500
    MsgHead head;
    int16_t count;
    uint8_t spare[10];
    ItemInfo items[9];
};
#pragma pack(pop)

constexpr uint32_t ExpOfLevel20 = 19'000;  // 50 x 19 x 20

template <class Record>
std::string bytes(const Record& record) {
    return {reinterpret_cast<const char*>(&record), record.head.length};
}

}  // namespace

std::vector<std::string> SampleAccount::buildings() const {
    std::vector<BuildingEntry> all;
    for (const Kind& kind : base())
        for (size_t i = 0; i < kind.cells.size(); ++i)
            all.push_back({0, i < kind.stored.size() ? kind.stored[i] : 0, kind.cells[i].x, kind.cells[i].y,
                           uint16_t(all.size() + 1), kind.id, int8_t(kind.level - 1)});

    std::vector<std::string> messages;
    for (size_t from = 0; from < all.size();) {
        BuildingInfo m{};
        const size_t count = std::min(all.size() - from, std::size(m.buildings));
        m.head = {uint16_t(offsetof(BuildingInfo, buildings) + count * sizeof(BuildingEntry)), 1303};
        m.last = from + count == all.size();
        m.count = int16_t(count);
        m.userId = userId;
        std::copy_n(all.begin() + long(from), count, m.buildings);
        messages.push_back(bytes(m));
        from += count;
    }
    return messages;
}

std::vector<std::string> SampleAccount::soldiers() const {
    std::vector<std::string> messages;
    uint16_t id = 0;
    for (const Kind& kind : base())
        for (size_t i = 0; i < kind.cells.size(); ++i) {
            ++id;
            if (kind.id != 3) continue;
            SoldierInfo m{{sizeof m, 1401},          id, 0, i + 1 == kind.cells.size(), userId, 3,
                          {{1, 12}, {2, 12}, {5, 2}}};
            messages.push_back(bytes(m));
        }
    return messages;
}

std::string SampleAccount::soldierLevels() const {
    return bytes(SoldierLevels{
        {sizeof(SoldierLevels), 1410}, 0, userId, 0, 0, -1, 3, {{1, 3, 0}, {2, 3, 0}, {5, 3, 0}}});
}

// The first five stand on the porches.
std::string SampleAccount::heroes() const {
    HeroInfo m{{sizeof m, 1559}, 0, 0, userId, 0, {}};
    for (uint16_t kind : {211, 241, 311, 481, 491, 731, 503, 504}) {
        MSG_RESP_HEROINFO_TEMPEX& hero = m.heroes[m.count++];
        hero.kind = kind;
        hero.id = uint8_t(m.count);
        hero.exp = m.count <= 5 ? ExpOfLevel20 : 0;
    }
    return bytes(m);
}

std::string SampleAccount::pets() const {
    PetInfo m{{sizeof m, 3405}, 1, 0, userId, {}};
    m.pets[0].id = 40001;
    m.pets[0].level = 1;
    return bytes(m);
}

std::string SampleAccount::pedlars() const {
    constexpr uint32_t hour = 3600;
    return bytes(Pedlars{{sizeof(Pedlars), 1342}, {{-1, 1, 0, 1}, {-1, 2, 0, 5}, {-1, 3, 0, 3}}, hour, 3});
}

std::string SampleAccount::bag() const {
    return bytes(
        ItemList{{sizeof(ItemList), 2500},
                 9,
                 {},
                 {{16, 10}, {17, 5}, {25, 2}, {34, 5}, {42, 3}, {44, 1}, {51, 5}, {52, 10}, {56, 2}}});
}

std::string SampleAccount::roleInfo(bool mayResume) const {
    MSG_RESP_ROLEINFO m{};
    m.head = {sizeof m, 507};
    m.userId = userId;
    setText(m.name, name);
    m.level = 23;
    m.battlePower = 24'600;
    m.buildingQueueMax = 4;
    m.money = money;
    m.crystal = crystal;
    m.credit = 2'500;
    m.honor = 12'000;
    m.heroClip = 340;
    m.merit = 4'000;
    m.blueEssence = m.redEssence = 30'000;
    m.heroGrids = 20;
    m.dungeonAttempts = 10;
    m.leagueAttempts = 5;
    m.clock = m.clock2 = uint32_t(std::time(nullptr));
    m.guides = INT64_MAX;  // all finished
    m.mayResume = mayResume;
    return bytes(m);
}

// What has been produced since is left to the client's own reckoning.
std::vector<std::string> SampleAccount::gather(int32_t building) {
    int32_t id = 0;
    for (const Kind& kind : base())
        for (size_t i = 0; i < kind.cells.size(); ++i) {
            if (++id != building || (kind.id != 4 && kind.id != 5)) continue;
            const bool isCoins = kind.id == 4;
            int32_t& purse = isCoins ? money : crystal;
            if (m_emptied.insert(id).second) purse += kind.stored[i];
            return {bytes(Gathered{{sizeof(Gathered), 1320}, id, 0}),
                    bytes(Purse{{sizeof(Purse), 1006}, uint8_t(isCoins ? 0 : 2), {}, purse})};
        }
    return {};
}
