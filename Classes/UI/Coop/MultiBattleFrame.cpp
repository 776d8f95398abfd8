#include "Classes/UI/Coop/MultiBattleFrame.h"

#include <algorithm>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Coop/CoopBattle.h"
#include "Classes/Logic/Coop/CoopLineup.h"
#include "Classes/Logic/Player/Invitations.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/TeamRooms/TeamRooms.h"
#include "Classes/Net/NetCenter/FriendsMessages.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Bag/ItemInfoPopFrame.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/EventHelpFrame.h"
#include "Classes/UI/Coop/InviteMultiPveFrame.h"
#include "Classes/UI/Coop/MultiPveRewardFrame.h"
#include "Classes/UI/HeroTeams/FormationAlertFrame.h"
#include "Classes/UI/Interlude/InterludeFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextTogether = 990112,
    TextHeroes = 124005,
    TextSpells = 124006,
    TextChests = 124001,
    TextAnybody = 34291,
    TextRoom = 34292,
    TextNotNow = 124000,
    TextClosed = 124052,
    TextStartFailed = 124050,
    TextStartFailedToo = 124051
};
enum { TipOfPower = 39 };  // row of ResTip.xml with the text that explains battle power

const std::string MainPage = "CanvsMain.CanvasPageReward.";
const std::string AnybodyButton = MainPage + "CanvasAutoMatch", RoomButton = MainPage + "CanvasTeamMode";
// Effects on these buttons, before and after they are pressed.
enum : int { GlowAnybody = 189, PressAnybody = 190, GlowRoom = 192, PressRoom = 193 };

// Whether an invitation remains after the answer, so that the player can accept it again once his team is
// complete.
bool keepsInvitation(MSG_RESP_MPVE_JOIN::Result result) {
    using Join = MSG_RESP_MPVE_JOIN;
    switch (result) {
        case Join::NoTeam: return true;
        case Join::Joined:
        case Join::NoPlace:
        case Join::InBattle:
        case Join::Gone:
        case Join::Closed:
        case Join::Full: break;
    }
    return false;
}

}  // namespace

// --- The window

void MultiBattleFrame::_initUI() {
    FormBase::_initUI();
    m_tabs.attach(this, {"CanvasTab_Hero", "CanvasTab_Magic"});
    m_tabs.onChoose([this](int tab) { SetFrameTab(tab ? MagicPage : HeroPage); });
    m_lineup.attach(this);
    onClick("BackImg", [this] { leaveLineup(ToLastScreen); });
    NC::AddListener(NC::CoopInvitations, [this] {
        if (IsShow()) showInvitations();
    });
    auto* power = get("CanvsMain.CanvasPageHero.NobilityImage");
    power->setTag(TipOfPower);
    onClick(power, &MultiBattleFrame::_IconClick);
    initMainPage();
}

void MultiBattleFrame::initMainPage() {
    onClick(AnybodyButton, [this] { start(WithAnybody); });
    onClick(RoomButton, [this] { start(InOwnRoom); });
    // These buttons do nothing while the player waits for a teammate, since the battle may begin at any
    // moment.
    const auto onFree = [this](const std::string& button, std::function<void()> act) {
        onClick(button, [this, act = std::move(act)] {
            if (!m_lock.isTaken()) act();
        });
    };
    onFree("HelpImg", [this] { EventHelpFrame::Instance()->Show(this, EventHelpMultiPlayer); });
    onFree("RoomCanvas", [this] {
        Close();
        Screens::show("InvitationNotifysFrame");
    });
    onFree(MainPage + "FromationBtn", [this] {
        m_roomTeam.reset();
        SetFrameTab(HeroPage);
    });
    onFree(MainPage + "ImageBg", [this] {
        if (chestsLeft() > 0) return MultiPveRewardFrame::Instance()->Show();
        ItemInfoPopFrame::Instance()->Show(MultiPveRewardFrame::plainRewards(), ItemInfoOneOf);
    });
    onFree(MainPage + "AddNum", [] { FunctionHelp::WantToDo(HelpUseItem, ChestTicket, nullptr); });
}

void MultiBattleFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTogether));
    m_tabs.setText(0, TextHeroes);
    m_tabs.setText(1, TextSpells);
    setText(MainPage + "FromationBtn.Label", Texts::Lineup);
    setText(MainPage + "LabelClew", TextChests);
    setText(AnybodyButton + ".Label", TextAnybody);
    setText(RoomButton + ".Label", TextRoom);
    m_lineup.setText();
}

void MultiBattleFrame::ShowFor(const ScreenTarget&) {
    if (m_chests == CantPlayNow)
        say(TextNotNow);
    else
        Show(FromElsewhere);
}

void MultiBattleFrame::Show(OpenedFrom from) {
    FormBase::Show();
    m_roomTeam.reset();
    if (from == FromRoom) m_roomTeam = CoopLineup::team();
}

void MultiBattleFrame::showLineup(OpenedFrom from) {
    Show(from);
    SetFrameTab(HeroPage);
}

