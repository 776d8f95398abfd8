// For a button that pays, takes or raises something: it waits from when its request has gone out until the answer has
// come.
//
//     ChangeLock m_draw{[this] { refreshButton(); }};    whenever it closes or opens
//     m_draw.ask([] { return send(request(1544)); });
//     m_draw.release();                                  when the answer has come
//
// What doesn't go out (Changes.h) is answered by nobody, so nothing is waited for. It stays closed until a double tap
// is over: after a free draw, the second tap would pay for another one. Where the answer itself says when the buttons
// can be used again, as a light does that runs to its cell, it opens at once (Asks).
#pragma once

#include <functional>
#include <utility>

#include "Classes/Net/RequestLock.h"

class ChangeLock : public RequestLock {
public:
    explicit ChangeLock(std::function<void()> changed = nullptr, Kind kind = Pays)
        : RequestLock(std::move(changed), kind) {}

    // False when nothing has gone out; nothing does while an answer is awaited.
    template <class Request>
    bool ask(const Request& request) {
        return !isTaken() && request() && take();
    }
};
