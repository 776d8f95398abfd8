// Opens the parcels in the bag, one by one or several at once, and adds their contents.
#pragma once

#include <cstdint>

#include "Classes/Logic/Player/PerAccount.h"

struct MSG_RESP_GETITEMGIFT;

// Why parcels can't be opened. GiftOpens: they can.
enum ERROR_MULT_OPENGIFT {
    GiftOpens = 0,
    GiftNone = 1,        // the number of parcels to open is 0
    GiftNotSeveral = 2,  // not a parcel, or one that has to be opened singly
    GiftNoHeroPlace = 3,
    GiftNoCell = 4,
    GiftStackFull = 5,
    GiftNoEggPlace = 6,
    GiftNoCellEver = 7,  // too few cells are free, and no more can be bought
    GiftNoAltar = 8,
    GiftBagTooFull = 9,
};

class ItemGifts {
public:
    static constexpr int MostAtOnce = 10;
    // `id` is an item in the bag; `gift` is an id of the table of gifts.
    bool IsBatchOpenGift(uint16_t id) const;  // whether it is a parcel of which several can be opened at once
    int CheckBatchOpenGift(uint16_t id) const;  // how many can be opened at once, at least 2; -1: not several
    ERROR_MULT_OPENGIFT checkMultiOpen(uint16_t gift, int count) const;
    // Shows why the parcels can't be opened; nothing for `GiftOpens`, `GiftNone` and `GiftNotSeveral`.
    static void ShowMultOpenErrorTip(ERROR_MULT_OPENGIFT error);
    // Requests the contents of parcels, or shows why they can't be opened.
    ERROR_MULT_OPENGIFT BatchOpenGift(uint16_t id, uint16_t count) const;
    void RespGetGiftItem(const MSG_RESP_GETITEMGIFT& message);    // adds only the heroes
    void RespGetGiftItemEx(const MSG_RESP_GETITEMGIFT& message);  // adds all contents except resources

    // --- Opening parcels one batch after the other. `AutoOpenGiftPopFrame` requests the later batches.
    bool AutoOpenGift(uint16_t id, uint16_t count);  // requests a batch; false if it can't be opened
    bool autoOpening = false;                        // whether further batches will follow
    uint16_t openedAtOnce = 0;                       // how many parcels the last batch has
    bool IsGiftAwaited() const { return m_isBatchAwaited; }

private:
    bool m_isBatchAwaited = false;  // whether the contents of the last batch haven't arrived yet
};
extern PerAccount<ItemGifts> playerItemGifts;
