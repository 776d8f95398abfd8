// What the maker's configuration service says before a login: maintenance, updates, which offers are shown,
// and where the login servers are.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace tinyxml2 {
class XMLElement;
}

struct LoginServer {
    std::string address;
    uint16_t port;
};

struct ServerConfig {
    bool maintenance = false;
    std::string maintenanceText;
    std::vector<std::string> whitelist;  // a salt, then digests of the accounts that may come in all the same

    bool updateIsCompulsory = false;
    std::string updateText;
    std::string updateUrl;
    std::string version;        // older clients are offered an update
    std::string versionPrompt;  // older clients must update

    std::string bulletin;
    std::string heroPageVersion;

    // Offers and outside services that are open.
    struct Shown {
        bool cashShop = false, liveWebcast = false, rating = false, gems = false;
        bool videoOffers = false, supersonic = false, supersonicAndFyber = false, promotion = false,
             tapCash = false;
    } shown;

    std::vector<LoginServer> loginServers;

    // What the document doesn't mention stays, but for what shuts players out and for the login servers.
    void read(const tinyxml2::XMLElement& root);
    // The account is on the whitelist.
    bool letsIn(int64_t userId) const;
};
