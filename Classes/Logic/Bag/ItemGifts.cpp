#include "Classes/Logic/Bag/ItemGifts.h"

#include <algorithm>
#include <utility>

#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/ItemFiles.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemNews.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Pets/Player_Pet.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/NetCenter/PetsMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"

namespace {

enum : uint32_t { TextTooFewBeds = 34617, TextTooManyInside = 34624, TextTooManyEggs = 34747 };

// Returns the sum, or the highest count that messages can contain if the sum is above it.
uint16_t sum(int held, int more) { return uint16_t(std::min(held + more, UINT16_MAX)); }

void addPets(Counted pets) {
    MSG_RESP_UPDATE_PETINFO m{};
    Player* player = GetMainPlayer();
    if (const MSG_RESP_PETINFO_TEMP* owned = player->GetPetInfoById(pets.id)) {
        m.pet = *owned;
        m.pet.cards = sum(owned->cards, pets.count);
    } else {
        // The first copy is the pet itself, the other copies count towards its next level.
        m.pet.id = pets.id;
        m.pet.cards = uint16_t(std::max(pets.count - 1, 0));
        m.pet.level = 1;
    }
    player->Server_RespUpdatePetInfo(m);
}

void addHeroes(const MSG_RESP_GETITEMGIFT& m) {
    for (const MSG_RESP_HEROINFO_TEMPEX& hero : Message::entries(m.heroes, m.heroCount))
        GetMainPlayer()->SetHeroListData(hero);
}

CItemMgr& bag() { return *CItemMgr::Instance(); }

// Whether a player can open several of these gifts at once. False for null.
bool canOpenSeveral(const T_Gift* gift) { return gift && gift->Whether && !gift->contents.empty(); }

}  // namespace

PerAccount<ItemGifts> playerItemGifts;

bool ItemGifts::IsBatchOpenGift(uint16_t id) const {
    const ItemInfo* owned = bag().GetItemByID(id);
    const T_ItemInfo* item = itemTables().GetItemDBInfo(id);
    return owned && owned->count && item && canOpenSeveral(giftIn(*item));
}

ERROR_MULT_OPENGIFT ItemGifts::checkMultiOpen(uint16_t gift, int count) const {
    if (count == 0) return GiftNone;
    const T_Gift* found = GetGiftInfo(gift);
    if (!canOpenSeveral(found)) return GiftNotSeveral;
    const T_Gift& row = *found;
    const Player* player = GetMainPlayer();
    if (row.Herospace > 0 && !player->IsBuilt(Houses::CallingBell)) return GiftNoAltar;
    if (player->GetEmptyHeroGridNum() < count * row.Herospace) return GiftNoHeroPlace;
    if (row.Eggspace && Player_Pet::Instance()->GetPetEggMinRemainNum() < count * row.Eggspace)
        return GiftNoEggPlace;

    bool takesCells = false;
    int newItems = 0;
    for (const T_GiftInfo& content : row.contents) {
        if (content.GiftType != GiftItem || !itemTables().GetItemDBInfo(content.id)) continue;
        if (bag().stackFull(content.id, count * content.Num)) return GiftStackFull;
        if (GetItemLogicType(content.id) == LogicRune) continue;
        takesCells = true;
        newItems += !bag().GetItemByID(content.id);
    }
    if (takesCells && bag().IsBagItemOverFlow()) return GiftBagTooFull;
    // A gift may give only some of its contents: `Unchanged` and `Change` limit how many cells it takes.
    const int cells = std::max(std::min(newItems, row.Unchanged + row.Change * (count - 1)), 0);
    if (bag().GetEmptyItemGridNum() >= cells) return GiftOpens;
    return bag().canGrow() ? GiftNoCell : GiftNoCellEver;
}

void ItemGifts::ShowMultOpenErrorTip(ERROR_MULT_OPENGIFT error) {
    switch (error) {
        case GiftOpens:
        case GiftNone:
        case GiftNotSeveral: return;
        case GiftNoHeroPlace: return say(TextTooFewBeds);
        case GiftNoCell:
        case GiftBagTooFull: return say(Texts::BagTooFull);
        case GiftStackFull: return say(TextTooManyInside);
        case GiftNoEggPlace: return say(TextTooManyEggs);
        case GiftNoCellEver: return say(Texts::BagFull);
        case GiftNoAltar: return say(Texts::NeedsBell);
    }
}

int ItemGifts::CheckBatchOpenGift(uint16_t id) const {
    const ItemInfo* owned = bag().GetItemByID(id);
    const T_ItemInfo* item = itemTables().GetItemDBInfo(id);
    if (!owned || owned->count <= 1 || !item || !item->GiftId) return -1;
    const int count = std::min<int>(owned->count, MostAtOnce);
    return checkMultiOpen(item->GiftId, count) == GiftOpens ? count : -1;
}

ERROR_MULT_OPENGIFT ItemGifts::BatchOpenGift(uint16_t id, uint16_t count) const {
    if (!count) return GiftNone;
    if (!IsBatchOpenGift(id)) return GiftNotSeveral;
    if (ERROR_MULT_OPENGIFT error = checkMultiOpen(itemTables().GetItemDBInfo(id)->GiftId, count)) {
        ShowMultOpenErrorTip(error);
        return error;
    }
    if (IsPetItem(id))
        playerItemUse->BatchUseItem(id, count);
    else
        RequestUseItem(1, UseGifts, {{id, count}});
    return GiftOpens;
}

bool ItemGifts::AutoOpenGift(uint16_t id, uint16_t count) {
    if (BatchOpenGift(id, count) != GiftOpens) return false;
    openedAtOnce = count;
    autoOpening = true;
    m_isBatchAwaited = true;
    return true;
}

void ItemGifts::RespGetGiftItem(const MSG_RESP_GETITEMGIFT& m) {
    addHeroes(m);
    constexpr bool automatic = false;
    ItemNews::giftOpened(m, automatic);
}

// The message has the added amounts, not the new totals.
void ItemGifts::RespGetGiftItemEx(const MSG_RESP_GETITEMGIFT& m) {
    Player* player = GetMainPlayer();
    Player_Pet* eggs = Player_Pet::Instance();
    for (ItemInfo item : Message::entries(m.items, m.itemCount)) {
        if (!itemTables().GetItemDBInfo(item.id)) continue;
        bag().setCount({item.id, sum(bag().GetItemNumByID(item.id), item.count)});
    }
    for (Counted egg : Message::entries(m.eggs, m.eggCount))
        eggs->Server_RespUpdatePetEggInfo({{}, {egg.id, sum(eggs->GetPetEggNum(egg.id), egg.count)}});
    for (Counted chips : Message::entries(m.chips, m.chipCount))
        player->Server_RespUpdateHeroManual(
            {{}, {chips.id, sum(player->GetHeroManualChip(chips.id), chips.count)}});
    for (Counted pets : Message::entries(m.pets, m.petCount)) addPets(pets);
    addHeroes(m);

    ItemNews::giftOpened(m, std::exchange(m_isBatchAwaited, false));
}
