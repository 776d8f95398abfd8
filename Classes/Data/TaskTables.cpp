#include "Classes/Data/TaskTables.h"

#include <algorithm>

#include "Classes/Data/Lists.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/Table.h"
#include "Classes/Data/TableRegistry.h"

namespace {

// Id of the table in StaticDB.
constexpr int taskTable = 11;

TaskLevelInfo readLevel(const Row& row) {
    TaskLevelInfo l;
    row.read({{"RewardNum", &l.RewardNum},
              {"RewardType", &l.RewardType},
              {"BuildLevel", &l.BuildLevel},
              {"BuildID", &l.BuildID},
              {"Fighting_Power", &l.Fighting_Power},
              {"Num", &l.Num},
              {"SkillID", &l.SkillID},
              {"TextId", &l.TextId},
              {"TextId2", &l.TextId2},
              {"Exploit", &l.Exploit}});
    auto [item, count] = exactly<2>(row.text("ItemID"));
    l.ItemID = int16_t(item);
    l.ItemNum = int16_t(count);
    return l;
}

const ExtendTaskInfo* find(const std::list<ExtendTaskInfo>& tasks, int32_t id) {
    for (const ExtendTaskInfo& task : tasks)
        if (task.KindID == id) return &task;
    return nullptr;
}

}  // namespace

Goods TaskLevelInfo::reward() const {
    if (SkillID) return {.type = RewardHero, .id = SkillID, .amount = 1};
    switch (E_TaskReward(RewardType)) {
        case TaskPaysCredits: return {.type = RewardCredits, .amount = RewardNum};
        case TaskPaysRedInk: return {.type = RewardRedEssence, .amount = RewardNum};
        case TaskPaysBlueInk: return {.type = RewardBlueEssence, .amount = RewardNum};
        case TaskPaysRibbons: return {.type = RewardHonor, .amount = RewardNum};
        case TaskPaysKeepsakes: return {.type = RewardKeepsakes, .amount = RewardNum};
        case TaskPaysThanks: return {.type = RewardMerit, .amount = RewardNum};
        case TaskPaysItem:
        case TaskPaysSeveral:
            if (ItemID <= 0) return {};
            return {.type = RewardItem, .id = ItemID, .amount = std::max(RewardNum, 1)};
    }
    return {};
}

TaskTables::TaskTables(TableRegistry& registry) : m_registry(registry) {
    registry.registerTable(taskTable, "qz_data/Achievement.xml",
                           [this](const Row& root) { return load(root); });
}

bool TaskTables::load(const Row& root) {
    for (Row row : root.child("TitleList"))
        m_titles.push_back({.BaseKind = row.u16("BaseKind"), .TextID = row.i32("TextID")});
    for (Row row = root.child("List"); row; row = row.next("List")) {
        ExtendTaskInfo task;
        row.read({{"KindID", &task.KindID},
                  {"NameID", &task.NameID},
                  {"OrderID", &task.OrderID},
                  {"Hide", &task.Hide},
                  {"ImageIcon", &task.ImageIcon}});
        task.ShareID = row.i32("ShareID") == 1;
        for (Row level : row) task.Levels.push_back(readLevel(level));
        auto& tasks = task.Hide == 1 ? m_hidden : m_pages[row.u16("BaseKind")];
        tasks.push_back(std::move(task));
    }
    return true;
}

const ExtendTaskInfo* TaskTables::GetTaskInfo(uint16_t id) {
    m_registry.load(taskTable);
    if (const ExtendTaskInfo* task = find(m_hidden, id)) return task;
    for (const auto& [kind, tasks] : m_pages)
        if (const ExtendTaskInfo* task = find(tasks, id)) return task;
    return nullptr;
}

const TaskLevelInfo* TaskTables::GetTaskLevelInfo(uint16_t id, uint8_t level) {
    const ExtendTaskInfo* task = GetTaskInfo(id);
    return task ? levelRow(task->Levels, level) : nullptr;
}

std::vector<const ExtendTaskInfo*> TaskTables::GetExtendTaskInfoList(uint16_t kind) const {
    std::vector<const ExtendTaskInfo*> list;
    if (auto page = m_pages.find(kind); page != m_pages.end())
        for (const ExtendTaskInfo& task : page->second) list.push_back(&task);
    return list;
}
