#include "Classes/Data/EventTables.h"

#include <algorithm>

#include "Classes/Data/Lists.h"
#include "Classes/Data/TableRegistry.h"
#include "engine/base/Random.h"

namespace {
// Ids of tables in StaticDB.
constexpr int sevenDayTable = 61, recoveryTable = 71, chatTable = 24;
}  // namespace

EventTables::EventTables(TableRegistry& registry) : m_registry(registry) {
    registry.registerTable(sevenDayTable, "qz_data/TargetTask.xml", [this](const Row& root) {
        for (Row group : root) {
            SevenDayVecInfo goal{.Days = group.u16("Days"), .KindID = group.u16("KindID"), .tasks = {}};
            const auto item = [](const auto& n) {
                return ItemInfo{.id = uint16_t(n[0]), .count = uint16_t(n[1])};
            };
            for (Row row : group)
                goal.tasks.push_back({.Level = row.u8("Level"),
                                      .Num = row.u16("Num"),
                                      .BuildID = row.u16("BuildID"),
                                      .BuildLevel = row.u16("BuildLevel"),
                                      .items = groups<2>(row.text("ItemID"), Count::AtLeast, item),
                                      .TextId = row.i32("TextId")});
            m_goals[goal.Days].push_back(std::move(goal));
        }
        return true;
    });
    registry.registerTable(recoveryTable, "qz_data/ResourceRecovery.xml", [this](const Row& root) {
        m_recoveries.clear();
        for (Row row = root.child("List"); row; row = row.next("List"))
            m_recoveries.push_back({.ID = row.i32("ID"),
                                    .Type = row.i32("Type"),
                                    .Text = row.i32("Text"),
                                    .SingleCash = row.i32("SingleCash")});
        return true;
    });
    registry.registerTable(chatTable, "qz_data/SocialChat.xml", [this](const Row& root) {
        for (Row row : root) {
            std::vector<int32_t> texts = numbers(row.text("Text"), ';');
            m_chatTexts.insert(texts.begin(), texts.end());
            m_chats.add(row.i32("ID"), {.ID = row.i32("ID"), .texts = std::move(texts)});
        }
        return true;
    });
}

const std::map<uint16_t, std::vector<SevenDayVecInfo>>& EventTables::sevenDays() {
    m_registry.load(sevenDayTable);
    return m_goals;
}

const SevenDayVecInfo* EventTables::GetSevenDayInfo(int32_t kind) {
    for (const auto& [day, goals] : sevenDays())
        for (const SevenDayVecInfo& goal : goals)
            if (goal.KindID == kind) return &goal;
    return nullptr;
}

const T_ResRecovery* EventTables::GetResourceRecovery(int32_t id) {
    m_registry.load(recoveryTable);
    for (const T_ResRecovery& row : m_recoveries)
        if (row.ID == id) return &row;
    return nullptr;
}

int32_t EventTables::GetResourceRecoveryCash(int32_t id) {
    const T_ResRecovery* row = GetResourceRecovery(id);
    return row ? row->SingleCash : 0;
}

bool EventTables::isIn(BoardCategory category, int32_t text) const {
    const T_SocialChatInfo* chat = GetSocialChatInfo(category);
    return chat && std::find(chat->texts.begin(), chat->texts.end(), text) != chat->texts.end();
}

int32_t EventTables::RandomGetSocialChatTextId(int32_t category, int32_t excluded) const {
    const T_SocialChatInfo* chat = GetSocialChatInfo(category);
    if (!chat || chat->texts.empty()) return 0;
    std::vector<int32_t> others = chat->texts;
    std::erase(others, excluded);
    return others.empty() ? chat->texts[0] : others[size_t(engine::randomInt()) % others.size()];
}
