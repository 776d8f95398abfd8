// The screen of team defence: the lobby in which a stage is chosen, the room, with the members' buildings on
// the map behind it, and the editor of the player's plans.
#pragma once

#include <map>
#include <vector>

#include "Classes/Logic/TeamDefend/TeamDefend.h"
#include "Classes/Logic/scene/SceneHub.h"
#include "Classes/UI/TeamDefend/GuardEditor.h"
#include "Classes/UI/TeamRooms/ITeamChat.h"

class GameObject;
class TeamScene;

enum E_TeamDefendFrameTab { DefendNowhere = 0, DefendLobby = 1, DefendRoom = 2, DefendEditor = 3 };

class TeamDefendFrame : public ITeamChat, public TeamDefendScreen {
public:
    TeamDefendFrame();
    static TeamDefendFrame* Instance() { return single<TeamDefendFrame>(); }

    using ITeamChat::Show;
    void Show(FormBase* returnTo);  // `returnTo` (may be null) is shown again when the player leaves
    void ShowFrame() override;
    void Close(bool animated = false) override;
    void ChangeTab(E_TeamDefendFrameTab tab);
    bool IsNoNeedToStore(int state) const override;
    void Update(float seconds) override;
    void leave();  // leaves the editor or the screen without a question
    void DoCloseClick() override;

    // --- The lobby
    void ShowLobby() override;

    // --- The room
    void ShowRoom() override;
    bool IsRoomShown() const { return IsShow() && m_tab == DefendRoom; }
    void DrawMember(int64_t userId) override;
    void RefreshRoom() override;

    // --- The editor
    void RefreshKinds(uint8_t kind);  // called when a kind of building has changed
    GuardEditor& editor() { return m_editor; }

    void Invite(int64_t userId) override;
    void onBackKey() override;

    // --- Called by the map of the room
    bool CheckSetPos(int area) override;  // whether the player may choose this area
    void SelectRoomPos(int area) override;

    // --- Called by the map of the editor
    void SetSelBuilding(Building* building) override;  // null: the player has deselected the building
    void NodeOnMoveEnd() override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    TeamDefend& rooms() const override { return *playerTeamDefend; }
    bool isInLobby() const override { return m_tab == DefendLobby; }

private:
    // --- The room, in TeamDefendRoom.cpp
    // What the map shows of a member's plan: buildings, heroes and pets in his area.
    struct Drawn {
        int area = 0;
        std::vector<GameObject*> objects;
    };
    void initRoom();
    void drawHero(Drawn& drawn, const Building& porch, const HeroSpec& spec);
    void removeDrawn(int64_t userId);
    void forgetDrawn();  // removes the plans of all members from the map
    void showHeads();
    void select(int64_t userId);  // highlights a member's head and area; 0: none
    void headTapped(int64_t userId);

    GuardEditor m_editor;
    E_TeamDefendFrameTab m_tab = DefendNowhere;
    engine::Weak<FormBase> m_returnTo;
    std::map<int64_t, Drawn> m_drawn;  // what is drawn of each member's plan, by user id
    int64_t m_selected = 0;            // see `select`
    bool m_showsPower = true;          // the heads in the room show the members' battle power
};
