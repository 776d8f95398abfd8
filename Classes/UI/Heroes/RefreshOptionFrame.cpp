/*
 * Lets the player pick one of three ways to pay and hands the index of the pick to the caller.
 * `Show` stores the options and the callback before the base window opens, because `_initData`
 * reads them to fill the rows. A tap on a row changes `m_chosen` and fills the rows again; the
 * caller hears of it when the player presses OK. Nothing is paid here.
 */
#include "Classes/UI/Heroes/RefreshOptionFrame.h"

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/Items.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {
enum : uint32_t { TextChanged = 117781, TextNone = 117782, TextTooLittleTea = 34493 };
int ownedItems(uint16_t item) { return CItemMgr::Instance()->GetItemNumByID(item); }
}  // namespace

void RefreshOptionFrame::Show(const Options& options, int chosen, std::function<void(int)> done) {
    m_options = options;
    m_before = m_chosen = chosen;
    m_done = std::move(done);
    m_bMutex = false;  // the window that asks stays open
    FormBase::Show();
}

void RefreshOptionFrame::_initUI() {
    FormBase::_initUI();
    onClick("CanvasMain.SubMitCanvas", &RefreshOptionFrame::_okEvt);
    for (size_t i = 0; i < m_rows.size(); ++i) {
        // The layout counts its rows from 1, so `m_rows[0]` is ItemCanvas1.
        find(m_rows[i], "CanvasMain.ItemCanvas" + std::to_string(i + 1));
        onClick(m_rows[i], &RefreshOptionFrame::_optionEvt);
    }
}

void RefreshOptionFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::Choose));
    layout()->GetRoot()->Find<D_Label>("CanvasMain.SubMitCanvas.Label")->SetTextId(Texts::Ok);
}

void RefreshOptionFrame::_initData() {
    FormBase::_initData();
    for (size_t i = 0; i < m_rows.size(); ++i) {
        const Option& option = m_options[i];
        const T_ItemInfo* item = option.item ? itemTables().GetItemDBInfo(option.item) : nullptr;
        // For an item, one piece in the bag is enough and the price plays no part. With sparks, a
        // price of 50 is enough at a credit of 50, but not at 49.
        const bool enough = option.item ? ownedItems(option.item) > 0 : ownCredit() >= option.price;
        m_rows[i]->setTag(int(i));
        m_rows[i]->Find<D_Image>("Img")->SetImage(item ? item->IconPath : "ui/res/cash.png.pvr.ccz");
        // Shows how many of an item the player has, or the price in sparks.
        auto* number = m_rows[i]->Find<D_Label>("Num");
        number->SetText(std::to_string(option.item ? ownedItems(option.item) : option.price));
        number->SetColor(enoughColor(enough));
        m_rows[i]->Find("check_s")->setVisible(int(i) == m_chosen);
    }
}

void RefreshOptionFrame::_optionEvt(D_Control* row) {
    const uint16_t item = m_options[size_t(row->getTag())].item;
    // An item that the player has run out of can't be chosen: he gets a message with its name, and
    // the earlier choice stays.
    if (item && ownedItems(item) < 1) {
        const T_ItemInfo* kind = itemTables().GetItemDBInfo(item);
        return say(formatText(GetTextInfo(item == StrongTea ? TextTooLittleTea : TextNone),
                              kind ? GetTextInfo(uint32_t(kind->NameId)) : ""));
    }
    m_chosen = row->getTag();
    _initData();
}

void RefreshOptionFrame::_okEvt(D_Control*) {
    // Compares with the choice at opening, so a player who goes from 0 to 2 and back to 0 gets no
    // message. The callback runs in either case.
    if (m_chosen != m_before) say(TextChanged);
    Close();
    if (m_done) m_done(m_chosen);
}
