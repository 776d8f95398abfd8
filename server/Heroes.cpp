#include "server/Heroes.h"

#include <algorithm>
#include <array>

#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Net/BaseRecords.h"
#include "Classes/Net/HeroGrowthRecords.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/RecruitRecords.h"
#include "server/Deeds.h"
#include "server/Feature.h"
#include "server/Pets.h"
#include "server/Records.h"
#include "server/Town.h"

namespace sample {

namespace {

enum { ByCredits = 0, ByHonor = 1, ForFree = 2 };
enum { ReadForExp = 1, ReadForSkill = 4, ReadForPeak = 10 };

constexpr int CardsEach = SeasonCards, SparksForTen = 900;  // of the offers
constexpr int ReceiptsEach = 10, ReceiptsForTen = 150;
const auto& prices() { return tables().heroHeader(); }
constexpr int32_t FourHours = 14'400, TwoDays = 172'800;
constexpr uint16_t FirstKeepsake = 6000, Recipe = 201, TalentTea = 51, StrongTea = 91;
constexpr std::array<uint16_t, 10> townsfolk = {731, 481, 201, 241, 491, 441, 311, 1081, 521, 211};

const T_HeroInfo* rowOf(uint16_t kind) { return tables().GetHeroInfo(kind); }
// Within the family it counts twice.
int lessonOf(uint16_t teacher, int family) {
    const T_HeroInfo* row = rowOf(teacher);
    return !row ? 0 : row->Mark == family ? 2 * row->Exp : row->Exp;
}
// What leads to the last level that his stars allow.
uint32_t mostExp(uint16_t kind) {
    const T_HeroInfo* row = rowOf(kind);
    return row ? tables().GetHeroUpgradeExp(kind, uint8_t(row->MaxLvl - 1)) : 0;
}

// As many messages as it takes.
void sendHeroes(Account& owner, Account& reader) {
    MSG_RESP_HEROINFOEX m{{}, 0, 0, owner.userId, 0, {}};
    const auto send = [&] {
        reader.send(m, m.heroes, m.count);
        m.count = 0;
    };
    Heroes& heroes = owner.get<Heroes>();
    for (const Hero& hero : heroes.crew) {
        if (size_t(m.count) == std::size(m.heroes)) send();
        const auto bed = heroes.recover.find(hero.id);
        m.heroes[m.count] = hero;
        m.heroes[m.count++].reviveTime =
            uint16_t(bed == heroes.recover.end() ? 0 : secondsUntil(bed->second));
    }
    send();
}

uint16_t nextKind(Account& me) { return townsfolk[me.get<Heroes>().newcomers++ % townsfolk.size()]; }

void recruit(Account& me, const Message& message) {  // 1502, 1538
    const int kind = number<int32_t>(message, 8), count = std::clamp<int>(number<uint8_t>(message, 12), 1, 3);
    Heroes& heroes = me.get<Heroes>();
    const bool asItems = message.id() == 1538;
    constexpr uint8_t refused = 4;
    const auto refuse = [&] {
        asItems ? me.send(MSG_RESP_CREATEHEROEX{{}, 0, refused, 0, {}, 0})
                : me.send(MSG_RESP_CREATEHERO{{}, 0, 0, {}, {}, 0, refused});
    };
    if (kind == ByCredits && !pay(me, Sparks, prices().NeedCash * count)) return refuse();
    if (kind == ByCredits) earn(me, Receipts, ReceiptsEach * count);
    if (kind == ByHonor) {
        const int32_t price = tables().GetHeroDrawHonor(heroes.honorRecruits + 1);
        if (price < 0 || !pay(me, Ribbons, price)) return refuse();
    }
    if (kind == ForFree && (count > 1 || now() < heroes.freeRecruit)) return refuse();
    heroes.honorRecruits += kind == ByHonor;
    if (kind == ForFree) heroes.freeRecruit = now() + FourHours * 1000.0;
    const int32_t nextFree = secondsUntil(heroes.freeRecruit);
    const uint8_t draw = kind == ByHonor ? 3 : kind == ForFree ? 5 : 1;
    if (asItems) {
        MSG_RESP_CREATEHEROEX m{{}, count, 0, draw, {}, nextFree};
        for (int i = 0; i < count; ++i) {
            m.heroes[i].kind = nextKind(me);
            put(me, uint16_t(FirstKeepsake + m.heroes[i].kind));
        }
        return me.send(m);
    }
    MSG_RESP_CREATEHERO m{{}, count, draw, {}, {}, nextFree, 0};
    for (int i = 0; i < count; ++i) m.heroes[i] = takeIn(me, nextKind(me));
    me.send(m);
}

void showOffers(Account& me, const MsgHead&) {  // 6094
    MSG_RESP_HEROLOTTERY_INFO lottery{};
    lottery.seconds = TwoDays / 4;
    lottery.price = SparksForTen;
    lottery.extra = ReceiptsForTen;
    setText(lottery.name, "Big parade");
    setText(lottery.title, "Ten in a row");
    lottery.currency = MSG_RESP_HEROLOTTERY_INFO::Credits;
    me.send(lottery);
    MSG_RESP_HEROAC_INFO limited{};
    limited.seconds = TwoDays;
    setText(limited.name, "Autumn call");
    setText(limited.title, "Three at once");
    limited.heroes = 3;
    limited.product = SeasonProduct;
    limited.price = 2;
    limited.cardsNeeded = CardsEach;
    limited.picture = 1;
    for (uint16_t kind : townsfolk)
        limited.rewards[limited.rewardCount++] = {1, kind, 0, RewardHero, uint8_t(rowOf(kind)->Quality == 2)};
    me.send(limited);
}

void draw(Account& me, const Message& message) {  // 6096
    const auto way = number<uint8_t>(message, 8);
    const bool asItems = way % 2, ten = way >= 2;
    const auto fill = [&](auto m, uint16_t id, int count, bool paid) {
        constexpr uint8_t tooPoor = 2;
        m.head = {sizeof m, id};
        m.seconds = ten ? TwoDays / 4 : TwoDays;
        m.result = paid ? 0 : tooPoor;
        for (int i = 0; paid && i < count; ++i) {
            const uint16_t kind = nextKind(me);
            if (!asItems) {
                m.heroes[m.count++] = takeIn(me, kind);
                continue;
            }
            const auto keepsake = uint16_t(FirstKeepsake + kind);
            put(me, keepsake);
            m.rewards[i] = {1, keepsake, 0, AC_Reward_Info::Item, 0};
        }
        me.send(m);
    };
    if (!ten) return fill(MSG_RESP_HEROAC_GET{}, 6097, 3, take(me, CallingCard, CardsEach));
    const bool paid = pay(me, Sparks, SparksForTen);
    if (paid) earn(me, Receipts, ReceiptsForTen);
    fill(MSG_RESP_HEROLOTTERY_GET{}, 6110, 10, paid);
}

// 0 for sparks or tea, 1 keeps the last one, 2 is free.
void drawTalent(Account& me, int kind, uint32_t id, bool strong = false) {
    Heroes& heroes = me.get<Heroes>();
    Hero* owner = heroes.find(id);
    if (!owner) return;
    ++heroes.newcomers;
    // Strong tea finds none of the two lowest levels.
    const uint32_t level = strong ? 3 + heroes.newcomers % 3 : 1 + heroes.newcomers % 4;
    const bool keeps = kind == 1;
    if (keeps && !heroes.drawn) return;
    if (!keeps) heroes.drawn = uint16_t(10 + heroes.newcomers * 3 % 8 * 10 + level);
    const uint16_t drawn = heroes.drawn;
    if (keeps && drawn) owner->talent = std::exchange(heroes.drawn, uint16_t(0));
    me.send(
        MSG_RESP_REFRESHHEROTALENT2{{}, uint32_t(kind), id, drawn, 0, 0, secondsUntil(heroes.freeTalent)});
}

void askForTalent(Account& me, const Message& message) {  // 1520
    enum { forSparks = 0, forFree = 2, refused = 3 };
    const auto kind = number<int32_t>(message, 8);
    double& free = me.get<Heroes>().freeTalent;
    if ((kind == forSparks && !pay(me, Sparks, tables().talentPrice())) || (kind == forFree && now() < free))
        return me.send(MSG_RESP_REFRESHHEROTALENT2{{}, refused, number<uint32_t>(message, 12)});
    if (kind == forFree) free = now() + FourHours * 1000.0;
    drawTalent(me, kind, number<uint32_t>(message, 12));
    if (kind == forSparks || kind == forFree) did(me, Deed::Talent);
}

// --- Who has fallen

void wake(Account& me, uint8_t id) {
    me.get<Heroes>().recover.erase(id);
    me.send(MSG_RESP_RELIVEHERO{{}, id});
}

void payDoctor(Account& me, const MSG_REQUEST_VALUE& m) {  // 1518
    const auto id = uint8_t(m.value);
    if (me.get<Heroes>().recover.contains(id) && pay(me, Sparks, tables().GetHeroRevivCash())) wake(me, id);
}

void recover(Account& me) {
    const auto beds = me.get<Heroes>().recover;
    for (auto [id, well] : beds)
        if (now() >= well) wake(me, id);
}

// Books, pages, and what friends have left.
void read(Account& me, const Message& message) {  // 2504
    const int way = number<int32_t>(message, 12);
    const auto id = number<uint32_t>(message, 8);
    const auto tea = number<uint16_t>(message, 18);
    if (tea == TalentTea || tea == StrongTea) {
        if (take(me, tea)) drawTalent(me, 0, id, tea == StrongTea);
        return;
    }
    Hero* reader = me.get<Heroes>().find(id);
    if (!reader || (way != ReadForExp && way != ReadForSkill && way != ReadForPeak)) return;
    const int kinds = std::min<int>(number<uint16_t>(message, 16), 5);
    uint32_t learned = 0;
    for (int i = 0; i < kinds; ++i) {
        const auto item = number<uint16_t>(message, size_t(18 + 4 * i));
        const int count = std::min(number<uint16_t>(message, size_t(20 + 4 * i)), countOf(me, item));
        learned += uint32_t(count * lessonIn(item, rowOf(reader->kind)->Mark));
        take(me, item, count);
    }
    if (way == ReadForExp) {
        reader->exp = std::min(reader->exp + learned, mostExp(reader->kind));
        me.send(MSG_RESP_UPGRADE_HEROEXP{{}, reader->id, reader->exp, reader->peakExp});
    } else if (way == ReadForPeak) {
        reader->peakExp += learned;
        me.send(MSG_RESP_UPGRADE_HEROEXP{{}, reader->id, reader->exp, reader->peakExp});
    } else {
        reader->skillExp += learned;
        me.send(MSG_RESP_UPGRADE_HEROSKILLEXP{{}, reader->id, reader->skillExp});
    }
}

void teach(Account& me, const Message& message) {  // 1506
    Heroes& heroes = me.get<Heroes>();
    Hero* pupil = heroes.find(number<uint32_t>(message, 8));
    if (!pupil) return;
    MSG_RESP_UPGRADEHERO m{};
    m.count = std::min(number<uint32_t>(message, 12), 5u);
    const uint8_t id = pupil->id;
    uint32_t learned = 0;
    for (uint32_t i = 0; i < m.count; ++i) {
        m.materials[i] = number<uint32_t>(message, 16 + 4 * i);
        const Hero* teacher = heroes.find(m.materials[i]);
        if (!teacher || teacher->id == id) continue;
        learned += uint32_t(lessonOf(teacher->kind, rowOf(pupil->kind)->Mark));
    }
    pupil->skillExp += learned;
    m.exp = pupil->exp;
    m.skillExp = pupil->skillExp;
    m.kind = pupil->kind;
    m.hero = id;
    for (uint32_t i = 0; i < m.count; ++i)
        if (m.materials[i] != id) letGo(me, m.materials[i]);
    me.send(m);
    did(me, Deed::Lesson);
}

void raiseTalent(Account& me, const Message& m) {  // 1542
    Hero* owner = me.get<Heroes>().find(number<uint8_t>(m, 8));
    const int level = owner ? owner->talent % 10 : 5;
    if (level >= 5 || !take(me, Recipe, 5 * level)) return;
    me.send(MSG_RESP_HERO_TALENT_LEVEL_UP{{}, 0, owner->id, ++owner->talent});
}

void promote(Account& me, const MSG_REQUEST_VALUE& m) {  // 1508
    Hero* star = me.get<Heroes>().find(uint32_t(m.value));
    const T_HeroInfo* row = star ? tables().GetHeroInfo(star->kind) : nullptr;
    if (!row || !row->NextID || me.get<Purse>()[Ribbons] < row->NeedHonor ||
        !payWithHelp(me, Coins, row->NeedGold, true))
        return;
    pay(me, Ribbons, row->NeedHonor);
    star->kind = uint16_t(row->NextID);
    MSG_RESP_UPGRADEHEROSTAR reply{{}, star->id, star->kind, 0, 0, {}};
    me.send(reply, reply.materials, 0);
}

void stand(Account& me, const Message& m) {  // 1504, 1550: on a porch, or at a carved post
    const auto place = number<int32_t>(m, 8), hero = number<int32_t>(m, 12);
    if (Building* building = me.get<Town>().find(place)) building->stored = hero;
    me.send(answer(uint16_t(m.id() + 1), place, hero));
}

void addPlace(Account& me, const MsgHead&) {  // 1512
    if (pay(me, Sparks, prices().TakeHeroCash)) addPlaces(me, 1);
}

void learnSecondTalent(Account& me, const Message& m) {  // 1557
    Hero* hero = me.get<Heroes>().find(number<uint32_t>(m, 8));
    const auto what = number<int32_t>(m, 12);
    if (!hero) return;
    if (what == 0) hero->talent2 = 21;
    if (what == 1 && hero->talent2) std::swap(hero->talent, hero->talent2);
    me.send(MSG_RESP_ACTIVATE_TALENT2{
        {}, hero->id, hero->talent, hero->talent2, uint8_t(what), uint8_t(hero->talent2 == 0)});
}

void sendTower(Account& owner, Account& reader, uint16_t building) {
    const std::vector<uint8_t>& heroes = owner.get<Heroes>().towers[building];
    MSG_RESP_BUILDINGBINDHERO m{{}, 1, owner.userId, 0, {{building, 0, uint8_t(heroes.size()), {}}}};
    std::copy(heroes.begin(), heroes.end(), m.towers[0].heroes);
    reader.send(m, m.towers, m.count);
}

void moveIntoTower(Account& me, const Message& m) {  // 1335
    std::vector<uint8_t> heroes;
    for (size_t i = 0; i < std::min<size_t>(number<uint8_t>(m, 12), 3); ++i)
        if (const auto id = number<uint8_t>(m, 13 + i); me.get<Heroes>().find(id)) heroes.push_back(id);
    const auto building = number<uint16_t>(m, 8);
    me.get<Heroes>().towers[building] = heroes;
    sendTower(me, me, building);
}

void sendTowers(Account& owner, Account& reader) {
    for (const auto& [building, heroes] : owner.get<Heroes>().towers)
        if (!heroes.empty()) sendTower(owner, reader, building);
}

}  // namespace

void learnFromThings(Account& me, const Message& message) { read(me, message); }

int lessonIn(uint16_t item, int family) {
    constexpr int keepsakes = 4;
    const T_ItemInfo* row = tables().GetItemDBInfo(item);
    if (!row) return 0;
    return row->GroupType == keepsakes ? lessonOf(uint16_t(row->Data), family) : row->Data;
}

const Hero& takeIn(Account& me, uint16_t kind) {
    Heroes& heroes = me.get<Heroes>();
    uint8_t id = 1;
    while (heroes.find(id)) ++id;
    did(me, Deed::NewHero);
    return heroes.crew.emplace_back(Hero{.talent = uint16_t(11 + id % 8 * 10), .kind = kind, .id = id});
}

void addPlaces(Account& me, int count) {
    uint8_t& places = me.get<Heroes>().places;
    places = uint8_t(places + count);
    me.send(MSG_RESP_ADDHEROGRID{{}, places});
}

static std::vector<void (*)(Account&, uint8_t)>& forgetful() {
    static std::vector<void (*)(Account&, uint8_t)> all;
    return all;
}

void whenGone(void (*forget)(Account&, uint8_t)) { forgetful().push_back(forget); }

void letGo(Account& me, uint32_t id) {
    Heroes& heroes = me.get<Heroes>();
    const Hero* hero = heroes.find(id);
    if (!hero) return;
    const uint8_t gone = hero->id;
    heroes.recover.erase(gone);
    std::erase_if(heroes.crew, [=](const Hero& other) { return other.id == gone; });
    for (auto forget : forgetful()) forget(me, gone);
}

Heroes::Heroes(Account& owner) {
    if (owner.userId == Newcomer) {
        crew.push_back({.talent = 11, .kind = 211, .id = 1});
        crew.push_back({.kind = 503, .id = 2});
        return;
    }
    if (owner.userId == Learner) {  // one who wants to rise, and one who can be learned from
        crew.push_back({.exp = 50 * 19 * 20, .talent = 11, .kind = 211, .id = 1});
        crew.push_back({.exp = 50 * 8 * 9, .talent = 21, .kind = 241, .id = 2});
        crew.push_back({.kind = 503, .id = 3});
        crew.push_back({.exp = 50 * 4 * 5, .talent = 31, .kind = 311, .id = 4});
        return;
    }
    // Whoever has lived here for longer has more of them, and better ones. The first five stand on porches.
    const uint32_t level = std::min<uint32_t>(owner.begins.level, 20);
    const size_t met = level < 20 ? 1 + level / 4 : 8;
    for (uint16_t kind : {211, 241, 311, 481, 491, 731, 503, 504}) {
        if (crew.size() == met) break;
        const auto id = uint8_t(crew.size() + 1);
        const bool fights = kind != 503 && kind != 504;
        crew.push_back({.exp = id <= 5 ? 50 * (level - 1) * level : 0,
                        .talent = uint16_t(fights ? 10 * id + 1 : 0),
                        .kind = kind,
                        .id = id});
    }
    if (level < 20) return;
    const auto grown = [this](uint16_t kind, int lvl) {
        crew.push_back({.exp = uint32_t(50 * (lvl - 1) * lvl),
                        .talent = uint16_t(crew.size() % 8 * 10 + 11),
                        .kind = kind,
                        .id = uint8_t(crew.size() + 1)});
    };
    // Two who have come far: one who could wake up, and one before the peaks, who woke up long ago.
    grown(525, 100);
    if (owner.userId == Climber) {
        grown(521, 1);  // it takes another of the family to wake him
        grown(1081, 20);
    } else {
        grown(1088, 200);
    }
    // And with these there are ten families who fight: as many as it takes to go out with a friend.
    grown(201, 20);
    grown(441, 20);
}

Hero* Heroes::find(uint32_t id) {
    auto found = std::find_if(crew.begin(), crew.end(), [=](const Hero& hero) { return hero.id == id; });
    return found == crew.end() ? nullptr : &*found;
}

static std::vector<void (*)(Account&, const Hero&, HeroSpec&)>& specParts() {
    static std::vector<void (*)(Account&, const Hero&, HeroSpec&)> all;
    return all;
}

void inHeroSpec(void (*add)(Account&, const Hero&, HeroSpec&)) { specParts().push_back(add); }

HeroSpec specOf(Account& owner, const Hero& hero) {
    HeroSpec spec{.kind = hero.kind,
                  .id = hero.id,
                  .level = uint32_t(levelOf(hero)),
                  .skillExp = hero.skillExp,
                  .talent = hero.talent,
                  .peakLevel = hero.peakLevel,
                  .peakExp = hero.peakExp};
    for (auto add : specParts()) add(owner, hero, spec);
    return spec;
}

int levelOf(const Hero& hero) { return std::max<int>(tables().GetHeroLevel(hero.kind, hero.exp), 1); }

int bestHero(Account& me) {
    int best = 0;
    for (const Hero& hero : me.get<Heroes>().crew) best = std::max(best, levelOf(hero));
    return best;
}

void takeToBed(Account& me, const Hero& hero, double when) {
    constexpr int house = 0, altar = 2, grown = 39;
    int faster = 0;  // percent
    for (const Building& building : me.get<Town>().buildings)
        if (const T_BuildLvlInfo* level = levelOf(building); level && isA(building, house, altar))
            faster = std::min<int>(level->Resurrection, 100);
    const int level = levelOf(hero);
    const double inBed = level * (level > grown ? 15 : 10) * (100 - faster) / 100.0 * lessBy(me, TeaInBed);
    me.get<Heroes>().recover[hero.id] = (when > 0 ? when : now()) + seconds(inBed);
}

void wakeForBattle(Account& me) {
    MSG_RESP_HERO_AUTORELIVE m{};
    const auto beds = me.get<Heroes>().recover;
    for (auto [id, well] : beds) {
        if (!pay(me, Sparks, tables().GetHeroRevivCash())) break;
        me.get<Heroes>().recover.erase(id);
        m.heroes[m.count++] = id;
    }
    me.send(m);
}

void InstallHeroes() {
    eachStep(recover);
    on(1335, moveIntoTower);
    on(1502, recruit);
    on(1504, stand);
    on(1506, teach);
    on(1508, promote);
    on(1512, addPlace);
    on(1518, payDoctor);
    on(1520, askForTalent);
    on(1538, recruit);
    on(1542, raiseTalent);
    on(1550, stand);
    on(1557, learnSecondTalent);
    on(6094, showOffers);
    on(6096, draw);
    ofTown(sendHeroes);
    ofTown(sendTowers);
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) {
        m.heroGrids = owner.get<Heroes>().places;
        m.honorRecruits = uint32_t(owner.get<Heroes>().honorRecruits);
        m.recruitFreeTime = uint32_t(secondsUntil(owner.get<Heroes>().freeRecruit));
        m.pendingTalent = owner.get<Heroes>().drawn;
        m.talentFreeTime = uint32_t(secondsUntil(owner.get<Heroes>().freeTalent));
    });
}

}  // namespace sample
