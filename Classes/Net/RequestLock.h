// For a screen or feature that shows that it is waiting for an answer, or that shouldn't request the same
// data twice. `sendOnce` already keeps a request from being sent twice (Changes.h).
//
//     RequestLock m_eggs{[this] { showLoading(); }};  // called whenever it is locked or opened
//     if (m_eggs.take()) RequestPetGashaponInfo();
//     m_eggs.release();                               // when the answer has arrived
//
// A button that pays, takes or upgrades something is locked only if `sendOnce` hasn't refused its request:
//
//     RequestLock m_draw{[this] { refreshButton(); }, RequestLock::Pays};
//     m_draw.ask([] { return RequestHeroTopLvUpgrade(hero); });
//
// If an answer opens something, check that it is still awaited, since it can arrive twice or much too late:
//
//     if (m_draw.answered()) showCards();
//
// Since an answer may be lost, all locks open when a session begins, and those from before the loss when a
// connection is resumed. After 15 seconds without an answer a lock opens, too, unless its kind is `Seeks`. A
// screen should release its own locks when it opens.
#pragma once

#include <functional>

class RequestLock {
public:
    enum Kind {
        Asks,   // opens when the answer arrives
        Pays,   // also waits for the end of a double tap, whose second tap would pay again
        Seeks,  // as `Asks`, but stays locked however long it takes
    };
    explicit RequestLock(std::function<void()> changed = nullptr, Kind kind = Asks);
    ~RequestLock();
    RequestLock(const RequestLock&) = delete;
    RequestLock& operator=(const RequestLock&) = delete;

    // Locks, and returns true. Returns false if it is locked already.
    bool take();
    // Calls `request` unless locked, and locks if it returns true.
    template <class Request>
    bool ask(const Request& request) {
        return !isTaken() && request() && take();
    }
    void release();
    bool answered();  // releases the lock; false if no answer was awaited
    bool isTaken() const { return m_taken; }

    // Called in every frame: opens the locks whose time is over.
    static void advance(float seconds);
    // Called when answers may have been lost with the connection.
    static void releaseAll();
    // Called when the connection is resumed. Locks that were taken while it was lost stay, since their
    // requests are only sent now.
    static void releaseSent();

private:
    void open();

    std::function<void()> m_changed;  // may be null
    Kind m_kind;
    bool m_taken = false;
    bool m_answered = true;  // false: an answer is awaited, also after a resume has opened the lock
    bool m_queued = false;   // the connection was lost when the lock was taken, and isn't resumed yet
    float m_age = 0;         // seconds since the lock was taken
};
