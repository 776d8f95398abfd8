#include "Classes/Data/EventTables.h"

#include "Classes/Data/Lists.h"
#include "Classes/Data/TableRegistry.h"
#include "engine/base/Random.h"

namespace {
constexpr int sevenDayTable = 61, wishingTable = 57, recoveryTable = 71, chatTable = 24;
constexpr uint16_t trialVersion = 10000;
constexpr int themeWithoutTrials = 3;
}  // namespace

EventTables::EventTables(TableRegistry& registry) : m_registry(registry) {
    registry.registerTable(sevenDayTable, "qz_data/TargetTask.xml", [this](const Row& root) {
        for (Row group : root) {
            SevenDayVecInfo day{group.u16("Days"), group.u16("KindID"), {}};
            for (Row row : group)
                day.tasks.push_back({row.u8("Level"), row.u16("Num"), row.u16("BuildID"),
                                     row.u16("BuildLevel"),
                                     groups<2>(row.text("ItemID"), Count::AtLeast,
                                               [](const auto& n) {
                                                   return ItemInfo{uint16_t(n[0]), uint16_t(n[1])};
                                               }),
                                     row.i32("TextId")});
            m_days[day.Days].push_back(std::move(day));
        }
        return true;
    });
    registry.registerTable(wishingTable, "qz_data/WishingWell.xml",
                           [this](const Row& root) { return loadWishingWell(root); });
    registry.registerTable(recoveryTable, "qz_data/ResourceRecovery.xml", [this](const Row& root) {
        m_recoveries.clear();
        for (Row row = root.child("List"); row; row = row.next("List"))
            m_recoveries.push_back({row.i32("ID"), row.i32("Type"), row.i32("Text"), row.i32("SingleCash")});
        return true;
    });
    registry.registerTable(chatTable, "qz_data/SocialChat.xml", [this](const Row& root) {
        for (Row row : root) {
            std::vector<int32_t> texts = numbers(row.text("Text"), ';');
            m_chatTexts.insert(texts.begin(), texts.end());
            m_chats.add(row.i32("ID"), {row.i32("ID"), std::move(texts)});
        }
        return true;
    });
}

bool EventTables::loadWishingWell(const Row& root) {
    root.read({{"TotalTime", &m_totalTime}, {"SecondTime", &m_secondTime}, {"ThirdTime", &m_thirdTime}});
    for (Row group : root) {
        T_WishingWellTheme theme{group.u8("Id"), group.u8("ItemNum"), group.i32("Text1"), {}};
        for (Row row : group) {
            uint16_t version = row.u16("Version");
            if (version != trialVersion) m_wishingVersion = std::max(m_wishingVersion, version);
            if (version == trialVersion && theme.Id == themeWithoutTrials) continue;
            auto limit = exactly<2>(row.text("Limit"));
            theme.items.push_back({row.u8("Type"),
                                   row.u8("Mark"),
                                   row.u8("BaseNum"),
                                   row.u16("PropId"),
                                   row.u16("SoulId"),
                                   {uint16_t(limit[0]), uint16_t(limit[1])}});
        }
        m_themes.add(theme.Id, std::move(theme));
    }
    return true;
}

const std::map<uint16_t, std::vector<SevenDayVecInfo>>& EventTables::sevenDays() {
    m_registry.load(sevenDayTable);
    return m_days;
}

const SevenDayVecInfo* EventTables::GetSevenDayInfo(int32_t kind) {
    for (const auto& [day, kinds] : sevenDays())
        for (const SevenDayVecInfo& group : kinds)
            if (group.KindID == kind) return &group;
    return nullptr;
}

const T_WishingWellItem* EventTables::GetWishingWellItem(uint8_t type, uint8_t mark) const {
    if (const T_WishingWellTheme* theme = GetWishingWellTheme(type))
        for (const T_WishingWellItem& item : theme->items)
            if (item.Mark == mark) return &item;
    return nullptr;
}

uint8_t EventTables::GetWishingPropNum(int32_t draw) const {
    return draw == 0 ? uint8_t(0) : draw == 1 ? m_secondTime : m_thirdTime;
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

bool EventTables::lists(int32_t category, int32_t text) const {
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
