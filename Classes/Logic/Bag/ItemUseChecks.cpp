// The part of `ItemUse` that checks whether an item can be used now, and how many at once.
#include <algorithm>
#include <iterator>

#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/StaticDB_ST.h"
#include "Classes/Data/StaticDB_Uncharted.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Bag/HeroPlaces.h"
#include "Classes/Logic/Bag/ItemGifts.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Pets/Player_Pet.h"
#include "Classes/Logic/Player/Expeditions.h"
#include "Classes/Logic/Player/FullStores.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"

namespace {

enum : uint32_t {
    TextHighestLevelReached = 34148,
    TextSitDownFirst = 34369,
    TextTooManyRibbons = 42089,
    TextKeepForMoor = 990890
};

constexpr int32_t SandTableStaminaMax = 4000;

// Items that can't be used while their resource is full.
struct ResourceItem {
    E_ItemKind kind;
    int resource;
    E_UseItemError whenFull;
};
constexpr ResourceItem resourceItems[] = {
    {RibbonsKind, Resource::Ribbons, UseHonorFull},    {CoinsKind, Resource::Coins, UseMoneyFull},
    {DewKind, Resource::Dew, UseCrystalFull},          {ThanksKind, Resource::Thanks, UseMeritFull},
    {ReceiptsKind, Resource::Receipts, UseScoreFull},  {BlueInkKind, Resource::BlueInk, UseBlueEssenceFull},
    {RedInkKind, Resource::RedInk, UseRedEssenceFull},
};

// Returns null if items of this kind give no resource, or one without a limit.
const ResourceItem* resourceItem(int32_t kind) {
    const auto row = std::ranges::find(resourceItems, kind, &ResourceItem::kind);
    return row == std::end(resourceItems) ? nullptr : row;
}

uint8_t sandTableMaxLevel() { return uint8_t(StaticDB_ST::Instance()->GetSandTableLvl(INT32_MAX)); }

CItemMgr& bag() { return *CItemMgr::Instance(); }

}  // namespace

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

bool ItemUse::hasNewToOpen() {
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
        if (!bag().GetEmptyItemGridNum()) return bag().canGrow() ? UseNoCell : UseNoCellEver;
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
    const bool canBuyPlace = HeroPlaces::canBuy();
    if (givesPlace) return canBuyPlace ? 0 : UseNoHeroPlaceEver;
    if (player->GetEmptyHeroGridNum()) return 0;
    return canBuyPlace ? UseNoHeroPlace : UseNoHeroPlaceEver;
}

// Checks what items of a kind give or need.
int ItemUse::checkKind(const T_ItemInfo& item) const {
    if (const ResourceItem* row = resourceItem(item.ItemType))
        return GetPlayerRes(row->resource).isFull() ? row->whenFull : 0;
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
    if (error > UseGift && error < UseNoSandTableLevel)
        return ItemGifts::ShowMultOpenErrorTip(ERROR_MULT_OPENGIFT(error - UseGift));
    for (const ResourceItem& row : resourceItems)
        if (row.whenFull == error)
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
