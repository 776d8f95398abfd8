// The player's progress on the Fog Road: which stages he has passed, with how many stars, and which are open.
// A `group` is a valley: the stages of a chapter.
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
    uint8_t GetDungensStar(uint16_t dungeon) const;  // the stars of a stage, or `NeverPassed`
    int GetDungensStarSum() const;                   // the stars of all stages
    struct Stars {
        int won = 0, most = 0;
    };
    Stars GetGroupDungensStar(uint16_t group) const;
    // Return how many stages the player has passed: in a valley, or in all valleys of a difficulty (an
    // `E_DungenGroupTab`).
    int GetPassDungensNum(uint16_t group) const;
    int GetPassDungensNumAll(int difficulty) const;
    // Stores the stars of a battle if they are more than before.
    void SetDungensStar(uint16_t dungeon, uint8_t stars);

    bool IsCanAtkDungens(uint16_t dungeon) const;  // whether the stage is open
    bool IsUnLockDungens(uint16_t group) const;    // whether the valley's first stage is open

    // Gifts for the stars of a valley, by their index in its list. `NoReward`: there is none.
    static constexpr int NoReward = -1;
    int GetEctypeRewardIndex(uint16_t group) const;  // the last gift that was taken
    int dueReward(uint16_t group) const;             // the highest gift that can be taken

    static int mostAttempts();  // the most attempts that the player can have at a time
    // The price for a sweep, in coins.
    static int32_t sweepPrice(const T_DungenInfo& dungeon);

    static inline Signal<> attemptsChanged;  // `Player::GetEctypeNum` has another value
    // Gifts were taken: the valley, and their first and last index.
    static inline Signal<uint16_t, int, int> rewarded;
    struct Sweep {
        const T_DungenInfo& dungeon;
        bool learned;                       // whether heroes have gained experience
        std::map<uint16_t, int32_t> gains;  // how much each of them has gained, by his id
        int heroClips;                      // keepsakes that the stage pays
    };
    static inline Signal<const Sweep&> swept;

    void Server_RespPassDungens(const MSG_RESP_PASSECTYPE& message);
    void Server_RespEctypeReward(const MSG_RESP_ECTYPEREWARD& message);
    void Server_RespEctypeSectionReward(const MSG_RESP_ECTYPESECTIONREWARD& message);

private:
    std::map<uint16_t, uint8_t> m_stars;    // the stars of the passed stages, by stage
    std::map<uint16_t, uint16_t> m_passed;  // the number of passed stages, by valley
    std::map<uint16_t, uint16_t> m_gifts;   // the last gift that was taken, by valley
};

extern PerAccount<Dungeons> playerDungeons;

// Attacks a stage with the player's army; only from the town. `revives`: his dead heroes are revived first.
void AttackDungen(uint16_t dungeon, bool revives = false);
// Wins a stage without a battle, with the player's line-up for sweeps. Does nothing while another sweep waits
// for its answer.
void SweepDungen(uint16_t dungeon);
