#include "Classes/Platform/Ask.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Platform/RemoteControl.h"
#include "Classes/UI/Common/ExitFrame.h"

void askPlayer(uint32_t question, const std::function<void()>& then) {
    ExitFrame::Instance()->ask(GetTextInfo(question), then);
}

std::optional<engine::Point> placeOfAnswer(bool yes) {
    // The controls that each key can tap. It taps the first one that is on the screen.
    const bool prefersOk = ExitFrame::Instance()->prefersOk();
    const std::vector<const char*> enter{"AlertFrame.CanvasMain.SubMitCanvas",
                                         "PayAlertFrame.CanvasMain.SubMitCanvas",
                                         prefersOk ? "ExitFrame.OKCanvs" : "ExitFrame.CancelCanvs",
                                         "Talk",
                                         "Leave",
                                         "BattleNoticeFrame.CanvasMain.OkBtn"},
        escape{"AlertFrame.CanvasMain.CloseImg", "Leave"};
    for (const char* control : yes ? enter : escape)
        if (const auto place = RemoteControl::placeOf(control)) return place;
    return std::nullopt;
}
