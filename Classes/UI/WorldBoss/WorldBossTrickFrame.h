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

    // Opens the screen for a series of games.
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
    // The steps of each game, in this order.
    enum State {
        Entrance,   // a tap on the entrance requests the game
        Announced,  // an effect shows which kind of game it is
        Dealt,      // the game appears
        Waits,      // the player may choose
        Chosen,     // the player's choice was sent
        Ended,      // the result is shown
    };
    void turnTo(State state);
    void enter();                     // begins the step `Entrance` of the next game
    void announce();                  // begins the step `Announced`
    void play();                      // begins the step `Dealt`
    void startChoice();               // begins the step `Waits`
    bool choose(TrickChoice choice);  // begins the step `Chosen`; false if the player can't choose now
    void next();                      // skips an animation, or goes on to the next game
    // Calls `step` after some seconds, unless something else happens before.
    void after(float seconds, void (WorldBossTrickFrame::*step)());
    void fadeIn(float seconds);
    void showScore();
    TrickGame* game() const;  // the current game

    State m_state = Entrance;
    int m_number = 0, m_count = 0;  // number of the current game, counted from 1, and how many there are
    WB_TrickKind m_kind = LuckCard;
    TrickGame::Values m_values{};
    std::map<WB_TrickKind, engine::Ptr<TrickGame>> m_games;
    Effects m_effect;  // effect of the entrance, or of the announcement
    // Locked while the next game is requested.
    RequestLock m_lock{[this] { get("EntranceCanvas.EnterCanvas")->SetTouchEnable(!m_lock.isTaken()); }};
};
