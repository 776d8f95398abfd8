// The rules of soul arms: what they give a hero, which hero can carry which, and which ones the player can
// get next.
#pragma once

#include <string>
#include <vector>

#include "Classes/Net/SoulArmsRecords.h"

struct SoulArmsBaseInfo;
struct SoulArmsSkillInfo;
struct T_HeroInfo;

enum E_SoulArmsStatus {
    SoulArmsLocked = 0,
    SoulArmsReady = 1,  // the player has all heroes whom it needs
    SoulArmsOwned = 2,  // the player has it, but no hero carries it
    SoulArmsWorn = 3,
};
constexpr int SoulArmsTopLevel = 20;

class Player_SoulArms {
public:
    static Player_SoulArms* Instance();

    // What a soul arm gives by its level and up to six refinings: hit points, attack, tenacity, hit damage,
    // dodge, roquet, critical strike.
    void GetSoulArmsAttrAdd(const SoulArmsInfoNode& arms, uint32_t (&sums)[7]) const;
    void TransEctypeAttrAdd(const EctypeSoulArms& arms, uint32_t (&sums)[7]) const;

    E_SoulArmsStatus GetSoulArmsStatus(const SoulArmsBaseInfo& kind) const;
    bool CanGetSoulArmsWithHero(const SoulArmsBaseInfo& kind, const T_HeroInfo& hero) const;
    // The first soul arm for this hero that is `SoulArmsReady` or `SoulArmsOwned`; null: none.
    const SoulArmsBaseInfo* GetSoulArmsForHero(const T_HeroInfo* hero) const;
    bool CanGetSoulArmsForHero(const T_HeroInfo* hero) const { return GetSoulArmsForHero(hero); }
    // The first soul arm that needs heroes of this family; null: none.
    const SoulArmsBaseInfo* GetUsableSoulArmsWithHero(uint16_t mark) const;
    bool IsSoulArmsOpen() const;          // a hero of the player can carry soul arms
    bool IsSoulArmsHallBuilding() const;  // the smithy is built
    bool hasReady() const;                // a soul arm is `SoulArmsReady`
    bool hasFinished() const;  // a soul arm has its last upgrade: it can be refined, and its skill can change
    // Path of the picture of a soul arm's frame, which shows its level.
    std::string GetSoulArmsFrame(uint16_t id) const;
    // The player's soul arms, sorted by `Order`.
    std::vector<const SoulArmsBaseInfo*> owned() const;
    void InitIsNoGetSoulArms() const;  // updates the badge over the smithy
};
