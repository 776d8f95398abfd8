#include "Classes/Logic/Gifts/LimitedPacks.h"

#include <algorithm>
#include <cmath>

#include "Classes/Data/ShortTexts.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"

PerAccount<LimitedPacks> limitedPacks{PlayerHub::Clear::LimitedPacks};

namespace {

enum : uint32_t { TextOwnedAlready = 115040 };

constexpr uint32_t Reserve = 5;  // seconds by which an offer ends earlier here, since requests take time

using Lack = MSG_REQUEST_TRIGGERGIFT_LACK;

// The id from which the packs for this kind of lack begin.
int firstPackFor(Lack::Kind kind) {
    switch (kind) {
        case Lack::Promotion: return Lack::FirstForPromotions;
        case Lack::Inscription: break;
    }
    return Lack::FirstForInscriptions;
}

// The state of the icon in the town.
CityIcon iconState() {
    constexpr int units = 2;  // how many units of time are shown: days and hours, for example
    const auto left = int64_t(std::ceil(limitedPacks->timeLeft()));
    return {.shown = limitedPacks->isActive(), .time = FormateTimeTrim(left, units)};
}

}  // namespace

void RequestTriggerGiftBuy(uint16_t gift, uint8_t option) {
    auto m = request<MSG_REQUEST_TRIGGERGIFT_BUY>();
    m.gift = gift;
    m.option = option;
    sendOnce(m);
}

void RequestTriggerGiftLack(uint32_t hero, uint8_t kind) {
    auto m = request<MSG_REQUEST_TRIGGERGIFT_LACK>();
    m.hero = hero;
    m.kind = kind;
    send(m);
}

const LimitedPacks::Pack* LimitedPacks::pack(int id) const {
    const auto pack = std::ranges::find(m_packs, id, &Pack::id);
    return pack == m_packs.end() ? nullptr : &*pack;
}

float LimitedPacks::timeLeft() const {
    return m_packs.empty() ? 0 : std::ranges::min(m_packs, {}, &Pack::left).left;
}

std::string LimitedPacks::timeText(float left) {
    constexpr bool roundUp = true;
    return left <= 0 ? "" : timeLeftText(int64_t(std::ceil(left)), roundUp);
}

bool LimitedPacks::takePopUp() {
    if (!m_popsUp || m_held || !announced()) return false;
    m_popsUp = false;
    return true;
}

void LimitedPacks::reportLack(uint32_t hero, Lack::Kind kind) const {
    // If such a pack is already on offer, nothing is sent. For promotions, a pack for inscriptions counts, too.
    const int first = firstPackFor(kind);
    if (std::ranges::none_of(m_packs, [=](const Pack& pack) { return pack.id >= first; }))
        RequestTriggerGiftLack(hero, kind);
}

void LimitedPacks::set(const TriggerGiftInfo& gift, float left) {
    const auto listed = std::ranges::find(m_packs, gift.id, &Pack::id);
    if (listed == m_packs.end())
        m_packs.push_back({gift, left});
    else
        *listed = {gift, left};
}

void LimitedPacks::endOffers() {
    m_active = m_popsUp = false;
    m_announced = -1;
    for (const char* screen : {"LimPackFrame", "LimPackAlertFrame"})
        if (Screens::isShown(screen)) Screens::close(screen, false);
}

void LimitedPacks::Server_RespTriggerGiftInfo(const MSG_RESP_TRIGGERGIFT_INFO& m) {
    if (m.hasGift) {
        m_active = m.active;
        m_banner = m.banner;
        if (m.gift.seconds > Reserve) set(m.gift, float(m.gift.seconds - Reserve));
    }
    if (m.last != 1) return;
    if (m_packs.empty()) {
        // An open window closes now, and the player is told why.
        if (Screens::isShown("LimPackFrame")) say(Texts::Over);
        endOffers();
    }
    changed();
}

void LimitedPacks::Server_RespTriggerGiftUpdate(const MSG_RESP_TRIGGERGIFT_UPDATE& m) {
    if (!pack(m.gift.id)) m_banner = m.banner;
    const uint32_t seconds = m.gift.seconds;
    set(m.gift, float(seconds > Reserve ? seconds - Reserve : seconds));  // shorter offers keep their time
    m_active = true;
    m_announced = m.gift.id;
    if (m.gift.popsUp == 1 && !Screens::isShown("LimPackAlertFrame")) m_popsUp = true;
    City::refresh();
    changed();
}

void LimitedPacks::Server_RespTriggerGiftBuy(const MSG_RESP_TRIGGERGIFT_BUY& m) {
    using Answer = MSG_RESP_TRIGGERGIFT_BUY;
    switch (Answer::Result(m.result)) {
        case Answer::Sold:
            for (Pack& pack : m_packs)
                for (TriggerGiftSubInfo& option : pack.options)
                    if (pack.id == m.gift && option.index == m.option) option.bought = 1;
            return changed();
        case Answer::NotForSale: return say(TextOwnedAlready);
        case Answer::Bought: return say(Texts::Collected);
        case Answer::TooPoor: return say(Texts::NeedSparks);
        case Answer::MailFull: return say(Texts::ParcelsPileUp);
    }
}

void LimitedPacks::_UpdateLimPackTime(float seconds) {
    if (m_packs.empty()) return;
    for (Pack& pack : m_packs) pack.left -= seconds;
    const bool hasEnded = std::erase_if(m_packs, [](const Pack& pack) { return pack.left <= 0; });
    if (m_packs.empty()) {
        say(Texts::Over);
        endOffers();
    }
    if (hasEnded) changed();
}

void InstallLimitedPacks() {
    Messages::on(*limitedPacks, &LimitedPacks::Server_RespTriggerGiftInfo);
    Messages::on(*limitedPacks, &LimitedPacks::Server_RespTriggerGiftBuy);
    Messages::on(*limitedPacks, &LimitedPacks::Server_RespTriggerGiftUpdate);
    Notices::onChecked([] { limitedPacks->releasePopUp(); });
    City::addIcon({.name = "LimPackCanvas",
                   .picture = "ui/res/main/parcel.png",
                   .open = [] { Screens::show("LimPackFrame"); },
                   .state = iconState,
                   .glints = {222, 223}});
}
