// The configuration that ships with each language: where the services are, and which build this is.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct ClientConfig {
    std::vector<std::string> serverConfigs;  // addresses, tried in their order

    // Sent with the game login.
    int32_t clientSign = 0, clientSign2 = 0;

    // --- Addresses; empty where there is none
    std::string liveChat, payLiveChat, gmMail, submitBug;    // who helps
    std::string terms, privacy, forum, forumVk, homePage;    // pages to read
    std::string facebook, instagram, shareAwards;            // where players follow us
    std::string cashShop, webShop, handsShop;                // what is sold, and where else
    std::string events, eventsEx, onlineEvent, giftBag;      // what is on
    std::string videoPush, videoPull, cloudPush, cloudPull;  // where files of players lie
    std::string ipv6Domain;
    std::string urlParameters;  // what a page of ours learns of the player, as a template

    std::vector<int32_t> cashShopOrder;  // product ids
    bool offerWall = false;
};

ClientConfig& clientConfig();
