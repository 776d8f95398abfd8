#include "Classes/UI/Coop/InviteMultiPveFrame.h"

#include "Classes/Logic/Coop/CoopLineup.h"
#include "Classes/Logic/Coop/CoopRoom.h"
#include "Classes/Logic/Friends/Friends.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Player/Invitations.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Coop/MultiBattleFrame.h"
#include "Classes/UI/Interlude/InterludeFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/Time.h"

namespace {

enum : uint32_t {
    TextNoFriends = 34934,
    TextNoMembers = 34935,
    TextNobody = 124023,
    TextReady = 124026,
    TextNotYet = 124027,
    TextBefriend = 124029,
    TextRemove = 124030,
    TextHurryUp = 124031,
    TextLetsGo = 124032,
    TextTooSoon = 124033,
    TextRemoved = 124034,
    TextWaits = 124054,
    TextAlone = 124055,
    TextReminded = 124056
};
constexpr double ReminderPause = 6;  // seconds between two reminders
constexpr float AllyPoll = 8;        // seconds between two requests for the guild's members
const std::string Right = "CanvasRight.", StartButton = Right + "StartCanvas",
                  TeammatePlace = Right + "CanvasRightButtom.",
                  TeammateCard = TeammatePlace + "CanvasRightButtomInfo";

using Teammate = CoopRoom::Teammate;

MultiBattleFrame& mode() { return *MultiBattleFrame::Instance(); }

}  // namespace

InviteMultiPveFrame::InviteMultiPveFrame() : FormBase("InviteMultiPve.xml") {
    ::Friends::onChange([this] {
        if (!IsShow()) return;
        m_friends.update(InviteList::friends());
        showList(m_tabs.selected());
    });
}

void InviteMultiPveFrame::_initUI() {
    FormBase::_initUI();
    m_tabs.attach(this, {"CanvasTab_Friend", "CanvasTab_ally"}, {"CanvsFriend", "CanvsAlly"});
    m_tabs.onChoose([this](int tab) { showList(tab); });
    const auto inviteFrom = [](Tab tab) {
        return [fromGuild = tab == Ally](int64_t user) {
            MultiPve_RequestInviteFriend(coopRoom->id, user, CoopLineup::power(), fromGuild);
        };
    };
    m_friends.attach(get<D_ListBox>("CanvsFriend.ListBoxFriend"), inviteFrom(Friends));
    m_ally.attach(get<D_ListBox>("CanvsAlly.ListBoxFriend"), inviteFrom(Ally));
    m_friends.mayInvite = m_ally.mayInvite = [] { return coopRoom->isAlone(); };
    m_pager.attach(this, get<D_Canvas>("CanvsAlly.PageCanvs"),
                   [](int page) { RequestConsortiaMember(Guild::record().guildId, page); });
    m_menu.attach(this, "CanvasMenu", "CanvasBk");

    onClick("BackImg", [this] { leave(); });
    onClick(StartButton, [this] { start(); });
    onClick(Right + "FormationCanvas", [] { mode().showLineup(MultiBattleFrame::FromRoom); });
    onClick(TeammateCard, [this] { openMenu(); });
    const auto onEntry = [this](const char* entry, std::function<void()> tapped) {
        onClick(std::string("CanvasMenu.") + entry, [this, tapped = std::move(tapped)] {
            m_menu.hide();
            tapped();
        });
    };
    onEntry("CanvasAddFriend", [] { playerFriends->Addfriend(Befriend, coopRoom->teammate.userId); });
    onEntry("CanvasClew", [this] { remind(); });
    onEntry("CanvasLeave", [] { MultiPve_RequestKick(coopRoom->teammate.userId); });
}

void InviteMultiPveFrame::_setText() {
    FormBase::_setText();
    m_tabs.setText(Friends, Texts::Friends);
    m_tabs.setText(Ally, Texts::Club);
    setText(Right + "FormationCanvas.Label", Texts::Lineup);
    setText(TeammatePlace + "HeroLabelClew", TextNobody);
    setText(TeammateCard + ".InCombatClew", Texts::InBattle);
    setText("CanvasMenu.CanvasAddFriend.Label", TextBefriend);
    setText("CanvasMenu.CanvasLeave.Label", TextRemove);
}

void InviteMultiPveFrame::Show(FormBase* back) {
    m_back = back;
    if (back && back->IsShow()) back->Close();
    Show();
}

void InviteMultiPveFrame::ShowFrame() {
    FormBase::ShowFrame();
    if (!IsShow()) return;
    m_friends.pollFriends();
    if (Guild::isMember()) pollAlly();
    refresh();
}

