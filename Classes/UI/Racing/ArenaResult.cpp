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

void ArenaFrame::BattleEnd(int32_t, bool won, bool ownAttack) {
    if (!IsShow() || m_course.phase() == Over) return;
    if (!m_replays && !m_practice) {
        RequestRacingBattleEnd(won);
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

    const std::string page = "CanvasWinFlag.CanvasCenter.";
    const int32_t rank = playerRacing->rank;
    const bool counts = ownAttack && !isFriend() && !m_replays && !m_practice;
    show(page + "CanvasHonor", counts);
    show(page + "CanvasRank", counts);
    if (counts) {
        // A winner takes the rival's place if it was better than his own.
        const int32_t climbs = won && uint32_t(rank) > uint32_t(m_enemy.rank) ? rank - m_enemy.rank : 0;
        setText(page + "CanvasRank.LabelRank", std::to_string(rank - climbs));
        show(page + "CanvasRank.CanvasUp", won);
        setText(page + "CanvasRank.CanvasUp.LabelNum", std::to_string(climbs));
        if (const RacingEachPrize* prize = arenaTables().GetRacingEachPrize(rank))
            setText(page + "CanvasHonor.LabelNum",
                    formatText("%d %s", int(won ? prize->won : prize->lost), GetTextInfo(TextRibbons)));
    }
    showResult(won, ownAttack ? CampAttacker : CampDefender);
}

// Shows the result above the rewards, and the heroes of both sides beside them; dead heroes are grey.
void ArenaFrame::showResult(bool won, E_Game_Camp_State ownCamp) {
    const std::string report = "CanvasWinFlag.";
    auto *head = get<D_Canvas>(report + "Head"), *pane = get<D_Canvas>(report + "CanvasCenter");
    BattleFinale::gather(head, pane, {get(report + "CanvasReportExit"), get(report + "VelmoraCanvs")});
    BattleFinale::show(
        m_shine, head,
        {.won = won, .light = isFriend() ? BattleFinale::FriendLight : BattleFinale::RaidLight});
    auto *left = get<D_Canvas>(report + "CanvasLeft"), *right = get<D_Canvas>(report + "CanvasRight");
    gatherFallenLists({left, right}, pane);
    listHeroes(left->Find<D_ListBox>("ListBoxBattle"), m_own, standing(ownCamp));
    listHeroes(right->Find<D_ListBox>("ListBoxBattle"), m_theirs, standing(enemyOf(ownCamp)));
    fitFallenLists({left, right}, pane);
}

// Returns the kinds of the heroes who are still alive.
std::set<uint16_t> ArenaFrame::standing(E_Game_Camp_State camp) const {
    std::set<uint16_t> kinds;
    const auto look = [&](const CBaseObject* unit) {
        if (unit->hp > 0 && unit->camp == camp) kinds.insert(unit->staticId);
    };
    if (m_replays)
        for (const auto& [id, unit] : GameBattlePlayer::Instance()->units()) look(unit);
    else
        for (const auto& side : SceneArenaProcessor::Instance()->policy.sides)
            std::ranges::for_each(side.heroes, look);
    return kinds;
}

void ArenaFrame::tellFriend() {
    VelmoraPromptFrame::Instance()->Show(MSG_REQUEST_NOTIFYFRIEND::HasRaces, {m_enemy.userId},
                                         [this] { enable(ShareButton, false); });
}

void ArenaFrame::RespFestivalBattleItem() {
    if (status() != Over || m_replays) return;
    D_Control* won = get("CanvasWinFlag.Head.CanvasPlay");
    if (won->isVisible()) PlayFestivalItemEffect(won);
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
