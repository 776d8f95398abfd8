// The requests that change something: whatever is bought, taken, founded, joined, raised, given or voted for.
//
// One tap asks for one of them. The same one, byte for byte, isn't sent again while its answer is on the way: the
// second answer would only say that there is nothing left, and the player would take that for the first one's. This
// happens on the road to the server (NetMessage), so no screen has to think of it; a new request only needs its line in
// Changes.cpp. How long an answer is awaited, RequestLock.h says; what it locks by its number alone stays closed
// whatever the second request says.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

struct MsgHead;

struct Change {
    constexpr Change(uint16_t request, uint16_t answer = 0, uint16_t orElse = 0)
        : request(request), answer(answer ? answer : uint16_t(request + 1)), orElse(orElse) {}
    uint16_t request, answer, orElse;
};

std::vector<Change> allChanges();
// Nothing for a request that only asks, or may be meant twice.
std::optional<Change> changeBy(uint16_t request);

// False for one that waits for its answer already.
bool isNewChange(const MsgHead& request);
