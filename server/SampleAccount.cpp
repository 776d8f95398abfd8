#include "server/SampleAccount.h"

#include <algorithm>
#include <cstring>
#include <iterator>

#include "Classes/Data/Goods.h"
#include "Classes/Net/HeroRecords.h"
#include "Classes/Net/RoleInfo.h"
#include "engine/base/Time.h"
#include "server/Records.h"

namespace {

#pragma pack(push, 1)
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
    MSG_RESP_HEROINFO_TEMPEX heroes[41];
};
struct PassedDungeons {  // 1803
    MsgHead head;
    int32_t count;
    int64_t spare;
    struct {
        uint16_t id;
        uint8_t stars, spare;
    } dungeons[8];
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
struct PedlarLeaves {  // 1347
    MsgHead head;
    int32_t building, amount;
    ItemInfo items[5];
    uint16_t type;
    uint8_t itemCount, error;
};
struct ItemList {  // 2500
    MsgHead head;
    int16_t count;
    uint8_t spare[10];
    ItemInfo items[60];
};
#pragma pack(pop)

constexpr uint32_t ExpOfLevel20 = 19'000;  // 50 x 19 x 20

}  // namespace

SampleAccount::SampleAccount()
    : luggage{{16, 10}, {17, 5},   {25, 2},   {34, 5},   {42, 3},   {44, 1},   {51, 5},  {52, 10},
              {56, 2},  {201, 40}, {202, 30}, {205, 40}, {2234, 6}, {6211, 4}, {6731, 8}} {
    // The first five stand on the porches.
    for (uint16_t kind : {211, 241, 311, 481, 491, 731, 503, 504}) {
        const auto id = uint8_t(crew.size() + 1);
        const bool fights = kind != 503 && kind != 504;
        crew.push_back({.exp = id <= 5 ? ExpOfLevel20 : 0,
                        .talent = uint16_t(fights ? 10 * id + 1 : 0),
                        .kind = kind,
                        .id = id});
    }
}

std::vector<std::string> SampleAccount::soldiers() const {
    constexpr uint8_t drillYard = 3;
    std::vector<uint16_t> yards;
    for (const SampleTown::Entry& building : town.buildings)
        if (building.baseId == drillYard) yards.push_back(building.id);
    std::vector<std::string> messages;
    for (uint16_t yard : yards)
        messages.push_back(bytes(SoldierInfo{{sizeof(SoldierInfo), 1401},
                                             yard,
                                             0,
                                             yard == yards.back(),
                                             userId,
                                             3,
                                             {{1, 12}, {2, 12}, {5, 2}}}));
    return messages;
}

std::string SampleAccount::soldierLevels() const {
    return bytes(SoldierLevels{
        {sizeof(SoldierLevels), 1410}, 0, userId, 0, 0, -1, 3, {{1, 3, 0}, {2, 3, 0}, {5, 3, 0}}});
}

std::string SampleAccount::heroes() const {
    HeroInfo m{{0, 1559}, 0, 0, userId, 0, {}};
    for (const MSG_RESP_HEROINFO_TEMPEX& hero : crew)
        if (size_t(m.count) < std::size(m.heroes)) m.heroes[m.count++] = hero;
    m.head.length = uint16_t(offsetof(HeroInfo, heroes) + size_t(m.count) * sizeof m.heroes[0]);
    return bytes(m);
}

// The first valley, without a scratch.
std::string SampleAccount::dungeons() const {
    PassedDungeons m{{sizeof m, 1803}, 8, 0, {}};
    for (uint16_t i = 0; i < 8; ++i) m.dungeons[i] = {uint16_t(i ? 101 + i : 1), 3, 0};
    return bytes(m);
}

std::string SampleAccount::spells() const {
    struct SpellInfo {  // 1604
        MsgHead head;
        uint32_t spare[3];
        int32_t seconds, refining, heldCount, held[10], levelCount;
        struct {
            uint16_t level, spell;
        } levels[3];
    };
    return bytes(SpellInfo{{sizeof(SpellInfo), 1604}, {}, 0, -1, 3, {1, 2, 3}, 3, {{0, 1}, {0, 2}, {0, 3}}});
}

