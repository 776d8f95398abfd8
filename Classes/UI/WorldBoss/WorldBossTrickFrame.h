// The screen of a series of small games against the world boss. Each game is drawn, announced, played and
// counted. A tap skips animations.
#pragma once

#include <map>

#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/WorldBoss/TrickGames.h"

class WorldBossTrickFrame : public BaseFrame {
public:
    WorldBossTrickFrame() : BaseFrame("WorldBossTrick.xml") {}
    static WorldBossTrickFrame* Instance() { return single<WorldBossTrickFrame>(); }

    void RespMsgChallengeTrick(const MSG_RESP_WORLDBOSS_CHALLENGETRICK& run);
    void RespMsgGetTrickEvent(const MSG_RESP_WORLDBOSS_GETTRICKEVENT& event);
    void RespMsgDealTrickEvent(const MSG_RESP_WORLDBOSS_DEALTRICKEVENT& result);
    // Leaves the games, unless a game is just being announced or dealt. If not all games are over, the player
    // is asked first.
    void leave();
    // Returns to the window of the activity.
    void ExitTrick();
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    enum State { Entrance, Announced, Dealt, Waits, Chosen, Ended };
    void turnTo(State state);
    void enter();
    void announce();
    void play();
    void startChoice();
    bool choose(TrickChoice choice);
    void next();  // skips an animation, or goes on to the next game
    void after(float seconds, void (WorldBossTrickFrame::*step)());
    void showScore();
    TrickGame* game() const;

    State m_state = Entrance;
    int m_number = 0, m_games = 0;  // number of the current game, counted from 1, and how many there are
    WB_TrickKind m_kind = LuckCard;
    TrickGame::Values m_values{};
    std::map<WB_TrickKind, engine::Ptr<TrickGame>> m_gameOfKind;
    Effects m_entrance;
    RequestLock m_lock{[this] { get("EntranceCanvas.EnterCanvas")->SetTouchEnable(!m_lock.isTaken()); }};
};
