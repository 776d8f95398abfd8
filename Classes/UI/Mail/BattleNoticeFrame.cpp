#include "Classes/UI/Mail/BattleNoticeFrame.h"

#include <algorithm>

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Mail/Mail.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Activity/CashRewardFrame.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Mail/EmailFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"

namespace {

enum : uint32_t { TextToRewards = 31394, TextTitle = 36185, TextWho = 36186, TextPowerAndTime = 36187 };

// The controls in a row that stay hidden until the report of its battle has arrived.
constexpr const char* FromReport[] = {"MoneyCanvas", "CrystalCanvas", "ResultLabel"};

bool isAtHome() { return GameLogic::Instance()->GetState() == StateMainCity; }

}  // namespace

void BattleNoticeFrame::Show() {
    if (playerMail->attacks().count > 0 && isAtHome() && !StepManager::Instance()->IsRunning())
        FormBase::Show();
}

// If the player leaves the town, or all windows close together, the list is kept and can open again.
// Otherwise it is forgotten.
void BattleNoticeFrame::Close(bool animated) {
    m_effects.stop();
    if (IsShow() && isAtHome() && !FrameManager::Instance()->IsClosingAll()) playerMail->forgetAttacks();
    FormBase::Close(animated);
}

void BattleNoticeFrame::_initUI() {
    FormBase::_initUI();
    find(m_attacks, "CanvasMain.CanvsTop.InfoCanvs.NoticedListBox");
    m_window.attach(layout(), "CanvasMain", {"OkBtn"}, m_attacks);
    onClick("CanvasMain.OkBtn", [this] { okClick(); });
}

void BattleNoticeFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText("CanvasMain.CanvsTop.InfoCanvs.NameLabel", TextWho);
    setText("CanvasMain.CanvsTop.InfoCanvs.ContentLabel", TextPowerAndTime);
    setText("CanvasMain.OkBtn.Label", IsVelmoraVersion() ? TextToRewards : Texts::Ok);
}

void BattleNoticeFrame::_initData() {
    FormBase::_initData();
    playerMail->growOlder();
    const auto& notice = playerMail->attacks();
    const auto attacks = Message::entries(notice.attacks, notice.count);
    m_attacks->Build(int(attacks.size()));
    m_window.fit();
    for (int i = 0; i < m_attacks->Count(); ++i) {
        const auto& attack = attacks[size_t(i)];
        auto* row = m_attacks->Data(i)->Find<D_Canvas>("ItemCanvas");
        for (const char* part : FromReport) row->Show(part, false);
        row->SetText("NameLabel", text(attack.name));
        row->SetText("PowerCanvas.LabelNum", std::to_string(attack.battlePower));
        row->SetText("TimeLabel", EmailFrame::ageText(attack.age));
    }
    constexpr int glow = 6;
    if (IsVelmoraVersion()) m_effects.play(glow, get<D_Canvas>("CanvasMain.OkBtn"));
    showReports();
    constexpr bool countsAsRead = false;
    playerMail->RequestEmail(countsAsRead);
}

void BattleNoticeFrame::showReports() {
    if (!IsShow()) return;
    const auto& notice = playerMail->attacks();
    const auto attacks = Message::entries(notice.attacks, notice.count);
    for (int i = 0; i < std::min(m_attacks->Count(), int(attacks.size())); ++i) {
        const auto& attack = attacks[size_t(i)];
        const MSG_RESP_EMAILINFO_TEMP* report = playerMail->reportOf(text(attack.name), attack.age);
        if (!report) continue;
        auto* row = m_attacks->Data(i)->Find<D_Canvas>("ItemCanvas");
        for (const char* part : FromReport) row->Show(part);
        row->SetText("MoneyCanvas.LabelNum", EmailFrame::lossText(report->money));
        row->SetText("CrystalCanvas.LabelNum", EmailFrame::lossText(report->crystal));
        EmailFrame::sayResult(row->Find<D_Label>("ResultLabel"), *report);
    }
}

void BattleNoticeFrame::okClick() {
    Close(true);
    if (IsVelmoraVersion()) Screens::show("CashRewardFrame", {.tab = SignInTab});
}