void MultiBattleFrame::_initData() {
    FormBase::_initData();
    m_roomTeam.reset();
    m_leaving = ToLastScreen;
    m_lock.release();
    m_press.stop();
    glow();
    m_lineup.open();
    RequestFriendStatus(StatusOfFriends);  // for invitations to a room
    SetFrameTab(Main);
}

// Opens again on the main page, for example after a battle, in which the player may have won a chest.
void MultiBattleFrame::ShowFrame() {
    FormBase::ShowFrame();
    if (!IsShow()) return;
    SetFrameTab(Main);
    glow();
}

void MultiBattleFrame::glow() {
    m_glow.stop();
    m_glow.add(GlowAnybody, get(AnybodyButton));
    m_glow.add(GlowRoom, get(RoomButton));
}

void MultiBattleFrame::SetFrameTab(E_MultiBattleFrameTab tab) {
    m_tab = tab;
    const std::pair<const char*, E_MultiBattleFrameTab> pages[] = {
        {"CanvasPageReward", Main}, {"CanvasPageHero", HeroPage}, {"CanvasPageMagic", MagicPage}};
    for (auto [page, itsTab] : pages) show(std::string("CanvsMain.") + page, itsTab == tab);
    for (const char* part : {"BackImg", "CanvasTab_Hero", "CanvasTab_Magic"}) show(part, tab != Main);
    for (const char* part : {"HelpImg", "TitleLabel"}) show(part, tab == Main);
    if (tab != Main) m_tabs.select(tab - HeroPage);
    showInvitations();
    switch (tab) {
        case Main: return showChest();
        case HeroPage: return m_lineup.showHeroes();
        case MagicPage: return m_lineup.showSpells();
    }
}

// Shows how many invitations wait, since this window covers the town's badge.
void MultiBattleFrame::showInvitations() {
    const size_t waiting = invitations->coop().size();
    show("RoomCanvas", m_tab == Main && waiting > 0);
    setText("RoomCanvas.NumCanvas.NameLabel", std::to_string(waiting));
}

int MultiBattleFrame::chestsLeft() const { return teamTables().multiPveGoldChest() - std::max(m_chests, 0); }

void MultiBattleFrame::showChest() {
    if (!IsShow()) return;
    const int limit = teamTables().multiPveGoldChest(), left = chestsLeft();
    show(MainPage + "AddNum", m_chests > 0 && playerItemUse->CanUseItem(ChestTicket));
    setPicture(MainPage + "ImageBg", left > 0 ? "ui/res/domain/box3.png" : "ui/res/domain/box1.png");
    setText(MainPage + "BoxNumLabel", left > 0 ? formatText("( %d/%d )", left, limit) : "");
}

// --- Leaving the line-up

// If the line-up was changed, asks first whether to save it; after the answer, `BackFrame` is called.
void MultiBattleFrame::leaveLineup(Leaving leaving) {
    m_leaving = leaving;
    if (m_lineup.areHeroesChanged())
        FormationAlertFrame::Instance()->Show(FormationCoop);
    else
        BackFrame();
}

// The close button closes the window, and leaves the room, too. The back button returns to where the line-up
// was opened: to the main page, or to the room.
void MultiBattleFrame::BackFrame() {
    m_lineup.open();
    const std::optional<CoopTeam> roomTeam = std::exchange(m_roomTeam, std::nullopt);
    const Leaving leaving = std::exchange(m_leaving, ToLastScreen);
    if (leaving == AndClose) {
        if (roomTeam) MultiPve_RequestRoomBattleExit();
        return Close(true);
    }
    if (!roomTeam) return SetFrameTab(Main);
    if (CoopLineup::isComplete() && CoopLineup::team() != *roomTeam)
        MultiPve_RequestChangeLine(CoopLineup::team());
    InviteMultiPveFrame::Instance()->ShowFrame();
    Close();
}

void MultiBattleFrame::_closeClickEvt(D_Control*) { leaveLineup(AndClose); }

void MultiBattleFrame::_doClose() {
    m_lock.release();
    m_press.stop();
    FormBase::_doClose();
}

// --- Joining a battle

// The request is sent when the effect on the pressed button has ended, or at once if there is no such effect.
void MultiBattleFrame::start(Way way) {
    if (!m_lock.take()) return;
    D_Control* button = get(way == InOwnRoom ? RoomButton : AnybodyButton);
    const int effect = way == InOwnRoom ? PressRoom : PressAnybody;
    const int playing = m_press.add(effect, button, [=, this](int) { requestBattle(way); });
    if (playing < 0) requestBattle(way);
}

void MultiBattleFrame::requestBattle(Way way) {
    if (!CoopLineup::isComplete()) {
        m_lock.release();
        return AlertFrame::Instance()->Show(AlertNoCoopTeam, {}, this);
    }
    *coopRoom = {};
    m_invited = false;
    constexpr int32_t anyRoom = 0;
    switch (way) {
        case WithAnybody: return MultiPve_RequestJoinBattleRoom(anyRoom, CoopLineup::team());
        case InOwnRoom: return MultiPve_RequestCreateRoom(CoopLineup::team());
    }
}

