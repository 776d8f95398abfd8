#include "Classes/Net/NetCenter/PetsMessages.h"

#include "Classes/Platform/base/NetHooks.h"

void RequestPetGashaponInfo() { send(request(3400)); }

void RequestPetGashapon() {
    struct MSG_REQUEST_PETGASHAPON {
        Head<MSG_REQUEST_PETGASHAPON, 3402> head;
        uint32_t sequence;
        uint8_t spare[4];
    };
    sendOnce(request<MSG_REQUEST_PETGASHAPON>());
}

bool RequestPetOpenEgg(int slot, int type, bool paid) {
    auto m = request<MSG_REQUEST_PETOPENEGG>();
    m.slot = int16_t(slot);
    m.type = uint16_t(type);
    m.paid = paid;
    return sendOnce(m, {.alone = true});
}

void RequestPetUpGrade(uint16_t pet, bool paid) {
    auto m = request<MSG_REQUEST_PETUPGRADE>();
    m.pet = pet;
    m.paid = paid;
    sendOnce(m, {.answer = numberOf<MSG_RESP_PET_UPGRADE>});
}

void RequestPetSkillUpGrade(uint16_t pet, const std::vector<uint32_t>& heroes) {
    constexpr size_t most = std::extent_v<decltype(MSG_REQUEST_PETSKILLUPGRADE::heroes)>;
    if (heroes.size() > most) return;
    auto m = request<MSG_REQUEST_PETSKILLUPGRADE>();
    m.pet = pet;
    m.count = uint32_t(heroes.size());
    std::copy(heroes.begin(), heroes.end(), m.heroes);
    sendOnce(m);
}

void RequestPetEggHatchInfo() { send(request(3413)); }
void RequestPetEggHatch(int type) { sendOnce(request(3414, type)); }

void RequestPetPossessionHero(uint16_t pet, uint8_t hero) {
    auto m = request<MSG_REQUEST_PETPOSSESSIONHERO>();
    m.pet = pet;
    m.hero = hero;
    sendOnce(m);
}

void RequestPetEggPublishSpeedHelp() {
    struct MSG_REQUEST_PETEGGPUBLISHSPEEDHELP {
        Head<MSG_REQUEST_PETEGGPUBLISHSPEEDHELP, 3418> head;
        uint32_t spare4;
        int64_t userId;
        uint32_t sequence;
        uint8_t spare20[12];
    };
    static_assert(sizeof(MSG_REQUEST_PETEGGPUBLISHSPEEDHELP) == 32);
    auto m = request<MSG_REQUEST_PETEGGPUBLISHSPEEDHELP>();
    m.userId = me();
    sendOnce(m, {.alone = true});
}

void RequestPetEggSpeedHelp(int64_t member, uint8_t slot) {
    auto m = request<MSG_REQUEST_PETEGGSPEEDHELP>();
    m.userId = me();
    m.member = member;
    m.slot = slot;
    send(m);
}

void RequestPetEggSpeedHelpInfo() {
    struct MSG_REQUEST_PETEGGSPEEDHELPINFO {
        Head<MSG_REQUEST_PETEGGSPEEDHELPINFO, 3424> head;
        uint32_t spare4;
        int64_t userId;
        uint32_t sequence, spare20;
    };
    static_assert(sizeof(MSG_REQUEST_PETEGGSPEEDHELPINFO) == 24);
    auto m = request<MSG_REQUEST_PETEGGSPEEDHELPINFO>();
    m.userId = me();
    send(m);
}
