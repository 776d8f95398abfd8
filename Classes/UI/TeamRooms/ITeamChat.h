// The screen of a room where a team gathers, with the lobby before it. Chat and invitations ask whichever is
// shown.
#pragma once

#include "Classes/Logic/TeamRooms/RoomOfFour.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/WaitingRoom.h"
#include "Classes/UI/TeamRooms/StageLobby.h"

class ITeamChat : public FormBase, public WaitingRoom {
public:
    // --- For chat and invitations
    bool IsJion(int64_t userId) const { return rooms().seats().contains(userId); }  // he is in the room
    bool IsRoomMaster() const { return rooms().isMaster(); }                        // the player himself
    bool InviteEnable() const;  // friends can be called in now
    virtual void Invite(int64_t userId) = 0;
    // Whether the battle begins without asking him, and how many have agreed to that; -1: as before.
    void SetBattleAuto(bool on, int persons);

    // The one that is shown; null without one.
    static ITeamChat* shown();

    // From its front door: it shows what the rooms of its mode tell, and hears the back key.
    template <class Screen, class Rooms>
    static void follow(PerAccount<Rooms>& rooms) {
        Rooms::news.listen([&](RoomNews news) {
            ITeamChat* screen = Screen::Instance();
            if (news == RoomNews::IsOpen)
                for (const auto& [id, member] : rooms->members()) markInvited(id, true);
            screen->hear(news);
        });
        Rooms::memberChanged.listen([&](int64_t userId) {
            markInvited(userId, rooms->member(userId));
            Screen::Instance()->DrawMember(userId);
            Screen::Instance()->RefreshRoom();
        });
        listenForBackKey([]() -> ITeamChat* { return Screen::Instance(); });
    }

    void Close(bool animated = false) override;
    virtual void DoCloseClick() = 0;
    virtual void ShowLobby() = 0;
    void RefreshLobby();
    virtual void ShowRoom() = 0;
    virtual void RefreshRoom() = 0;
    virtual void DrawMember(int64_t /*userId*/) {}
    void RefreshCountdown(float passed);
    virtual void Update(float seconds) = 0;  // 0: only the numbers have changed

protected:
    using FormBase::FormBase;
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _closeClickEvt(D_Control*) override { DoCloseClick(); }
    // The mode says all but how one gets into a room.
    void attachLobby(const std::string& canvas, StageLobby::Mode mode);

    virtual AnyRoom& rooms() const = 0;
    virtual bool isInLobby() const = 0;
    // Who leads invites and begins, the others read for whose word they wait.
    void showButtons();
    // A room talks; whoever leaves it finds the chat where it was.
    static void openChat();
    static void closeChat();

    StageLobby m_lobby;

private:
    void hear(RoomNews news);
    static void markInvited(int64_t userId, bool invited);
    static void listenForBackKey(ITeamChat* (*screen)());
};
