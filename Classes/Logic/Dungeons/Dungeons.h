// The player's progress on the Fog Road: which stages he has passed, with how many stars, and which are open.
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
    // Stores the stars of a battle if they are more than before.
    void SetDungensStar(uint16_t dungeon, uint8_t stars);

    bool IsCanAtkDungens(uint16_t dungeon) const;
    bool IsUnLockDungens(uint16_t group) const;

    // Gifts for the stars of a valley (a group of stages), by their index in its list.
    static constexpr int NoReward = -1;
    int GetEctypeRewardIndex(uint16_t group) const;  // the last gift that was taken
    int dueReward(uint16_t group) const;             // the highest gift that can be taken

    static int mostAttempts();
    // The price for a sweep, in coins.
    static int32_t sweepPrice(const T_DungenInfo& dungeon);

    static inline Signal<> attemptsChanged;
    // Gifts were taken: the valley, and their first and last index.
    static inline Signal<uint16_t, int, int> rewarded;
    struct Sweep {
        const T_DungenInfo& dungeon;
        bool learned;   // whether heroes have gained experience
        int heroClips;  // keepsakes that the stage pays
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

// Attacks a stage with the player's army; only from the town. `revives`: his dead heroes are revived first.
void AttackDungen(uint16_t dungeon, bool revives = false);
// Wins a stage without a battle, with the player's line-up for sweeps. Does nothing while another sweep waits
// for its answer.
void SweepDungen(uint16_t dungeon);
