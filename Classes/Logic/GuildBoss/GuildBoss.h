// The boss that the members of a guild fight together: its state, its HP, and who may start the next one.
#pragma once

#include <string>

#include "Classes/Logic/LocalData/LocalRecords.h"
#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/BossRecords.h"
#include "Classes/Net/NetCenter/GuildBossMessages.h"

struct T_ConsortiaBoss;

class GuildBoss {
public:
    enum State {
        NotKnown = -1,
        Nobody = 0,   // no boss is here, but one can still come today
        Fights = 1,   // members can fight the boss
        BothDone = 2  // the guild has fought both bosses of today
    };
    enum Type { Single = 1, Pair = 2 };  // `T_ConsortiaBoss::Type`; a guild can fight one of each a day
    static constexpr int Types = 2, SlotsADay = 48;  // a slot is half an hour
    // In seconds. `BossPause`: after a boss, until one of the other type can be started. `AttackRest`: after an
    // attack, until the player's next one is free.
    static constexpr int SlotSeconds = 1'800, BossPause = 300, AttackRest = 15;
    static constexpr size_t MostHeroes = 6;  // how many heroes the player can send

    const MSG_RESP_CONSORTIABOSSINFOEX& info() const { return m_info; }
    State state() const;
    // The current boss, or else the last one; null if none is known.
    const T_ConsortiaBoss* boss() const;
    int64_t health() const;               // HP that are left, of both bosses of a pair
    int32_t healthOf(size_t unit) const;  // HP that are left of one boss: `unit` is 0 or 1

    // In these functions, `type` is a `Type`.

    // Whether the guild is done with this type of boss for today.
    bool isDone(int type) const { return type == Single ? m_info.firstDone : m_info.secondDone; }
    // Id of the boss that starts every day at the planned time; 0: none.
    uint8_t planned(int type) const { return type == Single ? m_info.firstPlanned : m_info.secondPlanned; }
    // The planned time: a half hour of the day, from 0 to 47.
    int slot(int type) const { return type == Single ? m_info.firstSlot : m_info.secondSlot; }
    // Whether the planned boss is about to start: the plan can't be changed then.
    bool isPlannedNow(int type) const;

    // Times in seconds; 0: they are over.
    int64_t fightLeft() const;            // until the boss leaves
    int64_t restLeft() const;             // until the player may attack again without paying
    int64_t openingRest(int type) const;  // until a boss of this type can be started after the last boss
    static int64_t untilTomorrow();       // until midnight, when the bosses of today may be started again

    // Why the player can't start this boss: id of a text; 0 if his rights, and the guild's level and wealth,
    // suffice.
    static uint32_t refusal(const T_ConsortiaBoss& boss);
    static bool mayDecide();  // whether the player may start and plan bosses
    // Whether the guild's level is high enough for this boss, and for any pair of bosses.
    static bool isLevelHighEnough(const T_ConsortiaBoss& boss);
    static bool allowsPairs();

    // Returns the half hour of the day, from 0 to 47, that begins next or at this moment.
    static int nextSlot(uint32_t serverTime);
    static std::string slotText(int slot);  // "10:30"

    // The heroes whom the player sends to the boss: those of his choice who can fight, one of each family,
    // and `MostHeroes` at most.
    static HeroIds heroes();
    // Attacks the boss. `paid`: the player pays, since `restLeft` isn't over.
    void EnterConsortiaBoss(bool paid);
    // Called when the player has attacked: for some seconds, he has to pay for another attack.
    void StartEnterTime();
    void ResetEnterTime() { m_restEnds = 0; }

    void Server_RespConsortiaBossInfo(const MSG_RESP_CONSORTIABOSSINFOEX& message);
    void Server_RespEnterConsortiaBoss(const MSG_RESP_ENTERCONSORTIABOSS& m);

private:
    MSG_RESP_CONSORTIABOSSINFOEX m_info{};
    bool m_known = false;
    double m_fightEnds = 0, m_restEnds = 0, m_openingRestEnds = 0;  // by `engine::Time::now`; 0: over
};

extern PerAccount<GuildBoss> playerGuildBoss;
