// Each request to the account service is an `Operation`: `address` returns its address, `answered` and
// `failed` handle its result.
#include "Classes/Auth/AuthManager.h"

#include <json/value.h>

#include <algorithm>
#include <cctype>
#include <utility>

#include "Classes/Auth/VekUms.h"
#include "Classes/Encrypt/MD5.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/BuildSettings.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Helpers.h"
#include "Classes/Platform/base/JsonValues.h"
#include "engine/base/FormatText.h"
#include "engine/base/Log.h"
#include "engine/base/Time.h"
#include "engine/net/Http.h"

using engine::formatText;

namespace {

enum : uint32_t {  // ids of texts
    AskingDevice = 500,
    NoDevice = 501,
    DeviceKnown = 502,
    AskingService = 520,
    ServiceFailed = 521,
    AccountKnown = 522,
    BindFailed = 34102,
    SwitchRefused = 34109,
    BindingNow = 34111,
    SwitchingNow = 34114,
    MailTaken = 34139,
    AccountTaken = 34140,
    BoundAlready = 34141,
    ValleyFull = 994390,
};

constexpr double TimeOut = 3;            // seconds, for connecting and for reading
constexpr double Patience = 30000;       // ms that binding or switching an account may take
constexpr float DotTime = 0.3f;          // seconds until the alert's text gets another dot
constexpr int KeySeconds = 30 * 86'400;  // how long an access key is to stay valid
constexpr int TriesOfOneAddress = 3;
constexpr int Once = 1;  // a bind or switch is tried once; the player can start another one

// Whether the newer addresses serve this product.
bool usesFailOver() {
    for (const Json::Value& product : buildSettings()["accountProducts"])
        if (product.isIntegral() && product.asLargestInt() == g_GameID) return true;
    return false;
}

std::string serviceAddress() {
    return usesFailOver() ? VekUms::Instance().GetUrl() : buildText("accountServiceLegacy");
}
int addressCount() { return usesFailOver() ? int(VekUms::Instance().addresses.size()) : 1; }
int guestLoginTries() { return usesFailOver() ? addressCount() : TriesOfOneAddress; }

// The key that signs requests. A product may have one of its own.
std::string signingKey() {
    const Json::Value& keys = buildSettings()["accountKeys"];
    std::string own = jsonText(keys, std::to_string(g_GameID).c_str());
    return own.empty() ? jsonText(keys, "default") : own;
}

// Returns the first element of a reply's `result`, which is an array, or an object with the key "0". Returns
// a null value if there is no such element.
const Json::Value& account(const Json::Value& reply) {
    static const Json::Value none;
    if (!reply.isObject()) return none;
    const Json::Value& result = reply["result"];
    if (result.isArray() && !result.empty()) return result[0u];
    return result.isObject() ? result["0"] : none;
}

constexpr int NoReply = -1;
// Returns the service's error code; 0: none.
int errorOf(const Json::Value& reply) { return int(jsonAnyInt(reply, "errCode", NoReply)); }

// Whether a reply to `Bind` or `BindCheck` says that the account is bound.
bool saysBound(const Json::Value& reply) { return jsonAnyInt(account(reply), "return") == 1; }

}  // namespace

AuthManager* AuthManager::Instance() {
    static auto* manager = new AuthManager;
    return manager;
}

std::string AuthManager::UrlEncode(const std::string& text) {
    std::string encoded;
    for (unsigned char c : text) {
        if ((c < 128 && std::isalnum(c)) || c == '-' || c == '.' || c == '_' || c == '~')
            encoded += char(c);
        else
            encoded += c == ' ' ? "+" : formatText("%%%02X", c);
    }
    return encoded;
}

void AuthManager::SetAccessKey(const std::string& key, bool fromFile) {
    if (!fromFile && key.empty())
        keyTime = 0;
    else if (!fromFile && key != m_accessKey)
        keyTime = engine::Time::calendar();
    m_accessKey = key;
}

