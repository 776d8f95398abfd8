#include "Classes/UI/Common/PlayerMoneyFrame.h"

#include "Classes/Data/GearTables.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_ProgressEx.h"
#include "Classes/Widgets/D_UI.h"

namespace {

enum : uint32_t { TextYourPurse = 1604 };

constexpr float aloneY = 15;  // the Y position of a number without a bar below it

PlayerResource amountOf(int resource) {
    if (resource != Resource::SoulArmsPoints) return GetPlayerRes(resource);
    return {true, GetMainPlayer()->soulArms.points, soulArmsTables().GetSoulArmsMax()};
}

constexpr struct {
    Resource::Kind left, right;
} rows[] = {{Resource::Coins, Resource::Dew},
            {Resource::Sparks, Resource::Ribbons},
            {Resource::Keepsakes, Resource::Thanks},
            {Resource::BlueInk, Resource::RedInk},
            {Resource::Receipts, Resource::SoulArmsPoints}};

}  // namespace

void PlayerMoneyFrame::_initUI() {
    FormBase::_initUI();
    find(m_list, "CanvasMain.MoneyListBox");
    find(m_tip, "CanvasTip");
    onClick("CanvasMain", &PlayerMoneyFrame::_onMainClick, Silent);
    m_tip->setVisible(false);
}

void PlayerMoneyFrame::_onMainClick(D_Control*) { m_tip->setVisible(false); }

void PlayerMoneyFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextYourPurse));
}

void PlayerMoneyFrame::_initData() {
    FormBase::_initData();
    m_tip->setVisible(false);
    m_list->Build(std::size(rows));
    for (int i = 0; i < m_list->Count(); ++i) {
        auto* canvas = m_list->Data(i)->Find<D_Canvas>("ItemCanvs");
        canvas->setTag(i);
        fill(canvas->Find<D_Canvas>("GoldCanvs"), rows[i].left);
        fill(canvas->Find<D_Canvas>("MagicCanvs"), rows[i].right);
    }
}

void PlayerMoneyFrame::fill(D_Canvas* side, int resource) {
    auto* icon = side->Find<D_Image>("Img");
    auto* label = side->Find<D_Label>("RankLabel");
    auto* bar = side->Find<D_ProgressEx>("ProMoney");
    if (const auto* info = itemTables().GetPlayerResInfo(uint8_t(resource)))
        icon->SetImage(ImgFile, info->Icon);
    icon->setTag(resource);
    onClick(icon, &PlayerMoneyFrame::_IconClick, Silent);

    const PlayerResource amount = amountOf(resource);
    bar->setVisible(amount.cap > 0);
    if (amount.cap > 0) {
        label->SetText(amountText(amount.value) + "/" + amountText(amount.cap));
        bar->SetMaximum(int(amount.cap));
        bar->SetContentValue(int(amount.value));
    } else {
        label->SetText(amountText(amount.value));
        label->setPosition(label->getPosition().x, uiScaled(aloneY));
    }
}
