// What waits for the player at home when nothing else is in his way: one thing at a time, in a fixed order.
// The next one follows when its window has closed.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/Message.h"

struct MSG_RESP_CHARGESUCCEED;

struct MSG_RESP_PRESENTATIONNOTIFY {
    Head<MSG_RESP_PRESENTATIONNOTIFY, 1039> head;
    uint8_t kind;
    uint8_t spare[3];
    int32_t value;
    uint32_t hero;  // of the kinds that bring keepsakes of one
};
static_assert(sizeof(MSG_RESP_PRESENTATIONNOTIFY) == 16);

class Notices {
public:
    enum Step {
        Agreement,
        Bulletin,
        Attacks,
        Winnings,
        ClubWar,
        HolidayGift,
        Events,
        LimitedPack,
        WelcomeBack,
        PartnerPage,
        Gifts,
        Charges,
        AppPromotion,
        CashReward,
        GoblinGuide,
        FestivalGuide,
        CampGuide,
        StepCount
    };
    // A feature shows what it has, and says whether there was anything.
    static void on(Step step, std::function<bool()> show);
    // After each look at them, whether or not there was anything.
    static void onChecked(std::function<void()> checked);
    // By a screen, for example. One that isn't there keeps quiet: the player hasn't asked for it.
    static bool open(const char* screen);

    void CheckNotify();

    // For a window that an answer opens, not a tap: now, or, if the player fights by then, once he is home.
    void tell(std::function<void()> show);

    void Server_RespPresentationNotify(const MSG_RESP_PRESENTATIONNOTIFY& gift);
    void Server_RespChargeSucceedToPlayer(const MSG_RESP_CHARGESUCCEED& message);

private:
    friend void InstallNotices();
    bool showGift();
    bool showCharge();
    bool showWinnings();

    std::deque<MSG_RESP_PRESENTATIONNOTIFY> m_gifts;
    std::deque<int32_t> m_charges;  // sparks that were bought
    std::deque<std::function<void()>> m_winnings;
};

extern PerAccount<Notices> playerNotices;
