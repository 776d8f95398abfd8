// The rules of soul arms: what a hero gains from the ones he wears, who may have which, and how far the
// player is from the next one.
#pragma once

#include <string>
#include <vector>

#include "Classes/Net/SoulArmsRecords.h"

struct SoulArmsBaseInfo;
struct SoulArmsSkillInfo;
struct T_HeroInfo;

enum E_SoulArmsStatus {
    SoulArmsLocked = 0,
    SoulArmsReady = 1,  // everybody is there whom it needs
    SoulArmsOwned = 2,  // and nobody wears it
    SoulArmsWorn = 3,
};
constexpr int SoulArmsTopLevel = 20;

class Player_SoulArms {
public:
    static Player_SoulArms* Instance();

    // Hit points, attack, tenacity, hit damage, dodge, roquet, critical strike: of the level and of up to six
    // refinings.
    void GetSoulArmsAttrAdd(const SoulArmsInfoNode& arms, uint32_t (&sums)[7]) const;
    void TransEctypeAttrAdd(const EctypeSoulArms& arms, uint32_t (&sums)[7]) const;

    E_SoulArmsStatus GetSoulArmsStatus(const SoulArmsBaseInfo& kind) const;
    bool CanGetSoulArmsWithHero(const SoulArmsBaseInfo& kind, const T_HeroInfo& hero) const;
    // The first one that he could get; null: none.
    const SoulArmsBaseInfo* GetSoulArmsForHero(const T_HeroInfo* hero) const;
    bool CanGetSoulArmsForHero(const T_HeroInfo* hero) const { return GetSoulArmsForHero(hero); }
    const SoulArmsBaseInfo* GetUsableSoulArmsWithHero(uint16_t mark) const;
    bool IsSoulArmsOpen() const;          // somebody could wear one
    bool IsSoulArmsHallBuilding() const;  // the smithy stands
    bool hasReady() const;                // one waits to be taken
    bool hasFinished() const;             // only its skill can still change
    std::string GetSoulArmsFrame(uint16_t id) const;
    // Those that the player has, in the order of the hall.
    std::vector<const SoulArmsBaseInfo*> owned() const;
    void InitIsNoGetSoulArms() const;  // the badge over the smithy
};
