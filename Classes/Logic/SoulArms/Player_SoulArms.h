// The rules of soul arms, which players call heirlooms: what they give a hero, which hero can wear which, and
// which ones the player can get next.
#pragma once

#include <string>
#include <vector>

#include "Classes/Data/HeroGrowth.h"
#include "Classes/Data/Table.h"
#include "Classes/Net/SoulArmsRecords.h"

struct SoulArmsBaseInfo;
struct T_HeroInfo;

enum E_SoulArmsStatus {
    SoulArmsLocked = 0,  // the player lacks a hero whom the soul arm needs
    SoulArmsReady = 1,   // the player can get it: he has all heroes whom it needs
    SoulArmsOwned = 2,   // the player has it, but no hero wears it
    SoulArmsWorn = 3,
};
constexpr int SoulArmsTopLevel = 20;  // the level at which a soul arm can be finished

class Player_SoulArms {
public:
    static Player_SoulArms* Instance();

    static const Table<SoulArmsBaseInfo>& kinds();  // all soul arms

    // Set `sums` to the bonuses from a soul arm's level and refinements, by `HeroBonus`.
    void GetSoulArmsAttrAdd(const SoulArmsInfoNode& arms, uint32_t (&sums)[HeroBonusCount]) const;
    void TransEctypeAttrAdd(const EctypeSoulArms& arms, uint32_t (&sums)[HeroBonusCount]) const;

    E_SoulArmsStatus GetSoulArmsStatus(const SoulArmsBaseInfo& kind) const;
    // Whether the soul arm is made for this hero, and is `SoulArmsReady` or `SoulArmsOwned`.
    bool CanGetSoulArmsWithHero(const SoulArmsBaseInfo& kind, const T_HeroInfo& hero) const;
    // Returns the first soul arm for which `CanGetSoulArmsWithHero` is true; null: none.
    const SoulArmsBaseInfo* GetSoulArmsForHero(const T_HeroInfo* hero) const;
    bool CanGetSoulArmsForHero(const T_HeroInfo* hero) const { return GetSoulArmsForHero(hero); }
    // Returns the first soul arm that is made for heroes of this family; null: none.
    const SoulArmsBaseInfo* GetUsableSoulArmsWithHero(uint16_t mark) const;

    bool IsSoulArmsOpen() const;          // whether a hero of the player can wear soul arms
    bool IsSoulArmsHallBuilding() const;  // whether the smithy is built
    bool hasReady() const;                // whether a soul arm is `SoulArmsReady`
    bool hasFinished() const;             // whether a soul arm of the player is finished (`advanced`)

    static constexpr char FinishedFrame[] = "ui/res/SoulArms/frameplus.png";
    // Returns the path of the picture of a soul arm's frame, which shows its level; level 1 if the player
    // doesn't have the soul arm.
    std::string GetSoulArmsFrame(uint16_t id) const;
    // The player's soul arms, sorted by `Order`.
    std::vector<const SoulArmsBaseInfo*> owned() const;
    void InitIsNoGetSoulArms() const;  // updates the badge over the smithy
};
