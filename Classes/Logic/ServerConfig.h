// What the maker's configuration service says before a login: maintenance, updates, which offers are shown,
// and where the login servers are.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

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
    std::optional<bool> offerWall;  // overrules the client's configuration

    std::vector<LoginServer> loginServers;

    // Nothing for a document that isn't one, or that names no login server.
    static std::optional<ServerConfig> parse(const std::string& document);
    // The account is on the whitelist.
    bool letsIn(int64_t userId) const;
};
