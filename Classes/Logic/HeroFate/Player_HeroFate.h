// The fates of hero families: each level of a fate makes all heroes of the family stronger.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/Logic/HeroFate/FateScore.h"
#include "Classes/Net/NetCenter/HeroFateMessages.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/Signal.h"

class Hero;

struct MSG_RESP_HEROFATE_UPGRADE;
struct MSG_RESP_HEROFATE_MAP_REWARD;

class Player_HeroFate {
public:
    static Player_HeroFate* Instance();

    void Clear();
    // The fates of all families that the player has met.
    const std::map<uint16_t, SingleHeroFateInfo>& GetHeroFates() const { return m_fates; }
    const SingleHeroFateInfo* GetSingleHeroFateInfo(uint16_t mark) const;  // null for a family not met yet
    uint8_t GetHeroFateLv(uint16_t mark) const;
    static uint8_t GetMaxLv(uint16_t mark);
    static bool hasLevelsLeft(const Hero& hero);  // whether the hero's fate has higher levels
    // The last chapter of a map whose prize was taken; -1: none.
    int32_t GetFateMapReward(uint8_t map) const;
    // Writes the sums of the bonuses up to a level: seven values, and the levels of the hero's skill. Returns
    // false if `level` is above 0 and the family has no fate.
    bool GetHeroFateAttr(uint32_t (&sums)[8], uint16_t mark, uint8_t level) const;
    static uint32_t GetAttTextID(int kind);  // the name of a bonus; `kind` is 1 to 8
    static int32_t GetHeroFateBattlePower(uint16_t mark, uint8_t level);

    // --- Maps
    static std::vector<uint8_t> maps();
    static int openMaps();
    int32_t GetMapTotleHeroFate(uint8_t map) const;  // the points of all its families together
    int32_t GetMapHeroNum(uint8_t map) const;        // families that the player has met there
    static bool IsHeroFateOpen(uint16_t mark);
    // A family that the player has met, else the first of all; 0 without fates.
    uint16_t firstFamily() const;

    // --- Whether something can be done now. Functions for a family or map return 0 if there is none
    uint16_t GetCanUpgradeHeroFate() const;
    uint16_t GetCanActiveHeroFate() const;
    uint8_t GetNeedActiveMap() const;  // the map of `GetCanActiveHeroFate`
    bool IsHeroFateCanUpgrade(uint16_t mark) const;
    bool IsGuideFinish() const;

    // --- Heroes and items that represent a family
    static const T_HeroInfo* GetHeroInfoByHeroMark(uint16_t mark);
    static uint16_t _getHeroCardIDByHeroMark(uint16_t mark);  // the family's keepsake item; 0: none
    // The hero who represents a family for this player: the one from the server, or else the first of the
    // family.
    const T_HeroInfo* head(uint16_t mark) const;
    // How many heroes the player's substitute items can replace.
    static int substitutes(uint16_t mark);

    // --- Points of the player's heroes, and the highest possible ones
    int32_t CalcHeroFate(const Hero* hero);
    int32_t CalcHeroFateByType(const Hero* hero, HFCalcType type);
    int32_t GetHeroAttrMaxFate(const Hero* hero, HFCalcType type);
    int32_t GetHeroAttrTotleMaxFate(const Hero* hero);

    // --- Opening the screen
    void GotoHeroFate(uint16_t mark);
    void GotoHeroFateUpgrade(uint16_t mark);

    void MyRequestHeroFateMapReward(uint8_t map);
    void forgetRequests() { m_rewardAsked.release(); }

    static inline Signal<> changed;
    static inline Signal<const MSG_RESP_HEROFATE_UPGRADE&> raised;  // an upgrade was done or refused
    static inline Signal<ItemInfo> rewarded;                        // the prize for a chapter of a map

    void Server_RespHeroFateInfo(const MSG_RESP_HEROFATE_INFO& message);
    void Server_RespHeroFateUpdate(const MSG_RESP_HEROFATE_UPDATE& message);
    void Server_RespHeroFateUpgrade(const MSG_RESP_HEROFATE_UPGRADE& message);
    void Server_RespHeroFateMapReward(const MSG_RESP_HEROFATE_MAP_REWARD& message);

private:
    uint16_t keep(const SingleHeroFateInfo& fate);  // returns the fate's family; 0 for an unknown hero
    void strengthen(uint16_t mark) const;
    void show(uint8_t map) const;

    std::map<uint16_t, SingleHeroFateInfo> m_fates;
    std::map<uint8_t, int32_t> m_rewards;
    RequestLock m_rewardAsked{nullptr, RequestLock::Pays};
};
