#include "Classes/Logic/GuildDomain/GuildDomain.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <utility>

#include "Classes/Battle/BattleHub.h"
#include "Classes/Data/GuildTables.h"
#include "Classes/Data/StaticDB_Consortia.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Guild/GuildNews.h"
#include "Classes/Logic/GuildDomain/ConsortiaPlayer.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "Classes/Net/RoleInfo.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"

PerAccount<GuildDomain> playerDomain{PlayerHub::Clear::GuildDomain};

namespace {

using News = MSG_RESP_CONSORTIACHATBRO;

enum : uint32_t { TextBought = 36126, TextNotBought = 115043 };

void countDown(float& timer, float seconds) { timer = std::max(timer - seconds, 0.f); }

// Counts down all timers, and removes those that have run out. Returns whether there were any.
bool countDown(std::map<int32_t, float>& timers, float seconds) {
    for (auto& [id, left] : timers) left -= seconds;
    return std::erase_if(timers, [](const auto& timer) { return timer.second <= 0; }) > 0;
}

int64_t roundedUp(float seconds) { return int64_t(std::ceil(seconds)); }

// Replaces the entry with the same id. If there is none, adds this one.
template <class Entry>
void put(std::vector<Entry>& all, const Entry& entry) {
    const auto known = std::ranges::find(all, entry.id, &Entry::id);
    if (known == all.end())
        all.push_back(entry);
    else
        *known = entry;
}

// Creates a building's record from a short one, which contains neither its remaining time nor its hero. Both
// stay as they were in `known`; if the work `isDone`, no time remains.
MSG_RESP_DOMAIN_BUILDINFO_TEMP recordOf(const MSG_RESP_DOMAIN_BUILD_UPDATE_BROADCAST::Entry& entry,
                                        const GuildDomain::Buildings& known, bool isDone) {
    const auto before = std::ranges::find(known, uint16_t(entry.id), &MSG_RESP_DOMAIN_BUILDINFO_TEMP::id);
    MSG_RESP_DOMAIN_BUILDINFO_TEMP record =
        before == known.end() ? MSG_RESP_DOMAIN_BUILDINFO_TEMP{} : *before;
    if (isDone) record.seconds = 0;
    record.x = entry.x, record.y = entry.y;
    record.id = uint16_t(entry.id), record.kind = entry.kind, record.level = entry.level;
    return record;
}

}  // namespace

int64_t GuildDomain::donationTime() const { return roundedUp(m_donationTime); }
int64_t GuildDomain::chestTime() const { return roundedUp(m_chestTime); }
int64_t GuildDomain::salaryTime() const { return roundedUp(m_salaryTime); }

// --- Buildings

// Returns the buildings with the time that their work still takes. Work that has ended while the domain
// wasn't shown gets one second, so that its end is still requested from the server.
const GuildDomain::Buildings& GuildDomain::GetDomainBuildingData() {
    for (auto& building : m_buildings) {
        if (building.seconds < 1) continue;
        const auto timer = m_timers.find(building.id);
        building.seconds = timer == m_timers.end() ? 1 : std::max(int32_t(timer->second), 1);
    }
    return m_buildings;
}

void GuildDomain::_addDomainBuilding(const MSG_RESP_DOMAIN_BUILDINFO_TEMP& building) {
    put(m_buildings, building);
    if (building.seconds < 1)
        m_timers.erase(building.id);
    else
        m_timers[building.id] = float(building.seconds);
}

void GuildDomain::_respOperateDomainBuild(uint8_t operation, const MSG_RESP_DOMAIN_BUILDINFO_TEMP& building,
                                          bool last) {
    _addDomainBuilding(building);
    if (operation == DomainHeroPlaced)
        GetConsortiaPlayer()->RespSetGuildHeroBase(building.id, building.value, last);
    else
        GetConsortiaPlayer()->RespOperateBuild(operation, building, last);
}

void GuildDomain::Server_RespDomainBuildinfo(const MSG_RESP_DOMAIN_BUILDINFO& m) {
    if (m.userId != ownId()) return;
    for (const auto& building : Message::entries(m.buildings, m.count)) _addDomainBuilding(building);
    if (m.last == 1) GetConsortiaPlayer()->SetDomainBuildinfo(GetDomainBuildingData());
}

// The map shows upgrades at once, and other changes only when it is loaded again.
void GuildDomain::Server_RespDomainOperateBuild(const MSG_RESP_DOMAIN_OPERATEBUILD& m) {
    const auto buildings = Message::entries(m.buildings, m.count);
    for (const auto& building : buildings)
        if (m.operation == DomainUpgraded)
            _respOperateDomainBuild(m.operation, building, &building == &buildings.back());
        else
            _addDomainBuilding(building);
}

