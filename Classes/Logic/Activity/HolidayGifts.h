// Presents for a holiday. They arrive in batches, each is available for a limited time, and the town shows
// one at a time.
#pragma once

#include <cstdint>
#include <map>
#include <utility>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/HolidayGiftMessages.h"

class HolidayGifts {
public:
    using Gift = MSG_RESP_HOLIDAYGIFT_INFO;

    // Returns the gift that is shown. If it was removed, chooses another one first. Null: no gift is
    // available.
    const Gift* current();
    int64_t secondsLeft();  // until the current gift is over; 0: there is no gift
    // Chooses the available gift with the next higher id than this one; if there is none, the one with the
    // highest id. While none is available, nothing changes.
    void chooseAfter(int gift);
    // True once for each batch that has arrived during play: then the window with the gifts opens by itself.
    bool takeNews() { return current() && std::exchange(m_isNews, false); }

    void add(const Gift& gift);
    void remove(uint8_t gift);
    // Counts the times down. Returns true if the current gift's time has run out and another one has replaced
    // it.
    bool update(double seconds);

private:
    static constexpr int None = -1;
    struct Offer {
        Gift gift;
        double secondsLeft;
        bool isAvailable() const { return secondsLeft >= 1; }
    };
    std::map<uint8_t, Offer> m_gifts;  // by id
    int m_current = None;              // id of the gift that is shown
    bool m_isNews = false;
    bool m_beginsBatch = true;  // the next gift begins a new batch, which replaces the old one
};

extern PerAccount<HolidayGifts> holidayGifts;
