// The Friendship Dial: eight prizes on a disc, and a pointer. A spin costs points, which the player gets for
// hearts. The server chooses the prize; disc and pointer turn until it has answered, and then stop there.
#pragma once

#include "Classes/Logic/Friends/FriendLove.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"

class FrdLoveDialFrame : public FormBase {
public:
    enum E_FrdLoveDialFrameStatus {
        Hidden,
        StandBy,
        Spinning,
        SpinAnswered,  // the prize is known, but the disc still turns
        Stopping,
        FastStop,  // the player has tapped to stop it at once
        ShowPrize,
        Changing,        // the prizes were requested
        ChangeAnswered,  // the prizes are known, but the disc still turns
        ChangeStopping,
        ShowChange,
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
    void enter();
    void sway();  // while nothing happens
    void startSpin();
    void startChange();  // turns the disc while the prizes are requested
    void stopChange();
    void updateInfo();
    void updateRewards();
    void enableButton(bool on);
    void startClick();
    void changeClick();
    void newDay();
    void checkNeedReqInfo();

    void startCountdown(float seconds);
    void stopCountdown();
    void update(float seconds) override;
    void halt();  // stops disc and pointer where they are
    void stopSlowly(float seconds);
    void stopAtOnce();
    void presentPrize();
    void clearPrize();

    D_Canvas* m_disc = nullptr;
    D_Control* m_pointer = nullptr;
    D_Canvas* m_slots[Slots] = {};
    E_FrdLoveDialFrameStatus m_status = Hidden;
    float m_countdown = 0;
    // The prizes and points must be requested: a new day has begun, or a spin isn't answered yet.
    bool m_needsInfo = false;
    int m_sound = -1;  // handle of the sound of the spin; -1: none
    Effects m_effects;
};