void InviteMultiPveFrame::_initData() {
    FormBase::_initData();
    for (InviteList* list : {&m_friends, &m_ally}) list->forgetInvited();
    m_asked.release();
    m_leaving.release();
    m_reminded = 0;
    m_friends.show(InviteList::friends());
    m_friends.pollFriends();
    m_ally.show({});
    ReflashAlly();
    m_tabs.select(Friends);
    showList(Friends);
    refresh();
}

// --- Friends and guild members

void InviteMultiPveFrame::showList(int tab) {
    m_tabs.select(tab);
    const bool nobody = tab == Friends ? m_friends.isEmpty() : !Guild::isMember() || m_ally.isEmpty();
    // A page can be empty, since the player himself isn't listed: he must be able to leave it.
    show("CanvsAlly.PageCanvs", !nobody || m_pager.pages() > 1);
    show("NullInfoCanvs", nobody);
    setText("NullInfoCanvs.TipLabel", tab == Friends ? TextNoFriends : TextNoMembers);
}

void InviteMultiPveFrame::ReflashAlly() {
    if (!IsShow()) return;
    m_pager.forget();
    if (Guild::isMember())
        m_pager.ask(0);
    else
        m_ally.show({});
    showList(m_tabs.selected());
}

void InviteMultiPveFrame::RespAllyMembers(const MSG_RESP_CONSORTIAMEMBER& m) {
    if (!IsShow() || !Guild::isMember() || m.guildId != Guild::record().guildId) return;
    const bool isShownPage = m_pager.pages() && m_pager.page() == m.page;
    m_pager.answered(m.page, Pager::pagesFor(m.total));
    std::vector<Invitee> people;
    for (const MSG_RESP_CONSORTIAMEMBER_TEMP& member : Message::entries(m.members, m.count))
        if (member.userId != GetMainPlayer()->GetUserId())
            people.push_back({.userId = member.userId,
                              .name = text(member.name),
                              .power = member.battlePower,
                              .online = member.online != MSG_RESP_CONSORTIAMEMBER_TEMP::Offline});
    if (isShownPage)
        m_ally.update(people);
    else
        m_ally.show(people);
    pollAlly();
    showList(m_tabs.selected());
}

void InviteMultiPveFrame::pollAlly() {
    m_ally.poll(AllyPoll, [this] { m_pager.ask(m_pager.page()); });
}

void InviteMultiPveFrame::ResInviteFriend(const MSG_RESP_MPVE_INVITE& m) {
    switch (MSG_RESP_MPVE_INVITE::Result(m.result)) {
        case MSG_RESP_MPVE_INVITE::Sent:
            for (InviteList* list : {&m_friends, &m_ally}) list->setInvited(m.user, true);
            return;
        case MSG_RESP_MPVE_INVITE::RoomGone:
        case MSG_RESP_MPVE_INVITE::RoomGoneToo: return say(Texts::RoomGone);
        case MSG_RESP_MPVE_INVITE::RoomFull: return say(Texts::RoomFull);
    }
}

// --- The player and his teammate

void InviteMultiPveFrame::refresh() {
    if (!IsShow()) return;
    const CoopRoom& room = *coopRoom;
    const Teammate& other = room.teammate;
    const bool isAway = other.state == Teammate::Away;
    auto* own = get<D_Canvas>(Right + "CanvasRightTop");
    own->SetText("NameLabel", GetMainPlayer()->GetName());
    own->SetText("LabelAttackNum", std::to_string(CoopLineup::power()));
    own->Show("LeaderImg", room.leads);

    show(TeammatePlace + "HeroLabelClew", room.isAlone());
    auto* card = get<D_Canvas>(TeammateCard);
    card->setVisible(!room.isAlone());
    card->SetTouchEnable(!room.isAlone() && !isAway);
    card->SetText("NameLabel", other.name);
    card->SetText("LabelAttackNum", std::to_string(other.power));
    card->Show("LeaderImg", !room.leads);
    card->Show("InCombatClew", isAway);
    for (const char* part : {"AttackImage", "LabelAttackNum"}) card->Show(part, !isAway);

    setText(StartButton + ".Label", startText());
    get<D_Image>(StartButton + ".Img")->SetGray(room.leads && !room.mayStart());
    enable(Right + "FormationCanvas", room.leads || !room.isReady);
    m_friends.refresh();
    m_ally.refresh();
}

uint32_t InviteMultiPveFrame::startText() const {
    if (coopRoom->leads) return Texts::FightNow;
    return coopRoom->isReady ? TextNotYet : TextReady;
}

