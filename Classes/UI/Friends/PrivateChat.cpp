// The talk with one player, beside the list of all talks. Each frame lays out one bubble, the newest first.
#include <algorithm>

#include "Classes/Logic/Chat/Contacts.h"
#include "Classes/Logic/Friends/Friends.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Chat/ChatBubble.h"
#include "Classes/UI/Chat/ChatHeroInfoFrame.h"
#include "Classes/UI/Chat/EmojiWorldFrame.h"
#include "Classes/UI/Friends/InvitationNotifysFrame.h"
#include "Classes/UI/Friends/PlayerSearchFrame.h"
#include "Classes/Widgets/D_EditBox.h"
#include "Classes/Widgets/D_ListBox.h"

namespace {
constexpr int LongestText = 42;  // the longest message, in bytes
constexpr char Edit[] = "CanvasChat_1.CanvasTop.CanvasEditChat.EditChat";
}  // namespace

void InvitationNotifysFrame::initTalk() {
    find(m_talk, "CanvasChat_1.ListBoxChat");
    get<D_EditBox>(Edit)->setInputMaxLength(LongestText);
    onClick("CanvasChat_1.CanvasTop.CanvasSend", [this] { sendWords(); });
    onClick("CanvasChat_1.CanvasTop.BtnEmoji", [this] { openEmojis(); });
    m_voice.attach(this, "CanvasChat_1.CanvasTop", "CanvasVoiceTip", [this]() -> std::optional<VoiceTarget> {
        if (!mayTalk()) return {};
        return VoiceTarget{VoiceChannel::Private, m_partner};
    });
}

bool InvitationNotifysFrame::mayTalk() const { return m_partner > 0 && playerFriends->IsOnline(m_partner); }

void InvitationNotifysFrame::talkTo(int64_t userId) {
    if (!playerContacts->GetUserChatList(userId))
        if (const FriendChatUserInfo* known = playerFriends->GetFriendChatUserInfo(userId))
            playerContacts->meet(userId, text(known->name));
    if (userId != m_partner) {
        forgetTalk();
        get<D_EditBox>(Edit)->SetText("");
    }
    m_partner = userId;
    turnTo(TabTalk);
}

int64_t InvitationNotifysFrame::whoHasWritten() const {
    for (int64_t user : playerContacts->talkedTo())
        if (playerContacts->GetUserChatList(user)->unread > 0) return user;
    return 0;
}

// Also called when the account changes: messages are then numbered anew.
void InvitationNotifysFrame::forgetTalk() {
    m_partner = 0;
    m_shown.clear();
    m_waiting.clear();
    if (layout()) m_talk->RemoveAll();
}

void InvitationNotifysFrame::leave(int64_t userId) {
    if (userId == m_partner) forgetTalk();
}

void InvitationNotifysFrame::showPartner() {
    const UserChatData* partner = playerContacts->GetUserChatList(m_partner);
    const int power = partner ? partner->battlePower : UserChatData::PowerNotKnown;
    setText("CanvasChat_1.SelCanvas.NameLabel", partner ? partner->name : "");
    setText("CanvasChat_1.SelCanvas.FightLabel", power >= 0 ? std::to_string(power) : "");
    show("CanvasChat_1.SelCanvas.Imggrab", power >= 0);
    for (const char* button : {"CanvasSend", "BtnEmoji", "CanvasRecord", "CanvasTypeVoice"})
        enable(std::string("CanvasChat_1.CanvasTop.") + button, mayTalk());
}

// Adds an empty row for each new message, and removes the rows of old messages that are no longer stored.
void InvitationNotifysFrame::showTalk() {
    const UserChatData* partner = playerContacts->GetUserChatList(m_partner);
    while (!m_shown.empty() && !(partner && partner->find(m_shown.front()))) {
        std::erase(m_waiting, m_shown.front());
        m_shown.pop_front();
        m_talk->Remove(0);
    }
    if (!partner) return;
    for (const UserChat& entry : partner->entries) {
        if (!m_shown.empty() && entry.index <= m_shown.back()) continue;
        m_shown.push_back(entry.index);
        m_waiting.push_back(entry.index);
        // The list scrolls to the player's own messages, but doesn't move while he reads older ones.
        constexpr bool toEnd = true;
        D_Canvas* row = entry.own ? m_talk->Append(toEnd) : appendInPlace(m_talk);
        row->Show("CanvasItem", false);  // hidden until `layOutBubble` fills the row
    }
}

void InvitationNotifysFrame::layOutBubble() {
    if (m_waiting.empty()) return;
    const int32_t index = m_waiting.back();
    m_waiting.pop_back();
    const UserChatData* partner = playerContacts->GetUserChatList(m_partner);
    const UserChat* entry = partner ? partner->find(index) : nullptr;
    const auto place = std::find(m_shown.begin(), m_shown.end(), index);
    if (!entry || place == m_shown.end()) return;
    auto* row = m_talk->Data(int(place - m_shown.begin()))->Find<D_Canvas>("CanvasItem");
    row->setVisible(true);
    showBubble(row, {.name = partner->name,
                     .own = entry->own,
                     .kind = entry->kind,
                     .text = entry->text,
                     .hero = entry->hero,
                     .voice = entry->voice});
    onTap(row->Find("ImgHero"), this,
          [this, hero = entry->hero] { ChatHeroInfoFrame::Instance()->Show(hero, this); });
    D_Control* playButton = row->Find("CanvasVoice");
    onTap(playButton, this, [=] { VoicePlayer::play(index, playButton); });
}

void InvitationNotifysFrame::sendWords() {
    auto* edit = get<D_EditBox>(Edit);
    const std::string words = edit->GetText();
    if (words.empty() || !mayTalk()) return;
    edit->SetText("");
    EmojiWorldFrame::Instance()->Close();  // it covers the messages
    playerContacts->say(m_partner, words);
}

void InvitationNotifysFrame::openEmojis() {
    if (!mayTalk()) return;
    PlayerSearchFrame::Instance()->Close();  // the emoji panel would cover the search
    SetPopFrame(EmojiWorldFrame::Instance());
    EmojiWorldFrame::Instance()->Show(get<D_Canvas>("CanvasEmoji"), MSG_REQUEST_SOCIAL_CHAT::Private,
                                      m_partner);
}
