// The lucky mall: six goods with the same discount. The player can draw another discount, and request
// other goods.
#pragma once

#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Activity/ActivityGameFrame.h"
#include "Classes/UI/Base/InnerPop.h"

class LuckMallFrame : public ActivityGame<MSG_RESP_AC_TAG_LUCKMALL_INFO> {
public:
    LuckMallFrame();
    static LuckMallFrame* Instance() { return single<LuckMallFrame>(); }

    // `discount`: how many percent are taken off.
    static int priceOf(const AC_LuckMallGoods& good, int discount);
    void Server_RespAcLuckMallReflash(const MSG_RESP_AC_LUCKMALLL_REFRESH& message);
    void Server_RespAcLuckMallBuy(const MSG_RESP_AC_LUCKMALLL_BUY& message);
    void DoRequestAcLuckMallReflash();  // requests other goods, without asking the player
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _setText() override;
    void begin() override;
    void refresh() override;
    void tick() override;

private:
    static constexpr int Cells = 6;  // for the goods
    void showGoods();
    enum Digits { Still, Rolling };
    void showDiscount(Digits digits);
    void enableButtons(bool on);  // those that request another discount or other goods
    enum Payment { Free, Paid };
    void newDiscount(Payment payment);
    void newGoods();        // requests other goods; if some were bought, asks the player before
    void offer(int index);  // shows a good's price, with a button that buys it
    void buy();
    // Whether the chosen good can still be bought at the price that the player has seen.
    bool isStillOffered() const;
    void withdrawQuestion();  // closes the question about a good that isn't offered any more at its price

    InnerPop m_offer;
    AC_LuckMallGoods m_offered{};  // the good that `m_offer` shows
    int m_price = 0;               // the price that the player has seen
    Effects m_digits;              // on the discount while it rolls
    RequestLock m_lock{[this] { enableButtons(!m_lock.isTaken()); }};
};
