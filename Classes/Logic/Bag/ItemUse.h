// Using items of the bag: whether it is possible now, how many at once, the question before it,
// and what follows.
#pragma once

#include <cmath>
#include <cstdint>
#include <functional>
#include <map>
#include <vector>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Logic/Player/PerAccount.h"

struct MSG_RESP_USEITEMINFO;
class FormBase;

// Why an item can't be used now; 0: it can.
enum E_UseItemError {
    UseNotOwned = 1,
    UseNotToday = 2,  // the item can't be used again today, or is unknown
    UseNoCell = 4,
    UseNoCellEver = 5,
    UseNoHeroPlace = 6,
    UseNoHeroPlaceEver = 7,
    UseMoneyFull = 8,
    UseCrystalFull = 9,
    UseHonorFull = 10,
    UseMeritFull = 11,
    UseScoreFull = 12,
    UseBlueEssenceFull = 13,
    UseRedEssenceFull = 14,
    UseStaminaFull = 15,
    UseSandTableDone = 16,
    UseSandTableClosed = 17,
    UseNoEggPlace = 18,
    UseNoAltar = 19,
    UseUnchartedClosed = 20,
    UseUnchartedFull = 21,
    UseBagTooFull = 22,
    UseGift = 100,              // plus an ERROR_MULT_OPENGIFT
    UseNoSandTableLevel = 201,  // the table lacks the player's level
};

class ItemUse {
public:
    void fill(const MSG_RESP_ROLEINFO& role);

    // --- Limits of some items
    bool IsItemUseUnLimit(uint16_t id) const;         // whether the player may use another one now
    int CanUseItem(uint16_t id) const;                // how many the player has; 0 if he may use none now
    void SetItemUseLimit(uint16_t id, uint8_t used);  // sets how many were used; only for limited items

    // --- Can it be used? (ItemUseChecks.cpp)
    // Returns an E_UseItemError. `value` is an item, or an item and what follows its use; see `itemOf`.
    int CheckUseItemValid(int value) const;
    int CheckBatchUseItem(uint16_t id) const;  // how many can be used at once; -1: not several
    // Tells the player why an item can't be used, or offers the missing room.
    void AlertUseItemError(int error, FormBase* screen) const;
    // The resource that the use of an item gives; 0 for anything else.
    static int ResourceOfUse(const T_ItemInfo& item);
    // Whether the player can't hold more of the resource that an item gives. False for essences.
    static bool IsItemResourceFull(uint16_t id);
    // Whether the bag has more items to open than the player has seen there: parcels, and items that give a
    // resource which isn't full. Notices when he has opened some, so that later ones count as new.
    bool hasNewToOpen();
    void bagIsSeen() { m_seen = toOpen(); }

    // --- Using one item
    // Asks the player, then uses an item. `args`: target or `OnNothing`, item, and 1 if he has already been
    // asked.
    void AlertUseItem(const std::vector<int64_t>& args, FormBase* screen);
    // Uses the item of `args`, as the player has agreed. Returns whether the calling screen opens again.
    bool ConfirmUseFromAlert(const std::vector<int64_t>& args);
    // `value` is an item's id, plus a multiple of 10,000 if something follows the item's use. Returns the id.
    static uint16_t itemOf(int value);
    // Sets what a feature does after an item was used from one of its screens.
    static void onUsed(int value, std::function<void()> follow);
    void SetPendingUse(uint16_t id) { m_pendingUse = id; }
    // Closes the question whether to use this item; `id` 0: any item. Returns false if the open question is
    // about another item.
    bool CloseUseItemAlertFrame(uint16_t id);
    void UseOneItem(int target, uint16_t id) const;
    void RespUseItemInfo(const MSG_RESP_USEITEMINFO& message);

    // --- Several at once
    void BatchUseItem(uint16_t id, uint16_t count);
    // Returns how many items that give `each` it takes to fill `room`. It has to stay a division of `float`s,
    // as all devices do the same.
    static int itemsToFill(int64_t room, int32_t each) { return int(std::ceil(float(room) / float(each))); }

private:
    int checkPlaces(const T_ItemInfo& item) const;
    int checkKind(const T_ItemInfo& item) const;
    int toOpen() const;  // how many items in the bag can be opened now
    void countUse(int value);

    // How often an item was used today, and how often it may be used. Done Stamps are counted for each task
    // board.
    struct T_ItemLimitInfo {
        uint8_t used, allowed;
    };
    std::map<uint16_t, T_ItemLimitInfo> m_limits{{DoneStamp, {0, StampsPerBoard}},
                                                 {NewTaskSlip, {0, SlipsPerDay}}};
    uint16_t m_pendingUse = 0;  // the item of the open question; 0: there is none
    uint16_t m_followedUp = 0;  // the ticket whose use has begun a battle or a sweep, until it is confirmed
    int m_seen = 0;             // how many of the items to open the player has seen
};
extern PerAccount<ItemUse> playerItemUse;
