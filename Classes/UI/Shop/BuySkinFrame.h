// The window in which the player swaps items for a skin of his town.
#pragma once

#include "Classes/UI/Base/FormBase.h"

// What the player gives for the skin: its `SkinPrice` to have it forever, or its `SkinTimes` for some days.
enum E_BuySkinFrameType { BuySkinWithPaint = 1, BuySkinForOne = 2 };

class BuySkinFrame : public FormBase {
public:
    BuySkinFrame() : FormBase("BuySkin.xml") {}
    static BuySkinFrame* Instance() { return single<BuySkinFrame>(); }

    // Opens nothing for a skin that the player has forever.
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
