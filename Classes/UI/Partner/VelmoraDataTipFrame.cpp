#include "Classes/UI/Partner/VelmoraDataTipFrame.h"

#include <ctime>

#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/LocalFile.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Mail/BattleNoticeFrame.h"

namespace {

bool isSameDay(time_t a, time_t b) {
    tm first{}, second{};
    localtime_r(&a, &first);
    localtime_r(&b, &second);
    return first.tm_mon == second.tm_mon && first.tm_mday == second.tm_mday;
}

}  // namespace

void VelmoraDataTipFrame::Show() {
    if (layout() || (g_nLoginTime && isSameDay(g_nLoginTime, time_t(GetMainPlayer()->GetServerTime()))))
        return;
    BaseFrame::Show();
    SaveLocalFile();
}

void VelmoraDataTipFrame::_initUI() {
    BaseFrame::_initUI();
    onClick("FrameCanvs.BtnCanvs", [this] {
        Close();
        BattleNoticeFrame::Instance()->Show();
    });
}

void VelmoraDataTipFrame::_setText() {
    BaseFrame::_setText();
    const std::pair<const char*, uint32_t> texts[] = {
        {"TitleLabel", Texts::GameName}, {"TopLabel", 31661},       {"ContentLabel_1", 31662},
        {"ContentLabel_2", 31664},       {"ContentLabel_3", 31665}, {"BottomLabel", 31663},
        {"BtnCanvs.TxtLabel", 31666}};
    for (auto [path, id] : texts) setText(std::string("FrameCanvs.") + path, id);
}
