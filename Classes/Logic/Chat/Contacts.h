// The players with whom the player chats in private. For each account, the device saves their names and
// unread messages, except voice clips; all other messages are lost at the next login.
#pragma once

#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/ChatMessages.h"

struct MSG_RESP_RECENTCONTACT;

// A message of a private chat.
struct UserChat {
    static constexpr int NoVoice = -1;

    int32_t index = 0;  // its number, from `nextIndex`
    bool own = false;   // sent by the player
    uint32_t time = 0;  // when it was sent, in the server's time
    ChatContent kind = ChatContent::Words;
    std::string text;        // its meaning depends on `kind`; empty for voice clips
    int voice = NoVoice;     // length of a voice clip in seconds
    SOCIAL_HEROINFO hero{};  // the hero that it shows; `kind` 0: none
};

// A contact, with the messages that he and the player have sent each other.
struct UserChatData {
    static constexpr int32_t PowerNotKnown = -1;

    int64_t userId = 0;
    std::string name;
    int32_t battlePower = PowerNotKnown;
    uint32_t lastTime = 0;         // time of the last message; 0: none was sent yet
    int unread = 0;                // messages of the contact
    std::deque<UserChat> entries;  // the newest last; older ones are dropped

    const UserChat* find(int32_t index) const;  // by its number; null if it isn't stored any more
};

class Contacts {
public:
    // Sorted by the last message, the newest first.
    const std::vector<UserChatData>& list() const { return m_contacts; }
    const UserChatData* GetUserChatList(int64_t userId) const;  // one contact, or null
    // Contacts with at least one message, the newest first, at most as many as are saved.
    std::vector<int64_t> talkedTo() const;
    int unread() const;  // unread messages of all contacts

    // Called after a login: saves the contacts of the last account, and loads those of the new account.
    void InitChatList(int64_t userId);
    // Saves the contacts in the account's file. Does nothing without an account, or if there are neither
    // contacts nor a file.
    void SaveChatList();
    void clear(bool newUser);  // saves the contacts before it removes them; see PerAccount.h

    // Sets the contact whose chat is open; 0: none. His messages count as read, also those that arrive later.
    void read(int64_t userId);
    void forget(int64_t userId);  // removes a contact with his messages
    // Adds a player with whom a chat is about to begin, and requests his name and battle power.
    void meet(int64_t userId, const std::string& name);
    // Sends a message to a contact, and adds it to his messages at once.
    void say(int64_t userId, const std::string& text, ChatContent kind = ChatContent::Words);

    void Server_RespChat(const MSG_REQUEST_SOCIAL_CHAT& m);  // a private message
    void Server_RespRecentContact(const MSG_RESP_RECENTCONTACT& m);
    // Adds a voice clip to a contact's messages, and returns its number. `own`: the player has sent it.
    // `name`: the contact's name, in case he is new.
    int32_t addVoice(int64_t userId, const std::string& name, bool own, int seconds);
    // Returns a new number, from 1 after a login. Private messages and all voice clips are numbered.
    int32_t nextIndex() { return ++m_index; }

    // Registers a function that is called after a private message, and when contacts are updated or blocked.
    static void onChange(std::function<void()> changed);

private:
    UserChatData& findOrAdd(int64_t userId, const std::string& name);
    void add(int64_t userId, const std::string& name, UserChat entry);
    void sort();

    int64_t m_owner = 0;    // the account whose contacts these are; 0: none
    int64_t m_reading = 0;  // the contact whose chat is open; 0: none
    int32_t m_index = 0;    // the last number that `nextIndex` has returned
    std::vector<UserChatData> m_contacts;
};

extern PerAccount<Contacts> playerContacts;
