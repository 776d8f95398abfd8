// Packs that are on offer for some hours: which there are, until when, and the one that was announced last.
#pragma once

#include <vector>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/TriggerGiftMessages.h"
#include "Classes/Platform/base/Signal.h"

class LimitedPacks {
public:
    struct Pack : TriggerGiftInfo {
        float left;  // seconds
    };

    bool isActive() const { return m_active && !m_packs.empty(); }
    int banner() const { return m_banner; }
    const std::vector<Pack>& packs() const { return m_packs; }
    const Pack* pack(int id) const;  // null: over
    const Pack* announced() const { return pack(m_announced); }
    float timeLeft() const;  // of the one that ends first
    bool LimPackIsTimeOut(int id) const { return !pack(id); }
    // On screens: nothing of what still runs for ten days or more.
    static std::string timeText(float left);

    // What was announced is shown once, when nothing is in the way; not right after a battle's result.
    bool takePopUp();
    void holdPopUp() { m_held = m_popsUp; }
    void releasePopUp() { m_held = false; }

    // Something ran short; the servers may have a pack for that.
    void reportLack(uint32_t hero, MSG_REQUEST_TRIGGERGIFT_LACK::Kind kind) const;

    void _UpdateLimPackTime(float seconds);
    void Server_RespTriggerGiftInfo(const MSG_RESP_TRIGGERGIFT_INFO& message);
    void Server_RespTriggerGiftUpdate(const MSG_RESP_TRIGGERGIFT_UPDATE& message);
    void Server_RespTriggerGiftBuy(const MSG_RESP_TRIGGERGIFT_BUY& message);

    static inline Signal<> changed;

private:
    void set(const TriggerGiftInfo& gift, float left);
    void over();

    std::vector<Pack> m_packs;
    int m_banner = 0, m_announced = -1;
    bool m_active = false, m_popsUp = false, m_held = false;
};

extern PerAccount<LimitedPacks> limitedPacks;
