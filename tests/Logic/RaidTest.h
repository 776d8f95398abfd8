// A raid on a simulated player's town, from the menu in the player's own town on. The units that he can send
// are his five heroes, and then three kinds of soldiers.
#pragma once

#include "Classes/Battle/kernel/SceneBattleProcessor.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "Classes/UI/Battle/BattleReportFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "server/Purse.h"
#include "server/Raid.h"
#include "tests/support/GameTest.h"

struct RaidTest : GameTest {
    static constexpr engine::Point Meadow{1400, 2560};  // at the map's edge, where units can land
    static constexpr engine::Point MeadowInWindow{232, 625};
    static constexpr engine::Point Yard{4608, 2560};  // before the Great Lamp
    static constexpr int HeroesOffered = 5;
    // Soldiers of three kinds in each of three drill yards.
    static constexpr int SoldiersOffered = 3 * (12 + 12 + 2);

    RaidTest() { enterMainCity(); }
    ~RaidTest() override {
        g_bLowConfig = false;  // some tests change it
        battle->Close();
        game->SetGameState(StateMainCity);
    }

    void raid() {
        GameFrame* city = GameFrame::Instance();
        tap(city, "AttackCanvas.AttackImg");
        tap(city, "ShowAttackMoreBtnCanvas.AttackCanvas");
        ASSERT_TRUE(until([this] { return game->GetState() == StateRaid; }));
        frame(10);
    }

    // --- Sending units
    D_ListBox* strip(const char* list) { return control<D_ListBox>(battle, list); }
    // A hero or a kind of soldiers in the strip, and how many are left there, such as "x36".
    D_Canvas* unit(int place) {
        return strip("CanvasSoldier.ListBoxSoldier")->Data(place)->Find<D_Canvas>("ItemCanvas");
    }
    std::string left(int place) { return unit(place)->Find<D_Label>("LabelNum")->GetText(); }
    D_Control* firstSpell() { return strip("CanvasMagic.ListBoxMagic")->Data(0)->Find("ItemCanvas"); }
    // Sends the chosen unit or spell, as a tap on the map does. Returns an `E_BattleFrame_SelecteType`; -1:
    // nothing was sent.
    int send(engine::Point at) { return battle->SendSoldier(at.x, at.y); }
    void sendAll() {
        while (send(Meadow) >= 0) {
        }
    }
    // Taps on the map, and then runs `between` frames.
    void touch(int between) {
        down(MeadowInWindow);
        frame();
        up(MeadowInWindow);
        frame(between);
    }
    int attackers() {  // how many units are on the map
        const auto& side = SceneBattleProcessor::Instance()->policy.sides[CampAttacker];
        return int(side.soldiers.size() + side.heroes.size());
    }
    int trained(uint16_t soldier) {  // how many soldiers of this kind the player has
        int count = 0;
        for (const auto& [barracks, kinds] : player->GetTrainedSoldiers())
            if (auto kind = kinds.find(soldier); kind != kinds.end()) count += kind->second;
        return count;
    }

    // --- The end
    static constexpr const char* EndButton = "CanvasCenter.BtnEndBattle";
    // Ends the battle, and waits for its report: ASSERT_TRUE(endBattle()).
    testing::AssertionResult endBattle() {
        tap(battle, EndButton);
        return until([this] { return report->IsShow(); });
    }
    // The button that leaves the report. If the report shows advice on how to get better, it has another
    // button for that.
    const char* leaveButton() { return isShown(report, "ExitBtn") ? "ExitBtn" : "StrongCanvs.ExitBtn"; }

    BattleFrame* battle = BattleFrame::Instance();
    BattleReportFrame* report = BattleReportFrame::Instance();
    sample::Account& me = server.account();  // the player on the server
    // What the server knows about the player's battle.
    sample::Raid& raidOnServer() { return me.get<sample::Raid>(); }
};
