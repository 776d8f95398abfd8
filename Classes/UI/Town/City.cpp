// Installs the town's screen and the windows of buildings.
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Marketing/Marketing.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Player/PlayerNews.h"
#include "Classes/Logic/Tasks/Achievements.h"
#include "Classes/Logic/Town/TownNews.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/Platform/device/StageHub.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/Town/BuildEvolutionFrame.h"
#include "Classes/UI/Town/BuildUpgradeAddTimeFrame.h"
#include "Classes/UI/Town/BuildUpgradeFrame.h"
#include "Classes/UI/Town/GameFrame.h"

// Lets the town's screen show changes of the player, also while it is closed, since it can be shown again
// without an update.
static void showPlayer() {
    PlayerHub::onValue([](int type) {
        constexpr bool animated = true;
        GameFrame::Instance()->UpdatePlayerInfoData(type, animated);
    });
    PlayerNews::arrived.listen([] { GameFrame::Instance()->ResetAll(); });
    PlayerNews::rankChanged.listen([](bool risen) {
        if (risen)
            GameFrame::Instance()->NobilityUpLevel(GetMainPlayer()->GetNobilityLevel());
        else
            GameFrame::Instance()->UpdateNobilityIcon();
    });
    Achievements::reached.listen([](uint8_t task) { GameFrame::Instance()->AchievementTaskCompleted(task); });
    PlayerNews::named.listen([] {
        GameFrame::Instance()->SetPlayerName(GetMainPlayer()->GetName());
        GameFrame::Instance()->CheckPlayAchievementTask();
    });
}

static void showTown() {
    TownNews::houseChanged.listen([](int32_t house) {
        BuildUpgradeFrame::Instance()->Reflash(house);
        BuildUpgradeAddTimeFrame::Instance()->Reflash(house);
    });
    Building::refilled.listen([](Building* house) { BuildUpgradeFrame::Instance()->RefreshHeld(house); });
    TownNews::speedUpUsed.listen(
        [](int32_t house) { BuildUpgradeAddTimeFrame::Instance()->Server_RespSpeedBuildItem(house); });
    TownNews::paintChanged.listen([] { BuildUpgradeFrame::Instance()->ReflashBuildSkin(); });
    StepManager::spellUnlocked.listen([](int spell) { GameFrame::Instance()->UnLockMagic(spell); });
}

static void addEdgeIcons() {
    City::addIcon({.name = "TvCanvas",
                   .picture = "ui/res/main/screen.png",
                   .open =
                       [] {
                           if (IsLiveWebcastOpen() && GetMainPlayer()->CheckName())
                               PlatformImpl::getInstance()->openLiveWebcast();
                       },
                   .state = [] { return CityIcon{.shown = IsLiveWebcastOpen()}; }});
    City::addIcon({.name = "MagicCanvas",
                   .picture = "ui/res/main/wand.png",
                   .open = [] { GameFrame::Instance()->showSpell(); },
                   .state = [] { return GameFrame::Instance()->spellIcon(); }});
}

void InstallCity() {
    showPlayer();
    addEdgeIcons();
    showTown();
    CItemMgr::onCountChanged([](ItemInfo) { BuildUpgradeAddTimeFrame::Instance()->ReflashItem(); });
    Screens::add("GameFrame", [] { return GameFrame::Instance(); });
    Screens::add("BuildUpgradeFrame", [] { return BuildUpgradeFrame::Instance(); });
    Screens::add("BuildUpgradeAddTimeFrame", [] { return BuildUpgradeAddTimeFrame::Instance(); });
    Screens::add("BuildEvolutionFrame", [] { return BuildEvolutionFrame::Instance(); });
    PlayerHub::on(PlayerHub::Tick::MainScreen, [](float seconds) {
        GameFrame::Instance()->Update(seconds);
        BuildUpgradeFrame::Instance()->Update(seconds);
    });
    PlayerHub::on(PlayerHub::Tick::SpeedUp,
                  [](float seconds) { BuildUpgradeAddTimeFrame::Instance()->Update(seconds); });
    PlayerHub::on(PlayerHub::Clear::Tips, [] { GameFrame::Instance()->ClearTip(GameFrame::AllHands); });
    Shortcuts::on("GameFrame::ShowAttack", [](const ScreenTarget&) {
        GameFrame::Instance()->ShowAttack();
        return true;
    });
    StageHub::get().backKeys.push_back([] {
        // The description of a resource closes first.
        FrameManager* windows = FrameManager::Instance();
        if (!GameFrame::Instance()->IsShow() || windows->IsShowPop() || windows->GetFrontFrame() ||
            !GameFrame::isPlacingBuilding())
            return false;
        SceneManager::GetInstance()->GetSelfScene()->CancelTestAddBuilding();
        return true;
    });
    Alerts::ok(AlertStopWork, [](int32_t building) { GetMainPlayer()->CancleBuilding(building); });
    Alerts::ok(AlertChangeTower,
               [](int32_t building, int kind) { GetMainPlayer()->ChangeBuilding(building, kind); });
    Alerts::ok(AlertRemoveBuilding, [](int32_t building) {
        constexpr bool withSparks = false;
        GetMainPlayer()->DelBuilding(building, withSparks);
    });
    Alerts::ok(AlertRaiseWallRow, [](const AlertArgs& args) {
        const auto price = int(args[0]);
        const std::vector<int64_t> walls(args.values.begin() + 1, args.values.end());
        PayAlertFrame::Instance()->DoPay(PayMoney, price, PayUpgradeWalls, walls);
    });
}
