// The Egg Loft: a few eggs a day, three nests in which one hatches after the other, and pets that grow, learn
// and follow heroes.
#include "server/Pets.h"

#include <algorithm>
#include <cmath>

#include "Classes/Data/StaticDB.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Net/NetCenter/PetsMessages.h"
#include "server/Deeds.h"
#include "server/Feature.h"
#include "server/Friends.h"
#include "server/Guild.h"
#include "server/Heroes.h"

namespace sample {

namespace {

using Pet = MSG_RESP_PETINFO_TEMP;
constexpr int Types = 3;
constexpr size_t Nests = 3;
constexpr double Day = 86'400;

struct EggLoft {
    explicit EggLoft(Account& owner) {
        if (owner.userId == Newcomer || owner.userId == Learner) return;
        pets.push_back({.id = 40001, .level = 1});
        eggs[0] = 2, eggs[1] = 1;
    }
    std::vector<Pet> pets;
    uint16_t eggs[Types] = {};
    uint16_t draws = 5;
    double tomorrow = 0;
    // Those that are ready stand first.
    std::vector<uint8_t> nests;
    uint8_t ready = 0;
    double hatches = 0;  // the next one
    uint8_t helpAsked = 0, helps = 0;
    std::vector<int64_t> warmed;  // whose eggs he has warmed
    uint32_t drawn = 0;           // of everything that comes by chance
    auto fields() {
        return std::tie(pets, eggs, draws, tomorrow, nests, ready, hatches, helpAsked, helps, warmed, drawn);
    }

