// Heroes whom players show in the chat: in private, to their guild or to all players. A hero's values arrive
// in a message of their own before the line that shows him. Only the newest heroes are stored.
#pragma once

#include <deque>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/ChatMessages.h"

class Hero;

// Returns the values of a hero, for other players.
SOCIAL_HEROINFO snapshotOf(const Hero& hero);
// Creates a hero from values that a player has shown; null for an unknown kind. The caller deletes him with
// `GameObjectManager::DestoryObject`.
Hero* makeHero(const SOCIAL_HEROINFO& seen);

class SharedHeroes {
public:
    void Server_RespSocialChatHeroInfo(const MSG_RESP_SOCIAL_CHAT_HEROINFO& m);
    void Server_RespWorldChatHeroInfo(const MSG_RESP_GETWORLDCHAT_HEROINFO& m);

    // Returns the hero of a private line to this receiver, and removes him from the list. If he isn't known,
    // the returned `kind` is 0.
    SOCIAL_HEROINFO takePrivate(int64_t receiver, uint16_t shareId);
    // A hero from the guild's chat. Null if he is unknown, or was shown too long ago.
    const SOCIAL_HEROINFO* GetSocialChatHeroInfo(int64_t sender, uint16_t shareId) const;
    // A hero from the world chat. Null if he is unknown, or was shown too long ago.
    const SOCIAL_HEROINFO* GetWorldChatHeroInfo(uint16_t shareId) const;

private:
    struct Shared {
        int64_t userId;  // as in MSG_RESP_SOCIAL_CHAT_HEROINFO
        uint16_t shareId;
        SOCIAL_HEROINFO hero;
    };
    std::deque<Shared> m_private, m_guild;
    std::deque<SOCIAL_HEROINFO> m_world;
};

extern PerAccount<SharedHeroes> sharedHeroes;
