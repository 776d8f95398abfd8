// The window of team dungeons: the lobby in which a stage is chosen, the room in which each member chooses
// the place from which he attacks, and the line-up of a member.
#pragma once

#include "Classes/Logic/TeamDungeon/TeamDungeon.h"
#include "Classes/UI/SandTable/LineupTabs.h"
#include "Classes/UI/TeamRooms/ITeamChat.h"

class TeamDungeonFrame : public ITeamChat {
public:
    TeamDungeonFrame() : ITeamChat("TeamDungeon.xml") {}
    static TeamDungeonFrame* Instance() { return single<TeamDungeonFrame>(); }

    void ShowFrame() override;
    void ShowFrameEx();  // called after a battle
    void DoCloseClick() override;
    void Update(float seconds) override;

    // --- The lobby
    void ShowLobby() override;
    void RefreshHeroTeamNum();

    // --- The room
    void ShowRoom() override;
    void RefreshRoom() override;
    void ShowMemberLineup();  // called when the line-up of a member has arrived
    void BackToRoom();        // closes that line-up

    void Invite(int64_t userId) override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    TeamDungeon& rooms() const override { return *playerTeamDungeon; }
    bool isInLobby() const override { return m_tab == LobbyTab; }

private:
    enum E_TeamDungeonFrameTab { LobbyTab = 0, RoomTab = 1, LookTab = 2 };
    void ChangeTab(E_TeamDungeonFrameTab tab);
    void moveBesideChat();
    void cellClick(int cell);
    void showCells();
    void showHeads();
    void floatMap();

    LineupTabs m_teams;
    E_TeamDungeonFrameTab m_tab = LobbyTab;
    bool m_showsPower = false;  // the heads in the room show the members' battle power
    float m_mapRests = 0;       // Y position of the floating map in the layout
};
