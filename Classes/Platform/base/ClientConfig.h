// The configuration that ships with each language: where the services are, and which build this is.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct ClientConfig {
    std::vector<std::string> serverConfigs;  // addresses, tried in their order

    // Sent with the game login.
    int32_t clientSign = 0, clientSign2 = 0;

    // Pages and services; empty where there is none.
    std::string liveChat, terms, privacy, cashShop, forum, submitBug, payLiveChat, onlineEvent, events;
    std::string gmMail, webShop;
    std::string handsShop, instagram, videoPush, videoPull, cloudPush, cloudPull, ipv6Domain, forumVk,
        homePage, eventsEx, giftBag, shareAwards, facebook;
    std::string urlParameters;  // what a page of ours learns of the player, as a template

    std::vector<int32_t> cashShopOrder;  // product ids
    bool offerWall = false;
};

ClientConfig& clientConfig();