// Opens the menu for the teammate. Only a player who waits for the other can remind him.
void InviteMultiPveFrame::openMenu() {
    const CoopRoom& room = *coopRoom;
    D_Canvas* menu = m_menu.canvas();
    menu->SetText("CanvasClew.Label", room.leads ? TextHurryUp : TextLetsGo);
    menu->Enable("CanvasClew", room.leads ? !room.mayStart() : room.isReady);
    menu->Enable("CanvasAddFriend", !playerFriends->GetFriendChatUserInfo(room.teammate.userId));
    menu->Enable("CanvasLeave", room.leads);
    m_menu.showBelow(get(TeammateCard));
}

void InviteMultiPveFrame::AccepteInvite(int32_t room) {
    for (const CoopInvitation& invitation : invitations->coop())
        if (invitation.id == room)
            MultiBattleFrame::SetOtherPlayerInfo({.state = Teammate::Here,
                                                  .userId = invitation.inviter,
                                                  .power = invitation.battlePower,
                                                  .name = text(invitation.name)});
    refresh();
}

void InviteMultiPveFrame::ReinviteShow(FormBase* back) {
    Close();  // the end of the battle has opened the room in its old state
    Show(back);
}

void InviteMultiPveFrame::RespChangeLine(const MSG_RESP_MPVE_CHANGE_LINE& m) {
    Teammate& other = coopRoom->teammate;
    if (m.user == int32_t(other.userId)) other.power = m.power;  // `m.user` is only the lower half of the id
    refresh();
}

// --- Getting ready, and starting

void InviteMultiPveFrame::start() {
    m_call.stop();
    const CoopRoom& room = *coopRoom;
    if (room.leads && room.isAlone()) return say(TextAlone);
    if (room.leads && !room.mayStart()) return say(TextWaits);
    if (!CoopLineup::isComplete()) return AlertFrame::Instance()->Show(AlertNoCoopTeamInRoom, {}, this);
    if (m_asked.take()) MultiPve_RequestRoomBattleReady(room.leads || !room.isReady);
}

void InviteMultiPveFrame::RespRoomBattleReady(const MSG_RESP_MPVE_READY& m) {
    if (!coopRoom->id) return;
    const bool own = m.user == GetMainPlayer()->GetUserId();
    if (own) m_asked.release();
    if (m.result) {
        say(coopRefusal(MSG_RESP_MPVE_READY::Result(m.result)));
        if (m.result == m.Gone && IsShow()) leave();
        return;
    }
    if (own && coopRoom->leads)
        return InterludeFrame::Instance()->PlayStartForMultiPve(InterludeCoop, nullptr);
    const bool isReady = m.ready == 1;
    if (own)
        coopRoom->isReady = isReady;
    else if (!coopRoom->isAlone())
        coopRoom->teammate.state = isReady ? Teammate::Ready : Teammate::Here;
    refresh();
}

void InviteMultiPveFrame::remind() {
    const double now = engine::Time::now() / 1'000;
    if (m_reminded && now - m_reminded < ReminderPause) return say(TextTooSoon);
    m_reminded = now;
    MultiPve_RequestPleaseReady();
    say(TextReminded);
}

void InviteMultiPveFrame::RespPleaseReady() {
    constexpr int shine = 191;
    if (IsShow() && !m_call.isPlaying()) m_call.play(shine, get(StartButton));
}

// --- Leaving

void InviteMultiPveFrame::RespFriendExitRoom(int64_t user, bool forGood) {
    m_menu.hide();
    if (user == GetMainPlayer()->GetUserId()) {
        *coopRoom = {};
        say(TextRemoved);
        return RespExitInviteFriend();
    }
    CoopRoom& room = *coopRoom;
    if (room.isAlone() || user != room.teammate.userId) return;
    for (InviteList* list : {&m_friends, &m_ally}) list->setInvited(user, false);
    if (IsShow() || mode().isOpenAboveRoom())
        room.teammate = {};
    else  // the screens of the battle still show his name
        room.teammate.state = forGood ? Teammate::Gone : Teammate::Away;
    room.leads = true;
    room.isReady = false;
    m_asked.release();
    m_call.stop();
    refresh();
}

void InviteMultiPveFrame::RespExitInviteFriend() {
    FormBase* back = std::exchange(m_back, nullptr);
    Close();
    if (back) back->BaseFrame::Show();  // without the bounce of a new window
}

// The window stays open until the server confirms that the player has left.
void InviteMultiPveFrame::leave() {
    if (m_leaving.take()) MultiPve_RequestRoomBattleExit();
}

void InviteMultiPveFrame::_closeClickEvt(D_Control*) { leave(); }

void InviteMultiPveFrame::_doClose() {
    for (InviteList* list : {&m_friends, &m_ally}) list->stopPolling();
    m_menu.hide();
    m_call.stop();
    FormBase::_doClose();
}
