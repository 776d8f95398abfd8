#include "Classes/Data/StaticDB_ST.h"

#include "Classes/Data/Lists.h"
#include "Classes/Data/Newest.h"
#include "engine/base/Random.h"

namespace {
constexpr int32_t DefaultHead = 209;            // the hero who is shown for an empty team
constexpr int BossGroup = 3;                    // `TypeId` of the events that are bosses
constexpr uint16_t LastVersion = 999;           // greater versions don't count
constexpr int32_t CannotBeBought = 99'999'999;  // the price of a purchase that the table doesn't list

// Returns the first number of each entry, for instance {201, 101} for "201,1;101,5".
template <class T>
std::set<T> firsts(const char* list) {
    std::vector<T> found = numbers<T>(list, ';');
    return {found.begin(), found.end()};
}
}  // namespace

StaticDB_ST* StaticDB_ST::Instance() {
    static Newest<StaticDB_ST> db;
    return db.get();
}

StaticDB_ST::StaticDB_ST() {
    registerTable(Plots, "qz_data/STL_Plot.xml", [this](const Row& root) {
        for (Row row : root)
            m_plots.add(row.u16("Id"), {.Type = row.u8("Type"),
                                        .NeedLv = row.u16("NeedLv"),
                                        .Id = row.u16("Id"),
                                        .ImgId = row.i32("ImgId"),
                                        .ImgId2 = row.i32("ImgId2"),
                                        .ImgId3 = row.i32("ImgId3")});
        return true;
    });
    registerTable(Levels, "qz_data/STL_LevelExp.xml", [this](const Row& root) {
        root.read({{"NeedFight", &m_powerLimit}});
        for (Row row : root) {
            T_STL_LevelExp l;
            row.read({{"Level", &l.Level},
                      {"Exp", &l.Exp},
                      {"MonsterNum", &l.MonsterNum},
                      {"EventNum", &l.EventNum},
                      {"MaxSP", &l.MaxSP},
                      {"BuySP", &l.BuySP}});
            m_levels.add(l.Level, l);
        }
        return true;
    });
    registerTable(Monsters, "qz_data/STL_Monster.xml",
                  [this](const Row& root) { return loadMonsters(root); });
    registerTable(Stamina, "qz_data/STL_BuySP.xml", [this](const Row& root) {
        m_restoreSP = root.i32("RestoreSP");
        for (Row row : root) m_staminaPrices.push_back(row.i32("NeedGems"));
        return true;
    });
    registerTable(Bosses, "qz_data/STL_RandomEvent.xml",
                  [this](const Row& root) { return loadBosses(root); });
}

bool StaticDB_ST::loadMonsters(const Row& root) {
    for (Row row : root) {
        MonsterTeam team;
        team.heads = {DefaultHead};
        int32_t best = 0;
        for (const auto& [position, hero, level] : groups<3>(row.text("Monster"), Count::AtLeast)) {
            // The last digit of the position is the slot, from 1.
            const int slot = std::max(std::abs(position) % 10 - 1, 0);
            team.slots[size_t(slot)] = {.hero = hero, .level = level};
            if (level > best) {
                best = level;
                team.heads = {hero};
            } else if (level == best) {
                team.heads.push_back(hero);
            }
        }
        row.read({{"UseGems", &team.UseGems}, {"UseSP", &team.UseSP}});
        m_teams.add(row.i32("Id"), std::move(team));
    }
    return true;
}

bool StaticDB_ST::loadBosses(const Row& root) {
    int32_t type = 0;  // a group without this attribute has that of the group before
    for (Row group : root) {
        group.read({{"TypeId", &type}});
        if (type != BossGroup) continue;
        for (Row row : group) {
            Row details = row.child();
            std::vector<int32_t> monsters = numbers(details.text("MonsterId"), ';');
            m_bosses.push_back({.ID = row.i32("ID"),
                                .monster = monsters.size() > 1 ? monsters[1] : 0,  // the first isn't used
                                .items = firsts<uint16_t>(details.text("SelfRewardItemId")),
                                .currencies = firsts<uint8_t>(details.text("SelfRewardcurrency")),
                                .texts = numbers(details.text("BOSS_text"), ';')});
            if (uint16_t version = details.u16("BOSS_Version"); version <= LastVersion)
                m_bossVersion = std::max(m_bossVersion, version);
        }
    }
    return true;
}

void StaticDB_ST::GetAdditionPlots(std::map<uint16_t, T_STL_PLOT>& plots, uint16_t above,
                                   uint16_t upTo) const {
    plots.clear();
    for (const auto& [id, plot] : m_plots)
        if (plot->NeedLv > above && plot->NeedLv <= upTo) plots[id] = *plot;
}

int32_t StaticDB_ST::GetSTLExpByLvl(uint8_t level) const {
    const T_STL_LevelExp* row = GetSTLvlInfo(level);
    return row ? row->Exp : 0;
}

uint8_t StaticDB_ST::GetBuySp(uint8_t level) const {
    const T_STL_LevelExp* row = GetSTLvlInfo(level);
    return row ? row->BuySP : uint8_t(0);
}

int32_t StaticDB_ST::GetSandTableLvl(int32_t experience) {
    load(Levels);
    if (m_levels.empty()) return 1;
    int32_t highest = 0;
    for (const auto& [level, row] : m_levels) {
        if (row->Exp == experience) return level;
        if (row->Exp > experience) return level - 1;
        highest = level;
    }
    return highest;
}

uint32_t StaticDB_ST::GetSTPowerLimit() {
    load(Levels);
    return m_powerLimit;
}

const StaticDB_ST::MonsterTeam& StaticDB_ST::teamOf(int32_t id) const {
    static const MonsterTeam unknown{};
    const MonsterTeam* team = m_teams.find(id);
    return team ? *team : unknown;
}

void StaticDB_ST::GetSTMonsterTeam(int32_t id, Team& slots) const {
    const MonsterTeam& team = teamOf(id);
    slots.assign(team.slots.begin(), team.slots.end());
}

int32_t StaticDB_ST::GetSTMonsterTeamHead(int32_t id) {
    const std::vector<int32_t>& heads = teamOf(id).heads;
    return heads.empty() ? 0 : heads[size_t(engine::randomInt()) % heads.size()];
}

int32_t StaticDB_ST::GetGodKillSTMosterCost(int32_t id) const { return teamOf(id).UseGems; }
int32_t StaticDB_ST::GetKillSTMosterSPCost(int32_t id) const { return teamOf(id).UseSP; }

int32_t StaticDB_ST::GetBuySPNeedCredit(int32_t purchase) const {
    const bool isListed = purchase >= 0 && size_t(purchase) < m_staminaPrices.size();
    return isListed ? m_staminaPrices[size_t(purchase)] : CannotBeBought;
}

const T_ST_Boss* StaticDB_ST::GetSTBossInfo(int32_t id) const {
    for (const T_ST_Boss& boss : m_bosses)
        if (boss.ID == id) return &boss;
    return nullptr;
}
