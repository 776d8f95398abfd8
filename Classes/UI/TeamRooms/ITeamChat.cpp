#include "Classes/UI/TeamRooms/ITeamChat.h"

#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guild/Guild.h"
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
}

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
        rooms().callGuild();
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
            if (IsShow()) m_lobby.showWaiting(rooms().queue().places, rooms().queue().persons);
            return;
        case RoomNews::Opens: return Show();
        case RoomNews::IsOpen: return ShowRoom();
        case RoomNews::Left: InviteFriendFrame::Instance()->ReSetAll(); return ShowLobby();
        case RoomNews::Counts: return RefreshCountdown(0);
        case RoomNews::Starts: return Close();
        case RoomNews::Entries: return Update(0);
    }
}

// --- The lobby

void ITeamChat::attachLobby(const std::string& canvas, StageLobby::Mode mode) {
    mode.create = [this] { rooms().enter(m_lobby.stage(), true); };
    mode.join = [this] { rooms().enter(m_lobby.stage(), false); };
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
    if (IsShow()) m_lobby.setAutomatic(on, persons);
}

// --- The room

// Shows the seconds until the battle begins, and lets them grow.
void ITeamChat::RefreshCountdown(float passed) {
    constexpr float grows = 2, growing = 0.6f, fading = 1;
    const bool counts = rooms().countdown.count(passed);
    if (!IsShow() || isInLobby()) return;
    show("RoomCanvas.TimeCavas", counts);
    if (counts) {
        auto* label = get<D_Label>("RoomCanvas.TimeCavas.LabelTime");
        label->SetText(secondsText(int(rooms().countdown.left)));
        label->stopActions();
        label->StopFadeOut();
        label->setVisible(true);
        label->setScale(1);
        label->run(engine::ScaleBy::create(growing, grows));
        label->FadeOut(fading);
    }
    showButtons();
}

void ITeamChat::showButtons() {
    constexpr uint32_t TextWaitsFor = 992913;
    const ReadyCountdown& countdown = rooms().countdown;
    const std::string host = rooms().host(), guild = GetTextInfo(Texts::Club);
    const bool leads = rooms().isMaster();
    show(bottom + "WaitCanvas", !host.empty() && countdown.left < 0);
    setText(bottom + "WaitCanvas.Label", engine::formatText(GetTextInfo(TextWaitsFor), host));
    for (const char* button : {"ConsortiaInviteCanvs", "FriendInviteCanvs", "BeginBattleCanvs"})
        show(bottom + button, leads);
    enable(bottom + "BeginBattleCanvs", !countdown.runs());
    const bool invites = leads && !rooms().seats().isFull() && countdown.left < 0;
    enable(bottom + "FriendInviteCanvs", invites);
    // The guild can be invited again after some seconds.
    const int wait = rooms().guildWait();
    enable(bottom + "ConsortiaInviteCanvs", invites && Guild::isMember() && wait <= 0);
    setText(bottom + "ConsortiaInviteCanvs.Label",
            wait > 0 && !countdown.runs() ? nameAndCount(guild, wait) : guild);
    InviteFriendFrame::Instance()->Refresh();
}

void ITeamChat::openChat() {
    ChatFrame::Instance()->Close();
    ChatFrame::Instance()->Show();
}

void ITeamChat::closeChat() {
    ChatFrame::Instance()->Close();
    if (const GameFrame* city = GameFrame::Instance(); city && city->IsShow()) ChatFrame::Instance()->Show();
}
