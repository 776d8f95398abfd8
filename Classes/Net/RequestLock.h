// Keeps a request from going out twice while its answer is on the way.
//
// What changes something needs only its line in Changes.cpp: the same request, byte for byte, then goes out once. Where
// no second one may go whatever it says, the request itself says so:
//
//     void RequestBuyGift(uint16_t task) {
//         if (RequestLock::once(1934)) send(request(1934, task));
//     }
//
// Its answer opens it again, here 1935, but never so soon that the second half of a double tap gets through.
//
// An owner who shows that he waits, or who asks for news, keeps a lock of his own:
//
//     RequestLock m_draw{[this] { refreshButton(); }, RequestLock::Pays};  whenever it closes or opens
//     if (m_draw.take()) send(request(1544));
//     m_draw.release();                                                    when the answer has come
//
// An answer that opens something does so for whoever still waits, not when it comes twice or much too late:
//
//     if (m_draw.answered()) showCards();
//
// Since an answer may be lost, a resumed link and a new session open all of them, and a while without one does,
// too. A screen releases its own when it opens.
#pragma once

#include <cstdint>
#include <functional>

class RequestLock {
public:
    enum Kind {
        Asks,   // opens with the answer
        Pays,   // and not before a double tap is over
        Seeks,  // somebody else, which takes as long as it takes
    };
    explicit RequestLock(std::function<void()> changed = nullptr, Kind kind = Asks);
    ~RequestLock();
    RequestLock(const RequestLock&) = delete;
    RequestLock& operator=(const RequestLock&) = delete;

    // False while an answer is awaited.
    bool take();
    void release();
    bool answered();  // released; false when nobody has waited
    bool isTaken() const { return m_taken; }

    // False while the answer to the same request is awaited: 0 is the next number. A server that says nothing
    // at all is waited for a few seconds.
    static bool once(uint16_t request, uint16_t answer = 0);
    static void answered(uint16_t message);

    static void pass(float seconds);
    static void releaseAll();

private:
    void open();

    std::function<void()> m_changed;
    Kind m_kind;
    bool m_taken = false, m_answered = false;
    float m_age = 0;
};
