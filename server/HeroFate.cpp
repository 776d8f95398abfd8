// The fates of the families whom a player has met. They wake for nothing; every level takes ribbons and
// keepsakes, and every fourth somebody of the family besides.
#include "Classes/Data/StaticDB.h"
#include "Classes/Net/HeroFateRecords.h"
#include "server/Feature.h"
#include "server/Heroes.h"

namespace sample {

namespace {

struct FateRecord {
    uint8_t map, level;
    uint16_t hero, value;
};
struct MSG_RESP_HEROFATE_INFO {  // 3621
    MsgHead head;
    uint8_t pages, page, fateCount, mapCount;
    FateRecord fates[120];
    struct {
        uint8_t map, reward;
    } maps[50];
};
struct MSG_RESP_HEROFATE_UPDATE {  // 3625
    MsgHead head;
    uint8_t kind, spare;
    FateRecord fate;
    uint8_t map, reward;
};

constexpr uint8_t LastLevel = 8;
constexpr uint16_t FirstKeepsake = 6000, Portrait = 206;

struct Family {
    uint8_t map, quality, level;
};

struct HeroFates {
    explicit HeroFates(Account& owner) {
        if (owner.userId == Learner)
            for (auto& [mark, family] : families) family.level = 0;
    }
    std::map<uint16_t, Family> families{{211, {1, 1, 2}}, {241, {1, 2, 1}}, {311, {2, 2, 0}},
                                        {441, {2, 0, 1}}, {481, {3, 1, 1}}, {491, {3, 1, 0}},
                                        {731, {3, 0, 1}}};
    std::map<uint8_t, uint8_t> chests;  // how many were opened, by map
    auto fields() { return std::tie(families, chests); }
};

FateRecord record(uint16_t mark, const Family& family) {
    return {family.map, family.level, mark, uint16_t(40 + 45 * family.level * family.level)};
}

void greet(Account& me) {
    const HeroFates& fates = me.get<HeroFates>();
    MSG_RESP_HEROFATE_INFO m{};
    m.head = {sizeof m, 3621};
    m.pages = m.page = 1;
    for (const auto& [mark, family] : fates.families) m.fates[m.fateCount++] = record(mark, family);
    for (auto [map, opened] : fates.chests) m.maps[m.mapCount++] = {map, uint8_t(opened - 1)};
    me.send(m);
}

void tell(Account& me, uint16_t mark, const Family& family) {
    me.send(MSG_RESP_HEROFATE_UPDATE{
        {sizeof(MSG_RESP_HEROFATE_UPDATE), 3625}, 0, 0, record(mark, family), 0, 0});
}

// Whoever comes to live in the town brings his family's fate along.
void meet(Account& me) {
    auto& families = me.get<HeroFates>().families;
    for (const Hero& hero : me.get<Heroes>().crew) {
        const T_HeroInfo* kind = StaticDB::Instance()->GetHeroInfo(hero.kind);
        const T_HeroFateInfo* fate = kind ? StaticDB::Instance()->GetHeroFateInfo(kind->Mark) : nullptr;
        if (!fate || families.contains(kind->Mark)) continue;
        families[kind->Mark] = {fate->Map, kind->Quality, 0};
        tell(me, kind->Mark, families[kind->Mark]);
    }
}

bool payFor(Account& me, uint16_t mark, const Family& family, const MSG_REQUEST_HEROFATE_UPGRADE& m) {
    const int n = family.level, price = n * (family.quality + 1);
    if (n % 4 == 0 && m.substitutes + m.cards < 1) return false;
    if (!pay(me, Ribbons, 1000 * price) || !pay(me, Keepsakes, 10 * price)) return false;
    if (m.substitutes) take(me, Portrait, m.substitutes);
    if (m.cards) take(me, uint16_t(FirstKeepsake + mark), m.cards);
    return true;
}

void raise(Account& me, const MSG_REQUEST_HEROFATE_UPGRADE& m) {
    MSG_RESP_HEROFATE_UPGRADE answer{{sizeof answer, 3624}, 1, 0, 0, 0, m.hero, 0};
    auto& families = me.get<HeroFates>().families;
    const auto mark = uint16_t((m.hero - 1) / 10 * 10 + 1);
    const auto family = families.find(mark);
    if (family != families.end() && family->second.level < LastLevel &&
        (!family->second.level || payFor(me, mark, family->second, m))) {
        answer.result = 0;
        answer.level = ++family->second.level;
        tell(me, mark, family->second);
    }
    me.send(answer);
}

void openChest(Account& me, const MSG_REQUEST_VALUE& m) {
    constexpr struct { uint16_t item, count; } chests[] = {{103, 2}, {201, 5}, {203, 2}};
    const auto map = uint8_t(m.value);
    uint8_t& opened = me.get<HeroFates>().chests[map];
    if (opened >= std::size(chests))
        return me.send(
            MSG_RESP_HEROFATE_MAP_REWARD{{sizeof(MSG_RESP_HEROFATE_MAP_REWARD), 3627}, 3, {}, 0, 0});
    const auto chest = chests[opened++];
    put(me, chest.item, chest.count);
    me.send(MSG_RESP_HEROFATE_UPDATE{
        {sizeof(MSG_RESP_HEROFATE_UPDATE), 3625}, 1, 0, {}, map, uint8_t(opened - 1)});
    me.send(MSG_RESP_HEROFATE_MAP_REWARD{
        {sizeof(MSG_RESP_HEROFATE_MAP_REWARD), 3627}, 0, {}, chest.item, chest.count});
}

}  // namespace

void InstallHeroFates() {
    atLogin(greet);
    eachStep(meet);
    on(3620, [](Account& me, const Message&) { greet(me); });
    on(3623, raise);
    on(3626, openChest);
}

}  // namespace sample
