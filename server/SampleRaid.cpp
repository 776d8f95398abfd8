#include "server/SampleRaid.h"

#include <algorithm>

#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Net/RoleInfo.h"
#include "server/Records.h"

namespace {

constexpr const char* neighbours[] = {"Hubert", "Old Mother Crumb", "Sir Loin", "Petronella"};
constexpr int32_t StoreRoom = 270'000, MostRibbons = 50;
constexpr int64_t FirstNeighbour = 2001;
constexpr uint8_t Lamp = 1;  // the main building
constexpr uint16_t HeroKinds[] = {211, 241, 311, 481, 491, 731, 503, 504};

struct Found {  // 1018
    MsgHead head;
    uint8_t result, spare[23];
    uint32_t reportId;
    char name[32];
};
struct Skin {  // 3701
    MsgHead head;
    int32_t map;
    int64_t userId;
};

std::string listOf(const std::map<int32_t, int>& units) {
    std::string text;
    for (auto [id, count] : units)
        text += (text.empty() ? "" : "#") + std::to_string(id) + "," + std::to_string(count);
    return text;
}

}  // namespace

std::vector<std::string> SampleRaid::town(bool forBattle) {
    neighbour = {};
    neighbour.userId = FirstNeighbour + m_raids % std::size(neighbours);
    neighbour.name = neighbours[m_raids % std::size(neighbours)];
    neighbour.honor = MostRibbons;
    std::vector<std::string> messages;
    if (forBattle) {
        MSG_RESP_BATTLEBASEHERO heroes{{10, 1044}, 5, {1, 2, 3, 4, 5}};
        Found found{{sizeof found, 1018}, 0, {}, 0, {}};
        setText(found.name, neighbour.name);
        messages = {bytes(MSG_RESP_BATTLE_OPERATION{{sizeof(MSG_RESP_BATTLE_OPERATION), 4602},
                                                    7 + m_raids,
                                                    0,
                                                    MSG_RESP_BATTLE_OPERATION::OfBase,
                                                    0}),
                    bytes(heroes), bytes(found)};
    }
    constexpr int32_t homeHill = 7;
    messages.push_back(bytes(Skin{{sizeof(Skin), 3701}, homeHill, neighbour.userId}));
    messages.push_back(neighbour.heroes());
    for (const std::string& part : neighbour.buildings()) messages.push_back(part);
    messages.push_back(neighbour.soldierLevels());
    for (const std::string& barracks : neighbour.soldiers()) messages.push_back(barracks);
    messages.push_back(neighbour.roleInfo(false));
    ++m_raids;
    return messages;
}

void SampleRaid::lose(const std::string& m, bool mine) {
    enum : uint32_t { Soldier = 0, Hero = 1, BuildingOrSpell = 2 };
    const auto where = number<int32_t>(m, 8);
    const auto kind = number<uint32_t>(m, 12);
    const auto id = number<int32_t>(m, 16);
    auto& lost = mine ? m_ours : m_theirs;
    if (kind == Soldier) ++lost[id];
    if (kind == Hero && id >= 1 && size_t(id) <= std::size(HeroKinds)) lost[HeroKinds[id - 1]] = 20;
    if (kind != BuildingOrSpell) return;
    if (mine) {
        m_spells[id] = 1;
        return;
    }
    const SampleTown::Entry* building = neighbour.town.find(where);
    if (building && building->baseId == Lamp) m_lampFell = true;
    if (const int percent = number<int8_t>(m, 20); percent >= 0) m_percent = std::max(m_percent, percent);
}

std::vector<std::string> SampleRaid::finish() {
    MSG_RESP_FINISHBATTLE m{};
    m.head = {sizeof m, 1020};
    if (!m_begun) return {bytes(m)};
    const bool won = m_percent >= 50;
    m.result = uint8_t(m_percent | (m_lampFell ? 0x80 : 0));
    m.experience = m_percent * 20;
    m.money = m_money;
    m.crystal = m_crystal;
    m.honor = won ? MostRibbons * m_percent / 100 : 0;
    m_player.honor += m.honor;
    setText(m.units, listOf(m_theirs) + ";" + listOf(m_ours) + ";" + listOf(m_spells) + ";");
    for (uint8_t hero : m_sent) {
        const auto fighter = std::find_if(m_player.crew.begin(), m_player.crew.end(),
                                          [=](const auto& record) { return record.id == hero; });
        if (m.heroCount == std::size(m.heroes) || fighter == m_player.crew.end()) continue;
        fighter->exp += uint32_t(m.experience) / uint32_t(m_sent.size());
        m.heroes[m.heroCount] = hero;
        m.heroExp[m.heroCount++] = fighter->exp;
    }
    m_begun = false;
    return {bytes(m), SampleAccount::purse(SampleAccount::Coins, m_player.money),
            SampleAccount::purse(SampleAccount::Dew, m_player.crystal),
            SampleAccount::purse(SampleAccount::Ribbons, m_player.honor)};
}

std::vector<std::string> SampleRaid::answer(uint16_t request, const std::string& m) {
    switch (request) {
        case 1015: return town(false);
        case 1017: return town(true);
        case 1019: return finish();
        case 2000: lose(m, true); return {};
        case 2001: lose(m, false); return {};
        case 2007: m_sent.push_back(number<uint8_t>(m, 8)); return {};
        case 2009:
            m_begun = true;
            m_percent = 0, m_lampFell = false;
            m_money = m_crystal = 0;
            for (auto* units : {&m_theirs, &m_ours, &m_spells}) units->clear();
            m_sent.clear();
            return {};
        case 2008: {
            const auto count = std::min(number<uint32_t>(m, 8), 32u);
            for (uint32_t i = 0; i < count; ++i) {
                const SampleTown::Entry* from = neighbour.town.find(number<int32_t>(m, 12 + 8 * i));
                const auto amount = number<int32_t>(m, 16 + 8 * i);
                if (!from || amount < 0) continue;
                const bool coins = from->baseId % 2 == 0;  // mills and their stores
                (coins ? m_money : m_crystal) += amount;
                int32_t& purse = coins ? m_player.money : m_player.crystal;
                purse = std::max(purse, std::min(purse + amount, StoreRoom));
            }
            return {};
        }
        default: return {};
    }
}
