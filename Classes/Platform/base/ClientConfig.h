// The configuration that ships with the game: where the services are, and which build this is.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct ClientConfig {
    std::vector<std::string> serverConfigs;  // addresses, tried in their order

    // Sent with the game login.
    int32_t clientSign = 0, clientSign2 = 0;

    // --- Addresses; empty where there is none. Only the pages in `isOwnPage` (WebAddress.cpp) get the
    // player's key.
    std::string liveChat, payLiveChat, gmMail, submitBug;    // help for players
    std::string terms, privacy, forum, forumVk, homePage;    // pages to read
    std::string facebook, instagram, shareAwards;            // social networks
    std::string cashShop, webShop, handsShop;                // shops
    std::string events, eventsEx, onlineEvent, giftBag;      // events
    std::string videoPush, videoPull, cloudPush, cloudPull;  // storage for players' files
    std::string ipv6Domain;                                  // not used

    // What web pages get to know about the player: a format that PlatformImpl::UrlAddParam fills.
    std::string urlParameters;

    std::vector<int32_t> cashShopOrder;  // product ids
    bool offerWall = false;              // whether players can get sparks for looking at advertisements
};

ClientConfig& clientConfig();
