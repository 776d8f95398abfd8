// What `AuthManager` needs from the game around it. A `text` is the id of a text in the tables.
#pragma once

#include <cstdint>
#include <string>

class AuthHost {
public:
    virtual ~AuthHost() = default;

    // Shows a text on the login screen, followed by `tries` in brackets unless it is 0.
    virtual void status(uint32_t text, int tries = 0) = 0;
    virtual void toast(uint32_t text) = 0;  // shows a short message
    virtual void alert(int kind) = 0;       // opens an alert: E_AlertType
    // Changes the text of the open alert to this text followed by `more`, or to `more` alone if `text` is 0.
    virtual void setAlertText(uint32_t text, const std::string& more) = 0;
    virtual int shownAlert() = 0;  // the kind of the open alert; 0: none
    // Closes the alert "linking" or "changing account"; any other stays open.
    virtual void closeAlert() = 0;

    // The account that this device used last; 0: none.
    virtual int64_t rememberedUser() = 0;
    virtual std::string deviceId() = 0;
    // Earlier ids of this device, separated by commas.
    virtual std::string otherDeviceIds() = 0;
    // Called before a guest logs in. Marks the player as a guest, whose account belongs to the device.
    virtual void loginByDevice(const std::string& deviceId) = 0;
    // Open the login of an outside provider or of VK. Its result arrives by AuthManager::ThirdLogin or
    // LoginVK.
    virtual void askThirdLogin() = 0;
    virtual void askVKLogin() = 0;

    virtual void registerUser(int64_t userId) = 0;  // for push messages
    virtual void save() = 0;                        // writes the settings file, which has the account, too
    // Called when the account is bound, so that the settings screen no longer offers it.
    virtual void bound() = 0;
    // Logs in again with another account.
    virtual void switched(int64_t userId) = 0;
};
