#include "Classes/UI/HeroTeams/FormationAlertFrame.h"

#include <array>
#include <utility>

#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/FormBase.h"

namespace {

enum : uint32_t { TextQuestion = 60324 };
constexpr int OnTop = 101;      // drawn over the other windows
constexpr int FirstTouch = -3;  // gets touches before the other windows

std::array<FormationAlertFrame::Answers, FormationEnd>& answers() {
    static std::array<FormationAlertFrame::Answers, FormationEnd> answers;
    return answers;
}

}  // namespace

FormationAlertFrame::FormationAlertFrame() : BaseFrame("FormationAlert.xml") { m_bCenter = true; }

void FormationAlertFrame::on(E_FormationAlertType kind, Answers saveAndLeave) {
    answers()[kind] = std::move(saveAndLeave);
}

void FormationAlertFrame::Show(E_FormationAlertType kind) {
    if (IsShow() && m_kind == kind) return;
    m_kind = kind;
    BaseFrame::Show();
    layout()->ZOrder(OnTop);
    playBounce(get("CanvasInfo"));
}

void FormationAlertFrame::_initUI() {
    BaseFrame::_initUI();
    layout()->SetEvtPriority(FirstTouch);
    onClick("CanvasInfo.CloseImg", [this] { leave(); });
    onClick("CanvasInfo.CanvasMain.SubMitCanvas", [this] {
        if (const auto& save = answers()[m_kind].save) save();
        leave();
    });
}

void FormationAlertFrame::_setText() {
    BaseFrame::_setText();
    setText("CanvasInfo.TitleLabel", Texts::OneMoment);
    setText("CanvasInfo.CanvasMain.TipLabel", TextQuestion);
    setText("CanvasInfo.CanvasMain.SubMitCanvas.Label", Texts::Ok);
}

void FormationAlertFrame::leave() {
    Close();
    if (const auto& leave = answers()[m_kind].leave) leave();
}
