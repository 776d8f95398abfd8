#include "Classes/Net/NetCenter/PetMessages.h"

#include "Classes/Net/Message.h"

void RequestPetPossessionHero(uint16_t pet, uint8_t hero) {
    struct MSG_REQUEST_PETPOSSESSIONHERO {  // 3416
        MsgHead head;
        uint32_t sequence;
        uint32_t pet;
        uint8_t hero, spare[3];
    };
    auto m = request<MSG_REQUEST_PETPOSSESSIONHERO>(3416);
    m.pet = pet;
    m.hero = hero;
    send(m);
}
