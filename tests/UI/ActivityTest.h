// The fair: its page of notices and games, from which the games open.
#pragma once

#include <algorithm>
#include <string>

#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Activity/ActivityExFrame.h"
#include "Classes/UI/Activity/ActivityPanels.h"
#include "Classes/Widgets/D_ListBox.h"
#include "server/Fair.h"
#include "server/Mail.h"
#include "tests/support/GameTest.h"

struct ActivityTest : GameTest {
    using enum sample::Mark;                    // the numbers of the fair's entries
    static constexpr uint8_t OtherRefusal = 9;  // a result for which the games have no text

    ActivityTest() { enterMainCity(); }
    ~ActivityTest() override { Screens::closeAll(); }

    D_ListBox* entries() { return control<D_ListBox>(page, "LeftCanvas.AcListBox"); }
    // Whether the chosen entry is shown, and not the message that it is loading.
    bool isReady() { return isShown(page, "RightCanvas.ContentCanvas"); }

    void open() {
        Screens::show("ActivityExFrame");
        ASSERT_TRUE(until([&] { return entries()->Count() > 0; }));
    }
    // Taps an entry of the open page.
    void choose(int mark) {
        for (int i = 0; i < entries()->Count(); ++i) {
            D_Control* row = entries()->Data(i)->Find("ItemCanvs");
            if (row->getTag() != mark) continue;
            entries()->AdjustViewAtIndex(i);
            return tap(row);
        }
        FAIL() << "no entry " << mark;
    }
    // Opens the fair's page, and chooses a game. Some games are played on this page.
    void chooseGame(int mark) {
        open();
        tap(page, "TopCanvs.Btn_2");  // the tab with the games
        choose(mark);
        ASSERT_TRUE(until([&] { return isReady(); }));
    }
    // Opens a game that has a screen of its own.
    void openGame(int mark) {
        chooseGame(mark);
        tap(page, Content + ActivityPanel::canvasName(kindOfActivity(mark)) + ".Btn");
    }

    // The number of the player's newest parcel. It grows with each parcel, even if its contents are added to
    // an equal one.
    int32_t newestParcel() {
        int32_t newest = 0;
        for (const auto& parcel : server.account().get<sample::Mail>().parcels)
            newest = std::max(newest, INT32_MAX - parcel.id);  // ids count down
        return newest;
    }

    const std::string Content = "RightCanvas.ContentCanvas.";  // the part of the page with the chosen entry
    ActivityExFrame* page = ActivityExFrame::Instance();
};
