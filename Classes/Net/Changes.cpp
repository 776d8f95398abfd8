#include "Classes/Net/Changes.h"

#include <algorithm>
#include <map>
#include <string>

#include "Classes/Net/Message.h"
#include "engine/base/DoubleTap.h"
#include "engine/base/Time.h"

namespace {

// What is tapped again and again on purpose isn't among them: one more soldier, one more potion. Neither is what only
// says how things shall stand, as a line-up does, and what waits in a room or a battle.

// Their answers have the next number.
constexpr uint16_t changes[] = {
    // The player, his letters and friends
    1035, 1037, 1060, 1065, 1107, 1132, 1236, 1238,
    // Houses, soldiers, heroes and their runes, spells
    1300, 1305, 1321, 1323, 1325, 1328, 1331, 1333, 1340, 1346, 1352, 1356, 1411, 1420, 1502, 1506, 1508,
    1510, 1512, 1518, 1520, 1529, 1531, 1533, 1536, 1538, 1540, 1542, 1544, 1548, 1554, 1557, 1563, 1565,
    1600,
    // The week's cycle, festivals, what was missed, dungeons and camps
    1653, 1655, 1662, 1672, 1807, 1813, 1835, 1849, 1861,
    // Tasks, gifts and packs, the sand table
    1905, 1908, 1912, 1918, 1934, 1936, 1947, 1952, 2103, 2129, 2136, 2141, 2154, 2164,
    // Clubs
    2204, 2210, 2212, 2214, 2219, 2254, 2277, 2292, 2300, 2305, 2307, 2309, 2353, 2370, 2415,
    // Shops, teams, contests, keepsakes, the clubs' seasons
    2512, 2518, 2523, 2617, 2642, 2718, 2734, 2736, 2745, 2823, 2904, 2906, 2910, 3112, 3202, 3222,
    // The boss, skins, pets, the club's own ground
    3308, 3310, 3402, 3410, 3414, 3416, 3508, 3512, 3520, 3538, 3557,
    // The well, fates, the championship, scenes, arms, the uncharted land, the slot machine, cards, guardians
    3602, 3604, 3623, 3626, 3654, 3656, 3703, 3753, 3757, 3759, 3761, 3763, 3815, 3852, 3856, 4119, 4202,
    4204,
    // The fair and its games
    6004, 6059, 6066, 6068, 6071, 6073, 6075, 6080, 6084, 6092, 6100, 6102, 6107, 6117, 6200};

// The same, but while one of these is awaited, no second one goes out whatever it asks for: they choose one of several
// things, or show what they bring.
constexpr uint16_t alone[] = {
    1760,        // a rival to race
    1823, 6115,  // a card
    2508, 3854,  // a draw, and the lever: once or ten times, free or paid
    3352,        // a coat, by either payment
    3407,        // an egg
    3418,        // the club's help with them; its sequence number stands elsewhere
};

constexpr Change answeredOtherwise[] = {
    {1311, 1304}, {1414, 1407}, {1415, 1413},       {1607, 1602},  // hurried
    {1812, 1811}, {1856, 1855}, {1865, 1866},       {1867, 1868},  // swept, and what a camp's boss brings
    {1902, 1904}, {1917, 1916}, {1920, 1914},       {1921, 1914},  // tasks
    {1923, 1916}, {2114, 2113}, {2119, 2128},       {2125, 2131},  // and the sand table
    {2143, 2140}, {2221, 2257}, {2228, 2229, 2376}, {2282, 545},   // clubs
    {2504, 2501}, {2505, 2501}, {2514, 2513},       {2521, 2501},  // the bag
    {3409, 3412}, {3505, 2257}, {3530, 3532},       {3533, 2257},  // the club's ground
    {3542, 3550}, {3544, 3550}, {6096, 6097, 6110}};

constexpr double Patience = 5;  // seconds

struct Awaited {
    Change change;
    double since, asked;  // he may tap on
    bool isAnswered = false;

    bool isOver() const {
        const double now = engine::Time::now();
        return isAnswered ? now - asked >= 1000 * engine::DoubleTap : now - since >= 1000 * Patience;
    }
};
std::map<std::string, Awaited>& awaited() {  // by what they say
    static std::map<std::string, Awaited> all;
    return all;
}

std::string contentOf(const MsgHead& request) {
    std::string content(reinterpret_cast<const char*>(&request), request.length);
    return content.erase(sizeof request, sizeof(MSG_REQUEST_PLAIN::sequence));  // which no two have in common
}

}  // namespace

std::vector<Change> allChanges() {
    std::vector<Change> all(std::begin(answeredOtherwise), std::end(answeredOtherwise));
    for (const uint16_t request : changes) all.push_back({request, uint16_t(request + 1)});
    for (const uint16_t request : alone) all.push_back({request, uint16_t(request + 1), 0, true});
    return all;
}

bool awaitChange(const MsgHead& request) {
    static const std::vector<Change> all = allChanges();
    const auto change = std::ranges::find(all, request.id, &Change::request);
    if (change == all.end()) return true;
    std::erase_if(awaited(), [](const auto& one) { return one.second.isOver(); });
    const std::string content = change->alone ? std::to_string(request.id) : contentOf(request);
    const double now = engine::Time::now();
    const auto [one, isFirst] = awaited().try_emplace(content, Awaited{*change, now, now});
    one->second.asked = now;
    return isFirst;
}

void changeAnswered(uint16_t message) {
    for (auto& [content, one] : awaited())
        one.isAnswered |= message == one.change.answer || message == one.change.orElse;
}

void awaitNoChange() { awaited().clear(); }
