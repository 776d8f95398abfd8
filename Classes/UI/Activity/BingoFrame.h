// Bingo: sixteen squares to sign, each for a few coins, and prizes round them for whoever fills a line.
#pragma once

#include "Classes/UI/Activity/ActivityGameFrame.h"

class BingoFrame : public ActivityGame<MSG_RESP_AC_TAG_BINGO_INFO> {
public:
    BingoFrame();
    static BingoFrame* Instance() { return single<BingoFrame>(); }

    void Server_RespAcBingoSign(const MSG_RESP_AC_BINGO_SIGN& message);
    void Server_RespAcBingoGain(const MSG_RESP_AC_BINGO_GAIN& message);
    void recordCame() override;  // the card may be a new one
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _setText() override;
    void begin() override;
    void refresh() override;

private:
    void showPrizes();
    // The fresh one turns its face.
    void showSquares(int fresh);
    void prizeClick(int prize);

    Effects m_signed;
};
