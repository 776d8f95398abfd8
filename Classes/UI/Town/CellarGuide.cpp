// The first raids bring home more than the first Coin Cellar holds. Then it is time for a larger one.
#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/UI/Guide/GuideSteps.h"

using namespace guide;
using Houses::CoinCellar;

namespace {

enum : uint32_t { TextCellarFull = 991518, TextLargerOne = 991519 };

constexpr Guide CellarGuide{56};

bool canGrow(const Building& cellar) {
    const Player& me = *GetMainPlayer();
    const T_BuildLvlInfo* next = buildingTables().GetBuildLvlInfo(CoinCellar, cellar.GetLvl() + 1);
    return next && me.CheckUpgradeBuilding(cellar) && !me.CheckBuildingDepend(*next) &&
           me.GetCrystal() >= int32_t(next->Upgrade_Crystal) &&
           me.GetBuildingQueueNum() < me.GetBuildingQueueMax();
}

GuideBegin begins() {
    const Building* cellar = houseOf(CoinCellar);
    if (!cellar || !isQuietCity()) return GuideBegin::Later;
    if (cellar->GetLvl() > 1) return GuideBegin::Learned;
    return nowIf(GetMainPlayer()->GetMoney() >= GetMainPlayer()->GetMaxMoney() && canGrow(*cellar));
}

}  // namespace

void InstallCellarGuide() {
    constexpr const char *town = "GameFrame", *upgrade = "ButtomCanvas.UpgradeBtn",
                         *plan = "BuildUpgradeFrame", *order = "CanvasMain.CanvasUpgrade.UpgradeBtn";
    add({.guide = CellarGuide,
         .steps = {{.act = chooseNothing(), .text = TextCellarFull},
                   {.target = building(CoinCellar)},
                   {.act = choose(CoinCellar), .target = control(town, upgrade)},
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
         .begins = begins});
    GameLogic::onSwitch([](const GameStateInfo&, const GameStateInfo& to) {
        if (to.state == StateMainCity) StepManager::Instance()->PushGuideDelayCheck(CellarGuide);
    });
}
