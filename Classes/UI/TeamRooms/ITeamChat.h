// The base of the screens of team dungeons and team defence, which have a lobby and a room where the team
// gathers. Chat and invitations use the one that is shown.
#pragma once

#include "Classes/Logic/TeamRooms/RoomOfFour.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/WaitingRoom.h"
#include "Classes/UI/TeamRooms/StageLobby.h"

class ITeamChat : public FormBase, public WaitingRoom {
public:
    // --- For chat and invitations
    bool IsJion(int64_t userId) const { return rooms().seats().contains(userId); }  // whether in the room
    bool IsRoomMaster() const { return rooms().isLeader(); }  // whether the player leads the room
    bool InviteEnable() const;                                // whether friends can be invited now
    virtual void Invite(int64_t userId) = 0;                  // invites a friend
    // Shows whether the battle may begin without asking the player, and that `persons` seats of the queue are
    // taken; -1: as many as before.
    void SetBattleAuto(bool on, int persons);

    // Returns the screen that is shown; null: none.
    static ITeamChat* shown();

    // Called by the install function of a mode. From then on `Screen` shows the news of `rooms`, and handles
    // the back key.
    template <class Screen, class Rooms>
    static void follow(PerAccount<Rooms>& rooms) {
        Rooms::news.listen([&](RoomNews news) {
            ITeamChat* screen = Screen::Instance();
            if (news == RoomNews::Entered)
                for (const auto& [id, member] : rooms->members()) markInvited(id, true);
            screen->handleNews(news);
        });
        Rooms::memberChanged.listen([&](int64_t userId) {
            markInvited(userId, rooms->member(userId));
            Screen::Instance()->DrawMember(userId);
            Screen::Instance()->RefreshRoom();
        });
        listenForBackKey([]() -> ITeamChat* { return Screen::Instance(); });
    }

    void Close(bool animated = false) override;
    virtual void DoCloseClick() = 0;  // called for the close button and the back key
    virtual void ShowLobby() = 0;
    void RefreshLobby();
    virtual void ShowRoom() = 0;
    virtual void RefreshRoom() = 0;
    virtual void DrawMember(int64_t /*userId*/) {}  // shows a member's plan, if the mode has a map for it
    // Moves the countdown to the battle on by `passed` seconds, and shows it.
    void RefreshCountdown(float passed);
    virtual void Update(float seconds) = 0;  // called once a second, and with 0 if only numbers have changed

protected:
    using FormBase::FormBase;
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _closeClickEvt(D_Control*) override { DoCloseClick(); }
    // `mode` needn't contain `create`, `join` and `leaveQueue`, which this function sets.
    void attachLobby(const std::string& canvas, StageLobby::Mode mode);

    virtual AnyRoom& rooms() const = 0;  // the mode's model
    virtual bool isInLobby() const = 0;
    // Shows the leader the buttons that invite and begin, and the others for whom they wait.
    void showButtons();
    // The chat is open while the player is in a room. Afterwards it is shown in the town again.
    static void openChat();
    static void closeChat();

    StageLobby m_lobby;

private:
    void handleNews(RoomNews news);
    void showSecondsLeft();
    static void markInvited(int64_t userId, bool invited);
    static void listenForBackKey(ITeamChat* (*screen)());
};
