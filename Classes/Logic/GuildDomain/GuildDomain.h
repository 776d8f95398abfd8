// Data of the guild's domain, also while the player isn't there: its buildings and their work, buffs and
// their times, heroes, donations, welfare and prizes. The map itself is handled by `ConsortiaPlayer`.
#pragma once

#include <map>
#include <optional>
#include <vector>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/GuildDomainRecords.h"
#include "Classes/Platform/base/Signal.h"

struct MSG_RESP_ROLEINFO;

class GuildDomain {
public:
    static inline Signal<> buffsChanged;        // the buffs that the player has bought have changed
    static inline Signal<> battleBuffsChanged;  // the buffs for a battle that begins have changed
    static inline Signal<int32_t> buffRaised;   // the guild has reached this level of a buff

    // --- Buildings
    using Buildings = std::vector<MSG_RESP_DOMAIN_BUILDINFO_TEMP>;
    const Buildings& GetDomainBuildingData();              // with the current remaining times
    bool isBuilding() const { return !m_timers.empty(); }  // only one building can be worked on at a time
    // Adds a building, or replaces its old record.
    void _addDomainBuilding(const MSG_RESP_DOMAIN_BUILDINFO_TEMP& building);
    // Stores a building's new record, and shows it on the map. `operation`: a `DomainOperation`. `last`: no
    // others follow, so that the screens are updated.
    void _respOperateDomainBuild(uint8_t operation, const MSG_RESP_DOMAIN_BUILDINFO_TEMP& building,
                                 bool last);

    // --- Buffs that the player has bought
    static constexpr size_t MostBuffs = MSG_RESP_DOMAIN_BUFFERINFO::MostBuffs;
    const std::map<int32_t, float>& buffs() const { return m_buffs; }  // seconds left, by id
    // Seconds left; empty: the player doesn't have the buff.
    std::optional<float> GetDomainBuffSurplusTime(int32_t buff) const;
    std::vector<int32_t> battleBuffs() const;  // the ones that the server has sent for a battle
    void _upgradeDomainBuff(int32_t buff);     // the guild has reached this level of a buff

    // --- Heroes of the guild
    const std::vector<MSG_RESP_GUILD_HERO_INFO_TEMP>& guildHeroes() const { return m_heroes; }
    void _addGuildHero(const MSG_RESP_GUILD_HERO_INFO_TEMP& hero);  // adds a hero, or replaces his old record
    int donations() const { return m_donations; }  // number of donations that the player can still make
    int64_t donationTime() const;                  // seconds until the player can make all donations again
    // Requests a donation, if the player can still make one. `value`: as for `RequestGuildDonate`.
    void MyRequestGuildDonate(GuildDonation kind, uint16_t hero, uint16_t value);

    // --- Welfare and defence
    int64_t chestTime() const;  // seconds until the player can work for the next chest
    void setChestTime(uint32_t seconds) { m_chestTime = float(seconds); }
    int64_t salaryTime() const;  // seconds until the next daily pay
    bool salaryWaits() const { return m_salaryWaits; }
    bool hasNews() const { return m_news; }  // a chest or gift may wait in the welfare house
    void clearNews();
    // The last night whose prize for the first victory was taken.
    int defendRewardLevel() const { return m_defendReward; }
    bool firstVictoryPays() const;  // whether a prize for the first victory of a night waits
    bool nightsPay() const;         // whether any prize for the guild's nights waits

    // The player has ticked "Don't ask again" in the question before a building is paid for.
    bool buildsWithoutAsking = false;

    // --- Login, leaving the guild, time
    void fill(const MSG_RESP_ROLEINFO& role);
    void forgetGuild();  // keeps the player's own buffs, his donations and the prizes he has taken
    void _updateDomain(float seconds);  // called once a second: counts down all times

    // --- Messages of the server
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
    std::map<int32_t, float> m_timers;  // seconds until work is done, by building
    std::map<int32_t, float> m_buffs;
    MSG_RESP_DOMAIN_BATTLE_BUFFER m_battleBuffs{};
    std::vector<MSG_RESP_GUILD_HERO_INFO_TEMP> m_heroes;
    int m_donations = 0;
    float m_donationTime = 0, m_chestTime = 0, m_salaryTime = 0;  // seconds
    bool m_salaryWaits = false, m_news = false;
    uint16_t m_defendReward = 0;  // see `defendRewardLevel`
};

extern PerAccount<GuildDomain> playerDomain;
