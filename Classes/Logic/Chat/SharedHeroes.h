// Heroes whom players share in private, with their guild or with all players. Their values arrive in another
// message than the chat line.
#pragma once

#include <deque>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/ChatMessages.h"

class Hero;

// Returns the values of a hero, for other players.
SOCIAL_HEROINFO snapshotOf(const Hero& hero);
// Creates a hero from such values. The caller has to delete him. Null for an unknown kind.
Hero* makeHero(const SOCIAL_HEROINFO& snapshot);

class SharedHeroes {
public:
    void Server_RespSocialChatHeroInfo(const MSG_RESP_SOCIAL_CHAT_HEROINFO& m);
    void Server_RespWorldChatHeroInfo(const MSG_RESP_GETWORLDCHAT_HEROINFO& message);

    // Returns the hero of a private message to the player `owner`, and removes him from this list. If the
    // message has none, the returned `hero` is 0.
    SOCIAL_HEROINFO takePrivate(int64_t owner, uint16_t shareId);
    // A hero from the guild's chat. Null if he is unknown, or was shared too long ago.
    const SOCIAL_HEROINFO* GetSocialChatHeroInfo(int64_t owner, uint16_t shareId) const;
    // A hero from the public chat. Null if he is unknown, or was shared too long ago.
    const SOCIAL_HEROINFO* GetWorldChatHeroInfo(uint16_t shareId) const;

private:
    struct Shared {
        int64_t owner;
        uint16_t shareId;
        SOCIAL_HEROINFO hero;
    };
    std::deque<Shared> m_private, m_guild;
    std::deque<SOCIAL_HEROINFO> m_world;
};

extern PerAccount<SharedHeroes> sharedHeroes;
