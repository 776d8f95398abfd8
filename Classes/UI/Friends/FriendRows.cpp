// Fills three lists of the friends' window: players with whom the player talks, his friends with their
// hearts, and blocked players.
#include <algorithm>

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Chat/Contacts.h"
#include "Classes/Logic/Friends/Friends.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Base/TapFor.h"
#include "Classes/UI/Friends/InvitationNotifysFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

enum : uint32_t {
    TextJustNow = 34707,
    TextMinutesAgo = 34708,
    TextHoursAgo = 34709,
    TextDaysAgo = 34710,
    TextMore = 34946,
    TextLongAgo = 34949,
    TextPointsFull = 34950,
    TextCollectedEnough = 34953,
    TextTooLongAway = 34954,
    TextSentToAll = 34956,
    TextSentToSome = 34955,
    TextSent = 34960,
    TextNoFriends = 34962,
    TextSentAlready = 34963,
    TextCollectedAlready = 34964,
};
constexpr int64_t Hour = 3'600, Day = 86'400, LongAgo = 30 * Day;
constexpr Color3 Online{255, 255, 255}, Offline{150, 156, 190};

int64_t secondsSince(uint32_t time) { return int64_t(GetMainPlayer()->GetServerTime()) - time; }

std::string timeText(uint32_t time) {
    constexpr int64_t justNow = 11;  // minutes
    const int64_t ago = secondsSince(time);
    if (ago >= LongAgo) return GetTextInfo(TextLongAgo);
    if (ago >= Day) return formatText(GetTextInfo(TextDaysAgo), ago / Day);
    if (ago >= Hour) return formatText(GetTextInfo(TextHoursAgo), ago / Hour);
    return ago / 60 < justNow ? GetTextInfo(TextJustNow) : formatText(GetTextInfo(TextMinutesAgo), ago / 60);
}

// Returns the text that says why the player can't collect another heart; 0: he can.
uint32_t whyEnough() {
    const auto& dial = playerFriendLove->dial();
    if (dial.points >= FriendLove::GetFLMaxNum()) return TextPointsFull;
    return dial.collected >= FriendLove::GetFLDayMaxNum() ? uint32_t(TextCollectedEnough) : 0;
}

// Whether the player has sent a heart to each friend today.
bool allHaveHearts() {
    return std::ranges::all_of(playerFriends->list(), [](const FriendChatUserInfo& user) {
        return playerFriendLove->GetFrdSendLoveStatus(user.userId) == FriendStatus::HasSent;
    });
}

D_Canvas* rowOf(D_ListBox* list, int index) { return list->Data(index)->Find<D_Canvas>("ItemCanvas"); }
// Adds or removes rows only if their number has changed, so that the list keeps its position.
void resize(D_ListBox* list, size_t count) {
    if (list->Count() != int(count)) buildInPlace(list, int(count));
}

}  // namespace

void InvitationNotifysFrame::fillPerson(D_Canvas* row, const Person& person, int power, bool online,
                                        const std::vector<PersonChoice>& choices) {
    row->SetText("NameLabel", person.name);
    row->Find<D_Label>("NameLabel")->SetColor(online ? Online : Offline);
    row->SetText("FightLabel", power > 0 ? std::to_string(power) : "");
    row->Show("Imggrab", power > 0);
    row->Find("Imggrab")->SetGray(!online);
    onTapFor(person.userId, row, this, [=, this] { m_menu.open(row->Find("NameLabel"), person, choices); });
}

void InvitationNotifysFrame::showContacts() {
    const std::vector<int64_t> users = playerContacts->talkedTo();
    resize(m_contacts, users.size());
    for (size_t i = 0; i < users.size(); ++i) {
        const UserChatData& contact = *playerContacts->GetUserChatList(users[i]);
        D_Canvas* row = rowOf(m_contacts, int(i));
        fillPerson(row, {contact.userId, contact.name}, contact.battlePower,
                   playerFriends->IsOnline(contact.userId), {PersonVisit, PersonBefriend, PersonBlock});
        row->SetText("DateLabel", timeText(contact.lastTime));
        row->Show("ImgNew", contact.unread > 0);
        row->Show("ImgChosen", contact.userId == m_partner);
        onTapFor(contact.userId, row->Find("CanvasSel"), this,
                 [this, user = contact.userId] { talkTo(user); });
    }
    showPartner();
    showTalk();
}

void InvitationNotifysFrame::showBlocked() {
    const auto& users = playerFriends->blackList();
    resize(m_blocked, users.size());
    constexpr bool looksOnline = true;  // this list doesn't show who is online
    for (size_t i = 0; i < users.size(); ++i)
        fillPerson(rowOf(m_blocked, int(i)), {users[i].userId, text(users[i].name)}, users[i].battlePower,
                   looksOnline, {PersonVisit, PersonUnblock});
}

// --- Friends and their hearts

void InvitationNotifysFrame::showFriends() {
    const std::vector<PersonChoice> choices{PersonVisit, PersonAttack, PersonUnfriend, PersonBlock};
    const auto& users = playerFriends->list();
    resize(m_friends, users.size());
    for (size_t i = 0; i < users.size(); ++i) {
        const int64_t user = users[i].userId;
        const bool online = playerFriends->IsOnline(user);
        const UserChatData* talk = playerContacts->GetUserChatList(user);
        D_Canvas* row = rowOf(m_friends, int(i));
        const Person person{user, text(users[i].name)};
        fillPerson(row, person, users[i].battlePower, online, choices);
        row->SetText("OptCanvs.Label", TextMore);
        onTapFor(user, row->Find("OptCanvs"), this,
                 [=, this] { m_menu.open(row->Find("OptCanvs"), person, choices); });
        row->Show("ImgNew", talk && talk->unread > 0);
        onTapFor(user, row->Find("CanvasSel"), this, [=, this] { talkTo(user); });
        row->Enable("CanvasSel", online);
        fillHearts(row, user);
    }
    showPoints();
}

