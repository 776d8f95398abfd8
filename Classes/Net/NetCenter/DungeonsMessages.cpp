#include "Classes/Net/NetCenter/DungeonsMessages.h"

#include <algorithm>

#include "Classes/Net/NetMessage.h"

namespace {

struct MSG_REQUEST_ECTYPEINFO {
    Head<MSG_REQUEST_ECTYPEINFO, 1800> head;
    uint32_t sequence;
    uint32_t dungeon;
    uint8_t revives, padding[3];
};
static_assert(sizeof(MSG_REQUEST_ECTYPEINFO) == 16);

struct MSG_REQUEST_ECTYPECLEAN {
    Head<MSG_REQUEST_ECTYPECLEAN, 1812> head;
    uint32_t sequence;
    uint32_t dungeon;
    uint8_t count;
    uint8_t heroes[11];
};
static_assert(sizeof(MSG_REQUEST_ECTYPECLEAN) == 24);

}  // namespace

// It waits when the link is down: the curtain has fallen already.
void RequestEctypeInfo(uint32_t dungeon, bool revives) {
    NetMessage* net = NetMessage::Instance();
    const MSG_REQUEST_ECTYPEINFO m{{}, uint32_t(net->GetSeqId(true)), dungeon, uint8_t(revives), {}};
    net->SendNetMessage(m.head, false, true);
}

void RequestAddEctypeNum() { send(request(1807)); }

void RequestEctypeClean(uint32_t dungeon, const std::vector<int32_t>& heroes) {
    auto m = request<MSG_REQUEST_ECTYPECLEAN>();
    m.dungeon = dungeon;
    m.count = uint8_t(std::min(heroes.size(), std::size(m.heroes)));
    std::copy_n(heroes.begin(), m.count, m.heroes);
    send(m);
}

void RequestEctypeReward(int32_t group) { send(request(1813, group)); }
