// Presents for a holiday. They come in batches, each can be had for a while, and the town shows one at a time.
#pragma once

#include <map>
#include <utility>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/HolidayGiftMessages.h"

class HolidayGifts {
public:
    using Gift = MSG_RESP_HOLIDAYGIFT_INFO;

    // The one that is shown, or null.
    const Gift* current();
    int64_t secondsLeft();
    // Of those that can still be had: the next by its number, or the last one.
    void chooseAfter(int gift);
    bool isAnyOpen() const;
    // Whether a batch has come while the player was playing, which shows itself once.
    bool takeNews() { return current() && std::exchange(m_isNews, false); }

    void add(const Gift& gift);
    void remove(uint8_t gift);
    // True when another one has taken the place of the current one.
    bool update(double seconds);

private:
    struct Open {
        Gift gift;
        double left;
    };
    std::map<uint8_t, Open> m_gifts;
    int m_current = None;
    bool m_isNews = false;
    bool m_replaces = true;  // the next one begins a new batch
    static constexpr int None = -1;
};

extern PerAccount<HolidayGifts> holidayGifts;
