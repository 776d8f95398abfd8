#include "Classes/UI/GuildBoss/BossTimingFrame.h"

#include "Classes/Data/GuildTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GuildBoss/GuildBoss.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/Layers.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

namespace {

enum : uint32_t {
    TextNotAnyMore = 34627,
    TextEveryDay = 34628,
    TextWhen = 34629,
    TextSingleDone = 34716,
    TextPairDone = 34717,
    TextResting = 34726,
    TextOpenNow = 36168,
    TextTomorrow = 992542
};

// Returns the `GuildBoss::Type` of a boss; `Single` for an unknown id.
int typeOf(uint8_t boss) {
    const T_ConsortiaBoss* row = guildTables().GetConsortiaBossInfo(boss);
    return row ? row->Type : uint8_t(GuildBoss::Single);
}

uint32_t doneText(int type) { return type == GuildBoss::Single ? TextSingleDone : TextPairDone; }

}  // namespace

void BossTimingFrame::Show(E_BossTimingFrameType type, uint8_t boss, FormBase* caller) {
    m_kind = type;
    m_boss = boss;
    m_slot = GuildBoss::nextSlot(GetMainPlayer()->GetServerTime());
    GuildPopFrame::Show(caller);
}

void BossTimingFrame::_initUI() {
    GuildPopFrame::_initUI();
    if (layout()) layout()->ZOrder(AboveOtherWindows);
    onClick("OKCanvs", [this] { accept(); });
    onClick("CancelCanvs", [this] { changeOrCancel(); });
    onClick("PreBtn", [this] { turn(-1); });
    onClick("LstBtn", [this] { turn(1); });
}

void BossTimingFrame::_initData() {
    GuildPopFrame::_initData();
    showKind();
}

void BossTimingFrame::showKind() {
    const T_ConsortiaBoss* boss = guildTables().GetConsortiaBossInfo(m_boss);
    SetTitle(GetTextInfo(setsTime() || !boss ? uint32_t(TextEveryDay) : uint32_t(boss->NameID)));
    const int type = typeOf(m_boss);
    const bool done = !setsTime() && playerGuildBoss->isDone(type);
    uint32_t question = setsTime() ? TextWhen : TextOpenNow;
    if (done) question = doneText(type);
    setText("TxtLabel", question);
    setText("CancelCanvs.Label", setsTime() ? TextNotAnyMore : TextEveryDay);
    show("CancelCanvs", m_kind != SetBossTime);
    for (const char* part : {"PreBtn", "LstBtn", "operatebg", "TimeTxtLabel"}) show(part, setsTime());
    turn(0);  // shows the time
    get("OKCanvs")->SetGray(done);
    get<D_Label>("OKCanvs.Label")->SetColor(White);
    setText("OKCanvs.Label", setsTime() ? Texts::Ok : Texts::Open);
    // For `OpenBossNow`, this may replace the button's text and colour.
    Update();
}

void BossTimingFrame::turn(int slots) {
    m_slot = (m_slot + slots + GuildBoss::SlotsADay) % GuildBoss::SlotsADay;
    setText("TimeTxtLabel", GuildBoss::slotText(m_slot));
}

// While the boss can't be woken yet, the first button shows when he can.
void BossTimingFrame::Update() {
    if (!IsShow() || setsTime()) return;
    const auto left = int(playerGuildBoss->openingRest(typeOf(m_boss)));
    const bool done = playerGuildBoss->isDone(typeOf(m_boss));
    std::string label = GetTextInfo(Texts::Open);
    if (left > 0) label = engine::formatText("%02d:%02d", left / 60, left % 60);
    if (done) label = GetTextInfo(TextTomorrow);
    setText("OKCanvs.Label", label);
    get<D_Label>("OKCanvs.Label")->SetColor(left > 0 && !done ? Red : White);
}

void BossTimingFrame::accept() {
    if (!GuildBoss::mayDecide()) return closeToCaller();
    if (setsTime()) return requestTime(Daily);
    const int type = typeOf(m_boss);
    if (playerGuildBoss->isDone(type)) return say(doneText(type));
    if (playerGuildBoss->openingRest(type) > 0) return say(TextResting);
    RequestOpenConsortiaBoss(m_boss);
    closeToCaller();
}

void BossTimingFrame::changeOrCancel() {
    if (setsTime()) return requestTime(Cancelled);
    m_kind = SetBossTime;
    showKind();
}

void BossTimingFrame::requestTime(TimePlan plan) {
    if (GuildBoss::mayDecide()) RequestConsortiaBossSetTime(m_boss, plan == Daily, uint8_t(m_slot));
    closeToCaller();
}
