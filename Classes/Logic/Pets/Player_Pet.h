// The player's pet eggs: how many of each kind there are, and how many more there is room for.
#pragma once

#include <cstdint>

#include "Classes/Net/Message.h"

void InstallPets();

// What the server says about draws and eggs; also handed on to screens as it is.
struct MSG_RESP_PET_GASHAPON_AND_EGG_INFO {  // 3401
    MsgHead head;
    uint32_t spare4;
    int64_t userId;  // 0: not loaded yet
    uint16_t draws;
    uint16_t tasks;
    uint32_t credits;
    uint32_t resetTime;
    int16_t eggCount;
    struct Egg {
        uint16_t type, count;
    } eggs[5];
    uint8_t spare[6];
};
static_assert(sizeof(MSG_RESP_PET_GASHAPON_AND_EGG_INFO) == 56);

class Player_Pet {
public:
    static Player_Pet* Instance();

    void Clear();
    int GetPetEggNum(int type) const;  // types are 1, 2 and 3
    int GetPetEggRemainNum(int type) const;
    int GetPetEggMinRemainNum() const;
    void Server_RespPetGashaponInfo(const Message& message);
    void Server_RespUpdatePetEggInfo(const Message& message);

private:
    Player_Pet() { Clear(); }

    MSG_RESP_PET_GASHAPON_AND_EGG_INFO m_eggs;
};
