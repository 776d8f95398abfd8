// The fates of the hero families that a player has had. Beginning one is free; the costs of its levels are in
// the tables.
#include <algorithm>

#include "Classes/Data/StaticDB.h"
#include "Classes/Data/Table.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/HeroFate/FateScore.h"
#include "Classes/Net/HeroFateRecords.h"
#include "Classes/Net/NetCenter/HeroFateMessages.h"
#include "server/Costs.h"
#include "server/Feature.h"
#include "server/Heroes.h"
#include "server/Runes.h"
#include "server/SoulArms.h"

namespace sample {

namespace {

struct HeroFates {
    explicit HeroFates(Account& owner) {
        if (owner.userId == Newcomer) levels.clear();  // no family yet
        if (owner.userId == Learner)
            for (auto& [mark, level] : levels) level = 0;
    }
    // Levels of fates, by hero family.
    std::map<uint16_t, uint8_t> levels{{MartaRye, 2},    {FennRushlight, 1}, {Burl, 0},     {SomebodyElse, 1},
                                       {WispCaraway, 1}, {GrannyThistle, 0}, {TamParcel, 1}};
    std::map<uint8_t, uint8_t> chests;  // how many were opened, by map
    auto fields() { return std::tie(levels, chests); }

    double looked = 0;  // when `update` last compared the fates, by now()
    // Value and hero last sent, by family, to find out which have changed.
    std::map<uint16_t, std::pair<uint16_t, uint16_t>> sent;
};

// Returns the fate of a family. Its value is that of the player's best hero of the family.
SingleHeroFateInfo record(Account& me, uint16_t mark) {
    SingleHeroFateInfo fate{
        .map = tables().GetHeroFateInfo(mark)->Map, .level = me.get<HeroFates>().levels[mark], .hero = mark};
    for (const Hero& owned : me.get<Heroes>().crew) {
        const T_HeroInfo* kind = tables().GetHeroInfo(owned.kind);
        if (!kind || kind->Mark != mark) continue;
        const auto value =
            uint16_t(fatePoints(*kind, {.level = tables().GetHeroLevel(owned.kind, owned.exp),
                                        .skillLevel = tables().GetHeroSkillLevel(owned.kind, owned.skillExp),
                                        .verses = verseOf(me, owned.id).level,
                                        .talents = {owned.talent, owned.talent2},
                                        .heirloom = kind->Awake ? heirloomOf(me, mark) : nullptr}));
        if (value < fate.value) continue;
        fate.value = value;
        fate.hero = owned.kind;
    }
    return fate;
}

void sendFates(Account& me) {  // message 3620
    HeroFates& fates = me.get<HeroFates>();
    MSG_RESP_HEROFATE_INFO m{};
    m.pages = m.page = 1;
    for (auto [mark, level] : fates.levels) {
        const SingleHeroFateInfo fate = record(me, mark);
        m.fates[m.fateCount++] = fate;
        fates.sent[mark] = {fate.value, fate.hero};
    }
    for (auto [map, opened] : fates.chests)
        m.maps[m.mapCount++] = {.map = map, .reward = uint8_t(opened - 1)};  // index of the last opened chest
    me.send(m);
}

void sendFate(Account& me, const SingleHeroFateInfo& fate) {
    me.send(MSG_RESP_HEROFATE_UPDATE{.kind = MSG_RESP_HEROFATE_UPDATE::OneFate, .fate = fate});
}

// Once a second, adds the fates of new heroes' families, and sends those that have changed.
void update(Account& me) {
    HeroFates& fates = me.get<HeroFates>();
    if (now() < fates.looked + ms(1)) return;
    fates.looked = now();
    for (const Hero& hero : me.get<Heroes>().crew) {
        const T_HeroInfo* kind = tables().GetHeroInfo(hero.kind);
        if (kind && tables().GetHeroFateInfo(kind->Mark)) fates.levels.try_emplace(kind->Mark, uint8_t(0));
    }
    for (auto [mark, level] : fates.levels) {
        const SingleHeroFateInfo fate = record(me, mark);
        const std::pair now{fate.value, fate.hero};
        const auto known = fates.sent.find(mark);
        if (known != fates.sent.end() && known->second == now) continue;
        fates.sent[mark] = now;
        sendFate(me, fate);
    }
}

// Returns the sum of the values of all fates that belong to a map.
int valueOfMap(Account& me, uint8_t map) {
    int sum = 0;
    for (auto [mark, level] : me.get<HeroFates>().levels)
        if (const SingleHeroFateInfo fate = record(me, mark); fate.map == map) sum += fate.value;
    return sum;
}

// Takes what the level after `level` costs. Returns false if something is missing; then nothing is taken.
bool payForNext(Account& me, uint16_t mark, const T_HeroFateLvInfo& level,
                const MSG_REQUEST_HEROFATE_UPGRADE& m) {
    const T_HeroFateInfo& family = *tables().GetHeroFateInfo(mark);
    const uint16_t card = keepsakeOf(mark);
    const int substitutes = m.substitutes * family.ItemNeed.count;
    const bool givesEnough = m.substitutes + m.cards >= level.HeroNO;
    const bool hasThem = countOf(me, card) >= m.cards && countOf(me, family.ItemNeed.id) >= substitutes;
    if (valueOfMap(me, family.Map) < level.Fate || !givesEnough || !hasThem) return false;
    if (!payAll(me, level.costs)) return false;
    if (substitutes) take(me, family.ItemNeed.id, substitutes);
    if (m.cards) take(me, card, m.cards);
    return true;
}

void raise(Account& me, const MSG_REQUEST_HEROFATE_UPGRADE& m) {  // message 3623
    MSG_RESP_HEROFATE_UPGRADE answer{.result = answer.Refused, .hero = m.hero};
    auto& levels = me.get<HeroFates>().levels;
    const T_HeroInfo* hero = tables().GetHeroInfo(m.hero);
    const auto fate = levels.find(hero ? hero->Mark : uint16_t(0));
    if (fate == levels.end()) return me.send(answer);
    auto& [mark, level] = *fate;
    const auto* rows = tables().GetHeroFateLvVec(mark);
    const bool hasNext = rows && level < rows->size();
    const bool isFree = level == 0;
    if (hasNext && (isFree || payForNext(me, mark, *levelRow(*rows, level), m))) {
        answer.result = answer.Done;
        answer.level = ++level;
        sendFate(me, record(me, mark));
    }
    me.send(answer);
}

void openChest(Account& me, const MSG_REQUEST_VALUE& m) {  // message 3626: `value` is the map
    HeroFates& fates = me.get<HeroFates>();
    const auto map = uint8_t(m.value);
    const T_HeroFateMapInfo* row = tables().GetHeroFateMapInfo(map);
    const size_t opened = fates.chests.contains(map) ? fates.chests[map] : 0;
    const auto met = std::ranges::count_if(
        fates.levels, [=](auto fate) { return tables().GetHeroFateInfo(fate.first)->Map == map; });
    // The game never requests a chest that is missing or closed, so that any refusal will do.
    if (!row || opened >= row->chapters.size() || met < row->chapters[opened].NeedNo)
        return me.send(MSG_RESP_HEROFATE_MAP_REWARD{.result = MSG_RESP_HEROFATE_MAP_REWARD::BagTooFull});
    const ItemInfo gift = row->chapters[opened].GiveItem;
    fates.chests[map] = uint8_t(opened + 1);
    put(me, gift.id, gift.count);
    me.send(MSG_RESP_HEROFATE_UPDATE{
        .kind = MSG_RESP_HEROFATE_UPDATE::OneMap, .map = map, .reward = uint8_t(opened)});
    me.send(MSG_RESP_HEROFATE_MAP_REWARD{
        .result = MSG_RESP_HEROFATE_MAP_REWARD::Given, .item = gift.id, .count = gift.count});
}

}  // namespace

void InstallHeroFates() {
    inHeroSpec([](Account& owner, const Hero& hero, HeroSpec& spec) {
        const T_HeroInfo* kind = tables().GetHeroInfo(hero.kind);
        const auto& levels = owner.get<HeroFates>().levels;
        const auto level = kind ? levels.find(kind->Mark) : levels.end();
        if (level != levels.end()) spec.fateLevel = level->second;
    });
    atLogin(sendFates);
    eachStep(update);
    on(3620, sendFates);
    on(raise);
    on(3626, openChest);
}

}  // namespace sample
