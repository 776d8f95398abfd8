#include "server/Bag.h"

#include <algorithm>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "server/Feature.h"

namespace sample {

namespace {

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
        counts = {{Hourglass5, 10},   {Hourglass15, 5}, {TrailSnack, 2},   {Megaphone, 5},  {TealPaintPot, 3},
                  {WishingPenny, 3},  {NamePlate, 1},   {ClubTicket, 1},   {TalentTea, 5},  {SweepTicket, 10},
                  {DefenceTicket, 2}, {OldRecipe, 40},  {ThumbedBook, 30}, {LoosePage, 40}, {CallingCard, 6},
                  {6211, 4},          {6731, 8}};  // the last two: keepsakes of heroes
    // The last ids are lines of verses, 3000 + 100 * verse + 10 * line + level, and runes, 4000 + 10 * kind +
    // level.
    constexpr ItemInfo more[] = {{FamilyCrest, 10},  {OldPhotograph, 3}, {SurpriseParcel, 2}, {HerosTrunk, 2},
                                 {MarketBasket, 25}, {OldPolish, 2},     {FinePolish, 3},     {3111, 9},
                                 {3121, 6},          {3131, 2},          {3211, 4},           {3115, 1},
                                 {3125, 1},          {3135, 1},          {3145, 1},           {4011, 7},
                                 {4022, 1}};
    if (owner.userId == Climber) counts[MorningBell] = 15;  // awakens her first hero
    if (owner.userId == Tilda)
        for (ItemInfo item : more) counts[item.id] = item.count;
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
        MSG_RESP_INITALLITEM m{};
        MSG_RESP_INITRUNES runes{};
        for (auto [item, count] : me.get<Bag>().counts) {
            if (!count) continue;
            if (tables().GetRunesLvlInfoById(item)) {
                if (size_t(runes.count) < std::size(runes.runes)) runes.runes[runes.count++] = {item, count};
            } else if (size_t(m.count) < std::size(m.items)) {
                m.items[m.count++] = {item, count};
            }
        }
        me.send(m, m.items, m.count);
        me.send(runes, runes.runes, runes.count);
    });
}

}  // namespace sample
