// `sendOnce` (Message.h) sends a request that changes something only once, however often the player taps:
//
//     if (sendOnce(request(7001))) --m_platesLeft;
//
// While a request waits for its answer, an equal one, byte for byte but for its sequence number, isn't sent:
// its answer would only report that nothing is left, and the player would take that for the result of the
// first. So screens needn't check this themselves. Use `send` for what a player repeats on purpose, such as
// training one more soldier, for requests that only set a state, such as a line-up, and for most requests in
// team rooms and battles.
//
// After the answer an equal request may be sent again, but only once the player has paused for longer than
// between the taps of a double tap. What the answer's handler sends isn't a tap, and is sent at once. If no
// answer arrives, the request may be sent again after a few seconds, but not while the connection is lost or
// silent, as in a tunnel. Screens that show that they are waiting use a RequestLock.
#pragma once

#include <functional>

#include "Classes/Net/Message.h"

// Notes that the request is being sent and waits for its answer. False: this one must not be sent, since an
// equal one still waits, or was answered only just now.
bool awaitChange(const MsgHead& request, Change change);
// Notes that `message` has arrived, and calls `handler`, its handler, which may send an equal request at
// once.
void handleAnswer(uint16_t message, const std::function<void()>& handler);
// Called when a session begins: after this call, no request waits for an answer any more.
void forgetRequests();
// Called when a lost connection is resumed: queued requests are sent only now, and delayed answers are still on
// their way, so that the seconds count from now.
void awaitAnew();

extern int g_changes;  // changes sent so far, which shows whether a tap has sent one
// Whether a change still waits for its answer. `change`: the value of `g_changes` just after it was sent.
bool isUnanswered(int change);
// Whether the answer to a change is late, so that the game should check whether the server is still there.
// Changes count that were sent after `asked`, the time of the last check, in milliseconds of `Time::now`.
bool isAnswerLate(double asked);
