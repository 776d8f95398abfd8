/*
 * Shows a shared field: its owner, how long he has held it, its yield, and a button to attack it.
 * `ShowFor` stores the cell, and `field` accepts it only while it is of the shared type.
 * `_initData` draws everything, while `Update` renews only the rows and the button, so it suits
 * values that change with time. Owner and time come from a separate record, which may be missing
 * even when the field exists. The private functions that `Update` calls use `field` without a
 * check and rely on the one made there.
 */
#include "Classes/UI/SandTable/STL_SrResBuildFrame.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Logic/SandTable/SandTableBattles.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/SandTable/FieldPicture.h"
#include "Classes/UI/SandTable/STMainFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextOwner = 34321,
    TextAttack = 34323,
    TextYours = 34324,
    TextSince = 34325,
    TextNotLong = 34328
};
constexpr float FieldSize = 0.5f;

}  // namespace

void STL_SrResBuildFrame::ShowFor(const ScreenTarget& target) {
    m_cell = target.id;
    if (field()) Show();
}

const SandTableField* STL_SrResBuildFrame::field() const {
    const SandTableField* field = GetPuzzlePlayer()->GetField(m_cell);
    // Other types give null, like an unknown cell, so one check covers both cases.
    return field && field->GetType() == SandTableField::Shared ? field : nullptr;
}

void STL_SrResBuildFrame::Reflash(const SandTableField& changed) {
    // Changes to other fields are ignored. For this one, name, picture, rows and button are all
    // drawn again.
    if (IsShow() && changed.cell() == m_cell) _initData();
}

void STL_SrResBuildFrame::_initUI() {
    FormBase::_initUI();
    onClick("CanvasMain.InfoCanvs.AttackBtn", [this] { attack(); });
}

void STL_SrResBuildFrame::_setText() {
    FormBase::_setText();
    if (!field()) return;
    const std::string& name = GetTextInfo(uint32_t(field()->building()->NameId));
    SetTitle(name);
    setText("CanvasMain.LabelName", name);
    setText("CanvasMain.InfoCanvs.ContentLabel", uint32_t(field()->building()->TextId));
}

void STL_SrResBuildFrame::_initData() {
    FormBase::_initData();
    if (!field()) return;
    // Name and description depend on `m_cell`, so they are set again in case the window now shows
    // another field.
    _setText();
    constexpr int firstLevel = 1;  // shown whatever level the field has
    showFieldPicture(get("CanvasMain.BuildingImg"), *field()->plot(), firstLevel, FieldSize);
    Update();
}

void STL_SrResBuildFrame::Update() {
    if (!IsShow() || !field()) return;
    const auto* record = GetPuzzlePlayer()->GetSandTablePvpFieldById(m_cell);
    // Also protects the row below: `record->seconds` is read only if `isOld` is true, and that
    // requires a record.
    const bool isOld = record && record->seconds > 0;
    std::vector<Row> rows{
        {TextOwner, ownerName(), "OwnerNameLabel"},  // this label doesn't group the digits in a name
        {TextSince, isOld ? FormateTime(record->seconds, FormateSeconds) : GetTextInfo(TextNotLong)},
        {Texts::Level, std::to_string(field()->GetLvl())},
    };
    if (const T_STL_BuildLvlInfo* level = field()->level()) {
        rows.push_back({Texts::AnHour, std::to_string(level->Resource_Productivity)});
        // The stock of someone else's field is listed only if something is in it; the owner sees
        // it even at 0.
        if (field()->IsOwer() || field()->stored() > 0)
            rows.push_back(
                {Texts::Holds, formatText("%d/%u", field()->stored(), unsigned(level->Resources_Stored))});
    }
    showRows(rows);
    showAttack();
}

// Returns an empty text until the server has sent the name.
std::string STL_SrResBuildFrame::ownerName() const {
    if (field()->IsOwer()) return ownName();
    const auto* owner = GetPuzzlePlayer()->GetSandTableOwnerInfo(field()->owner());
    return owner ? text(owner->name) : "";
}

// Uses the items already in the list again: surplus ones are removed from the end, and missing
// ones are appended. Only the label named in the row is written, so a row with a special label
// must keep its index. The owner's row is always the first, and optional rows come last, so this
// holds.
void STL_SrResBuildFrame::showRows(const std::vector<Row>& rows) {
    auto* list = get<D_ListBox>("CanvasMain.InfoCanvs.InfoListBox");
    while (size_t(list->Count()) > rows.size()) list->Remove(list->Count() - 1);
    for (size_t i = 0; i < rows.size(); ++i) {
        D_Canvas* item = i < size_t(list->Count()) ? list->Data(int(i)) : list->Append();
        if (!item) continue;
        item->SetText("ItemTypeLabel", rows[i].caption);
        item->SetText(rows[i].label, rows[i].value);
    }
}

void STL_SrResBuildFrame::showAttack() {
    const std::string button = "CanvasMain.InfoCanvs.AttackBtn";
    const auto* record = GetPuzzlePlayer()->GetSandTablePvpFieldById(m_cell);
    const bool own = field()->IsOwer(), isHeroHere = GetPuzzlePlayer()->GetHeroCellID() == m_cell;
    constexpr int protection = SandTableRules::ProtectionSeconds;
    // In the first second, while `seconds` is 0, only the bar above the field shows the protection.
    const bool isProtected = record && !own && record->seconds > 0 && record->seconds < protection;
    show(button + ".TimeLabel", isProtected);
    show(button + ".TxtLabel", !isProtected);
    if (isProtected)
        setText(button + ".TimeLabel", FormateTime(protection - record->seconds, FormateSeconds));
    else
        setText(button + ".TxtLabel", own ? TextYours : TextAttack);
    // An attack needs a record, a foreign owner, no protection, and the hero standing on this very
    // field.
    enable(button, record && !own && !isProtected && isHeroHere);
}

void STL_SrResBuildFrame::attack() {
    const auto* record = GetPuzzlePlayer()->GetSandTablePvpFieldById(m_cell);
    // The record is fetched again, because it may have gone since the button was enabled, and the
    // attack needs its id.
    if (record && SandTableBattles::hasLineup()) SandTableBattles::AttackSandTablePlayer(record->id);
}

void STL_SrResBuildFrame::Close(bool animated) {
    // Read before the base class closes the window, so that a call while it wasn't open leaves the
    // map's buttons alone.
    const bool wasShown = IsShow();
    FormBase::Close(animated);
    // Shows the buttons that were hidden behind this window.
    if (wasShown) STMainFrame::Instance()->RefreshTipBtn(STMainFrame::Animated);
}
