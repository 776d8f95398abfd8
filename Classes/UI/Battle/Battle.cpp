// Installs the screens of battles on bases: the one over the battle, and the report.
#include "Classes/Battle/FightCamera.h"
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Battle/video/GameBattlePlayer.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/scene/act/MagicPlayer.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/StageHub.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Base/MapCovers.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "Classes/UI/Battle/BattleLook.h"
#include "Classes/UI/Battle/BattleReportFrame.h"
#include "Classes/UI/Battle/VisitFrame.h"
#include "engine/base/MainThread.h"

// Moves the camera to the fighting in battles that the player only watches.
static void follow(float seconds) {
    static FightCamera camera;
    const GameStateInfo& state = gameState(GameLogic::Instance()->GetState());
    const bool isOfTeam = state.state == StateTeamDungeon || state.state == StateTeamDefendBattle;
    if (state.state == StateRaidReplay)
        camera.follow(*GameBattlePlayer::Instance(), seconds);
    else if (isOfTeam || state.playerDefends)
        camera.follow(*SceneBattleProcessor::Instance(), seconds);
    else
        camera.reset();
}

// The parts of the window where controls hide the battle: the camera keeps the fighting out of them.
static std::vector<engine::Rect> boardsOverBattle() {
    std::vector<engine::Rect> boards = MapCovers::cutOut();
    for (const BaseFrame* screen : FrameManager::Instance()->GetShownFrames()) {
        if (!screen->IsShow() || !dynamic_cast<const BattleScreen*>(screen)) continue;
        const std::vector<engine::Rect> ofScreen = MapCovers::of(*screen->layout());
        boards.insert(boards.end(), ofScreen.begin(), ofScreen.end());
    }
    // The panel with the stars appears only when the fight begins, and the map doesn't move then. So its area
    // counts as covered from the start.
    const BattleFrame* battle = BattleFrame::Instance();
    if (battle->IsShow() && battleLook(GameLogic::Instance()->GetState()).damage)
        boards.push_back(MapCovers::placeOf(*battle->get("CanvasDamage")));
    return boards;
}

void InstallBattleScreens() {
    FightCamera::boards = boardsOverBattle;
    GameLogic::onSwitch([](const GameStateInfo&, const GameStateInfo&) { FightCamera::beginSoon(); });
    // In the next frame, since the loading screen may open in this one.
    Battles::battleRequested.listen(
        [] { engine::runOnMainThread([] { BattleFrame::Instance()->preload(); }); });
    // Reads how spells look while the loading screen is shown, not when the first raid begins.
    GameLogic::onSwitch([](const GameStateInfo&, const GameStateInfo& to) {
        if (to.state == StateLoading) MagicPlayer::GetInstance();
    });
    PlayerHub::onRefreshUI(follow);
    Screens::add("BattleFrame", [] { return BattleFrame::Instance(); });
    Screens::add("BattleReportFrame", [] { return BattleReportFrame::Instance(); });
    StageHub::get().reports.push_back("BattleReportFrame");
    Screens::add("VisitFrame", [] { return VisitFrame::Instance(); });
    PlayerHub::onRefreshUI([](float seconds) { BattleFrame::Instance()->Update(seconds); });
    PlayerHub::onValue([](int type) {
        for (PlayerInfoFrame* screen : {static_cast<PlayerInfoFrame*>(BattleFrame::Instance()),
                                        static_cast<PlayerInfoFrame*>(VisitFrame::Instance())})
            if (screen->IsShow()) screen->UpdatePlayerInfoData(type, true);
    });
    PaidActions::on(PayAttackNext, [](const PaidArgs&) {
        GetMainPlayer()->AttackPlayer(Player::Anybody);
        BattleFrame::Instance()->endBattle();
    });
    Battles::heroesLearned.listen(
        [](const auto& gains) { BattleReportFrame::Instance()->setHeroAddExpMap(gains); });
    MagicPlayer::listeners.begins = [](int spell, int level) {
        BattleFrame::Instance()->MagicPlayBegin(spell, level);
    };
    MagicPlayer::listeners.allOver = [] { BattleFrame::Instance()->MagicPlayEnd(); };
}
