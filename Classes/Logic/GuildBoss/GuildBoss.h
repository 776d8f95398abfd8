// The boss that the members of a guild fight together: its state, its HP, and who may start the next one.
#pragma once

#include "Classes/Logic/LocalData/LocalRecords.h"
#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/BossRecords.h"
#include "Classes/Net/NetCenter/GuildBossMessages.h"

struct T_ConsortiaBoss;

class GuildBoss {
public:
    enum State { NotKnown = -1, Nobody = 0, Fights = 1, BothDone = 2 };
    enum Type { Single = 1, Pair = 2 };  // `T_ConsortiaBoss::Type`; a guild can fight one of each a day
    static constexpr int Types = 2, SlotsADay = 48;  // a slot is half an hour
    static constexpr size_t MostHeroes = 6;          // how many heroes the player can send

    const MSG_RESP_CONSORTIABOSSINFOEX& info() const { return m_info; }
    State state() const;
    // The current boss, or else the last one; null if none is known.
    const T_ConsortiaBoss* boss() const;
    int64_t health() const;
    int32_t healthOf(size_t unit) const;
    // Whether the guild is done with this type of boss for today.
    bool isDone(int type) const { return type == Single ? m_info.firstDone : m_info.secondDone; }
    // The boss that starts every day at the planned time; 0: none.
    uint8_t planned(int type) const { return type == Single ? m_info.firstPlanned : m_info.secondPlanned; }
    // The planned time: a half hour of the day, from 0 to 47.
    int slot(int type) const { return type == Single ? m_info.firstSlot : m_info.secondSlot; }
    bool isPlannedNow(int type) const;

    // Times in seconds.
    int64_t fightLeft() const;
    int64_t restLeft() const;             // until the player may attack again without paying
    int64_t openingRest(int type) const;  // the pause after the last boss; 0 if it isn't for this type
    static int64_t untilTomorrow();       // until midnight, when the bosses of today may be started again

    // Why the player can't start this boss: id of a text; 0 if his rights, and the guild's level and wealth,
    // suffice.
    static uint32_t refusal(const T_ConsortiaBoss& boss);
    static bool mayDecide();
    static bool allowsPairs();  // whether the guild's level allows bosses in pairs

    // The next half hour of the day, from 0 to 47, and its time as text.
    static int nextSlot(uint32_t serverTime);
    static std::string slotText(int slot);

    // The heroes whom the player sends to the boss: those of his choice who can fight, one of each family,
    // and `MostHeroes` at most.
    static HeroIds heroes();
    void EnterConsortiaBoss(bool paid);
    void StartEnterTime();  // the player has attacked: for some seconds, he has to pay for another attack
    void ResetEnterTime() { m_restEnds = 0; }

    void Server_RespConsortiaBossInfo(const MSG_RESP_CONSORTIABOSSINFOEX& message);
    void Server_RespEnterConsortiaBoss(const MSG_RESP_ENTERCONSORTIABOSS& m);

private:
    MSG_RESP_CONSORTIABOSSINFOEX m_info{};
    bool m_known = false;
    double m_fightEnds = 0, m_restEnds = 0, m_openingRestEnds = 0;  // times of `engine::Time`
};

extern PerAccount<GuildBoss> playerGuildBoss;
