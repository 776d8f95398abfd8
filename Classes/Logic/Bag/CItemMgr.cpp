#include "Classes/Logic/Bag/CItemMgr.h"

#include <algorithm>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/Goods.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/ItemFiles.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/HeroPlaces.h"
#include "Classes/Logic/Bag/ItemNews.h"
#include "Classes/Logic/Bag/ItemsHeld.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/Message.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Net/RecruitRecords.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Signal.h"
#include "Classes/Platform/base/Texts.h"
#include "engine/base/FormatText.h"

namespace {
constexpr int LastCellPrice = 100;

enum : uint32_t { TextNoLuggageRoom = 34377, TextCellsAdded = 42321 };

void tellStackFull(const T_ItemInfo& item) {
    say(engine::formatText(GetTextInfo(Texts::CantCarryMore), GetTextInfo(uint32_t(item.NameId))));
}

bool isRune(const T_ItemInfo* item) { return item && item->GroupType == RuneGroup; }

void fillFrom(CItemMgr::Items& items, std::span<const ItemInfo> list) {
    // If the server's count is too high, the list ends with zeros.
    for (ItemInfo item : list)
        if (item.id) items[item.id] = item;
}

Signal<ItemInfo> counted;

}  // namespace

CItemMgr* CItemMgr::Instance() {
    static CItemMgr manager;
    return &manager;
}

void CItemMgr::Clear() {
    m_items.clear();
    m_runes.clear();
    m_new.clear();
    m_boughtCells = 0;
}

void CItemMgr::fill(const MSG_RESP_ROLEINFO& role) { m_boughtCells = int16_t(role.bagCells); }

// --- Changes of the contents

void CItemMgr::InitAllItem(const MSG_RESP_INITALLITEM& m) {
    fillFrom(m_items, Message::entries(m.items, m.count));
}

void CItemMgr::InitRunes(const MSG_RESP_INITRUNES& m) {
    fillFrom(m_runes, Message::entries(m.runes, m.count));
}

void CItemMgr::UpdateOneItem(ItemInfo item, bool refresh) {
    const T_ItemInfo* row = itemTables().GetItemDBInfo(item.id);
    if (row) item.count = std::min(item.count, row->StackNum);
    if (item.id == CallingCard) ItemNews::callingCards(item.count);

    Items& items = isRune(row) ? m_runes : m_items;
    const ItemInfo* owned = find(items, item.id);
    if (!owned || !owned->count || IsNewItem(item.id)) m_new[item.id] = item;
    items[item.id] = item;
    if (!item.count) {
        items.erase(item.id);
        m_new.erase(item.id);
    }
    if (refresh) counted(item);
}

void CItemMgr::takeOne(uint16_t id) {
    auto item = m_items.find(id);
    if (item != m_items.end() && item->second.count > 0) --item->second.count;
}

void CItemMgr::onCountChanged(std::function<void(ItemInfo)> refresh) { counted.listen(std::move(refresh)); }

// --- Look-ups

const ItemInfo* CItemMgr::find(const Items& items, uint16_t id) {
    auto item = items.find(id);
    return item == items.end() ? nullptr : &item->second;
}

int CItemMgr::GetItemNumByID(uint16_t id) const {
    if (const ItemInfo* item = GetItemByID(id)) return item->count;
    return isRune(itemTables().GetItemDBInfo(id)) ? GetRunesNumByID(id) : 0;
}

int CItemMgr::GetRunesNumByID(uint16_t id) const {
    const ItemInfo* rune = GetRunesByID(id);
    return rune ? rune->count : 0;
}

void CItemMgr::GetRunes(std::vector<ItemInfo>& runes) const {
    runes.clear();
    for (const auto& [id, rune] : m_runes) runes.push_back(rune);
}

void CItemMgr::GetItemByTypeID(uint8_t group, std::vector<ItemInfo>& items) const {
    items.clear();
    for (const auto& [id, item] : m_items)
        if (const T_ItemInfo* row = itemTables().GetItemDBInfo(id); row && row->GroupType == group)
            items.push_back(item);
}

void CItemMgr::GetItemByItemType(int32_t kind, std::vector<ItemInfo>& items) const {
    items.clear();
    for (const auto& [id, item] : m_items)
        if (const T_ItemInfo* row = itemTables().GetItemDBInfo(id); row && row->ItemType == kind)
            items.push_back(item);
}

// --- Cells

int CItemMgr::freeCells() {
    int free = 0;
    for (const T_BagGridInfo& step : itemTables().bagSteps())
        if (step.CostCash == 0) free = step.Name;
    return free;
}

int CItemMgr::maxCells() {
    int most = 0;
    for (const T_BagGridInfo& step : itemTables().bagSteps()) most = std::max(most, int(step.Name));
    return most;
}

int CItemMgr::GetItemGridNum() const {
    return std::clamp(m_boughtCells + freeCells(), 0, std::max(maxCells(), freeCells()));
}

int CItemMgr::GetUnlockedItemGridCost() const {
    const T_BagGridInfo* next = nullptr;
    for (const T_BagGridInfo& step : itemTables().bagSteps())
        if (step.Name > GetItemGridNum() && (!next || step.Name <= next->Name)) next = &step;
    return next ? next->CostCash : LastCellPrice;
}

void CItemMgr::ReqUnLockItemGrid(FormBase* screen) const { offerCells(screen, true); }