// The map gets moved buildings one by one, and upgraded ones all together.
void GuildDomain::Server_RespDomainBuildUpdateBroadcast(const MSG_RESP_DOMAIN_BUILD_UPDATE_BROADCAST& m) {
    const auto entries = Message::entries(m.buildings, m.count);
    for (const auto& entry : entries) {
        const auto record = recordOf(entry, GetDomainBuildingData(), m.operation == DomainUpgraded);
        if (m.operation == DomainMoved)
            _respOperateDomainBuild(m.operation, record, &entry == &entries.back());
        else
            _addDomainBuilding(record);
    }
    if (m.operation == DomainUpgraded) GetConsortiaPlayer()->Server_RespUpgradeWall(m);
    // Last, since the domain's screens then show the rest of the guild's money.
    Guild::edit([&](MSG_RESP_CONSORTIAMYSELF& guild) { guild.wealth = m.wealth; });
}

// --- Buffs

std::optional<float> GuildDomain::GetDomainBuffSurplusTime(int32_t buff) const {
    const auto active = m_buffs.find(buff);
    return active == m_buffs.end() ? std::nullopt : std::optional(active->second);
}

std::vector<int32_t> GuildDomain::battleBuffs() const {
    const auto buffs = Message::entries(m_battleBuffs.buffs, m_battleBuffs.count);
    return {buffs.begin(), buffs.end()};
}

void GuildDomain::Server_RespDomainBufferInfo(const MSG_RESP_DOMAIN_BUFFERINFO& m) {
    m_buffs.clear();
    for (const auto& buff : Message::entries(m.buffs, m.count))
        if (buff.seconds > 0) m_buffs[buff.id] = float(buff.seconds);
    buffsChanged();
}

void GuildDomain::Server_RespDomainBattleBuffer(const MSG_RESP_DOMAIN_BATTLE_BUFFER& message) {
    m_battleBuffs = message;
    battleBuffsChanged();
}

// A new level replaces the old one, both in the guild's list and among the player's active buffs.
void GuildDomain::_upgradeDomainBuff(int32_t id) {
    const T_BuffInfo* buff = guildTables().GetBuffInfo(id);
    if (!buff) return;
    const auto sameGroup = [&](int32_t other) {
        const T_BuffInfo* row = guildTables().GetBuffInfo(other);
        return row && row->GroupID == buff->GroupID;
    };
    Guild::edit([&](MSG_RESP_CONSORTIAMYSELF& guild) {
        const size_t count = std::min<size_t>(guild.buffCount, std::size(guild.buffs));
        uint8_t* end = guild.buffs + count;
        uint8_t* known = std::find_if(guild.buffs, end, sameGroup);
        if (known != end) {
            *known = buff->ID;
        } else if (count < std::size(guild.buffs)) {
            guild.buffs[count] = buff->ID;
            guild.buffCount = uint8_t(count + 1);
        }
    });
    const auto active =
        std::ranges::find_if(m_buffs, [&](const auto& entry) { return sameGroup(entry.first); });
    if (active == m_buffs.end()) return;
    const float left = active->second;
    m_buffs.erase(active);
    m_buffs[buff->ID] = left;
}

// --- Heroes of the guild

void GuildDomain::_addGuildHero(const MSG_RESP_GUILD_HERO_INFO_TEMP& hero) { put(m_heroes, hero); }

void GuildDomain::Server_RespGuildHeroInfo(const MSG_RESP_GUILD_HERO_INFO& m) {
    for (const auto& hero : Message::entries(m.heroes, m.count)) _addGuildHero(hero);
    GetConsortiaPlayer()->SetGuildHeroInfo(m_heroes);
}

void GuildDomain::Server_RespGuildDonateNum(const MSG_RESP_GUILD_DONATE_NUM& m) {
    m_donations = m.left;
    m_donationTime = float(std::max(m.seconds, 0));
}

// The waiting time starts with the first donation after the number was full.
void GuildDomain::MyRequestGuildDonate(GuildDonation kind, uint16_t hero, uint16_t value) {
    if (m_donations < 1 || !RequestGuildDonate(kind, hero, value)) return;
    const StaticDB_Consortia* tables = StaticDB_Consortia::Instance();
    const bool wasFull = m_donations == tables->donationLimit;
    --m_donations;
    if (wasFull) m_donationTime = float(tables->donationCooldown);
}

// --- Welfare and defence

void GuildDomain::markNews() {
    m_news = true;
    City::refresh();
}

void GuildDomain::clearNews() {
    if (std::exchange(m_news, false)) City::refresh();
}

void GuildDomain::Server_RespDomainGuildSalaryInfo(const MSG_RESP_GUILD_SALARY_INFO& m) {
    if (m.open == 1) m_salaryTime = float(std::max(m.seconds, 0));
    m_salaryWaits = m.amount != 0;
    City::refresh();
}

