#include "Classes/UI/Guild/MyConsortiaRenameFrame.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/NameBox.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Guild/GuildEditor.h"
#include "Classes/Widgets/D_EditBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t { TextCollected = 34775, TextName = 34779, TextCosts = 34781, TextTooFew = 34782 };

}  // namespace

// The layout has two panels: "Canvs_1" for the new name, and "Canvs_2" if the guild has too few name plates.
void MyConsortiaRenameFrame::_initUI() {
    GuildPopFrame::_initUI();
    find(m_name, "Canvs_1.NameEdit");
    limitName(m_name, GuildEditor::LongestName);
    onClick("Canvs_1.OKCanvs", [this] { rename(); });
    onClick("Canvs_2.OKCanvs", [this] { closeToCaller(); });
}

void MyConsortiaRenameFrame::_setText() {
    GuildPopFrame::_setText();
    m_name->SetTip(nameHint(GuildEditor::LongestName));
    setText("Canvs_1.TxtLabel", TextName);
    setText("Canvs_1.TipsLabel", TextCosts);
    setText("Canvs_1.OKCanvs.Label", std::to_string(Guild::RenameCosts));
    setText("Canvs_2.TxtLabel", TextTooFew);
    setText("Canvs_2.OKCanvs.Label", Texts::Ok);
}

void MyConsortiaRenameFrame::_initData() {
    GuildPopFrame::_initData();
    const int plates = Guild::record().renameItems;
    const bool enough = plates >= Guild::RenameCosts;
    m_name->SetText("");
    SetTitle(GetTextInfo(enough ? Texts::Change : Texts::OneMoment));
    show("Canvs_1", enough);
    show("Canvs_2", !enough);
    setText(enough ? "Canvs_1.NumLabel" : "Canvs_2.NumLabel", formatText(GetTextInfo(TextCollected), plates));
}

void MyConsortiaRenameFrame::rename() {
    const std::string name = m_name->GetText();
    if (!isName(name)) return;
    FormBase* back = caller();
    Close(false);
    AlertFrame::Instance()->Show(AlertRenameGuild, {}, back, name);
}

void MyConsortiaRenameFrame::RespOK() {
    if (IsShow()) closeToCaller();
}
