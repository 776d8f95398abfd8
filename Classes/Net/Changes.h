// What changes something goes out once, however often it is tapped: whatever is sent with sendOnce (Message.h).
//
//     if (sendOnce(request(7001))) --m_platesLeft;
//
// The same one, byte for byte, isn't sent again while its answer is on the way: the second answer would only say that
// there is nothing left, and the player would take that for the first one's. So no screen has to think of it. What is
// tapped again and again on purpose is sent with send, as one more soldier, and so is what only says how things shall
// stand, as a line-up, or waits in a room or a battle.
//
// An answer lets the next one through, but never so soon that the second half of a double tap gets there, nor while
// somebody taps on as quickly. What the game itself asks for as it hears the answer is no tap, and goes out at once. A
// server that says nothing at all is waited for a few seconds. Who shows that he waits has a RequestLock.
#pragma once

#include <functional>

#include "Classes/Net/Message.h"

// Its answer is awaited from now on. False for one that waits for its answer already.
bool awaitChange(const MsgHead& request, Change change);
// Somebody hears this message, and may ask for the next change.
void hearAnswer(uint16_t message, const std::function<void()>& heard);
void awaitNoChange();

extern int g_changes;  // that have gone out so far: tests and tools see whether a tap was one
