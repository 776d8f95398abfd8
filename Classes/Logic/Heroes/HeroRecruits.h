// Recruits new heroes: for sparks, for ribbons, for chips, and in two offers that the server opens for some
// time.
#pragma once

#include <cstdint>

#include "Classes/Logic/Player/PerAccount.h"

struct MSG_RESP_HEROAC_INFO;
struct MSG_RESP_HEROLOTTERY_INFO;

class HeroRecruits {
public:
    // --- Requests, after the price was checked. If the player has chosen so, heroes arrive as items in the
    // bag
    bool CreateHeroByCredit(int count);  // from time to time, a single hero is free
    bool CreateHeroByHonor(int count);
    void CreateHeroByHeroClip(uint16_t kind);
    void CreateBatchHeroByHeroClip(uint16_t kind, int count);
    bool CreateHeroByHeroMoney();    // the limited offer, for calling cards
    bool CreateHeroByHeroLottery();  // the lottery, for ten heroes

    // --- Prices
    static int creditPrice(int heroes);
    // Recruitments for ribbons so far, which set the next price. A price below 0 means that no more are
    // possible.
    uint32_t honorRecruits = 0;
    int honorPrice(int further = 0) const;

    struct Offer {
        bool open = false;
        float seconds = 0;  // until it closes
        // Marked: the altar shows a bubble for the offer, unless other news come first.
        enum { NotSeen, Quiet, Marked } mark = NotSeen;
        void close() { open = false, seconds = 0, mark = Quiet; }
    };
    Offer limited, lottery;
    // The server's last messages about the offers.
    static MSG_RESP_HEROAC_INFO limitedOffer();
    static MSG_RESP_HEROLOTTERY_INFO lotteryOffer();
    static bool lotteryTakesCards();
    void CheckLimitedRecruit(int callingCards);  // marks the limited offer if so many cards are enough
    void update(float seconds);
};

extern PerAccount<HeroRecruits> playerRecruits;
