// The guides to larger stores. They begin when a store of level 1 is full and can be upgraded.
#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/HouseKinds.h"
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

bool canGrow(const Building& store) {
    const Player& me = *GetMainPlayer();
    const T_BuildLvlInfo* next = buildingTables().GetBuildLvlInfo(store.GetBaseID(), store.GetLvl() + 1);
    return next && me.CheckUpgradeBuilding(store) && !me.CheckBuildingDepend(*next) &&
           me.GetMoney() >= int32_t(next->Upgrade_Gold) &&
           me.GetCrystal() >= int32_t(next->Upgrade_Crystal) &&
           me.GetBuildingQueueNum() < me.GetBuildingQueueMax();
}

GuideBegin begins(const StoreGuide& row) {
    const Building* store = buildingOf(row.house);
    if (!store || !isQuietCity()) return GuideBegin::Later;
    if (store->GetLvl() > 1) return GuideBegin::Learned;
    return nowIf(row.isFull(*GetMainPlayer()) && canGrow(*store));
}

void addStoreGuide(const StoreGuide& row) {
    constexpr const char *town = "GameFrame", *upgrade = "ButtomCanvas.UpgradeBtn",
                         *plan = "BuildUpgradeFrame", *order = "CanvasMain.CanvasUpgrade.UpgradeBtn";
    add({.guide = row.guide,
         .steps = {{.act = deselectBuilding(), .text = row.text},
                   {.target = building(row.house)},
                   {.act = choose(row.house), .target = control(town, upgrade)},
                   {.act = press(town, upgrade),
                    .text = TextLargerOne,
                    .target = control(plan, order),
                    .hand = true,
                    .panel = GuidePanel::Left},
                   {.act =
                        [=] {
                            press(plan, order)();
                            return GuideTurn::end();
                        }}},
         .begins = [&row] { return begins(row); }});
}

}  // namespace

void InstallStoreGuides() {
    for (const StoreGuide& row : stores) {
        addStoreGuide(row);
        offerAtHome(row.guide);
    }
}
