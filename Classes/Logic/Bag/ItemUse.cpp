#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Logic/Player/FullStores.h"

#include <algorithm>

#include "Classes/Data/Goods.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/StaticDB_ST.h"
#include "Classes/Data/StaticDB_Uncharted.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Bag/HeroPlaces.h"
#include "Classes/Logic/Bag/ItemGifts.h"
#include "Classes/Logic/Bag/ItemNews.h"
#include "Classes/Logic/Pets/Player_Pet.h"
#include "Classes/Logic/Player/Expeditions.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "engine/base/Log.h"

namespace {

enum : uint32_t {
    TextHighestLevelReached = 34148,
    TextSitDownFirst = 34369,
    TextTooManyRibbons = 42089,
    TextKeepForMoor = 990890
};

constexpr int FollowUp = 10'000;  // multiples are added to an item's id; see `itemOf`

constexpr int32_t SandTableStaminaMax = 4000;

// Places in the arguments of `AlertUseItem` and `ConfirmUseFromAlert`.
enum : size_t { ArgTarget = 0, ArgItem = 1, ArgWasAsked = 2 };

// Kinds of items that E_ItemKind doesn't name. The tables have no items of these kinds.
constexpr int32_t QuietKind = 28, CountedKind = 77;

// Items that can't be used while their resource is full.
struct ResourceItem {
    E_ItemKind kind;
    int resource;
    E_UseItemError error;  // what is returned if the resource is full
};
constexpr ResourceItem resourceItems[] = {
    {RibbonsKind, Resource::Ribbons, UseHonorFull},    {CoinsKind, Resource::Coins, UseMoneyFull},
    {DewKind, Resource::Dew, UseCrystalFull},          {ThanksKind, Resource::Thanks, UseMeritFull},
    {ReceiptsKind, Resource::Receipts, UseScoreFull},  {BlueInkKind, Resource::BlueInk, UseBlueEssenceFull},
    {RedInkKind, Resource::RedInk, UseRedEssenceFull},
};
const ResourceItem* resourceItem(int32_t kind) {
    auto row = std::find_if(std::begin(resourceItems), std::end(resourceItems),
                            [=](const ResourceItem& r) { return r.kind == kind; });
    return row == std::end(resourceItems) ? nullptr : row;
}

uint8_t sandTableMaxLevel() { return uint8_t(StaticDB_ST::Instance()->GetSandTableLvl(INT32_MAX)); }

// Whether the calling screen opens again after the question about this item. The result for `PolishKind`
// isn't used.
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

void ItemUse::SetItemUseLimit(uint16_t id, bool add) {
    auto limit = m_limits.find(id);
    if (limit != m_limits.end()) limit->second.used = add ? uint8_t(limit->second.used + 1) : uint8_t(0);
}

// --- Can it be used?

int ItemUse::ResourceOfUse(const T_ItemInfo& item) {
    if (item.ItemType == KeepsakesKind) return Resource::Keepsakes;
    if (item.ItemType == SparksKind) return Resource::Sparks;
    const ResourceItem* row = resourceItem(item.ItemType);
    return row ? row->resource : 0;
}

bool ItemUse::IsItemResourceFull(uint16_t id) {
    const T_ItemInfo* item = itemTables().GetItemDBInfo(id);
    const ResourceItem* row = item ? resourceItem(item->ItemType) : nullptr;
    const bool isInk = row && (row->kind == BlueInkKind || row->kind == RedInkKind);
    return row && !isInk && GetPlayerRes(row->resource).isFull();
}

int ItemUse::toOpen() const {
    int count = 0;
    for (const auto& [id, item] : bag().GetItems()) {
        const T_ItemInfo* row = itemTables().GetItemDBInfo(id);
        if (!item.count || !row || row->shop_unsing_limit != UsedInBag) continue;
        const bool opens = GetItemLogicType(id) == LogicParcel || ResourceOfUse(*row);
        if (opens && !CheckUseItemValid(id)) count += item.count;
    }
    return count;
}

bool ItemUse::waitToBeOpened() {
    const int count = toOpen();
    m_seen = std::min(m_seen, count);
    return count > m_seen;
}

int ItemUse::CheckUseItemValid(int value) const {
    const uint16_t id = itemOf(value);
    const T_ItemInfo* item = itemTables().GetItemDBInfo(id);
    if (!item) return UseNotToday;
    if (!bag().GetItemNumByID(id)) return UseNotOwned;
    if (!IsItemUseUnLimit(id)) return UseNotToday;
    if (playerItemGifts->IsBatchOpenGift(id)) {
        if (int error = playerItemGifts->checkMultiOpen(item->GiftId, 1)) return UseGift + error;
    } else if (item->GroupType == ParcelGroup || item->GroupType == InscriptionGroup ||
               item->ItemType == HeroSkinKind) {
        if (bag().IsBagItemOverFlow()) return UseBagTooFull;
        if (!bag().GetEmptyItemGridNum())
            return bag().GetItemGridNum() < CItemMgr::maxCells() ? UseNoCell : UseNoCellEver;
    }
    if (int error = checkPlaces(*item)) return error;
    return checkKind(*item);
}

// Checks items that turn into a hero or give a place for one.
int ItemUse::checkPlaces(const T_ItemInfo& item) const {
    const Player* player = GetMainPlayer();
    const bool givesHero = CheckItemHaveHero(item.Id), givesPlace = item.ItemType == MorePlacesKind;
    if (!givesHero && !givesPlace) return 0;
    if (!player->IsBuilt(Houses::CallingBell)) return UseNoAltar;
    const bool more = HeroPlaces::canBuy();
    if (givesPlace) return more ? 0 : UseNoHeroPlaceEver;
    if (player->GetEmptyHeroGridNum()) return 0;
    return more ? UseNoHeroPlace : UseNoHeroPlaceEver;
}

int ItemUse::checkKind(const T_ItemInfo& item) const {
    if (const ResourceItem* row = resourceItem(item.ItemType))
        return GetPlayerRes(row->resource).isFull() ? row->error : 0;
    switch (item.ItemType) {
        case UnchartedStaminaKind: {
            if (!unchartedProgress().isActive) return UseUnchartedClosed;
            const UnchartedSettings* rules = StaticDB_Uncharted::Instance()->GetMightLim();
            return rules && unchartedProgress().stamina >= rules->AfLim ? UseUnchartedFull : 0;
        }
        case SandTableExpKind:
            if (!sandTableProgress().IsActive()) return UseSandTableClosed;
            return sandTableProgress().level >= sandTableMaxLevel() ? UseSandTableDone : 0;
        case SandTableStaminaKind:
            if (!sandTableProgress().IsActive()) return UseSandTableClosed;
            if (!StaticDB_ST::Instance()->GetSTLvlInfo(sandTableProgress().level)) return UseNoSandTableLevel;
            return sandTableProgress().stamina >= SandTableStaminaMax ? UseStaminaFull : 0;
        case PetEggKind:
            return Player_Pet::Instance()->GetPetEggRemainNum(item.Quality) > 0 ? 0 : UseNoEggPlace;
        default: return 0;
    }
}

void ItemUse::AlertUseItemError(int error, FormBase* screen) const {
    if (error > UseGift && error < 2 * UseGift)
        return ItemGifts::ShowMultOpenErrorTip(ERROR_MULT_OPENGIFT(error - UseGift));
    for (const ResourceItem& row : resourceItems)
        if (row.error == error)
            return row.resource == Resource::Ribbons ? say(TextTooManyRibbons) : sayResFull(row.resource);
    switch (E_UseItemError(error)) {
        case UseNoCell: return bag().ReqUnLockItemGrid(screen);
        case UseNoCellEver: return say(Texts::BagFull);
        case UseNoHeroPlace: return FunctionHelp::WantToDo(HelpHeroPlace, screen);
        case UseNoHeroPlaceEver: return Alerts::ask(AlertNoHeroPlace, {}, screen);
        case UseUnchartedFull:
        case UseStaminaFull: return say(Texts::StaminaFull);
        case UseUnchartedClosed: return say(TextKeepForMoor);
        case UseSandTableDone: return say(TextHighestLevelReached);
        case UseSandTableClosed: return say(TextSitDownFirst);
        case UseNoEggPlace: return say(Texts::NoEggPlace);
        case UseNoAltar: return say(Texts::NeedsBell);
        case UseBagTooFull: return say(Texts::BagTooFull);
        case UseNotOwned:
        case UseNotToday:
        case UseNoSandTableLevel: return;
        case UseMoneyFull:
        case UseCrystalFull:
        case UseHonorFull:
        case UseMeritFull:
        case UseScoreFull:
        case UseBlueEssenceFull:
        case UseRedEssenceFull:
        case UseGift: return;  // handled above
    }
}

// --- Using

uint16_t ItemUse::itemOf(int value) { return uint16_t(value > FollowUp ? value % FollowUp : value); }

void ItemUse::AlertUseItem(const std::vector<int64_t>& args, FormBase* screen) {
    if (args.size() <= ArgItem) return;
    const bool wasAsked = args.size() > ArgWasAsked && args[ArgWasAsked] == 1;
    if (int error = CheckUseItemValid(uint16_t(args[ArgItem]))) return AlertUseItemError(error, screen);
    if (wasAsked)
        ConfirmUseFromAlert(args);
    else
        Alerts::ask(AlertItemUse, args, screen);
}

bool ItemUse::ConfirmUseFromAlert(const std::vector<int64_t>& args) {
    if (args.size() <= ArgItem) return true;
    const int target = args[ArgTarget], value = args[ArgItem];
    const uint16_t id = itemOf(value);
    UseOneItem(target, id);
    SetItemUseLimit(uint16_t(value), true);
    if (isSpentAtOnce(value)) bag().takeOne(id);

    bool back = bringsScreenBack(value);
    if (auto follow = followUps().find(value); follow != followUps().end())
        follow->second();
    else if (isSpentAtOnce(value) || value > FollowUp)
        engine::log("item %d was used: nobody follows it up yet", value);
    const T_ItemInfo* item = itemTables().GetItemDBInfo(id);
    if (item && item->ItemType == PolishKind) {
        ItemNews::polished(target);
        back = false;
    }
    m_pendingUse = 0;
    return back;
}

void ItemUse::onUsed(int value, std::function<void()> follow) { followUps()[value] = std::move(follow); }

void ItemUse::UseOneItem(int target, uint16_t id) const {
    if (IsPetItem(id)) return usePetItem(id, 1);
    const bool isGift = playerItemGifts->IsBatchOpenGift(id);
    RequestUseItem(isGift ? 1 : target, isGift ? UseGifts : UseOne, {{id, 1}});
}

void ItemUse::BatchUseItem(uint16_t id, uint16_t count) const {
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
    const T_ItemInfo* item = itemTables().GetItemDBInfo(m.item.id);
    if (!item || m.item.id == HeroPlaceItem || m.item.id == SweepTicket || item->ItemType == QuietKind)
        return;
    if (item->ItemType != TalentKind && item->ItemType != PolishKind) return ItemNews::used(m);
    say(GetItemDesc(m.item.id, m.item.count));
    if (item->ItemType == TalentKind) Screens::show("HeroTalentRefreshFrame");
}

// --- How many at once

int ItemUse::CheckBatchUseItem(uint16_t id) const {
    const ItemInfo* owned = bag().GetItemByID(id);
    const T_ItemInfo* item = itemTables().GetItemDBInfo(id);
    if (!owned || !owned->count || !item || !item->Data || item->shop_unsing_limit != UsedInBag) return -1;
    const int count = owned->count;
    if (const ResourceItem* row = resourceItem(item->ItemType)) {
        const PlayerResource held = GetPlayerRes(row->resource);
        return held.isFull() ? -1 : std::min(itemsToFill(held.room(), item->Data), count);
    }
    switch (item->ItemType) {
        case KeepsakesKind:
        case SparksKind:
        case QuietKind:
        case CountedKind: return count;
        case SandTableExpKind: {
            const SandTableProgress& player = sandTableProgress();
            if (!player.IsActive() || player.level >= sandTableMaxLevel()) return -1;
            const int32_t most = StaticDB_ST::Instance()->GetSTLExpByLvl(sandTableMaxLevel());
            return std::min(itemsToFill(most - player.exp, item->Data), count);
        }
        case PetEggKind: return std::min(Player_Pet::Instance()->GetPetEggRemainNum(item->Quality), count);
        default: return -1;
    }
}
