// A question opens in front of a screen, and the player answers no: the screen has to show the same tab, row
// and selection as before. This is tried with the buttons of each screen that is `Refreshable`.
//
// CHOSEN_ONLY limits the test to some screens, separated by commas.
#include "Classes/Net/Changes.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "tests/fuzz/CopiedGame.h"
#include "tests/fuzz/TapWalk.h"
#include "tools/sheet/Play.h"

namespace {

using Looks = std::map<std::string, std::string>;

// Numbers are left out, since clocks and counters change by themselves.
std::string withoutNumbers(std::string text) {
    std::erase_if(text, [](char letter) { return letter >= '0' && letter <= '9'; });
    return text;
}

// Collects the texts and pictures that a canvas shows, by the paths of their controls. Pop-ups are left out.
// Rows have equal names, so that later ones get an apostrophe.
void look(const D_Canvas* canvas, const std::string& path, Looks& seen) {
    for (engine::Node* child : canvas->children()) {
        const auto* control = dynamic_cast<D_Control*>(child);
        if (!control || !control->isVisible() || control->GetName() == "CanvasPop") continue;
        std::string name = path + control->GetName();
        while (seen.contains(name)) name += '\'';
        if (const auto* label = dynamic_cast<const D_Label*>(control))
            seen[name] = withoutNumbers(label->GetText());
        else if (const auto* image = dynamic_cast<const D_Image*>(control))
            seen[name] = image->GetImage().name;
        else
            seen[name] = "";  // for other controls it only counts whether they are shown
        if (const auto* inside = dynamic_cast<const D_Canvas*>(control)) look(inside, name + '.', seen);
    }
}
Looks looksOf(const BaseFrame& screen) {
    Looks seen;
    look(screen.layout()->GetRoot(), "", seen);
    return seen;
}

// Describes the first control that shows something else after a question; empty if all stay the same.
// Controls that change by themselves don't count: they differ between `chosen` and `later`, both from before
// the question.
std::string changeIn(const Looks& after, const Looks& chosen, const Looks& later) {
    for (const auto& [control, shown] : later) {
        const auto before = chosen.find(control), now = after.find(control);
        const bool changesByItself = before == chosen.end() || before->second != shown;
        const bool stays = now != after.end() && now->second == shown;
        if (changesByItself || stays) continue;
        return control + " says '" + (now == after.end() ? "nothing" : now->second) + "' and no longer '" +
               shown + "'";
    }
    return {};
}

struct ChosenStaysTest : CopiedGame {
    static bool isInFront(const BaseFrame* screen) {
        return GameLogic::Instance()->GetState() == StateMainCity && Screens::front() == screen;
    }
    static void askAndRefuse(FormBase* screen) {
        constexpr bool animated = false;
        AlertFrame::Instance()->Show(AlertOwnText, {}, screen);
        ::frames(5);
        AlertFrame::Instance()->Close(animated);
        screen->ShowFrame();
        ::frames(20);
    }

    // Taps a button of the screen, then refuses a question. Returns which selection was lost by that; empty
    // if none was lost, or if the button doesn't select anything.
    static std::string selectionLostAfter(const std::string& button, FormBase* screen) {
        const Looks before = looksOf(*screen);
        const int changes = g_changes;
        taps::tapIfPossible(screen->layout()->GetRoot(), button);
        ::frames(20);
        if (!isInFront(screen) || g_changes > changes) return {};  // it did more than select
        InnerPop::hideAll(screen->layout()->GetRoot());            // hints close at the next tap
        const Looks chosen = looksOf(*screen);
        if (chosen == before) return {};
        ::frames(20);
        const Looks later = looksOf(*screen);
        askAndRefuse(screen);
        if (!isInFront(screen)) return {};  // the screen closed on purpose
        return changeIn(looksOf(*screen), chosen, later);
    }

    // Runs in a copy of the game. Returns how many selections of the screen were lost.
    static int countLost(const std::string& name) {
        if (!taps::openScreen(name)) return 0;
        auto* screen = dynamic_cast<FormBase*>(Screens::get(name));
        int lost = 0;
        for (const std::string& button : taps::buttonsOf(name)) {
            if (!isInFront(screen) && !taps::openScreen(name)) break;
            const std::string change = selectionLostAfter(button, screen);
            if (change.empty()) continue;
            fprintf(stderr, "%s: after '%s', %s\n", name.c_str(), button.c_str(), change.c_str());
            ++lost;
        }
        return lost;
    }
};

TEST_F(ChosenStaysTest, a_screen_keeps_its_selection_after_a_question_is_answered_no) {
    const char* only = getenv("CHOSEN_ONLY");
    for (const std::string& name : Screens::names()) {
        BaseFrame* screen = Screens::get(name);
        const bool isRefreshed = dynamic_cast<Refreshable*>(screen) && dynamic_cast<FormBase*>(screen);
        if (!isRefreshed || !isMeant(name, only ? only : "")) continue;
        constexpr unsigned longest = 60;  // seconds
        constexpr int highestStatus = 100;
        const int status = playInCopy(longest, [&] { _exit(std::min(countLost(name), highestStatus)); });
        EXPECT_EQ(status, 0) << name;
    }
}

}  // namespace
