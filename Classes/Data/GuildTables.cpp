#include "Classes/Data/GuildTables.h"

#include <algorithm>

#include "Classes/Data/Lists.h"
#include "Classes/Data/StaticDB_Consortia.h"

namespace {

// Ids of tables in StaticDB.
constexpr int guildTable = 21, battleTable = 45, flameTable = 34, welfareTable = 56, territoryTable = 47;

// The kinds of groups in the guild's table.
enum GuildGroup { Levels = 0, Buffs = 1, Jobs = 2, Banners = 3, Bosses = 4, Spells = 5, CheckIns = 6 };
// The kinds of groups in the table of welfare.
enum WelfareGroup { Gifts = 1, Chests = 2, Limits = 4 };

std::vector<std::string> pieces(std::string_view text, char between) {
    std::vector<std::string> found;
    while (!text.empty()) {
        found.emplace_back(text.substr(0, text.find(between)));
        text.remove_prefix(std::min(found.back().size() + 1, text.size()));
    }
    return found;
}

template <class T>
const T* byId(const std::vector<T>& rows, int32_t id) {
    for (const T& row : rows)
        if (row.ID == id) return &row;
    return nullptr;
}

T_BuffInfo readBuff(const Row& row) {
    T_BuffInfo b;
    row.read({{"ID", &b.ID},
              {"Level", &b.Level},
              {"GroupID", &b.GroupID},
              {"FrontID", &b.FrontID},
              {"MagicID", &b.MagicID},
              {"ResourcesAddition", &b.ResourcesAddition},
              {"LowerHurt", &b.LowerHurt},
              {"UpgradeMoney", &b.UpgradeMoney},
              {"CostMoney", &b.CostMoney},
              {"Num", &b.Num},
              {"NameID", &b.NameID},
              {"TextId", &b.TextId},
              {"ImageIcon", &b.ImageIcon}});
    return b;
}

T_ConsortiaBoss readBoss(const Row& row) {
    T_ConsortiaBoss b;
    row.read({{"ID", &b.ID},
              {"Type", &b.Type},
              {"Level", &b.Level},
              {"FrontID", &b.FrontID},
              {"Pay", &b.Pay},
              {"RewardType", &b.RewardType},
              {"CostMoney", &b.CostMoney},
              {"Time", &b.Time},
              {"Honor", &b.Honor},
              {"NameID", &b.NameID},
              {"TextId", &b.TextId}});
    b.RankHonor = numbers(row.text("RankHonor"));
    for (int32_t hero : numbers(row.text("HeroID"), ';')) b.heroes.push_back({.hero = hero});

    // The first value of a list is for the first hero, and so on. Further values are ignored.
    auto spread = [&](const char* name, auto&& give) {
        std::vector<std::string> values = pieces(row.text(name), ';');
        for (size_t i = 0; i < std::min(values.size(), b.heroes.size()); ++i) give(b.heroes[i], values[i]);
    };
    auto number = [](const std::string& text) { return int32_t(parseNumber(text.c_str())); };
    spread("HP", [&](T_ConsortiaBossInfo& h, const std::string& v) {
        h.HP = number(v);
        b.HP += h.HP;
    });
    spread("PosX", [&](T_ConsortiaBossInfo& h, const std::string& v) { h.PosX = number(v); });
    spread("PosY", [&](T_ConsortiaBossInfo& h, const std::string& v) { h.PosY = number(v); });
    spread("ImageIcon", [](T_ConsortiaBossInfo& h, const std::string& v) { h.ImageIcon = v; });
    spread("ImageIcon1", [](T_ConsortiaBossInfo& h, const std::string& v) { h.ImageIcon1 = v; });
    return b;
}

}  // namespace

GuildTables::GuildTables(TableRegistry& registry) : m_registry(registry) {
    registry.registerTable(guildTable, "qz_data/Corps.xml",
                           [this](const Row& root) { return loadGuild(root); });
    registry.registerTable(battleTable, "qz_data/ConsortiaBattle.xml", [this](const Row& root) {
        m_battlesMax = root.child("Config").u16("BattleNumberMax");
        return true;
    });
    registry.registerTable(flameTable, "qz_data/ConsortiaFlame.xml", [this](const Row& root) {
        for (Row row = root.child("reward"); row; row = row.next("reward"))
            m_flames.add(row.u8("id"), {.percent = row.u16("percent"),
                                        .honorTimes = row.f64("honorTimes"),
                                        .chipTimes = row.f64("chipTimes"),
                                        .creditTimes = row.f64("creditTimes")});
        return true;
    });
    registry.registerTable(welfareTable, "qz_data/ConsortiaWelfare.xml", [this](const Row& root) {
        for (Row group : root) {
            int32_t type = group.i32("TypeID");
            if (type == Limits) m_chestsMax = group.i32("Unlimited");
            for (Row row : group) {
                if (type == Gifts)
                    m_gifts.add(row.u16("GiftsID"), {.GiftsID = row.u16("GiftsID"),
                                                     .GiftsQuota = row.u16("GiftsQuota"),
                                                     .GiftsLevel = row.u16("GiftsLevel"),
                                                     .GiftsTotal = row.u8("GiftsTotal")});
                if (type == Chests)
                    m_chests.add(row.u16("ChestsID"), {.ChestsID = row.u16("ChestsID"),
                                                       .ItemID = row.u16("ItemID"),
                                                       .RequiredActivity = row.u16("RequiredActivity")});
            }
        }
        return true;
    });
}

