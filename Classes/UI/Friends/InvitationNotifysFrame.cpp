#include "Classes/UI/Friends/InvitationNotifysFrame.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Chat/Contacts.h"
#include "Classes/Logic/Friends/Friends.h"
#include "Classes/Logic/Player/Entrances.h"
#include "Classes/Logic/Player/Invitations.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Chat/EmojiWorldFrame.h"
#include "Classes/UI/Friends/PlayerSearchFrame.h"
#include "Classes/Widgets/D_EditBox.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

enum : uint32_t {
    TextFriends = 34106,
    TextChats = 34697,
    TextBlocked = 34698,
    TextInvitations = 34699,
    TextNobodyBlocked = 34700,
    TextTapToForgive = 34701,
    TextSendToAll = 34945,
    TextSend = 991900,
    // Text for the first tab if it is empty; the texts for the other tabs have the next ids.
    TextNobodyYet = 991921
};

constexpr uint32_t titles[] = {TextChats, TextFriends, TextBlocked, TextInvitations};  // by tab
static_assert(std::size(titles) == TabInvitations + 1);
constexpr int MostInBadge = 99;
constexpr float PollSeconds = 10;
constexpr int PollTag = 1;  // tag of the action that polls again

// The number of invitations and applications that wait for an answer.
int invited() {
    return int(playerFriends->applications().size() + playerFriends->guildInvitations().size() +
               invitations->coop().size() + invitations->teamDungeon().size() +
               invitations->teamDefend().size());
}

}  // namespace

InvitationNotifysFrame::InvitationNotifysFrame() : FormBase("InvitationNotifys.xml") {
    Contacts::onChange([this] { Reflash(); });
    Friends::onChange([this] { Reflash(); });
    FriendLove::onOperate([this](const auto& m) { heartsChanged(m); });
}

int InvitationNotifysFrame::waiting() {
    return invited() + playerContacts->unread() + playerFriendLove->GetCanReceiveFrdLoveNum();
}

void InvitationNotifysFrame::_initUI() {
    FormBase::_initUI();
    find(m_contacts, "CanvasChat_1.ListBox");
    find(m_friends, "CanvasFriend.ListBox");
    find(m_blocked, "CanvasChat_3.ListBox");
    find(m_invitations, "CanvasInvitation.InvitationListBox");
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2", "CanvasTab_3", "CanvasTab_4"},
                  {"CanvasChat_1", "CanvasFriend", "CanvasChat_3", "CanvasInvitation"});
    m_tabs.setLook({.upperLabel = 58, .lowerLabel = 90});
    m_tabs.onChoose([this](int tab) { turnTo(tab); });
    m_menu.attach(this, "PersonMenu", "MenuShade", EntranceFriends, [this] { Close(); });
    onClick("SearchImg", [this] {
        hideMenus();  // the emoji panel would cover the search
        SetPopFrame(PlayerSearchFrame::Instance());
        PlayerSearchFrame::Instance()->Show();
    });
    onClick("CanvasFriend.BottomCanvas.CanvasOptAll", [this] { sendToAll(); });
    initTalk();
}

void InvitationNotifysFrame::_setText() {
    FormBase::_setText();
    for (int tab = 0; tab < m_tabs.count(); ++tab) m_tabs.setText(tab, titles[tab]);
    setText("CanvasChat_1.CanvasTop.CanvasSend.Label", TextSend);
    get<D_EditBox>("CanvasChat_1.CanvasTop.CanvasEditChat.EditChat")
        ->SetTip(GetTextInfo(Texts::SaySomething));
    setText("CanvasFriend.BottomCanvas.CanvasOptAll.Label", TextSendToAll);
    setText("CanvasChat_3.InfoCanvs.Label_1", TextNobodyBlocked);
    setText("CanvasChat_3.InfoCanvs.Label_2", TextTapToForgive);
}

void InvitationNotifysFrame::_initData() {
    FormBase::_initData();
    playerFriends->load();
    const bool knowsPartner =
        playerContacts->GetUserChatList(m_partner) || playerFriends->GetFriendChatUserInfo(m_partner);
    if (!knowsPartner) m_partner = 0;
    show("CanvasFriend.HeartAniCanvas", false);
    if (invited())
        turnTo(TabInvitations);
    else
        turnTo(playerFriendLove->GetCanReceiveFrdLoveNum() ? TabFriends : TabTalk);
    for (D_ListBox* list : {m_contacts, m_friends, m_invitations}) list->AdjustViewAtIndex(0);
}

