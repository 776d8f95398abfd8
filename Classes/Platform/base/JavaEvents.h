// Events that the Java side reports. Features set their listeners in their install functions. All of them are
// called on the main thread, whatever thread Java used.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

struct JavaEvents {
    using Text = std::function<void(const std::string&)>;

    // Account service. `thirdLogin`, `accountBound` and `accountSwitched` pass an address of this service,
    // which finishes the login, bind or switch.
    Text googleToken;
    std::function<void()> googlePermissionNeeded;
    Text thirdLogin;
    Text accountBound;
    Text accountSwitched;
    Text accountError;
    std::function<void(const std::string& gameId, const std::string& key, const std::string& id)> vkLogin;
    // The player has chosen a Google account in the settings.
    std::function<void(const std::string& account, const std::string& token)> googleAccount;

    // Shop and rewards
    std::function<void(int product)> purchaseVerified;
    std::function<void()> friendsInvited;
    std::function<void(int status)> offerStatus;   // of a video offer: OfferStatus in Offers.cpp
    std::function<void()> corvastTaskDone;         // a task was done that the device partner rewards
    std::function<void(int64_t userId)> pushUser;  // from the notification that has opened the game

    // Friends and chat
    Text vkFriends;  // path of a file with the list of friends
    std::function<void(const std::vector<uint8_t>& clip, int seconds)> voiceRecorded;
    std::function<void(int volume)> recordingVolume;  // 0 to 100
    std::function<void()> voicePlayed;

    // The partner's edition. `flag`: the kind of account. `values`: openId, accessToken, pf, pfKey, payToken
    std::function<void(const std::vector<std::string>& values, int flag)> partnerLogin;
    std::function<void()> partnerCash;  // the player's amount of the partner's own currency may have changed
    std::function<void(bool shown)> partnerLoginButton;
    std::function<void(int result)> partnerShared;
    std::function<void(bool shown)> partnerRedDot;  // whether its social network has news
};

JavaEvents& javaEvents();

// Answers that Java may request from any thread. The stage updates them in every frame, in place, so that the
// memory of their texts is used again.
struct JavaAnswers {
    int gameState = 0;
    std::string playerName;
    int64_t userId = 0;
    std::string accessKey;
    std::string gameServer;
    uint16_t gameServerPort = 0;
    std::string writablePath;
    std::string partnerZone = "0";  // none
};

void updateJavaAnswers(const std::function<void(JavaAnswers&)>& update);
JavaAnswers javaAnswers();