void CItemMgr::offerCells(FormBase* screen, bool pay) const {
    if (GetItemGridNum() >= maxCells()) return say(Texts::BagFull);
    if (!pay) return say(Texts::BagTooFull);
    PaidActions::ask(PayCredits, GetUnlockedItemGridCost(), PayBagCells, {}, screen);
}

void CItemMgr::RespAddItemGrid(const MSG_RESP_ADDITEMGRID& message) {
    say(TextCellsAdded);
    m_boughtCells = message.cells;
    ItemNews::cellsBought();
}

bool CItemMgr::IsPropsHouseBuilt() {
    if (GetMainPlayer()->IsBuilt(Houses::LuggageRoom)) return true;
    say(TextNoLuggageRoom);
    return false;
}

// --- Does it fit?

bool CItemMgr::stackFull(uint16_t id, int more) const {
    const T_ItemInfo* item = itemTables().GetItemDBInfo(id);
    return item && more + GetItemNumByID(id) > item->StackNum;
}

ADDITEM_ERROR CItemMgr::CheckAddItemToBagValid(uint16_t id, int count) const {
    const T_ItemInfo* item = itemTables().GetItemDBInfo(id);
    if (!item) return AddUnknownItem;
    if (isRune(item)) return CheckAddRuneToRuneBagValid(id, count);
    if (IsBagItemOverFlow()) return AddTooFull;
    if (!GetItemByID(id)) return GetEmptyItemGridNum() ? AddFits : AddNoCell;
    if (!stackFull(id, count)) return AddFits;
    tellStackFull(*item);
    return AddStackFull;
}

ADDITEM_ERROR CItemMgr::CheckAddRuneToRuneBagValid(uint16_t id, int count) const {
    const T_ItemInfo* rune = itemTables().GetItemDBInfo(id);
    if (!isRune(rune)) return AddUnknownItem;
    if (!GetRunesByID(id) || !stackFull(id, count)) return AddFits;
    tellStackFull(*rune);
    return AddStackFull;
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
        (isRune(itemTables().GetItemDBInfo(item.id)) ? runes : items).push_back(item);
    }
    if (ADDITEM_ERROR error = CheckAddBunchRuneToRuneBagValid(runes)) return error;
    if (IsBagItemOverFlow()) return AddTooFull;
    int cells = 0;
    for (ItemInfo item : items) {
        if (stackFull(item.id, item.count)) {
            tellStackFull(*itemTables().GetItemDBInfo(item.id));
            return AddStackFull;
        }
        cells += !GetItemByID(item.id);
    }
    return cells > GetEmptyItemGridNum() ? AddNoCell : AddFits;
}

void CItemMgr::ShowAddItemErrorTip(ADDITEM_ERROR error, FormBase* screen) const {
    switch (error) {
        case AddNoCell:
            return offerCells(screen, screen && GameLogic::Instance()->GetState() == StateMainCity);
        case AddTooFull: return say(Texts::BagTooFull);
        case AddFits:
        case AddUnknownItem:
        case AddStackFull: return;
    }
}

bool CItemMgr::CheckItemIsFull(uint16_t id, int count, FormBase* screen) const {
    const T_ItemInfo* item = itemTables().GetItemDBInfo(id);
    if (!item) return true;
    if (!isOwned(id)) return CheckBagGridIsFull(1, screen);
    if (IsBagItemOverFlow()) {
        say(Texts::BagTooFull);
        return true;
    }
    if (!stackFull(id, count)) return false;
    tellStackFull(*item);
    return true;
}

bool CItemMgr::CheckBunchItemsIsFull(const std::vector<ItemInfo>& items, FormBase* screen) const {
    if (items.empty()) return false;
    int cells = 0;
    for (ItemInfo item : items) {
        if (stackFull(item.id, item.count)) {
            tellStackFull(*itemTables().GetItemDBInfo(item.id));
            return true;
        }
        cells += !isOwned(item.id);
    }
    return CheckBagGridIsFull(cells, screen);
}

bool CItemMgr::CheckBagGridIsFull(int cells, FormBase* screen) const {
    if (!IsPropsHouseBuilt()) return true;
    if (IsBagItemOverFlow()) {
        say(Texts::BagTooFull);
        return true;
    }
    if (GetEmptyItemGridNum() >= cells) return false;
    offerCells(screen, GameLogic::Instance()->GetState() == StateMainCity);
    return true;
}

bool CItemMgr::judgeHeroIsFull(int heroes, FormBase* screen) const {
    return !HeroPlaces::ensureFree(heroes, screen);
}

bool CItemMgr::heroPropsFull(const std::vector<uint16_t>& items, int count, FormBase* screen) const {
    int unknown = 0;
    for (uint16_t item : items) {
        if (!isOwned(item)) {
            ++unknown;
        } else if (stackFull(item, count)) {
            tellStackFull(*itemTables().GetItemDBInfo(item));
            return true;
        }
    }
    return CheckBagGridIsFull(std::min(count, unknown), screen);
}

bool CItemMgr::CheckHeroPropsIsFull(int hero, int count, FormBase* screen) const {
    if (hero >= 1) return CheckItemIsFull(GetHeroPropMatchItemID(hero), count, screen);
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

int itemsHeld(int32_t item) { return CItemMgr::Instance()->GetItemNumByID(uint16_t(item)); }
