// The screen of team dungeons, for a player who has chosen three heroes for them.
#pragma once

#include <initializer_list>
#include <string>

#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/TeamDungeon/TeamDungeon.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/TeamDungeon/TeamDungeonFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "server/TeamRooms.h"
#include "tests/support/GameTest.h"

struct TeamDungeonTest : GameTest {
    static constexpr uint16_t FirstStage = 1001;
    static constexpr int64_t Neighbour = sample::FirstSimulated;  // the first of several

    TeamDungeonTest() {
        constexpr int firstTeam = 1, heroes = 3;
        enterMainCity();
        HeroLineups teams{};
        int cell = 0;
        for (auto [id, hero] : player->GetHeroList())
            if (hero->GetHeroInfo() && !hero->GetHeroInfo()->UnFight && cell < heroes)
                teams[0][size_t(cell++)] = int32_t(id);
        CHeroTeamMgr::Instance()->UpdateTeam(TeamInDungeon, teams, CHeroTeamMgr::DontSave);
        CHeroTeamMgr::Instance()->SetTeamDungeonTeam(firstTeam);
        Screens::show("TeamDungeonFrame");
    }
    ~TeamDungeonTest() override { screen->Close(); }

    D_Control* part(const std::string& path) const { return screen->layout()->GetControl(path); }
    std::string textOf(const std::string& path) const {
        return dynamic_cast<D_Label*>(part(path))->GetText();
    }

    // Opens a room, which the player leads.
    void openRoom() {
        tap(screen, createButton);
        ASSERT_TRUE(until([this] { return rooms->room() != 0; }));
    }
    testing::AssertionResult untilMembers(size_t count) {
        return until([=, this] { return rooms->members().size() == count; });
    }
    // A room as the servers send it. Its first member is the leader. If a member's hero has the kind 0, the
    // member only has a seat so far.
    struct Entry {
        int64_t userId;
        uint16_t hero;
    };
    static MSG_RESP_ROOM_ENTER_ROOM roomWith(std::initializer_list<Entry> members) {
        MSG_RESP_ROOM_ENTER_ROOM m{};
        m.room = 7;
        m.stage = FirstStage;
        m.leader = members.begin()->userId;
        for (const Entry& member : members) {
            m.members[m.count] = {.userId = member.userId,
                                  .team = 1,
                                  .cell = m.count,
                                  .hero = member.hero,
                                  .level = 5,
                                  .power = 100};
            ++m.count;
        }
        return m;
    }

    TeamDungeonFrame* screen = TeamDungeonFrame::Instance();
    TeamDungeon* rooms = &*playerTeamDungeon;
    // Paths of the lobby and its buttons, and of the buttons in a room.
    const std::string lobby = "DungeonSelectCanvas.", createButton = lobby + "BottomCanvs.CreateCanvs",
                      queueButton = lobby + "BottomCanvs.JionCanvs", bottom = "RoomCanvas.BottomCanvs.";
};
