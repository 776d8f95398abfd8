// Presents for a holiday. They arrive in batches, each is available for a limited time, and the town shows
// one at a time.
#pragma once

#include <map>
#include <utility>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/HolidayGiftMessages.h"

class HolidayGifts {
public:
    using Gift = MSG_RESP_HOLIDAYGIFT_INFO;

    // Returns the gift that is shown; if that one is gone, chooses another. Null: there is none.
    const Gift* current();
    int64_t secondsLeft();
    // Chooses the next available gift: the one with the next higher id than `gift`, or the last one.
    void chooseAfter(int gift);
    bool isAnyOpen() const;
    // True once for each batch that has arrived during play: then the window with the gifts opens by itself.
    bool takeNews() { return current() && std::exchange(m_isNews, false); }

    void add(const Gift& gift);
    void remove(uint8_t gift);
    // Returns true if the time of the current gift has run out and another one has replaced it.
    bool update(double seconds);

private:
    struct Open {
        Gift gift;
        double left;  // seconds
    };
    std::map<uint8_t, Open> m_gifts;
    int m_current = None;
    bool m_isNews = false;
    bool m_replaces = true;  // the next gift begins a new batch
    static constexpr int None = -1;
};

extern PerAccount<HolidayGifts> holidayGifts;
