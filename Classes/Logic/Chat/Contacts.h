// The people with whom the player talks in private. Who they are is kept on the device, for every account, and what he
// hasn't read yet; all else that was said only until the next login.
#pragma once

#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/ChatMessages.h"
struct MSG_RESP_RECENTCONTACT;

struct UserChat {
    static constexpr int NoVoice = -1;

    int32_t index = 0;  // numbers everything that was said since the login, from 1
    bool own = false;
    uint32_t time = 0;  // of the server
    ChatContent kind = ChatContent::Words;
    std::string text;
    int voice = NoVoice;     // or the clip's seconds
    SOCIAL_HEROINFO hero{};  // who is shown; nobody when his number is 0
};

struct UserChatData {
    static constexpr int32_t PowerNotKnown = -1;

    int64_t userId = 0;
    std::string name;
    int32_t battlePower = PowerNotKnown;
    uint32_t lastTime = 0;  // 0: they have never talked
    int unread = 0;
    std::deque<UserChat> entries;

    const UserChat* find(int32_t index) const;
};

class Contacts {
public:
    // The one talked to last comes first.
    const std::vector<UserChatData>& list() const { return m_contacts; }
    const UserChatData* GetUserChatList(int64_t userId) const;
    // Those who have talked with the player, as many as are shown and kept.
    std::vector<int64_t> talkedTo() const;
    int unread() const;

    // After a login: those of this account. What another one has is saved first.
    void InitChatList(int64_t userId);
    // Nothing without an account or contacts.
    void SaveChatList();
    void clear(bool newUser);

    // Whose talk is before the player's eyes, or nobody's: what he says counts as read.
    void read(int64_t userId);
    void forget(int64_t userId);
    // Somebody with whom the player is about to talk.
    void meet(int64_t userId, const std::string& name);
    // Also shows it at once.
    void say(int64_t userId, const std::string& text, ChatContent kind = ChatContent::Words);

    void Server_RespChat(const MSG_REQUEST_SOCIAL_CHAT& m);  // a private one
    void Server_RespRecentContact(const MSG_RESP_RECENTCONTACT& message);
    // Somebody speaks: a new entry. The name is for whoever isn't known yet.
    int32_t addVoice(int64_t userId, const std::string& name, bool own, int seconds);
    // Numbers what is said anywhere.
    int32_t nextIndex() { return ++m_index; }

    // Once a private entry has been added, or people have changed.
    static void onChange(std::function<void()> changed);

private:
    UserChatData& contact(int64_t userId, const std::string& name);
    void add(int64_t userId, const std::string& name, UserChat entry);
    void sort();

    int64_t m_owner = 0, m_reading = 0;
    int32_t m_index = 0;
    std::vector<UserChatData> m_contacts;
};

extern PerAccount<Contacts> playerContacts;
