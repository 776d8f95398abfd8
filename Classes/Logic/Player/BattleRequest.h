// The player's current request for a battle or a visit, one at a time. Its answer counts once, and only while
// the player waits for it: not after he has turned back, requested something else or gone elsewhere. If the
// answer is lost, he can send another request after some seconds.
//
// `Battles` (Classes/Logic/Battle/Battles.h) changes this object; modes only call `Battles`.
#pragma once

#include <cstdint>

#include "Classes/Net/RequestLock.h"

// What the player can request. Numbers below 100 are also used by the servers.
enum : uint8_t {
    BattleSearch = 1,  // the server chooses the opponent
    BattlePlayer = 2,
    BattleDungeon = 3,
    BattleGuildBoss = 4,
    BattleLeague = 5,
    BattleTeamDungeon = 6,  // also for battles of two players in a room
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
    BattleNight = 100,  // monsters attack the player's town
    BattleInvasion = 101,
    BattleFlame = 102,
    PeacefulVisit = 103,
};
// The kind of the player's last request.
inline uint8_t g_BattleType = 0;

class BaseFrame;

class BattleRequest {
public:
    // The kind of the request whose answer is awaited; 0: none. Until then the player can't send another one.
    uint8_t awaited() const {
        return m_timedLock.isTaken() || m_untimedLock.isTaken() ? g_BattleType : uint8_t(0);
    }

    // With `showsInterlude`, the player waits behind the loading screen until he turns back. Without it, he
    // waits for some seconds.
    void ask(uint8_t type, bool showsInterlude);
    // False if the player doesn't wait for this answer.
    bool answered(uint8_t type);
    // Called when the player arrives. False if he doesn't wait for an answer.
    bool arrived();
    // False if there is no request.
    bool turnBack();
    bool hasTurnedBack() const { return m_phase == TurnedBack; }
    void end();

    // After some seconds without an answer the player can send another request. A late answer still counts if
    // he is at the same window: `wait` stores the window, and `waitsAt` compares it.
    void wait(const BaseFrame* window);
    bool waitsAt(const BaseFrame* window) const;

private:
    enum Phase : uint8_t { AtHome, Asked, Answered, TurnedBack };

    Phase m_phase = AtHome;
    const BaseFrame* m_window = nullptr;  // only compared, since it may be deleted
    RequestLock m_timedLock, m_untimedLock{nullptr, RequestLock::Seeks};
};
