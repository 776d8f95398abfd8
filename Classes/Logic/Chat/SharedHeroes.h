// Heroes whom players show each other in the chat. The servers send them apart from the line that names them.
#pragma once

#include <deque>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/ChatMessages.h"

class Hero;

// One of the player's, as others will see him; and how he is seen: the caller's, or null for an unknown kind.
SOCIAL_HEROINFO snapshotOf(const Hero& hero);
Hero* makeHero(const SOCIAL_HEROINFO& snapshot);

class SharedHeroes {
public:
    void Server_RespSocialChatHeroInfo(const MSG_RESP_SOCIAL_CHAT_HEROINFO& m);
    void Server_RespWorldChatHeroInfo(const MSG_RESP_GETWORLDCHAT_HEROINFO& message);

    // For the line that has just come; nobody, with the number 0, when he didn't.
    SOCIAL_HEROINFO takePrivate(int64_t owner, uint16_t shareId);
    // Null when he is unknown, or was shown too long ago.
    const SOCIAL_HEROINFO* GetSocialChatHeroInfo(int64_t owner, uint16_t shareId) const;  // to the guild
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
