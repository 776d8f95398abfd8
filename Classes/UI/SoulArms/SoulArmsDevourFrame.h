// The window in which the player makes whetstones from books. Whetstones raise soul arms.
#pragma once

#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Heroes/BookFeeder.h"

enum E_SoulArmsDevourFrameTab { DevourTabInfo = 0, DevourTabBooks = 1 };

class SoulArmsDevourFrame : public FormBase, public Refreshable {
public:
    SoulArmsDevourFrame() : FormBase("SoulArmsDevour.xml") {}
    static SoulArmsDevourFrame* Instance() { return single<SoulArmsDevourFrame>(); }

    void Show() override;
    // `caller` is shown again by the back button.
    void ShowDevour(FormBase* caller);
    void Refresh() override;
    void ShowDevourEffect();

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    void _changeTab(E_SoulArmsDevourFrameTab tab);
    void showPoints();
    void explain(int image);
    void _devourItem();

    E_SoulArmsDevourFrameTab m_tab = DevourTabInfo;
    BookFeeder m_books;
    InnerPop m_tip;
    Effects m_effect;
};
