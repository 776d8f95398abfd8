// The player's account at the account service. A guest account of the device can be bound to an outside
// account later, or replaced by another one.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Classes/Auth/AuthHost.h"

namespace Json {
class Value;
}

class AuthManager {
public:
    static AuthManager* Instance();

    void setHost(AuthHost* host) { m_host = host; }

    // Request the player's id at the account service (his "VEK id"): of a guest, whose account belongs to the
    // device; of a Game Center account; or of an account with an outside provider ("Third") or VK. All but
    // `RequestVEKIDByVK` first try the account that this device used last. `done` is called when the id is
    // known: at once, or when the service has answered. After a login with VK, `AuthHost::switched` is called
    // instead. The first two do nothing if the id is already known.
    using Done = std::function<void()>;
    void RequestVEKIDByGuest(Done done);
    void RequestVEKIDByIOS(Done done);
    void RequestVEKIDByThird(Done done);
    void RequestVEKIDByVK(Done done);

    void CheckBind();  // asks the service whether the account is bound, for `isBound`
    // The `Change` functions switch to the account that the service has for this device, for its Game Center
    // account or for a Google account. `BindGMailAccount` binds the present account to a Google account.
    void ChangeAccountByGuest();
    void ChangeGameCenterAccount();
    void BindGMailAccount(const std::string& mail, const std::string& token);
    void ChangeAccountByGMail(const std::string& mail, const std::string& token);

    // Pass on the Java side's answers to requests for a login, a bind or a switch. `url` is the address at
    // which the account service then finishes it.
    void ThirdLogin(const std::string& url);
    void LoginVK(const std::string& gameId, const std::string& key, const std::string& id);
    void BindAccount(const std::string& url);
    void SwitchAccount(const std::string& url);
    void GMailToken_CallBack(const std::string& token);
    // Google needs the player's permission, or reports an error. The next tick shows an alert about it.
    void GMailImpowerTip() { m_progress = PermissionDue; }
    void GMailErrorTip(const std::string& text);

    // Called in the stage's ticks. Moves the dots after the text of a running bind or switch, and ends it
    // after 30 seconds without an answer. Also shows errors that the Java side has reported.
    void HearbeatBindAccount(float dt);
    // Called when the game reloads, since the player doesn't wait for a bind or switch any more.
    void StopProgress() { m_progress = Idle; }
    // Finds earlier ids of this device that aren't bound to the account yet: `devicesToBind`.
    void CheckBindToVekByKey();

    // --- Values that are saved in the settings file
    int64_t GetUserId() const { return m_userId; }
    void SetUserId(int64_t id) { m_userId = id; }
    const std::string& GetAccessKey() const { return m_accessKey; }
    // Sets `keyTime` if the key has changed. For a key from the file it stays, since the file also has that
    // time.
    void SetAccessKey(const std::string& key, bool fromFile = false);
    void Forget();  // forgets the id and key, since the login server doesn't know the account

    int64_t keyTime = 0;   // when the account service last sent a new key, in seconds since 1970
    bool isBound = false;  // whether an outside account is bound to this one
    std::string googleMail, gameCenterId, deviceId;
    std::string boundDevices;  // ids, separated by commas

    const std::vector<std::string>& devicesToBind() const { return m_devicesToBind; }

    static std::string UrlEncode(const std::string& text);

private:
    enum Operation {
        GuestLogin,
        GameCenterLogin,
        ThirdPartyLogin,
        BindCheck,
        GuestSwitch,
        GameCenterSwitch,
        UrlSwitch,
        GoogleSwitch,
        VKSwitch,
        Bind,
    };
    // During `PermissionDue` and `ErrorDue`, an alert is due, which the next tick shows.
    enum Progress { Idle, Binding, Switching, PermissionDue, ErrorDue };

    // Sends a request, up to `tries` times. Each try makes the address anew, since signatures contain the
    // time.
    void request(Operation operation, int tries);
    std::string address(Operation operation) const;
    void failed(Operation operation);
    void answered(Operation operation, const std::string& body);
    void loginAnswered(const Json::Value& reply);
    void switchAnswered(Operation operation, const Json::Value& reply);
    void bindAnswered(const Json::Value& reply);
    bool takeAccount(const Json::Value& reply);  // false: the reply contains no account

    // Stores `done`, and finds the device's id. Returns false if no login is needed or possible.
    bool prepare(Done& done);
    // Uses the account that this device used last, if its key is known.
    bool useRemembered();
    // Starts a bind or switch. Returns false if another one is running, or if its error hasn't been shown
    // yet.
    bool begin(Progress progress);

    AuthHost* m_host = nullptr;
    Done m_done;
    int64_t m_userId = 0;
    std::string m_accessKey;
    std::string m_loginUrl;     // the outside provider's login; used again at the next login
    std::string m_url;          // the address for `Bind`, `UrlSwitch` and `VKSwitch`
    std::string m_googleToken;  // for `GoogleSwitch`
    std::vector<std::string> m_devicesToBind;

    Progress m_progress = Idle;
    float m_dotTime = 0;  // seconds until `m_dots` gets another dot
    std::string m_dots;   // dots behind the alert's text, while a bind or switch runs
    std::string m_errorTip;
    double m_begun = 0;  // when the bind or switch began, by Time::now
};
