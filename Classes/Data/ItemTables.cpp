#include "Classes/Data/ItemTables.h"

#include <algorithm>
#include <utility>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/Lists.h"
#include "Classes/Data/TableRegistry.h"
#include "engine/base/FormatText.h"

namespace {

// Ids of tables in StaticDB.
constexpr int itemTable = 30, resourceTable = 60, nobilityTable = 19;
// `bagGroup`: the group with the sizes of the bag. `lastItemGroup`: the last `E_ItemGroup`; of the groups
// after it, no items are read.
constexpr int bagGroup = 99, lastItemGroup = RuneGroup;
constexpr size_t longestIconPath = 31;

T_ItemInfo readItem(const Row& row, uint8_t group) {
    T_ItemInfo i;
    i.GroupType = group;
    row.read({{"Id", &i.Id},
              {"SType", &i.SType},
              {"Quality", &i.Quality},
              {"Only", &i.Only},
              {"SellType", &i.SellType},
              {"shop_unsing_limit", &i.shop_unsing_limit},
              {"StackNum", &i.StackNum},
              {"GiftId", &i.GiftId},
              {"SellValue", &i.SellValue},
              {"ShopNum", &i.ShopNum},
              {"ShopValue", &i.ShopValue},
              {"Data", &i.Data},
              {"NameId", &i.NameId},
              {"TextId", &i.TextId},
              {"TextId2", &i.TextId2}});
    if (row.has("ItemType")) i.ItemType = row.u16("ItemType");
    if (row.has("Icon")) {
        const bool isGear = group == InscriptionGroup || group == RuneGroup;
        const char* path = isGear ? "icon/Posy/%s.png" : "icon/bag/%s.png";
        i.IconPath = engine::formatText(path, row.text("Icon")).substr(0, longestIconPath);
    }
    return i;
}

}  // namespace

ItemTables::ItemTables(TableRegistry& registry) : m_registry(registry) {
    registry.registerTable(itemTable, "qz_data/QZitem.xml",
                           [this](const Row& root) { return loadItems(root); });
    registry.registerTable(resourceTable, "qz_data/ResTip.xml", [this](const Row& root) {
        for (Row row : root.child())
            m_resources.add(row.u16("Id"), {.Id = row.u16("Id"),
                                            .Comment = row.text("Comment"),
                                            .Icon = row.text("Icon"),
                                            .NameID = row.i32("NameID"),
                                            .Tip = row.i32("Tip")});
        return true;
    });
    registry.registerTable(nobilityTable, "qz_data/Rank.xml",
                           [this](const Row& root) { return loadNobility(root); });
}

void ItemTables::AddItemInfo(T_ItemInfo row) { m_items.add(row.Id, std::move(row)); }

bool ItemTables::loadItems(const Row& root) {
    if (!root) return false;
    root.read({{"CashCost1", &m_oneDraw}, {"CashCost2", &m_tenDraws}});
    for (Row group : root) {
        uint8_t type = group.u8("TypeId");
        for (Row row : group) {
            if (type <= lastItemGroup) m_items.add(row.u16("Id"), readItem(row, type));
            if (type == bagGroup)
                m_bagSteps.push_back(
                    {.Id = row.u8("Id"), .Name = row.u16("Name"), .CostCash = row.u16("CostCash")});
        }
    }
    return true;
}

bool ItemTables::loadNobility(const Row& root) {
    // A rank can have two features.
    constexpr const char* attributesOfFeatures[][4] = {{"TitleID1", "Comment1", "ComIcon1", "Reward1"},
                                                       {"TitleID2", "Comment2", "ComIcon2", "Reward2"}};
    for (Row row : root) {
        T_NobilityInfo n;
        n.index = uint8_t(m_nobility.size());
        row.read({{"Might", &n.Might},
                  {"RankId", &n.RankId},
                  {"Num", &n.Num},
                  {"Might_Rank", &n.Might_Rank},
                  {"Cash", &n.Cash},
                  {"Honor", &n.Honor},
                  {"Shard", &n.Shard},
                  {"GoblinAdd", &n.GoblinAdd},
                  {"LeagueHeroHP", &n.LeagueHeroHP},
                  {"LeagueHeroAttack", &n.LeagueHeroAttack},
                  {"LeagueHeroNum", &n.LeagueHeroNum},
                  {"Icon", &n.Icon},
                  {"Icon1", &n.Icon1}});
        for (const auto& [title, comment, icon, reward] : attributesOfFeatures) {
            if (!row.has(title)) break;
            T_GameFeature feature{.TitleID = row.i32(title),
                                  .Comment = row.i32(comment),
                                  .ComIcon = row.text(icon),
                                  .Reward = numbers(row.text(reward))};
            std::erase(feature.Reward, 0);
            n.features.push_back(std::move(feature));
        }
        if (row.has("GiftPackage")) {
            const auto goods = [](const auto& numbers) {  // type and id have 16 bits
                return RewardInfo{
                    .type = int16_t(numbers[0]), .id = int16_t(numbers[1]), .amount = numbers[2]};
            };
            n.package.push_back({.GiftName = row.i32("GiftName"),
                                 .Price = row.i32("Price"),
                                 .goods = groups<3>(row.text("GiftPackage"), Count::Exactly, goods)});
        }
        m_nobility.push_back(std::move(n));
    }
    return true;
}

int ItemTables::freeBagCells() const {
    int free = 0;
    for (const T_BagGridInfo& step : m_bagSteps)
        if (step.CostCash == 0) free = step.Name;
    return free;
}

const T_BagGridInfo* ItemTables::nextBagStep(int cells) const {
    const T_BagGridInfo* next = nullptr;
    for (const T_BagGridInfo& step : m_bagSteps)
        if (step.Name > cells && (!next || step.Name <= next->Name)) next = &step;
    return next;
}

const PlayerResInfo* ItemTables::GetPlayerResInfo(uint8_t kind) {
    m_registry.load(resourceTable);
    return m_resources.find(kind);
}

const std::vector<T_NobilityInfo>& ItemTables::nobility() {
    m_registry.load(nobilityTable);
    return m_nobility;
}

const T_NobilityInfo* ItemTables::GetNobilityInfo(int32_t index) {
    return index >= 0 && size_t(index) < nobility().size() ? &m_nobility[size_t(index)] : nullptr;
}

const T_NobilityInfo* ItemTables::GetNobilityInfoByBattlePower(int32_t power) {
    int32_t rank = -1;
    for (const T_NobilityInfo& n : nobility()) {
        if (n.Might > power) break;
        ++rank;
    }
    return GetNobilityInfo(std::max(rank, 0));
}
