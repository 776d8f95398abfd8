// The flame of the player's guild: its value and prizes, and the player's tries to steal fire from other
// guilds or to stop their thieves.
#pragma once

#include <span>
#include <vector>

#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/FlameMessages.h"
#include "Classes/Platform/base/Signal.h"

class Hero;
struct MSG_RESP_FLAME_DEFEND;

class Flame {
public:
    // `MostTries`: the most tries to steal fire that the player can have, and the most to stop thieves.
    // `LeastLevel`: the level that heroes need for either.
    static constexpr int MostTries = 10, LeastLevel = 20;

    bool isKnown() const;  // whether `info` has arrived for this player
    const MSG_RESP_FLAME_INFO& info() const { return m_info; }
    // Seconds until the player may take part; 0: he may.
    int64_t opensIn() const { return roundUp(m_opensIn); }
    int64_t secondsLeft() const { return int64_t(m_left); }  // seconds until the current period ends
    int percent() const { return m_info.most ? m_info.value * 100 / m_info.most : 0; }

    // The prize for the flame's current value, or the prize that waits for the player.
    struct Reward {
        int honor = 0, keepsakes = 0, credits = 0;
        // The part of the prize that the game shows.
        std::vector<Goods> goods() const {
            return {{.type = RewardHonor, .amount = honor}, {.type = RewardKeepsakes, .amount = keepsakes}};
        }
    };
    Reward reward() const;

    // --- Tries, and the heroes who are free for them
    struct Tries {
        int left = 0;
        float wait = 0;  // seconds until the player has all tries again
        int64_t restoredIn() const { return roundUp(wait); }
    };
    const Tries& grabs() const { return m_grabs; }        // to steal fire
    const Tries& defences() const { return m_defences; }  // to stop thieves
    bool isFree(const Hero& hero) const;
    void forgetFree() { m_free.clear(); }  // no hero is free until the servers have sent the list again

    // Emitted when a hero has set out to steal fire, and when the player has all tries to steal again.
    static inline Signal<> grabsChanged;

    // Sends a hero to steal fire from a guild, or to fight a thief. If that isn't possible, a message says why.
    // `hero`: his id.
    void DoRequestFlameGrab(uint32_t hero, uint32_t guildId);
    void DoFlameDefend(uint32_t hero, const FlameThief& thief);

    // Called once a second. `isWatched`: a screen that shows the flame is open. It shows the page `recordPage`
    // of the members who have helped the flame, which is requested again from time to time.
    void tick(float seconds, bool isWatched, int recordPage);
    // Called when the player is a member of a guild: sets `opensIn`, unless `info` has arrived already.
    void enter();

    void Server_RespFlameInfo(const MSG_RESP_FLAME_INFO& m);
    void Server_RespFlameRank(const MSG_RESP_FLAME_RANK& m);
    void Server_RespFlameGrabHero(const MSG_RESP_FLAME_GRAB_HERO& m);
    void Server_RespFlameGrab(const MSG_RESP_FLAME_GRAB& m);
    void Server_RespFlameDefendList(const MSG_RESP_FLAME_DEFEND_LIST& m);
    void Server_RespFlameDefendHero(const MSG_RESP_FLAME_DEFEND_HERO& m);
    // Returns true if the fight against the thief begins.
    bool Server_RespFlameDefend(const MSG_RESP_FLAME_DEFEND& m);
    // Returns true if the player gets his reward.
    bool Server_RespFlameReward(const MSG_RESP_FLAME_REWARD& m);

private:
    static int64_t roundUp(float seconds) { return int64_t(seconds + 0.99f); }
    void setFree(std::span<const uint32_t> heroes) { m_free.assign(heroes.begin(), heroes.end()); }

    MSG_RESP_FLAME_INFO m_info{};
    float m_opensIn = 0, m_left = 0;  // seconds, as `opensIn` and `secondsLeft`
    Tries m_grabs, m_defences;
    std::vector<uint32_t> m_free;             // ids of the heroes who can be sent
    int m_untilRecords = 0, m_untilInfo = 0;  // ticks until these are requested again
};

extern PerAccount<Flame> playerFlame;
