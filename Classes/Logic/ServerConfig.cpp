#include "Classes/Logic/ServerConfig.h"

#include <tinyxml2.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <map>

#include "Classes/Encrypt/MD5.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Helpers.h"

namespace {

// Elements of the document, and the fields that they fill.
const std::map<std::string, std::string ServerConfig::*> texts = {
    {"Message", &ServerConfig::maintenanceText},   {"url", &ServerConfig::updateUrl},
    {"version", &ServerConfig::version},           {"version_prompt", &ServerConfig::versionPrompt},
    {"content", &ServerConfig::updateText},        {"VersionNum", &ServerConfig::heroPageVersion},
    {"bulletin_content", &ServerConfig::bulletin},
};

using Shown = ServerConfig::Shown;
const std::map<std::string, bool Shown::*> switches = {
    {"CashShowFlag", &Shown::cashShop},
    {"H5LiveShowFlag", &Shown::liveWebcast},
    {"RateShowFlag", &Shown::rating},
    {"GemShowFlag", &Shown::gems},
    {"VideoOfferShowFlag", &Shown::videoOffers},
    {"SupersonicShowFlag", &Shown::supersonic},
    {"SupersonAndFyberShowFlag", &Shown::supersonicAndFyber},
    {"LinkShowFlag", &Shown::promotion},
    {"TapCashOfferShowFlag", &Shown::tapCash},
};

void readUpdate(const tinyxml2::XMLElement& update, ServerConfig& config) {
    for (auto* e = update.FirstChildElement(); e; e = e->NextSiblingElement()) {
        const std::string name = e->Name();
        const char* text = e->GetText();
        if (!text) {
            // An empty element deletes an earlier text.
            if (name == "content") config.updateText.clear();
            if (name == "bulletin_content") config.bulletin.clear();
            continue;
        }
        const int number = std::atoi(text);
        if (name == "isMaintain") config.maintenance = number > 0;
        if (name == "isUpdate") config.updateIsCompulsory = number > 0;
        if (name == "OfferShowFlag") clientConfig().offerWall = number != 0 && !IsVelmoraVersion();
        if (name == "VEKIDWhiteList") SplitStdString(text, ",", config.whitelist);
        if (auto field = texts.find(name); field != texts.end()) config.*field->second = text;
        if (auto field = switches.find(name); field != switches.end())
            config.shown.*field->second = number != 0;
    }
}

void readLoginServers(const tinyxml2::XMLElement& list, ServerConfig& config) {
    for (auto* e = list.FirstChildElement(); e; e = e->NextSiblingElement()) {
        auto* address = e->FirstChildElement();
        auto* port = address ? address->NextSiblingElement() : nullptr;
        if (!port || !address->GetText() || !port->GetText()) continue;
        const int number = std::atoi(port->GetText());
        if (number > 0 && number <= 65535)
            config.loginServers.push_back({address->GetText(), uint16_t(number)});
    }
}

}  // namespace

void ServerConfig::read(const tinyxml2::XMLElement& root) {
    loginServers.clear();
    maintenance = updateIsCompulsory = false;
    for (auto* e = root.FirstChildElement(); e; e = e->NextSiblingElement()) {
        if (!strcmp(e->Name(), "Update")) readUpdate(*e, *this);
        if (!strcmp(e->Name(), "LoginServer")) readLoginServers(*e, *this);
    }
}

bool ServerConfig::letsIn(int64_t userId) const {
    if (userId <= 0 || whitelist.empty()) return false;
    const std::string& salt = whitelist.front();
    const std::string digest = CMD5::MDString(salt + std::to_string(userId));
    return std::find(whitelist.begin() + 1, whitelist.end(), digest) != whitelist.end();
}
