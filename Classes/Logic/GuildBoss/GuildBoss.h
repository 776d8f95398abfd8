// The boss that the player's guild fights together: who is there, how much he has left, and who may wake the
// next one.
#pragma once

#include "Classes/Logic/LocalData/LocalRecords.h"
#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/BossRecords.h"
#include "Classes/Net/NetCenter/GuildBossMessages.h"

struct T_ConsortiaBoss;

class GuildBoss {
public:
    enum State { NotKnown = -1, Nobody = 0, Fights = 1, BothDone = 2 };
    static constexpr int Types = 2, SlotsADay = 48;

    const MSG_RESP_CONSORTIABOSSINFOEX& info() const { return m_info; }
    State state() const;
    // Who is there, or was last; null: nobody yet.
    const T_ConsortiaBoss* boss() const;
    int64_t health() const;
    int32_t healthOf(size_t unit) const;
    bool isDone(int type) const { return type == 1 ? m_info.firstDone : m_info.secondDone; }  // today
    // Who comes every day in that half hour; 0: nobody.
    uint8_t planned(int type) const { return type == 1 ? m_info.firstPlanned : m_info.secondPlanned; }
    int slot(int type) const { return type == 1 ? m_info.firstSlot : m_info.secondSlot; }
    bool isPlannedNow(int type) const;

    // Seconds
    int64_t fightLeft() const;
    int64_t restLeft() const;             // until the player may go in again without paying
    int64_t openingRest(int type) const;  // until one may be woken
    static int64_t untilTomorrow();       // when those of today may come again

    // Why the player can't wake this one: a text, 0 when he can.
    static uint32_t refusal(const T_ConsortiaBoss& boss);
    static bool mayDecide();
    static bool knowsPairs();  // the club is far enough for them

    // The half hour that comes next, and how it is written.
    static int nextSlot(uint32_t serverTime);
    static std::string slotText(int slot);

    // Whom the player takes along: those of his choice who still can.
    static HeroIds heroes();
    void EnterConsortiaBoss(bool paid);
    void StartEnterTime();
    void ResetEnterTime() { m_restEnds = 0; }

    void Server_RespConsortiaBossInfo(const MSG_RESP_CONSORTIABOSSINFOEX& message);
    void Server_RespEnterConsortiaBoss(const MSG_RESP_ENTERCONSORTIABOSS& m);

private:
    MSG_RESP_CONSORTIABOSSINFOEX m_info{};
    bool m_known = false;
    double m_fightEnds = 0, m_restEnds = 0, m_openingRestEnds = 0;  // of the engine's clock
};

extern PerAccount<GuildBoss> playerGuildBoss;