void MultiBattleFrame::join(int32_t room) {
    if (!m_lock.take()) return;
    m_invited = true;
    MultiPve_RequestJoinBattleRoom(room, CoopLineup::team());
}

// Whether the player has gone on before the answer arrived: he has closed the window or, if he was invited,
// begun something else. Then nothing may open over it.
bool MultiBattleFrame::hasPlayerLeft() const { return m_invited ? !isWhereRoomsOpen() : !IsShow(); }

void MultiBattleFrame::Server_RespJoinRoom(const MSG_RESP_MPVE_JOIN& m) {
    const auto result = MSG_RESP_MPVE_JOIN::Result(m.result);
    m_lock.release();
    if (m.user != GetMainPlayer()->GetUserId()) return;
    if (result != m.Joined) {
        if (m_invited && !keepsInvitation(result)) invitations->RemoveMultiPveInvitationById(m.room);
        return say(coopRefusal(result));
    }
    if (hasPlayerLeft()) return MultiPve_RequestRoomBattleExit();
    coopRoom->enter(m.room, m.leads == 1);
    if (m_invited) {
        InviteMultiPveFrame::Instance()->Show(this);
        InviteMultiPveFrame::Instance()->AccepteInvite(m.room);  // reads the invitation
        return invitations->RemoveMultiPveInvitationById(m.room);
    }
    coopRoom->isMatched = true;
    InterludeFrame::Instance()->PlayStartForMultiPve(InterludeCoopWithExit, this);
}

void MultiBattleFrame::Server_RespCreateRoom(const MSG_RESP_MPVE_ROOM& m) {
    m_lock.release();
    if (m.result) return say(coopRefusal(MSG_RESP_MPVE_ROOM::Result(m.result)));
    if (hasPlayerLeft()) return MultiPve_RequestRoomBattleExit();
    *coopRoom = {.id = m.room, .leads = m.leads == 1};
    InviteMultiPveFrame::Instance()->Show(this);
}

void MultiBattleFrame::Server_RespOtherJoinRoom(const MSG_RESP_MPVE_OTHER_JOIN& m) {
    if (m.user == GetMainPlayer()->GetUserId()) return;
    SetOtherPlayerInfo(
        {.state = CoopRoom::Teammate::Here, .userId = m.user, .power = m.power, .name = text(m.name)});
    InviteMultiPveFrame::Instance()->RespFriendJoinRoom();
}

// Called when the player has left the search for a teammate, the room, or the battle.
void MultiBattleFrame::Server_RespTeamExitRoom() {
    m_lock.release();
    const bool wasLoading = InterludeFrame::Instance()->IsShow();
    const bool wasInRoom = InviteMultiPveFrame::Instance()->IsShow();
    // So a late start of the room's battle is ignored. If the battle has begun already, its report still
    // shows the teammate.
    if (wasLoading || wasInRoom) coopRoom->id = 0;
    if (wasLoading) InterludeFrame::Instance()->PlayEnd();
    if (wasInRoom) InviteMultiPveFrame::Instance()->RespExitInviteFriend();
    if (!wasLoading && !wasInRoom) CoopBattle::Instance()->confirmLeft();
}

void MultiBattleFrame::Server_RespRoomBattleStart() {
    if (!coopRoom->id) return;
    CoopBattle::Instance()->begin();
    InterludeFrame::Instance()->PlayStartForMultiPve(InterludeCoop, nullptr);
}

void MultiBattleFrame::Server_RespRoomBattleStartFailed(const MSG_RESP_MPVE_BATTLE_START_FAILED& m) {
    say(m.reason == 1 ? TextStartFailedToo : TextStartFailed);
    if (!InterludeFrame::Instance()->CheckIsBack()) InterludeFrame::Instance()->PlayEnd();
    coopRoom->leads = false;
    if (InviteMultiPveFrame::Instance()->IsShow()) InviteMultiPveFrame::Instance()->RespExitInviteFriend();
}

// --- The day's chests

void MultiBattleFrame::Server_RespRewardTimes(int32_t chests) {
    m_chests = chests;
    showChest();
}

void MultiBattleFrame::Server_RespRewardState(int32_t state) {
    m_isOpen = state != 0;
    GameFrame* city = GameFrame::Instance();
    const bool hasCity = city && city->layout();
    if (hasCity) city->ReflashMultiPveBtnState();
    if (!m_isOpen && (IsShow() || hasCity)) say(TextClosed);
}

void MultiBattleFrame::addChest() {
    if (m_chests >= 0) ++m_chests;  // negative values aren't numbers of chests
    showChest();
}

void MultiBattleFrame::forget() {
    m_lock.release();
    m_chests = ChestsNotKnown;
}
