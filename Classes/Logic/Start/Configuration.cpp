// Reads the two configurations: the file that ships with the game, of which a language can have its own, and
// the document with the login servers, which the client requests.
#include <tinyxml2.h>

#include <map>
#include <string>

#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/Start/InfoFeeds.h"
#include "Classes/Logic/Start/StartNews.h"
#include "Classes/Logic/Update/AssetsManagerEx.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/BuildSettings.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Helpers.h"
#include "Classes/Platform/base/Languages.h"
#include "Classes/Platform/base/Packages.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "engine/base/Log.h"
#include "engine/files/Files.h"
#include "engine/net/Http.h"

namespace {

enum : uint32_t { AskingConfig = 510, NoConfig = 511, ConfigKnown = 512 };  // ids of texts

constexpr const char* FormatVersion = "3";  // the format of server configurations that the game can read
constexpr double ConnectSeconds = 3, ReadSeconds = 4;
// The stored copy of the configuration; the game can ship with such a file, too.
constexpr const char* CacheName = "server.cfg";

// A web address in the client's configuration, with the name of its attribute.
struct WebAddress {
    const char* attribute;
    std::string ClientConfig::*field;
};
constexpr WebAddress webAddresses[] = {
    {"LivechatSupport", &ClientConfig::liveChat},
    {"TermsofServiceUrl", &ClientConfig::terms},
    {"PrivacyPolicyUrl", &ClientConfig::privacy},
    {"CashShopUrl", &ClientConfig::cashShop},
    {"Forum", &ClientConfig::forum},
    {"SubmitBug", &ClientConfig::submitBug},
    {"PayLivechatSupport", &ClientConfig::payLiveChat},
    {"OnlineEvt", &ClientConfig::onlineEvent},
    {"EventUrl", &ClientConfig::events},
    {"GMMail", &ClientConfig::gmMail},
    {"WPshopUrl", &ClientConfig::webShop},
};
// These keep their values if the file of a new language doesn't contain them.
constexpr WebAddress lastingAddresses[] = {
    {"HandsShopUrl", &ClientConfig::handsShop},
    {"InstagramUrl", &ClientConfig::instagram},
    {"GameVideoPushUrl", &ClientConfig::videoPush},
    {"GameVideoPullUrl", &ClientConfig::videoPull},
    {"CloudDataPushUrl", &ClientConfig::cloudPush},
    {"CloudDataPullUrl", &ClientConfig::cloudPull},
    {"UrlPara", &ClientConfig::urlParameters},
    {"IPv6DomainName", &ClientConfig::ipv6Domain},
    {"ForumVk", &ClientConfig::forumVk},
    {"HPUrl", &ClientConfig::homePage},
    {"EventUrlEx", &ClientConfig::eventsEx},
    {"GiftBagUrl", &ClientConfig::giftBag},
    {"ShareawardsUrl", &ClientConfig::shareAwards},
    {"FackBookUrl", &ClientConfig::facebook},
};

// Returns the name of the client's configuration for the current language.
std::string fileOfLanguage() {
    static const std::map<int, const char*> files = {{Language::French, "fr"},  {Language::German, "de"},
                                                     {Language::Russian, "ru"}, {Language::Japanese, "jp"},
                                                     {Language::Spanish, "es"}, {Language::Thai, "th"},
                                                     {Language::Korean, "kr"},  {Language::Turkish, "tr"},
                                                     {Language::Italian, "it"}, {Language::Portuguese, "pt"}};
    auto file = files.find(g_Lang);
    return file == files.end() ? "config.xml" : std::string("config_") + file->second + ".xml";
}

}  // namespace

// --- Client

void GameLogic::LoadConfigFile() {
    if (g_Lang == Language::NoneYet && g_bAmazonLanguage)
        if (int language = PlatformImpl::getInstance()->getSysLanguage(); language > 0)
            g_Lang = uint8_t(language);
    _LoadConfigFile(fileOfLanguage());
}

void GameLogic::AddConfigUrl(const char* address) {
    if (address) clientConfig().serverConfigs.push_back(address);
}
void GameLogic::ConfigUrlClear() { clientConfig().serverConfigs.clear(); }

static std::string textOf(const tinyxml2::XMLElement& element, const char* attribute) {
    const char* value = element.Attribute(attribute);
    return value ? value : "";
}

static void readAddresses(const tinyxml2::XMLElement& element, ClientConfig& config) {
    for (const WebAddress& address : webAddresses) config.*address.field = textOf(element, address.attribute);
    for (const WebAddress& address : lastingAddresses)
        if (const char* value = element.Attribute(address.attribute)) config.*address.field = value;
}

static void useTestServers(ClientConfig& config) {
    const std::string service = buildText("testConfigService"), events = buildText("testEventService");
    constexpr size_t attempts = 3;  // each address is tried once
    config.serverConfigs.assign(attempts, service + "/appconf/4071183305/server_config_test");
    config.events = service + "/appconf/4071183305/event_config_test";
    config.eventsEx = service + "/appconf/4071183305/promotion_event_config_test";
    config.giftBag = events + "/api/get_promotion_giftbag_config_test.php?g_id=4071283305&vekid=%s";
    config.shareAwards = events + "/event/share/?g_id=4071283305";
}

