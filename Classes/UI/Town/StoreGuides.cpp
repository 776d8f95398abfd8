// The guides to larger stores. They begin when a store of level 1 is full and can be upgraded.
#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/UI/Guide/GuideSteps.h"

using namespace guide;

namespace {

constexpr Guide CellarGuide{56}, CisternGuide{57};

enum : uint32_t { TextCellarFull = 991518, TextLargerOne = 991519, TextCisternFull = 991521 };

struct StoreGuide {
    Guide guide;
    uint16_t house;
    int text;
    bool (*isFull)(const Player& me);
};
constexpr StoreGuide stores[] = {
    {CellarGuide, Houses::CoinCellar, TextCellarFull,
     [](const Player& me) { return me.GetMoney() >= me.GetMaxMoney(); }},
    {CisternGuide, Houses::DewCistern, TextCisternFull,
     [](const Player& me) { return me.GetCrystal() >= me.GetMaxCrystal(); }},
};

// Whether the player could upgrade the store at once.
bool canGrow(const Building& store) {
    const Player& me = *GetMainPlayer();
    const T_BuildLvlInfo* next = buildingTables().GetBuildLvlInfo(store.GetBaseID(), store.GetLvl() + 1);
    if (!next || !me.CheckUpgradeBuilding(store)) return false;
    const bool lacksBuilding = me.CheckBuildingDepend(*next) != nullptr;
    const bool canPay =
        me.GetMoney() >= int32_t(next->Upgrade_Gold) && me.GetCrystal() >= int32_t(next->Upgrade_Crystal);
    const bool hasFreeBuilder = me.GetBuildingQueueNum() < me.GetBuildingQueueMax();
    return !lacksBuilding && canPay && hasFreeBuilder;
}

GuideBegin begins(const StoreGuide& row) {
    const Building* store = buildingOf(row.house);
    if (!store || !isQuietCity()) return GuideBegin::Later;
    if (store->GetLvl() > 1) return GuideBegin::Learned;
    return nowIf(row.isFull(*GetMainPlayer()) && canGrow(*store));
}

void addStoreGuide(const StoreGuide& row) {
    // The store's button in the town opens a window, whose button begins the upgrade.
    constexpr const char *town = "GameFrame", *buttonInTown = "ButtomCanvas.UpgradeBtn";
    constexpr const char *window = "BuildUpgradeFrame",
                         *buttonInWindow = "CanvasMain.CanvasUpgrade.UpgradeBtn";
    const auto upgradeAndEnd = [=] {
        press(window, buttonInWindow)();
        return GuideTurn::end();
    };
    add({.guide = row.guide,
         .steps = {{.act = deselectBuilding(), .text = row.text},
                   {.target = building(row.house)},
                   {.act = choose(row.house), .target = control(town, buttonInTown)},
                   {.act = press(town, buttonInTown),
                    .text = TextLargerOne,
                    .target = control(window, buttonInWindow),
                    .hand = true,
                    .panel = GuidePanel::Left},
                   {.act = upgradeAndEnd}},
         .begins = [&row] { return begins(row); }});
}

}  // namespace

void InstallStoreGuides() {
    for (const StoreGuide& row : stores) {
        addStoreGuide(row);
        offerAtHome(row.guide);
    }
}
