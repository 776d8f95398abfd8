// The snail, and whom it follows.
#include "Classes/Net/HeroRecords.h"
#include "server/Feature.h"
#include "server/Records.h"

namespace sample {

namespace {

struct Pets {
    uint8_t owner = 0;  // a hero
};

struct MSG_RESP_PETINFO {  // 3405
    MsgHead head;
    int16_t count, spare6;
    int64_t userId;
    MSG_RESP_PETINFO_TEMP pets[1];
};
struct MSG_RESP_PETFOLLOWS {  // 3417
    MsgHead head;
    uint8_t result, count;
    uint16_t spare;
    MSG_RESP_PETINFO_TEMP pet;
};

MSG_RESP_PETINFO_TEMP snail(Account& me) {
    MSG_RESP_PETINFO_TEMP pet{};
    pet.id = 40001;
    pet.level = 1;
    pet.hero = me.get<Pets>().owner;
    return pet;
}

}  // namespace

void InstallPets() {
    atLogin([](Account& me) {
        me.send(MSG_RESP_PETINFO{{sizeof(MSG_RESP_PETINFO), 3405}, 1, 0, me.userId, {snail(me)}});
    });
    on(3416, [](Account& me, const Message& m) {
        me.get<Pets>().owner = number<uint8_t>(m, 12);
        me.send(MSG_RESP_PETFOLLOWS{{sizeof(MSG_RESP_PETFOLLOWS), 3417}, 0, 1, 0, snail(me)});
    });
}

}  // namespace sample
