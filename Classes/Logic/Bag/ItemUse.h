// Using and selling what lies in the bag: whether it is possible now and how many at once, the question before,
// and what follows.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <vector>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Logic/Player/PerAccount.h"

struct MSG_RESP_USEITEMINFO;
class FormBase;

// Why an item can't be used now; 0: it can.
enum E_UseItemError {
    UseNotOwned = 1,
    UseNotToday = 2,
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
    UseGift = 100,  // and an ERROR_MULT_OPENGIFT
    UseNoSandTableLevel = 201,
};

class ItemUse {
public:
    void fill(const MSG_RESP_ROLEINFO& role);

    // --- Some can be used only so often a day
    bool IsItemUseUnLimit(uint16_t id) const;
    int CanUseItem(uint16_t id) const;  // how many there are to use today
    void SetItemUseLimit(uint16_t id, bool add);

    // --- Can it be used?
    // An E_UseItemError. Ids above 10,000 name the same item and what follows its use.
    int CheckUseItemValid(int id) const;
    void AlertUseItemError(int error, FormBase* screen) const;
    // The kind of resource that it is sold for, and that its use gives; 0: something else.
    static int ResourceOfSale(const T_ItemInfo& item);
    static int ResourceOfUse(const T_ItemInfo& item);
    // What it gives is full. Not asked of essences.
    static bool IsItemResourceFull(uint16_t id);
    // Parcels, and bags whose coins or dew would fit: more of them than when the player last saw his bag.
    bool waitToBeOpened();
    void bagIsSeen() { m_seen = toOpen(); }
    bool CheckEquipmentUpgrade(uint16_t id, bool tell) const;

    // --- One
    // Asks before it uses: target, item, and 1 for not asking.
    void AlertUseItem(const std::vector<int64_t>& args, FormBase* screen);
    // True: the calling screen comes back.
    bool ConfirmUseFromAlert(const std::vector<int64_t>& args);
    // What a feature does after an item was used from one of its screens.
    static void onUsed(int value, std::function<void()> follow);
    static uint16_t itemOf(int value);  // above 10,000 a value also says what follows the use
    // The question that is open.
    void SetPendingUse(uint16_t id) { m_pendingUse = id; }
    // False when the open question is about another item.
    bool CloseUseItemAlertFrame(uint16_t id);
    void UseOneItem(int target, uint16_t id) const;
    void RespUseItemInfo(const MSG_RESP_USEITEMINFO& message);

    // --- Several at once; -1: none
    int CheckBatchUseItem(uint16_t id) const;
    void BatchUseItem(uint16_t id, uint16_t count) const;
    int CheckBatchSoldItem(uint16_t id, bool tell) const;
    void SellItem(uint16_t id, uint16_t count) const;

private:
    int checkPlaces(const T_ItemInfo& item) const;
    int checkKind(const T_ItemInfo& item) const;
    int toOpen() const;

    struct T_ItemLimitInfo {
        uint8_t used, allowed;
    };
    std::map<uint16_t, T_ItemLimitInfo> m_limits{{DoneStamp, {0, 1}}, {NewTaskSlip, {0, 3}}};
    uint16_t m_pendingUse = 0;
    int m_seen = 0;  // of what waited to be opened when the bag was last looked into
};
extern PerAccount<ItemUse> playerItemUse;
