// How a race has ended, and what each side has lost.
#include "Classes/Battle/BattleGround.h"
#include "Classes/Battle/video/GameBattlePlayer.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/Heroes.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Racing/Racing.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/BattleFinale.h"
#include "Classes/UI/Festivals/FestivalItem.h"
#include "Classes/UI/HeroTeams/FormationAlertFrame.h"
#include "Classes/UI/Partner/VelmoraPromptFrame.h"
#include "Classes/UI/Racing/ArenaFrame.h"
#include "Classes/UI/Racing/RacingFrame.h"
#include "Classes/UI/Racing/RacingSetting.h"
#include "Classes/Widgets/D_ListBox.h"

using namespace engine;

namespace {

enum { FriendVictory = 48, FriendDefeat = 49 };  // effects
constexpr const char* ShareButton = "CanvasWinFlag.VelmoraCanvs.CanvasShare";

}  // namespace

void ArenaFrame::BattleEnd(int32_t, bool won, bool ownAttack) {
    if (!IsShow() || m_course.phase() == Over) return;
    if (!m_replays && !m_practice) {
        RequestRacingBattleEnd(won);
        if (isFriend()) RequestFriendRacingEnd(m_enemy.userId, won ? FriendRacingWon : FriendRacingLost);
    }
    m_course.enter(Over);
    for (const char* gone : {"CanvasTop", "CanvasExit", "CanvasProtector", "CanvasHero"}) show(gone, false);
    show("CanvasWinFlag");
    // The partner's players tell their friends that they have raced against them.
    const bool tells = IsVelmoraVersion() && isFriend();
    show("CanvasWinFlag.VelmoraCanvs", tells);
    show("CanvasWinFlag.CanvasReportExit", !tells);
    enable(ShareButton);

    const std::string page = "CanvasWinFlag.CanvasCenter.";
    const int32_t rank = playerRacing->rank;
    const bool counts = ownAttack && !isFriend() && !m_replays && !m_practice;
    show(page + "CanvasHonor", counts);
    show(page + "CanvasRank", counts);
    if (counts) {
        // A place lies before him whom the player has beaten, if that one stood higher.
        const int32_t climbs = won && uint32_t(rank) > uint32_t(m_enemy.rank) ? rank - m_enemy.rank : 0;
        setText(page + "CanvasRank.LabelRank", std::to_string(rank - climbs));
        show(page + "CanvasRank.CanvasUp", won);
        setText(page + "CanvasRank.CanvasUp.LabelNum", std::to_string(climbs));
        if (const RacingEachPrize* prize = arenaTables().GetRacingEachPrize(rank))
            setText(page + "CanvasHonor.LabelNum", std::to_string(prize->values[won ? 1 : 2]));
    }
    show(page + "CanvasPlay", won);
    show(page + "ImageWinBkg", !won);
    show(page + "LabelLost", !won);
    D_Control* flag = get(page + (won ? "CanvasPlay" : "ImageWinBkg"));
    if (isFriend()) {
        m_shine.play(won ? FriendVictory : FriendDefeat, flag);
        BattleGround::celebrate(won);
    } else {
        BattleFinale::raiseFlag(m_shine, flag, won);
    }
    fillResult("CanvasWinFlag.CanvasLeft.ListBoxBattle", m_own);
    fillResult("CanvasWinFlag.CanvasRight.ListBoxBattle", m_theirs);
}

void ArenaFrame::tellFriend() {
    VelmoraPromptFrame::Instance()->Show(VelmoraPromptFrame::HasRaces, {m_enemy.userId},
                                         [this] { enable(ShareButton, false); });
}

void ArenaFrame::RespFestivalBattleItem() {
    if (status() != Over || m_replays) return;
    D_Control* won = get("CanvasWinFlag.CanvasCenter.CanvasPlay");
    if (won->isVisible()) PlayFestivalItemEffect(won);
}

void ArenaFrame::fillResult(const char* path, const Levels& heroes) {
    auto* list = get<D_ListBox>(path);
    list->Build(int(heroes.size()));
    int i = 0;
    for (auto [kind, level] : heroes) {
        D_Canvas* row = list->Data(i++);
        if (const T_HeroInfo* hero = heroTables().GetHeroInfo(kind)) row->SetPicture("ImgHero", hero->Icon_s);
        row->SetText("LabelNum", levelText(level));
    }
}

void ArenaFrame::leave() {
    if (m_replays) {
        GameBattlePlayer::Instance()->Reset();
        GameLogic::Instance()->SetGameState(StateMainCity);
        return RacingFrame::Instance()->ShowFrame();
    }
    if (m_course.phase() == Fights) {
        SceneArenaInterface::Instance()->EndBattle(false);
        if (!m_practice) RequestRacingBattleEnd(0);
        if (isFriend()) RequestFriendRacingEnd(m_enemy.userId, FriendRacingLeft);
    }
    if (m_course.phase() == DefenceIsPlaced && isUnsaved())
        return FormationAlertFrame::Instance()->Show(FormationArena);
    goHome();
}

void ArenaFrame::goHome() {
    if (!isFriend()) RacingFrame::Instance()->Show();
    GameLogic::Instance()->SetGameState(StateMainCity);
}
