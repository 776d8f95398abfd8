// The player's resources by id: how much he has, how much he can have, and what rewards contain.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/Data/RewardKinds.h"

class BaseFrame;
struct MSG_RESP_HALLOWRESRECYCLE;

struct PlayerResource {
    bool known = false;
    int64_t value = 0;
    int64_t cap = -1;  // -1: no limit

    int64_t room() const { return cap - value; }
    bool isFull() const { return cap >= 0 && value >= cap; }
};
PlayerResource GetPlayerRes(int kind);

// The most that a player can have of a resource. For coins and dew his stores decide.
constexpr int MostRibbons = 50'000'000, MostThanks = 5'000'000, MostReceipts = 10'000'000;

// An amount of 0 counts as 1. An unknown kind is always enough, and always full.
bool IsPlayerResEnough(int kind, int64_t amount);
bool IsPlayerResFull(int kind, int64_t amount);
// How much more the player can have; -1 for kinds without a limit.
int64_t GetPlayerResFullNum(int kind);

// The next three functions take the types of costs and rewards (RewardKinds.h).
inline int kindOfResource(int type) { return listedKind(ResourceKinds, type); }  // 0 for other things
bool IsPlayerTypeResEnough(const TypeResInfo* cost);
bool IsPlayerRewardTypeResFull(int type, int64_t amount);
std::string GetResIco(int kind);
// Opens a pop-up that explains a reward. It closes with `frame`, which may be null.
void ShowRewardPopInfo(const Goods& reward, BaseFrame* frame);

// Relics can be returned: `recycled` is how many thanks the player would get for all of them.
class Player_Res {
public:
    static Player_Res* Instance();

    void Server_RespHallowResRecycle(const MSG_RESP_HALLOWRESRECYCLE& message);
    void Clear() { recycled = 0; }

    uint32_t recycled = 0, recycled2 = 0;
};