void AuthManager::Forget() {
    m_userId = 0;
    m_accessKey.clear();
}

// --- Logins

bool AuthManager::prepare(Done& done) {
    if (m_userId) return false;
    m_done = std::move(done);
    m_host->status(AskingDevice);
    deviceId = m_host->deviceId();
    if (deviceId.empty()) m_host->status(NoDevice);
    return !deviceId.empty();
}

bool AuthManager::useRemembered() {
    const int64_t user = m_host->rememberedUser();
    if (user <= 0 || m_accessKey.empty()) return false;
    m_userId = user;
    m_done();
    return true;
}

void AuthManager::RequestVEKIDByGuest(Done done) {
    if (!prepare(done)) return;
    m_host->loginByDevice(deviceId);
    m_host->status(DeviceKnown);
    if (useRemembered()) return CheckBind();
    googleMail.clear();
    request(GuestLogin, guestLoginTries());
}

void AuthManager::RequestVEKIDByIOS(Done done) {
    if (!prepare(done) || useRemembered()) return;
    if (gameCenterId.empty())
        request(GuestLogin, guestLoginTries());
    else
        request(GameCenterLogin, addressCount());
}

void AuthManager::RequestVEKIDByThird(Done done) {
    m_done = std::move(done);
    if (useRemembered()) return;
    if (m_loginUrl.empty())
        m_host->askThirdLogin();
    else
        ThirdLogin(m_loginUrl);
}

void AuthManager::RequestVEKIDByVK(Done done) {
    m_done = std::move(done);
    m_host->askVKLogin();
}

void AuthManager::ThirdLogin(const std::string& url) {
    m_loginUrl = url;
    request(ThirdPartyLogin, TriesOfOneAddress);
}

// --- Binds and switches

void AuthManager::CheckBind() { request(BindCheck, addressCount()); }
void AuthManager::ChangeAccountByGuest() { request(GuestSwitch, addressCount()); }
void AuthManager::ChangeGameCenterAccount() { request(GameCenterSwitch, addressCount()); }

void AuthManager::LoginVK(const std::string& gameId, const std::string& key, const std::string& id) {
    m_url = formatText("%s/vk/connect?m_game_id=%s&platform_key=%s&platform_id=%s&access_key=%s",
                       buildText("vkLogin"), UrlEncode(gameId), UrlEncode(key), UrlEncode(id),
                       UrlEncode(m_accessKey));
    request(VKSwitch, Once);
}

bool AuthManager::begin(Progress progress) {
    if (m_progress != Idle) return false;
    m_progress = progress;
    m_dots.clear();
    m_dotTime = DotTime;
    m_begun = engine::Time::now();
    return true;
}

void AuthManager::BindAccount(const std::string& url) {
    if (!begin(Binding)) return;
    m_url = url;
    request(Bind, Once);
}

void AuthManager::SwitchAccount(const std::string& url) {
    if (!begin(Switching)) return;
    m_url = url;
    request(UrlSwitch, Once);
}

void AuthManager::BindGMailAccount(const std::string& mail, const std::string& token) {
    if (!begin(Binding)) return;
    googleMail = mail;
    m_host->alert(AlertLinking);
    GMailToken_CallBack(token);
}

void AuthManager::ChangeAccountByGMail(const std::string& mail, const std::string& token) {
    if (mail.empty() || !begin(Switching)) return;
    googleMail = mail;
    m_host->alert(AlertChangingAccount);
    GMailToken_CallBack(token);
}

void AuthManager::GMailToken_CallBack(const std::string& token) {
    if (m_progress == Binding) {
        m_url = formatText(
            "%s/public/GuestBind3rdByKey?access_key=%s&3rd_access_key=%s&s_type=googleplus&m_game_id=%d",
            serviceAddress(), UrlEncode(m_accessKey), UrlEncode(token), g_GameID);
        request(Bind, Once);
    } else if (m_progress == Switching) {
        m_googleToken = token;
        request(GoogleSwitch, Once);
    }
}