bool GuildTables::loadGuild(const Row& root) {
    root.read({{"CreateMoney", &m_costs.CreateMoney},
               {"InviteMoney", &m_costs.InviteMoney},
               {"AdvConsumption", &m_costs.AdvConsumption},
               {"Shard", &m_costs.Shard},
               // This number is about the guild's domain, so it is stored with the domain's tables.
               {"BattleNUM", &StaticDB_Consortia::Instance()->defendBattles}});
    int32_t kind = 0;  // a group without this attribute has that of the group before
    for (Row group : root) {
        group.read({{"KindID", &kind}});
        for (Row row : group) addGuildRow(kind, row);
    }
    return true;
}

void GuildTables::addGuildRow(int32_t kind, const Row& row) {
    switch (kind) {
        case Levels:
            m_levels.push_back({.LeaguerNum = row.i32("LeaguerNum"),
                                .UpgradeMoney = row.i32("UpgradeMoney"),
                                .Level = row.i32("Level"),
                                .NameID = row.i32("NameID"),
                                .TextId = row.i32("TextId"),
                                .ImageIcon = row.text("ImageIcon")});
            break;
        case Buffs: m_buffs.push_back(readBuff(row)); break;
        case Jobs:
            if (row.has("DonateMoney"))
                m_jobs.push_back({.ID = row.u8("ID"),
                                  .DonateMoney = row.i32("DonateMoney"),
                                  .NameID = row.i32("NameID"),
                                  .JobImage = row.text("JobImage")});
            break;
        case Banners:
            m_banners.push_back(
                {.ID = row.i32("ID"), .Cash = row.i32("Cash"), .ImageIcon = row.text("ImageIcon")});
            break;
        case Bosses: m_bosses.push_back(readBoss(row)); break;
        case Spells:
            if (row.has("MagicID")) m_spells.push_back(row.u8("MagicID"));
            break;
        case CheckIns:
            for (const auto& reward : groups<2>(row.text("Sign"), Count::AtLeast, [](const auto& n) {
                     return T_ConsortiaCheckInReward{.kind = uint8_t(n[0]), .amount = n[1]};
                 }))
                m_checkIn.push_back(reward);
            break;
        default: break;
    }
}

// --- Finding rows

const GuildTables& GuildTables::with(int table) const {
    m_registry.load(table);
    return *this;
}

const GuildCosts& GuildTables::guildCosts() const { return with(guildTable).m_costs; }
const std::vector<T_ConsortiaBoss>& GuildTables::guildBosses() const { return with(guildTable).m_bosses; }
const std::vector<T_CorpsBannerInfo>& GuildTables::guildBanners() const { return with(guildTable).m_banners; }
const std::vector<uint8_t>& GuildTables::guildSpells() const { return with(guildTable).m_spells; }
const std::vector<T_ConsortiaCheckInReward>& GuildTables::guildCheckInRewards() const {
    return with(guildTable).m_checkIn;
}

const T_ConsortiaLevelInfo* GuildTables::GetConsortiaLvlInfo(uint8_t level) const {
    return levelRow(with(guildTable).m_levels, level);
}

const T_BuffInfo* GuildTables::GetBuffInfo(int32_t id) const { return byId(with(guildTable).m_buffs, id); }

const T_BuffInfo* GuildTables::GetBuffInfoNextLvl(int32_t id) const {
    const T_BuffInfo* buff = GetBuffInfo(id);
    if (!buff) return nullptr;
    for (const T_BuffInfo& next : m_buffs)  // `GetBuffInfo` has loaded them
        if (next.GroupID == buff->GroupID && next.Level == buff->Level + 1) return &next;
    return nullptr;
}

const T_ConsortiaJob* GuildTables::GetConsortiaJob(int32_t donated) const {
    const T_ConsortiaJob* best = nullptr;
    for (const T_ConsortiaJob& job : with(guildTable).m_jobs)
        if (job.DonateMoney <= donated && (!best || job.DonateMoney > best->DonateMoney)) best = &job;
    return best;
}

