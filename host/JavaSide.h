// Plays the Java half of the Android application: answers what the game asks the device, keeps a record of
// every call, and reports what Java reports at the start.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/java/Java.h"

class JavaSide : public engine::JavaHost {
public:
    // The folder stands for the device: its identity and its keys lie there.
    explicit JavaSide(std::string folder);

    // Asks the person at this computer by a text of the game, and goes on when he agrees. Without a window nobody
    // is asked, and all is agreed to.
    std::function<void(uint32_t question, std::function<void()> then)> ask = [](uint32_t, auto then) {
        then();
    };
    // Shows a web page. Without a window nobody reads it.
    std::function<void(const std::string& address)> browse = [](const std::string&) {};
    // Where purchases are paid; "" sells nothing.
    std::string store;
    // The person at this game, whose account with another service a town can be linked to.
    std::string mail = "you@this.computer", mailToken = "ThisComputer";

    // The files can be read, and the outside services are ready: the game waits for both.
    void reportStart();
    // What the game answers when Java asks for its state; 0 while it can't be asked.
    static int gameState();
    bool exited() const { return m_exited; }

    // --- For tests and trials: another answer to a method, and what was called.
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
    std::string m_text, m_protected;  // the last ones: the game saves more often than the text changes
};
