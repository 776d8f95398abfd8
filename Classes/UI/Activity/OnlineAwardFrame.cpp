#include "Classes/UI/Activity/OnlineAwardFrame.h"

#include <algorithm>

#include "Classes/Data/OnlineAwardTable.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/OnlineAwardMessages.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"

namespace {

enum : uint32_t { TextNotYet = 31683 };

// The next reward. The server sends it when it has given a reward, or has refused one that was requested too
// early.
struct Stay {
    uint8_t step = 0;       // its row in the table
    float secondsLeft = 0;  // until the player can take it
    bool isReady() const { return secondsLeft < 1; }
};
PerAccount<Stay> stay;

void showTaken(const MSG_RESP_GAINONLINEAWARD& m) {
    const T_OnlineAwardInfo* taken = GetOnlineAwardInfo(m.isTaken == 1 ? m.step : m.step - 1);
    if (taken) OnlineAwardFrame::Instance()->Show(GetTextInfo(taken->TextID));
}

void RespGainOnlineAward(const MSG_RESP_GAINONLINEAWARD& m) {
    using Answer = MSG_RESP_GAINONLINEAWARD;
    switch (Answer::Result(m.result)) {
        case Answer::Taken: showTaken(m); break;
        case Answer::NotYet: say(TextNotYet); break;
        case Answer::Refused: return say(Texts::NoHeroPlace);  // the reward is a hero
    }
    const T_OnlineAwardInfo* next = GetOnlineAwardInfo(m.step);
    stay->step = m.step;
    stay->secondsLeft = next ? std::max(0.f, float(next->Time) - float(m.seconds)) : 0;
    City::refresh();
}

void takeReward() {
    if (stay->isReady())
        RequestGainOnlineAward();
    else
        say(TextNotYet);
}

// The icon in the town, which only the partner's edition shows.
CityIcon icon() {
    return {.shown = IsVelmoraVersion() && GetOnlineAwardInfo(stay->step),
            .time = stay->isReady() ? "" : FormateDateTime(int(stay->secondsLeft)),
            .news = stay->isReady()};
}

}  // namespace

void OnlineAwardFrame::Show(const std::string& text) {
    FormBase::Show();
    setText("CanvasMain.ContentCanvs.TxtLabel", text);
}

void OnlineAwardFrame::_initUI() {
    FormBase::_initUI();
    onClick("CanvasMain.StepBtn", [this] { Close(true); });
}

void OnlineAwardFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::Reward));
    setText("CanvasMain.StepBtn.Label", Texts::GotIt);
}

void InstallOnlineAward() {
    Screens::add("OnlineAwardFrame", [] { return OnlineAwardFrame::Instance(); });
    Messages::on<MSG_RESP_GAINONLINEAWARD>(RespGainOnlineAward);
    PlayerHub::onTick([](float seconds) { stay->secondsLeft = std::max(0.f, stay->secondsLeft - seconds); });
    City::addIcon(
        {.name = "OnlineAwardCanvas", .picture = "ui/res/main/clock.png", .open = takeReward, .state = icon});
}
