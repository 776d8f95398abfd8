// The configuration that the client requests before a login: maintenance, updates, which offers are shown,
// and the addresses of the login servers.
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
    // A salt, then digests of accounts that may log in during maintenance.
    std::vector<std::string> whitelist;

    bool updateIsCompulsory = false;
    std::string updateText;
    std::string updateUrl;
    std::string version;        // there is an update for older clients
    std::string versionPrompt;  // older clients must update

    std::string bulletin;         // news for the player
    std::string heroPageVersion;  // the version of the game for which there is a web page about heroes

    // Which offers and outside services are shown. Not all of them are used.
    struct Shown {
        bool cashShop = false, liveWebcast = false, rating = false, gems = false;
        bool videoOffers = false, supersonic = false, supersonicAndFyber = false, promotion = false,
             tapCash = false;
    } shown;

    std::vector<LoginServer> loginServers;

    // Reads the document. Values that it leaves out stay, except that maintenance, the compulsory update and
    // the login servers are reset. Also sets `ClientConfig::offerWall`, if the document has a value for it.
    void read(const tinyxml2::XMLElement& root);
    // Whether the account is on the whitelist.
    bool letsIn(int64_t userId) const;
};