void InvitationNotifysFrame::ShowFriend() {
    Show();
    if (IsShow()) turnTo(TabFriends);
}

void InvitationNotifysFrame::PrivateChat(int64_t userId, const std::string& name) {
    playerContacts->meet(userId, name);
    Show();
    if (IsShow()) talkTo(userId);
}

// When the window opens again after a visit, it shows the page that was open before.
void InvitationNotifysFrame::ShowFrame() {
    if (IsShow()) return;
    FormBase::ShowFrame();
    if (IsShow()) turnTo(m_tab);
}

void InvitationNotifysFrame::Close(bool animated) {
    if (!IsShow()) return;
    m_voice.cancel();
    hideMenus();
    constexpr int64_t nobody = 0;
    playerContacts->read(nobody);
    layout()->GetRoot()->stopActions(PollTag);
    FormBase::Close(animated);
}

void InvitationNotifysFrame::_doClose() {
    playerContacts->SaveChatList();
    FormBase::_doClose();
}

void InvitationNotifysFrame::hideMenus() {
    m_menu.hide();
    EmojiWorldFrame::Instance()->Close();
}

// --- Tabs

void InvitationNotifysFrame::turnTo(int tab) {
    m_tab = tab;
    m_tabs.select(tab);
    hideMenus();
    m_voice.setMode(VoiceBar::Text);
    if (tab == TabTalk && !m_partner) m_partner = whoHasWritten();
    playerContacts->read(tab == TabTalk ? m_partner : 0);
    if (tab == TabTalk) showTalk();
    poll();
    Reflash();
}

void InvitationNotifysFrame::Reflash() {
    if (!IsShow()) return;
    refreshTabs();
    switch (E_InvitationNotifysFrameTab(m_tab)) {
        case TabTalk: showContacts(); break;
        case TabFriends: showFriends(); break;
        case TabBlocked: showBlocked(); break;
        case TabInvitations: showInvitations(); break;
    }
    setText("EmptyLabel.Label", TextNobodyYet + uint32_t(m_tab));
    D_ListBox* const lists[] = {m_contacts, m_friends, m_blocked, m_invitations};  // by tab
    const bool isTalking = m_tab == TabTalk && m_partner;
    show("EmptyLabel", !isTalking && lists[m_tab]->Count() == 0);
}

void InvitationNotifysFrame::refreshTabs() {
    struct State {
        int badge;
        std::optional<size_t> players;  // none: the number of rows isn't limited
    };
    const State states[] = {
        {.badge = std::min(playerContacts->unread(), MostInBadge),
         .players = playerContacts->talkedTo().size()},
        {.badge = playerFriendLove->GetCanReceiveFrdLoveNum(), .players = playerFriends->list().size()},
        {.badge = 0, .players = playerFriends->blackList().size()},
        {.badge = invited(), .players = std::nullopt}};
    static_assert(std::size(states) == TabInvitations + 1);
    static_assert(Friends::MostBlocked == Friends::Most);  // all three lists of players have this limit
    for (int i = 0; i < m_tabs.count(); ++i) {
        const auto& [badge, players] = states[i];
        D_Canvas* tab = m_tabs.tab(i);
        tab->Show("NumCanvas", badge > 0);
        tab->SetText("NumCanvas.NumLabel", std::to_string(badge));
        if (!players) continue;
        tab->SetText("Label_1",
                     formatText("%d/%d", int(std::min(*players, Friends::Most)), int(Friends::Most)));
    }
}

// Requests who is online, now and every few seconds, while a page that shows it is open.
void InvitationNotifysFrame::poll() {
    layout()->GetRoot()->stopActions(PollTag);
    if (m_tab != TabTalk && m_tab != TabFriends) return;
    if (m_tab == TabFriends)
        RequestFriendStatus(StatusOfFriends);
    else if (const std::vector<int64_t> users = playerContacts->talkedTo(); !users.empty())
        RequestFriendStatus(StatusOfListed, users);
    Action* again =
        Sequence::create(Delay::create(PollSeconds), Call::create(bind(this, [this] { poll(); })));
    again->setTag(PollTag);
    layout()->GetRoot()->run(again);
}

void InvitationNotifysFrame::LoadFrame() { layOutBubble(); }
