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
    void DoRequestAcLuckMallReflash();  // requests other goods
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _setText() override;
    void begin() override;
    void refresh() override;
    void tick() override;

private:
    static constexpr int Goods = 6;
    void showGoods();
    void showDiscount(bool animated);
    void enableButtons(bool on);
    void newDiscount(bool paid);
    void newGoods();
    void offer(int index);
    void buy();
    // Whether the chosen good can still be bought at the price that the player has seen.
    bool isStillOffered() const;
    void withdrawQuestion();  // closes the question about a good that isn't offered any more at its price

    InnerPop m_offer;
    AC_LuckMallGoods m_offered{};
    int m_price = 0;  // the price that the player has seen
    Effects m_digits;
    RequestLock m_lock{[this] { enableButtons(!m_lock.isTaken()); }};
};
