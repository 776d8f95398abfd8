#include "Classes/Net/NetCenter/RunesMessages.h"

#include <algorithm>
#include <iterator>

#include "Classes/Net/PairRequest.h"

void RequestInlayHeroPosy(E_InlayOperation operation, int32_t hero, int32_t item, int32_t position) {
    auto m = request<MSG_REQUEST_INLAYHEROPOSY>();
    m.operation = operation;
    m.hero = hero;
    m.item = item;
    m.position = position;
    sendOnce(m);
}

void RequestUpgradePosy(int32_t hero) { sendOnce(request(1533, hero)); }
bool RequestComposeHeroPosy(uint16_t item, int count) { return sendOnce(requestPair(1531, item, count)); }
void RequestMeltingHeroPosy(uint16_t first, uint16_t second) { sendOnce(requestPair(1536, first, second)); }

bool RequestExchangeRunes(const std::vector<int32_t>& formula, int count) {
    auto m = request<MSG_REQUEST_EXCHANGERUNES>();
    m.minusOne = -1;
    for (size_t i = 0; i < std::min(formula.size(), std::size(m.items)); ++i)
        m.items[i] = uint16_t(formula[i]);
    m.count = uint32_t(count);
    return sendOnce(m);
}

bool RequestUpgradeRunes(uint32_t rune, int count) {
    auto m = request<MSG_REQUEST_UPGRADERUNES>();
    m.rune = rune;
    m.count = uint32_t(count);
    return sendOnce(m);
}