void InvitationNotifysFrame::fillHearts(D_Canvas* row, int64_t userId) {
    const FriendStatus* status = playerFriendLove->GetFriendStatus(userId);
    const int sent = playerFriendLove->GetFrdSendLoveStatus(userId),
              received = playerFriendLove->GetFrdReceiveLoveStatus(userId);
    row->SetText("DateLabel", status && !playerFriends->IsOnline(userId) ? timeText(status->time) : "");
    row->Show("SendHeart", status);
    row->Show("ReceiveHeart", status && received > FriendStatus::Nothing);
    onTapFor(userId, row->Find("SendHeart"), this, [=, this] { sendHeart(userId); });
    onTapFor(userId, row->Find("ReceiveHeart"), this, [=, this] { collectHeart(userId); });
    row->Find<D_Image>("SendHeart.Img")->SetGray(sent == FriendStatus::HasSent);
    const bool collected = received == FriendStatus::Collected;
    row->SetText("ReceiveHeart.Label", collected ? Texts::Taken : Texts::Take);
    row->Find("ReceiveHeart")->SetGray(collected);
}

void InvitationNotifysFrame::sendHeart(int64_t userId) {
    const FriendStatus* status = playerFriendLove->GetFriendStatus(userId);
    if (!FriendLove::CheckFLNeedNobility() || !status) return;
    if (!playerFriends->IsOnline(userId) && secondsSince(status->time) >= LongAgo)
        return say(TextTooLongAway);
    if (playerFriendLove->GetFrdSendLoveStatus(userId) == FriendStatus::HasSent) return say(TextSentAlready);
    playerFriendLove->MyRequestFriendLoveOperate(userId, FriendLoveOperate::Send);
    showFriends();
}

void InvitationNotifysFrame::collectHeart(int64_t userId) {
    if (!FriendLove::CheckFLNeedNobility()) return;
    if (const uint32_t why = whyEnough()) return say(why);
    if (playerFriendLove->GetFrdReceiveLoveStatus(userId) == FriendStatus::Collected)
        return say(TextCollectedAlready);
    playerFriendLove->MyRequestFriendLoveOperate(userId, FriendLoveOperate::Collect);
    showFriends();
}

void InvitationNotifysFrame::sendToAll() {
    if (playerFriends->list().empty()) return say(TextNoFriends);
    if (!FriendLove::CheckFLNeedNobility()) return;
    if (allHaveHearts()) return say(TextSentAlready);
    // The player can't collect hearts now, but he can send them.
    if (const uint32_t why = whyEnough()) say(why);
    constexpr float pause = 1;  // seconds until the button can be tapped again
    constexpr const char* button = "CanvasFriend.BottomCanvas.CanvasOptAll";
    enable(button, false);
    const auto again = [=, this] {
        enable(button);
        showPoints();
    };
    get(button)->run(Sequence::create(Delay::create(pause), Call::create(bind(this, again))));
    constexpr int64_t noSinglePlayer = 0;
    playerFriendLove->MyRequestFriendLoveOperate(noSinglePlayer, FriendLoveOperate::SendToAll);
}

void InvitationNotifysFrame::heartsChanged(const MSG_RESP_FRIEND_LOVE_OPERATE& m) {
    if (!IsShow() || m_tab != TabFriends) return;
    switch (m.operation) {
        case FriendLoveOperate::Send:
            if (m.code == m.DoneForAll) say(TextSent);
            break;
        case FriendLoveOperate::SendToAll:
            if (m.code == m.DoneForAll) say(TextSentToAll);
            if (m.code == m.DoneForSome) say(TextSentToSome);
            break;
        case FriendLoveOperate::Collect:
            if (m.count > 0) flyHearts(m.count);
            break;
    }
    Reflash();
}

void InvitationNotifysFrame::showPoints() {
    setText("CanvasFriend.BottomCanvas.LabelNum",
            formatText("%d/%d", playerFriendLove->dial().points, FriendLove::GetFLMaxNum()));
    D_Control* all = get("CanvasFriend.BottomCanvas.CanvasOptAll");
    all->SetGray(!all->IsTouchEnable() || allHaveHearts());
}

// Shows the collected hearts in the middle, from where they fly to the player's points.
void InvitationNotifysFrame::flyHearts(int count) {
    constexpr float beat = 0.12f, large = 1.06f, stays = 0.4f, flies = 0.4f, smallScale = 0.5f;
    auto* stage = get<D_Canvas>("CanvasFriend.HeartAniCanvas");
    auto *hearts = stage->Find<D_Canvas>("CanvasFlyHeart"), *ground = stage->Find<D_Canvas>("bkg");
    D_Control* goal = get("CanvasFriend.BottomCanvas.ImgHeart");
    const auto pulse = [] {
        return Sequence::create(ScaleTo::create(beat, large), ScaleTo::create(beat, 1));
    };
    stage->setVisible(true);
    ground->setVisible(true);
    hearts->SetText("Label", formatText("+%d", count));
    hearts->stopActions();
    hearts->setScale(1);
    hearts->setPosition(ground->getPosition());
    hearts->run(Sequence::create(
        {pulse(), Delay::create(stays), Call::create(bind(this, [=] { ground->setVisible(false); })),
         Together::create({MoveTo::create(flies, stage->toLocal(goal->toWorld({0, 0}))),
                           ScaleTo::create(flies, smallScale)}),
         Call::create(bind(this, [=, this] {
             stage->setVisible(false);
             showPoints();
             goal->run(pulse());
         }))}));
}
