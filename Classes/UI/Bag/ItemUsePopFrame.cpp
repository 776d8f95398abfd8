/*
 * Lets the player choose how many pieces of an item to use and passes that number on as one batch.
 * `UseItem` stores the kind of use and the item before it shows the window, and `_initData`
 * derives the stepper's number from them. For dungeons that number is also bound by the attempts
 * the player lacks, a limit that `use` tests once more after the choice.
 */
#include "Classes/UI/Bag/ItemUsePopFrame.h"

#include <algorithm>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Dungeons/Dungeons.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Layers.h"
#include "Classes/UI/Common/ItemCanvas.h"
#include "engine/base/FormatText.h"

namespace {
enum : uint32_t { TextTooMany = 34937 };
}  // namespace

ItemUsePopFrame::ItemUsePopFrame() : BaseFrame("ItemUsePop.xml") { m_bCenter = true; }

void ItemUsePopFrame::UseItem(E_UseType kind, uint16_t item) {
    // Ignores unknown items, and calls while the window is open, which would change the item under
    // the player's choice.
    if (IsShow() || !itemTables().GetItemDBInfo(item)) return;
    m_kind = kind;
    m_item = item;
    Show();
}

void ItemUsePopFrame::_initUI() {
    BaseFrame::_initUI();
    layout()->SetEvtPriority(AboveScreens);
    // The callback is empty because no label here depends on the chosen number.
    m_count.init(this, get<D_Canvas>("CanvasInfo.CanvasCount"), [] {});
    onClick("ImgBkg", [this] { Close(); });
    onClick("CanvasInfo.UseBtn", [this] { use(); });
}

void ItemUsePopFrame::_setText() {
    BaseFrame::_setText();
    setText("TextCanvas.TitleLabel", Texts::Use);
    setText("TextCanvas.TipLabel", Texts::TapOutside);
    setText("CanvasInfo.SumLabel", Texts::YouHave);
    setText("CanvasInfo.UseBtn.Label", Texts::Ok);
}

int ItemUsePopFrame::missingTries() const {
    return Dungeons::mostAttempts() - GetMainPlayer()->GetEctypeNum();
}

void ItemUsePopFrame::_initData() {
    const CItemMgr* items = CItemMgr::Instance();
    const T_ItemInfo* item = itemTables().GetItemDBInfo(m_item);
    if (!item) return;
    const int held = items->GetItemNumByID(m_item);
    get<D_ItemCanvas>("CanvasInfo.CanvasItem")->SetItem(m_item, D_ItemCanvas::Icon | D_ItemCanvas::Quality);
    setText("CanvasInfo.NameLabel", uint32_t(item->NameId));
    setText("CanvasInfo.NumLabel", engine::formatText("%d/%d", held, item->StackNum));
    setText("CanvasInfo.ContentLabel", GetItemDesc(m_item, 1));
    const int triesOfEach = dungeonTables().GetDungenAddCount();
    // The test for more than 0 also protects the division below. With 7 attempts missing and 2 per
    // piece, 7 / 2 allows 3 pieces, so nothing is added beyond the maximum; a player who holds 2
    // gets 2.
    const bool isLimited = m_kind == UseForDungeons && triesOfEach > 0;
    m_count.start(isLimited ? std::min(held, missingTries() / triesOfEach) : held);
}

void ItemUsePopFrame::use() {
    Close();
    const int count = m_count.count();
    // Attempts may have changed while the window was open. If 3 pieces of 2 attempts were chosen
    // and 5 are missing by now, 5 < 6 refuses the whole batch rather than using a part of it.
    if (m_kind == UseForDungeons && missingTries() < count * dungeonTables().GetDungenAddCount())
        return say(TextTooMany);
    playerItemUse->BatchUseItem(m_item, uint16_t(count));
}
