// How new heroes come: for sparks, for ribbons, for chips, and in the two offers that the server opens for a
// while.
#pragma once

#include <cstdint>

#include "Classes/Logic/Player/PerAccount.h"

struct MSG_RESP_HEROAC_INFO;
struct MSG_RESP_HEROLOTTERY_INFO;

class HeroRecruits {
public:
    // --- Requests, once the price is settled. By the player's choice heroes come as items into the bag.
    bool CreateHeroByCredit(int count);  // a single one is free now and then
    bool CreateHeroByHonor(int count);
    void CreateHeroByHeroClip(uint16_t kind);
    void CreateBatchHeroByHeroClip(uint16_t kind, int count);
    bool CreateHeroByHeroMoney();    // the limited recruitment, for calling cards
    bool CreateHeroByHeroLottery();  // ten at once

    // --- Prices
    static int creditPrice(int heroes);
    // So far; the next one costs more, and below 0 there are no more.
    uint32_t honorRecruits = 0;
    int honorPrice(int further = 0) const;

    struct Offer {
        bool open = false;
        float seconds = 0;  // until it closes
        // The altar says so once a login, and again when there are enough cards.
        enum { NotSeen, Quiet, Marked } mark = NotSeen;
        void close() { open = false, seconds = 0, mark = Quiet; }
    };
    Offer limited, lottery;
    // What the server has last said of them.
    static MSG_RESP_HEROAC_INFO limitedOffer();
    static MSG_RESP_HEROLOTTERY_INFO lotteryOffer();
    static bool lotteryTakesCards();
    void CheckLimitedRecruit(int callingCards);
    void update(float seconds);
};

extern PerAccount<HeroRecruits> playerRecruits;
