#include "Classes/UI/Shop/PayWithItemFrame.h"

#include "Classes/Data/ItemTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Common/ItemCanvas.h"
#include "Classes/Widgets/D_Label.h"

namespace {
constexpr int OrderedSound = 159;
enum : uint32_t { TextTip = 9621, TextTooFew = 2213 };
}  // namespace

void PaidActions::askItems(E_PayWithItemType what, const std::vector<int64_t>& arguments) {
    PayWithItemFrame::Instance()->DoPay(what, arguments);
}

void PayWithItemFrame::DoPay(E_PayWithItemType kind, const std::vector<int64_t>& arguments,
                             BaseFrame* caller) {
    if (IsShow() || arguments.size() <= Needed) return;
    m_kind = kind;
    m_arguments = arguments;
    m_arguments.resize(Arguments);  // missing arguments become 0
    m_caller = caller;
    Show();
}

void PayWithItemFrame::_initUI() {
    FormBase::_initUI();
    onClick("CanvasMain.SubMitCanvas", [this] { pay(); });
}

void PayWithItemFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::Swap));
    setText("CanvasMain.TipLabel", TextTip);
    setText("CanvasMain.SubMitCanvas.Label", Texts::Swap);
}

int PayWithItemFrame::held() const { return CItemMgr::Instance()->GetItemNumByID(item()); }

void PayWithItemFrame::_initData() {
    FormBase::_initData();
    if (!itemTables().GetItemDBInfo(item())) return;
    get<D_ItemCanvas>("CanvasMain.CanvasItem")->SetItem(item(), D_ItemCanvas::Icon | D_ItemCanvas::Quality);
    setText("CanvasMain.haveNum", std::to_string(held()));
    get<D_Label>("CanvasMain.haveNum")->SetColor(enoughColor(held() >= needed()));
    setText("CanvasMain.needNum", "/" + std::to_string(needed()));
    // The grey button can be tapped, too: it shows what is missing.
    get<D_Canvas>("CanvasMain.SubMitCanvas")->Find("Bkg")->SetGray(held() < needed());
}

void PayWithItemFrame::pay() {
    const bool enough = held() >= needed();
    Close();
    if (!enough) return say(TextTooFew);
    switch (m_kind) {  // without `default`, so that the compiler names a missing kind
        case PayWithItemBuild: {
            const auto building = int(m_arguments[Building]);
            const auto column = uint16_t(m_arguments[Column]), row = uint16_t(m_arguments[Row]);
            constexpr bool paysCredits = false;
            GetMainPlayer()->RequestCreateBuilding(building, column, row, paysCredits);
            AudioManager::Instance()->PlayEffect(OrderedSound);
            break;
        }
    }
    closeToCaller();
}
