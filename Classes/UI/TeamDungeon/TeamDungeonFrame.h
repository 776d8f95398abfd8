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
    void ShowFrameEx();  // called when the player returns from a battle: clears the room, shows the lobby
    void DoCloseClick() override;
    void Update(float seconds) override;

    // --- The lobby
    void ShowLobby() override;
    void RefreshHeroTeamNum();  // called when another line-up is in use, to mark it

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
    // `LineupTab` shows a member's line-up.
    enum E_TeamDungeonFrameTab { LobbyTab = 0, RoomTab = 1, LineupTab = 2 };
    void ChangeTab(E_TeamDungeonFrameTab tab);
    void moveBesideChat();
    void cellClick(int cell);  // `cell`: one of `TeamDungeon::Cells`
    void showCells();
    void showHeads();
    void floatMap();  // moves the map gently up and down

    LineupTabs m_teams;  // in the lobby: the player's own line-ups
    E_TeamDungeonFrameTab m_tab = LobbyTab;
    bool m_showsPower = false;  // the heads in the room show the members' battle power
    float m_mapY = 0;           // where the layout places the map, which floats up from there
};
