// The player's current request for a battle or a visit, one at a time. Its answer counts once, and only while
// the player waits for it: not after he has turned back, requested something else or gone elsewhere. If the
// answer is lost, he can send another request after some seconds, or after he has turned back.
//
// To request a battle, use `Battles` (Classes/Logic/Battle/Battles.h).
#pragma once

#include <cstdint>

#include "Classes/Net/RequestLock.h"

// What the player can request.
enum BattleType : uint8_t {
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
// The `BattleType` of the last battle or visit that was requested or begun; 0: none yet.
inline uint8_t g_BattleType = 0;

class BaseFrame;

class BattleRequest {
public:
    // The `BattleType` of the request that waits for its answer; 0: none. While it waits, the player can't
    // send another one.
    uint8_t awaited() const {
        return m_timedLock.isTaken() || m_untimedLock.isTaken() ? g_BattleType : uint8_t(0);
    }

    // With `showsInterlude`, the player waits behind the loading screen until the answer arrives or he turns
    // back. Without it, he waits for some seconds at most.
    void ask(uint8_t type, bool showsInterlude);
    // False if this isn't the answer to the request, or is its second one. If the player has turned back, it
    // is true for each answer: see `hasTurnedBack`.
    bool answered(uint8_t type);
    // Called when the battle or visit begins. False if there is no request, or if the player has turned back.
    bool arrived();
    // Called when the player no longer wants the battle or visit. False if there is no request.
    bool turnBack();
    bool hasTurnedBack() const { return m_phase == TurnedBack; }
    // Forgets the request.
    void end();

    // Whether an answer counts while `window` is in front. After some seconds without an answer, and when a
    // lost connection is resumed, the player can send another request: a later answer then only counts if he
    // is still at the same window. If he has turned back, it counts at each window, and leads him home: see
    // `Battles::arrived`.
    bool waitsAt(const BaseFrame* window) const;

private:
    enum Phase : uint8_t { AtHome, Asked, Answered, TurnedBack };

    void releaseLocks();
    void keepWindow();

    Phase m_phase = AtHome;
    // The window that was in front when a lock was last taken or opened. Only compared, since it may be
    // deleted.
    const BaseFrame* m_window = nullptr;
    // While an answer is awaited, one of these locks is taken: `m_untimedLock` if the request shows the
    // loading screen, else `m_timedLock`.
    RequestLock m_timedLock{[this] { keepWindow(); }};
    RequestLock m_untimedLock{[this] { keepWindow(); }, RequestLock::Seeks};
};