const T_CorpsBannerInfo* GuildTables::GetCorpsBannerInfo(int32_t id) const {
    return byId(guildBanners(), id);
}

int32_t GuildTables::bannerPrice(int32_t banner, int32_t before) const {
    const auto price = [this](int32_t id) {
        const T_CorpsBannerInfo* row = GetCorpsBannerInfo(id);
        return row ? std::max(row->Cash, 0) : 0;
    };
    return price(before) > 0 ? 0 : price(banner);
}

const T_ConsortiaBoss* GuildTables::GetConsortiaBossInfo(uint8_t id) const { return byId(guildBosses(), id); }

int GuildTables::GetConsortiaBossCount(int32_t type) const {
    return int(std::ranges::count(guildBosses(), type, &T_ConsortiaBoss::Type));
}

uint16_t GuildTables::guildBattlesMax() const { return with(battleTable).m_battlesMax; }

const FlameReward* GuildTables::GetFlameReward(uint8_t id) const {
    return with(flameTable).m_flames.find(id);
}

uint8_t GuildTables::GetFlameRewardIndex(uint16_t percent) const {
    if (percent == 0) return 0;
    // Better rewards have lower ids, so the first one that fits is the best.
    for (const auto& [id, band] : with(flameTable).m_flames)
        if (band->percent <= percent) return id;
    return 0;
}

const DomainWelfareGiftsInfo* GuildTables::GetDomainWelfareInfo(uint16_t id) const {
    return with(welfareTable).m_gifts.find(id);
}

const DomainWelfareChestsInfo* GuildTables::GetDomainWelfareChestsInfo(uint16_t id) const {
    return with(welfareTable).m_chests.find(id);
}

int32_t GuildTables::welfareChestsMax() const { return with(welfareTable).m_chestsMax; }

// --- Territory

TerritoryTables::TerritoryTables(TableRegistry& registry) : m_registry(registry) {
    registry.registerTable(territoryTable, "qz_data/ConsortiaTerritory.xml",
                           [this](const Row& root) { return load(root); });
}

const TerritoryTables& TerritoryTables::read() const {
    m_registry.load(territoryTable);
    return *this;
}

bool TerritoryTables::load(const Row& root) {
    // If a row lacks one of these attributes, it gets the value from the previous row of its kind.
    uint16_t lineup = 0;
    int32_t power = 0;
    uint8_t position = 0;
    for (Row row : root) {
        std::string_view kind = row.element();
        if (kind == "Config")
            m_config = TerritoryConfig{.ConsortiaNpcLineup = row.i32("ConsortiaNpcLineup"),
                                       .MaxBattleTime = row.i32("MaxBattleTime")};
        if (kind == "Enroll")
            m_enroll = TerritoryEnroll{.WeekDay = row.i32("WeekDay"),
                                       .StartTime = row.i32("StartTime"),
                                       .NumberSum = row.i32("NumberSum")};
        if (kind == "Schedule")
            m_schedule.add(row.u16("Id"), {.Id = row.i32("Id"),
                                           .StartTime = row.i32("StartTime"),
                                           .EndTime = row.i32("EndTime"),
                                           .EnrollNumber = row.i32("EnrollNumber")});
        if (kind == "MonsterLineup") {
            row.read({{"Id", &lineup}, {"BattlePower", &power}});
            auto monsters = groups<5>(row.text("Monster"), Count::Exactly, [](const auto& n) {
                return TerritoryMonster{.hero = uint16_t(n[0]),
                                        .level = uint8_t(n[1]),
                                        .skillLevel = uint8_t(n[2]),
                                        .talent = uint8_t(n[3]),
                                        .position = uint8_t(n[4])};
            });
            m_lineups.add(lineup, {.Id = lineup, .BattlePower = power, .heroes = std::move(monsters)});
        }
        if (kind == "Fort") {
            TerritoryFortInfo fort{.Id = row.i32("Id"),
                                   .Type = row.i32("Type"),
                                   .Capacity = row.i32("Capacity"),
                                   .Point = row.i32("Point"),
                                   .NpcLineup = row.i32("NpcLineup"),
                                   .links = {}};
            for (Row link : row)
                fort.links.push_back({.FortId = link.i32("FortId"), .MoveTime = link.i32("MoveTime")});
            m_forts.add(row.u16("Id"), std::move(fort));
        }
        if (kind == "RankingReward") m_rankingItem = row.u16("ItemId");
        if (kind == "Position") {
            row.read({{"Id", &position}});
            m_positions.add(position, {.PosX = row.u32("PosX"), .PosY = row.u32("PosY")});
        }
    }
    return true;
}
