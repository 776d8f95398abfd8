// Heroes whom players share in the chat. The servers send their values in another message than the chat line.
#pragma once

#include <deque>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/ChatMessages.h"

class Hero;

// Writes the values of a hero for others; and creates a hero from them, whom the caller has to delete: null
// for an unknown kind.
SOCIAL_HEROINFO snapshotOf(const Hero& hero);
Hero* makeHero(const SOCIAL_HEROINFO& snapshot);

class SharedHeroes {
public:
    void Server_RespSocialChatHeroInfo(const MSG_RESP_SOCIAL_CHAT_HEROINFO& m);
    void Server_RespWorldChatHeroInfo(const MSG_RESP_GETWORLDCHAT_HEROINFO& message);

    // The hero of the private message that has just arrived. Without one, his `hero` is 0.
    SOCIAL_HEROINFO takePrivate(int64_t owner, uint16_t shareId);
    // Null if the hero is unknown, or was shared too long ago.
    const SOCIAL_HEROINFO* GetSocialChatHeroInfo(int64_t owner, uint16_t shareId) const;  // for the guild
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
