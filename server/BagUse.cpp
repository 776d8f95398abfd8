// Using, opening and selling items, and more cells for the bag.
#include <algorithm>
#include <map>
#include <stdexcept>

#include "Classes/Data/ItemFiles.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "engine/base/Random.h"
#include "server/Feature.h"
#include "server/Heroes.h"
#include "server/Pets.h"

namespace sample {

namespace {

struct BagSize {
    uint16_t bought = 0;  // cells that the player has bought so far
};
int cellsOf(Account& me) { return tables().freeBagCells() + me.get<BagSize>().bought; }

// The functions that features have installed for using items.
std::map<int32_t, UseThings> usesByWay;
std::map<uint16_t, UseThings> usesByItem;

// Returns the contents of `count` parcels. Some kinds of parcels give only one of their contents, at random.
// Heroes of a family that the player already has are left out then, unless the parcel contains nothing else.
std::vector<T_GiftInfo> unpack(Account& me, const T_Gift& parcel, int count) {
    std::vector<T_GiftInfo> things, fresh = parcel.contents;
    std::erase_if(fresh, [&](const T_GiftInfo& thing) {
        return thing.GiftType == GiftHero &&
               std::ranges::any_of(me.get<Heroes>().crew, [&](const Hero& hero) {
                   return familyOf(hero.kind) == familyOf(thing.id);
               });
    });
    const std::vector<T_GiftInfo>& choice = fresh.empty() ? parcel.contents : fresh;
    for (int i = 0; i < count; ++i)
        if (parcel.givesOnlyOne())
            things.push_back(choice[engine::randomInt() % choice.size()]);
        else
            things.insert(things.end(), parcel.contents.begin(), parcel.contents.end());
    return things;
}

// Gives the player the contents of opened parcels. The client adds the items in the message to its own
// counts. So they are put into the bag after the message: `put` then sends the new totals.
void open(Account& me, uint16_t parcel, const std::vector<T_GiftInfo>& things) {
    MSG_RESP_GETITEMGIFT m{};
    m.head = {2522};
    m.gift = parcel;
    m.left = countOf(me, parcel);
    std::map<uint16_t, int> items, pets;
    for (const T_GiftInfo& thing : things) {
        if (thing.GiftType == GiftItem) items[thing.id] += thing.Num;
        if (thing.GiftType == GiftPet) pets[thing.id] += thing.Num;
        if (thing.GiftType != GiftHero) continue;
        if (size_t(m.heroCount) == std::size(m.heroes)) {  // the other heroes follow in another record
            me.send(m);
            m.heroCount = 0;
        }
        m.heroes[m.heroCount++] = addHero(me, thing.id);
    }
    // Items and pets that don't fit into the record are given to the player all the same.
    for (auto [item, count] : items)
        if (size_t(m.itemCount) < std::size(m.items)) m.items[m.itemCount++] = {item, uint16_t(count)};
    for (auto [pet, count] : pets)
        if (size_t(m.petCount) < std::size(m.pets)) m.pets[m.petCount++] = {pet, uint16_t(count)};
    me.send(m);
    for (auto [pet, count] : pets)
        for (int i = 0; i < count; ++i) addPet(me, pet);
    for (auto [item, count] : items) put(me, item, count);
}

void confirm(Account& me, ItemInfo item, MSG_RESP_USEITEMINFO::Result result) {
    me.send(MSG_RESP_USEITEMINFO{{}, item, result});
}

// Opens parcels, and turns keepsakes into their hero. Returns false if the item is neither of these, or the
// player hasn't enough of it. If there is no free place for the new heroes, uses nothing and returns true.
bool unwrap(Account& me, ItemInfo item) {
    const T_ItemInfo* row = tables().GetItemDBInfo(item.id);
    const T_Gift* parcel = row ? giftIn(*row) : nullptr;
    const bool callsHero = row && row->ItemType == HeroKind;
    int heroes = 0;
    if (callsHero)
        heroes = item.count;
    else if (parcel)
        heroes = item.count * parcel->Herospace;
    if (heroes && heroes > freePlaces(me)) {
        put(me, item.id, 0);  // sends the unchanged count
        return true;
    }
    const bool isFull = parcel && !parcel->contents.empty();
    if ((!isFull && !callsHero) || !take(me, item.id, item.count)) return false;
    const T_GiftInfo hero{.GiftType = GiftHero, .id = uint16_t(row->Data), .Num = 1};  // the keepsake's hero
    open(me, item.id, isFull ? unpack(me, *parcel, item.count) : std::vector(item.count, hero));
    return true;
}

// Uses items that turn into money, such as bags of coins. Each is worth as much as its `Data` says.
void useMoney(Account& me, const MSG_REQUEST_USEITEM& m) {
    struct Worth {
        int32_t kind;
        Money money;
    };
    constexpr Worth worths[] = {
        {CoinsKind, Coins},         {DewKind, Dew},         {RibbonsKind, Ribbons},
        {KeepsakesKind, Keepsakes}, {ThanksKind, Thanks},   {SparksKind, Sparks},
        {ReceiptsKind, Receipts},   {BlueInkKind, BlueInk}, {RedInkKind, RedInk},
    };
    const ItemInfo item = m.items[0];
    const T_ItemInfo* row = tables().GetItemDBInfo(item.id);
    if (!row || row->shop_unsing_limit != UsedInBag || countOf(me, item.id) < item.count) return;
    const auto* worth = std::ranges::find(worths, row->ItemType, &Worth::kind);
    if (worth == std::end(worths)) return;
    useUp(me, item, m.way);
    earn(me, worth->money, int64_t(row->Data) * item.count);
}

void use(Account& me, const MSG_REQUEST_USEITEM& m) {
    const ItemInfo item = m.items[0];
    if (!m.count || !item.count) return;
    if (const auto installed = usesByWay.find(m.way); installed != usesByWay.end())
        return installed->second(me, m);
    if (m.way != UseOne && m.way != UseSeveral && m.way != UseGifts) return;
    if (unwrap(me, item)) return;
    if (const auto installed = usesByItem.find(item.id); installed != usesByItem.end())
        return installed->second(me, m);
    useMoney(me, m);
}

void sell(Account& me, const MSG_REQUEST_SELLITEM& m) {
    constexpr Money paidIn[] = {Coins, Coins, Dew, Ribbons, Keepsakes, RedInk, BlueInk};  // by `E_SellType`
    static_assert(std::size(paidIn) == SellTypes);
    const ItemInfo item = m.item;
    const T_ItemInfo* row = tables().GetItemDBInfo(item.id);
    if (!row || row->SellValue <= 0 || row->SellType >= std::size(paidIn)) return;
    if (!item.count || !take(me, item.id, item.count)) return;
    earn(me, paidIn[row->SellType], int64_t(row->SellValue) * item.count);
    confirm(me, item, MSG_RESP_USEITEMINFO::Sold);
}

void sellCells(Account& me) {  // message 2518
    uint16_t& bought = me.get<BagSize>().bought;
    const int cells = cellsOf(me);
    const T_BagGridInfo* next = tables().nextBagStep(cells);
    if (!next || !pay(me, Sparks, next->CostCash)) return;
    bought = uint16_t(bought + next->Name - cells);
    me.send(MSG_RESP_ADDITEMGRID{{}, int16_t(bought)});
}

}  // namespace

bool hasRoomFor(Account& me, const std::vector<ItemInfo>& items) {
    int cells = cellsOf(me);
    // Runes take no cell of the bag.
    const auto takesCell = [](uint16_t item) { return !tables().GetRunesLvlInfoById(item); };
    for (const auto& [item, count] : me.get<Bag>().counts) cells -= count && takesCell(item);
    for (ItemInfo item : items) {
        const int held = countOf(me, item.id);
        if (held + item.count > mostOf(item.id)) return false;
        cells -= !held && takesCell(item.id);
    }
    return cells >= 0;
}

void useUp(Account& me, ItemInfo item, int32_t way) {
    using Answer = MSG_RESP_USEITEMINFO;
    confirm(me, item, way == UseSeveral ? Answer::SeveralUsed : Answer::OneUsed);  // before the new count
    take(me, item.id, item.count);
}

void whenUsedBy(E_UseItem way, UseThings use) {
    if (!usesByWay.emplace(way, std::move(use)).second)
        throw std::logic_error("two features want things used by way " + std::to_string(way));
}

void whenUseRequested(uint16_t item, UseThings use) {
    if (!usesByItem.emplace(item, std::move(use)).second)
        throw std::logic_error("two features want item " + std::to_string(item));
}

void whenUsed(uint16_t item, std::function<void(Account&, int)> help) {
    whenUseRequested(item, [help = std::move(help)](Account& me, const MSG_REQUEST_USEITEM& m) {
        const ItemInfo things = m.items[0];
        if (countOf(me, things.id) < things.count) return;
        useUp(me, things, m.way);
        help(me, things.count);
    });
}

void InstallBagUse() {
    inRoleInfo([](Account& me, MSG_RESP_ROLEINFO& m) { m.bagCells = me.get<BagSize>().bought; });
    on(use);
    on(sell);
    on(2518, sellCells);
}

}  // namespace sample
