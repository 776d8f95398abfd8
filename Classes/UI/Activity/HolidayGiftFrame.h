// Shows a holiday gift and what is in it. When the player closes it, it shrinks into its icon in the town.
#pragma once

#include "Classes/Logic/Activity/HolidayGifts.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Common/RewardFlights.h"

class D_ListBox;

class HolidayGiftFrame : public FormBase {
public:
    HolidayGiftFrame() : FormBase("HolidayGift.xml") {}
    static HolidayGiftFrame* Instance() { return single<HolidayGiftFrame>(); }

    void Show() override;
    void Close(bool animated = false) override;
    void Update(double seconds);  // updates how much time is left; may show another gift
    void RespHolidayGiftGet(const MSG_RESP_HOLIDAYGIFT_GET& message);

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control* control) override;  // shrinks the window into its icon, and closes it

private:
    void showTime();
    void goOn();  // shows the next gift, or closes if there is none

    D_ListBox* m_rewards = nullptr;
    RewardFlights m_flights;
    RequestLock m_lock{[this] { enable("GoBtn", !m_lock.isTaken()); }};
};
