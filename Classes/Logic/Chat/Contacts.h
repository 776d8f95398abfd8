// The people with whom the player talks in private. Who they are is kept on the device, for every account;
// what was said only until the next login.
#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <vector>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/Message.h"

struct UserTextChat {
    int32_t index = 0;  // numbers everything that was said since the login, from 1
    bool own = false;
    uint32_t time = 0;  // of the server
    uint8_t kind = 0;   // 0 words, 1 the name of a picture, 2 the id of a hero who is shown
    std::string text;
};

struct UserChatData {
    static constexpr int32_t PowerNotKnown = -1;

    int64_t userId = 0;
    std::string name;
    int32_t battlePower = PowerNotKnown;
    uint32_t lastTime = 0;
    std::deque<UserTextChat> entries;
};

class Contacts {
public:
    // The one talked to last comes first.
    const std::vector<UserChatData>& list() const { return m_contacts; }
    const UserChatData* GetUserChatList(int64_t userId) const;

    // After a login: those of this account. What another one has is saved first.
    void InitChatList(int64_t userId);
    // Nothing without an account or contacts.
    void SaveChatList();
    void clear(bool newUser);

    void Server_RespChat(const Message& message);  // a private one

    // --- Not built yet
    bool isFriend(int64_t userId) const;
    void PlayerFriend(int64_t userId, int entrance, bool revive);  // a battle between friends

private:
    UserChatData& contact(int64_t userId, const std::string& name);
    void sort();

    int64_t m_owner = 0;
    int32_t m_index = 0;
    std::vector<UserChatData> m_contacts;
};

extern PerAccount<Contacts> playerContacts;

void InstallChat();
