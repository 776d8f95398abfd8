/*
 * Shows a notice about the partner's use of data, and a tap on its button leads on to the battle
 * notice. `Show` compares the server's time with the saved login time to decide whether the notice
 * is due; if it isn't, neither window opens.
 */
#include "Classes/UI/Partner/VelmoraDataTipFrame.h"

#include <ctime>

#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/LocalFile.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Mail/BattleNoticeFrame.h"

namespace {

enum : uint32_t {
    TextBeforeYouGoOn = 31661,
    TextAsksNameAndPicture = 31662,
    TextMayBeChanged = 31663,
    TextAsksFriends = 31664,
    TextTermsOfPartner = 31665,
    TextAgree = 31666
};

// Whether two times have the same date, whatever the year.
bool isSameDay(time_t a, time_t b) {
    // Both times are converted in the device's time zone, so the day changes at local midnight:
    // 23:30 and 00:30 count as different days although they are an hour apart.
    tm first{}, second{};
    localtime_r(&a, &first);
    localtime_r(&b, &second);
    return first.tm_mon == second.tm_mon && first.tm_mday == second.tm_mday;
}

}  // namespace

void VelmoraDataTipFrame::Show() {
    const bool wasShown = layout();  // whether the window was shown since the game started
    const auto now = time_t(GetMainPlayer()->GetServerTime());
    // A login time of 0 means that no day is saved, so the notice appears. `wasShown` keeps it
    // from coming back in the same session, even after midnight.
    if (wasShown || (g_nLoginTime && isSameDay(g_nLoginTime, now))) return;
    BaseFrame::Show();
    // The day is saved when the window opens, not when the button is tapped.
    SaveLocalFile();  // this sets `g_nLoginTime` to today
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
    const std::pair<const char*, uint32_t> texts[] = {{"TitleLabel", Texts::GameName},
                                                      {"TopLabel", TextBeforeYouGoOn},
                                                      {"ContentLabel_1", TextAsksNameAndPicture},
                                                      {"ContentLabel_2", TextAsksFriends},
                                                      {"ContentLabel_3", TextTermsOfPartner},
                                                      {"BottomLabel", TextMayBeChanged},
                                                      {"BtnCanvs.TxtLabel", TextAgree}};
    for (auto [path, id] : texts) setText(std::string("FrameCanvs.") + path, id);
}
