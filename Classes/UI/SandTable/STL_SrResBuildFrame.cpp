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
    return field && field->GetType() == SandTableField::Shared ? field : nullptr;
}

void STL_SrResBuildFrame::Reflash(const SandTableField& changed) {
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
    _setText();
    showFieldPicture(get("CanvasMain.BuildingImg"), *field()->plot(), 1, FieldSize);
    Update();
}

void STL_SrResBuildFrame::Update() {
    if (!IsShow() || !field()) return;
    const auto* record = GetPuzzlePlayer()->GetSandTablePvpFieldById(m_cell);
    const auto* owner = GetPuzzlePlayer()->GetSandTableOwnerInfo(field()->owner());
    size_t rows = 0;
    showRow(rows++, TextOwner,
            field()->IsOwer() ? ownName()
            : owner           ? text(owner->name)
                              : "",
            "OwnerNameLabel");
    showRow(rows++, TextSince,
            record && record->seconds > 0 ? FormateTime(record->seconds, FormateSeconds)
                                          : GetTextInfo(TextNotLong));
    showRow(rows++, Texts::Level, std::to_string(field()->GetLvl()));
    if (const T_STL_BuildLvlInfo* level = field()->level()) {
        showRow(rows++, Texts::AnHour, std::to_string(level->Resource_Productivity));
        if (field()->IsOwer() || field()->stored() > 0)
            showRow(rows++, Texts::Holds,
                    formatText("%d/%u", field()->stored(), unsigned(level->Resources_Stored)));
    }
    auto* list = get<D_ListBox>("CanvasMain.InfoCanvs.InfoListBox");
    while (size_t(list->Count()) > rows) list->Remove(list->Count() - 1);
    showAttack();
}

void STL_SrResBuildFrame::showRow(size_t row, uint32_t caption, const std::string& value, const char* label) {
    auto* list = get<D_ListBox>("CanvasMain.InfoCanvs.InfoListBox");
    D_Canvas* item = row < size_t(list->Count()) ? list->Data(int(row)) : list->Append();
    if (!item) return;
    item->SetText("ItemTypeLabel", caption);
    item->SetText(label, value);
}

void STL_SrResBuildFrame::showAttack() {
    const std::string button = "CanvasMain.InfoCanvs.AttackBtn";
    const auto* record = GetPuzzlePlayer()->GetSandTablePvpFieldById(m_cell);
    const bool own = field()->IsOwer();
    constexpr int protection = SandTableRules::ProtectionSeconds;
    const bool isProtected = record && !own && record->seconds > 0 && record->seconds < protection;
    show(button + ".TimeLabel", isProtected);
    show(button + ".TxtLabel", !isProtected);
    if (isProtected)
        setText(button + ".TimeLabel", FormateTime(protection - record->seconds, FormateSeconds));
    else
        setText(button + ".TxtLabel", own ? TextYours : TextAttack);
    enable(button, record && !own && !isProtected && GetPuzzlePlayer()->GetHeroCellID() == m_cell);
}

void STL_SrResBuildFrame::attack() {
    const auto* record = GetPuzzlePlayer()->GetSandTablePvpFieldById(m_cell);
    if (record && SandTableBattles::hasLineup()) SandTableBattles::AttackSandTablePlayer(record->id);
}

void STL_SrResBuildFrame::Close(bool animated) {
    const bool wasShown = IsShow();
    FormBase::Close(animated);
    if (wasShown) STMainFrame::Instance()->RefreshTipBtn(true);
}
