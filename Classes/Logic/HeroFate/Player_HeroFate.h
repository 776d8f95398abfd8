// The fates of hero families: each level of a fate makes all heroes of the family stronger. `mark` is the
// number of a family (`T_HeroInfo::Mark`). Families belong to maps, which are valleys on the screen.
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
    // The fates of all families that the player has met: he has had a hero of them.
    const std::map<uint16_t, SingleHeroFateInfo>& GetHeroFates() const { return m_fates; }
    const SingleHeroFateInfo* GetSingleHeroFateInfo(uint16_t mark) const;  // null for a family not met yet
    uint8_t GetHeroFateLv(uint16_t mark) const;   // 0: not begun, or the family isn't met yet
    static uint8_t GetMaxLv(uint16_t mark);       // the highest level; 40 for a family without a fate
    static bool hasLevelsLeft(const Hero& hero);  // whether the hero's fate has higher levels

    // --- What a fate gives
    static constexpr int Bonuses = 8;  // the number of bonuses in `HeroBonus`, with `BonusSkillLevel`
    // Sets `sums` to the sums of the bonuses up to a level. Returns false if `level` is above 0 and the
    // family has no fate.
    bool GetHeroFateAttr(uint32_t (&sums)[Bonuses], uint16_t mark, uint8_t level) const;
    static uint32_t GetAttTextID(int kind);  // the text id of a bonus's name; `kind`: a `HeroBonus` + 1
    static int32_t GetHeroFateBattlePower(uint16_t mark, uint8_t level);

    // --- Maps
    static std::vector<uint8_t> maps();                    // all maps, whether open or not
    static int openMaps();                                 // how many maps are open
    static std::vector<uint16_t> familiesOf(uint8_t map);  // in ascending order
    int32_t GetMapTotleHeroFate(uint8_t map) const;        // the points of all its families together
    int32_t GetMapHeroNum(uint8_t map) const;              // how many of its families the player has met
    static bool IsHeroFateOpen(uint16_t mark);             // whether the map of the family is open
    // The last chapter of a map whose prize was taken, from 0; -1: none.
    int32_t GetFateMapReward(uint8_t map) const;
    // A family that the player has met, else the first of all; 0 without fates.
    uint16_t firstFamily() const;

    // --- What can be done now. Functions that look for a family or map return 0 if there is none
    bool IsHeroFateCanUpgrade(uint16_t mark) const;
    uint16_t GetCanUpgradeHeroFate() const;  // a family whose fate can be upgraded
    uint16_t GetCanActiveHeroFate() const;   // a family whose fate can begin
    uint8_t GetNeedActiveMap() const;        // the map of `GetCanActiveHeroFate`
    bool IsGuideFinish() const;              // whether a fate has begun, so that the guide isn't needed

    // --- Heroes and items that represent a family
    static const T_HeroInfo* GetHeroInfoByHeroMark(uint16_t mark);
    static uint16_t _getHeroCardIDByHeroMark(uint16_t mark);  // the family's keepsake item; 0: none
    // The hero who represents a family for this player: the one from the server, or else the first of the
    // family.
    const T_HeroInfo* head(uint16_t mark) const;
    // How many heroes the player's substitute items can replace.
    static int substitutes(uint16_t mark);

    // --- Points of the player's heroes, and the highest possible ones (FateScore.cpp); 0 for null
    int32_t CalcHeroFate(const Hero* hero);
    int32_t CalcHeroFateByType(const Hero* hero, HFCalcType type);
    int32_t GetHeroAttrMaxFate(const Hero* hero, HFCalcType type);
    int32_t GetHeroAttrTotleMaxFate(const Hero* hero);

    // --- Open the screen on the map of a family, or else do the same as `show(0)`
    void GotoHeroFate(uint16_t mark);         // if the map is open
    void GotoHeroFateUpgrade(uint16_t mark);  // if the player has met the family

    void MyRequestHeroFateMapReward(uint8_t map);  // requests the prize for the map's next chapter
    void forgetRequests() { m_rewardAsked.release(); }

    static inline Signal<> changed;                                 // a fate has begun, or has other values
    static inline Signal<const MSG_RESP_HEROFATE_UPGRADE&> raised;  // an upgrade was done or refused
    static inline Signal<ItemInfo> rewarded;                        // the prize for a chapter of a map

    void Server_RespHeroFateInfo(const MSG_RESP_HEROFATE_INFO& message);
    void Server_RespHeroFateUpdate(const MSG_RESP_HEROFATE_UPDATE& message);
    void Server_RespHeroFateUpgrade(const MSG_RESP_HEROFATE_UPGRADE& message);
    void Server_RespHeroFateMapReward(const MSG_RESP_HEROFATE_MAP_REWARD& message);

private:
    uint16_t keep(const SingleHeroFateInfo& fate);  // returns the fate's family; 0 for an unknown hero
    void strengthen(uint16_t mark) const;           // gives the family's heroes the level of their fate
    // Opens the window of a map; 0: of the first one in which the player has met a family, or the map of all
    // valleys. The screens define it, in Classes/UI/HeroFate/HeroFate.cpp.
    void show(uint8_t map) const;

    std::map<uint16_t, SingleHeroFateInfo> m_fates;  // by family
    std::map<uint8_t, int32_t> m_rewards;            // see `GetFateMapReward`
    RequestLock m_rewardAsked{nullptr, RequestLock::Pays};
};
