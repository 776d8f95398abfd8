// Part of `ArenaFrame`: the result of a race, and the losses of each side.
#include "Classes/Battle/kernel/SceneArenaProcessor.h"
#include "Classes/Battle/video/GameBattlePlayer.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Racing/Racing.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/UI/Battle/BattleFinale.h"
#include "Classes/UI/Battle/FallenList.h"
#include "Classes/UI/Festivals/FestivalItem.h"
#include "Classes/UI/HeroTeams/FormationAlertFrame.h"
#include "Classes/UI/Partner/VelmoraPromptFrame.h"
#include "Classes/UI/Racing/ArenaFrame.h"
#include "Classes/UI/Racing/RacingFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

enum : uint32_t { TextRibbons = 7000004 };
constexpr const char* ShareButton = "CanvasWinFlag.VelmoraCanvs.CanvasShare";

}  // namespace

void ArenaFrame::BattleEnd(bool won, E_Game_Camp_State ownCamp) {
    if (!IsShow() || m_course.phase() == Over) return;
    if (!m_replays && !m_practice) {
        RequestRacingBattleEnd(won ? RacingWon : RacingLost);
        if (isFriend()) RequestFriendRacingEnd(m_enemy.userId, won ? FriendRacingWon : FriendRacingLost);
    }
    m_course.enter(Over);
    for (const char* gone : {"CanvasTop", "CanvasExit", "CanvasProtector", "CanvasHero"}) show(gone, false);
    show("CanvasWinFlag");
    // In the partner's edition players can tell a friend that they have raced against him.
    const bool tells = IsVelmoraVersion() && isFriend();
    show("CanvasWinFlag.VelmoraCanvs", tells);
    show("CanvasWinFlag.CanvasReportExit", !tells);
    enable(ShareButton);

    showGains(won);
    showResult(won, ownCamp);
}

// Shows the player's ribbons and his new place in the ranking, if the race counts for it.
void ArenaFrame::showGains(bool won) {
    const std::string honor = "CanvasWinFlag.CanvasCenter.CanvasHonor",
                      place = "CanvasWinFlag.CanvasCenter.CanvasRank";
    const bool counts = !m_replays && !m_practice && !isFriend();
    show(honor, counts);
    show(place, counts);
    if (!counts) return;
    // A winner takes the rival's place if it was better than his own.
    const int32_t before = playerRacing->rank;
    const int32_t climbs = won ? std::max(before - m_enemy.rank, 0) : 0;
    setText(place + ".LabelRank", std::to_string(before - climbs));
    show(place + ".CanvasUp", won);
    setText(place + ".CanvasUp.LabelNum", std::to_string(climbs));
    if (const RacingEachPrize* prize = arenaTables().GetRacingEachPrize(before))
        setText(honor + ".LabelNum",
                formatText("%d %s", won ? prize->won : prize->lost, GetTextInfo(TextRibbons)));
}

// Shows the result above the rewards, and the heroes of both sides beside them; dead heroes are grey.
void ArenaFrame::showResult(bool won, E_Game_Camp_State ownCamp) {
    auto* report = get<D_Canvas>("CanvasWinFlag");
    auto *head = report->Find<D_Canvas>("Head"), *pane = report->Find<D_Canvas>("CanvasCenter");
    BattleFinale::gather(head, pane, {report->Find("CanvasReportExit"), report->Find("VelmoraCanvs")});
    const float after = BattleFinale::joySeconds();
    BattleFinale::slideIn(report, after);
    BattleFinale::show(m_shine, head,
                       {.won = won,
                        .light = isFriend() ? BattleFinale::FriendLight : BattleFinale::RaidLight,
                        .after = after,
                        .wasAttacked = ownCamp == CampDefender});
    auto *own = report->Find<D_Canvas>("CanvasLeft"), *theirs = report->Find<D_Canvas>("CanvasRight");
    gatherFallenLists({own, theirs}, pane);
    listHeroes(own->Find<D_ListBox>("ListBoxBattle"), m_own, standing(ownCamp));
    listHeroes(theirs->Find<D_ListBox>("ListBoxBattle"), m_theirs, standing(enemyOf(ownCamp)));
    fitFallenLists({own, theirs}, pane);
}

// Returns the kinds of the heroes who are still alive.
std::set<uint16_t> ArenaFrame::standing(E_Game_Camp_State camp) const {
    std::set<uint16_t> kinds;
    const auto addIfAlive = [&](const CBaseObject* unit) {
        if (unit->hp > 0 && unit->camp == camp) kinds.insert(unit->staticId);
    };
    if (m_replays)
        for (const auto& [id, unit] : GameBattlePlayer::Instance()->units()) addIfAlive(unit);
    else
        for (const auto& side : SceneArenaProcessor::Instance()->policy.sides)
            std::ranges::for_each(side.heroes, addIfAlive);
    return kinds;
}

void ArenaFrame::tellFriend() {
    VelmoraPromptFrame::Instance()->Show(MSG_REQUEST_NOTIFYFRIEND::HasRaces, {m_enemy.userId},
                                         [this] { enable(ShareButton, false); });
}

void ArenaFrame::RespFestivalBattleItem() {
    if (status() != Over || m_replays) return;
    D_Control* victory = get("CanvasWinFlag.Head.CanvasPlay");
    if (victory->isVisible()) PlayFestivalItemEffect(victory);
}

void ArenaFrame::leave() {
    if (m_replays) {
        GameBattlePlayer::Instance()->Reset();
        GameLogic::Instance()->SetGameState(StateMainCity);
        return RacingFrame::Instance()->ShowFrame();
    }
    if (m_course.phase() == Fights) {
        constexpr bool showsResult = false;
        SceneArenaInterface::Instance()->EndBattle(showsResult);
        if (!m_practice) RequestRacingBattleEnd(RacingLost);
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
