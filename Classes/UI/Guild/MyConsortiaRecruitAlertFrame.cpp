#include "Classes/UI/Guild/MyConsortiaRecruitAlertFrame.h"

#include "Classes/Data/GuildTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Layers.h"
#include "Classes/UI/Guild/MyConsortiaFrame.h"

namespace {

enum : uint32_t {
    TextYes = 216,
    TextNo = 217,
    TextPower = 36010,
    TextTitle = 115079,
    TextHint = 115081,
    TextUnchecked = 115086,
    TextSpent = 115091,
    TextSubmit = 115092
};

}  // namespace

void MyConsortiaRecruitAlertFrame::ShowCheck(int32_t wealth, bool unchecked) {
    m_wealth = wealth;
    m_unchecked = unchecked;
    Show(MyConsortiaFrame::Instance());
}

void MyConsortiaRecruitAlertFrame::_initUI() {
    GuildPopFrame::_initUI();
    if (layout()) layout()->ZOrder(AboveOtherWindows);
    onClick("CanvasMain.SubMitCanvas", [this] { publish(); });
}

void MyConsortiaRecruitAlertFrame::_setText() {
    GuildPopFrame::_setText();
    SetTitle(GetTextInfo(TextTitle));
    const std::pair<const char*, uint32_t> texts[] = {{"WealthTitleLabel", TextSpent},
                                                      {"BattlePowerTitleLabel", TextPower},
                                                      {"IsCheckTitleLabel", TextUnchecked},
                                                      {"TipLabel", TextHint},
                                                      {"SubMitCanvas.Label", TextSubmit}};
    for (auto [label, text] : texts) setText(std::string("CanvasMain.") + label, text);
}

void MyConsortiaRecruitAlertFrame::_initData() {
    GuildPopFrame::_initData();
    setText("CanvasMain.WealthLabel", std::to_string(m_wealth));
    setText("CanvasMain.BattlePowerLabel", std::to_string(Guild::record().neededPower));
    setText("CanvasMain.IsCheckLabel", m_unchecked ? TextYes : TextNo);
}

void MyConsortiaRecruitAlertFrame::publish() {
    closeToCaller();
    if (!Guild::isLeader()) return;
    if (m_wealth < guildTables().guildCosts().AdvConsumption) return say(Texts::ClubCantPay);
    RequestConsortiaRecruiMentPublish(m_wealth, Guild::record().neededPower, m_unchecked);
}
