// For an owner who shows that he waits for an answer, or who asks for news and wants them once. What changes something
// doesn't go out twice anyway (Changes.h).
//
//     RequestLock m_eggs{[this] { showLoading(); }};  whenever it closes or opens
//     if (m_eggs.take()) RequestPetGashaponInfo();
//     m_eggs.release();                               when the answer has come
//
// A button that pays, takes or raises something waits only for what has really gone out:
//
//     RequestLock m_draw{[this] { refreshButton(); }, RequestLock::Pays};
//     m_draw.ask([] { return RequestHeroTopLvUpgrade(hero); });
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
        Asks,  // opens with the answer
        Pays,  // and not before a double tap is over: after a free draw, the second tap would pay for another one
        Seeks,  // somebody else, which takes as long as it takes
    };
    explicit RequestLock(std::function<void()> changed = nullptr, Kind kind = Asks);
    ~RequestLock();
    RequestLock(const RequestLock&) = delete;
    RequestLock& operator=(const RequestLock&) = delete;

    // False while an answer is awaited.
    bool take();
    // False also when the request hasn't gone out.
    template <class Request>
    bool ask(const Request& request) {
        return !isTaken() && request() && take();
    }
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
