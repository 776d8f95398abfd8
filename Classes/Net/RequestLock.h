// For an owner who shows that he waits for an answer, or who asks for news and wants them once. What changes something
// doesn't go out twice anyway (Changes.h), and a button that pays, takes or raises has a ChangeLock (ChangeLock.h).
//
//     RequestLock m_eggs{[this] { showLoading(); }};  whenever it closes or opens
//     if (m_eggs.take()) RequestPetGashaponInfo();
//     m_eggs.release();                               when the answer has come
//
// An answer that opens something does so for whoever still waits, not when it comes twice or much too late:
//
//     if (m_draw.answered()) showCards();
//
// Since an answer may be lost, a resumed link and a new session open all of them, and a while without one does,
// too. A screen releases its own when it opens.
#pragma once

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

    static void pass(float seconds);
    static void releaseAll();

private:
    void open();

    std::function<void()> m_changed;
    Kind m_kind;
    bool m_taken = false, m_answered = false;
    float m_age = 0;
};