void AuthManager::GMailErrorTip(const std::string& text) {
    m_errorTip = text;
    m_progress = ErrorDue;
}

void AuthManager::CheckBindToVekByKey() {
    std::vector<std::string> bound, ids;
    SplitStdString(boundDevices, ",", bound);
    SplitStdString(m_host->otherDeviceIds(), ",", ids);
    m_devicesToBind.clear();
    for (const std::string& id : ids)
        if (!id.empty() && std::find(bound.begin(), bound.end(), id) == bound.end())
            m_devicesToBind.push_back(id);
}

// --- Requests

std::string AuthManager::address(Operation operation) const {
    const std::string now = std::to_string(engine::Time::calendar()), key = signingKey(),
                      game = std::to_string(g_GameID);
    // Signatures cover the raw device id; addresses contain the encoded one.
    auto signedWith = [&](const std::string& text) {
        return formatText("&m_key=%s&m_data=%s&m_game_id=%s&keep_time=%d", now, CMD5::MDString(text), game,
                          KeySeconds);
    };
    const std::string device = UrlEncode(deviceId);
    switch (operation) {
        case GuestLogin:
        case GuestSwitch:
            return serviceAddress() + "/public/guest_user_login_vek?m_guest=" + device +
                   signedWith(deviceId + key + now);
        case GameCenterLogin:
        case GameCenterSwitch:
            return serviceAddress() +
                   "/public/apple_game_center_login_vek?m_apple=" + UrlEncode(gameCenterId) +
                   "&m_guest=" + device + signedWith(gameCenterId + deviceId + key + now + game);
        case GoogleSwitch:
            return serviceAddress() +
                   "/public/google_plus_login_vek?m_google_plus_token=" + UrlEncode(m_googleToken) +
                   "&m_guest=" + device + signedWith(deviceId + key + now + game);
        case BindCheck:
            return serviceAddress() +
                   formatText("/public/CheckHasBind?m_id=%lld&m_game_id=%s", m_userId, game);
        case ThirdPartyLogin: return m_loginUrl;
        case Bind:
        case UrlSwitch:
        case VKSwitch: break;
    }
    return m_url;
}

void AuthManager::request(Operation operation, int tries) {
    if (operation == GuestLogin || operation == GameCenterLogin) m_host->status(AskingService);
    engine::fetch({address(operation), TimeOut, TimeOut}, [=, this](const engine::HttpResponse& response) {
        if (response.ok()) return answered(operation, response.body);
        if (tries <= 1) return failed(operation);
        if (operation != ThirdPartyLogin) VekUms::Instance().NextUrl();
        request(operation, tries - 1);
    });
}

void AuthManager::failed(Operation operation) {
    switch (operation) {
        case BindCheck: return;
        case Bind: return bindAnswered({});  // an empty reply counts as `NoReply`
        case UrlSwitch:
        case GoogleSwitch:
        case VKSwitch: m_progress = Idle; return m_host->alert(AlertAccountNotChanged);
        case GuestLogin:
        case GameCenterLogin:
        case ThirdPartyLogin:
        case GuestSwitch:
        case GameCenterSwitch:
            engine::note("login: the account service doesn't answer");
            m_host->status(ServiceFailed, operation == ThirdPartyLogin ? TriesOfOneAddress : addressCount());
            return m_host->alert(AlertNoConnection);
    }
}

void AuthManager::answered(Operation operation, const std::string& body) {
    Json::Value reply;
    CreateJsonValue(body, reply);  // an invalid document counts as an error
    switch (operation) {
        case GuestLogin:
        case GameCenterLogin:
        case ThirdPartyLogin: return loginAnswered(reply);
        case Bind: return bindAnswered(reply);
        case BindCheck:
            if (errorOf(reply) != 0 || jsonAnyText(account(reply), "return").empty()) return;
            isBound = saysBound(reply);
            return m_host->save();
        case GuestSwitch:
        case GameCenterSwitch:
        case UrlSwitch:
        case GoogleSwitch:
        case VKSwitch: return switchAnswered(operation, reply);
    }
}

