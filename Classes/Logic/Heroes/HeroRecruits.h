// Recruits new heroes: for sparks, for ribbons, for keepsakes, and in two offers that the server opens for
// some time.
#pragma once

#include <cstdint>

#include "Classes/Logic/Player/PerAccount.h"

struct MSG_RESP_HEROAC_INFO;
struct MSG_RESP_HEROLOTTERY_INFO;

constexpr int HeroCameSound = 8;  // id of the sound when new heroes arrive

class HeroRecruits {
public:
    // Whether the player has chosen that new heroes arrive as items in his bag.
    static bool asItems();

    // --- Requests, after the price was checked. The functions that return a bool return whether the request
    // was sent
    bool CreateHeroByCredit(int count);  // from time to time, a single hero is free
    bool CreateHeroByHonor(int count);
    void CreateHeroByHeroClip(uint16_t kind);
    void CreateBatchHeroByHeroClip(uint16_t kind, int count);
    bool CreateHeroByHeroMoney();    // the limited offer, for calling cards
    bool CreateHeroByHeroLottery();  // the lottery, for ten heroes

    // --- Prices
    static int creditPrice(int heroes);
    uint32_t honorRecruits = 0;  // recruitments for ribbons so far, which set the next price
    // The price in ribbons of the next recruitment, or of the one after `further` others; below 0: there is
    // none.
    int honorPrice(int further = 0) const;

    // --- The two special offers
    struct Offer {
        bool open = false;
        float seconds = 0;  // until it closes
        // `Marked`: the Calling Bell shows a bubble for the offer, unless other news come first. An offer is
        // marked when it opens for the first time.
        enum { NotSeen, Quiet, Marked } mark = NotSeen;
        void close() { open = false, seconds = 0, mark = Quiet; }
    };
    Offer limited, lottery;
    // The server's last messages about the offers; empty until one has arrived.
    static MSG_RESP_HEROAC_INFO limitedOffer();
    static MSG_RESP_HEROLOTTERY_INFO lotteryOffer();
    static bool lotteryTakesCards();             // false: it takes sparks
    void CheckLimitedRecruit(int callingCards);  // marks the limited offer if these cards are enough for it
    void update(float seconds);                  // closes offers whose time is over
};

extern PerAccount<HeroRecruits> playerRecruits;
