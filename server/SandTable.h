// The sand table as the server keeps it. SandTable.cpp has the hero's way and the fields, SandTableEvents.cpp who comes
// when guards have been beaten, and SandTableBattles.cpp the fights.
#pragma once

#include <array>

#include "Classes/Data/StaticDB_ST.h"
#include "Classes/Net/NetCenter/SandTableMessages.h"
#include "server/Feature.h"

namespace sample {

struct SandTable {
    explicit SandTable(Account& owner);

    struct Patch {  // a field that gives ink
        uint8_t level = 1;
        double stored = 0, counted = 0;  // up to when
    };
    struct Meeting {  // a find, or guards
        uint16_t id = 0;
        uint8_t over = 0;
        double returns = 0;
    };
    struct FieldHolder {  // who holds a field that all may take
        int64_t owner = 0;
        int32_t exp = 0;
        double since = 0, counted = 0, stored = 0;
    };
    static constexpr double GuestStays = ms(2 * Hour);
    static constexpr int MostAttacks = 5;

    int32_t exp = 0;
    uint16_t stamina = 65;
    double nextStamina = 0;
    int purchases = 0;
    int64_t day = 0;
    int cell = 0;
    std::map<int, Patch> patches;
    std::map<int, Meeting> meetings;
    std::map<int, FieldHolder> rivals;
    int surprise = -1;  // the field where something waits
    uint8_t nextSurprise = 0;
    ChestInfo chest{-1};
    double chestEnds = 0, shopEnds = 0, bossEnds = now() + GuestStays, nextAttack = 0;
    std::array<SandTableGoods, 6> goods{};
    uint32_t goodsCount = 0;
    int32_t boss, bossHP;
    uint8_t attacks = MostAttacks;
    std::map<int64_t, double> rests;  // helpers, and until when
    auto fields() {
        return std::tie(exp, stamina, nextStamina, purchases, day, cell, patches, meetings, rivals, surprise,
                        nextSurprise, chest, chestEnds, shopEnds, bossEnds, nextAttack, goods, goodsCount,
                        boss, bossHP, attacks, rests);
    }

    uint8_t level() const;
    void spendStamina(int steps);
    static int32_t bossHealth(int32_t boss) { return 60'000 * boss; }
};

struct Spoils {
    std::vector<int> cells;  // where the last owner has left something for the player
    auto fields() { return std::tie(cells); }
};

StaticDB_ST& sandTables();
enum FieldKind { Resource = 1, Shared = 2, Find = 3, Guards = 4 };
int fieldKind(int cell);

void tellSandTable(Account& me);  // how strong the hero is, and how far he has come
void tellGuards(Account& me);
void learnAtTable(Account& me, int experience);

// A field that all may take. Its number in the messages is the cell's, and one more.
SandTable::FieldHolder* holderOfField(Account& me, int64_t field);
MSG_RESP_SANDTABLEPVPFIELD_TEMP sharedField(Account& me, int cell);

// --- Guests
void sendTableEvents(Account& me);  // at the first look
void tellSurprise(Account& me);
MSG_RESP_SANDTABLEADVANCEDEVENT::Boss tableBoss(const SandTable& table);
void tellTableBoss(Account& me);

}  // namespace sample
