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
constexpr int MostNameBytes = 32, MostDigits = 16;

const std::string Hints = "PopFrame.CanvasMain.CanvasBottom.CanvasTip",
                  Result = "PopFrame.CanvasMain.CanvasBottom.CanvasRet";

}  // namespace

void PlayerSearchFrame::_initUI() {
    BaseFrame::_initUI();
    find(m_edit, "PopFrame.CanvasMain.TxtEdit");
    onClick("PopFrame.CloseImg", [this] { Close(); });
    onClick("PopFrame.CanvasMain.TypeCanvas",
            [this] { prepare(m_mode == SearchBy::Name ? SearchBy::Id : SearchBy::Name); });
    onClick("PopFrame.CanvasMain.BtnSearch", [this] { search(); });
    onClick(Result + ".BtnAdd", [this] { playerFriends->Addfriend(Befriend, m_found); });
}

void PlayerSearchFrame::_setText() {
    BaseFrame::_setText();
    setText("PopFrame.TitleLabel", TextTitle);
    setText("PopFrame.CanvasMain.BtnSearch.Label", TextSearch);
    setText(Result + ".BtnAdd.Label", Texts::Befriend);
}

void PlayerSearchFrame::_initData() {
    BaseFrame::_initData();
    prepare(SearchBy::Name);
}

void PlayerSearchFrame::prepare(SearchBy mode) {
    const bool byName = mode == SearchBy::Name;
    m_mode = mode;
    show(Hints);
    show(Result, false);
    m_edit->SetText("");
    m_edit->SetNumberOnly(!byName);
    m_edit->setInputMaxLength(byName ? MostNameBytes : MostDigits);
    setText("PopFrame.CanvasMain.TypeCanvas.Label", byName ? TextByName : TextById);
    setText(Hints + ".Tip_1", byName ? TextTypeName : TextTypeId);
    setText(Hints + ".Tip_2", TextWhereId);
    show(Hints + ".Tip_2", !byName);
}

void PlayerSearchFrame::search() {
    const std::string text = m_edit->GetText();
    if (text.empty()) return;
    if (m_mode == SearchBy::Name)
        RequestSearchUser(m_mode, text, 0);
    else
        RequestSearchUser(m_mode, "", parseNumber(text.c_str()));
    prepare(m_mode);
}

void PlayerSearchFrame::RespSearchUser(const MSG_RESP_SEARCHUSER& m) {
    if (!IsShow()) return;
    if (m.result != 0) return say(TextNobody);
    m_found = m.userId;
    m_edit->SetText("");
    show(Hints, false);
    show(Result);
    setText(Result + ".Name", std::string(engine::wholeText(text(m.name))));
    setText(Result + ".PowerCanvas.Label", std::to_string(m.battlePower));
}