void GuildDomain::Server_RespGuildDefendGetReward(const MSG_RESP_GUILD_DEFEND_GET_REWARD& m) {
    if (m.result) return;
    say(Texts::ThisOneIsYours);
    if (m.kind == DefendFirstPass) m_defendReward = uint16_t(m.level);
    // Edits the record for both kinds of prizes, since this also updates the screen that shows them.
    Guild::edit([&](MSG_RESP_CONSORTIAMYSELF& guild) {
        if (m.kind == DefendDaily) guild.defendReward = 0;
    });
}

// --- Login, leaving the guild, time

void GuildDomain::forgetGuild() {
    m_buildings.clear();
    m_timers.clear();
    m_heroes.clear();
    m_battleBuffs = {};
    m_chestTime = m_salaryTime = 0;
    m_salaryWaits = m_news = false;
}

void GuildDomain::fill(const MSG_RESP_ROLEINFO& role) {
    MSG_RESP_DOMAIN_BUFFERINFO buffs{};
    static_assert(sizeof buffs.buffs == sizeof role.domainBuffers);
    std::memcpy(buffs.buffs, role.domainBuffers, sizeof buffs.buffs);
    buffs.count = role.domainBuffer;
    Server_RespDomainBufferInfo(buffs);
    m_donations = role.guildHeroDonations;
    m_donationTime = float(role.guildDonationTime);
    m_defendReward = role.guildDefendReward;
}

bool GuildDomain::firstVictoryPays() const { return m_defendReward + 1 < Guild::record().defendLevel; }
bool GuildDomain::nightsPay() const {
    return Guild::isMember() && (Guild::record().defendReward || firstVictoryPays());
}

void GuildDomain::_updateDomain(float seconds) {
    for (float* timer : {&m_chestTime, &m_salaryTime, &m_donationTime}) countDown(*timer, seconds);
    countDown(m_timers, seconds);
    if (countDown(m_buffs, seconds)) buffsChanged();
}

void InstallGuildDomain() {
    GuildDomain* domain = &*playerDomain;
    BattleHub::get().buffs = [=] { return domain->battleBuffs(); };

    PlayerHub::on(PlayerHub::Snapshot::GuildDomain,
                  [=](const MSG_RESP_ROLEINFO& role) { domain->fill(role); });
    GuildNews::left.listen([=] { domain->forgetGuild(); });
    GuildNews::onMembership([](bool member) {
        if (!member) GetConsortiaPlayer()->ReturnHome();
    });
    Messages::on(*domain, &GuildDomain::Server_RespDomainBuildinfo);
    Messages::on(*domain, &GuildDomain::Server_RespDomainOperateBuild);
    Messages::on(*domain, &GuildDomain::Server_RespDomainBuildUpdateBroadcast);
    Messages::on(*domain, &GuildDomain::Server_RespDomainBufferInfo);
    Messages::on(*domain, &GuildDomain::Server_RespDomainBattleBuffer);
    Messages::on<MSG_RESP_DOMAIN_BUY_BUFFER>([](auto& m) {
        if (m.silent) return;
        if (m.result == m.Done) say(TextBought);
        if (m.result == m.Refused) say(TextNotBought);
    });
    Messages::on<MSG_RESP_DOMAIN_BUFFER_UPGRADE>([](auto& message) {
        if (message.result == 0) say(Texts::Done);
    });

    Messages::on(*domain, &GuildDomain::Server_RespGuildHeroInfo);
    Messages::on(*domain, &GuildDomain::Server_RespGuildDonateNum);
    Messages::on(*GetConsortiaPlayer(), &ConsortiaPlayer::RespGuildDonateList);
    // The answers to `RequestGuildHeroStar`, `RequestGuildHeroChange` and `RequestSetGuildHeroBase` only
    // confirm them. The changes arrive in other messages.
    for (uint16_t id : {3543, 3545, 3561}) Messages::on(id, [] {});
    Messages::on(*domain, &GuildDomain::Server_RespGuildDefendGetReward);

    GuildNews::on(News::BuffRaised, [=](const News& news) {
        domain->_upgradeDomainBuff(news.value);
        GuildDomain::buffRaised(news.value);
    });
    GuildNews::on(News::DomainBuilding, [=](const News& news) {
        const auto& building = news.building;
        constexpr bool last = true;
        domain->_respOperateDomainBuild(building.operation,
                                        {.seconds = news.buildingTime,
                                         .x = building.x,
                                         .y = building.y,
                                         .id = building.id,
                                         .kind = building.kind,
                                         .level = building.level,
                                         .value = building.value},
                                        last);
    });
    GuildNews::on(News::HeroJoined, [=](const News& news) {
        domain->_addGuildHero(news.hero);
        GetConsortiaPlayer()->UpdateGuildHero(news.hero);
    });
    InstallConsortiaPlayer();
}
