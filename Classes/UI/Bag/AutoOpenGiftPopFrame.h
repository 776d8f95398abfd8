// Opens gift after gift of one kind, and lists what was in them.
#pragma once

#include "Classes/UI/Bag/Reward.h"
#include "Classes/UI/Base/BaseFrame.h"

class D_ListBox;
class Message;

class AutoOpenGiftPopFrame : public BaseFrame {
public:
    AutoOpenGiftPopFrame();
    static AutoOpenGiftPopFrame* Instance() { return single<AutoOpenGiftPopFrame>(); }
    void GoShowItem(const Message& gift);
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void addRows();
    void _updateTimer(float seconds);
    void stop();
    void updateInfo();
    void _stopClick(D_Control*);

    D_ListBox* m_list = nullptr;
    std::vector<Reward> m_rewards;  // not listed yet
    uint16_t m_gift = 0, m_left = 0;
    float m_wait = 0;  // until the next are opened
};
