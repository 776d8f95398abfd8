#include "Classes/Net/NetCenter/DungeonsMessages.h"

#include <algorithm>

#include "Classes/Net/NetMessage.h"

void RequestEctypeInfo(uint32_t dungeon, bool revives) {
    auto m = request<MSG_REQUEST_ECTYPEINFO>();
    m.dungeon = dungeon;
    m.revives = revives;
    send(m);
}

void RequestAddEctypeNum() { sendOnce(request(1807)); }

void RequestEctypeClean(uint32_t dungeon, const std::vector<int32_t>& heroes) {
    auto m = request<MSG_REQUEST_ECTYPECLEAN>();
    m.dungeon = dungeon;
    m.count = uint8_t(std::min(heroes.size(), std::size(m.heroes)));
    std::copy_n(heroes.begin(), m.count, m.heroes);
    sendAnyway(m, {.answer = 1811});
}

bool RequestEctypeReward(int32_t group) { return sendAnyway(request(1813, group)); }
