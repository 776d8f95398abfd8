// Replaces the Java half of the Android application: answers the game's calls, records them, and reports what
// Java reports at the start.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/java/Java.h"

class JavaSide : public engine::JavaHost {
public:
    // The folder contains what a device would store: its id and its keys.
    explicit JavaSide(std::string folder);

    // Shows the player a question, given by the number of its text, and calls `then` if he agrees. Without a
    // window `then` is called at once.
    std::function<void(uint32_t question, std::function<void()> then)> ask = [](uint32_t, auto then) {
        then();
    };
    // Opens a web page. Without a window it does nothing.
    std::function<void(const std::string& address)> browse = [](const std::string&) {};
    // The server that confirms purchases in the device's store; if it is empty, none succeeds.
    std::string store;
    // The player's account with another service, to which a town can be linked.
    std::string mail = "you@this.computer", mailToken = "ThisComputer";

    // Reports that the files can be read, and that the outside services are ready: the game waits for both.
    void reportStart();
    // The game state that the game reports to Java; 0 if it can't be asked.
    static int gameState();
    bool exited() const { return m_exited; }

    // --- The answers to methods, which tests can replace, and a record of all calls
    struct Call {
        std::string method;
        std::vector<engine::JavaValue> arguments;
    };
    std::map<std::string, std::function<engine::JavaValue(const Call&)>> answers;
    std::vector<Call> calls;

    std::optional<engine::JavaValue> call(const char* cls, const char* method, const char* signature,
                                          const std::vector<engine::JavaValue>& arguments) override;
    std::string protect(const std::string& text) override;
    std::string unprotect(const std::string& text) override;

private:
    std::string deviceId();
    void sell(const std::string& product, const std::string& user);
    void record(bool cancelled);

    std::string m_folder;
    bool m_exited = false;
    double m_recordsSince = 0;
    std::string m_text, m_protected;  // the last text, plain and protected, in case it is saved again
};
