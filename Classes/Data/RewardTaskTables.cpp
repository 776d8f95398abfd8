#include <algorithm>

#include "Classes/Data/EventTables.h"
#include "Classes/Data/TableRegistry.h"

namespace {
// Ids of tables in StaticDB.
constexpr int TaskTable = 26, PriceTable = 27, CompletionTable = 28, PowerTable = 29;
constexpr int16_t LastVersion = 999;  // rows with a greater version don't count for `rewardTaskVersion`
}  // namespace

RewardTaskTables::RewardTaskTables(TableRegistry& registry) {
    registry.registerTable(TaskTable, "qz_data/ExtPowerDetailTask.xml",
                           [this](const Row& root) { return loadTasks(root); });
    registry.registerTable(PriceTable, "qz_data/QuestCashCost.xml", [this](const Row& root) {
        for (Row group : root) {
            const int32_t use = group.has("TypeId") ? group.i32("TypeId") : -1;
            if (use < QuickFinish || use > RefreshShop) continue;  // not a `Use`
            m_prices[use].most = group.i32("MaxNum");
            for (Row row : group) m_prices[use].byUses.try_emplace(row.u8("UseTimes"), row.u16("CashCost"));
        }
        return true;
    });
    registry.registerTable(CompletionTable, "qz_data/ExtPowerTaskComplete.xml",
                           [this](const Row& root) { return loadCompletions(root); });
    registry.registerTable(PowerTable, "qz_data/ExtPowerTask.xml", [this](const Row& root) {
        uint8_t place = 0;  // a row without this attribute has that of the row before
        for (Row row : root) {
            row.read({{"QuestNum", &place}});
            m_openPower[place] = row.i32("MaxPower");
        }
        return true;
    });
}

bool RewardTaskTables::loadTasks(const Row& root) {
    m_version = 0;
    for (Row group : root)
        for (Row row : group) {
            T_RewardTaskInfo task;
            task.MakeId = group.u16("MakeId");
            task.NameID = group.i32("NameID");
            task.ImageIcon = group.text("ImageIcon");
            row.read({{"TaskId", &task.TaskId},
                      {"TextId", &task.TextId},
                      {"Cash", &task.Cash},
                      {"HeroID", &task.HeroID},
                      {"ItemID", &task.ItemID},
                      {"QuestLevel", &task.QuestLevel},
                      {"TaskType", &task.TaskType},
                      {"Condition_Num", &task.Condition_Num},
                      {"UseCash", &task.UseCash},
                      {"HeroNum", &task.HeroNum},
                      {"ItemNum", &task.ItemNum},
                      {"Condition_Rate", &task.Condition_Rate},
                      {"Gold", &task.Gold},
                      {"Honor", &task.Honor},
                      {"HeroChip", &task.HeroChip},
                      {"soilderId", &task.soilderId},
                      {"Crystal", &task.Crystal}});
            const int16_t version = row.i16("Version");
            if (version <= LastVersion) m_version = std::max(m_version, version);
            const uint16_t id = task.TaskId;
            m_tasks.add(id, std::move(task));
        }
    return true;
}

bool RewardTaskTables::loadCompletions(const Row& root) {
    for (Row series : root)
        for (Row row : series) {
            T_RewardTaskCompleteInfo completion;
            series.read({{"MakeId", &completion.MakeId},
                         {"RewardNum", &completion.RewardNum},
                         {"FistReward", &completion.FistReward},
                         {"SecondReward", &completion.SecondReward},
                         {"ThirdReward", &completion.ThirdReward}});
            row.read({{"TaskId", &completion.TaskId},
                      {"QuestNum2", &completion.QuestNum2},
                      {"Honor", &completion.Honor},
                      {"ItemNum", &completion.ItemNum},
                      {"ItemNum2", &completion.ItemNum2},
                      {"HeroChip", &completion.HeroChip}});
            // Only the low 8 bits of these three are read.
            completion.ItemID = row.u8("ItemID");
            completion.QuestNum = row.u8("QuestNum");
            completion.ItemID2 = row.u8("ItemID2");
            const uint16_t id = completion.TaskId;
            m_completions.add(id, std::move(completion));
        }
    return true;
}

int32_t RewardTaskTables::GetRTOpenPower(uint8_t place) const {
    const auto power = m_openPower.find(place);
    return power == m_openPower.end() ? -1 : power->second;
}

uint16_t RewardTaskTables::price(Use use, int32_t uses) const {
    const auto& prices = m_prices[use].byUses;
    const auto price = prices.find(uint8_t(uses));
    return price == prices.end() ? uint16_t(0) : price->second;
}
