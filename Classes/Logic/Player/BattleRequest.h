// What the player has set out for, a battle or a visit. One at a time, and its answer counts while he waits for
// it: once, and not when he has turned back, set out for something else or gone elsewhere. An answer that is
// lost keeps him from nothing for long.
//
// `Battles` leads the way (Classes/Logic/Battle/Battles.h), and no mode changes this by itself.
#pragma once

#include <cstdint>

#include "Classes/Net/RequestLock.h"

// Which kind of battle it is. Those below 100 are numbers of the servers.
enum : uint8_t {
    BattleSearch = 1,  // against whom the server picks
    BattlePlayer = 2,
    BattleDungeon = 3,
    BattleGuildBoss = 4,
    BattleLeague = 5,
    BattleTeamDungeon = 6,  // and the room for two
    BattleTeamDefend = 7,
    BattleSandTableMonster = 8,
    BattleSandTablePlayer = 9,
    BattleSandTableBoss = 10,
    BattleBestOfThree = 11,
    BattleGuild = 12,
    BattleLegionDefence = 14,
    BattleLegionLeader = 15,
    BattleUnchartedMonster = 16,
    BattleUnchartedBoss = 17,
    BattleCampDungeon = 18,
    BattleFriend = 19,
    BattleCampBoss = 20,
    BattleNight = 100,  // on the own hedge
    BattleInvasion = 101,
    BattleFlame = 102,
    PeacefulVisit = 103,
};
// That for which the player has set out last.
inline uint8_t g_BattleType = 0;

class BaseFrame;

class BattleRequest {
public:
    // The kind whose answer keeps the player from setting out again, 0: none.
    uint8_t awaited() const { return m_soon.isTaken() || m_late.isTaken() ? g_BattleType : uint8_t(0); }

    // Whoever is behind a curtain waits until he lifts it; others for a while.
    void ask(uint8_t type, bool behindCurtain);
    // False when nobody waits for it.
    bool answered(uint8_t type);
    // He is there. False when nobody waits for it.
    bool arrived();
    // False when there is nothing to turn back from.
    bool turnBack();
    bool hasTurnedBack() const { return m_phase == TurnedBack; }
    void end();

    // The answer may take so long that he could set out again. Who has gone to another window since then doesn't
    // wait any more.
    void wait(const BaseFrame* window);
    bool waitsAt(const BaseFrame* window) const;

private:
    enum Phase : uint8_t { AtHome, Asked, Answered, TurnedBack };

    Phase m_phase = AtHome;
    const BaseFrame* m_window = nullptr;  // to compare with, no more
    RequestLock m_soon, m_late{nullptr, RequestLock::Seeks};
};
