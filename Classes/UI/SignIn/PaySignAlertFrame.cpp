#include "Classes/UI/SignIn/PaySignAlertFrame.h"

#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/SignIn/SignIn.h"
#include "Classes/UI/Activity/CashRewardFrame.h"
#include "Classes/UI/Common/Price.h"
#include "Classes/UI/Common/RewardCell.h"

namespace {
enum : uint32_t { TextTitle = 1832, TextTip = 1836 };
}

void PaySignAlertFrame::Show(int day, int price, const std::vector<Goods>& rewards) {
    m_day = day;
    FormBase::Show();
    showPrice(get<D_Canvas>("CanvasMain.SubMitCanvas.Price"), {.type = RewardCredits, .amount = price});
    showRewards(get<D_Canvas>("CanvasMain.Rewards"), rewards, this);
    centerRewards(get<D_Canvas>("CanvasMain.Rewards"));
}

void PaySignAlertFrame::_initUI() {
    FormBase::_initUI();
    onClick("CanvasMain.SubMitCanvas", [this] {
        RequestSignUp(m_day, SignUp::Paid);
        Close();
        CashRewardFrame::Instance()->DealReqSign();
    });
}

void PaySignAlertFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText("CanvasMain.TipLabel", TextTip);
}

void PaySignAlertFrame::_closeClickEvt(D_Control* control) {
    FormBase::_closeClickEvt(control);
    CashRewardFrame::Instance()->ShowFrame();
}
