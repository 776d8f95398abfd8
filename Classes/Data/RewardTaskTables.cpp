#include "Classes/Data/EventTables.h"
#include "Classes/Data/TableRegistry.h"

namespace {
// Ids of tables in StaticDB.
constexpr int taskTable = 26, costTable = 27, completeTable = 28, openTable = 29;
constexpr int16_t lastVersion = 999;  // greater versions don't count
}  // namespace

RewardTaskTables::RewardTaskTables(TableRegistry& registry) {
    registry.registerTable(taskTable, "qz_data/ExtPowerDetailTask.xml",
                           [this](const Row& root) { return loadTasks(root); });
    registry.registerTable(costTable, "qz_data/QuestCashCost.xml", [this](const Row& root) {
        for (Row group : root) {
            int32_t use = group.has("TypeId") ? group.i32("TypeId") : -1;
            if (use < QuickFinish || use > RefreshShop) continue;
            m_prices[use].most = group.i32("MaxNum");
            for (Row row : group) m_prices[use].byUses.try_emplace(row.u8("UseTimes"), row.u16("CashCost"));
        }
        return true;
    });
    registry.registerTable(completeTable, "qz_data/ExtPowerTaskComplete.xml",
                           [this](const Row& root) { return loadCompletions(root); });
    registry.registerTable(openTable, "qz_data/ExtPowerTask.xml", [this](const Row& root) {
        uint8_t quality = 0;  // a row without this attribute has that of the row before
        for (Row row : root) {
            row.read({{"QuestNum", &quality}});
            m_openPower[quality] = row.i32("MaxPower");
        }
        return true;
    });
}

bool RewardTaskTables::loadTasks(const Row& root) {
    m_version = 0;
    for (Row group : root)
        for (Row row : group) {
            T_RewardTaskInfo t;
            t.MakeId = group.u16("MakeId");
            t.NameID = group.i32("NameID");
            t.ImageIcon = group.text("ImageIcon");
            row.read({{"TaskId", &t.TaskId},
                      {"TextId", &t.TextId},
                      {"Cash", &t.Cash},
                      {"HeroID", &t.HeroID},
                      {"ItemID", &t.ItemID},
                      {"QuestLevel", &t.QuestLevel},
                      {"TaskType", &t.TaskType},
                      {"Condition_Num", &t.Condition_Num},
                      {"UseCash", &t.UseCash},
                      {"HeroNum", &t.HeroNum},
                      {"ItemNum", &t.ItemNum},
                      {"Condition_Rate", &t.Condition_Rate},
                      {"Gold", &t.Gold},
                      {"Honor", &t.Honor},
                      {"HeroChip", &t.HeroChip},
                      {"soilderId", &t.soilderId},
                      {"Crystal", &t.Crystal}});
            if (int16_t version = row.i16("Version"); version <= lastVersion)
                m_version = std::max(m_version, version);
            m_tasks.add(t.TaskId, std::move(t));
        }
    return true;
}

bool RewardTaskTables::loadCompletions(const Row& root) {
    for (Row series : root)
        for (Row row : series) {
            T_RewardTaskCompleteInfo c;
            series.read({{"MakeId", &c.MakeId},
                         {"RewardNum", &c.RewardNum},
                         {"FistReward", &c.FistReward},
                         {"SecondReward", &c.SecondReward},
                         {"ThirdReward", &c.ThirdReward}});
            row.read({{"TaskId", &c.TaskId},
                      {"QuestNum2", &c.QuestNum2},
                      {"Honor", &c.Honor},
                      {"ItemNum", &c.ItemNum},
                      {"ItemNum2", &c.ItemNum2},
                      {"HeroChip", &c.HeroChip}});
            c.ItemID = row.u8("ItemID");
            c.QuestNum = row.u8("QuestNum");
            c.ItemID2 = row.u8("ItemID2");
            m_completions.add(c.TaskId, std::move(c));
        }
    return true;
}

int32_t RewardTaskTables::GetRTOpenPower(uint8_t quality) const {
    auto power = m_openPower.find(quality);
    return power == m_openPower.end() ? -1 : power->second;
}

uint16_t RewardTaskTables::price(Use use, int32_t uses) const {
    auto found = m_prices[use].byUses.find(uint8_t(uses));
    return found == m_prices[use].byUses.end() ? uint16_t(0) : found->second;
}
