// The Friendship Dial: eight prizes on a disc, and a pointer. A spin costs points, which the player gets for
// hearts. The server chooses the prize; disc and pointer turn until it has answered, and then stop there. For
// sparks, the player can change the prizes: then only the disc turns.
#pragma once

#include "Classes/Logic/Friends/FriendLove.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"

class FrdLoveDialFrame : public FormBase {
public:
    enum E_FrdLoveDialFrameStatus {
        Hidden,
        StandBy,  // waits for the player
        // --- A spin
        Spinning,      // the server hasn't answered yet
        SpinAnswered,  // the prize is known, but disc and pointer still turn
        Stopping,
        FastStop,  // the player has tapped to stop disc and pointer at once
        ShowPrize,
        // --- Other prizes
        Changing,        // the prizes were requested
        ChangeAnswered,  // the prizes are known, but the disc still turns
        ChangeStopping,
        ShowChange,  // the new prizes can be seen for a moment
    };

    FrdLoveDialFrame() : FormBase("FrdLoveDial.xml") {}
    static FrdLoveDialFrame* Instance() { return single<FrdLoveDialFrame>(); }

    void Show() override;
    void Close(bool animated = false) override;
    bool IsNoNeedToStore(int) const override { return true; }
    void DoRefreshFrdLoveDial();  // called when the player has agreed to pay for other prizes
    void changed(DialNews news);
    E_FrdLoveDialFrameStatus status() const { return m_status; }

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    static constexpr int Slots = 8;

    void ChangeStatus(E_FrdLoveDialFrameStatus status);
    void enter();  // shows the new status, and starts what happens in it
    // Returns to `StandBy` after this time, unless the status changes before.
    void standByAfter(float seconds);
    void sway();  // while nothing happens
    void startSpin();
    void startChange();
    void stopChange();
    void updateInfo();           // shows prizes, points and prices
    void updateRewards();        // shows only the prizes
    void enableButton(bool on);  // enables the buttons for a spin and for other prizes
    void startClick();
    void changeClick();
    void newDay();
    void checkNeedReqInfo();  // requests prizes and points if `m_needsInfo`

    void startCountdown(float seconds);
    void stopCountdown();
    void update(float seconds) override;  // called in each frame of the countdown
    void halt();                          // stops disc and pointer where they are
    void stopSlowly(float seconds);
    void stopAtOnce();
    float prizeAngle() const;  // angle of the won prize on the disc
    // Turns the pointer for the last time, and then shows the prize.
    void stopPointer(float seconds, float rotation);
    void presentPrize();
    void clearPrize();

    D_Canvas* m_disc = nullptr;
    D_Control* m_pointer = nullptr;
    D_Canvas* m_slots[Slots] = {};  // the fields of the disc, each with a prize
    E_FrdLoveDialFrameStatus m_status = Hidden;
    float m_countdown = 0;  // seconds until the disc should stop; below 0: the server's answer is late
    // The prizes and points must be requested: a new day has begun, or a spin isn't answered yet.
    bool m_needsInfo = false;
    int m_sound = -1;  // handle of the sound of the spin; -1: none
    Effects m_effects;
};
