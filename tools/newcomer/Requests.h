// What the game would send for somebody who plays against the sample servers alone.
#pragma once

#include "Classes/Data/Goods.h"
#include "Classes/Net/Message.h"

namespace sample {

#pragma pack(push, 1)
struct Build {  // 1300
    Head<Build, 1300, 1325> head;
    uint32_t sequence;
    int32_t baseId, building;
    uint16_t x, y;
    int32_t sparksHelp;
};
struct Attack {
    Head<Attack, 1017> head;
    uint32_t sequence;
    uint64_t unused;
    int64_t user;
    uint8_t rest[16];
};
struct Lost {  // 2000 ours, 2001 theirs
    Head<Lost, 2000, 2001> head;
    uint32_t sequence;
    int32_t where;
    uint32_t kind;
    int32_t id;
    int8_t percent;
};
struct Robbed {
    Head<Robbed, 2008> head;
    uint32_t sequence;
    uint32_t count;
    int32_t building, amount;
};
struct Request {  // for a hero, a soldier or a thing
    Head<Request, 1403, 1502, 1504, 2504> head;
    uint32_t sequence;
    int32_t first, second;
    uint16_t count;
    ItemInfo items[5];
    uint16_t spare;
};
struct SmallReward {
    Head<SmallReward, 1905> head;
    uint32_t sequence;
    uint8_t take, task, spare[2];
};
#pragma pack(pop)

}  // namespace sample