bool GameLogic::_LoadConfigFile(const std::string& file) {
    tinyxml2::XMLDocument xml;
    auto bytes = engine::readFile(file);
    if (!bytes || xml.Parse(bytes->data(), bytes->size()) != tinyxml2::XML_SUCCESS || !xml.RootElement() ||
        !xml.RootElement()->FirstChildElement()) {
        engine::log("configuration: %s is missing or damaged", file.c_str());
        return false;
    }
    const tinyxml2::XMLElement& element = *xml.RootElement()->FirstChildElement();
    const auto text = [&](const char* attribute) { return textOf(element, attribute); };
    const auto number = [&](const char* attribute) { return std::atoi(text(attribute).c_str()); };

    ClientConfig& config = clientConfig();
    ConfigUrlClear();
    for (const char* name : {"Url1", "Url2", "Url3"}) AddConfigUrl(element.Attribute(name));
    config.clientSign = number("ClientSign");
    config.clientSign2 = number("ClientSign2");
    g_GameID = uint32_t(std::strtoul(text("GameID").c_str(), nullptr, 10));

    readAddresses(element, config);
    // Stores the version of the shipped files if none is stored yet.
    if (element.Attribute("RsVersion") && Version_StrToInt(AssetsManagerEx::getVersion()) == 0)
        AssetsManagerEx::setVersion(text("RsVersion"));
    InfoFeeds::Instance()->ShopChanged();
    config.cashShopOrder.clear();
    CPublic::GetIntValue(config.cashShopOrder, text("CashShopSeq"));
    if (element.Attribute("TapJoy")) config.offerWall = number("TapJoy") > 0 && !IsVelmoraVersion();

    const bool isForTests = number("ServerControl") == 1;
    if (isForTests) useTestServers(config);
    return true;
}

// --- Server

// Tries the next source: each address in turn, then a stored copy. After the last one, shows that there is no
// connection.
void GameLogic::_requestSrvInfo() {
    if (m_state == StateUpdate) return;
    const auto& addresses = clientConfig().serverConfigs;
    const size_t attempt = m_configAttempts++;
    if (attempt < addresses.size()) {
        StartNews::said(GetTextInfo(AskingConfig));
        std::string url = UrlAddQueryParam(addresses[attempt], "v", FormatVersion);
        url = UrlAddQueryParam(url, "rnd_t", std::to_string(randomBetweenInt(100'000, 0)));
        engine::fetch({url, ConnectSeconds, ReadSeconds},
                      [this, login = m_login](const engine::HttpResponse& response) {
                          // An answer is ignored if another login has begun meanwhile.
                          if (login == m_login) _urlComplete(response.ok(), response.body);
                      });
    } else if (attempt == addresses.size()) {
        _loadServerConfigCache();
    } else {
        engine::note("login: no server sends a configuration");
        StartNews::said(nameAndCount(GetTextInfo(NoConfig), int64_t(attempt)));
        Alerts::ask(AlertNoConnection);
    }
}

// Called when a download of the configuration has ended. Stores a copy if it can be used.
void GameLogic::_urlComplete(bool ok, const std::string& body) {
    if (!ok || _loadServerConfig(body) != ConfigApplied) return _requestSrvInfo();
    engine::writeFile(engine::writablePath() + CacheName, body);
}

void GameLogic::_loadServerConfigCache() {
    for (const std::string& file : {engine::writablePath() + CacheName, std::string(CacheName)})
        if (auto kept = engine::readFile(file); kept && _loadServerConfig(*kept) == ConfigApplied) return;
    _requestSrvInfo();
}

// Reads the document, and goes on with the login: connects to a login server, or shows an announcement.
GameLogic::ConfigResult GameLogic::_loadServerConfig(const std::string& document) {
    tinyxml2::XMLDocument xml;
    if (xml.Parse(document.data(), document.size()) != tinyxml2::XML_SUCCESS || !xml.RootElement())
        return ConfigUnusable;
    m_server = NoServer;
    m_updatePostponed = false;
    StartNews::said(GetTextInfo(ConfigKnown));
    ServerConfig& config = m_serverConfig;
    config.read(*xml.RootElement());
    if (config.loginServers.empty()) return ConfigUnusable;
    InitPackageUrl("", "");  // an update has no package to download

    // An announcement ends the login; some of its buttons begin a new one.
    auto announce = [this](E_AnnounceType type, const std::string& text) {
        SetConSrvStep(ConnectNone);
        engine::note("login: ended by an announcement of %s",
                     type == AnnounceMaintenance ? "maintenance" : "a new version");
        StartNews::announced(type, text);
    };
    constexpr bool skipVersionCheck = false;
    const bool mustUpdate = isOutdated(config.versionPrompt);
    if (mustUpdate || isOutdated(config.version))
        announce(mustUpdate || config.updateIsCompulsory ? AnnounceMustUpdate : AnnounceUpdate,
                 config.updateText);
    else if (config.maintenance && !config.letsIn(ownId()))
        announce(AnnounceMaintenance, config.maintenanceText);
    else
        _doConnectLoginSrv(skipVersionCheck);
    return ConfigApplied;
}
