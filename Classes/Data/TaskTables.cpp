#include "Classes/Data/TaskTables.h"

#include "Classes/Data/Lists.h"
#include "Classes/Data/Table.h"
#include "Classes/Data/TableRegistry.h"

namespace {

// Id of the table in StaticDB.
constexpr int taskTable = 11;

TaskLevelInfo readStep(const Row& row) {
    TaskLevelInfo s;
    row.read({{"RewardNum", &s.RewardNum},
              {"RewardType", &s.RewardType},
              {"BuildLevel", &s.BuildLevel},
              {"BuildID", &s.BuildID},
              {"Fighting_Power", &s.Fighting_Power},
              {"Num", &s.Num},
              {"SkillID", &s.SkillID},
              {"TextId", &s.TextId},
              {"TextId2", &s.TextId2},
              {"Exploit", &s.Exploit}});
    auto [item, count] = exactly<2>(row.text("ItemID"));
    s.ItemID = int16_t(item);
    s.ItemNum = int16_t(count);
    return s;
}

const ExtendTaskInfo* find(const std::list<ExtendTaskInfo>& tasks, int32_t id) {
    for (const ExtendTaskInfo& task : tasks)
        if (task.KindID == id) return &task;
    return nullptr;
}

}  // namespace

TaskTables::TaskTables(TableRegistry& registry) : m_registry(registry) {
    registry.registerTable(taskTable, "qz_data/Achievement.xml",
                           [this](const Row& root) { return load(root); });
}

bool TaskTables::load(const Row& root) {
    for (Row row : root.child("TitleList")) {
        m_titles.push_back({row.u16("BaseKind"), row.i32("TextID")});
        m_kinds[m_titles.back().BaseKind];  // creates the page, even if it has no tasks
    }
    for (Row row = root.child("List"); row; row = row.next("List")) {
        ExtendTaskInfo task;
        row.read({{"KindID", &task.KindID},
                  {"NameID", &task.NameID},
                  {"OrderID", &task.OrderID},
                  {"Hide", &task.Hide},
                  {"ImageIcon", &task.ImageIcon}});
        task.ShareID = row.i32("ShareID") == 1;
        for (Row step : row) task.Levels.push_back(readStep(step));
        (task.Hide == 1 ? m_hidden : m_kinds[row.u16("BaseKind")]).push_back(std::move(task));
    }
    return true;
}

const ExtendTaskInfo* TaskTables::GetTaskInfo(uint16_t id) {
    m_registry.load(taskTable);
    if (const ExtendTaskInfo* task = find(m_hidden, id)) return task;
    for (const auto& [kind, tasks] : m_kinds)
        if (const ExtendTaskInfo* task = find(tasks, id)) return task;
    return nullptr;
}

const TaskLevelInfo* TaskTables::GetTaskLevelInfo(uint16_t id, uint8_t step) {
    const ExtendTaskInfo* task = GetTaskInfo(id);
    return task ? levelRow(task->Levels, step) : nullptr;
}

std::vector<const ExtendTaskInfo*> TaskTables::GetExtendTaskInfoList(uint16_t kind) const {
    std::vector<const ExtendTaskInfo*> list;
    if (auto tasks = m_kinds.find(kind); tasks != m_kinds.end())
        for (const ExtendTaskInfo& task : tasks->second) list.push_back(&task);
    return list;
}
