// The room for two: who is in it, whom of his friends and his guild the player could call, and the button that
// starts.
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
struct MSG_RESP_MPVE_MEMBER;

class InviteMultiPveFrame : public FormBase {
public:
    InviteMultiPveFrame();
    static InviteMultiPveFrame* Instance() { return single<InviteMultiPveFrame>(); }

    void Show(FormBase* back);
    void ShowFrame() override;  // he comes back from his line-up
    // He has accepted an invitation to this room: whoever has sent it is in.
    void AccepteInvite(int32_t room);
    // Again after a battle. The partner may still look at his cards.
    void ReinviteShow(FormBase* back, bool partnerGone);
    void RespExitInviteFriend();
    void RespFriendJoinRoom();
    void RespFriendExitRoom(int64_t user, bool forGood);
    void RespRoomBattleReady(const MSG_RESP_MPVE_MEMBER& message);
    void RespPleaseReady();
    void ResInviteFriend(int64_t user, int result);
    void RespChangeLine(const MSG_RESP_MPVE_CHANGE_LINE& message);
    void RespAllyMembers(const MSG_RESP_CONSORTIAMEMBER& message);
    void ReflashAlly();  // he has joined a guild, or left it
    void refresh();

    bool partnerHasGone() const { return m_goneForGood; }
    bool isReady() const { return m_ready; }
    bool mayStart() const { return m_partnerReady; }

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control* control) override;
    void _doClose() override;

private:
    enum Tab { Friends, Ally };
    using FormBase::Show;
    void showList(int tab);
    void pollAlly();
    void start();
    void remind();
    void openMenu();

    TabStrip m_tabs;
    InviteList m_friends, m_ally;
    Pager m_pager;
    InnerPop m_menu;
    FormBase* m_back = nullptr;
    bool m_ready = false, m_partnerReady = false, m_goneForGood = false;
    bool m_accepted = false;  // by invitation: he calls nobody
    bool m_awaited = false;   // the partner is still at his cards
    RequestLock m_lock, m_leaving;
    double m_reminded = 0;
    Effects m_call;
};
