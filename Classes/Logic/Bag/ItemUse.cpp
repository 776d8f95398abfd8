#include "Classes/Logic/Bag/ItemUse.h"

#include <utility>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemGifts.h"
#include "Classes/Logic/Bag/ItemNews.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Net/RoleInfo.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "engine/base/Log.h"

namespace {

constexpr int FollowUp = 10'000;  // multiples are added to an item's id; see `itemOf`

// Places in the arguments of `AlertUseItem` and `ConfirmUseFromAlert`.
enum : size_t { ArgTarget = 0, ArgItem = 1, ArgWasAsked = 2 };

// Whether the calling screen opens again after the question about this item. For items of `PolishKind`
// it never does, even if they are listed here: see `ConfirmUseFromAlert`.
bool bringsScreenBack(int value) {
    switch (value) {
        case TrickTicket:
        case FriendsTicket:
        case GrumbleTicket:
        case ContestTicket:
        case TalentTea:
        case SweepTicket:
        case DoneStamp:
        case HeroPlaceItem:
        case DefenceTicket:
        case HeroBattleTicket:
        case TeamTicket:
        case StrongTea:
        case Best3Ticket:
        case OldPolish:
        case FinePolish:
        case ChestTicket: return true;
        default: return false;
    }
}

// Items whose count is lowered before the server answers, since the calling screen shows it at once.
bool isSpentAtOnce(int value) {
    return value == TalentTea || value == StrongTea || value == OldPolish || value == FinePolish;
}

std::map<int, std::function<void()>>& followUps() {
    static std::map<int, std::function<void()>> all;
    return all;
}

CItemMgr& bag() { return *CItemMgr::Instance(); }

void usePetItem(uint16_t id, uint16_t count) {
    if (IsPetGift(id))
        RequestUseItem(1, UsePetGift, {{id, count}});
    else
        RequestUseItem(0, UsePetItem, {{id, count}});
}

}  // namespace

PerAccount<ItemUse> playerItemUse;

void ItemUse::fill(const MSG_RESP_ROLEINFO& role) {
    m_limits[DoneStamp].used = role.itemUseLimit & 1;
    m_limits[NewTaskSlip].used = role.itemUseTimes;
}

// --- Limits of some items

bool ItemUse::IsItemUseUnLimit(uint16_t id) const {
    auto limit = m_limits.find(id);
    return limit == m_limits.end() || limit->second.used < limit->second.allowed;
}

int ItemUse::CanUseItem(uint16_t id) const {
    const ItemInfo* item = bag().GetItemByID(id);
    return item && IsItemUseUnLimit(id) ? item->count : 0;
}

void ItemUse::SetItemUseLimit(uint16_t id, uint8_t used) {
    auto limit = m_limits.find(id);
    if (limit != m_limits.end()) limit->second.used = used;
}

// Counts the use of an item with a daily limit. If a feature continues after the use, `value` isn't the
// item's id, and the use isn't counted: see `itemOf`.
void ItemUse::countUse(int value) {
    auto limit = m_limits.find(uint16_t(value));
    if (limit != m_limits.end()) ++limit->second.used;
}

// --- Using

uint16_t ItemUse::itemOf(int value) { return uint16_t(value > FollowUp ? value % FollowUp : value); }

void ItemUse::AlertUseItem(const std::vector<int64_t>& args, FormBase* screen) {
    if (args.size() <= ArgItem) return;
    const bool wasAsked = args.size() > ArgWasAsked && args[ArgWasAsked] == 1;
    if (int error = CheckUseItemValid(int(args[ArgItem]))) return AlertUseItemError(error, screen);
    if (wasAsked)
        ConfirmUseFromAlert(args);
    else
        Alerts::ask(AlertItemUse, args, screen);
}

bool ItemUse::ConfirmUseFromAlert(const std::vector<int64_t>& args) {
    if (args.size() <= ArgItem) return true;
    const int target = int(args[ArgTarget]), value = int(args[ArgItem]);
    const uint16_t id = itemOf(value);
    UseOneItem(target, id);
    countUse(value);
    if (isSpentAtOnce(value)) bag().takeOne(id);

    m_followedUp = value > FollowUp ? id : 0;
    if (auto follow = followUps().find(value); follow != followUps().end())
        follow->second();
    else if (isSpentAtOnce(value) || value > FollowUp)
        engine::log("item %d was used: nobody follows it up yet", value);
    const T_ItemInfo* item = itemTables().GetItemDBInfo(id);
    const bool isPolish = item && item->ItemType == PolishKind;
    if (isPolish) ItemNews::polished(target);
    m_pendingUse = 0;
    return !isPolish && bringsScreenBack(value);
}

void ItemUse::onUsed(int value, std::function<void()> follow) { followUps()[value] = std::move(follow); }

void ItemUse::UseOneItem(int target, uint16_t id) const {
    if (IsPetItem(id)) return usePetItem(id, 1);
    const bool isGift = playerItemGifts->IsBatchOpenGift(id);
    RequestUseItem(isGift ? 1 : target, isGift ? UseGifts : UseOne, {{id, 1}});
}

void ItemUse::BatchUseItem(uint16_t id, uint16_t count) {
    m_followedUp = 0;
    if (IsPetItem(id)) return usePetItem(id, count);
    RequestUseItem(count, UseSeveral, {{id, count}});
}

bool ItemUse::CloseUseItemAlertFrame(uint16_t id) {
    if (!m_pendingUse) return true;
    if (Alerts::shownKind() == AlertItemUse) {
        if (id && id != m_pendingUse) return false;
        Alerts::close();
    }
    m_pendingUse = 0;
    return true;
}

void ItemUse::RespUseItemInfo(const MSG_RESP_USEITEMINFO& m) {
    if (m.result != m.OneUsed && m.result != m.SeveralUsed) return ItemNews::used(m);
    // The battle or the sweep that has begun shows that the ticket was used.
    if (m.item.id == m_followedUp) {
        m_followedUp = 0;
        return;
    }
    const T_ItemInfo* item = itemTables().GetItemDBInfo(m.item.id);
    // The use of these items shows no message.
    if (!item || m.item.id == HeroPlaceItem || m.item.id == SweepTicket || item->ItemType == QuietKind)
        return;
    if (item->ItemType != TalentKind && item->ItemType != PolishKind) return ItemNews::used(m);
    say(GetItemDesc(m.item.id, m.item.count));
    if (item->ItemType == TalentKind) Screens::show("HeroTalentRefreshFrame");
}
