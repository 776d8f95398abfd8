// Copies of a game in which the answer to one request is lost, late or doubled. What is wrong then goes into
// a `Note`.
#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

#include "tests/fuzz/CopiedGame.h"
#include "tests/fuzz/Copy.h"
#include "tests/fuzz/LostLedger.h"
#include "tools/sheet/Modes.h"

namespace lost {

enum class Answer { Lost, Late, Twice };
const char* nameOf(Answer how);

constexpr int Anywhere = -1;

// How a player gets from the town to the place where requests are sent.
struct Way {
    std::string name;
    std::vector<Mode::Step> steps;
    int state = Anywhere;                // the game state at the end
    int seconds = 0;                     // how long to play there
    bool asksAgain = false;              // each visit sends the request again
    bool opensOnce = false;              // true: a second visit may fail, even if no answer was lost
    bool evening = false;                // open only in the evening
    bool logsIn = false;                 // contains a login, which would count as a fault otherwise
    std::function<void()> prepare = {};  // changes the account, once
};
std::vector<Way> waysToModes();
Way wayToMode(const std::string& name);

struct SpoiltGame : CopiedGame {
    // Taps through a way. Returns false if a step takes more than `patience` frames; then `stuck` describes
    // this step.
    bool go(const Way& way, int patience);
    static constexpr int Patience = 1'200;  // frames: longer than any loading screen or lock
    std::string stuck;

    // From now on, notes in `answered` and `ledger` which requests the servers answer. Answers that the
    // servers don't send can't be late or doubled.
    void noteAnswers();
    std::set<uint16_t> answered;  // requests that were answered in this copy
    const Shared<Ledger> ledger;  // requests of all copies

    // Taps through a way, while the first answer to the request is lost, late or doubled. Notes what a player
    // could complain about.
    void playSpoilt(const Way& way, uint16_t request, Answer how, Note& note);

    // Returns the open windows, without those that may open at any time. `listOf` writes them in one line.
    static std::set<std::string> windows();
    static std::string listOf(const std::set<std::string>& names);

private:
    static std::string whereabouts();
    void spoil(uint16_t request, Answer how);
    std::set<std::string> openedByLateAnswers();
    void sendAgain(const Way& way, uint16_t request, Note& note);
    std::string lastBeforeLogin() const;

    std::vector<std::string> m_late;  // the answers that `spoil` holds back
};

}  // namespace lost
