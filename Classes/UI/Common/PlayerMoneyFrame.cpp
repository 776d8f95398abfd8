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

// The Y position of a number without a bar below it, in units of layouts.
constexpr float aloneY = 15;

PlayerResource amountOf(Resource::Kind resource) {
    if (resource != Resource::SoulArmsPoints) return GetPlayerRes(resource);
    // `GetPlayerRes` doesn't know these points.
    const int32_t most = soulArmsTables().GetSoulArmsMax();
    return {.known = true, .value = GetMainPlayer()->soulArms.points, .cap = most};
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
    for (int row = 0; row < m_list->Count(); ++row) {
        auto* canvas = m_list->Data(row)->Find<D_Canvas>("ItemCanvs");
        canvas->setTag(row);
        fill(canvas->Find<D_Canvas>("GoldCanvs"), rows[row].left);
        fill(canvas->Find<D_Canvas>("MagicCanvs"), rows[row].right);
    }
}

void PlayerMoneyFrame::fill(D_Canvas* half, Resource::Kind resource) {
    auto* icon = half->Find<D_Image>("Img");
    auto* label = half->Find<D_Label>("RankLabel");
    auto* bar = half->Find<D_ProgressEx>("ProMoney");
    if (const auto* info = itemTables().GetPlayerResInfo(resource)) icon->SetImage(ImgFile, info->Icon);
    icon->setTag(resource);  // `_IconClick` explains the resource with this id
    onClick(icon, &PlayerMoneyFrame::_IconClick, Silent);

    const PlayerResource amount = amountOf(resource);
    const bool hasLimit = amount.cap > 0;
    bar->setVisible(hasLimit);
    if (hasLimit) {
        label->SetText(amountText(amount.value) + "/" + amountText(amount.cap));
        bar->SetMaximum(int(amount.cap));
        bar->SetContentValue(int(amount.value));
    } else {
        label->SetText(amountText(amount.value));
        label->setPosition(label->getPosition().x, uiScaled(aloneY));
    }
}
