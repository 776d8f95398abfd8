// The Sand Table on the server: a map of fields on which a hero walks. SandTable.cpp has his moves and the
// fields, SandTableEvents.cpp the chest, the shop and the boss, and SandTableBattles.cpp the battles.
#pragma once

#include <array>

#include "Classes/Data/StaticDB_ST.h"
#include "Classes/Net/NetCenter/SandTableMessages.h"
#include "server/Feature.h"

namespace sample {

// What a player has on his table, and the owners of the shared fields there.
struct SandTable {
    explicit SandTable(Account& owner);

    struct Patch {  // a field of the player that produces ink
        uint8_t level = 1;
        double stored = 0, counted = 0;  // `counted`: when `stored` was last updated
    };
    struct Meeting {         // a find or guards on a field
        uint16_t id = 0;     // id of the find, or strength of the guards
        uint8_t over = 0;    // 1: found or beaten
        double returns = 0;  // from then on, something new can appear there
    };
    struct FieldHolder {  // the owner of a field that players take from each other
        int64_t owner = 0;
        int32_t exp = 0;   // the field's experience, which determines its level
        double since = 0,  // when the owner took the field
            counted = 0,   // when `stored` was last updated
            stored = 0;    // the ink on the field at that time
    };
    static constexpr double GuestStays = ms(2 * Hour);
    static constexpr int MostAttacks = SandTableRules::BossAttacks;

    int32_t exp = 0;         // experience of the hero who walks here
    uint16_t stamina = 65;   // each step takes 1
    double nextStamina = 0;  // when the next point returns
    int purchases = 0;       // how often stamina was bought on `day`
    int64_t day = 0;
    int cell = 0;  // where the hero is; 0: the start
    // What is on the fields, by cell.
    std::map<int, Patch> patches;
    std::map<int, Meeting> meetings;
    std::map<int, FieldHolder> holders;  // owners of the shared fields; the player can be one of them
    int surprise = -1;                   // field where a chest, shop or boss appears; -1: none
    uint8_t nextSurprise = 0;            // counts these events: chest, shop and boss take turns
    ChestInfo chest{.cell = -1};
    double chestEnds = 0,                   // when the chest disappears
        shopEnds = 0,                       // when the shop closes
        bossEnds = now() + GuestStays,      // when the boss leaves
        nextAttack = 0;                     // when `attacks` grows by 1
    std::array<SandTableGoods, 6> goods{};  // the goods of the shop
    uint32_t goodsCount = 0;                // 0: there has been no shop yet
    int32_t boss,                           // the boss's id; 0: none
        bossHP;                             // his remaining HP
    uint8_t attacks = MostAttacks;          // how often the player may still fight the boss for free
    std::map<int64_t, double> rests;        // until when helpers rest, by player
    auto fields() {
        return std::tie(exp, stamina, nextStamina, purchases, day, cell, patches, meetings, holders, surprise,
                        nextSurprise, chest, chestEnds, shopEnds, bossEnds, nextAttack, goods, goodsCount,
                        boss, bossHP, attacks, rests);
    }

    uint8_t level() const;
    void spendStamina(int points);  // spent points return one after the other
    static int32_t bossHealth(int32_t boss) { return 60'000 * boss; }
};

struct Spoils {
    std::vector<int> cells;  // fields that the player has taken, and whose ink he hasn't gathered since
    auto fields() { return std::tie(cells); }
};

StaticDB_ST& sandTables();
// The values of `SandTableField::Kind` that are used here.
enum FieldKind { Resource = 1, Shared = 2, Find = 3, Guards = 4 };
int fieldKind(int cell);  // 0 if there is no field

void tellSandTable(Account& me);                        // sends the hero's experience, stamina and field
void tellGuards(Account& me);                           // sends which guards are on the fields
void gainTableExperience(Account& me, int experience);  // also sends what a new level unlocks

// The owner of a field that players take from each other, by its number: that of its cell plus 1. Null for
// other fields.
SandTable::FieldHolder* holderOfField(Account& me, int64_t field);
// Adds the ink that a shared field has produced by now, and returns the field as games get it.
MSG_RESP_SANDTABLEPVPFIELD_TEMP sharedField(Account& me, int cell);

// --- Events: chest, shop and boss
void sendTableEvents(Account& me);  // sends all, when the player opens the table
void tellSurprise(Account& me);     // sends only the field of the next event
MSG_RESP_SANDTABLEADVANCEDEVENT::Boss tableBoss(const SandTable& table);
void tellTableBoss(Account& me);

}  // namespace sample
