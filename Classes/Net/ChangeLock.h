// For a button that pays, takes or raises something: it waits from when its request has gone out until the answer has
// come.
//
//     ChangeLock m_draw{[this] { refreshButton(); }};    whenever it closes or opens
//     m_draw.ask([] { return send(request(1544)); });
//     m_draw.release();                                  when the answer has come
//
// The second half of a double tap doesn't go out (Changes.h): then nobody answers, and nothing is waited for.
#pragma once

#include "Classes/Net/RequestLock.h"

class ChangeLock : public RequestLock {
public:
    using RequestLock::RequestLock;

    // False when nothing has gone out; nothing does while an answer is awaited.
    template <class Request>
    bool ask(const Request& request) {
        return !isTaken() && request() && take();
    }
};
