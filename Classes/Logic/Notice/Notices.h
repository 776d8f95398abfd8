// Notices that open in the town while the player does nothing else: one at a time, in a fixed order. The next
// one opens after the window of the last was closed.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <initializer_list>
#include <vector>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/Message.h"

struct MSG_RESP_CHARGESUCCEED;

// The player has received a gift.
struct MSG_RESP_PRESENTATIONNOTIFY {
    enum Kind : uint8_t {
        Coins = 0,
        Ribbons = 1,
        Dew = 2,
        Sparks = 3,
        Keepsakes = 4,
        NewHero = 5,  // `value`: his kind; otherwise it is the amount
        Pledges = 6,
        Thanks = 8,
        BlueInk = 15,
        RedInk = 16,
        ClubPoints = 17,
        HeroKeepsakes = 21,  // `hero`: the kind of the heroes; the same for `SkinKeepsakes`
        SkinKeepsakes = 22,
        TownTokens = 23,
        Unseen = 24  // the player isn't told
    };
    Head<MSG_RESP_PRESENTATIONNOTIFY, 1039> head;
    uint8_t kind;
    uint8_t spare[3];
    int32_t value;
    uint32_t hero;
};
static_assert(sizeof(MSG_RESP_PRESENTATIONNOTIFY) == 16);

class Notices {
public:
    // Notices by feature, in the order in which they are shown.
    enum Step {
        Agreement,  // the user agreement, if it is new or has changed
        Bulletin,   // news from the game's configuration
        Attacks,
        Delayed,  // windows that waited until a battle was over: see `tell`
        ClubWar,
        HolidayGift,
        Events,
        LimitedPack,
        WelcomeBack,
        PartnerPage,
        Gifts,
        Charges,       // bought sparks have arrived
        AppPromotion,  // another app that the player may try
        CashReward,
        GoblinGuide,
        FestivalGuide,
        CampGuide,
        StepCount
    };
    // Sets the function that shows a feature's notice. It returns whether there was one.
    static void on(Step step, std::function<bool()> show);
    // Sets a function that is called after the steps have been tried, whether or not one of them has shown a
    // notice.
    static void onChecked(std::function<void()> checked);
    // Shows a notice's screen, and returns whether it is open. Nothing is reported if the screen doesn't
    // exist, since the player hasn't asked for it.
    static bool open(const char* screen);

    // Shows the next notice, if the player does nothing else in his town. If `g_bDoCheckNotify` is set, the
    // next frame calls this, and also looks for a guide to begin.
    void CheckNotify();

    // Whether another notice may open when the present one is closed.
    bool mayFollow() const;
    // Called when a guide ends with a window: the notices that waited for the guide open after it.
    void followGuide() { m_mayFollow = true; }

    // For windows that open after a server's answer, not after a tap. Calls `show` at once, or after a battle
    // that the player fights or waits for. `askedIn`: the screens from which the request can come. If he has gone
    // on from there to another window, or places a building, `show` waits until he has finished that, or is back
    // at one of these screens.
    void tell(std::function<void()> show, std::initializer_list<const char*> askedIn = {});

    void Server_RespPresentationNotify(const MSG_RESP_PRESENTATIONNOTIFY& gift);
    void Server_RespChargeSucceedToPlayer(const MSG_RESP_CHARGESUCCEED& message);

private:
    friend void InstallNotices();
    // Each function shows the oldest notice of its list. Returns false if the list is empty.
    bool showGift();
    bool showCharge();
    // `whereAsked`: only a window that was asked for in a screen that is open now.
    bool showDelayed(bool whereAsked = false);

    bool m_mayFollow = false;
    std::deque<MSG_RESP_PRESENTATIONNOTIFY> m_gifts;
    std::deque<int32_t> m_charges;  // numbers of sparks that were bought
    struct Waiting {
        std::function<void()> show;
        std::vector<const char*> askedIn;
    };
    std::deque<Waiting> m_delayed;  // what was passed to `tell`
};

extern PerAccount<Notices> playerNotices;
