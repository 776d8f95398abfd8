// The four games that annoy the world boss. The server decides how each of them ends; they deal, let the
// player choose once, and show it.
#pragma once

#include <array>
#include <functional>
#include <memory>
#include <vector>

#include "Classes/Net/NetCenter/WorldBossMessages.h"
#include "engine/base/Ref.h"

class D_Canvas;

class TrickGame : public engine::Ref {
public:
    using Values = std::array<uint32_t, 6>;
    // What the server gets to know of the choice. False: it isn't the time for it.
    using Choose = std::function<bool(uint32_t first, uint32_t second)>;

    static engine::Ptr<TrickGame> create(WB_TrickKind kind, D_Canvas* canvas, Choose choose);

    virtual void deal(const Values& values) = 0;
    // Everything lies where it belongs: the player may choose.
    virtual void startChoice() {}
    virtual float dealSeconds() const { return 0.35f; }
    virtual void end(const MSG_RESP_WORLDBOSS_DEALTRICKEVENT& result) = 0;
    // True when it was still busy with its end, which is cut short.
    virtual bool skipEnd() { return false; }

protected:
    TrickGame(D_Canvas* canvas, Choose choose) : m_canvas(canvas), m_choose(std::move(choose)) {}
    void onTap(const std::string& path, std::function<void()> tapped);

    D_Canvas* m_canvas;
    Choose m_choose;
};

// What lies under the cards once one has been chosen: there the points that it has won, and the others'
// values under the rest.
TrickGame::Values revealedCards(const TrickGame::Values& values, uint32_t won, size_t chosen);
