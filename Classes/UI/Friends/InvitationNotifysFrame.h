// The friends' window, with four pages: talks, friends and their hearts, blocked players, and invitations.
#pragma once

#include <deque>

#include "Classes/Logic/Friends/FriendLove.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Chat/VoiceBar.h"
#include "Classes/UI/Friends/PersonMenu.h"

class D_ListBox;
struct UserChatData;

enum E_InvitationNotifysFrameTab { TabTalk = 0, TabFriends = 1, TabBlocked = 2, TabInvitations = 3 };

class InvitationNotifysFrame : public FormBase {
public:
    InvitationNotifysFrame();
    static InvitationNotifysFrame* Instance() { return single<InvitationNotifysFrame>(); }

    void ShowFriend();                                          // opens the page of friends
    void PrivateChat(int64_t userId, const std::string& name);  // opens the talk with a player
    void Reflash();                                             // updates the tabs and the open page
    void forgetTalk();                                          // clears the open talk
    void leave(int64_t userId);  // clears the open talk if it is with this player, who was blocked
    void LoadFrame() override;   // called again and again; fills the row of one message each time
    void ShowFrame() override;
    void Close(bool animated = false) override;

    // The number for the town's badge: invitations, unread messages, and hearts to collect.
    static int waiting();

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _doClose() override;

private:
    void turnTo(int tab);  // an `E_InvitationNotifysFrameTab`
    void refreshTabs();
    void poll();  // requests every few seconds who is online, for the talks and the friends
    void hideMenus();

    // --- InvitationRows.cpp
    struct Invitation;
    std::vector<Invitation> allInvitations();
    void showInvitations();
    void add(const Invitation& invitation);

    // --- FriendRows.cpp
    void showContacts();
    void showFriends();
    void showBlocked();
    // Shows a player's name and battle power. A tap on the row opens a menu with the `choices`.
    void fillPerson(D_Canvas* row, const Person& person, int power, bool online,
                    const std::vector<PersonChoice>& choices);
    void fillHearts(D_Canvas* row, int64_t userId);
    void sendHeart(int64_t userId);
    void collectHeart(int64_t userId);
    void sendToAll();
    void heartsChanged(const MSG_RESP_FRIEND_LOVE_OPERATE& m);
    // Shows the points from hearts, and updates the button that sends hearts to all friends.
    void showPoints();
    void flyHearts(int count);

    // --- PrivateChat.cpp. The partner is the player with whom the open talk is
    void initTalk();
    void talkTo(int64_t userId);
    void showPartner();
    void showTalk();
    void layOutBubble();  // fills the row of the newest waiting message
    void sendWords();
    void openEmojis();
    bool mayTalk() const;           // whether the partner is online
    int64_t whoHasWritten() const;  // a player whose messages are unread; 0: none

    TabStrip m_tabs;
    PersonMenu m_menu;
    VoiceBar m_voice;
    std::string m_invitationTexts;  // texts of the listed invitations, to notice changes
    D_ListBox *m_contacts = nullptr, *m_friends = nullptr, *m_blocked = nullptr, *m_invitations = nullptr,
              *m_talk = nullptr;
    int m_tab = TabTalk;
    int64_t m_partner = 0;  // 0: no talk is open
    // `m_shown`: messages that have a row in the list. `m_waiting`: those of them whose row is still empty,
    // until `layOutBubble` fills it.
    std::deque<int32_t> m_shown, m_waiting;
};
