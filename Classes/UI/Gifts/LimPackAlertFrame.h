// A window that pops up for the limited pack that was announced last, and shows one way to buy it.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

class LimPackAlertFrame : public FormBase, public Refreshable {
public:
    LimPackAlertFrame() : FormBase("LimPackAlert.xml") {}
    static LimPackAlertFrame* Instance() { return single<LimPackAlertFrame>(); }

    void Show() override;  // does nothing if the announced pack isn't on offer
    bool CheckToShow();
    void Refresh() override;
    void RefreshBtn() { Refresh(); }
    void Update();

protected:
    void _initData() override;
    void _setText() override;

private:
    void _btnClick();
};
