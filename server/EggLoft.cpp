// Eggs: drawing a few each day, hatching them in nests, and opening them.
#include "server/EggLoft.h"

#include <array>

#include "Classes/Data/StaticDB.h"
#include "server/Deeds.h"
#include "server/Feature.h"
#include "server/Pets.h"
#include "server/Town.h"

namespace sample {

const PetHatching& eggRules() { return tables().hatching(); }

void tellNests(Account& me) {
    const EggLoft& loft = me.get<EggLoft>();
    MSG_RESP_PET_EGG_HATCH_INFO m{.helpAsked = loft.helpAsked};
    std::copy(loft.nests.begin(), loft.nests.end(), m.slots);
    m.hatching = loft.nests.empty() ? int16_t(-1) : loft.ready;
    m.seconds = loft.isHatching() ? uint32_t(secondsUntil(loft.hatches)) : 0;
    me.send(m);
}

namespace {

constexpr size_t Nests = 3;
enum Result : uint8_t { Done = 0, Refused = 1 };  // `result` in the answers below

// --- Messages to the game

// Sends the number of draws and of all eggs that aren't in a nest.
void tellEggs(Account& me) {
    EggLoft& loft = me.get<EggLoft>();
    MSG_RESP_PET_GASHAPON_AND_EGG_INFO m{
        .userId = me.userId, .draws = loft.draws, .tasks = loft.tasks, .credits = uint32_t(loft.spentSparks)};
    m.resetTime = uint32_t(secondsUntil(loft.tomorrow));
    for (int type = 1; type <= EggTypes; ++type)
        m.eggs[m.eggCount++] = {.type = uint16_t(type), .count = loft.eggsOf(type)};
    me.send(m);
}

void tellEgg(Account& me, int type) {
    me.send(
        MSG_RESP_UPDATE_PETEGGINFO{.egg = {.type = uint16_t(type), .count = me.get<EggLoft>().eggsOf(type)}});
}

// --- Nests

// Returns the seconds until an egg hatches.
int64_t hatchTime(Account& me, int type) {
    return int64_t(float(ofType(eggRules().IncTimes, type)) * habitFactor(me, PetsHatchTime));
}

// Begins to hatch the first egg that isn't ready, if there is one.
void startHatching(Account& me, double from = now()) {
    EggLoft& loft = me.get<EggLoft>();
    if (!loft.isHatching()) return;
    loft.helpAsked = loft.helps = 0;
    loft.hatches = from + seconds(hatchTime(me, loft.nests[loft.ready]));
}

void hatch(Account& me) {
    EggLoft& loft = me.get<EggLoft>();
    const uint8_t before = loft.ready;
    // Eggs hatch one after the other, also while the player is away.
    while (loft.isHatching() && now() >= loft.hatches) {
        ++loft.ready;
        startHatching(me, loft.hatches);
    }
    if (loft.ready != before) tellNests(me);
}

void placeEgg(Account& me, const MSG_REQUEST_VALUE& request) {  // message 3414
    EggLoft& loft = me.get<EggLoft>();
    const int type = request.value;
    if (!isPetEgg(type) || !loft.eggsOf(type) || loft.nests.size() >= Nests) return;
    --loft.eggsOf(type);
    const bool waits = loft.isHatching();  // if true, another egg hatches first
    loft.nests.push_back(uint8_t(type));
    if (!waits) startHatching(me);
    tellEgg(me, type);
    tellNests(me);
}

// --- Opening eggs

// Whether an egg can be opened. If it isn't ready, or is in no nest, the player pays sparks for it. `slot`:
// its nest; below 0: it is in none.
bool payToOpen(Account& me, int type, int slot, bool withSparks) {
    EggLoft& loft = me.get<EggLoft>();
    const bool inNest = slot >= 0;
    if (!isPetEgg(type) || (!inNest && !loft.eggsOf(type))) return false;
    if (inNest && slot < loft.ready) return true;
    const bool hatchesNow = inNest && slot == loft.ready;
    const int left = hatchesNow ? secondsUntil(loft.hatches) : int(hatchTime(me, type));
    return withSparks && pay(me, Sparks, Player_Pet::GetHatchGemNum(left));
}

void emptyNest(Account& me, int slot) {
    EggLoft& loft = me.get<EggLoft>();
    loft.nests.erase(loft.nests.begin() + slot);
    if (slot < loft.ready)
        --loft.ready;
    else if (slot == loft.ready)
        startHatching(me);
}

// Draws the pets that an egg of this type contains.
std::vector<uint16_t> petsIn(EggLoft& loft, int type) {
    constexpr uint16_t S = TeapotSnail, O = SockOwl;
    constexpr std::array<uint16_t, 4> choices[EggTypes] = {{S, S, O, S}, {S, O, S, O}, {O, O, S, O}};
    const auto& kinds = choices[type - 1];
    std::vector<uint16_t> pets(size_t(ofType(eggRules().IncPets, type)));
    for (uint16_t& pet : pets) pet = kinds[loft.chance(uint32_t(kinds.size()))];
    const bool areAllOwls = std::ranges::count(pets, SockOwl) == std::ssize(pets);
    if (pets.size() > 1 && areAllOwls) pets[0] = TeapotSnail;  // several pets from one egg differ a little
    return pets;
}

void openEgg(Account& me, const MSG_REQUEST_PETOPENEGG& request) {
    EggLoft& loft = me.get<EggLoft>();
    const int slot = request.slot;
    const bool inNest = slot >= 0;
    int type = request.type;
    if (inNest) type = size_t(slot) < loft.nests.size() ? loft.nests[size_t(slot)] : 0;
    MSG_RESP_PET_OPEN_EGG m{.result = Refused};
    if (!payToOpen(me, type, slot, request.paid)) return me.send(m, m.pets, 0);
    if (inNest) {
        emptyNest(me, slot);
    } else {
        --loft.eggsOf(type);
        tellEgg(me, type);
    }
    m.type = uint16_t(type);
    m.result = Done;
    const std::vector<uint16_t> pets = petsIn(loft, type);
    for (uint16_t pet : pets) m.pets[m.count++] = {.id = pet, .count = 1};
    me.send(m, m.pets, m.count);
    for (uint16_t pet : pets) addPet(me, pet);
    if (inNest) tellNests(me);
}

// --- Draws

void allowDraws(Account& me) {
    EggLoft& loft = me.get<EggLoft>();
    if (now() < loft.tomorrow) return;
    const bool isFirstLogin = loft.tomorrow == 0;  // at the first login, the game is sent the eggs anyway
    loft.tomorrow = midnight();                    // the game renews the draws then, too
    loft.draws = eggRules().drawsADay();
    loft.tasks = 0;
    loft.spentSparks = 0;
    loft.warmed.clear();  // simulated players have new eggs
    if (!isFirstLogin) tellEggs(me);
}

bool hasRoomFor(EggLoft& loft, int type) { return loft.eggsOf(type) < ofType(eggRules().EggNum, type); }

// Whether the player could keep another egg, whatever its type.
bool hasRoomForEggs(EggLoft& loft) {
    for (int type = 1; type <= EggTypes; ++type)
        if (!hasRoomFor(loft, type)) return false;
    return true;
}

void drawEgg(Account& me) {  // message 3402
    EggLoft& loft = me.get<EggLoft>();
    MSG_RESP_PET_GASHAPON m{.result = Refused};
    if (!loft.draws || !hasRoomForEggs(loft)) return me.send(m);
    --loft.draws;
    constexpr int typesOfTen[] = {1, 1, 1, 1, 1, 1, 2, 2, 2, 3};
    const int type = typesOfTen[loft.chance(uint32_t(std::size(typesOfTen)))];
    ++loft.eggsOf(type);
    tellEggs(me);
    m.result = Done;
    m.count = 1;
    m.eggs[0].type = uint16_t(type);
    me.send(m);
    did(me, Deed::Egg);
}

}  // namespace

void countTaskForDraws(Account& me) {
    EggLoft& loft = me.get<EggLoft>();
    if (loft.tasks >= eggRules().tasksADay()) return;
    ++loft.tasks;
    ++loft.draws;
    tellEggs(me);
}

void countSparksForDraws(Account& me, int64_t spent) {
    EggLoft& loft = me.get<EggLoft>();
    const int32_t before = loft.spentSparks;
    loft.spentSparks = int32_t(std::min<int64_t>(before + spent, INT32_MAX));
    const auto reached = std::ranges::count_if(
        eggRules().Gem, [&](int32_t amount) { return before < amount && amount <= loft.spentSparks; });
    if (!reached) return;
    loft.draws += uint16_t(reached);
    tellEggs(me);
}

void layEgg(Account& me, int type) {
    EggLoft& loft = me.get<EggLoft>();
    if (!isPetEgg(type) || !hasRoomFor(loft, type)) return;
    ++loft.eggsOf(type);
    tellEgg(me, type);
}

void InstallEggLoft() {
    atLogin([](Account& me) {
        tellEggs(me);
        tellNests(me);
    });
    eachStep(allowDraws);
    eachStep(hatch);
    on(3400, tellEggs);
    onlyWhile(hasBuilt<Houses::EggLoft>, {3402});
    on(3402, drawEgg);
    on(openEgg);
    on(3413, tellNests);
    on(3414, placeEgg);
}

}  // namespace sample
