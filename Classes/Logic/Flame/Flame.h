// The flame of the player's guild: its value and prizes, and the attempts to steal fire from other guilds or
// to stop their thieves.
#pragma once

#include <vector>

#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/FlameMessages.h"

class Hero;
struct MSG_RESP_FLAME_DEFEND;

class Flame {
public:
    // `Tries`: the most attempts to steal fire that the player can have, and the most to stop thieves.
    // `LeastLevel`: the level that heroes need for either.
    static constexpr int Tries = 10, LeastLevel = 20;

    bool isKnown() const;
    const MSG_RESP_FLAME_INFO& info() const { return m_info; }
    int64_t opensIn() const { return int64_t(m_opensIn + 0.99f); }  // seconds until the player may take part
    int64_t secondsLeft() const { return int64_t(m_left); }         // seconds until the current period ends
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

    // --- Attempts, and heroes who are free for them
    int grabs() const { return m_grabs; }
    int defences() const { return m_defences; }
    int64_t untilGrab() const { return int64_t(m_untilGrab + 0.99f); }
    int64_t untilDefence() const { return int64_t(m_untilDefence + 0.99f); }
    bool isFree(const Hero& hero) const;
    void forgetFree() { m_free.clear(); }

    // What the player is looking at. It is requested again from time to time.
    uint32_t watchedGuild = 0;  // the guild whose fire he wants to steal
    uint8_t recordPage = 0;

    void DoRequestFlameGrab(uint32_t hero, uint32_t guildId);
    void DoFlameDefend(uint32_t hero, const FlameThief& thief);

    void tick(float seconds, bool isWatched);
    void enter();  // called when the player is a member of a guild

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
    MSG_RESP_FLAME_INFO m_info{};
    float m_opensIn = 0, m_left = 0, m_untilGrab = 0, m_untilDefence = 0;
    int m_grabs = 0, m_defences = 0;
    std::vector<uint32_t> m_free;
    int m_untilRecords = 0, m_untilInfo = 0;  // ticks
};

extern PerAccount<Flame> playerFlame;
