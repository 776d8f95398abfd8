// The room for two players: who is in it, the friends and guild members whom the player can invite, and the
// button to start.
#pragma once

#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/Pager.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/TeamRooms/InviteList.h"

struct MSG_RESP_CONSORTIAMEMBER;
struct MSG_RESP_MPVE_CHANGE_LINE;
struct MSG_RESP_MPVE_INVITE;
struct MSG_RESP_MPVE_READY;

class InviteMultiPveFrame : public FormBase {
public:
    InviteMultiPveFrame();
    static InviteMultiPveFrame* Instance() { return single<InviteMultiPveFrame>(); }

    // `back` closes now, and opens again when the player leaves the room.
    void Show(FormBase* back);
    void ShowFrame() override;  // called when the player returns to this screen
    // The player has accepted an invitation to this room: shows the sender as his teammate.
    void AccepteInvite(int32_t room);
    void ReinviteShow(FormBase* back);  // as `Show`, after a battle
    void refresh();                     // shows both players, and who can be invited

    // --- Answers of the server
    void RespExitInviteFriend();  // the player has left the room: closes this screen
    void RespFriendJoinRoom() { refresh(); }
    // The teammate or the player himself has left the room, or was removed from it. `forGood`: he won't come
    // back.
    void RespFriendExitRoom(int64_t user, bool forGood);
    void RespRoomBattleReady(const MSG_RESP_MPVE_READY& message);
    void RespPleaseReady();  // the teammate waits: the button to start shines
    // Shows that a player was invited, or why he wasn't.
    void ResInviteFriend(const MSG_RESP_MPVE_INVITE& message);
    // Called when the teammate has changed his line-up.
    void RespChangeLine(const MSG_RESP_MPVE_CHANGE_LINE& message);
    void RespAllyMembers(const MSG_RESP_CONSORTIAMEMBER& message);
    void ReflashAlly();  // requests the members of the player's guild

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control* control) override;
    void _doClose() override;

private:
    enum Tab { Friends, Ally };  // `Ally`: the members of the player's guild
    using FormBase::Show;
    void showList(int tab);  // shows the list of this `Tab`
    void pollAlly();
    uint32_t startText() const;  // text for the button that calls `start`
    void start();   // starts the battle if the player leads; otherwise changes whether he is ready
    void remind();  // asks the teammate to get ready
    void openMenu();
    void leave();

    TabStrip m_tabs;
    InviteList m_friends, m_ally;
    Pager m_pager;
    InnerPop m_menu;
    FormBase* m_back = nullptr;
    RequestLock m_asked, m_leaving;  // `m_asked`: taken while `start` waits for its answer
    double m_reminded = 0;           // the time of the last reminder, in seconds; 0: there was none
    Effects m_call;                  // shines on the button to start, after a reminder
};
