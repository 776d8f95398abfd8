// Adds heroes to battles in modes with maps of their own. Each stands where his mode has put him.
#pragma once

#include "Classes/Battle/HeroRecords.h"
#include "Classes/Battle/kernel/SceneStage.h"
#include "Classes/Battle/kernel/Units.h"
#include "Classes/Net/Message.h"

// The server's answer when the player wants to stop a thief of his guild's flame: the thief's hero, with all
// that he has learned and wears.
struct MSG_RESP_FLAME_DEFEND {
    enum Result : uint8_t {
        Fights = 0,
        NoHero = 1,
        Failed = 2,
        ThiefIsGone = 3,
        ThiefIsFought = 4,
        NoTry = 5,
        NotPossible = 6
    };
    Head<MSG_RESP_FLAME_DEFEND, 2413> head;
    uint8_t result;
    uint8_t reserved[11];
    int32_t ownHero;  // id of the player's hero
    uint8_t reserved2[12];
    int32_t enemyHero;  // id of the thief in this fight
    uint16_t kind, level, skillLevel, talent;
    uint8_t posyLevel, reserved3;
    std::array<uint16_t, 4> posys;
    uint8_t defences, hallow;  // `defences`: attempts that the player has used
    uint32_t restoredIn;       // seconds until he has all attempts again
    uint32_t petSkillExp;
    uint16_t pet, petLevel;
    EctypeSoulArms soulArms;
    uint8_t fateLevel, protectorLevel;
    uint16_t peakLevel;
    std::array<uint32_t, 7> skin;
};
static_assert(sizeof(MSG_RESP_FLAME_DEFEND) == 120);

class SceneBattleBridge {
public:
    static SceneBattleBridge* Instance();

    // These functions return the hero's unit, or null if he can't be added.
    CBaseSoldier* PushSandTableDefendHero(Hero& hero);
    CBaseSoldier* PushSandTableAttackHero(Hero& hero);
    CBaseSoldier* PushSandTableBossAttackHero(Hero& hero, bool ofFriend);
    CBaseSoldier* PushSandTableBoss(Hero& hero);
    CBaseSoldier* PushSandTableBossAttendants(Hero& hero) { return PushSandTableBoss(hero); }
    CBaseSoldier* PushBest3DefendHero(Hero& hero);  // in matches of the best of three
    CBaseSoldier* PushBest3AttackHero(Hero& hero);
    CBaseSoldier* PushTerritoryHero(Hero& hero, E_Game_Camp_State camp);
    // Defenders are stronger by `level`, which the player has reached in this mode.
    CBaseSoldier* PushUnchartedDefendHero(Hero& hero, int level);
    CBaseSoldier* PushUnchartedAttackHero(Hero& hero);
    // Add the two heroes who fight for a guild's flame, with the guardians that they have: the thief, and the
    // one who stops him.
    CBaseSoldier* PushFlameGrabHero(const MSG_RESP_FLAME_DEFEND& message);
    CBaseSoldier* PushFlameSelfHero(const MSG_RESP_FLAME_DEFEND& message);
    static HeroSpec flameThief(const MSG_RESP_FLAME_DEFEND& message);
    // The start position of this side's hero in a fight for a flame.
    static std::optional<battle::Point> flamePlace(E_Game_Camp_State camp, const SceneStage& stage);

private:
    // Puts the hero's figure on map number `map`, at the position in his record, and adds him to the battle.
    CBaseSoldier* push(int map, Hero& hero, E_Game_Camp_State camp, int facing);
    CBaseSoldier* pushFlame(Hero& hero, E_Game_Camp_State camp, int64_t owner, int facing);
};
