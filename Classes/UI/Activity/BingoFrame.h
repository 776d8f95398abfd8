// Bingo: sixteen squares that the player signs for coins, and around them the prizes for full lines.
#pragma once

#include "Classes/UI/Activity/ActivityGameFrame.h"

// Squares and prizes are numbered from 1, as in the messages.
class BingoFrame : public ActivityGame<MSG_RESP_AC_TAG_BINGO_INFO> {
public:
    BingoFrame();
    static BingoFrame* Instance() { return single<BingoFrame>(); }

    void Server_RespAcBingoSign(const MSG_RESP_AC_BINGO_SIGN& message);
    void Server_RespAcBingoGain(const MSG_RESP_AC_BINGO_GAIN& message);
    void recordCame() override;  // a new card is shown from the start
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _setText() override;
    void begin() override;
    void refresh() override;

private:
    void showPrizes();
    // Shows which squares are signed. `fresh`: the square that was just signed and turns over, or `NoSquare`.
    void showSquares(int fresh);
    static constexpr int NoSquare = 0;
    void turnOver(D_Canvas* square);  // turns a square over, from the face to the star
    void prizeClick(int prize);       // takes the prize; if its line isn't full yet, lists all prizes

    Effects m_signed;  // on the squares that were just signed
};
