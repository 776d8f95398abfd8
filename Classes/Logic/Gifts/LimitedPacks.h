// Packs that are on offer for some hours: the current ones, their times, and the one that was announced last.
#pragma once

#include <vector>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/TriggerGiftMessages.h"
#include "Classes/Platform/base/Signal.h"

class LimitedPacks {
public:
    struct Pack : TriggerGiftInfo {
        float left;  // seconds until the offer ends
    };

    // Whether the town has an icon for the packs, and they can be bought.
    bool isActive() const { return m_active && !m_packs.empty(); }
    int banner() const { return m_banner; }  // number of the picture in the window
    const std::vector<Pack>& packs() const { return m_packs; }
    const Pack* pack(int id) const;  // null if it isn't on offer
    // Null if no pack was announced, or if that pack isn't on offer any more.
    const Pack* announced() const { return pack(m_announced); }
    float timeLeft() const;  // seconds until the first pack ends; 0: there is none
    bool LimPackIsTimeOut(int id) const { return !pack(id); }
    // The time that a pack has left, as text; empty if the pack is over.
    static std::string timeText(float left);

    // Returns true once after a pack was announced that opens its window by itself. If the window is due at
    // `holdPopUp`, it waits until `releasePopUp`, so that it doesn't open right after a battle's result.
    bool takePopUp();
    void holdPopUp() { m_held = m_popsUp; }
    void releasePopUp() { m_held = false; }

    // Reports that the player lacks something for a hero, whose object id is `hero`: the server may offer a
    // pack for it.
    void reportLack(uint32_t hero, MSG_REQUEST_TRIGGERGIFT_LACK::Kind kind) const;

    void _UpdateLimPackTime(float seconds);  // counts the times down, and removes packs that are over
    void Server_RespTriggerGiftInfo(const MSG_RESP_TRIGGERGIFT_INFO& message);
    void Server_RespTriggerGiftUpdate(const MSG_RESP_TRIGGERGIFT_UPDATE& message);
    void Server_RespTriggerGiftBuy(const MSG_RESP_TRIGGERGIFT_BUY& message);

    static inline Signal<> changed;  // the list of packs, or what the player has bought of them

private:
    void set(const TriggerGiftInfo& gift, float left);  // adds the pack, or replaces the one with its id
    void endOffers();  // called when the last pack is over: closes the windows

    std::vector<Pack> m_packs;
    int m_banner = 0,      // number of the picture
        m_announced = -1;  // id of the pack that was announced last; -1: none
    bool m_active = false;
    bool m_popsUp = false, m_held = false;  // see `takePopUp`
};

extern PerAccount<LimitedPacks> limitedPacks;
