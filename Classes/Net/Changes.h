// The requests that change something: whatever is bought, taken, founded, joined, raised, given or voted for.
//
// One tap asks for one of them. The same one, byte for byte, isn't sent again while its answer is on the way: the
// second answer would only say that there is nothing left, and the player would take that for the first one's. This
// happens on the road to the server (NetMessage), so no screen has to think of it; a new request only needs its line in
// Changes.cpp. `send` says whether it has gone out, for who counts on it:
//
//     if (send(request(7001))) --m_platesLeft;
//
// An answer lets the next one through, but never so soon that the second half of a double tap gets there, nor while
// somebody taps on as quickly. A server that says nothing at all is waited for a few seconds. Who shows that he waits
// has a RequestLock.
#pragma once

#include <cstdint>
#include <vector>

struct MsgHead;

struct Change {
    uint16_t request, answer, orElse = 0;
    bool alone = false;  // no second one goes out, whatever it says
};
std::vector<Change> allChanges();

// Its answer is awaited from now on. False for a change that waits for its answer already.
bool awaitChange(const MsgHead& request);
void changeAnswered(uint16_t message);
void awaitNoChange();
