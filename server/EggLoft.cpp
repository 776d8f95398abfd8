// Eggs: drawing a few each day, hatching them in nests, and opening them.
#include "server/EggLoft.h"

#include <cmath>

#include "Classes/Data/StaticDB.h"
#include "server/Deeds.h"
#include "server/Feature.h"
#include "server/Pets.h"
#include "server/Town.h"

namespace sample {

const PetHatching& eggRules() {
    tables().GetPetInfo(0);  // loads the table
    return tables().hatching();
}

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

bool isEgg(int type) { return type >= 1 && type <= EggTypes; }

void tellEggs(Account& me) {
    const EggLoft& loft = me.get<EggLoft>();
    MSG_RESP_PET_GASHAPON_AND_EGG_INFO m{.userId = me.userId, .draws = loft.draws};
    m.resetTime = uint32_t(secondsUntil(loft.tomorrow));
    for (uint16_t type = 1; type <= EggTypes; ++type) m.eggs[m.eggCount++] = {type, loft.eggs[type - 1]};
    me.send(m);
}

void tellEgg(Account& me, int type) {
    me.send(MSG_RESP_UPDATE_PETEGGINFO{{}, {uint16_t(type), me.get<EggLoft>().eggs[type - 1]}});
}

int64_t hatchTime(Account& me, int type) {
    return eggRules().IncTimes[size_t(type - 1)] * int64_t(100 - habitOf(me, PetsHatchTime)) / 100;
}

void startHatching(Account& me, double from = now()) {
    EggLoft& loft = me.get<EggLoft>();
    if (!loft.isHatching()) return;
    loft.helpAsked = loft.helps = 0;
    loft.hatches = from + seconds(hatchTime(me, loft.nests[loft.ready]));
}

void allowDraws(Account& me) {
    EggLoft& loft = me.get<EggLoft>();
    if (now() < loft.tomorrow) return;
    const bool first = loft.tomorrow == 0;
    loft.tomorrow = midnight();  // the client renews them then, too
    loft.draws = eggRules().drawsADay();
    loft.warmed.clear();  // simulated players have new eggs
    if (!first) tellEggs(me);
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

void placeEgg(Account& me, const MSG_REQUEST_VALUE& m) {
    EggLoft& loft = me.get<EggLoft>();
    if (!isEgg(m.value) || !loft.eggs[m.value - 1] || loft.nests.size() >= Nests) return;
    --loft.eggs[m.value - 1];
    loft.nests.push_back(uint8_t(m.value));
    if (loft.ready + 1u == loft.nests.size()) startHatching(me);
    tellEgg(me, m.value);
    tellNests(me);
}

// Whether an egg can be opened. If it isn't ready, or is in no nest, the player pays sparks for it.
bool payToOpen(Account& me, int type, int slot, bool withSparks) {
    const EggLoft& loft = me.get<EggLoft>();
    const bool inNest = slot >= 0;
    if (!isEgg(type) || (!inNest && !loft.eggs[type - 1])) return false;
    if (inNest && slot < loft.ready) return true;
    const double left =
        inNest && slot == loft.ready ? secondsUntil(loft.hatches) : double(hatchTime(me, type));
    return withSparks && pay(me, Sparks, int64_t(std::ceil(left / std::max(eggRules().GemEgg, 1))));
}

void emptyNest(Account& me, int slot) {
    EggLoft& loft = me.get<EggLoft>();
    loft.nests.erase(loft.nests.begin() + slot);
    if (slot < loft.ready)
        --loft.ready;
    else if (slot == loft.ready)
        startHatching(me);
}

void openEgg(Account& me, const MSG_REQUEST_PETOPENEGG& request) {
    constexpr uint16_t snail = 40001, owl = 40011;
    constexpr uint16_t litters[EggTypes][4] = {
        {snail, snail, owl, snail}, {snail, owl, snail, owl}, {owl, owl, snail, owl}};
    EggLoft& loft = me.get<EggLoft>();
    const int slot = request.slot;
    const bool inNest = slot >= 0;
    const int type = !inNest ? request.type : size_t(slot) < loft.nests.size() ? loft.nests[size_t(slot)] : 0;
    MSG_RESP_PET_OPEN_EGG m{.result = 1};  // refused
    if (!payToOpen(me, type, slot, request.paid)) return me.send(m, m.pets, 0);
    if (inNest) {
        emptyNest(me, slot);
    } else {
        --loft.eggs[type - 1];
        tellEgg(me, type);
    }
    m.type = uint16_t(type);
    m.result = 0;
    for (int i = 0; i < eggRules().IncPets[size_t(type - 1)]; ++i)
        m.pets[m.count++] = {litters[type - 1][loft.draw() % 4], 1};
    const auto hatched = Message::entries(m.pets, m.count);
    if (m.count > 1 && std::ranges::all_of(hatched, [](const auto& pet) { return pet.id == owl; }))
        m.pets[0].id = snail;  // several pets from one egg aren't all owls
    me.send(m, m.pets, m.count);
    for (const auto& pet : Message::entries(m.pets, m.count)) addPet(me, pet.id);
    if (inNest) tellNests(me);
}

void drawEgg(Account& me) {  // message 3402
    EggLoft& loft = me.get<EggLoft>();
    MSG_RESP_PET_GASHAPON m{.result = 1};  // refused
    bool room = loft.draws > 0;
    for (size_t type = 0; type < EggTypes; ++type) room &= loft.eggs[type] < eggRules().EggNum[type];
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

}  // namespace

void layEgg(Account& me, int type) {
    EggLoft& loft = me.get<EggLoft>();
    if (!isEgg(type) || loft.eggs[type - 1] >= eggRules().EggNum[size_t(type - 1)]) return;
    ++loft.eggs[type - 1];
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
