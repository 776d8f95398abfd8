#include "Classes/UI/HeroManual/HeroSkinChangeFrame.h"

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

namespace {

enum : uint32_t { TextTip = 119005, TextTooFew = 119009, TextNone = 119010 };

// The first row is for the skin's own item.
std::string row(const char* canvas, SkinPayment way) {
    return canvas + std::to_string(way == OwnSkinItem ? 1 : 2);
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
    for (SkinPayment way : {SharedSkinItem, OwnSkinItem})
        onClick(row("CheckCanvs", way), [this, way] { _checkEvt(way); });
}

void HeroSkinChangeFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::Swap));
    setText("OKCanvs.Txt", Texts::Ok);
    setText("TipLabel", TextTip);
}

void HeroSkinChangeFrame::_initData() {
    FormBase::_initData();
    m_way.reset();
    for (SkinPayment way : {SharedSkinItem, OwnSkinItem}) show(row("CheckCanvs", way) + ".ImgChk", false);
    const T_HeroSkinInfo* skin = heroSkinTables().GetHeroSkinInfo(m_skin);
    if (!skin) return;
    m_affordable[OwnSkinItem] = showWay(OwnSkinItem, skin->Item, skin->ItemNum);
    m_affordable[SharedSkinItem] =
        showWay(SharedSkinItem, heroSkinTables().GetHeroSkinComItemId(), skin->ComItemNum);
    get("OKCanvs.Bkg")
        ->SetGray(!m_affordable[OwnSkinItem] &&
                  !m_affordable[SharedSkinItem]);  // a tap still shows a message
}

bool HeroSkinChangeFrame::showWay(SkinPayment way, int32_t item, int price) {
    auto* canvas = get<D_Canvas>(row("ItemCanvs", way));
    const int held = CItemMgr::Instance()->GetItemNumByID(uint16_t(item));
    if (const T_ItemInfo* kind = itemTables().GetItemDBInfo(uint16_t(item)))
        canvas->SetPicture("Img", kind->IconPath);
    canvas->SetText("Label", engine::formatText("%d/%d", held, price));
    canvas->Find<D_Label>("Label")->SetColor(enoughColor(held >= price));
    return held >= price;
}

void HeroSkinChangeFrame::_checkEvt(SkinPayment way) {
    if (way == m_way) return;
    if (!m_affordable[way]) return say(TextTooFew);
    m_way = way;
    for (SkinPayment each : {SharedSkinItem, OwnSkinItem})
        show(row("CheckCanvs", each) + ".ImgChk", each == way);
}

void HeroSkinChangeFrame::confirm() {
    if (!m_way) return say(TextNone);
    closeToCaller();
    RequestHeroSkinExchange(uint16_t(m_skin), *m_way);
}
