#include "Classes/Logic/Bag/CItemMgr.h"

#include <algorithm>
#include <span>

#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Logic/Bag/ItemNews.h"
#include "Classes/Logic/Bag/ItemsHeld.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/Message.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Net/RoleInfo.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Signal.h"
#include "Classes/Platform/base/Texts.h"

namespace {

constexpr int LastCellPrice = 100;  // if the table has no further step

enum : uint32_t { TextNoLuggageRoom = 34377, TextCellsAdded = 42321 };

bool isRune(uint16_t item) { return GetItemLogicType(item) == LogicRune; }

void fillFrom(CItemMgr::Items& items, std::span<const ItemInfo> list) {
    // If the server's count is too high, the list ends with zeros.
    for (ItemInfo item : list)
        if (item.id) items[item.id] = item;
}

// Returns the items for whose row in the table `fits` is true.
template <class Fits>
std::vector<ItemInfo> itemsWhose(const CItemMgr::Items& items, Fits fits) {
    std::vector<ItemInfo> found;
    for (const auto& [id, item] : items)
        if (const T_ItemInfo* row = itemTables().GetItemDBInfo(id); row && fits(*row)) found.push_back(item);
    return found;
}

Signal<ItemInfo> countChanged;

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

void CItemMgr::UpdateOneItem(ItemInfo item) {
    setCount(item);
    countChanged({item.id, uint16_t(GetItemNumByID(item.id))});
}

void CItemMgr::setCount(ItemInfo item) {
    const T_ItemInfo* row = itemTables().GetItemDBInfo(item.id);
    if (row) item.count = std::min(item.count, row->StackNum);
    if (item.id == CallingCard) ItemNews::callingCards(item.count);

    Items& items = isRune(item.id) ? m_runes : m_items;
    if (!item.count) {
        items.erase(item.id);
        m_new.erase(item.id);
        return;
    }
    const ItemInfo* owned = find(items, item.id);  // `takeOne` may have left it with a count of 0
    if (!owned || !owned->count) m_new.insert(item.id);
    items[item.id] = item;
}

void CItemMgr::takeOne(uint16_t id) {
    auto item = m_items.find(id);
    if (item != m_items.end() && item->second.count > 0) --item->second.count;
}

void CItemMgr::onCountChanged(std::function<void(ItemInfo)> refresh) {
    countChanged.listen(std::move(refresh));
}

// --- Look-ups

const ItemInfo* CItemMgr::find(const Items& items, uint16_t id) {
    auto item = items.find(id);
    return item == items.end() ? nullptr : &item->second;
}

int CItemMgr::GetItemNumByID(uint16_t id) const {
    if (const ItemInfo* item = GetItemByID(id)) return item->count;
    return isRune(id) ? GetRunesNumByID(id) : 0;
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
    items = itemsWhose(m_items, [=](const T_ItemInfo& row) { return row.GroupType == group; });
}

void CItemMgr::GetItemByItemType(int32_t kind, std::vector<ItemInfo>& items) const {
    items = itemsWhose(m_items, [=](const T_ItemInfo& row) { return row.ItemType == kind; });
}

// --- Cells. A step's `Name` is the number of cells that the bag has after the step.

int CItemMgr::maxCells() {
    int most = 0;
    for (const T_BagGridInfo& step : itemTables().bagSteps()) most = std::max(most, int(step.Name));
    return most;
}

int CItemMgr::GetItemGridNum() const {
    return std::clamp(m_boughtCells + itemTables().freeBagCells(), 0, maxCells());
}

int CItemMgr::GetUnlockedItemGridCost() const {
    const T_BagGridInfo* next = itemTables().nextBagStep(GetItemGridNum());
    return next ? next->CostCash : LastCellPrice;
}

void CItemMgr::ReqUnLockItemGrid(FormBase* screen) const {
    if (!canGrow()) return say(Texts::BagFull);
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

int itemsHeld(int32_t item) { return CItemMgr::Instance()->GetItemNumByID(uint16_t(item)); }
