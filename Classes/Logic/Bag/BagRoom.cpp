// The part of `CItemMgr` that checks whether more items fit into the bag.
#include <algorithm>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/ItemFiles.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/HeroPlaces.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/Message.h"
#include "Classes/Net/RecruitRecords.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "engine/base/FormatText.h"

namespace {

bool isInTown() { return GameLogic::Instance()->GetState() == StateMainCity; }
bool isRune(uint16_t item) { return GetItemLogicType(item) == LogicRune; }

}  // namespace

bool CItemMgr::stackFull(uint16_t id, int more) const {
    const T_ItemInfo* item = itemTables().GetItemDBInfo(id);
    return item && more + GetItemNumByID(id) > item->StackNum;
}

bool CItemMgr::tellIfStackFull(uint16_t id, int more) const {
    if (!stackFull(id, more)) return false;
    const auto name = uint32_t(itemTables().GetItemDBInfo(id)->NameId);
    say(engine::formatText(GetTextInfo(Texts::CantCarryMore), GetTextInfo(name)));
    return true;
}

bool CItemMgr::tellIfTooFull() const {
    if (!IsBagItemOverFlow()) return false;
    say(Texts::BagTooFull);
    return true;
}

void CItemMgr::tellNoCell(FormBase* screen, bool mayBuy) const {
    if (canGrow() && !mayBuy) return say(Texts::BagTooFull);
    ReqUnLockItemGrid(screen);
}

ADDITEM_ERROR CItemMgr::CheckAddItemToBagValid(uint16_t id, int count) const {
    if (!itemTables().GetItemDBInfo(id)) return AddUnknownItem;
    if (isRune(id)) return CheckAddRuneToRuneBagValid(id, count);
    if (IsBagItemOverFlow()) return AddTooFull;
    if (!GetItemByID(id)) return GetEmptyItemGridNum() ? AddFits : AddNoCell;
    return tellIfStackFull(id, count) ? AddStackFull : AddFits;
}

ADDITEM_ERROR CItemMgr::CheckAddRuneToRuneBagValid(uint16_t id, int count) const {
    if (!isRune(id)) return AddUnknownItem;
    return GetRunesByID(id) && tellIfStackFull(id, count) ? AddStackFull : AddFits;
}

ADDITEM_ERROR CItemMgr::CheckAddBunchRuneToRuneBagValid(const std::vector<ItemInfo>& runes) const {
    for (ItemInfo rune : runes)
        if (ADDITEM_ERROR error = CheckAddRuneToRuneBagValid(rune.id, rune.count)) return error;
    return AddFits;
}

ADDITEM_ERROR CItemMgr::CheckAddBunchItemToBagValid(const std::vector<ItemInfo>& list) const {
    if (list.empty()) return AddFits;
    std::vector<ItemInfo> runes, items;
    for (ItemInfo item : list) {
        if (!itemTables().GetItemDBInfo(item.id)) return AddUnknownItem;
        (isRune(item.id) ? runes : items).push_back(item);
    }
    if (ADDITEM_ERROR error = CheckAddBunchRuneToRuneBagValid(runes)) return error;
    if (IsBagItemOverFlow()) return AddTooFull;
    int cells = 0;
    for (ItemInfo item : items) {
        if (tellIfStackFull(item.id, item.count)) return AddStackFull;
        cells += !GetItemByID(item.id);
    }
    return cells > GetEmptyItemGridNum() ? AddNoCell : AddFits;
}

void CItemMgr::ShowAddItemErrorTip(ADDITEM_ERROR error, FormBase* screen) const {
    switch (error) {
        case AddNoCell: return tellNoCell(screen, screen && isInTown());
        case AddTooFull: return say(Texts::BagTooFull);
        case AddFits:
        case AddUnknownItem:
        case AddStackFull: return;  // the check has already shown a message
    }
}

bool CItemMgr::CheckItemIsFull(uint16_t id, int count, FormBase* screen) const {
    if (!itemTables().GetItemDBInfo(id)) return true;
    if (!isOwned(id)) return CheckBagGridIsFull(1, screen);
    return tellIfTooFull() || tellIfStackFull(id, count);
}

bool CItemMgr::CheckBunchItemsIsFull(const std::vector<ItemInfo>& items, FormBase* screen) const {
    if (items.empty()) return false;
    int cells = 0;
    for (ItemInfo item : items) {
        if (tellIfStackFull(item.id, item.count)) return true;
        cells += !isOwned(item.id);
    }
    return CheckBagGridIsFull(cells, screen);
}

bool CItemMgr::CheckBagGridIsFull(int cells, FormBase* screen) const {
    if (!IsPropsHouseBuilt() || tellIfTooFull()) return true;
    if (GetEmptyItemGridNum() >= cells) return false;
    tellNoCell(screen, isInTown());
    return true;
}

bool CItemMgr::judgeHeroIsFull(int heroes, FormBase* screen) const {
    return !HeroPlaces::ensureFree(heroes, screen);
}

bool CItemMgr::heroPropsFull(const std::vector<uint16_t>& items, int count, FormBase* screen) const {
    int newItems = 0;
    for (uint16_t item : items) {
        if (!isOwned(item))
            ++newItems;
        else if (tellIfStackFull(item, count))
            return true;
    }
    return CheckBagGridIsFull(std::min(count, newItems), screen);
}

bool CItemMgr::CheckHeroPropsIsFull(int hero, int count, FormBase* screen) const {
    if (hero > 0) return CheckItemIsFull(GetHeroPropMatchItemID(hero), count, screen);
    std::vector<uint16_t> all;
    for (auto [id, item] : heroProps()) all.push_back(item);
    return heroPropsFull(all, count, screen);
}

bool CItemMgr::CheckLimitHeroPropsIsFull(int count, FormBase* screen) const {
    const auto offer = GetMainPlayer()->GetReply<MSG_RESP_HEROAC_INFO>();
    std::vector<uint16_t> offered;
    for (const AC_Reward_Info& reward : Message::entries(offer.rewards, offer.rewardCount)) {
        uint16_t item = 0;
        if (reward.kind == RewardHero) item = GetHeroPropMatchItemID(reward.id);
        if (reward.kind == RewardItem && GetItemMatchHeroDBInfo(reward.id)) item = reward.id;
        if (item) offered.push_back(item);
    }
    return heroPropsFull(offered, count, screen);
}
