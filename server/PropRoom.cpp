// The Spell Kitchen: what it cooks, and how well.
#include <algorithm>
#include <utility>

#include "Classes/Data/StaticDB.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "server/Deeds.h"
#include "server/Feature.h"
#include "server/PropRoom.h"
#include "server/Town.h"

namespace sample {

namespace {

constexpr int NoSpell = -1;
constexpr bool SparksHelp = true;  // sparks pay for missing coins

const T_BuildLvlInfo* kitchen(Account& me) {
    for (const Building& building : me.get<Town>().buildings)
        if (isA(building, HouseKind::SpellKitchen)) return levelOf(building);
    return nullptr;
}

// Whether the player's kitchen can cook a spell. Hidden spells can't be cooked.
bool canCook(Account& me, int32_t spell) {
    const T_MagicInfo* row = tables().GetMagicInfo(uint16_t(spell));
    return row && !row->Hide && highestLevel(me, Houses::SpellKitchen) >= row->BuildLevel;
}

void sendSpells(Account& me) {
    const Spells& spells = me.get<Spells>();
    const bool isRefining = spells.refining != NoSpell;
    MSG_RESP_MAGICINFO m{.seconds = isRefining ? secondsUntil(spells.refinedAt) : 0,
                         .refining = spells.refining};
    for (int32_t spell : spells.held)
        if (size_t(m.heldCount) < std::size(m.held)) m.held[m.heldCount++] = spell;
    for (auto [spell, level] : spells.levels) m.levels[m.levelCount++] = {level, spell};
    me.send(m, m.levels, m.levelCount);
}

void cook(Account& me, const MSG_REQUEST_VALUE& m) {  // message 1605
    auto& held = me.get<Spells>().held;
    const T_MagicLvlInfo* level = spellLevelOf(me, m.value);
    const T_BuildLvlInfo* room = kitchen(me);
    if (!level || !room || int(held.size()) >= room->MaxBuyMagicKind || !canCook(me, m.value) ||
        !payWithSparks(me, Coins, level->Gold, SparksHelp))
        return;
    held.push_back(m.value);
    me.send(MSG_RESP_MAGIC{.head = {1606}, .spell = m.value});
    did(me, Deed::Spell);
}

void sell(Account& me, const MSG_REQUEST_VALUE& m) {  // message 1608
    if (!me.get<Spells>().use(m.value)) return;
    if (const T_MagicLvlInfo* level = spellLevelOf(me, m.value)) earn(me, Coins, level->Gold);
    me.send(MSG_RESP_MAGIC{.head = {1609}, .spell = m.value});
}

void refine(Account& me, const MSG_REQUEST_VALUE& m) {  // message 1600
    Spells& spells = me.get<Spells>();
    const T_MagicLvlInfo* level = spellLevelOf(me, m.value);
    const bool isHighest = !spellLevelOf(me, m.value, 1);
    if (!level || isHighest || !canCook(me, m.value) || spells.refining != NoSpell ||
        highestLevel(me, Houses::SpellKitchen) < level->UpgradeBuildLevel ||
        !payWithSparks(me, Coins, level->UpgradeGold, SparksHelp))
        return;
    spells.refining = m.value;
    spells.refinedAt = now() + seconds(level->UpgradeTime);
    me.send(MSG_RESP_MAGIC{.head = {1601}, .spell = m.value, .seconds = secondsUntil(spells.refinedAt)});
}

void hurry(Account& me) {  // message 1607
    Spells& spells = me.get<Spells>();
    if (spells.refining != NoSpell && pay(me, Sparks, Player::TimeExchange(secondsUntil(spells.refinedAt))))
        spells.refinedAt = 0;
}

void finishRefining(Account& me) {
    Spells& spells = me.get<Spells>();
    if (spells.refining == NoSpell || now() < spells.refinedAt) return;
    ++spells.levels[uint16_t(spells.refining)];
    me.send(answer(1602, std::exchange(spells.refining, NoSpell)));
}

}  // namespace

const T_MagicLvlInfo* spellLevelOf(Account& me, int32_t spell, int higher) {
    const auto& levels = me.get<Spells>().levels;
    const auto refined = levels.find(uint16_t(spell));  // spells that aren't listed have the first level
    const T_MagicInfo* row = tables().GetMagicInfo(uint16_t(spell));
    const size_t index = size_t(refined == levels.end() ? 0 : refined->second) + size_t(higher);
    return row && index < row->Levels.size() ? &row->Levels[index] : nullptr;
}

Spells::Spells(Account& owner) {
    if (owner.userId == Newcomer) return;
    held = {HotPepper, WarmSoup, Firecracker};
    levels = {{HotPepper, 0}, {WarmSoup, 0}, {Firecracker, 0}};
}

bool Spells::use(int32_t spell) {
    const auto first = std::find(held.begin(), held.end(), spell);
    if (first == held.end()) return false;
    held.erase(first);
    return true;
}

void InstallPropRoom() {
    on(1600, refine);
    on(1603, sendSpells);
    on(1605, cook);
    on(1607, hurry);
    on(1608, sell);
    atLogin(sendSpells);
    eachStep(finishRefining);
}

}  // namespace sample
