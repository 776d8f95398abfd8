// What the player knows of his guild's hill, whether or not he is there: its buildings and the work on them,
// what helps all members and for how long, its guides, its welfare, and what he has had of it today. The map
// itself belongs to ConsortiaPlayer.
#pragma once

#include <map>
#include <optional>
#include <vector>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/GuildDomainRecords.h"
#include "Classes/Platform/base/Signal.h"

struct MSG_RESP_ROLEINFO;

class GuildDomain {
public:
    static inline Signal<> buffsChanged, battleBuffsChanged;
    static inline Signal<int32_t> buffRaised;

    // --- Buildings
    using Buildings = std::vector<MSG_RESP_DOMAIN_BUILDINFO_TEMP>;
    const Buildings& GetDomainBuildingData();              // with the seconds that are left now
    bool isBuilding() const { return !m_timers.empty(); }  // one at a time
    void _addDomainBuilding(const MSG_RESP_DOMAIN_BUILDINFO_TEMP& building);
    void _respOperateDomainBuild(uint8_t operation, const MSG_RESP_DOMAIN_BUILDINFO_TEMP& building,
                                 bool last);

    // --- What the members have bought for themselves, by their rows, with the seconds that are left
    static constexpr size_t MostBuffs = 2;
    const std::map<int32_t, float>& buffs() const { return m_buffs; }
    std::optional<float> GetDomainBuffSurplusTime(int32_t buff) const;
    // Of those that act in the next battle.
    std::vector<int32_t> battleBuffs() const;
    void _upgradeDomainBuff(int32_t buff);

    // --- Guides
    const std::vector<MSG_RESP_GUILD_HERO_INFO_TEMP>& guildHeroes() const { return m_heroes; }
    void _addGuildHero(const MSG_RESP_GUILD_HERO_INFO_TEMP& hero);
    int donations() const { return m_donations; }  // that are left
    int64_t donationTime() const;                  // seconds until there are more
    void MyRequestGuildDonate(GuildDonation kind, uint16_t hero, uint16_t value);

    // --- Welfare and defence
    int64_t chestTime() const;  // seconds until the next chest can be worked for
    int64_t salaryTime() const;
    void setChestTime(uint32_t seconds) { m_chestTime = float(seconds); }
    bool salaryWaits() const { return m_salaryWaits; }
    bool hasNews() const { return m_news; }  // something waits in the welfare house
    void clearNews();
    int defendRewardLevel() const { return m_defendReward; }  // the highest whose first reward was taken
    bool firstNightPays() const;                              // the next one after it was held, too
    bool nightsPay() const;  // that, or what the club's nights bring each day

    // "Don't ask again" before a building is paid for.
    bool buildsWithoutAsking = false;

    // --- The player's life
    void fill(const MSG_RESP_ROLEINFO& role);
    void forgetGuild();  // his own buffs, gifts to its guides and rewards stay with him
    void _updateDomain(float seconds);

    // --- Answers
    void Server_RespDomainBuildinfo(const MSG_RESP_DOMAIN_BUILDINFO& message);
    void Server_RespDomainOperateBuild(const MSG_RESP_DOMAIN_OPERATEBUILD& message);
    void Server_RespDomainBuildUpdateBroadcast(const MSG_RESP_DOMAIN_BUILD_UPDATE_BROADCAST& message);
    void Server_RespDomainBufferInfo(const MSG_RESP_DOMAIN_BUFFERINFO& m);
    void Server_RespDomainBattleBuffer(const MSG_RESP_DOMAIN_BATTLE_BUFFER& message);
    void Server_RespGuildHeroInfo(const MSG_RESP_GUILD_HERO_INFO& message);
    void Server_RespGuildDonateNum(const MSG_RESP_GUILD_DONATE_NUM& message);
    void Server_RespDomainGuildSalaryInfo(const MSG_RESP_GUILD_SALARY_INFO& message);
    void Server_RespGuildDefendGetReward(const MSG_RESP_GUILD_DEFEND_GET_REWARD& message);
    void markNews();

private:
    Buildings m_buildings;
    std::map<int32_t, float> m_timers;  // by building
    std::map<int32_t, float> m_buffs;
    MSG_RESP_DOMAIN_BATTLE_BUFFER m_battleBuffs{};
    std::vector<MSG_RESP_GUILD_HERO_INFO_TEMP> m_heroes;
    int m_donations = 0;
    float m_donationTime = 0, m_chestTime = 0, m_salaryTime = 0;
    bool m_salaryWaits = false, m_news = false;
    uint16_t m_defendReward = 0;
};

extern PerAccount<GuildDomain> playerDomain;
