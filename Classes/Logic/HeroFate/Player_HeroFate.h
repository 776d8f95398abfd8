// The fates of hero families: every level that one has reached strengthens all heroes of the family.
#pragma once

#include <cstdint>
#include <map>

class Message;

void InstallHeroFates();

struct SingleHeroFateInfo {
    uint8_t map = 0;
    uint8_t level = 0;   // 0: not woken yet
    uint16_t hero = 0;   // the kind that stands for the family
    uint16_t value = 0;  // towards the fate of the whole map
};

class Player_HeroFate {
public:
    static Player_HeroFate* Instance();

    void Clear();
    // By family.
    const std::map<uint16_t, SingleHeroFateInfo>& GetHeroFates() const { return m_fates; }
    uint8_t GetHeroFateLv(uint16_t mark) const;
    // The last chapter of the map whose reward was taken; -1: none.
    int32_t GetFateMapReward(uint8_t map) const;
    // The seven values of every bonus, and levels of his skill. False, and zeros, for a family without a
    // fate.
    bool GetHeroFateAttr(uint32_t (&sums)[8], uint16_t mark, uint8_t level) const;

    void Server_RespHeroFateInfo(const Message& message);
    void Server_RespHeroFateUpdate(const Message& message);

private:
    uint16_t keep(const SingleHeroFateInfo& fate);  // the family; 0 for an unknown hero
    void strengthen(uint16_t mark) const;

    std::map<uint16_t, SingleHeroFateInfo> m_fates;
    std::map<uint8_t, int32_t> m_rewards;
};
