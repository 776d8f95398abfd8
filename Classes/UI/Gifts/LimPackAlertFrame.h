// A window that pops up for the limited pack that was announced last, and shows one way to buy it.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

class LimPackAlertFrame : public FormBase, public Refreshable {
public:
    LimPackAlertFrame() : FormBase("LimPackAlert.xml") {}
    static LimPackAlertFrame* Instance() { return single<LimPackAlertFrame>(); }

    void Show() override;  // does nothing if the announced pack isn't on offer
    // Opens the window if it is time for the pack to pop up; returns whether it has opened.
    bool CheckToShow();
    void Refresh() override;
    void RefreshBtn() { Refresh(); }  // called when the player has paid or cancelled the payment
    void Update();                    // called once a second: shows the time that is left

protected:
    void _initData() override;
    void _setText() override;

private:
    void _btnClick();  // buys the pack
};
