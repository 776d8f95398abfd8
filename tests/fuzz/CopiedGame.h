// A game in its town whose process can be copied. Each copy has its own servers, its own connections to them,
// and a folder to write in.
#pragma once

#include <deque>
#include <functional>
#include <map>
#include <string>

#include "tests/support/GameTest.h"

struct CopiedGame : GameTest {
    CopiedGame();
    ~CopiedGame() override;

    // Runs `act` in a copy of the game, for at most `seconds`. Returns how the copy has ended, as `wait`
    // reports it: 0 if all went well.
    int playInCopy(unsigned seconds, const std::function<void()>& act);

    // --- Several copies at once
    struct Copy {
        std::function<void()> act;
        // Called in the parent process; `status` is as in `playInCopy`.
        std::function<void(int status)> ended;
    };
    std::deque<Copy> waiting;
    // Runs all copies in `waiting`, up to `atOnce` at the same time. Copies that an `ended` adds are run,
    // too.
    void playWaiting(size_t atOnce);

    // Lets hours pass, and enters the town again. False if other windows or modes stay in front of it.
    bool skipHours(double hours);
    static constexpr double NoonTillEvening = 7;  // hours, until the modes of the evening are open

private:
    void leaveParent(const std::string& writes);
    void setStorageAddresses();
    // Starts a copy. It writes its files in the new folder `writes`.
    pid_t start(unsigned seconds, const std::string& writes, const std::function<void()>& act);
    void startNext();
    void awaitOne();

    struct Running {
        std::function<void(int status)> ended;
        std::string writes;  // path of the folder in which the copy writes
    };
    std::map<pid_t, Running> m_running;
    int m_started = 0;  // how many copies were started, for the names of their folders
};
