// The four small games that are played against the world boss. The server decides how a game ends; these
// classes deal, let the player choose once, and show the result.
#pragma once

#include <array>
#include <functional>
#include <string>

#include "Classes/Net/NetCenter/WorldBossMessages.h"
#include "engine/base/Ref.h"

class D_Canvas;

class TrickGame : public engine::Ref {
public:
    // What the server has drawn: the points on the cards, or the lowest and the highest rate in percent. The
    // other games don't use them.
    using Values = std::array<uint32_t, 6>;
    // Called with the player's choice, which is sent to the server. Returns false if he can't choose now.
    using Choose = std::function<bool(TrickChoice choice)>;

    // `canvas`: the part of the screen that belongs to this kind of game.
    static engine::Ptr<TrickGame> create(WB_TrickKind kind, D_Canvas* canvas, Choose choose);

    // The steps of a game. After `deal`, the screen waits for `dealSeconds` before it calls `startChoice`.
    virtual void deal(const Values& values) = 0;
    virtual float dealSeconds() const { return 0.35f; }
    virtual void startChoice() {}
    virtual void end(const MSG_RESP_WORLDBOSS_DEALTRICKEVENT& result) = 0;  // shows the result
    // Cuts the animation of the result short. Returns false if none was playing that can be cut short.
    virtual bool skipEnd() { return false; }

protected:
    TrickGame(D_Canvas* canvas, Choose choose) : m_canvas(canvas), m_choose(std::move(choose)) {}
    void onTap(const std::string& path, std::function<void()> tapped);  // `path`: of a control in the canvas

    D_Canvas* m_canvas;
    Choose m_choose;
};

// Returns the values that the cards show at the end: the chosen one shows the points that it has won, the
// others show the remaining values.
TrickGame::Values revealedCards(const TrickGame::Values& values, uint32_t won, size_t chosen);