std::string SampleAccount::purse(uint8_t kind, int32_t value) {
    return bytes(Purse{{sizeof(Purse), 1006}, kind, {}, value});
}

std::string SampleAccount::pets() const {
    PetInfo m{{sizeof m, 3405}, 1, 0, userId, {}};
    m.pets[0].id = 40001;
    m.pets[0].level = 1;
    m.pets[0].hero = petOwner;
    return bytes(m);
}

std::string SampleAccount::pedlars() const {
    constexpr uint32_t hour = 3600;
    return bytes(Pedlars{{sizeof(Pedlars), 1342}, {{-1, 1, 0, 1}, {-1, 2, 0, 5}, {-1, 3, 0, 3}}, hour, 3});
}

std::string SampleAccount::bag() const {
    ItemList m{{0, 2500}, 0, {}, {}};
    for (auto [item, count] : luggage)
        if (count && size_t(m.count) < std::size(m.items)) m.items[m.count++] = {item, count};
    m.head.length = uint16_t(offsetof(ItemList, items) + size_t(m.count) * sizeof m.items[0]);
    return bytes(m);
}

std::string SampleAccount::roleInfo(bool mayResume) const {
    MSG_RESP_ROLEINFO m{};
    m.head = {sizeof m, 507};
    m.userId = userId;
    setText(m.name, name);
    m.level = 23;
    m.battlePower = 24'600;
    m.buildingQueueMax = 4;
    m.flags = 2 | 4;  // battles are recorded, and may be seen again
    m.money = money;
    m.crystal = crystal;
    m.credit = credit;
    m.honor = honor;
    m.heroClip = 340;
    m.goodsMails = uint8_t(mail.parcels.size());
    m.merit = 4'000;
    m.blueEssence = m.redEssence = 30'000;
    m.heroGrids = heroPlaces;
    m.honorRecruits = uint32_t(honorRecruits);
    m.plunderScale = 1'000;
    m.dungeonAttempts = 10;
    m.leagueAttempts = 5;
    m.clock = m.clock2 = uint32_t(engine::Time::calendar());
    m.guides = INT64_MAX;  // all finished
    m.mayResume = mayResume;
    return bytes(m);
}

// What has been produced since is left to the client's own reckoning.
std::vector<std::string> SampleAccount::gather(int32_t id) {
    constexpr uint8_t mill = 4, press = 5;
    SampleTown::Entry* building = town.find(id);
    if (!building || (building->baseId != mill && building->baseId != press)) return {};
    int32_t& purse = building->baseId == mill ? money : crystal;
    purse += std::exchange(building->stored, 0);
    return {bytes(Gathered{{sizeof(Gathered), 1320}, id, 0}),
            SampleAccount::purse(building->baseId == mill ? Coins : Dew, purse)};
}

std::vector<std::string> SampleAccount::takeFromPedlar(const std::string& request) {
    int32_t id = 0;
    std::memcpy(&id, request.data() + 8, sizeof id);
    const SampleTown::Entry* tent = town.find(id);
    if (!tent || tent->baseId < SampleTown::CoinTent || tent->baseId > SampleTown::ThingsTent) return {};
    const auto times = uint8_t(request[12]);
    PedlarLeaves m{{sizeof m, 1347}, id, 0, {}, 9, 0, 0};
    std::vector<std::string> answers;
    if (tent->baseId == SampleTown::ThingsTent) {
        m.items[m.itemCount++] = {17, uint16_t(2 * times)};
    } else {
        const bool coins = tent->baseId == SampleTown::CoinTent;
        m.type = coins ? 1 : 2;
        m.amount = 5'300 * times;
        int32_t& purse = coins ? money : crystal;
        purse += m.amount;
        answers.push_back(bytes(Purse{{sizeof(Purse), 1006}, uint8_t(coins ? 0 : 2), {}, purse}));
    }
    answers.insert(answers.begin(), bytes(m));
    for (std::string& message : town.answer(1325, request)) answers.push_back(std::move(message));
    return answers;
}
