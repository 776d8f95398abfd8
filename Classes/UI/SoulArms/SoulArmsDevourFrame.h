// The window in which the player makes whetstones from books. Whetstones raise soul arms.
#pragma once

#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Heroes/BookFeeder.h"

// `DevourTabInfo` explains whetstones; on `DevourTabBooks` the player chooses books.
enum E_SoulArmsDevourFrameTab { DevourTabInfo = 0, DevourTabBooks = 1 };

class SoulArmsDevourFrame : public FormBase, public Refreshable {
public:
    SoulArmsDevourFrame() : FormBase("SoulArmsDevour.xml") {}
    static SoulArmsDevourFrame* Instance() { return single<SoulArmsDevourFrame>(); }

    void Show() override;
    // Opens the page with the books. The back button shows `caller` again.
    void ShowDevour(FormBase* caller);
    void Refresh() override;
    void ShowDevourEffect();  // called when books have become whetstones

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    void _changeTab(E_SoulArmsDevourFrameTab tab);
    void showPoints();                      // shows the player's whetstones, and what the chosen books add
    void explain(const std::string& text);  // shows the text in `m_tip`
    void _devourItem();                     // turns the chosen books into whetstones

    E_SoulArmsDevourFrameTab m_tab = DevourTabInfo;
    BookFeeder m_books;
    InnerPop m_tip;  // tells where whetstones come from
    Effects m_effect;
};
