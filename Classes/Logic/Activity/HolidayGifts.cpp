#include "Classes/Logic/Activity/HolidayGifts.h"

#include <algorithm>

#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/PlayerHub.h"

PerAccount<HolidayGifts> holidayGifts{PlayerHub::Clear::HolidayGift};

void HolidayGifts::add(const Gift& gift) {
    constexpr uint32_t spare = 5;  // seconds that are reserved for the server's answer
    if (m_beginsBatch) {
        m_gifts.clear();
        m_current = None;
        m_beginsBatch = false;
    }
    if (gift.seconds > spare) m_gifts.insert_or_assign(gift.gift, Offer{gift, double(gift.seconds - spare)});
    if (gift.isLast != 1) return;
    chooseAfter(None);
    m_beginsBatch = true;
    // Gifts that arrive at a login open no window: the town's button is enough.
    m_isNews = GameLogic::Instance()->GetState() != StateLoading;
}

void HolidayGifts::remove(uint8_t gift) {
    m_gifts.erase(gift);
    if (m_current == gift) m_current = None;
}

void HolidayGifts::chooseAfter(int gift) {
    for (const auto& [id, offer] : m_gifts) {
        if (!offer.isAvailable()) continue;
        m_current = id;
        if (id > gift) return;
    }
}

const HolidayGifts::Gift* HolidayGifts::current() {
    if (m_current == None) chooseAfter(None);
    return m_current == None ? nullptr : &m_gifts.at(uint8_t(m_current)).gift;
}

int64_t HolidayGifts::secondsLeft() {
    return current() ? int64_t(m_gifts.at(uint8_t(m_current)).secondsLeft) : 0;
}

bool HolidayGifts::update(double seconds) {
    for (auto& [id, offer] : m_gifts) offer.secondsLeft = std::max(0.0, offer.secondsLeft - seconds);
    const int before = m_current;
    if (before == None || secondsLeft() >= 1) return false;
    chooseAfter(before);
    return m_current != before;
}
