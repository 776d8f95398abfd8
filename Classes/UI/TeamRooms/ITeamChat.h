// The screen of a room where a team gathers, with the lobby before it. Chat and invitations ask whichever is
// shown.
#pragma once

#include "Classes/Logic/TeamRooms/RoomOfFour.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/HasCompany.h"
#include "Classes/UI/TeamRooms/StageLobby.h"

class ITeamChat : public FormBase, public HasCompany {
public:
    virtual bool IsJion(int64_t userId) const = 0;  // he is in the room
    virtual bool IsRoomMaster() const = 0;          // the player himself
    virtual bool InviteEnable() const = 0;          // friends can be called in now
    virtual void Invite(int64_t userId) = 0;
    // Whether the battle begins without asking him, and how many have agreed to that; -1: as before.
    void SetBattleAuto(bool on, int persons);

    // The one that is shown; null without one.
    static ITeamChat* shown();

    // From its front door: it shows what the rooms of its mode tell.
    template <class Screen, class Rooms>
    static void follow(PerAccount<Rooms>& rooms) {
        Rooms::news.listen([&](RoomNews news) {
            ITeamChat* screen = Screen::Instance();
            if (news == RoomNews::IsOpen)
                for (const auto& [id, member] : rooms->members()) markInvited(id, true);
            screen->hear(news);
            if (news == RoomNews::Queued && screen->IsShow())
                screen->m_lobby.showWaiting(rooms->queue().places, rooms->queue().persons);
        });
        Rooms::memberChanged.listen([&](int64_t userId) {
            markInvited(userId, rooms->member(userId));
            Screen::Instance()->DrawMember(userId);
            Screen::Instance()->RefreshRoom();
        });
    }

    virtual void ShowLobby() = 0;
    void RefreshLobby();
    virtual void ShowRoom() = 0;
    virtual void RefreshRoom() = 0;
    virtual void DrawMember(int64_t /*userId*/) {}
    virtual void RefreshCountdown(float passed) = 0;
    virtual void Update(float seconds) = 0;  // 0: only the numbers have changed

protected:
    using FormBase::FormBase;
    virtual bool isInLobby() const = 0;

    StageLobby m_lobby;

private:
    void hear(RoomNews news);
    static void markInvited(int64_t userId, bool invited);
};
