// Opens the player's gifts of one kind, batch after batch, and lists what was in them. The first batch is
// requested by `ItemGifts::AutoOpenGift`.
#pragma once

#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/UpperPart.h"

class D_ListBox;
struct MSG_RESP_GETITEMGIFT;

class AutoOpenGiftPopFrame : public BaseFrame {
public:
    AutoOpenGiftPopFrame();
    static AutoOpenGiftPopFrame* Instance() { return single<AutoOpenGiftPopFrame>(); }
    void GoShowItem(const MSG_RESP_GETITEMGIFT& gift);  // lists the contents of a batch
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _initData() override;

private:
    void addRows(int most);            // lists waiting rewards, in up to `most` new rows
    void fitRows();                    // makes the window as high as the rows need
    void _updateTimer(float seconds);  // opens the next batch when it is time
    void stop();                       // opens no more, and lists all waiting rewards
    void updateInfo();                 // updates the texts around the list
    void _stopClick();
    void _mayStopAgain(float);  // enables the button again, some time after a tap

    D_ListBox* m_list = nullptr;
    UpperPart m_upper;
    std::vector<Goods> m_rewards;     // not listed yet
    uint16_t m_gift = 0, m_left = 0;  // the item, and how many of it are still closed
    float m_wait = 0;                 // seconds until the next batch is opened
};
