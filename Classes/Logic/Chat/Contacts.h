// The players with whom the player chats in private. For each account, the device saves their names and unread
// messages, except voice clips; all other messages are lost at the next login.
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

    int32_t index = 0;  // see `nextIndex`
    bool own = false;
    uint32_t time = 0;  // the server's time
    ChatContent kind = ChatContent::Words;
    std::string text;
    int voice = NoVoice;     // length of a voice clip in seconds
    SOCIAL_HEROINFO hero{};  // a shared hero; none if `hero.hero` is 0
};

struct UserChatData {
    static constexpr int32_t PowerNotKnown = -1;

    int64_t userId = 0;
    std::string name;
    int32_t battlePower = PowerNotKnown;
    uint32_t lastTime = 0;  // 0: no message is known
    int unread = 0;
    std::deque<UserChat> entries;

    const UserChat* find(int32_t index) const;
};

class Contacts {
public:
    // Sorted by the last message, the newest first.
    const std::vector<UserChatData>& list() const { return m_contacts; }
    const UserChatData* GetUserChatList(int64_t userId) const;  // one contact, or null
    // Contacts with at least one message, the newest first, at most as many as are saved.
    std::vector<int64_t> talkedTo() const;
    int unread() const;

    // Called after a login: saves the contacts of the last account, and loads those of the new account.
    void InitChatList(int64_t userId);
    // Does nothing without an account, or if there are neither contacts nor a file.
    void SaveChatList();
    void clear(bool newUser);  // saves the contacts before it removes them; see PerAccount.h

    // Sets the contact whose chat is open, or 0: his messages count as read.
    void read(int64_t userId);
    void forget(int64_t userId);
    // Adds a player with whom a chat is about to begin.
    void meet(int64_t userId, const std::string& name);
    // Sends a message, and shows it at once.
    void say(int64_t userId, const std::string& text, ChatContent kind = ChatContent::Words);

    void Server_RespChat(const MSG_REQUEST_SOCIAL_CHAT& m);  // a private message
    void Server_RespRecentContact(const MSG_RESP_RECENTCONTACT& message);
    // Adds an entry for a voice clip, and returns its index. `name` is used for new contacts.
    int32_t addVoice(int64_t userId, const std::string& name, bool own, int seconds);
    // Returns a new number, from 1 after a login. Private messages and all voice clips are numbered.
    int32_t nextIndex() { return ++m_index; }

    // Registers a function that is called after a private message, and when contacts are updated or blocked.
    static void onChange(std::function<void()> changed);

private:
    UserChatData& findOrAdd(int64_t userId, const std::string& name);
    void add(int64_t userId, const std::string& name, UserChat entry);
    void sort();

    int64_t m_owner = 0, m_reading = 0;
    int32_t m_index = 0;
    std::vector<UserChatData> m_contacts;
};

extern PerAccount<Contacts> playerContacts;
