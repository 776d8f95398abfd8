// Keeps a request from going out twice while its answer is on the way.
//
//     RequestLock m_draw{[this] { refreshButton(); }};         whenever it closes or opens
//     if (m_draw.take()) send(request(1544));
//     m_draw.release();                                        when the answer has come
//
// A resumed link and a new session open all of them, since the answer may be lost. A screen releases its own
// when it opens.
#pragma once

#include <functional>

class RequestLock {
public:
    explicit RequestLock(std::function<void()> changed = nullptr);
    ~RequestLock();
    RequestLock(const RequestLock&) = delete;
    RequestLock& operator=(const RequestLock&) = delete;

    // False while an answer is awaited.
    bool take();
    void release();
    bool isTaken() const { return m_taken; }

    static void releaseAll();

private:
    std::function<void()> m_changed;
    bool m_taken = false;
};
