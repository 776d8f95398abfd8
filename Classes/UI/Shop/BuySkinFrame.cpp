#include "Classes/UI/Shop/BuySkinFrame.h"

#include "Classes/Data/ItemTables.h"
#include "Classes/Data/Items.h"
#include "Classes/Data/ShopConfig.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Player/SceneSkins.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Shop/ShopFrame.h"
#include "engine/base/FormatText.h"

namespace {
enum : uint32_t { TextForDays = 34798, TextForGood = 34800 };
}

void BuySkinFrame::Show(int skin, E_BuySkinFrameType kind) {
    const SceneSkin* owned = sceneSkins->GetSceneSkinInfo(skin);
    if (!ShopConfig::Instance()->GetSceneSkinData(skin) || (owned && owned->permanent)) return;
    m_skin = skin;
    m_kind = kind;
    FormBase::Show();
}

void BuySkinFrame::_initUI() {
    FormBase::_initUI();
    onClick("OKCanvs", [this] {
        RequestExchangeSceneSkin(m_skin, m_kind == BuySkinForGood);
        Close();
    });
}

void BuySkinFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::Swap));
}

void BuySkinFrame::_initData() {
    FormBase::_initData();
    const T_SceneSkinData* skin = ShopConfig::Instance()->GetSceneSkinData(m_skin);
    if (!skin) return;
    const bool forGood = m_kind == BuySkinForGood;
    const auto item = uint16_t(forGood ? skin->SkinPrice.item : skin->SkinTimes.item);
    const int needed = forGood ? skin->SkinPrice.amount : skin->SkinTimes.amount;
    const int held = CItemMgr::Instance()->GetItemNumByID(item);
    if (const T_ItemInfo* row = itemTables().GetItemDBInfo(item))
        setPicture("ProduceCanvs.Image", row->IconPath);
    setText("ProduceCanvs.Label", engine::formatText("%d/%d", held, needed));
    enable("OKCanvs", held >= needed);
    setText("OKCanvs.Label", forGood ? Texts::Swap : Texts::Ok);
    if (forGood && held < needed)
        setText("TxtLabel", uint32_t(skin->TipText));
    else
        setText("TxtLabel", forGood ? TextForGood : TextForDays);
}

void BuySkinFrame::_closeClickEvt(D_Control* control) {
    FormBase::_closeClickEvt(control);
    ShopFrame::Instance()->ShowFrame();
}
