// Spoils what the servers send to a copy of the game, and does other things that the game has to bear.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "Classes/Data/GameStates.h"
#include "server/SampleServer.h"
#include "tests/fuzz/Copy.h"
#include "tests/fuzz/Dice.h"

class Mischief {
public:
    // Collects the real messages that the servers send.
    explicit Mischief(SampleServer& server);
    ~Mischief();
    Mischief(const Mischief&) = delete;

    // --- In a copy
    // From now on, spoils messages of the servers. The seed also decides how many it spoils.
    void begin(uint32_t seed);
    // Sends changed and random messages. Now and then cuts the connection, changes the account or taps.
    void act();
    Dice dice;

    // --- For reports of all copies
    struct Diary {
        uint64_t spoilt = 0;             // number of changed and random messages
        uint32_t sent[StateCount] = {};  // how many messages `nextOfAll` has returned, by game state

        // The latest changes in the last copy.
        uint32_t count = 0;
        char changes[6][80] = {};
        void note(const std::string& change);
        std::string latestChanges() const;  // each change in its own line, the latest first
    };
    const Shared<Diary> diary;

private:
    std::vector<std::string> spoil(const std::string& message);
    std::string change(std::string message);
    uint64_t changeValue(uint64_t value, size_t width);
    const std::string& anyReal();
    std::string nextOfAll();

    SampleServer& m_server;
    size_t m_rage = 0;                                    // 0 to 3: a higher value spoils more messages
    std::map<uint16_t, std::vector<std::string>> m_real;  // messages of the servers, by their number
    std::vector<std::string> m_late;                      // messages that are sent later
};
