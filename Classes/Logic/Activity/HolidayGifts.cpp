#include "Classes/Logic/Activity/HolidayGifts.h"

#include <algorithm>

#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/PlayerHub.h"

PerAccount<HolidayGifts> holidayGifts{PlayerHub::Clear::HolidayGift};

void HolidayGifts::add(const Gift& gift) {
    constexpr uint32_t spare = 5;  // seconds that are reserved for the server's answer
    if (m_replaces) {
        m_gifts.clear();
        m_current = None;
        m_replaces = false;
    }
    if (gift.seconds > spare) {
        const double left = gift.seconds - spare;
        m_gifts.insert_or_assign(gift.gift, Open{gift, left});
    }
    if (gift.isLast != 1) return;
    chooseAfter(None);
    m_replaces = true;
    // Gifts that arrive at a login open no window: the town's button is enough.
    m_isNews = GameLogic::Instance()->GetState() != StateLoading;
}

void HolidayGifts::remove(uint8_t gift) {
    m_gifts.erase(gift);
    if (m_current == gift) m_current = None;
}

void HolidayGifts::chooseAfter(int gift) {
    int next = None;
    for (const auto& [id, open] : m_gifts) {
        if (open.left < 1) continue;
        next = id;
        if (id > gift) break;
    }
    if (next != None) m_current = next;
}

const HolidayGifts::Gift* HolidayGifts::current() {
    if (m_current == None || !m_gifts.contains(uint8_t(m_current))) {
        m_current = None;
        chooseAfter(None);
    }
    return m_current == None ? nullptr : &m_gifts.at(uint8_t(m_current)).gift;
}

int64_t HolidayGifts::secondsLeft() { return current() ? int64_t(m_gifts.at(uint8_t(m_current)).left) : 0; }

bool HolidayGifts::isAnyOpen() const {
    return std::ranges::any_of(m_gifts, [](const auto& gift) { return gift.second.left >= 1; });
}

bool HolidayGifts::update(double seconds) {
    for (auto& [id, open] : m_gifts) open.left = std::max(0.0, open.left - seconds);
    const int before = m_current;
    if (before == None || secondsLeft() >= 1 || !isAnyOpen()) return false;
    chooseAfter(before);
    return m_current != before;
}
