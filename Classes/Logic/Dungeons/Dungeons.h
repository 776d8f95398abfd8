// The player's way along the Fog Road: which of its stages he has passed, how well, and what is still closed.
#pragma once

#include <cstdint>
#include <map>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Platform/base/Signal.h"

struct T_DungenGroup;
struct T_DungenInfo;
struct MSG_RESP_ECTYPEREWARD;
struct MSG_RESP_ECTYPESECTIONREWARD;
struct MSG_RESP_PASSECTYPE;

class Dungeons {
public:
    static constexpr uint8_t NeverPassed = 255, MostStars = 3;
    uint8_t GetDungensStar(uint16_t dungeon) const;
    int GetDungensStarSum() const;
    struct Stars {
        int won = 0, most = 0;
    };
    Stars GetGroupDungensStar(uint16_t group) const;
    int GetPassDungensNum(uint16_t group) const;
    int GetPassDungensNumAll(int difficulty) const;
    // The best result counts.
    void SetDungensStar(uint16_t dungeon, uint8_t stars);

    bool IsCanAtkDungens(uint16_t dungeon) const;
    bool IsUnLockDungens(uint16_t group) const;

    // Gifts for a valley's stars, by their place in its list.
    static constexpr int NoReward = -1;
    int GetEctypeRewardIndex(uint16_t group) const;  // the last one taken
    int dueReward(uint16_t group) const;             // the best one that he may take

    static int mostAttempts();
    // What it costs to win without a fight.
    static int32_t sweepPrice(const T_DungenInfo& dungeon);

    static inline Signal<> attemptsChanged;
    // Of a valley, from one place in its list to another.
    static inline Signal<uint16_t, int, int> rewarded;
    struct Sweep {
        const T_DungenInfo& dungeon;
        bool learned;  // heroes took part
        int heroClips;
    };
    static inline Signal<const Sweep&> swept;

    void Server_RespPassDungens(const MSG_RESP_PASSECTYPE& message);
    void Server_RespEctypeReward(const MSG_RESP_ECTYPEREWARD& message);
    void Server_RespEctypeSectionReward(const MSG_RESP_ECTYPESECTIONREWARD& message);

private:
    bool isMet(const std::pair<const uint16_t, int32_t>& limit) const;

    std::map<uint16_t, uint8_t> m_stars;
    std::map<uint16_t, uint16_t> m_passed, m_rewards;  // by valley
};

extern PerAccount<Dungeons> playerDungeons;

// From the city, with whom the player has gathered. His fallen heroes may be revived first.
void AttackDungen(uint16_t dungeon, bool revives = false);
// Without a fight, by his sweep line-up. Not again before the answer has come.
void SweepDungen(uint16_t dungeon);