bool AuthManager::takeAccount(const Json::Value& reply) {
    const int64_t user = jsonAnyInt(account(reply), "vekid");
    if (user <= 0) return false;
    m_userId = user;
    SetAccessKey(jsonAnyText(account(reply), "access_key"));
    isBound = jsonAnyInt(account(reply), "hasbind") > 0;
    return true;
}

void AuthManager::loginAnswered(const Json::Value& reply) {
    constexpr int noTownLeft = 10030;
    if (errorOf(reply) != 0) engine::note("login: the account service refuses, error %d", errorOf(reply));
    if (errorOf(reply) == noTownLeft) return m_host->status(ValleyFull);
    if (errorOf(reply) != 0 || !takeAccount(reply)) return m_host->status(ServiceFailed);
    m_host->status(AccountKnown);
    if (m_done) m_done();
    m_host->registerUser(m_userId);
    NC::Notify(NC::AccountMade, std::string("fb_registration_method:VEK"));
}

void AuthManager::bindAnswered(const Json::Value& reply) {
    m_host->closeAlert();
    m_progress = Idle;
    const int error = errorOf(reply);
    isBound = error == 0 && saysBound(reply);
    if (isBound) {
        m_host->save();
        m_host->bound();
        return m_host->alert(AlertLinked);
    }
    switch (error) {  // the service's numbers; several mean the same to the player
        case 10015: return m_host->toast(MailTaken);
        case 10017:
        case 10019:
        case 10021:
        case 10024: return m_host->toast(AccountTaken);
        case 10023: return m_host->toast(BoundAlready);
        default:
            m_host->alert(AlertLinkingFailed);
            m_host->setAlertText(BindFailed, formatText("(%d)", error));
    }
}

void AuthManager::switchAnswered(Operation operation, const Json::Value& reply) {
    m_progress = Idle;
    // For other switches the error code is ignored: a reply that contains an account is accepted.
    const bool hasErrorCode = operation == VKSwitch || operation == GoogleSwitch;
    const bool isRefused = hasErrorCode && errorOf(reply) != 0;
    if (!isRefused && takeAccount(reply)) {
        m_host->registerUser(m_userId);
        return m_host->switched(m_userId);
    }
    if (hasErrorCode) return m_host->alert(AlertAccountNotChanged);
    m_host->closeAlert();  // the player can't close the alert "changing account"
    gameCenterId.clear();
    m_host->save();
    m_host->toast(SwitchRefused);
}

// --- Progress

void AuthManager::HearbeatBindAccount(float dt) {
    if (m_progress == Idle) return;
    if (m_progress == PermissionDue) {
        m_progress = Idle;
        return m_host->alert(AlertGooglePermission);
    }
    if (m_progress == ErrorDue) {
        m_progress = Idle;
        m_host->alert(AlertLinkingFailed);
        constexpr uint32_t noText = 0;
        return m_host->setAlertText(noText, m_errorTip);
    }
    const bool binding = m_progress == Binding;
    if ((m_dotTime -= dt) <= 0) {
        m_dotTime = DotTime;
        m_dots = m_dots.size() >= 3 ? "." : m_dots + ".";
    }
    if (engine::Time::now() - m_begun > Patience) {
        m_progress = Idle;
        return m_host->alert(binding ? AlertLinkingFailed : AlertAccountNotChanged);
    }
    // Another alert may be open, whose text must stay.
    const int own = binding ? AlertLinking : AlertChangingAccount;
    if (!m_host->shownAlert()) m_host->alert(own);
    if (m_host->shownAlert() == own) m_host->setAlertText(binding ? BindingNow : SwitchingNow, m_dots);
}
