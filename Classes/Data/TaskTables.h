// The table of achievements: those with pages of their own, and hidden ones, which are shown in the list of
// cash rewards.
#pragma once

#include <list>
#include <map>
#include <vector>

#include "Classes/Data/Tasks.h"

class Row;
class TableRegistry;

class TaskTables {
public:
    explicit TaskTables(TableRegistry& registry);

    // Return null for an unknown task or level. Levels count from 1.
    const ExtendTaskInfo* GetTaskInfo(uint16_t id);
    const TaskLevelInfo* GetTaskLevelInfo(uint16_t id, uint8_t level);

    // These three functions don't read the table: it has to be loaded before.
    const std::vector<TaskTitle>& taskTitles() const { return m_titles; }  // the pages of achievements
    // Returns the tasks of a page. `kind`: its `BaseKind`.
    std::vector<const ExtendTaskInfo*> GetExtendTaskInfoList(uint16_t kind) const;
    const std::list<ExtendTaskInfo>& hiddenTasks() const { return m_hidden; }

private:
    bool load(const Row& root);

    TableRegistry& m_registry;
    std::vector<TaskTitle> m_titles;
    // Lists, so that pointers to tasks stay valid while others are added.
    std::map<uint16_t, std::list<ExtendTaskInfo>> m_pages;  // by `BaseKind`
    std::list<ExtendTaskInfo> m_hidden;
};

TaskTables& taskTables();
