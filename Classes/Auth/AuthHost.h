// What the account service client needs of the game around it.
#pragma once

#include <cstdint>
#include <string>

class AuthHost {
public:
    virtual ~AuthHost() = default;

    // The login screen's line: the text, and the number of tries in brackets when there is one.
    virtual void status(uint32_t text, int tries = 0) = 0;
    virtual void toast(uint32_t text) = 0;
    virtual void alert(int kind) = 0;
    // Of the alert that is shown: a text and what follows it.
    virtual void setAlertText(uint32_t text, const std::string& more) = 0;
    virtual int shownAlert() = 0;  // its kind; 0: none
    // The one that says that a bind or switch is running; any other stays.
    virtual void closeAlert() = 0;

    // The account that the device remembers, 0 without one.
    virtual int64_t rememberedUser() = 0;
    virtual std::string deviceId() = 0;
    // Device ids of earlier times, separated by commas.
    virtual std::string otherDeviceIds() = 0;
    virtual void loginByDevice(const std::string& deviceId) = 0;
    virtual void askThirdLogin() = 0;
    virtual void askVKLogin() = 0;

    virtual void registerUser(int64_t userId) = 0;  // for push messages
    virtual void save() = 0;
    // The settings screen no longer offers to bind the account.
    virtual void bound() = 0;
    // Begins anew with another account.
    virtual void switched(int64_t userId) = 0;
};
