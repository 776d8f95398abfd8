// The main screen for battles of two players against one dungeon: the buttons to play, and the player's
// line-up of ten heroes and a spell.
#pragma once

#include <optional>

#include "Classes/Logic/Coop/CoopRoom.h"
#include "Classes/Net/NetCenter/CoopMessages.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Coop/CoopLineupPages.h"

class MultiBattleFrame : public FormBase {
public:
    MultiBattleFrame() : FormBase("MultiBattle.xml") {}
    static MultiBattleFrame* Instance() { return single<MultiBattleFrame>(); }

    enum E_MultiBattleFrameTab { Main = 1, HeroPage = 2, MagicPage = 3 };
    void ShowFor(const ScreenTarget&) override;
    // `FromRoom`: the line-up is edited, and then the room opens again.
    enum OpenedFrom { FromElsewhere, FromRoom };
    void Show(OpenedFrom from);
    void showLineup(OpenedFrom from);  // opens the screen on the page with the heroes
    void ShowFrame() override;
    void SetFrameTab(E_MultiBattleFrameTab tab);
    void UpdateData() { m_lineup.save(); }
    void BackFrame();  // leaves the line-up: its changes are saved or dropped
    // Whether the line-up is open, and the room waits behind it.
    bool isOpenAboveRoom() const { return m_roomTeam && IsShow(); }

    // --- The room. The first two functions are about the teammate in `coopRoom`
    static const CoopRoom::Teammate& GetOtherPlayerInfo() { return coopRoom->teammate; }
    static void SetOtherPlayerInfo(CoopRoom::Teammate teammate) { coopRoom->teammate = std::move(teammate); }
    void join(int32_t room);  // joins a room after an invitation

    // --- Answers of the server
    void Server_RespJoinRoom(const MSG_RESP_MPVE_JOIN& message);
    void Server_RespCreateRoom(const MSG_RESP_MPVE_ROOM& message);
    void Server_RespOtherJoinRoom(const MSG_RESP_MPVE_OTHER_JOIN& message);
    // Called when the player has left the search for a teammate, the room, or the battle.
    void Server_RespTeamExitRoom();
    void Server_RespRoomBattleStart();
    void Server_RespRoomBattleStartFailed(const MSG_RESP_MPVE_BATTLE_START_FAILED& message);
    void Server_RespRewardTimes(int32_t chests);  // `chests`: as `chests()`
    void Server_RespRewardState(int32_t state);   // 0: the mode is closed

    // --- The mode
    bool isOpen() const { return m_isOpen; }
    // How many golden chests the player has won today, or one of these values.
    enum : int32_t { ChestsNotKnown = -2, CantPlayNow = -1 };
    int32_t chests() const { return m_chests; }
    void addChest();  // the player has won another chest
    void forget();    // called before another player logs in

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control* control) override;
    void _doClose() override;

private:
    using FormBase::Show;
    void initMainPage();
    int chestsLeft() const;  // golden chests that the player can still win today
    void glow();             // lets the two buttons to play glow
    void showChest();
    void showInvitations();
    enum Way { WithAnybody, InOwnRoom };  // searches for any teammate, or opens a room for a friend
    void start(Way way);                  // plays the button's effect, and then calls `requestBattle`
    void requestBattle(Way way);
    // Whether the player did something else before the answer arrived, so that nothing may open.
    bool hasPlayerLeft() const;
    enum Leaving { ToLastScreen, AndClose };
    void leaveLineup(Leaving leaving);

    TabStrip m_tabs;
    CoopLineupPages m_lineup;
    Effects m_press, m_glow;  // `m_press`: on the button to play that was tapped
    E_MultiBattleFrameTab m_tab = Main;
    RequestLock m_lock{nullptr, RequestLock::Seeks};  // taken while a room or a teammate is requested
    bool m_isOpen = false;
    int32_t m_chests = ChestsNotKnown;

    bool m_invited = false;            // the latest attempt to join began with an invitation
    Leaving m_leaving = ToLastScreen;  // where the player goes once the changes are saved or dropped
    // While the room waits behind the line-up: the team with which the player is in this room.
    std::optional<CoopTeam> m_roomTeam;
};
