// Connects the goals of a player's first week to the game: their window, messages, icon in the town, and
// shortcuts to buildings.
#include "Classes/Logic/SevenDays/SevenDays.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/SevenDayGoals.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/SevenDays/SevenDayFrame.h"

namespace {

enum : uint32_t { TextTaken = 34822 };

// Closes the window, moves the camera to a building and selects it, which shows its buttons. Returns false
// for null, and for a building without a node.
bool selectBuilding(Building* house) {
    constexpr float seconds = 0.3f;
    const INode* node = house ? house->GetNode() : nullptr;
    if (!node) return false;
    SevenDayFrame::Instance()->Close();
    SceneManager::GetInstance()->GetSelfScene()->GetMapLayer()->CameraMoveTo(
        int(node->getPositionX()), int(node->getPositionY()), seconds);
    GetMainPlayer()->PickUpGameObject(house);
    City::refreshBar(true);
    return true;
}

// The goal asks for both stores: returns the store with the lower level. If one store is missing, returns the
// other store.
Building* lowerStore() {
    Building* cellar = GetMainPlayer()->GetBuildingByBaseIdMaxLvl(Houses::CoinCellar);
    Building* cistern = GetMainPlayer()->GetBuildingByBaseIdMaxLvl(Houses::DewCistern);
    const bool isCistern = !cellar || (cistern && cistern->GetLvl() < cellar->GetLvl());
    return isCistern ? cistern : cellar;
}

void RespGainTargetTaskAward(const MSG_RESP_GAINTARGETTASKAWARD& m) {
    using Answer = MSG_RESP_GAINTARGETTASKAWARD;
    switch (Answer::Result(m.result)) {
        case Answer::Taken:
            say(TextTaken);
            SevenDayFrame::Instance()->rewardTaken();
            return;
        case Answer::NoRoom: return say(m.task == GoalEggs ? Texts::NoEggPlace : Texts::BagTooFull);
    }
}

void installMessages() {
    Messages::on<MSG_RESP_TARGETTASKINFO>([](auto& m) {
        playerSevenDays->Server_RespTargetTaskInfo(m);
        SevenDayFrame::Instance()->Refresh();
    });
    Messages::on<MSG_RESP_UPDATETARGETTASK>([](auto& m) {
        playerSevenDays->Server_RespUpdateTargetTask(m);
        SevenDayFrame::Instance()->Refresh();
    });
    Messages::on<MSG_RESP_GAINTARGETTASKAWARD>(RespGainTargetTaskAward);
}

CityIcon townIcon() { return {.shown = playerSevenDays->isOpen(), .news = playerSevenDays->hasReward()}; }

}  // namespace

void InstallSevenDays() {
    Shortcuts::on("SelfScene::ShowCityCenter",
                  [](const ScreenTarget&) { return selectBuilding(GetMainPlayer()->GetCityCenter()); });
    Shortcuts::on("SelfScene::ShowLowerStore",
                  [](const ScreenTarget&) { return selectBuilding(lowerStore()); });
    installMessages();
    Screens::add("SevenDayFrame", [] { return SevenDayFrame::Instance(); });
    City::addIcon({.name = "SevenDayCanvas",
                   .picture = "ui/res/main/week.png",
                   .open = [] { Screens::show("SevenDayFrame"); },
                   .state = townIcon,
                   .glints = {138, 139},
                   .stay = StaysForDays});
    PlayerHub::on(PlayerHub::Tick::SevenDays, [](float seconds) {
        playerSevenDays->_SevenDayTimeUpdate(seconds);
        SevenDayFrame::Instance()->Update(seconds);
    });
    PlayerHub::on(PlayerHub::Daily::SevenDays, [] {
        playerSevenDays->nextDay();
        SevenDayFrame::Instance()->RefreshDay();
    });
}
