// Everybody whom the player knows: with whom he talks, his friends and their hearts, whom he has blocked, and
// who has invited him.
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

    void ShowFriend();
    void PrivateChat(int64_t userId, const std::string& name);
    void Reflash();     // whatever has changed: the page that is open shows it
    void forgetTalk();  // after another login
    void leave(int64_t userId);  // nobody talks with him any more
    void LoadFrame() override;
    void ShowFrame() override;
    void Close(bool animated = false) override;

    // Of all kinds, with messages and hearts: for the town's badge.
    static int waiting();

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _doClose() override;

private:
    void turnTo(int tab);
    void refreshTabs();
    void poll();
    void hideMenus();

    // --- InvitationRows.cpp
    void showInvitations();
    struct Invitation;
    void add(const Invitation& invitation);

    // --- FriendRows.cpp
    void showContacts();
    void showFriends();
    void showBlocked();
    void fillPerson(D_Canvas* row, const Person& person, int power, bool online,
                    const std::vector<PersonChoice>& choices);
    void fillHearts(D_Canvas* row, int64_t userId);
    void sendHeart(int64_t userId);
    void collectHeart(int64_t userId);
    void sendToAll();
    void heartsChanged(const MSG_RESP_FRIEND_LOVE_OPERATE& m);
    void showPoints();
    void flyHearts(int count);

    // --- PrivateChat.cpp
    void initTalk();
    void talkTo(int64_t userId);
    void showPartner();
    void showTalk();
    void layOutBubble();
    void sendWords();
    void openEmojis();
    bool mayTalk() const;
    int64_t whoHasWritten() const;  // and waits for an answer; 0: nobody

    TabStrip m_tabs;
    PersonMenu m_menu;
    VoiceBar m_voice;
    std::string m_invited;  // who asks, as the list shows it
    D_ListBox *m_contacts = nullptr, *m_friends = nullptr, *m_blocked = nullptr, *m_invitations = nullptr,
              *m_talk = nullptr;
    int m_tab = TabTalk;
    int64_t m_partner = 0;
    std::deque<int32_t> m_shown, m_waiting;  // entries of the talk, and which of them have no bubble yet
};
