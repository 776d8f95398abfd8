#include "server/Bag.h"

#include <algorithm>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "server/Feature.h"
#include "server/Heroes.h"

namespace sample {

namespace {

// Ids of the lines of verses, and of runes.
constexpr uint16_t lineOf(int verse, int line, int level) {
    return uint16_t(3'000 + 100 * verse + 10 * line + level);
}
constexpr uint16_t runeOf(int kind, int level) { return uint16_t(4'000 + 10 * kind + level); }

// What Tilda has besides the items of all players who begin rich.
constexpr ItemInfo TildasItems[] = {
    {FamilyCrest, 10},    {OldPhotograph, 3},   {SurpriseParcel, 2},  {HerosTrunk, 2},
    {MarketBasket, 25},   {OldPolish, 2},       {FinePolish, 3},      {lineOf(1, 1, 1), 9},
    {lineOf(1, 2, 1), 6}, {lineOf(1, 3, 1), 2}, {lineOf(2, 1, 1), 4}, {lineOf(1, 1, 5), 1},
    {lineOf(1, 2, 5), 1}, {lineOf(1, 3, 5), 1}, {lineOf(1, 4, 5), 1}, {runeOf(1, 1), 7},
    {runeOf(2, 2), 1},
};

void set(Account& me, uint16_t item, int count) {
    uint16_t& held = me.get<Bag>().counts[item];
    held = uint16_t(std::clamp(count, 0, mostOf(item)));
    me.send(MSG_RESP_UPDATEONEITEM{{}, {item, held}});
}

}  // namespace

Bag::Bag(Account& owner) {
    if (owner.begins.level < RichLevel)
        counts = {{Hourglass5, 3}, {TrailSnack, 1}};
    else
        counts = {{Hourglass5, 10},
                  {Hourglass15, 5},
                  {TrailSnack, 2},
                  {Megaphone, 5},
                  {TealPaintPot, 3},
                  {WishingPenny, 3},
                  {NamePlate, 1},
                  {ClubTicket, 1},
                  {TalentTea, 5},
                  {SweepTicket, 10},
                  {DefenceTicket, 2},
                  {OldRecipe, 40},
                  {ThumbedBook, 30},
                  {LoosePage, 40},
                  {CallingCard, 6},
                  {keepsakeOf(MartaRye), 4},
                  {keepsakeOf(TamParcel), 8}};
    if (owner.userId == Climber) counts[MorningBell] = 15;  // awakens her first hero
    if (owner.userId == Tilda)
        for (ItemInfo item : TildasItems) counts[item.id] = item.count;
}

int mostOf(uint16_t item) {
    const T_ItemInfo* row = tables().GetItemDBInfo(item);
    return row && row->StackNum ? int(row->StackNum) : UINT16_MAX;
}

uint16_t countOf(Account& me, uint16_t item) {
    const auto& counts = me.get<Bag>().counts;
    const auto held = counts.find(item);
    return held == counts.end() ? 0 : held->second;
}

bool take(Account& me, uint16_t item, int count) {
    const int left = countOf(me, item) - count;
    if (count < 0 || left < 0) return false;
    if (count > 0) set(me, item, left);
    return true;
}

void put(Account& me, uint16_t item, int count) { set(me, item, countOf(me, item) + count); }

void InstallBag() {
    atLogin([](Account& me) {
        MSG_RESP_INITALLITEM items{};
        MSG_RESP_INITRUNES runes{};
        for (auto [item, count] : me.get<Bag>().counts) {
            if (!count) continue;
            if (tables().GetRunesLvlInfoById(item)) {
                if (size_t(runes.count) < std::size(runes.runes)) runes.runes[runes.count++] = {item, count};
            } else if (size_t(items.count) < std::size(items.items)) {
                items.items[items.count++] = {item, count};
            }
        }
        me.send(items, items.items, items.count);
        me.send(runes, runes.runes, runes.count);
    });
}

}  // namespace sample
