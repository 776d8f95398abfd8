// Things are handed in for a look of the home hill.
#pragma once

#include "Classes/UI/Base/FormBase.h"

enum E_BuySkinFrameType { BuySkinWithPaint = 1, BuySkinForOne = 2 };

class BuySkinFrame : public FormBase {
public:
    BuySkinFrame() : FormBase("BuySkin.xml") {}
    static BuySkinFrame* Instance() { return single<BuySkinFrame>(); }

    // Nothing happens for a look that the player has for good.
    void Show(int skin, E_BuySkinFrameType kind);

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control* control) override;

private:
    using FormBase::Show;
    int m_skin = 0;
    E_BuySkinFrameType m_kind = BuySkinWithPaint;
};
