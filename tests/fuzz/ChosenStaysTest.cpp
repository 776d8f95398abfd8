// A question opens in front of a screen, and the player answers no: the screen has to show the same tab, row
// and selection as before. This is tried with the buttons of each screen that is `Refreshable`.
//
// CHOSEN_ONLY limits the test to some screens, separated by commas.
#include "Classes/Net/Changes.h"
#include "Classes/Platform/RemoteControl.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"
#include "tests/fuzz/CopiedGame.h"
#include "tests/fuzz/TapWalk.h"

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
            seen[name];
        if (const auto* inside = dynamic_cast<const D_Canvas*>(control)) look(inside, name + '.', seen);
    }
}
Looks looksOf(const BaseFrame& screen) {
    Looks seen;
    look(screen.layout()->GetRoot(), "", seen);
    return seen;
}

struct ChosenStaysTest : CopiedGame {
    static bool isInFront(const BaseFrame* screen) {
        return GameLogic::Instance()->GetState() == StateMainCity && Screens::front() == screen;
    }

    // Runs in a copy of the game. Returns how many selections of the screen were lost.
    int tryAll(const std::string& name) {
        if (!taps::openScreen(name)) return 0;
        auto* screen = dynamic_cast<FormBase*>(Screens::get(name));
        int lost = 0;
        for (const std::string& button : taps::buttonsOf(name)) {
            if (!isInFront(screen) && !taps::openScreen(name)) break;
            const Looks before = looksOf(*screen);
            const int changed = g_changes;
            guide::press([&]() -> engine::Node* {
                D_Control* control = RemoteControl::find(screen->layout()->GetRoot(), button);
                return control && control->IsVisibleEx() && control->IsTouchEnable() ? control : nullptr;
            })();
            ::frames(20);
            if (!isInFront(screen) || g_changes > changed) continue;  // it did more than select
            InnerPop::hideAll(screen->layout()->GetRoot());           // hints close at the next tap
            const Looks chosen = looksOf(*screen);
            if (chosen == before) continue;
            ::frames(20);
            const Looks byItself = looksOf(*screen);
            AlertFrame::Instance()->Show(AlertOwnText, {}, screen);
            ::frames(5);
            AlertFrame::Instance()->Close(false);
            screen->ShowFrame();
            ::frames(20);
            if (!isInFront(screen)) continue;  // the screen closed on purpose
            const Looks after = looksOf(*screen);
            for (const auto& [control, shown] : byItself) {
                const auto first = chosen.find(control), last = after.find(control);
                if (first == chosen.end() || first->second != shown) continue;  // it changes by itself
                if (last != after.end() && last->second == shown) continue;
                fprintf(stderr, "%s: after '%s', %s says '%s' and no longer '%s'\n", name.c_str(),
                        button.c_str(), control.c_str(),
                        last == after.end() ? "nothing" : last->second.c_str(), shown.c_str());
                ++lost;
                break;
            }
        }
        return lost;
    }
};

TEST_F(ChosenStaysTest, a_screen_keeps_its_selection_after_a_question_is_answered_no) {
    const char* only = getenv("CHOSEN_ONLY");
    const std::string copy = folder.string() + "-copy";
    for (const std::string& name : Screens::names()) {
        BaseFrame* screen = Screens::get(name);
        if (!isMeant(name, only ? only : "") || !dynamic_cast<Refreshable*>(screen) ||
            !dynamic_cast<FormBase*>(screen))
            continue;
        prepareCopy();
        const int status = statusOfCopy(60, [&] {
            beginCopy(copy);
            _exit(std::min(tryAll(name), 100));
        });
        std::filesystem::remove_all(copy);
        EXPECT_EQ(status, 0) << name;
    }
}

}  // namespace
