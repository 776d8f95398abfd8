/*
 * Keeps two lists in step: the packs on offer, and the options of the chosen pack. A rebuild of
 * the pack list ends in the selection of one pack, which stores its id, fills the option list and
 * sets the clock; after a payment only this second half is repeated. Between calls the window
 * remembers the pack by id, so each use looks it up again and copes with a pack that has gone
 * meanwhile.
 */
#include "Classes/UI/Gifts/LimPackFrame.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Gifts/LimitedPacks.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/KeepScrollPositions.h"
#include "Classes/UI/Gifts/GiftBagFrame.h"
#include "Classes/UI/Gifts/TriggerGiftOption.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

namespace {
enum : uint32_t { TextTimeLeft = 34941, TextTitle = 47028 };
// Returns the path of a control that belongs to the chosen pack.
std::string inPack(const char* part) { return std::string("CanvasMain.CanvasContent.FirstCanvas.") + part; }
}  // namespace

void LimPackFrame::_initUI() {
    FormBase::_initUI();
    find(m_packs, "CanvasMain.CanvasLeft.GiftListBox");
    find(m_options, inPack("TaskListBox"));
}

void LimPackFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText("CanvsLoading.Label", Texts::UntyingRibbons);
    setText(inPack("Comment.TimeTitleLabel"), TextTimeLeft);
}

void LimPackFrame::_initData() {
    FormBase::_initData();
    const auto& packs = limitedPacks->packs();
    show("CanvasMain", !packs.empty());
    show("CanvsLoading", packs.empty());
    m_packs->RemoveAll();
    if (packs.empty()) return;
    setPicture("CanvasMain.CanvsTheme.ThemeImg",
               engine::formatText("ui/res/limpack/%d.png", limitedPacks->banner()));
    for (const LimitedPacks::Pack& pack : packs) {
        auto* row = m_packs->Append()->Find<D_Canvas>("ItemCanvas");
        row->setTag(pack.id);
        row->SetText("LabelTitle", text(pack.title));
        // The handler keeps a copy of the id and not the loop's reference, because the packs may
        // have been replaced by the time of the tap.
        onTap(row, this, [this, id = pack.id] { _selItem(id); });
    }
    // The chosen pack stays chosen while it is on offer.
    _selItem(limitedPacks->LimPackIsTimeOut(m_gift) ? packs[0].id : m_gift);
}

void LimPackFrame::Refresh() {
    if (!IsShow()) return;
    // Must be created before the rebuild, which empties both lists and scrolls the options to the
    // top.
    const KeepScrollPositions keep(layout()->GetRoot());
    _initData();
}

void LimPackFrame::RefreshBtn() {
    if (!IsShow()) return;
    const KeepScrollPositions keep(layout()->GetRoot());
    _selItem(m_gift);
}

void LimPackFrame::_selItem(int gift) {
    const LimitedPacks::Pack* pack = limitedPacks->pack(gift);
    // An id that is no longer on offer changes nothing: the former choice and its options stay on
    // the screen.
    if (!pack) return;
    m_gift = gift;
    for (D_Canvas* row : m_packs->GetItems())
        row->Show("ItemCanvas.SelectBk", row->Find("ItemCanvas")->getTag() == gift);
    setText(inPack("Comment.Label"), text(pack->text));
    m_options->RemoveAll();
    for (const TriggerGiftSubInfo& option : Message::entries(pack->options, pack->optionCount)) {
        auto* row = m_options->Append()->Find<D_Canvas>("ItemCanvas");
        // The option is copied into the handler, so a later tap doesn't depend on the pack's own
        // data. The row goes along because its buttons get disabled during the purchase.
        showTriggerGiftOption(row, option, this, [this, option, row] { _btnClick(option, row); });
    }
    m_options->AdjustViewAtIndex(0);
    Update();
}

void LimPackFrame::Update() {
    const LimitedPacks::Pack* pack = IsShow() ? limitedPacks->pack(m_gift) : nullptr;
    if (!pack) return;
    const std::string clock = inPack("Comment.Time");
    show(clock, GiftBagFrame::showsClock(pack->left));
    setText(clock, LimitedPacks::timeText(pack->left));
}

void LimPackFrame::_btnClick(const TriggerGiftSubInfo& option, D_Canvas* row) {
    // The pack can run out while the window is open, so the tap checks the time again.
    if (limitedPacks->LimPackIsTimeOut(m_gift)) return say(Texts::Over);
    buyTriggerGiftOption(uint16_t(m_gift), option, PayTriggerGift, row, this);
}
