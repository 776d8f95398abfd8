// The player's resources: how much he has, how much he can have, and what rewards contain. `kind` is a
// `Resource::Kind`; `type` is the type of a reward or cost (RewardKinds.h).
#pragma once

#include <cstdint>
#include <string>

#include "Classes/Data/Goods.h"
#include "Classes/Data/RewardKinds.h"

class BaseFrame;
struct MSG_RESP_HALLOWRESRECYCLE;

struct PlayerResource {
    bool known = false;  // false: there is no such resource
    int64_t value = 0;
    int64_t cap = -1;  // -1: no limit

    int64_t room() const { return cap - value; }  // only for resources with a limit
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
std::string GetResIco(int kind);  // path of its picture; empty for unknown kinds

inline int kindOfResource(int type) { return listedKind(ResourceKinds, type); }  // 0 for other things
// Whether the player can pay a cost, which may also be items. False for null. (Classes/Logic/Bag/Items.cpp)
bool IsPlayerTypeResEnough(const TypeResInfo* cost);
// Whether the player has no room for a resource; false for other rewards.
bool IsPlayerRewardTypeResFull(int type, int64_t amount);
// Opens a pop-up that explains a reward. It closes with `frame`, which may be null.
// (Classes/UI/Bag/Reward.cpp)
void ShowRewardPopInfo(const Goods& reward, BaseFrame* frame);

// The player can return all his relics. Then he gets back the thanks, a resource, that he has paid for them.
class Player_Res {
public:
    static Player_Res* Instance();

    void Server_RespHallowResRecycle(const MSG_RESP_HALLOWRESRECYCLE& message);
    void Clear() { recycled = 0; }

    uint32_t recycled = 0;  // how many thanks the player would get back now
};