    Pet* find(uint16_t id) {
        auto found = std::ranges::find(pets, id, &Pet::id);
        return found == pets.end() ? nullptr : &*found;
    }
    uint32_t draw() { return drawn++ * 2654435761u >> 8; }
};

const PetHatching& rules() {
    tables().GetPetInfo(0);  // loads the table
    return tables().hatching();
}
bool isEgg(int type) { return type >= 1 && type <= Types; }
int markOf(uint16_t pet) {
    const T_PetInfo* row = tables().GetPetInfo(pet);
    return row ? row->Mark : 0;
}

// --- What the game hears

void tellEggs(Account& me) {
    const EggLoft& loft = me.get<EggLoft>();
    MSG_RESP_PET_GASHAPON_AND_EGG_INFO m{{}, 0, me.userId, loft.draws};
    m.resetTime = uint32_t(secondsUntil(loft.tomorrow));
    for (uint16_t type = 1; type <= Types; ++type) m.eggs[m.eggCount++] = {type, loft.eggs[type - 1]};
    me.send(m);
}

void tellEgg(Account& me, int type) {
    me.send(MSG_RESP_UPDATE_PETEGGINFO{{}, {uint16_t(type), me.get<EggLoft>().eggs[type - 1]}});
}

void tellNests(Account& me) {
    const EggLoft& loft = me.get<EggLoft>();
    MSG_RESP_PET_EGG_HATCH_INFO m{{}, 0, loft.helpAsked, {}};
    std::copy(loft.nests.begin(), loft.nests.end(), m.slots);
    m.hatching = loft.nests.empty() ? int16_t(-1) : loft.ready;
    m.seconds = loft.ready < loft.nests.size() ? uint32_t(secondsUntil(loft.hatches)) : 0;
    me.send(m);
}

void tellPet(Account& me, const Pet& pet) { me.send(MSG_RESP_UPDATE_PETINFO{{}, pet}); }

void tellPets(Account& owner, Account& reader) {
    MSG_RESP_PETINFO m{{}, 0, 0, owner.userId, {}};
    for (const Pet& pet : owner.get<EggLoft>().pets)
        if (size_t(m.count) < std::size(m.pets)) m.pets[m.count++] = pet;
    reader.send(m);
}

// --- Nests

int strengthOf(const EggLoft& loft, PetHabit habit) {
    const T_PetAddInfo* together = tables().GetPetAddInfo(habit);
    int lowest = UINT8_MAX;
    for (int32_t mark : together ? together->Marks : std::vector<int32_t>()) {
        const auto pet = std::ranges::find(loft.pets, mark, [](const Pet& own) { return markOf(own.id); });
        lowest = std::min<int>(lowest, pet == loft.pets.end() ? 0 : pet->level);
    }
    const T_PetAddLvl* row = together ? tables().GetPetAddLvl(habit, uint8_t(lowest)) : nullptr;
    return !row ? 0 : row->Number3 ? row->Number3 : row->Number2;
}

int64_t hatchTime(const EggLoft& loft, int type) {
    return rules().IncTimes[size_t(type - 1)] * int64_t(100 - strengthOf(loft, WarmLoft)) / 100;
}

void breed(EggLoft& loft, double from = now()) {
    if (loft.ready >= loft.nests.size()) return;
    loft.helpAsked = loft.helps = 0;
    loft.hatches = from + seconds(hatchTime(loft, loft.nests[loft.ready]));
}

void hatch(Account& me) {
    EggLoft& loft = me.get<EggLoft>();
    if (now() >= loft.tomorrow) {
        const bool first = loft.tomorrow == 0;
        loft.tomorrow = now() + Day * 1000;
        loft.draws = rules().Times[0];
        if (!first) tellEggs(me);
    }
    const uint8_t before = loft.ready;
    // One follows the other, also while nobody looks.
    while (loft.ready < loft.nests.size() && now() >= loft.hatches) {
        ++loft.ready;
        breed(loft, loft.hatches);
    }
    if (loft.ready != before) tellNests(me);
}

void layIn(Account& me, const MSG_REQUEST_VALUE& m) {
    EggLoft& loft = me.get<EggLoft>();
    if (!isEgg(m.value) || !loft.eggs[m.value - 1] || loft.nests.size() >= Nests) return;
    --loft.eggs[m.value - 1];
    loft.nests.push_back(uint8_t(m.value));
    if (loft.ready + 1u == loft.nests.size()) breed(loft);
    tellEgg(me, m.value);
    tellNests(me);
}

void openEgg(Account& me, const MSG_REQUEST_PETOPENEGG& request) {
    const int16_t slot = request.slot;
    int type = request.type;
    EggLoft& loft = me.get<EggLoft>();
    const bool inNest = slot >= 0;
    MSG_RESP_PET_OPEN_EGG m{{}, 0, 1, 0, {}};
    if (inNest) type = size_t(slot) < loft.nests.size() ? loft.nests[size_t(slot)] : 0;
    if (!isEgg(type) || (!inNest && !loft.eggs[type - 1])) return me.send(m, m.pets, 0);
    if (!inNest || slot >= loft.ready) {
        const double left =
            inNest && slot == loft.ready ? secondsUntil(loft.hatches) : double(hatchTime(loft, type));
        if (!request.paid || !pay(me, Sparks, int64_t(std::ceil(left / std::max(rules().GemEgg, 1)))))
            return me.send(m, m.pets, 0);
    }
    if (inNest) {
        loft.nests.erase(loft.nests.begin() + slot);
        if (slot < loft.ready)
            --loft.ready;
        else if (slot == loft.ready)
            breed(loft);
    } else {
        --loft.eggs[type - 1];
        tellEgg(me, type);
    }
    constexpr uint16_t litters[Types][4] = {
        {40001, 40001, 40011, 40001}, {40001, 40011, 40001, 40011}, {40011, 40011, 40001, 40011}};
    m.type = uint16_t(type);
    m.result = 0;
    for (int i = 0; i < rules().IncPets[size_t(type - 1)]; ++i)
        m.pets[m.count++] = {litters[type - 1][loft.draw() % 4], 1};
    me.send(m, m.pets, m.count);
    for (uint8_t i = 0; i < m.count; ++i) welcome(me, m.pets[i].id);
    if (inNest) tellNests(me);
}

void drawEgg(Account& me) {  // 3402
    EggLoft& loft = me.get<EggLoft>();
    MSG_RESP_PET_GASHAPON m{{}, 1, 0, {}};
    bool room = loft.draws > 0;
    for (size_t type = 0; type < Types; ++type) room &= loft.eggs[type] < rules().EggNum[type];
    if (!room) return me.send(m);
    --loft.draws;
    const uint32_t chance = loft.draw() % 10;
    const int type = chance < 6 ? 1 : chance < 9 ? 2 : 3;
    ++loft.eggs[type - 1];
    tellEggs(me);
    m.result = 0;
    m.count = 1;
    m.eggs[0].type = uint16_t(type);
    me.send(m);
    did(me, Deed::Egg);
}

// --- Growing

void grow(Account& me, const MSG_REQUEST_PETUPGRADE& request) {
    Pet* pet = me.get<EggLoft>().find(request.pet);
    MSG_RESP_PET_UPGRADE m{{}, 1, {}, {}};
    const T_PetLvlItem* row = pet ? tables().GetPetLvlItem(uint8_t(pet->level)) : nullptr;
    if (!row || pet->cards < row->cards || !payWithHelp(me, Dew, row->Mana, request.paid)) return me.send(m);
    pet->cards = uint16_t(pet->cards - row->cards);
    const T_HeroInfo* kind = tables().GetHeroInfo(pet->id);
    if (kind && kind->NextID && pet->level >= kind->MaxLvl) pet->id = uint16_t(kind->NextID);
    ++pet->level;
    m.result = 0;
    m.pet = *pet;
    me.send(m);
}

// Never more than its level allows.
void learn(Pet& pet, int64_t exp) {
    pet.skillExp = uint32_t(std::min<int64_t>(pet.skillExp + exp, tables().GetPetMaxSkillExp(pet.id)));
}

void learnFromHeroes(Account& me, const MSG_REQUEST_PETSKILLUPGRADE& request) {
    Pet* pet = me.get<EggLoft>().find(uint16_t(request.pet));
    Heroes& heroes = me.get<Heroes>();
    MSG_RESP_PET_SKILL_UPGRADE m{{}, 0, {}, 1, {}, {}};
    for (uint32_t id : Message::entries(request.heroes, pet ? request.count : 0)) {
        const Hero* hero = heroes.find(id);
        const T_HeroInfo* kind = hero ? tables().GetHeroInfo(hero->kind) : nullptr;
        if (!kind) continue;
        learn(*pet, kind->Exp);
        m.heroes[m.count++] = id;
        letGo(me, id);
    }
    m.result = !m.count;
    if (m.count) m.pet = *pet;
    me.send(m);
}

void follow(Account& me, const MSG_REQUEST_PETPOSSESSIONHERO& request) {
    EggLoft& loft = me.get<EggLoft>();
    Pet* pet = loft.find(uint16_t(request.pet));
    const uint8_t hero = request.hero;
    MSG_RESP_PET_POSSESSION_HERO m{{}, 1, 0, 0, {}};
    if (pet && (!hero || me.get<Heroes>().find(hero))) {
        m.result = 0;
        for (Pet& other : loft.pets)
            if (hero && other.hero == hero && &other != pet) other.hero = 0, m.pets[m.count++] = other;
        pet->hero = hero;
        m.pets[m.count++] = *pet;
    }
    me.send(m, m.pets, m.count);
}

// --- Friends keep eggs warm

constexpr int64_t Warmth = 600;  // seconds that each saves

struct Warmers {  // players who have warmed the egg for which he has asked
    std::vector<int64_t> players;
    auto fields() { return std::tie(players); }
};

std::vector<ConsortiaPetEggHelpInfo> coldEggs(Account& me) {
    std::vector<ConsortiaPetEggHelpInfo> eggs;
    const EggLoft& loft = me.get<EggLoft>();
    const Club* club = clubOf(me);
    if (!club) return eggs;
    for (const ClubMember& member : club->members) {
        Account* friendly = member.userId == me.userId ? nullptr : me.world.find(member.userId);
        if (!friendly) continue;
        ConsortiaPetEggHelpInfo egg{
            member.userId, 0, uint8_t(1 + member.userId % Types), uint8_t(member.userId % 3), 0, {}, 0};
        if (!isNeighbour(member.userId)) {
            const EggLoft& theirs = friendly->get<EggLoft>();
            if (!theirs.helpAsked || theirs.ready >= theirs.nests.size()) continue;
            egg.slot = theirs.ready;
            egg.type = theirs.nests[theirs.ready];
            egg.helps = theirs.helps;
            egg.helped = isIn(friendly->get<Warmers>().players, me.userId);
        } else if (member.userId % 2) {
            continue;
        } else if (std::ranges::count(loft.warmed, member.userId)) {
            egg.helped = 1, ++egg.helps;
        }
        setText(egg.name, friendly->get<Profile>().name);
        eggs.push_back(egg);
    }
    return eggs;
}

void tellColdEggs(Account& me) {
    const EggLoft& loft = me.get<EggLoft>();
    std::vector<ConsortiaPetEggHelpInfo> eggs = coldEggs(me);
    if (loft.helpAsked && loft.ready < loft.nests.size())
        eggs.push_back({me.userId, loft.ready, loft.nests[loft.ready], loft.helps, 0, {}, 0});
    MSG_RESP_PET_EGG_SPEEDHELPINFO m{{}, 0, 0, 0, {}};
    for (const ConsortiaPetEggHelpInfo& egg : eggs) {
        if (m.count == std::size(m.eggs)) me.send(m), m.count = 0;
        m.eggs[m.count++] = egg;
    }
    m.last = 1;
    me.send(m);
}

constexpr int64_t Anybody = 0;

// Whoever comes home hears of a friend who waits for help; those who are there when somebody asks hear of him.
void callForHelp(Account& me, int64_t whose) {
    for (const ConsortiaPetEggHelpInfo& egg : coldEggs(me)) {
        if (whose != Anybody && whose != egg.userId) continue;
        if (egg.helped || egg.helps >= rules().Helps[size_t(egg.type - 1)]) continue;
        MSG_RESP_PET_EGG_PUBLISH_SPEEDHELP m{};
        m.userId = me.userId;
        m.asking = egg.userId;
        m.slot = egg.slot;
        m.type = egg.type;
        std::memcpy(m.name, egg.name, sizeof m.name);
        return me.send(m);
    }
}

// All of the club see how warm it is by now.
void beWarmed(Account& me) {
    EggLoft& loft = me.get<EggLoft>();
    ++loft.helps;
    loft.hatches -= Warmth * 1000;
    me.send(MSG_RESP_PET_EGG_HELPSPEED{{}, loft.helps, {}});
    tellNests(me);
    for (Account* player : me.world.players())
        if (player != &me && clubOf(*player) == clubOf(me)) tellColdEggs(*player);
}

void askForHelp(Account& me) {  // 3418
    EggLoft& loft = me.get<EggLoft>();
    MSG_RESP_PET_EGG_PUBLISH_SPEEDHELP m{};
    m.userId = m.asking = me.userId;
    m.result = loft.ready >= loft.nests.size() || !clubOf(me) ? 1 : loft.helpAsked ? 2 : 0;
    me.send(m);
    if (m.result) return;
    loft.helpAsked = 1;
    me.get<Warmers>().players.clear();
    bool hasNeighbours = false;
    for (const ClubMember& member : clubOf(me)->members) {
        hasNeighbours |= isNeighbour(member.userId);
        if (Account* other = me.world.find(member.userId); other != &me) callForHelp(*other, me.userId);
    }
    // The first neighbour is there at once.
    hasNeighbours ? beWarmed(me) : tellNests(me);
}

void warmOthers(Account& me, const MSG_REQUEST_PETEGGSPEEDHELP& request) {
    const int64_t whose = request.member;
    EggLoft& loft = me.get<EggLoft>();
    MSG_RESP_PET_EGG_SELFHELPSPEED m{};
    for (const ConsortiaPetEggHelpInfo& egg : coldEggs(me)) {
        const int most = rules().Helps[size_t(egg.type - 1)];
        if (egg.helped || egg.helps >= most || (whose != EverybodysEggs && whose != egg.userId)) continue;
        if (m.count == std::size(m.eggs)) break;
        if (!isNeighbour(egg.userId)) {
            Account& owner = *me.world.find(egg.userId);
            owner.get<Warmers>().players.push_back(me.userId);
            beWarmed(owner);
        } else {
            loft.warmed.push_back(egg.userId);
        }
        auto& warmed = m.eggs[m.count++];
        warmed.userId = egg.userId;
        warmed.helps = uint8_t(egg.helps + 1);
        warmed.done = warmed.helps >= most;
    }
    me.send(m);
}

}  // namespace

int habitOf(Account& me, PetHabit habit) { return strengthOf(me.get<EggLoft>(), habit); }

float lessBy(Account& me, PetHabit habit) { return float(100 - std::min(habitOf(me, habit), 100)) / 100; }

void layEgg(Account& me, int type) {
    EggLoft& loft = me.get<EggLoft>();
    if (!isEgg(type) || loft.eggs[type - 1] >= rules().EggNum[size_t(type - 1)]) return;
    ++loft.eggs[type - 1];
    tellEgg(me, type);
}

void welcome(Account& me, uint16_t id) {
    EggLoft& loft = me.get<EggLoft>();
    auto known =
        std::ranges::find_if(loft.pets, [=](const Pet& pet) { return markOf(pet.id) == markOf(id); });
    if (known == loft.pets.end())
        known = loft.pets.insert(known, {.id = id, .level = 1});
    else
        ++known->cards;
    tellPet(me, *known);
}

void useForPets(Account& me, const MSG_REQUEST_USEITEM& m) {
    Pet* pet = me.get<EggLoft>().find(uint16_t(m.target));
    bool learned = false;
    for (auto [item, count] : Message::entries(m.items, m.count)) {
        const T_ItemInfo* row = tables().GetItemDBInfo(item);
        if (!row || !count || (m.way == TeachPet && !pet) || !take(me, item, count)) continue;
        if (m.way != TeachPet) {
            for (int k = 0; k < count; ++k) layEgg(me, row->Quality);
            continue;
        }
        learn(*pet, int64_t(lessonIn(item)) * count);
        learned = true;
    }
    if (learned) me.send(MSG_RESP_UPGRADE_PETSKILLEXP{{}, pet->id, 0, pet->skillExp});
}

void InstallPets() {
    inHeroSpec([](Account& owner, const Hero& hero, HeroSpec& spec) {
        for (const Pet& pet : owner.get<EggLoft>().pets)
            if (pet.hero && pet.hero == hero.id)
                spec.pet = {.kind = pet.id, .id = pet.id, .level = pet.level, .skillExp = pet.skillExp};
    });
    ofTown(tellPets);
    atLogin([](Account& me) {
        tellEggs(me);
        tellNests(me);
        callForHelp(me, Anybody);
    });
    eachStep(hatch);
    on(3400, tellEggs);
    on(3402, drawEgg);
    on(openEgg);
    on(grow);
    on(learnFromHeroes);
    on(3413, tellNests);
    on(3414, layIn);
    on(follow);
    on(3418, askForHelp);
    on(warmOthers);
    on(3424, tellColdEggs);
}

}  // namespace sample
