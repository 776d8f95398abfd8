#include "Classes/UI/TeamRooms/ITeamChat.h"

#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/StageHub.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Chat/ChatFrame.h"
#include "Classes/UI/TeamRooms/InviteFriendFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

namespace {

const std::string bottom = "RoomCanvas.BottomCanvs.";
const std::string countdownCanvas = "RoomCanvas.TimeCavas";

}  // namespace

// --- The screen that is shown

ITeamChat* ITeamChat::shown() {
    for (const char* room : {"TeamDefendFrame", "TeamDungeonFrame"})
        if (Screens::isShown(room)) return dynamic_cast<ITeamChat*>(Screens::get(room));
    return nullptr;
}

void ITeamChat::markInvited(int64_t userId, bool invited) {
    InviteFriendFrame::Instance()->SetUserInvite(userId, invited);
}

bool ITeamChat::InviteEnable() const { return get(bottom + "FriendInviteCanvs")->IsTouchEnable(); }

void ITeamChat::listenForBackKey(ITeamChat* (*screen)()) {
    StageHub::get().backKeys.push_back([=] {
        // Windows above this one close first.
        const BaseFrame* front = FrameManager::Instance()->GetFrontFrame();
        if (!screen()->IsShow() || (front && front != screen())) return false;
        screen()->DoCloseClick();
        return true;
    });
}

// --- The window

void ITeamChat::_initUI() {
    FormBase::_initUI();
    onClick(bottom + "ConsortiaInviteCanvs", [this] {
        rooms().inviteGuild();
        showButtons();
    });
    onClick(bottom + "FriendInviteCanvs", [] { InviteFriendFrame::Instance()->Show(); });
}

void ITeamChat::_setText() {
    FormBase::_setText();
    m_lobby.setText();
    setText(bottom + "FriendInviteCanvs.Label", Texts::Friends);
    setText(bottom + "BeginBattleCanvs.Label", Texts::FightNow);
}

void ITeamChat::_initData() {
    FormBase::_initData();
    for (const char* panel : {"InvitationNotifysFrame", "FrdLoveDialFrame"}) Screens::close(panel, false);
    rooms().forget();
}

// Leaves the queue, and also the room if its battle hasn't begun.
void ITeamChat::Close(bool animated) {
    if (!IsShow()) return;
    rooms().leaveQueue();
    if (!rooms().hasBegun()) rooms().leave();
    m_lobby.close();
    InviteFriendFrame::Instance()->ReSetAll();
    FormBase::Close(animated);
    closeChat();
}

void ITeamChat::handleNews(RoomNews news) {
    switch (news) {
        case RoomNews::Asked: return m_lobby.awaitAnswer();
        case RoomNews::Refused:
        case RoomNews::Rewarded: return RefreshLobby();
        case RoomNews::NoTeam: return m_lobby.editTeam();
        case RoomNews::Queued:
            ShowLobby();
            if (IsShow()) m_lobby.showQueue(rooms().queue().seats, rooms().queue().persons);
            return;
        case RoomNews::Opens: return Show();
        case RoomNews::Entered: return ShowRoom();
        case RoomNews::Left: InviteFriendFrame::Instance()->ReSetAll(); return ShowLobby();
        case RoomNews::Countdown: return RefreshCountdown(0);
        case RoomNews::Starts: return Close();
        case RoomNews::Tries: return Update(0);
    }
}

// --- The lobby

void ITeamChat::attachLobby(const std::string& canvas, StageLobby::Mode mode) {
    mode.create = [this] { rooms().enter(m_lobby.stage(), AnyRoom::OwnRoom); };
    mode.join = [this] { rooms().enter(m_lobby.stage(), AnyRoom::ThroughQueue); };
    mode.leaveQueue = [this] {
        rooms().leaveQueue();
        RefreshLobby();
    };
    m_lobby.attach(this, canvas, std::move(mode));
}

void ITeamChat::RefreshLobby() {
    if (IsShow() && isInLobby()) m_lobby.refresh();
}

void ITeamChat::SetBattleAuto(bool on, int persons) {
    if (!IsShow()) return;
    m_lobby.showAutomatic(on);
    if (persons >= 0) m_lobby.showPersons(persons);
}

// --- The room

void ITeamChat::RefreshCountdown(float passed) {
    const bool shows = rooms().countdown.pass(passed);
    if (!IsShow() || isInLobby()) return;
    show(countdownCanvas, shows);
    if (shows) showSecondsLeft();
    showButtons();
}

// Shows the seconds of the countdown. Each number grows and fades.
void ITeamChat::showSecondsLeft() {
    constexpr float scale = 2, growing = 0.6f, fading = 1;  // `growing` and `fading` are in seconds
    auto* label = get<D_Label>(countdownCanvas + ".LabelTime");
    label->SetText(secondsText(rooms().countdown.number()));
    label->stopActions();
    label->StopFadeOut();
    label->setVisible(true);
    label->setScale(1);
    label->run(engine::ScaleBy::create(growing, scale));
    label->FadeOut(fading);
}

void ITeamChat::showButtons() {
    constexpr uint32_t TextWaitsFor = 992913;
    const ReadyCountdown& countdown = rooms().countdown;
    const std::string leader = rooms().otherLeader();
    show(bottom + "WaitCanvas", !leader.empty() && countdown.isStopped());
    setText(bottom + "WaitCanvas.Label", engine::formatText(GetTextInfo(TextWaitsFor), leader));

    const bool leads = rooms().isLeader();
    for (const char* button : {"ConsortiaInviteCanvs", "FriendInviteCanvs", "BeginBattleCanvs"})
        show(bottom + button, leads);
    enable(bottom + "BeginBattleCanvs", !countdown.runs());
    const bool invites = leads && !rooms().seats().isFull() && countdown.isStopped();
    enable(bottom + "FriendInviteCanvs", invites);
    // The guild can be invited again after some seconds, which its button shows.
    const int wait = rooms().guildWait();
    const std::string guild = GetTextInfo(Texts::Club);
    enable(bottom + "ConsortiaInviteCanvs", invites && Guild::isMember() && wait <= 0);
    setText(bottom + "ConsortiaInviteCanvs.Label",
            wait > 0 && !countdown.runs() ? nameAndCount(guild, wait) : guild);
    InviteFriendFrame::Instance()->Refresh();
}

void ITeamChat::openChat() {
    ChatFrame::Instance()->Close();  // when the chat opens again, it has the room's channel
    ChatFrame::Instance()->Show();
}

void ITeamChat::closeChat() {
    ChatFrame::Instance()->Close();
    if (const GameFrame* city = GameFrame::Instance(); city && city->IsShow()) ChatFrame::Instance()->Show();
}

void InstallTeamRooms() {
    Screens::add("InviteFriendFrame", [] { return InviteFriendFrame::Instance(); });
    Messages::on<MSG_RESP_ROOM_BATTLE_AUTO>([](auto& m) {
        ITeamChat* screen = ITeamChat::shown();
        if (!m.result && screen) screen->SetBattleAuto(m.on == 1, m.persons);
    });
}
