#include "Classes/UI/HeroManual/HeroSkinChangeFrame.h"

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

namespace {

enum : uint32_t { TextTip = 119005, TextTooFew = 119009, TextNone = 119010 };

// Returns the name of a control in the row for this payment. The first row is for the skin's own item.
std::string inRow(const char* control, SkinPayment payment) {
    return control + std::to_string(payment == OwnSkinItem ? 1 : 2);
}

}  // namespace

void HeroSkinChangeFrame::Show(int32_t skin, FormBase* caller) {
    m_skin = skin;
    m_caller = caller;
    FormBase::Show();
}

void HeroSkinChangeFrame::_initUI() {
    FormBase::_initUI();
    onClick("OKCanvs", [this] { confirm(); });
    for (SkinPayment payment : {SharedSkinItem, OwnSkinItem})
        onClick(inRow("CheckCanvs", payment), [this, payment] { _checkEvt(payment); });
}

void HeroSkinChangeFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::Swap));
    setText("OKCanvs.Txt", Texts::Ok);
    setText("TipLabel", TextTip);
}

void HeroSkinChangeFrame::_initData() {
    FormBase::_initData();
    m_payment.reset();
    for (SkinPayment payment : {SharedSkinItem, OwnSkinItem})
        show(inRow("CheckCanvs", payment) + ".ImgChk", false);
    const T_HeroSkinInfo* skin = heroSkinTables().GetHeroSkinInfo(m_skin);
    if (!skin) return;
    m_affordable[OwnSkinItem] = showPrice(OwnSkinItem, skin->Item, skin->ItemNum);
    m_affordable[SharedSkinItem] =
        showPrice(SharedSkinItem, heroSkinTables().GetHeroSkinComItemId(), skin->ComItemNum);
    const bool canPay = m_affordable[OwnSkinItem] || m_affordable[SharedSkinItem];
    get("OKCanvs.Bkg")->SetGray(!canPay);  // a tap still shows a message
}

bool HeroSkinChangeFrame::showPrice(SkinPayment payment, int32_t item, int count) {
    auto* canvas = get<D_Canvas>(inRow("ItemCanvs", payment));
    const int held = CItemMgr::Instance()->GetItemNumByID(uint16_t(item));
    if (const T_ItemInfo* row = itemTables().GetItemDBInfo(uint16_t(item)))
        canvas->SetPicture("Img", row->IconPath);
    canvas->SetText("Label", engine::formatText("%d/%d", held, count));
    canvas->Find<D_Label>("Label")->SetColor(enoughColor(held >= count));
    return held >= count;
}

void HeroSkinChangeFrame::_checkEvt(SkinPayment payment) {
    if (payment == m_payment) return;
    if (!m_affordable[payment]) return say(TextTooFew);
    m_payment = payment;
    for (SkinPayment each : {SharedSkinItem, OwnSkinItem})
        show(inRow("CheckCanvs", each) + ".ImgChk", each == payment);
}

void HeroSkinChangeFrame::confirm() {
    if (!m_payment) return say(TextNone);
    closeToCaller();
    RequestHeroSkinExchange(uint16_t(m_skin), *m_payment);
}
