#include "Classes/UI/Friends/PlayerSearchFrame.h"

#include "Classes/Data/Row.h"
#include "Classes/Logic/Friends/Friends.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Widgets/D_EditBox.h"
#include "engine/base/Utf8.h"

namespace {

enum : uint32_t {
    TextTitle = 34857,
    TextByName = 34858,
    TextSearch = 34859,
    TextTypeName = 34860,
    TextTypeId = 34861,
    TextWhereId = 34862,
    TextById = 34868,
    TextNobody = 34870
};

}  // namespace

void PlayerSearchFrame::_initUI() {
    BaseFrame::_initUI();
    find(m_edit, "PopFrame.CanvasMain.TxtEdit");
    onClick("PopFrame.CloseImg", [this] { Close(); });
    onClick("PopFrame.CanvasMain.TypeCanvas",
            [this] { setMode(m_mode == SearchBy::Name ? SearchBy::Id : SearchBy::Name); });
    onClick("PopFrame.CanvasMain.BtnSearch", [this] { search(); });
    onClick("PopFrame.CanvasMain.CanvasBottom.CanvasRet.BtnAdd",
            [this] { playerFriends->Addfriend(Befriend, m_found); });
}

void PlayerSearchFrame::_setText() {
    BaseFrame::_setText();
    setText("PopFrame.TitleLabel", TextTitle);
    setText("PopFrame.CanvasMain.BtnSearch.Label", TextSearch);
    setText("PopFrame.CanvasMain.CanvasBottom.CanvasRet.BtnAdd.Label", Texts::Befriend);
}

void PlayerSearchFrame::_initData() {
    BaseFrame::_initData();
    setMode(SearchBy::Name);
}

void PlayerSearchFrame::setMode(SearchBy mode) {
    const bool byName = mode == SearchBy::Name;
    m_mode = mode;
    show("PopFrame.CanvasMain.CanvasBottom.CanvasTip");
    show("PopFrame.CanvasMain.CanvasBottom.CanvasRet", false);
    m_edit->SetText("");
    m_edit->SetNumberOnly(!byName);
    m_edit->setInputMaxLength(byName ? 32 : 16);
    setText("PopFrame.CanvasMain.TypeCanvas.Label", byName ? TextByName : TextById);
    setText("PopFrame.CanvasMain.CanvasBottom.CanvasTip.Tip_1", byName ? TextTypeName : TextTypeId);
    setText("PopFrame.CanvasMain.CanvasBottom.CanvasTip.Tip_2", TextWhereId);
    show("PopFrame.CanvasMain.CanvasBottom.CanvasTip.Tip_2", !byName);
}

void PlayerSearchFrame::search() {
    const std::string text = m_edit->GetText();
    if (text.empty()) return;
    if (m_mode == SearchBy::Name)
        RequestSearchUser(m_mode, text, 0);
    else
        RequestSearchUser(m_mode, "", parseNumber(text.c_str()));
    setMode(m_mode);
}

void PlayerSearchFrame::RespSearchUser(const MSG_RESP_SEARCHUSER& m) {
    if (!IsShow()) return;
    if (m.result != 0) return say(TextNobody);
    m_found = m.userId;
    m_edit->SetText("");
    show("PopFrame.CanvasMain.CanvasBottom.CanvasTip", false);
    show("PopFrame.CanvasMain.CanvasBottom.CanvasRet");
    setText("PopFrame.CanvasMain.CanvasBottom.CanvasRet.Name", std::string(engine::wholeText(text(m.name))));
    setText("PopFrame.CanvasMain.CanvasBottom.CanvasRet.PowerCanvas.Label", std::to_string(m.battlePower));
}
