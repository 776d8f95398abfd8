// Reads the tables of the activities against the world boss.
#include <algorithm>

#include "Classes/Data/EventTables.h"
#include "Classes/Data/Lists.h"
#include "Classes/Data/TableRegistry.h"
#include "Classes/Data/WorldActivities.h"

namespace {
// Ids of tables in StaticDB.
constexpr int bossTable = 48, eventTable = 49, rewardTable = 50;
constexpr uint8_t quizEvent = 4;  // `EventId` of the questions
constexpr size_t donatedResources = 4;
}  // namespace

WorldTables::WorldTables(TableRegistry& registry) {
    registry.registerTable(bossTable, "qz_data/WorldBossOne.xml", [this](const Row& root) {
        for (Row row : root) m_bosses.insert(row.u16("Id"));
        return true;
    });
    registry.registerTable(eventTable, "qz_data/WorldEvent.xml",
                           [this](const Row& root) { return loadEvent(root); });
    registry.registerTable(rewardTable, "qz_data/WorldReward.xml",
                           [this](const Row& root) { return loadRewards(root); });
}

bool WorldTables::loadEvent(const Row& root) {
    m_challenges = root.u8("ChallengeTimes");
    // The four parts are recognised by their order.
    Row legions = root.child(), quizzes = legions.next(), donations = quizzes.next(),
        leaders = donations.next();

    for (Row row : legions)
        m_legions.push_back({.Frame = row.u16("Frame"),
                             .WaveNum = row.u16("WaveNum"),
                             .MonsterNum = row.u8("MonsterNum"),
                             .monsters = groups<4>(row.text("MonsterId"), Count::AtLeast, [](const auto& n) {
                                 return LegionMonster{.hero = uint16_t(n[0]),
                                                      .talent = uint16_t(n[3]),
                                                      .level = uint8_t(n[2]),
                                                      .skillLevel = uint8_t(n[1])};
                             })});

    for (Row row : quizzes) {
        if (row.u8("EventId") != quizEvent) continue;
        for (int32_t text : numbers(row.text("TextId"), ';'))
            m_quiz.push_back({.text = text, .Text1Id = row.i32("Text1Id"), .Text2Id = row.i32("Text2Id")});
        break;
    }

    // The lists have a pair for each resource that players can give.
    Row gifts = donations.child();
    auto pairs = [&](const char* name) {
        auto found = groups<2>(gifts.text(name), Count::AtLeast);
        found.resize(donatedResources);  // missing ones are 0
        return found;
    };
    auto rates = pairs("ExchangePercent"), sections = pairs("Section");
    for (size_t i = 0; gifts && i < donatedResources; ++i) {
        const auto [points, units] = rates[i];
        m_donations.add(uint8_t(i + 1), {.section = {sections[i][0], sections[i][1]},
                                         .rate = units ? float(points) / float(units) : 0});
    }

    for (uint8_t spell : numbers<uint8_t>(leaders.text("MagicId"))) m_spells.push_back(spell);
    for (Row row : leaders) {
        T_WB_Leader l;
        row.read({{"BossId", &l.BossId},
                  {"MonsterId", &l.monster},
                  {"HP", &l.HP},
                  {"BossText1", &l.BossText1},
                  {"PosX", &l.PosX},
                  {"PosY", &l.PosY},
                  {"Times", &l.Times},
                  {"BossIcon", &l.BossIcon}});
        std::vector<int32_t> texts = numbers(row.text("BossText"), ';');
        // Of a list with more than three texts only two are used.
        if (texts.size() != std::size(l.BossText)) texts.resize(std::min<size_t>(texts.size(), 2));
        std::copy(texts.begin(), texts.end(), l.BossText);
        m_leaders.add(l.BossId, std::move(l));
    }
    return true;
}

bool WorldTables::loadRewards(const Row& root) {
    for (Row ladder : root) {
        T_WorldRewardInfo info{.Id = ladder.u8("Id")};
        size_t sum = 0, most = 0;
        // A row can list several bands of ranks that get the same items.
        for (Row row : ladder)
            for (const auto& ranks : groups<2>(row.text("Ranking"), Count::Exactly)) {
                info.bands.push_back(
                    {.from = ranks[0],
                     .to = ranks[1],
                     .items = groups<2>(row.text("RewardItem"), Count::Exactly, [](const auto& n) {
                         return T_WorldRewardItem{.id = n[0], .count = n[1]};
                     })});
                sum += info.bands.back().items.size();
                most = std::max(most, info.bands.back().items.size());
            }
        // Players who donate get the rewards of all steps that they have reached.
        info.itemCount = uint8_t(info.Id == rewardTableOf(WBDonation) ? sum : most);
        m_rewards.add(info.Id, std::move(info));
    }
    return true;
}

const T_WorldReward* T_WorldRewardInfo::GetRewardByRankId(int32_t rank) const {
    for (const T_WorldReward& band : bands)
        if (band.to == 0 || rank <= band.to) return &band;
    return nullptr;
}

const T_WorldReward* WorldTables::GetWorldRewardByRankId(uint8_t event, int32_t rank) const {
    const T_WorldRewardInfo* ladder = GetWorldRewardInfo(event);
    return ladder ? ladder->GetRewardByRankId(rank) : nullptr;
}
